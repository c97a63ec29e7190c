/*
 * Describes the farmers, what moves them, and their paths to the type registry.
 * RegisterFarmerTypes is called by RegisterFarmTypes and runs two groups: RegisterWalkers for the
 * characters, their controller and the spline follower, and RegisterPaths for the paths and their
 * points. Constants are offered as static properties whose lambdas return the C++ values, so
 * scripts and C++ code share one definition.
 */
#include "farm/farm_types.h"
#include "farm/farmers/pelk_farmer.h"
#include "farm/farmers/pelk_farmer_controller.h"
#include "farm/farmers/pelk_path.h"
#include "farm/farmers/pelk_spline_follower.h"
#include "farm/map/pelk_area.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/spline.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

// Lets a script that holds an object, not its spline, set the path. It is registered under the
// same name as the member function, so the two are told apart by their argument. An object without
// a SplineContainer clears the path, and a start after that leads to the over state.
void SetPathOfObject(PelkFarmerController& controller, SceneObject& object) {
  controller.SetFarmerPath(object.GetComponent<SplineContainer>());
}

void RegisterWalkers(TypeRegistry& types) {
  // The empty defaults let a script ask without a name, which means the animation that was set
  // last: after SetAnimation("wave"), IsAnimationOver() asks about "wave".
  types.Class<PelkFarmer, Component>("Match3.Mainland.PelkFarmer")
      .Field<&PelkFarmer::body>("body")
      .Field<&PelkFarmer::npcType>("npcType")
      .Field<&PelkFarmer::npcIndex>("npcIndex")
      .Property<&PelkFarmer::Animator>("Animator")
      .Method<&PelkFarmer::SetAnimation>("SetAnimation")
      .Method<&PelkFarmer::IsAnimationPlaying>("IsAnimationPlaying")
      .Defaults("")
      .Method<&PelkFarmer::IsAnimationOver>("IsAnimationOver")
      .Defaults("");
  // A script calls SetFarmerPath before StartWalkAround, because the start looks for the spline at
  // that moment and ends in the over state without one. OnClickAction is a field that the script
  // fills; OnClick calls it if it is set and the Scope is absent or empty.
  types.Class<PelkFarmerController, PelkClickableBase>("Match3.Mainland.PelkFarmerController")
      .StaticProperty<[] { return PelkFarmerController::ANIM_HELLO; }>("ANIM_HELLO")
      .StaticProperty<[] { return PelkFarmerController::ANIM_WALK; }>("ANIM_WALK")
      .StaticProperty<[] { return PelkFarmerController::ANIM_IDLE1; }>("ANIM_IDLE1")
      .StaticProperty<[] { return PelkFarmerController::ANIM_IDLE2; }>("ANIM_IDLE2")
      .StaticProperty<[] { return PelkFarmerController::ANIM_OVER; }>("ANIM_OVER")
      .StaticProperty<[] { return PelkFarmerController::EVT_START; }>("EVT_START")
      .StaticProperty<[] { return PelkFarmerController::EVT_UPDATE; }>("EVT_UPDATE")
      .StaticProperty<[] { return PelkFarmerController::EVT_ANIM_END; }>("EVT_ANIM_END")
      .Field<&PelkFarmerController::walkSpeed>("walkSpeed")
      .Field<&PelkFarmerController::CurrentRunPath>("CurrentRunPath")
      .Transient()
      .Field<&PelkFarmerController::OnClickAction>("OnClickAction")
      .Property<&PelkFarmerController::IsOver>("IsOver")
      .Method<&PelkFarmerController::SetFarmerPath>("SetFarmerPath")
      .Method<&SetPathOfObject>("SetFarmerPath")
      .Method<&PelkFarmerController::StartWalkAround>("StartWalkAround");
  // Update is listed as a method here, unlike that of PelkFarmerController, so scripts can call it
  // themselves. The nullptr is a default for StartFollow, which lets a script leave that argument
  // out.
  types.Class<PelkSplineFollower, Component>("Match3.Mainland.PelkSplineFollower")
      .StaticProperty<[] { return PelkSplineFollower::STATE_NONE; }>("STATE_NONE")
      .StaticProperty<[] { return PelkSplineFollower::STATE_STARTED; }>("STATE_STARTED")
      .StaticProperty<[] { return PelkSplineFollower::STATE_FINISHED; }>("STATE_FINISHED")
      .Field<&PelkSplineFollower::speed>("speed")
      .Field<&PelkSplineFollower::changeForward>("changeForward")
      .Property<&PelkSplineFollower::Finished>("Finished")
      .Method<&PelkSplineFollower::PrepareObjects>("PrepareObjects")
      .Method<&PelkSplineFollower::StartFollow>("StartFollow")
      .Defaults(nullptr)
      .Method<&PelkSplineFollower::Stop>("Stop")
      .Method<&PelkSplineFollower::Update>("Update");
}

void RegisterPaths(TypeRegistry& types) {
  // Only the type and its name are given; the enumerators are not listed here, unlike the members
  // of the classes.
  types.Enum<PelkPathMoveType>("Match3.Mainland.PelkPathMoveType");
  types.Class<PelkPathPoint, Component>("Match3.Mainland.PelkPathPoint")
      .Field<&PelkPathPoint::Path>("Path")
      .Transient()
      .Field<&PelkPathPoint::PointStayTime>("PointStayTime")
      .Field<&PelkPathPoint::MessageGroupId>("MessageGroupId")
      .Field<&PelkPathPoint::AnimationTriggers>("AnimationTriggers");
  // Field gives direct access to a member, while Property goes through a function of the class, so
  // what is read there may be worked out on each call. Of the fields, only Area is marked
  // Transient.
  types.Class<PelkPath, Component>("Match3.Mainland.PelkPath")
      .Field<&PelkPath::MoveType>("MoveType")
      .Field<&PelkPath::Target>("Target")
      .Field<&PelkPath::StartPoint>("StartPoint")
      .Field<&PelkPath::StartPointStayTime>("StartPointStayTime")
      .Field<&PelkPath::MoveSpeed>("MoveSpeed")
      .Field<&PelkPath::Area>("Area")
      .Transient()
      .Property<&PelkPath::TargetAnimator>("TargetAnimator")
      .Property<&PelkPath::PathPoints>("PathPoints")
      .Property<&PelkPath::FarmerController>("FarmerController")
      .Property<&PelkPath::IsPlayingHello>("IsPlayingHello")
      .Property<&PelkPath::IsPlayingCustomAnim>("IsPlayingCustomAnim")
      .Method<&PelkPath::PlayCustomAnim>("PlayCustomAnim")
      .Method<&PelkPath::StopCustomAnim>("StopCustomAnim");
}

}  // namespace

void RegisterFarmerTypes(TypeRegistry& types) {
  RegisterWalkers(types);
  RegisterPaths(types);
}

}  // namespace Match3::Mainland
