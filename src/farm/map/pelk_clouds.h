// The clouds over an area that the player has not opened yet. Empty entries are skipped.
#pragma once

#include <vector>

#include "animation/timeline/tl_node.h"
#include "platform/base/color.h"
#include "platform/base/vector.h"
#include "platform/scene/component.h"

namespace Engine {
class SpriteRenderer;
}

namespace Match3::Mainland {

class PelkClouds : public Engine::Component {
 public:
  // What they disperse away from, in their own parent's space.
  Engine::Vector2 center;
  // Their normal tint.
  Engine::Color color = Engine::Color::White();
  std::vector<Engine::Ref<Engine::SceneObject>> clouds;
  // Each cloud's, from the component's creation.
  std::vector<Engine::Ref<Engine::SpriteRenderer>> cloudSprites;

  // Each cloud's local position at the component's creation.
  const std::vector<Engine::Vector3>& OriginPostions() const { return origins_; }

  void SetDisplayColor(Engine::Color display_color);
  void ResetDisplayColor() { SetDisplayColor(color); }
  // Each cloud becomes active, in its first place and its normal tint.
  void Reset();
  // Only the colour's alpha counts. The node is not started.
  Timeline::TlNodePtr CreateFadeTo(Engine::Color to, float duration);

 protected:
  void OnCreate() override;

 private:
  std::vector<Engine::Vector3> origins_;
};

}  // namespace Match3::Mainland
