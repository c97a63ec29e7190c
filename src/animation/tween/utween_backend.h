// What UTween starts its tweens through. The operations that the two backends do alike stand here once; the virtual
// ones are where they differ, as docs/animation.md lists.
#pragma once

#include <memory>
#include <vector>

#include "platform/motion/tween/tween_engine.h"
#include "platform/scene/transform.h"

namespace Match3::Animation {

using Engine::Ref;
using Engine::Transform;
using Engine::Vector3;

struct TweenSettings {
  // What a play tells the scripts to wait for.
  float TotalDuration() const { return delay > 0 ? delay + duration : duration; }

  float duration = 0;
  float delay = 0;
  // Unset is engine A's default ease on backend A, and OutQuad on backend B.
  Engine::Ease ease = Engine::Ease::Unset;
  // Takes the ease's place. An empty one counts as Unset on backend A, and as no curve on backend B.
  std::shared_ptr<Engine::AnimationCurve> curve;
  Engine::Action<> call;
  int32_t loops = 1;
  Engine::LoopType loop_type = Engine::LoopType::Restart;
  // Backend B warns when the target's destruction keeps `call` from running.
  bool warn_if_target_destroyed = true;
};

// One cubic curve from wherever the mover is.
struct BezierFlight {
  Vector3 end;
  Vector3 near_start;
  Vector3 near_end;
  bool local = false;
};

struct ShakeSettings {
  Vector3 strength;
  int32_t count;
  float randomness;
  bool fade_out;
};

class UTweenBackend {
 public:
  using Settings = const TweenSettings&;

  void Move(Ref<Transform> mover, Vector3 end, Settings settings) const;
  void LocalMove(Ref<Transform> mover, Vector3 end, Settings settings) const;
  void ScaleVector(Ref<Transform> mover, Vector3 end, Settings settings) const;
  void KillTweenOnTransform(Ref<Transform> target, bool complete) const { Tweens().KillTarget(target, complete); }

  virtual void ScaleAxis(Ref<Transform> mover, int32_t axis, float end, Settings settings) const = 0;
  virtual void Rotate(Ref<Transform> mover, Vector3 degrees, bool local, Settings settings) const = 0;
  virtual void MoveAnchorPosY(Ref<Engine::RectTransform> mover, float end, Settings settings) const = 0;
  virtual void FadeSprite(Ref<Engine::SpriteRenderer> sprite, float alpha, Settings settings) const = 0;
  virtual void Value(float start, float end, Engine::Action<float> setter, Settings settings) const = 0;
  virtual void Value(Engine::Delegate<float()> getter, float end, Engine::Action<float> setter,
                     Settings settings) const = 0;
  virtual void ShakePosition(Ref<Transform> mover, ShakeSettings shake, Settings settings) const = 0;
  virtual void PathBezier(Ref<Transform> mover, BezierFlight flight, Settings settings) const = 0;
  // `points` sample the quadratic curve that has this control point and end. All are local.
  virtual void PlaneFly(Ref<Transform> plane, Vector3 end, Vector3 control, std::vector<Vector3> points,
                        Settings settings) const = 0;

 protected:
  ~UTweenBackend() = default;

  virtual Engine::TweenEngine& Tweens() const = 0;
  virtual void Configure(Engine::Tween tween, Settings settings) const = 0;
};

// Reads every start value when the delay is over, writes only the part that it tweens, and flies at even speed.
const UTweenBackend& UTweenBackendA();
// Where it tweens a part or a path it reads the whole value at the call and writes all of it. It flies by the curve's
// parameter.
const UTweenBackend& UTweenBackendB();

}  // namespace Match3::Animation
