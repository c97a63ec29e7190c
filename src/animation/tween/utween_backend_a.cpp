/*
 * Hands each operation to engine A as one of that engine's own tweens, then passes the new tween
 * to Configure for ease or curve, delay, loops and callback. No method here reads a start value;
 * that is left to the engine. The backend holds no state, so one constant instance serves all
 * callers.
 */
#include "animation/tween/utween_backend.h"
#include "platform/render/sprite_renderer.h"
#include "platform/ui/rect_transform.h"

namespace Match3::Animation {
namespace {

using namespace Engine;

class BackendA final : public UTweenBackend {
 public:
  void ScaleAxis(Ref<Transform> mover, int32_t axis, float end, Settings settings) const override {
    Configure(Tweens().ScaleAxis(mover, axis, end, settings.duration), settings);
  }

  void Rotate(Ref<Transform> mover, Vector3 degrees, bool local, Settings settings) const override {
    const float duration = settings.duration;
    Configure(local ? Tweens().LocalRotate(mover, degrees, duration) : Tweens().Rotate(mover, degrees, duration),
              settings);
  }

  void MoveAnchorPosY(Ref<RectTransform> mover, float end, Settings settings) const override {
    Configure(Tweens().AnchoredMoveAxis(mover, 1, end, settings.duration), settings);
  }

  void FadeSprite(Ref<SpriteRenderer> sprite, float alpha, Settings settings) const override {
    Configure(Tweens().Fade(sprite, alpha, settings.duration), settings);
  }

  void Value(float start, float end, Action<float> setter, Settings settings) const override {
    // Configure lets a curve replace the ease, so the curve is taken out of a copy; the caller's
    // settings are const and stay as they were.
    TweenSettings without_curve = settings;
    without_curve.curve = nullptr;
    Configure(Tweens().Between(start, end, settings.duration, std::move(setter)), without_curve);
  }

  void Value(Delegate<float()> getter, float end, Action<float> setter, Settings settings) const override {
    Configure(Tweens().To(std::move(getter), std::move(setter), end, settings.duration), settings);
  }

  void ShakePosition(Ref<Transform> mover, ShakeSettings shake, Settings settings) const override {
    const auto vibrato = static_cast<float>(shake.count);
    Configure(Tweens().Shake(mover, settings.duration, shake.strength, vibrato, shake.randomness, shake.fade_out),
              settings);
  }

  void PathBezier(Ref<Transform> mover, BezierFlight flight, Settings settings) const override {
    // The engine's cubic path gets the end first and then the two controls; in another order the
    // mover would end at a control.
    const std::vector points{flight.end, flight.near_start, flight.near_end};
    Configure(Tweens().Path(mover, points, settings.duration, PathType::CubicBezier, flight.local), settings);
  }

  // End and control go unused, because the sampled points already carry the bend. The path is
  // straight from point to point, so their number decides how round it looks.
  void PlaneFly(Ref<Transform> plane, Vector3, Vector3, std::vector<Vector3> points, Settings settings) const override {
    Configure(Tweens().Path(plane, std::move(points), settings.duration, PathType::Linear, true), settings);
  }

 private:
  TweenEngine& Tweens() const override { return TweenEngine::A(); }

  void Configure(Tween tween, Settings settings) const override {
    // A curve is set in place of the ease, not beside it.
    settings.curve ? tween.SetCurve(settings.curve) : tween.SetEase(settings.ease);
    tween.SetDelay(settings.delay).SetLoops(settings.loops, settings.loop_type).OnComplete(settings.call);
  }
};

}  // namespace

const UTweenBackend& UTweenBackendA() {
  static constexpr BackendA kBackend;
  return kBackend;
}

}  // namespace Match3::Animation
