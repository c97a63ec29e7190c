/*
 * Update runs a loop of timed decisions: when next_point_time_ has passed, Decide picks a
 * waypoint, WalkTo starts a tween towards it, and the end of that tween calls Arrive, which sets
 * the next wait and strikes a pose. Begin has to come first, and it holds back while another path,
 * or the farmer's own spline walk, moves the same target. A pose may hand the character to another
 * path through SwitchTo, and a click leads to Greet, which cuts a walk short. The paths of one
 * farmer agree through the controller's CurrentRunPath.
 */
#include "farm/farmers/pelk_path.h"

#include <algorithm>

#include "core/kit/logging/lumo_log.h"
#include "farm/farmers/pelk_farmer_controller.h"
#include "farm/map/pelk_area.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using LumoKit::LumoLog;

constexpr std::string_view kSwitchPrefix = "switch:";
constexpr std::string_view kHello = PelkFarmerController::ANIM_HELLO;
// Cross-fades, in fractions of the new state.
constexpr float kPoseFade = 0.3f;
constexpr float kCustomFade = 0.1f;
constexpr float kHelloFade = 0.25f;
constexpr float kPauseAfterHello = 1;
constexpr float kShortestWalk = 0.1f;

// Both callers rule out a count of 0 beforehand, as no index would be valid then.
size_t RandomIndex(size_t count) { return Random::Shared().Range(0, static_cast<int32_t>(count)); }

// The walk is a local move of the target, while a waypoint may hang below another parent, so world
// positions can't be used directly.
Vector3 InParentSpaceOf(const SceneObject& object, const PelkPathPoint& point) {
  const Vector3 position = point.GetTransform().Position();
  const Ref<Transform> parent = object.GetTransform().Parent();
  return parent ? parent->InverseTransformPoint(position) : position;
}

// It stays upright on its parent's ground, however high or low the point is.
void Face(Transform& figure, Vector3 point) {
  const Ref<Transform> parent = figure.Parent();
  const Vector3 up = parent ? parent->Up() : Vector3::Up();
  const Vector3 origin = parent ? parent->Position() : figure.Position();
  // Takes away the height above the ground: with up (0, 1, 0) and origin (0, 0, 0), the point (3,
  // 2, 4) becomes (3, 0, 4).
  const Vector3 on_ground = point - up * Vector3::Dot(point - origin, up);
  figure.SetRotation(Quaternion::LookRotation(on_ground - figure.Position(), up));
}

// Without an animator, a controller or a clip of that name, the greeting counts as one second
// long.
float HelloLength(Ref<Animator> animator) {
  if (animator && animator->Controller()) {
    for (const auto& clip : animator->Controller()->AnimationClips()) {
      if (clip->Name() == kHello) return clip->Length();
    }
  }
  return 1;
}

}  // namespace

void PelkPath::OnCreate() {
  // The order of this list is the order that Sequence follows.
  points_ = GetComponentsInChildren<PelkPathPoint>();
  for (const Ref<PelkPathPoint> point : points_) point->Path = this;
  BindTarget();
}

void PelkPath::BindTarget() {
  if (!Target) return;
  animator_ = Target->GetComponentInChildren<Animator>();
  controller_ = Target->GetComponent<PelkFarmerController>();
  if (!controller_) return;
  // The earlier handler is kept, so several paths can listen to one farmer. The comparison
  // silences a path that has since been bound to another one.
  controller_->OnClickAction = [earlier = controller_->OnClickAction,
                                path = Ref(this)](Ref<PelkFarmerController> clicked) {
    if (earlier) earlier(clicked);
    if (path && path->controller_ == clicked) path->Greet();
  };
}

void PelkPath::OnDisable() {
  // With started_ cleared, the first Update after enabling goes through Begin and sets the
  // character on StartPoint again.
  walking_ = started_ = false;
  current_ = 0;
}

void PelkPath::OnDestroy() {
  if (!move_.IsActive()) return;
  move_.Kill();
  // Otherwise the walk animation would go on with the character standing still.
  Play("Idle", kPoseFade);
}

