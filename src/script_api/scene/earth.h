// Covers the farm's ground with tiles whose pictures are drawn at random.
#pragma once

#include "platform/render/sprite_renderer.h"

namespace Match3 {

class Earth : public Engine::Component {
 public:
  // Centres the ground on the root's parent. The active tiles below the root are used first; those left over stay.
  void GenerateEarth(float side_x, float side_y);

  Engine::Ref<Engine::SceneObject> root;
  std::vector<std::shared_ptr<Engine::Sprite>> sprites;
  std::vector<Engine::Ref<Engine::SpriteRenderer>> _spriteRenderers;  // Those that the last call placed.
  Engine::Ref<Engine::SpriteRenderer> _template;

 protected:
  void Start() override { GenerateEarth(200, 200); }
};

}  // namespace Match3
