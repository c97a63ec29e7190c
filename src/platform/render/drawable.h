// The one way to get something drawn: renderers, canvases, particles and skeletons all derive from Drawable.
//
// A frame draws each camera's view in order of depth, then the overlay. For each view every shown drawable is asked
// where it belongs; they are sorted; then each adds its geometry. Neither call may run scripts or change the scene, and
// in a frame whose pixels nobody needs neither is made: do layout and simulation in the frame loop.
#pragma once

#include <cstdint>
#include <optional>

#include "platform/base/enum_names.h"
#include "platform/base/matrix.h"
#include "platform/base/vector.h"

namespace Engine {

class Camera;
class DrawList;
class Stage;
class Transform;

struct View {
  // Null for the overlay, whose world space is the screen: pixels from the lower left corner.
  const Camera* camera = nullptr;
  Matrix4 world_to_clip;
  Vector2 pixel_size;
};

enum class SpriteMaskInteraction { None, VisibleInsideMask, VisibleOutsideMask };
LUMO_ENUM_NAMES(SpriteMaskInteraction, None, VisibleInsideMask, VisibleOutsideMask)

// Lower layers are drawn first, then lower orders, then lower queues, then the farther, then the earlier shown.
struct Placement {
  // A SortingLayer id.
  int32_t sorting_layer = 0;
  int32_t sorting_order = 0;
  int32_t render_queue = 3000;
  // In world space.
  Vector3 position;
  // When set, the sorting groups on and above this transform apply.
  const Transform* transform = nullptr;
  SpriteMaskInteraction mask_interaction = SpriteMaskInteraction::None;
};

class Drawable {
 public:
  Drawable() = default;
  Drawable(const Drawable&) = delete;
  Drawable& operator=(const Drawable&) = delete;

  // Nothing when this is not seen in the view; see Camera::SeesLayer.
  virtual std::optional<Placement> Place(const View& view) = 0;
  virtual void Draw(const View& view, DrawList& list) = 0;

 protected:
  virtual ~Drawable() { SetShown(false); }
  // Call from OnEnable and OnDisable.
  void SetShown(bool shown);

 private:
  friend class Stage;

  Stage* stage_ = nullptr;
  uint32_t slot_ = 0;
  uint64_t serial_ = 0;
};

}  // namespace Engine
