// Shortcuts to engine A, whatever UTween's backend is. They give the handle, so that scripts can chain settings on it.
#pragma once

#include "platform/motion/tween/tween_engine.h"

namespace Match3::Animation {

class TweenUtils {
  using Tween = Engine::Tween;
  using Mover = Engine::Ref<Engine::Transform>;

  static Engine::TweenEngine& A() { return Engine::TweenEngine::A(); }

 public:
  static Tween Move(Mover mover, Engine::Vector3 end, float duration) { return A().Move(mover, end, duration); }
  static Tween LocalMove(Mover mover, Engine::Vector3 end, float duration) {
    return A().LocalMove(mover, end, duration);
  }
  static Tween Scale(Mover mover, Engine::Vector3 end, float duration) { return A().Scale(mover, end, duration); }
  static Tween Rotate(Mover mover, Engine::Vector3 end, float duration) { return A().Rotate(mover, end, duration); }
  static Tween Fade(Engine::Ref<Engine::CanvasGroup> group, float end, float duration) {
    return A().Fade(group, end, duration);
  }
};

}  // namespace Match3::Animation
