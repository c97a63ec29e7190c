// Leaves that activate their target, start something on it, and end in their first step. A target that is gone, or that
// lacks the component, is no error.
#pragma once

#include <string>

#include "animation/timeline/tl_node.h"
#include "platform/base/ref.h"

namespace Engine {
class SceneObject;
}

namespace Timeline {

// Cross-fades the first active farmer on or below the target to a state, however the node ends.
class TlPlayAnimation : public TlNode {
 public:
  TlPlayAnimation(std::string animation, Engine::Ref<Engine::Object> target);

  void Step(float) override { Stop(); }
  void Stop() override;

 private:
  Engine::Ref<Engine::SceneObject> _target;
  std::string _animation;
};

// Starts the first PelkRendererFade on or below the target, and does not wait for it. `arg` is the duration in seconds,
// with a decimal point. With any other text, or when it is ended before its first step, nothing fades.
class TlFade : public TlNode {
 public:
  void Step(float delta_time) override;
  void Stop() override;

 protected:
  TlFade(std::string arg, Engine::Ref<Engine::Object> target, float from, float to);

 private:
  Engine::Ref<Engine::SceneObject> _target;
  std::string _arg;
  float from_;
  float to_;
};

class TlFadeIn : public TlFade {
 public:
  TlFadeIn(std::string arg, Engine::Ref<Engine::Object> target) : TlFade(std::move(arg), target, 0, 1) {}
};

// The target stays active.
class TlFadeOut : public TlFade {
 public:
  TlFadeOut(std::string arg, Engine::Ref<Engine::Object> target) : TlFade(std::move(arg), target, 1, 0) {}
};

}  // namespace Timeline
