// Makes the farmer on its object stroll along a spline, and reports clicks on it.
//
// It walks for 6 to 9 seconds, plays one idle animation, and walks on. At the end of an open spline it rests for two
// seconds and starts again from the beginning.
#pragma once

#include "core/kit/utilities/redirect_fsm.h"
#include "farm/pelk_clickable.h"

namespace Engine {
class SplineContainer;
}

namespace Match3::Mainland {

class PelkFarmer;
class PelkPath;

class PelkFarmerController : public PelkClickableBase {
 public:
  // The animator's states.
  static constexpr std::string_view ANIM_HELLO = "hello";
  static constexpr std::string_view ANIM_WALK = "walk";
  static constexpr std::string_view ANIM_IDLE1 = "idle01";
  static constexpr std::string_view ANIM_IDLE2 = "idle02";
  static constexpr std::string_view ANIM_OVER = "over";
  // The machine's events.
  static constexpr std::string_view EVT_START = "start";
  static constexpr std::string_view EVT_UPDATE = "update";
  static constexpr std::string_view EVT_ANIM_END = "anim_end";

  // Units a second.
  float walkSpeed = 2;
  // The waypoint path that drives this farmer; it keeps others from starting.
  Engine::Ref<PelkPath> CurrentRunPath;
  Engine::Action<Engine::Ref<PelkFarmerController>> OnClickAction;

  // From its beginning.
  void SetFarmerPath(Engine::Ref<Engine::SplineContainer> spline);
  // Without a path it logs an error and is over.
  void StartWalkAround();
  bool IsOver() const { return !machine_ || !machine_->State() || machine_->State() == over_; }

  // Ignored while a node runs in the scope.
  void OnClick() override;

 protected:
  void OnCreate() override;

 private:
  using StatePtr = LumoKit::RedirectFSM::StatePtr;

  LumoKit::RedirectFSM::Controller& Machine();
  void Update() override;

  StatePtr CheckStart();
  void EnterIdle();
  void EnterWalk();
  void EnterBack();
  StatePtr StepWalk();
  StatePtr StepBack();
  void Play(std::string_view animation) const;
  void Place() const;

  Engine::Ref<PelkFarmer> farmer_;
  Engine::Ref<Engine::SplineContainer> spline_;
  float spline_length_ = 0;
  float progress_ = 0;   // From 0 to 1.
  float time_left_ = 0;  // Of the walk, or of the rest at the end.
  std::optional<LumoKit::RedirectFSM::Controller> machine_;
  StatePtr idle_, walk_, back_, over_;
};

}  // namespace Match3::Mainland
