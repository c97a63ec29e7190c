// Components that define one tween of engine A in a scene file. The tween is made when the component is created, and
// made again when it is wanted after its death.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/motion/animation_curve.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/scene/component.h"

namespace Engine {

class DesignerTween : public Component {
 public:
  // Also the tween's own id, by which TweenEngine::KillId finds it.
  std::string Id;
  float Duration = 1;
  float Delay = 0;
  Engine::Ease Ease = Engine::Ease::OutQuad;
  // Used when the ease is Custom.
  std::shared_ptr<AnimationCurve> Curve;
  int32_t Loops = 1;
  Engine::LoopType LoopType = Engine::LoopType::Restart;
  // Values are offsets from where the object is when the tween is made.
  bool Relative = false;
  bool Unscaled = false;
  bool AutoPlay = true;
  bool AutoKill = false;
  Event<> OnComplete;

  // Not active before the component is created.
  Tween GetTween() const { return tween_; }

  // Goes on, or begins again when it is complete.
  void Play();
  void PlayBackwards() { tween_.PlayBackwards(); }
  void Pause() { tween_.Pause(); }
  void Restart() { Ensure().Restart(); }
  void Rewind() { tween_.Rewind(); }
  void Kill() { tween_.Kill(); }

 protected:
  virtual Tween Make() = 0;

  void OnCreate() override;
  void OnDestroy() override { Kill(); }

 private:
  Tween Ensure();

  Tween tween_;
};

enum class TweenKind : int32_t { Move, LocalMove, AnchoredMove, Rotate, LocalRotate, Scale, Fade, Color, Shake };
LUMO_ENUM_NAMES(TweenKind, Move, LocalMove, AnchoredMove, Rotate, LocalRotate, Scale, Fade, Color, Shake)

// Tweens one property of its object.
class TweenAnimation : public DesignerTween {
 public:
  TweenKind Kind = TweenKind::LocalMove;
  // A position, Euler angles, a scale, or the strength of a shake.
  Vector3 EndValue;
  // A fade takes its alpha only.
  Color EndColor = Color::White();

 private:
  Tween Make() override;
};

// Moves its object through waypoints.
class TweenPath : public DesignerTween {
 public:
  std::vector<Vector3> Waypoints;
  Engine::PathType PathType = Engine::PathType::Linear;
  bool Local = true;

 private:
  Tween Make() override;
};

}  // namespace Engine
