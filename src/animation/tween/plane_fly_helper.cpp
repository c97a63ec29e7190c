/*
 * Moves a plane along quadratic curves, one step for each Update, as a small state machine.
 * PlaneFly runs a timed flight, PlaneCruise brakes along the old curve before a flight to the new
 * target, and PlaneCruiseFollow chases a transform. The phases share now_, from which PlaneCruise
 * takes the plane's present speed. A step that brings the phase to Idle makes Update run the end
 * callback.
 */
#include "animation/tween/plane_fly_helper.h"

#include "animation/tween/utween.h"
#include "platform/motion/bezier_path.h"
#include "platform/motion/clips/animator.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

namespace Match3::Animation {
namespace {

using namespace Engine;

constexpr int32_t kFlying = 2;
constexpr float kArrivalFraction = 0.98f;
// The board, from the parent's origin.
constexpr Vector2 kControlBox{13.49f, 16.33f};

}  // namespace

void PlaneFlyHelper::OnCreate() {
  if (GetTransform().ChildCount() > 0) anim = GetTransform().GetChild(0)->GetComponent<Animator>();
}

void PlaneFlyHelper::SetFlyParams(float interpolate, float ctrl_scale, float duration, float slow_down_limit, float,
                                  float max_dis, float follow_speed, float min_duration, Action<> fly_end_call) {
  _interpolate = interpolate;
  _ctrlScale = ctrl_scale;
  // _duration is overwritten for each flight, while _durationConst keeps the full length that
  // DurationFor scales.
  _duration = _durationConst = duration;
  _slowDownLimit = slow_down_limit;
  _maxDis = max_dis;
  _followSpeed = follow_speed;
  _minDuration = min_duration;
  _flyEndCall = std::move(fly_end_call);
  if (anim) anim->SetEnabled(true);
  SetFlyInteger(kFlying);
}

void PlaneFlyHelper::SetFlyInteger(int32_t value) {
  if (anim) anim->SetInteger("fly", value);
}

void PlaneFlyHelper::Finish() {
  now_ = {};
  _flyEndCall = nullptr;
}

void PlaneFlyHelper::SetReplayDtAndIndex(List<float> dt, int32_t index) {
  // The index is stored unsigned, so a negative one would wrap to a huge number. One past the end
  // is accepted and means real frame times.
  if (index < 0) throw OutOfRangeError("A replay's index cannot be negative");
  _dtQueue = std::move(dt);
  _frame_index = index;
}

// Leaves the rest of now_ alone, so a redirected plane keeps its progress; PlaneFly clears it
// beforehand.
void PlaneFlyHelper::Begin(Phase phase) {
  SetFlyInteger(kFlying);
  now_.phase = phase;
  now_.isStart = true;
}

// With 3 seconds for a _maxDis of 4.26, a distance of 1.42 takes 1 second.
float PlaneFlyHelper::DurationFor(float distance) const {
  return distance < _maxDis ? _durationConst * distance / _maxDis : _durationConst;
}

// A control outside the box is computed again with the scale's sign reversed, and that second
// result is used as it comes. StepFollow skips the box test: it places the control anew in each
// step, where a change of sign would shift the curve under the plane.
void PlaneFlyHelper::PlaceControl(bool keep_in_box) {
  _ctrl = UTween::CalcCtrlPoint(_start, _target, _interpolate, _ctrlScale);
  const bool outside = _ctrl.x < 0 || _ctrl.x > kControlBox.x || _ctrl.y < 0 || _ctrl.y > kControlBox.y;
  if (keep_in_box && outside) _ctrl = UTween::CalcCtrlPoint(_start, _target, _interpolate, -_ctrlScale);
}

void PlaneFlyHelper::MoveTo(float t) {
  now_.lastT = t;
  GetTransform().SetLocalPosition(QuadraticBezier(_start, _ctrl, _target, t));
}

float PlaneFlyHelper::PlaneFly(float tx, float ty) {
  now_ = {};
  Begin(Phase::Flying);
  _start = GetTransform().LocalPosition();
  _target = {tx, ty, 0};
  _duration = Mathf::Max(DurationFor(Vector3::Distance(_start, _target)), _minDuration);
  PlaceControl(true);
  return _duration;
}

float PlaneFlyHelper::PlaneCruise(float tx, float ty, Action<> fly_end_call) {
  // Read before Begin overwrites the phase. A plane that is already braking keeps its speed and
  // deceleration, and only its destination and callback change.
  const bool already_slowing = now_.phase == Phase::Slowing;
  Begin(Phase::Slowing);
  _flyEndCall = std::move(fly_end_call);
  cruise_target_ = {tx, ty, 0};
  // From the world position, although the target is local: a parent's offset changes the duration.
  _duration = DurationFor(Vector3::Distance(GetTransform().Position(), cruise_target_));
  // StepFlight divides by the duration, so a target at no distance gets the full one.
  if (_duration == 0) _duration = _durationConst;

  if (!already_slowing) {
    now_.followT = 0;
    // Speed is the last step's progress over its time: 0.03 in 0.02 seconds gives 1.5. With a
    // gScale of 2.5 the deceleration is then 4 squared, 16, and falling to a limit of 1 takes 0.5
    // / 16, about 0.03 seconds.
    now_.speedT = now_.lastTime != 0 ? Mathf::Abs(now_.offsetT) / now_.lastTime : 0;
    now_.currg = (now_.speedT + gScale) * (now_.speedT + gScale);
    if (now_.currg == 0) now_.currg = gScale;
    _duration = Mathf::Max(_duration, _minDuration);
  }
  const float excess = now_.speedT - _slowDownLimit;
  if (excess <= 0) return _duration;
  if (excess / now_.currg <= _minSlowDownT) return excess / now_.currg + _duration;
  // Braking would take too long, so the deceleration is raised until it lasts exactly
  // _minSlowDownT.
  now_.currg = excess / _minSlowDownT;
  return _minSlowDownT + _duration;
}

float PlaneFlyHelper::PlaneCruiseFollow(Ref<Transform> target, Action<> fly_end_call) {
  _target = ToVector3(target->LocalPosition().XY());
  if (now_.phase != Phase::Following) {
    now_.followTarget = target;
    now_.followT = 0;
    _start = GetTransform().LocalPosition();
  }
  Begin(Phase::Following);
  _flyEndCall = std::move(fly_end_call);
  // The rest of the curve at a constant speed: from 0.4 at 1.2 a second, 0.5 seconds remain.
  return (1 - now_.followT) / _followSpeed;
}

float PlaneFlyHelper::TakeStepTime() {
  return _dtQueue && _frame_index < _dtQueue->size() ? (*_dtQueue)[_frame_index++] : Time::DeltaTime();
}

void PlaneFlyHelper::Update() {
  switch (now_.phase) {
    // Returns before TakeStepTime, so an idle plane uses up no recorded times.
    case Phase::Idle: return;
    case Phase::Flying: StepFlight(TakeStepTime()); break;
    case Phase::Slowing: StepSlowDown(TakeStepTime()); break;
    case Phase::Following: StepFollow(TakeStepTime()); break;
  }
  if (now_.phase != Phase::Idle || !now_.isStart || !_flyEndCall) return;
  _flyEndCall();
  // Also a callback that was set during the call.
  _flyEndCall = nullptr;
  now_.isStart = false;
}

void PlaneFlyHelper::StepFlight(float dt) {
  // Tested before the time advances, so the step that ends the flight does not move the plane.
  if (now_.time >= kArrivalFraction * _duration) {
    now_.phase = Phase::Idle;
    return;
  }
  now_.time += dt;
  const float fraction = now_.time / _duration;
  float t = curve ? curve->Evaluate(fraction) : fraction;
  if (now_.accelerate) {
    const float curve_speed = (t - std::exchange(now_.lastCurveT, t)) / dt, carried = now_.lastT + dt * now_.speedT;
    // The plane's own speed holds while the curve is slower or its progress lies behind. Once
    // neither is true the curve takes over for the rest of the flight.
    now_.accelerate = curve_speed < now_.speedT || t < carried;
    if (now_.accelerate) t = carried;
  }
  t = Mathf::Min(t, 1);
  // PlaneCruise derives the speed from these two if it interrupts the flight.
  now_.lastTime = dt;
  now_.offsetT = t - now_.lastT;
  MoveTo(t);
}

void PlaneFlyHelper::StepSlowDown(float dt) {
  // Slow enough to turn: a flight to cruise_target_ starts from the present place, and the rest of
  // this step already moves the plane along the new curve.
  if (now_.speedT <= _slowDownLimit) {
    now_.phase = Phase::Flying;
    now_.accelerate = true;
    now_.time = now_.lastT = 0;
    _start = GetTransform().LocalPosition();
    _target = cruise_target_;
    PlaceControl(true);
  }
  now_.speedT = Mathf::Max(0, now_.speedT - now_.currg * dt);
  now_.offsetT = now_.speedT * dt;
  MoveTo(now_.lastT + now_.offsetT);
}

void PlaneFlyHelper::StepFollow(float dt) {
  // The end of the curve moves with the transform while its start stays, so the control has to be
  // placed again too. Without a transform the last target remains.
  if (now_.followTarget) _target = now_.followTarget->LocalPosition();
  PlaceControl(false);
  const float t = now_.followT + _followSpeed * dt;
  now_.lastTime = dt;
  now_.offsetT = t - now_.lastT;
  now_.followT = Mathf::Min(t, 1);
  MoveTo(now_.followT);
  if (now_.followT >= 1) now_.phase = Phase::Idle;
}

}  // namespace Match3::Animation
