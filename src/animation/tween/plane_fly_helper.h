// Flies its object along quadratic curves in its parent's space. A plane in flight can be sent elsewhere, which slows
// it down along its old curve before it turns, or after a moving transform. Each start gives the seconds to arrival.
//
// Progress (the names ending in T) is a fraction of the current curve, and its speed is in curves a second.
#pragma once

#include <memory>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/list.h"
#include "platform/motion/animation_curve.h"
#include "platform/scene/transform.h"

namespace Engine {
class Animator;
}

namespace Match3::Animation {

class PlaneFlyHelper : public Engine::Component {
 public:
  // From the fraction of a flight's time to its progress. Without one the two are equal.
  std::shared_ptr<Engine::AnimationCurve> curve;
  // The base of a slow-down's deceleration.
  float gScale = 2.5f;
  // For the scripts only.
  float maxSpeed = 11;

  // Keeps the end callback that is held. The flight ends at 98 % of its time, just short of the target.
  float PlaneFly(float tx, float ty);
  float PlaneCruise(float tx, float ty, Engine::Action<> fly_end_call);
  // A follow that is under way keeps its transform.
  float PlaneCruiseFollow(Engine::Ref<Engine::Transform> target, Engine::Action<> fly_end_call);
  // `g` is accepted and ignored.
  void SetFlyParams(float interpolate, float ctrl_scale, float duration, float slow_down_limit, float g, float max_dis,
                    float follow_speed, float min_duration, Engine::Action<> fly_end_call);
  // The parameter "fly" of the animator on the first child, if there is one.
  void SetFlyInteger(int32_t value);
  // Stops at once, and drops the end callback without calling it.
  void Finish();
  // Recorded frame times, which the steps use up before they take the real ones again.
  void SetReplayDtAndIndex(Engine::List<float> dt, int32_t index);

 protected:
  void OnCreate() override;
  void OnDisable() override { Finish(); }

 private:
  enum class Phase { Idle, Flying, Slowing, Following };

  // All that a new flight, or Finish, clears.
  struct Progress {
    Phase phase = Phase::Idle;
    // It has just turned, and keeps its own speed until the curve overtakes it.
    bool accelerate = false;
    bool isStart = false;
    float time = 0;
    float lastT = 0;
    float lastTime = 0;
    float offsetT = 0;
    float speedT = 0;
    float currg = 0;
    float lastCurveT = 0;
    float followT = 0;
    Engine::Ref<Engine::Transform> followTarget;
  };

  void Begin(Phase phase);
  float DurationFor(float distance) const;
  void PlaceControl(bool keep_in_box);
  void MoveTo(float t);
  float TakeStepTime();
  void Update() override;
  void StepFlight(float dt);
  void StepSlowDown(float dt);
  void StepFollow(float dt);

  float _interpolate = 0.182f;
  float _ctrlScale = 0.5f;
  float _durationConst = 3;  // For _maxDis or more; shorter flights take their share.
  float _duration = 3;
  float _minDuration = 0.8f;
  float _maxDis = 4.26f;
  float _slowDownLimit = 1;  // The speed at which a slow-down ends.
  float _followSpeed = 1.2f;
  float _minSlowDownT = 0.15f;  // The longest that a slow-down may take, in seconds.

  Progress now_;
  Engine::Vector3 _start, _target, _ctrl;
  Engine::Vector3 cruise_target_;
  Engine::Action<> _flyEndCall;
  Engine::Ref<Engine::Animator> anim;
  Engine::List<float> _dtQueue;
  size_t _frame_index = 0;
};

}  // namespace Match3::Animation
