/*
 * Walks a farmer along a spline by means of a state machine. StartWalkAround sends the start
 * event, and CheckStart picks walk, or over if there is no spline. Update then feeds the machine:
 * the update event drives StepWalk and StepBack, and the end of an animation takes idle back to
 * walk. A walk turns to idle when its time is up, and to back at the end of an open spline.
 */
#include "farm/farmers/pelk_farmer_controller.h"

#include "core/kit/logging/lumo_log.h"
#include "farm/farmers/pelk_farmer.h"
#include "platform/base/random.h"
#include "platform/motion/spline.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

constexpr int32_t kShortestWalk = 6;
constexpr int32_t kLongestWalk = 9;
constexpr float kRestAtEnd = 2;

// None of the machine's handlers needs what it is told.
template <auto Method>
auto Handler(PelkFarmerController* controller) {
  return Guarded(controller, [controller](const auto&...) { return (controller->*Method)(); });
}

}  // namespace

void PelkFarmerController::OnCreate() {
  PelkClickableBase::OnCreate();
  Machine();
}

LumoKit::RedirectFSM::Controller& PelkFarmerController::Machine() {
  using Self = PelkFarmerController;
  // Built on first use, so StartWalkAround also works on a controller whose OnCreate has not run
  // yet.
  if (machine_) return *machine_;
  farmer_ = GetComponent<PelkFarmer>();
  auto& machine = machine_.emplace("Farmer");
  idle_ = machine.NewState("idle");
  walk_ = machine.NewState("walk");
  back_ = machine.NewState("back");
  machine.NewState("exit");
  over_ = machine.NewState("over");

  machine.AddTransition(EVT_START, Handler<&Self::CheckStart>(this));
  idle_->OnEnter = Handler<&Self::EnterIdle>(this);
  idle_->AddTransition(EVT_ANIM_END, walk_);
  walk_->OnEnter = Handler<&Self::EnterWalk>(this);
  walk_->AddTransition(EVT_UPDATE, Handler<&Self::StepWalk>(this));
  back_->OnEnter = Handler<&Self::EnterBack>(this);
  back_->AddTransition(EVT_UPDATE, Handler<&Self::StepBack>(this));
  return machine;
}

void PelkFarmerController::SetFarmerPath(Ref<SplineContainer> spline) {
  spline_ = spline;
  spline_length_ = spline ? spline->Length() : 0;
  // The state stays as it is, so a farmer that is walking goes on from the start of the new path.
  progress_ = 0;
}

void PelkFarmerController::StartWalkAround() { Machine().Event(EVT_START); }

void PelkFarmerController::OnClick() {
  if (OnClickAction && (!Scope || Scope->IsEmpty())) OnClickAction(this);
}

void PelkFarmerController::Update() {
  if (IsOver()) return;
  machine_->Event(EVT_UPDATE);
  // Sent in other states too, but only idle has a transition for it, so a walk is not cut short
  // when its animation runs out.
  if (farmer_ && farmer_->IsAnimationOver({})) machine_->Event(EVT_ANIM_END);
}

PelkFarmerController::StatePtr PelkFarmerController::CheckStart() {
  if (spline_) return walk_;
  LumoKit::LumoLog::Error("ovk/area/> " + Name() + " cannot walk: the spline container is missing");
  return over_;
}

void PelkFarmerController::EnterIdle() { Play(Random::Shared().Range(0, 2) == 0 ? ANIM_IDLE1 : ANIM_IDLE2); }

void PelkFarmerController::EnterWalk() {
  // Range leaves out its upper bound, hence the + 1: a walk lasts 6, 7, 8 or 9 seconds.
  time_left_ = static_cast<float>(Random::Shared().Range(kShortestWalk, kLongestWalk + 1));
  GetObject().SetActive(true);
  Place();
  Play(ANIM_WALK);
}

// Place is not called here, so the farmer rests for 2 seconds where the walk ended and moves to
// the start only when EnterWalk places it.
void PelkFarmerController::EnterBack() {
  time_left_ = kRestAtEnd;
  progress_ = 0;
  Play(ANIM_IDLE1);
}

PelkFarmerController::StatePtr PelkFarmerController::StepWalk() {
  if (!spline_) return over_;
  time_left_ -= Time::DeltaTime();
  if (time_left_ <= 0) return idle_;
  // The progress is a share of the length: at speed 2 on a path of 20, a frame of 0.1 seconds adds
  // 2 * 0.1 / 20 = 0.01. A path of length 0 would divide by zero, so there the farmer stays put.
  if (spline_length_ > 0) progress_ += walkSpeed * Time::DeltaTime() / spline_length_;
  if (progress_ > 1) {
    if (!spline_->Closed()) return back_;
    // A closed path starts over within the same walk, and what went beyond 1 is dropped.
    progress_ = 0;
  }
  Place();
  return nullptr;
}

PelkFarmerController::StatePtr PelkFarmerController::StepBack() {
  time_left_ -= Time::DeltaTime();
  return time_left_ <= 0 ? walk_ : nullptr;
}

void PelkFarmerController::Play(std::string_view animation) const {
  if (farmer_) farmer_->SetAnimation(std::string(animation));
}

void PelkFarmerController::Place() const {
  if (!spline_ || !farmer_) return;
  const PathPoint point = spline_->Evaluate(progress_);
  GetTransform().SetPosition(point.position);
  if (const Ref<Transform> body = farmer_->body) {
    // Leaving out the tangent's y keeps the body from pitching on a slope. The next step clears
    // the local x and z angles, which a tilted parent could otherwise bring in.
    body->SetRotation(Quaternion::LookRotation({point.tangent.x, 0, point.tangent.z}));
    body->SetLocalEulerAngles({0, body->LocalEulerAngles().y, 0});
  }
}

}  // namespace Match3::Mainland