void PelkPath::PlayCustomAnim(std::string_view animation) {
  // This holds back Update alone; a tween that is under way goes on and ends in Arrive.
  playing_custom_ = true;
  Play(animation, kCustomFade);
}

void PelkPath::Update() {
  // A walk that somebody else has killed never arrives.
  if (!move_.IsActive()) walking_ = false;
  if (playing_custom_ || walking_ || !Target || !Target->ActiveInHierarchy()) return;
  if (!started_) return Begin();
  // Decide takes a remainder by the number of points, so an empty list has to stop here.
  if (Time::NowAsDouble() >= next_point_time_ && !points_.empty()) Decide();
}

bool PelkPath::IsDrivenByAnother() const {
  if (!controller_) return false;
  // By himself, along a spline.
  if (!IsActiveAndEnabled() && !controller_->IsOver()) return true;
  // A driver that is switched off doesn't count, so nobody has to clear CurrentRunPath when a path
  // is disabled.
  const Ref<PelkPath> driver = controller_->CurrentRunPath;
  return driver && driver != this && driver->IsActiveAndEnabled();
}

void PelkPath::Begin() {
  if (started_ || !Target || IsDrivenByAnother()) return;
  // The last walk of a path that was switched off may still be under way.
  for (const Ref<PelkPath> path : FindObjectsOfType<PelkPath>(true)) {
    if (path->Target == Target) path->move_.Kill();
  }
  current_ = 0;
  // Set before the checks below, so that a missing StartPoint is logged once and not in each
  // frame.
  started_ = true;
  walking_ = false;
  Wait(StartPointStayTime);
  if (!StartPoint)
    return LumoLog::Error("StartPoint is not set, please assign a StartPoint in the PelkPath inspector.");
  Target->GetTransform().SetLocalPosition(InParentSpaceOf(*Target, *StartPoint));
  if (points_.empty()) return LumoLog::Error("PathPoints is empty, please add path points in the PelkPath child.");
  if (controller_) controller_->CurrentRunPath = this;
  // Comes last because the pose may be a switch, which passes CurrentRunPath on. current_ is 0, so
  // the pose is one of the first waypoint's.
  if (StartPointStayTime > 0) StrikePose();
}

void PelkPath::Decide() {
  // With three points, Sequence goes from 0 to 1, 2 and back to 0.
  const size_t next =
      MoveType == PelkPathMoveType::Sequence ? (current_ + 1) % points_.size() : RandomIndex(points_.size());
  // exchange gives back the old index, so stays is true when Random picks the same point again or
  // the list has just one.
  const bool stays = next == std::exchange(current_, next);
  const Ref<PelkPathPoint> point = points_[next];
  if (!point) {
    // Without this wait the error would come again in the next frame. current_ has already moved
    // on, so Sequence gets past the gap.
    Wait(StartPointStayTime);
    return LumoLog::ErrorFormat("{0} NextPoint {1} is null, please check the PathPoints array.", Name(), next);
  }
  // Counts for a stay and for a walk too short to make; a real walk sets the wait anew in Arrive.
  Wait(point->PointStayTime);
  stays ? StrikePose() : WalkTo(point);
}

void PelkPath::WalkTo(Ref<PelkPathPoint> point) {
  Transform& walker = Target->GetTransform();
  const Vector3 end = InParentSpaceOf(*Target, *point);
  const float distance = Vector3::Distance(end, walker.LocalPosition());
  if (distance <= kShortestWalk) return;
  walking_ = true;
  Play("Walk", 0);
  destination_ = point;
  move_.Kill();
  // The time follows from the distance: 6 units at a speed of 1.5 take 4 seconds, and the linear
  // ease keeps that speed even.
  move_ = TweenEngine::A().LocalMove(walker, end, distance / MoveSpeed).SetEase(Ease::Linear);
  move_.OnComplete(Bind<&PelkPath::Arrive>(this));
  if (animator_) Face(animator_->GetTransform(), point->GetTransform().Position());
}

