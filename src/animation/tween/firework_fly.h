// A rocket that flies along its own up axis on the fixed step, and steers ever harder towards a point of its parent's
// space. It arrives only when a step ends near enough, so a fast one can overshoot and come round again. Once it heads
// straight for the point, it no longer does.
//
// Its shadow is the first child of the second child of its first child.
#pragma once

#include "platform/base/delegate.h"
#include "platform/scene/transform.h"

namespace Match3 {

class FireworkFly : public Engine::Component {
 public:
  // Angles are in degrees; the turn limits and their growth are for each step. Nothing depends on the third stage's.
  void SetParames(float x, float y, float angle_differ, float angle_fix_start, float angle_fix_mid,
                  float start_duration, float mid_duration, float stage2_angle_change_unit,
                  float stage3_angle_change_unit, float speed_max, float speed_a, float speed_start,
                  float shadow_offset, float target_offset, Engine::Action<> end_call);
  void StartFly();
  // The flight's schedule runs on.
  void ChangeFinish(float x, float y, Engine::Action<> end_call);
  // Drops the end callback without calling it.
  void Finish();

  // How fast the shadow moves away at take-off and closes in on landing.
  float _shadow_speed = 0.1f;

 protected:
  void OnCreate() override;

 private:
  enum class Fly_State { takeoff, fly, land };

  // Anticlockwise from straight down, from 0 up to 360.
  float HeadingOfTarget() const;
  void FixedUpdate() override;
  void RaiseTurnLimit();
  void Steer(float heading);
  void Advance(float step);
  void MoveShadow(float dt);

  float _angle_differ = 20;  // Half the band round the target in which it does not turn.
  float _angle_fix = 1;      // The present turn limit.
  float _angle_fix_start = 0.3f;
  float _angle_fix_mid = 15;
  float _start_duration = 0.4f;
  float _mid_duration = 5;  // From then on it points straight at the target.
  float _stage2_angle_change_unit = 3;
  float _speed = 30;
  float _speed_max = 30;
  float _speed_a = 20;
  float _shadow_offset = 5;
  float _target_offset = 0.1f;

  Engine::Vector3 _targetPos;
  float _t = 0;
  bool _moving = false;
  float _curr_shadow_offset = 0;
  Fly_State curr_state = Fly_State::takeoff;
  Engine::Action<> _endCall;
  Engine::Ref<Engine::Transform> shadow;
};

}  // namespace Match3
