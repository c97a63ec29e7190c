// The nodes that do concrete work. Stepping one whose object is gone is a NullReferenceError, but stopping it is not,
// so that a scope can be disposed while its scene is being destroyed.
#pragma once

#include <string>
#include <vector>

#include "animation/timeline/easing_methods.h"
#include "animation/timeline/tl_node.h"
#include "platform/base/delegate.h"

namespace Engine {
class Animator;
class Component;
class SceneObject;
}  // namespace Engine

namespace Timeline {

// A node's target. A missing one stays so; one of another kind is an InvalidCastError.
Engine::Ref<Engine::SceneObject> AsSceneObject(Engine::Ref<Engine::Object> target);

// Ends when its time reaches the delay.
class TlDelay : public TlNode {
 public:
  explicit TlDelay(float delay) : _delay(delay) {}

  void Step(float delta_time) override;

 private:
  float _delay;
  float _timer = 0;
};

// Starts its inner node once its time is beyond the delay, and ends with it.
class TlDelayWrap : public TlLifeNode {
 public:
  TlDelayWrap(float delay, TlNodePtr inner) : _inner(std::move(inner)), _delay(delay) {}

  void Skip() override;

 private:
  void Vary(float delta_time) override;
  void Free() override;

  TlNodePtr _inner;
  float _delay;
  float _timer = 0;
};

// Switches an object on or off, however the node ends.
class TlActive : public TlNode {
 public:
  // A target that is no scene object is an InvalidCastError.
  TlActive(bool active, Engine::Ref<Engine::Object> target);

  void Step(float delta_time) override;
  void Stop() override;

 private:
  Engine::Ref<Engine::SceneObject> _target;
  bool _active;
};

class TlActiveList : public TlNode {
 public:
  TlActiveList(bool active, std::vector<Engine::Ref<Engine::SceneObject>> list)
      : _list(std::move(list)), _active(active) {}

  void Step(float delta_time) override;
  void Stop() override;

 private:
  std::vector<Engine::Ref<Engine::SceneObject>> _list;
  bool _active;
};

class TlEnable : public TlNode {
 public:
  TlEnable(bool enable, Engine::Ref<Engine::Component> behaviour) : _behaviour(behaviour), _enable(enable) {}

  void Step(float delta_time) override;
  void Stop() override;

 private:
  Engine::Ref<Engine::Component> _behaviour;
  bool _enable;
};

// Each step reports the value before its delta is added, so the first reports `from`. Any end reports `to`.
class TlNumberTween : public TlNode {
 public:
  // No ease is linear; without a callback it only takes time.
  TlNumberTween(Engine::Action<float> progress, float from, float to, float duration, EasingMethod ease = nullptr);

  void Step(float delta_time) override;
  void Stop() override;

 private:
  float _from;
  float _to;
  float _duration;
  float _elapsed = 0;
  Engine::Action<float> _progress;
  EasingMethod _ease;
};

// Plays a state from its start. It ends quietly when the animator is gone or inactive; ending it leaves the animator
// be.
class TlAnimatorPlay : public TlNode {
 public:
  TlAnimatorPlay(Engine::Ref<Engine::Animator> animator, std::string state_name, bool wait_finish)
      : _animator(animator), _stateName(std::move(state_name)), _waitFinish(wait_finish) {}

  void Step(float delta_time) override;

 private:
  Engine::Ref<Engine::Animator> _animator;
  std::string _stateName;
  bool _waitFinish;
  bool _first = true;
};

}  // namespace Timeline
