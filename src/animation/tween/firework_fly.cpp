/*
 * Steers a rocket to its target in fixed steps. Each step finds the target's heading, turns the
 * rocket towards it, moves it along its up axis, raises its speed and then places its shadow.
 * SetParames supplies the tuning and the target, and StartFly sets the steps going. The step that
 * ends within _target_offset stops the flight and runs the end callback.
 */
#include "animation/tween/firework_fly.h"

#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/scene/time.h"

namespace Match3 {
namespace {

using namespace Engine;

// It lands when the target is this near, and this little to the right of straight below.
constexpr float kLandingDistance = 3;
constexpr float kLandingHeading = 10;

}  // namespace

// Checks the child count at each level, because SetParames and MoveShadow use the shadow without
// testing it.
void FireworkFly::OnCreate() {
  Ref<Transform> below = GetTransform();
  for (const int32_t index : {0, 1, 0}) {
    if (index >= below->ChildCount()) {
      throw InvalidOperationError(Format(
          "The rocket '{0}' has no shadow, which is the first child of the second child of its first child", Name()));
    }
    below = below->GetChild(index);
  }
  shadow = below;
}

void FireworkFly::SetParames(float x, float y, float angle_differ, float angle_fix_start, float angle_fix_mid,
                             float start_duration, float mid_duration, float stage2_angle_change_unit, float,
                             float speed_max, float speed_a, float speed_start, float shadow_offset,
                             float target_offset, Action<> end_call) {
  GetTransform().SetRotation({});
  shadow->SetPosition(GetTransform().Position());
  ChangeFinish(x, y, std::move(end_call));
  _angle_fix = 1;
  _angle_differ = angle_differ;
  _angle_fix_start = angle_fix_start;
  _angle_fix_mid = angle_fix_mid;
  _start_duration = start_duration;
  _mid_duration = mid_duration;
  _stage2_angle_change_unit = stage2_angle_change_unit;
  _speed_max = speed_max;
  _speed_a = speed_a;
  _speed = speed_start;
  _shadow_offset = shadow_offset;
  _target_offset = target_offset;
}

// Resetting _t restarts the turn limit's schedule, which depends on the time since this call.
void FireworkFly::StartFly() {
  curr_state = Fly_State::takeoff;
  _moving = true;
  _t = 0;
}

void FireworkFly::ChangeFinish(float x, float y, Action<> end_call) {
  _targetPos = {x, y, 0};
  _endCall = std::move(end_call);
}

void FireworkFly::Finish() {
  _endCall = nullptr;
  _moving = false;
}

// The signed angle runs from -180 to 180, so adding 270 keeps it positive before the remainder. A
// target to the left gives 0 + 270 = 270, and one straight below gives 90 + 270 = 360, which
// becomes 0.
float FireworkFly::HeadingOfTarget() const {
  const Vector2 direction = (_targetPos - GetTransform().LocalPosition()).Normalized().XY();
  return std::fmod(Vector2::SignedAngle(Vector2::Left(), direction) + 270, 360.0f);
}

void FireworkFly::FixedUpdate() {
  if (!_moving) return;
  const float dt = Time::FixedDeltaTime(), heading = HeadingOfTarget();
  _t += dt;
  RaiseTurnLimit();
  Steer(heading);
  Advance(_speed * dt);
  // The test precedes the addition, so the speed can pass _speed_max by up to one step's gain.
  if (_speed < _speed_max) _speed += _speed_a * dt;
  MoveShadow(dt);

  const float distance = Vector3::Distance(GetTransform().LocalPosition(), _targetPos);
  if (distance <= kLandingDistance && heading < kLandingHeading) curr_state = Fly_State::land;
  if (!(distance <= _target_offset)) return;
  // Cleared before the call, so a callback that calls StartFly leaves the new flight running.
  _moving = false;
  if (_endCall) _endCall();
  // Also a callback that was set during the call.
  _endCall = nullptr;
}

// With limits of 0.3 and 15 and a growth of 3, the steps after _start_duration allow 3.3, 6.3,
// 9.3, 12.3, 15.3 and then 15: the limit may overshoot for one step before it settles.
void FireworkFly::RaiseTurnLimit() {
  if (_t <= _start_duration) {
    _angle_fix = _angle_fix_start;
  } else if (_t < _mid_duration) {
    _angle_fix = _angle_fix < _angle_fix_mid ? _angle_fix + _stage2_angle_change_unit : _angle_fix_mid;
  }
}

void FireworkFly::Steer(float heading) {
  Transform& rocket = GetTransform();
  // Headings count from straight down but a rotation of 0 points the nose up, hence the 180.
  if (_t >= _mid_duration) return rocket.SetEulerAngles({0, 0, heading - 180});
  // How far anticlockwise the target lies from the nose, from -180 up to 180.
  const float error = std::fmod(heading - rocket.EulerAngles().z + 360, 360.0f) - 180;
  // Only the part outside the band is turned, so the nose stops at its edge. An error of -90 with
  // a band of 20 leaves 70, of which one step turns at most _angle_fix, clockwise.
  const float beyond_band = Mathf::Abs(error) - _angle_differ;
  if (beyond_band <= 0) return;
  rocket.SetEulerAngles(rocket.EulerAngles() + Vector3{0, 0, Mathf::Sign(error) * Mathf::Min(beyond_band, _angle_fix)});
}

void FireworkFly::Advance(float step) {
  Transform& rocket = GetTransform();
  const auto to_target = [&] { return (_targetPos - rocket.LocalPosition()).XY(); };
  // The direction to the target reverses when the step passes it, which makes the dot product
  // negative: from 2 short to 1 beyond gives -2. The rocket is then put on the target, where
  // FixedUpdate finds it arrived.
  const Vector2 before = to_target();
  rocket.Translate(Vector3::Up() * step);
  // Past the target it would turn round, and fly to and fro across it.
  if (_t >= _mid_duration && !(Vector2::Dot(before, to_target()) > 0)) rocket.SetLocalPosition(_targetPos);
}

void FireworkFly::MoveShadow(float dt) {
  if (curr_state == Fly_State::takeoff) {
    _curr_shadow_offset += _shadow_speed * dt;
    if (_curr_shadow_offset >= _shadow_offset) curr_state = Fly_State::fly;
  } else if (curr_state == Fly_State::land && _curr_shadow_offset > 0) {
    _curr_shadow_offset = Mathf::Max(_curr_shadow_offset - _shadow_speed * dt, 0);
  }
  // Removes what the last take-off step added beyond the full offset.
  if (curr_state == Fly_State::fly) _curr_shadow_offset = _shadow_offset;
  shadow->SetPosition(GetTransform().Position() + Vector3::Down() * _curr_shadow_offset);
}

}  // namespace Match3