void PelkPath::Arrive() {
  const Ref<PelkPathPoint> point = destination_;
  move_ = {};
  walking_ = false;
  if (point) Wait(point->PointStayTime);
  // Needed even though a pose follows: a switch to an unknown path plays nothing, and the
  // character would keep walking on the spot.
  Play("Idle", kPoseFade);
  StrikePose();
  // The area hears of the arrival even if the pose has just switched this path off.
  if (Area && point) Area->OnArriveNewPoint.Invoke(point);
}

void PelkPath::StrikePose() {
  // A walk that ends after the path was disabled finds no point here and closes with a plain idle.
  const Ref<PelkPathPoint> point = current_ < points_.size() && IsActiveAndEnabled() ? points_[current_] : nullptr;
  if (!point || point->AnimationTriggers.empty()) return Play("Idle", kPoseFade);
  const std::string trigger = point->AnimationTriggers[RandomIndex(point->AnimationTriggers.size())];
  // "switch:pond" asks SwitchTo for the path "pond"; other triggers are played as they are.
  trigger.starts_with(kSwitchPrefix) ? SwitchTo(trigger.substr(kSwitchPrefix.size())) : Play(trigger, kPoseFade);
}

void PelkPath::SwitchTo(const std::string& path_name) {
  // Paths whose first waypoints lead to each other would hand the character round for ever.
  if (switching_) return Play("Idle", kPoseFade);
  const Ref<Transform> parent = GetTransform().Parent();
  const auto paths = parent ? parent->GetComponentsInChildren<PelkPath>(true) : std::vector<Ref<PelkPath>>();
  const auto found =
      std::ranges::find_if(paths, [&](Ref<PelkPath> path) { return path != this && path->Name() == path_name; });
  if (found == paths.end()) return LumoLog::Warning("未找到名为" + path_name + "的PelkPath");

  switching_ = true;
  const ScopeExit done([this] { switching_ = false; });
  const Ref<PelkPath> other = *found;
  // This path must be off and no longer the driver before the other begins, or IsDrivenByAnother
  // would turn the other away.
  GetObject().SetActive(false);
  if (controller_) controller_->CurrentRunPath = nullptr;
  other->GetObject().SetActive(true);
  // Binding again for the same target would only stack a second click handler.
  if (std::exchange(other->Target, Target) != Target) other->BindTarget();
  // Begin returns at once on a started path, and the other may have been running already.
  other->started_ = false;
  other->Begin();
}

void PelkPath::Greet() {
  if (playing_hello_ || IsDrivenByAnother()) return;
  playing_hello_ = true;
  const float length = HelloLength(animator_);
  // First, so that the greeting ends even if a listener of the arrival fails.
  EndGreetingAfter(length);
  try {
    if (move_.IsActive()) {
      move_.Kill();
      // Does the bookkeeping of the walk that was cut short, and it sets the wait that is compared
      // below.
      Arrive();
    }
    Play(kHello, kHelloFade);
    if (animator_) animator_->GetTransform().SetLocalEulerAngles({0, 180, 0});
    // The longer wait wins: at time 10 with a greeting of 2 seconds, a wait until 12 grows to 13,
    // while one until 15 stays.
    next_point_time_ = std::max(next_point_time_, Time::NowAsDouble() + length + kPauseAfterHello);
  } catch (const Error&) {
    LumoLog::Exception(std::current_exception());
  }
}

Task<> PelkPath::EndGreetingAfter(float seconds) {
  co_await Seconds(seconds);
  playing_hello_ = false;
  // Replaces the greeting with a pose of the current waypoint, unless somebody else has taken over
  // the character meanwhile.
  if (!IsDrivenByAnother()) StrikePose();
}

void PelkPath::Play(std::string_view animation, float fade) const {
  if (!animator_) return;
  animator_->KeepsState = true;
  // The animator gets "Idle" as "idle". The test for "fix" sees the name before that change, so
  // only this exact spelling skips the fade.
  animator_->CrossFade(Text::ToLower(animation), animation == "fix" ? 0 : fade);
}

void PelkPath::Wait(float seconds) { next_point_time_ = Time::NowAsDouble() + seconds; }

}  // namespace Match3::Mainland
