// The scripts' one entry to tweens. Every call goes to the backend that is selected at that moment; a tween stays with
// the backend that started it. No handle is given back: a tween is ended early only through its transform.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/base/vector.h"
#include "platform/motion/tween/tween.h"

namespace Engine {
class SceneObject;
class SpriteRenderer;
class Transform;
}  // namespace Engine

namespace Match3::Animation {

using Engine::Ref;
using Engine::Transform;
using Engine::Vector3;

class UTweenBackend;

class UTween {
 public:
  enum class TweenBackendType : int32_t { BackendA, BackendB };
  using Callback = Engine::Action<>;
  // None is engine A's default ease, except for local moves, scales and fades on backend B, where it is OutQuad.
  using OptionalEase = std::optional<Engine::Ease>;
  using LoopType = Engine::LoopType;

  // BackendB at first.
  static TweenBackendType TweenBackend();
  // Any number but 1 selects backend A.
  static void SetTweenBackend(int32_t backend);

  static void Move(Ref<Transform> target, float x, float y, float z, float duration, Callback call = nullptr,
                   float delay = 0, OptionalEase ease = {});
  static void LocalMove(Ref<Transform> target, float x, float y, float z, float duration, Callback call = nullptr,
                        float delay = 0, OptionalEase ease = {});
  static void LocalMoveWithLoop(Ref<Transform> target, float x, float y, float z, float duration,
                                Callback call = nullptr, float delay = 0, OptionalEase ease = {}, int32_t loop = 1,
                                LoopType loop_type = LoopType::Yoyo);
  static void Scale(Ref<Transform> target, float scale, float duration, Callback call = nullptr, float delay = 0,
                    OptionalEase ease = {}, bool warn_if_target_destroyed = true);
  // Scripts call this one Scale as well.
  static void ScaleVector(Ref<Transform> target, float x, float y, float z, float duration, Callback call = nullptr,
                          float delay = 0, OptionalEase ease = {}, bool warn_if_target_destroyed = true);
  static void ScaleWithLoop(Ref<Transform> target, float scale, float duration, Callback call = nullptr,
                            float delay = 0, OptionalEase ease = {}, int32_t loop = 1,
                            LoopType loop_type = LoopType::Yoyo);
  static void Rotate(Ref<Transform> target, float x, float y, float z, float duration, bool is_local = true,
                     Callback call = nullptr, float delay = 0, OptionalEase ease = {},
                     bool warn_if_target_destroyed = true);

  // Without its value callbacks neither starts anything. Backend A ignores the curve.
  static void Value(float start_value, float end_value, float duration, Engine::Action<float /*value*/> on_value,
                    Callback call = nullptr, float delay = 0, OptionalEase ease = {},
                    std::shared_ptr<Engine::AnimationCurve> curve = nullptr);
  // Scripts call this one Value as well.
  static void ValueThrough(Engine::Delegate<float()> getter, Engine::Action<float /*value*/> setter, float end_value,
                           float duration, Callback call = nullptr, float delay = 0, OptionalEase ease = {});

  // Puts the mover at the start at once, whatever the delay. In world space.
  static void SettleStep2Booster(Ref<Engine::SceneObject> mover, float start_x, float start_y, float target_x,
                                 float target_y, float duration, float delay = 0);
  // Reaches the selected backend only, and neither fades nor value tweens. A missing target is ignored.
  static void KillTweenOnTransform(Ref<Transform> target, bool complete = true);

  // With `reset` every active sprite first turns white with the alpha `start`.
  static void FadeAllChildSprite(Ref<Transform> root, float duration, float value, OptionalEase ease = {},
                                 float delay = 0, bool reset = false, float start = 0);
  static void FadeSprite(Ref<Engine::SpriteRenderer> sprite, float value, float duration, float delay,
                         Callback call = nullptr, OptionalEase ease = {});

  // Along the cubic curve whose two controls are both (cx, cy, cz).
  static void PathBezier(Ref<Transform> mover, float tx, float ty, float tz, float cx, float cy, float cz,
                         float duration, bool is_local = false, float delay = 0,
                         Engine::Ease ease = Engine::Ease::InOutSine, Callback call = nullptr);
  // In local space, bent as by CalcCtrlPoint: a quadratic curve on backend A, a cubic one on backend B.
  static void PlaneFly(Ref<Transform> plane, float tx, float ty, float duration, float interpolate, float ctrl_scale,
                       int32_t point_count, Engine::Ease ease = Engine::Ease::InOutSine);
  // Beside the line, `interpolate` of the way along and `ctrl_scale` of its length away. `rotate` is a factor that
  // picks the side; 0 picks the upper one.
  static Vector3 CalcCtrlPoint(Vector3 start, Vector3 target, float interpolate, float ctrl_scale, int32_t rotate = 0);
  // Points of the quadratic curve, without its start. A negative or absurd count is an OutOfRangeError.
  static std::vector<Vector3> CalcPathPoints(Vector3 start, Vector3 control, Vector3 target, int32_t point_count);

  // These play the TweenParamsCollection components of `params`, and give the seconds until the last play ends: 0 when
  // the mover or the parameter object is missing. `rotate` is a factor on the control offsets' x; (mx, my) is the mark
  // of a flight to a decorated area.
  static float StartTweenByParamsCollection(Ref<Transform> mover, Ref<Engine::SceneObject> params, float tx = 0,
                                            float ty = 0, float tz = 0, int32_t rotate = 1, bool is_local = false,
                                            float target_scale = 0, float mx = 0, float my = 0);
  // (ox, oy) is the direction of the refused swap; note the order.
  static float MoveInvaildSwap(Ref<Transform> mover, Ref<Engine::SceneObject> params, float oy, float ox,
                               float x_scale = 1);
  // Takes the first component only.
  static float PathSettleCoin(Ref<Transform> mover, Ref<Engine::SceneObject> params, float tx, float ty, Callback call);

 private:
  static bool UseBackendB() { return TweenBackend() == TweenBackendType::BackendB; }
  static const UTweenBackend& Backend();
};
LUMO_ENUM_NAMES(UTween::TweenBackendType, BackendA, BackendB)

}  // namespace Match3::Animation
