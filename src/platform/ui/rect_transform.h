// The transform of a UI object: a rectangle tied to its parent's. y is up.
//
// The anchors are two corners, as fractions of the parent's rectangle. The size is the distance between them plus the
// size delta. The pivot, a fraction of the own rectangle, is the object's origin; the anchored position is its offset
// from the same fraction of the way between the anchors. Rectangles and positions are always up to date.
#pragma once

#include <array>
#include <string>

#include "platform/base/rect.h"
#include "platform/scene/scene_object.h"

namespace Engine {

class Canvas;
class CanvasGroup;
class Graphic;
class Mask;

// The enabled components of an object that drawing and hit tests care about; each enters and removes itself.
struct UiParts {
  Graphic* graphic = nullptr;
  Canvas* canvas = nullptr;
  CanvasGroup* group = nullptr;
  Mask* mask = nullptr;
  bool clips = false;
  bool hidden = false;  // By a disabled canvas.
};

class RectTransform final : public Transform {
 public:
  struct Shape {
    Vector2 anchor_min{0.5f, 0.5f};
    Vector2 anchor_max{0.5f, 0.5f};
    Vector2 pivot{0.5f, 0.5f};
    Vector2 anchored_position;
    Vector2 size_delta{100, 100};

    bool operator==(const Shape&) const = default;
  };

  RectTransform() { WatchPosition(); }
  // Takes the place of a plain transform if need be.
  static RectTransform& Of(SceneObject& object);
  // On a new last child of `parent`, in the same layer.
  static RectTransform& Create(std::string name, Transform& parent);

  const Shape& GetShape() const { return shape_; }
  void SetShape(const Shape& shape);
  Vector2 AnchorMin() const { return shape_.anchor_min; }
  void SetAnchorMin(Vector2 anchor) { Set(&Shape::anchor_min, anchor); }
  Vector2 AnchorMax() const { return shape_.anchor_max; }
  void SetAnchorMax(Vector2 anchor) { Set(&Shape::anchor_max, anchor); }
  Vector2 Pivot() const { return shape_.pivot; }
  void SetPivot(Vector2 pivot) { Set(&Shape::pivot, pivot); }
  Vector2 AnchoredPosition() const { return shape_.anchored_position; }
  void SetAnchoredPosition(Vector2 position) { Set(&Shape::anchored_position, position); }
  Vector3 AnchoredPosition3D() const;
  void SetAnchoredPosition3D(Vector3 position);
  Vector2 SizeDelta() const { return shape_.size_delta; }
  void SetSizeDelta(Vector2 delta) { Set(&Shape::size_delta, delta); }

  // From each anchor to the matching corner. Setting one leaves the other corner where it is.
  Vector2 OffsetMin() const { return shape_.anchored_position - shape_.size_delta * shape_.pivot; }
  void SetOffsetMin(Vector2 offset) { SetOffsets(offset, OffsetMax()); }
  Vector2 OffsetMax() const { return OffsetMin() + shape_.size_delta; }
  void SetOffsetMax(Vector2 offset) { SetOffsets(OffsetMin(), offset); }
  // Fills the parent but for the margins: left, bottom, right, top.
  void Stretch(Vector4 margins = {});
  // Axis 0 is the width and 1 the height.
  void SetSizeWithCurrentAnchors(int32_t axis, float size);

  // In its own space, about the pivot.
  Engine::Rect Rect() const { return rect_; }
  Vector2 Size() const { return rect_.Size(); }
  // Clockwise from the bottom left.
  std::array<Vector3, 4> WorldCorners() const;
  Engine::Rect WorldRect() const;

  // Null when there is none.
  RectTransform* ParentBox() const;
  Canvas* NearestCanvas() const;

  UiParts Parts;

 private:
  friend class LayoutRebuilder;

  void Set(Vector2 Shape::* part, Vector2 value);
  void SetOffsets(Vector2 min, Vector2 max);
  Engine::Rect ParentRect() const;
  Vector2 AnchorPoint(Engine::Rect parent) const;
  void Resolve(Engine::Rect parent);
  void MarkParentLayout();

  void OnAttached() override;
  void OnLocalPositionSet() override;
  void OnEnable() override { MarkParentLayout(); }
  void OnDisable() override { MarkParentLayout(); }

  Shape shape_;
  Engine::Rect rect_;
  bool attached_ = false;
  bool layout_marked_ = false;
};

// The upright rectangle round a transformed one.
Rect BoxAround(Rect rect, const Matrix4& transform);

}  // namespace Engine
