// Makes a character wander between the waypoints below this object: it waits, walks straight to the next, strikes a
// pose there and tells the area. A click on a character that has a PelkFarmerController makes it stop and greet.
//
// Disabling the path resets it, but lets a walk that is under way end.
#pragma once

#include <string>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/motion/tween/tween.h"
#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace Engine {
class Animator;
}

namespace Match3::Mainland {

class PelkArea;
class PelkFarmerController;
class PelkPath;

// Random may choose the waypoint where the character stands.
enum class PelkPathMoveType : int32_t { Sequence, Random };
LUMO_ENUM_NAMES(PelkPathMoveType, Sequence, Random)

class PelkPathPoint : public Engine::Component {
 public:
  Engine::Ref<PelkPath> Path;
  float PointStayTime = 5;
  // For the listeners of the arrival.
  int32_t MessageGroupId = 0;
  // One is chosen at random: a state of the animator, or "switch:" and the name of a path beside this one.
  std::vector<std::string> AnimationTriggers;
};

class PelkPath : public Engine::Component {
 public:
  PelkPathMoveType MoveType = PelkPathMoveType::Random;
  Engine::Ref<Engine::SceneObject> Target;
  Engine::Ref<PelkPathPoint> StartPoint;
  float StartPointStayTime = 3;
  // Units a second.
  float MoveSpeed = 1;
  // Who hears of the arrivals. Set by the scripts.
  Engine::Ref<PelkArea> Area;

  // These three are found when the path is created.
  Engine::Ref<Engine::Animator> TargetAnimator() const { return animator_; }
  Engine::Ref<PelkFarmerController> FarmerController() const { return controller_; }
  const std::vector<Engine::Ref<PelkPathPoint>>& PathPoints() const { return points_; }

  bool IsPlayingHello() const { return playing_hello_; }
  bool IsPlayingCustomAnim() const { return playing_custom_; }
  // The character takes no decisions until StopCustomAnim.
  void PlayCustomAnim(std::string_view animation);
  void StopCustomAnim() { playing_custom_ = false; }

 protected:
  void OnCreate() override;
  void OnEnable() override { playing_hello_ = false; }
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Update() override;

  void BindTarget();
  bool IsDrivenByAnother() const;
  void Begin();
  void Decide();
  void WalkTo(Engine::Ref<PelkPathPoint> point);
  void Arrive();
  void StrikePose();
  void SwitchTo(const std::string& path_name);
  void Greet();
  Engine::Task<> EndGreetingAfter(float seconds);
  void Play(std::string_view animation, float fade) const;
  void Wait(float seconds);

  Engine::Ref<Engine::Animator> animator_;
  Engine::Ref<PelkFarmerController> controller_;
  std::vector<Engine::Ref<PelkPathPoint>> points_;
  size_t current_ = 0;  // Where the character stands, or is going.
  double next_point_time_ = 0;
  Engine::Tween move_;
  Engine::Ref<PelkPathPoint> destination_;  // Of that tween.
  bool started_ = false;
  bool walking_ = false;
  bool switching_ = false;
  bool playing_hello_ = false;
  bool playing_custom_ = false;
};

}  // namespace Match3::Mainland
