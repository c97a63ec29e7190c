// Tries clip remapping out from buttons named "random", "target", "basic_arc" and "basic_arc_target".
#pragma once

#include "platform/scene/component.h"

namespace Engine {
class RectTransform;
}

namespace Match3 {

namespace Animation {
class AnimRemapper;
}

class TestAnimRemapper : public Engine::Component {
 public:
  void OnGroupClick(Engine::SceneObject& clicked);

  Engine::Ref<Animation::AnimRemapper> flyAnimRemap;
  Engine::Ref<Engine::RectTransform> flyBegin;
  Engine::Ref<Engine::RectTransform> flyEnd;

 private:
  void FlyFromOrigin(float x, float y);
};

}  // namespace Match3
