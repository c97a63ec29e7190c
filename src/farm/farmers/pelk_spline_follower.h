// Moves any object once along a spline, at even speed. An object without a spline container changes nothing.
#pragma once

#include "platform/scene/component.h"

namespace Engine {
class SplineContainer;
}

namespace Match3::Mainland {

class PelkSplineFollower : public Engine::Component {
 public:
  static constexpr int32_t STATE_NONE = 0;
  static constexpr int32_t STATE_STARTED = 1;
  static constexpr int32_t STATE_FINISHED = 2;

  // Units a second.
  float speed = 0;
  // Mirrors the target unless it is going to the right.
  bool changeForward = false;

  // Puts the target at the start, where it waits.
  void PrepareObjects(Engine::Ref<Engine::SceneObject> spline_object, Engine::Ref<Engine::Transform> target);
  // A speed of 0 or less keeps the present one; no target means its own object. False without a spline.
  bool StartFollow(Engine::Ref<Engine::SceneObject> spline_object, float new_speed,
                   Engine::Ref<Engine::Transform> target);
  void Stop() { state_ = STATE_FINISHED; }
  bool Finished() const { return state_ == STATE_FINISHED; }

  // Scripts may call it too.
  void Update() override;

 private:
  bool Begin(Engine::Ref<Engine::SceneObject> spline_object, Engine::Ref<Engine::Transform> target, int32_t state);
  void Place() const;

  Engine::Ref<Engine::SplineContainer> spline_;
  Engine::Ref<Engine::Transform> target_;
  float spline_length_ = 0;
  float progress_ = 0;
  int32_t state_ = STATE_NONE;
};

}  // namespace Match3::Mainland
