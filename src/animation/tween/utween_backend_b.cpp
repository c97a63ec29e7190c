/*
 * Runs the tweens on engine B. Where a part of a value or a path is tweened, a Between tween feeds
 * a callback that writes the whole value, and SetTarget ties that tween to its object, since the
 * engine cannot tell from a callback what it moves. Apart from the shake, the tweens pass through
 * Configure.
 */
#include "animation/tween/ease_mapper.h"
#include "animation/tween/utween_backend.h"
#include "platform/motion/animation_curve.h"
#include "platform/motion/bezier_path.h"
#include "platform/render/sprite_renderer.h"
#include "platform/ui/rect_transform.h"

namespace Match3::Animation {
namespace {

using namespace Engine;

class BackendB final : public UTweenBackend {
 public:
  // A scale of (1, 2, 1) with axis 0 and end 3 runs from (1, 2, 1) to (3, 2, 1), so y and z are
  // held at their values from the call while it plays.
  void ScaleAxis(Ref<Transform> mover, int32_t axis, float end, Settings settings) const override {
    Vector3 scale = mover->LocalScale();
    scale[axis] = end;
    const Action<Vector3> write = Bind<&Transform::SetLocalScale>(mover);
    Configure(Tweens().Between(mover->LocalScale(), scale, settings.duration, write).SetTarget(mover), settings);
  }

  void Rotate(Ref<Transform> mover, Vector3 degrees, bool local, Settings settings) const override {
    // As a quaternion the end is only an orientation: 370 degrees name the same one as 10.
    const Quaternion end = Quaternion::Euler(degrees);
    const float duration = settings.duration;
    Configure(local ? Tweens().LocalRotate(mover, end, duration) : Tweens().Rotate(mover, end, duration), settings);
  }

  void MoveAnchorPosY(Ref<RectTransform> mover, float end, Settings settings) const override {
    Configure(Tweens().AnchoredMove(mover, {mover->AnchoredPosition().x, end}, settings.duration), settings);
  }

  void FadeSprite(Ref<SpriteRenderer> sprite, float alpha, Settings settings) const override {
    const Color start = sprite->Color;
    const auto write = [sprite](Color color) { sprite->Color = color; };
    Configure(Tweens().Between(start, start.WithAlpha(alpha), settings.duration, write).SetTarget(sprite), settings);
  }

  void Value(float start, float end, Action<float> setter, Settings settings) const override {
    Configure(Tweens().Between(start, end, settings.duration, std::move(setter)), settings);
  }

  // The getter runs once, here and before the delay; later changes of its value do not move the
  // start.
  void Value(Delegate<float()> getter, float end, Action<float> setter, Settings settings) const override {
    Value(getter(), end, std::move(setter), settings);
  }

  void ShakePosition(Ref<Transform> mover, ShakeSettings shake, Settings settings) const override {
    // Of the settings only duration and delay matter here, and of the shake only strength and
    // count.
    Tweens().Shake(mover, settings.duration, shake.strength, static_cast<float>(shake.count)).SetDelay(settings.delay);
  }

  void PathBezier(Ref<Transform> mover, BezierFlight flight, Settings settings) const override {
    const Vector3 start = flight.local ? mover->LocalPosition() : mover->Position();
    // The start is captured by value with the flight, so the callback stays valid after this call
    // and the curve keeps its shape.
    const auto place = [=](float t) {
      const Vector3 position = CubicBezier(start, flight.near_start, flight.near_end, flight.end, t);
      flight.local ? mover->SetLocalPosition(position) : mover->SetPosition(position);
    };
    Configure(Tweens().Between(0, 1, settings.duration, place).SetTarget(mover), settings);
  }

  void PlaneFly(Ref<Transform> plane, Vector3 end, Vector3 control, std::vector<Vector3>,
                Settings settings) const override {
    // One control used twice pulls harder than in the quadratic curve: with start and end at 0 and
    // the control at 8, the middle lies at 6 instead of 4.
    PathBezier(plane, {end, control, control, true}, settings);
  }

 private:
  TweenEngine& Tweens() const override { return TweenEngine::B(); }

  void Configure(Tween tween, Settings settings) const override {
    // There and back, which leaves only the kinds that this backend has.
    tween.SetEase(EaseMapper::ToBackendAEase(EaseMapper::ToBackendBEase(settings.ease)));
    // Comes after SetEase, so that a curve with keys wins and one without keys leaves the ease in
    // force.
    if (settings.curve && settings.curve->Length() > 0) tween.SetCurve(settings.curve);
    tween.SetDelay(settings.delay).SetLoops(settings.loops, settings.loop_type).OnComplete(settings.call);
    // Without a callback nothing is lost when the target goes, so there is no warning.
    tween.SetWarnIfTargetDestroyed(settings.call && settings.warn_if_target_destroyed);
  }
};

}  // namespace

const UTweenBackend& UTweenBackendB() {
  static constexpr BackendB kBackend;
  return kBackend;
}

}  // namespace Match3::Animation
