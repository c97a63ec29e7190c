/*
 * Builds tweens from the fields of a component. Ensure returns the active tween or has the
 * subclass make one, and then adds the shared settings; OnCreate and Play both go through it. The
 * settings are read at that moment, so changing a field does not alter a tween that is already
 * active.
 */
#include "platform/motion/tween/designer_tween.h"

#include "platform/base/format.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphics/graphic.h"

namespace Engine {

void DesignerTween::OnCreate() {
  // It may have been played while its object was still inactive.
  if (tween_.IsActive()) return;
  Ensure();
  if (!AutoPlay) tween_.Pause();
}

void DesignerTween::Play() {
  // A tween that has ended but is still active starts over; one that was paused goes on from where
  // it stopped.
  if (Ensure().IsComplete()) tween_.Rewind();
  tween_.Play();
}

Tween DesignerTween::Ensure() {
  if (tween_.IsActive()) return tween_;
  tween_ = Make().SetId(Id).SetDelay(Delay).SetLoops(Loops, LoopType).SetUnscaled(Unscaled).SetAutoKill(AutoKill);
  tween_.OnComplete(Guarded(this, [this] { OnComplete.Invoke(); }));
  return Ease == Engine::Ease::Custom ? tween_.SetCurve(Curve) : tween_.SetEase(Ease);
}

Tween TweenAnimation::Make() {
  TweenEngine& tweens = TweenEngine::A();
  const Ref<Transform> self = GetTransform();
  // From (1, 0, 0), an EndValue of (2, 0, 0) ends at (3, 0, 0) when relative and at (2, 0, 0)
  // otherwise. Colours and shakes do not use this.
  const auto end = [&](Vector3 now) { return Relative ? now + EndValue : EndValue; };
  const Ref<Graphic> graphic = GetComponent<Graphic>();
  const Ref<SpriteRenderer> sprite = GetComponent<SpriteRenderer>();
  switch (Kind) {
    case TweenKind::Move: return tweens.Move(self, end(self->Position()), Duration);
    case TweenKind::LocalMove: return tweens.LocalMove(self, end(self->LocalPosition()), Duration);
    case TweenKind::AnchoredMove: {
      const Ref<RectTransform> box = self.As<RectTransform>();
      return tweens.AnchoredMove(box, end(ToVector3(box->AnchoredPosition())).XY(), Duration);
    }
    case TweenKind::Rotate: return tweens.Rotate(self, end(self->EulerAngles()), Duration);
    case TweenKind::LocalRotate: return tweens.LocalRotate(self, end(self->LocalEulerAngles()), Duration);
    case TweenKind::Scale: return tweens.Scale(self, end(self->LocalScale()), Duration);
    // A canvas group comes before a graphic, and a graphic before a sprite renderer. Only the
    // alpha of EndColor counts.
    case TweenKind::Fade:
      if (const Ref<CanvasGroup> group = GetComponent<CanvasGroup>()) return tweens.Fade(group, EndColor.a, Duration);
      return graphic ? tweens.Fade(graphic, EndColor.a, Duration) : tweens.Fade(sprite, EndColor.a, Duration);
    case TweenKind::Color:
      return graphic ? tweens.Tint(graphic, EndColor, Duration) : tweens.Tint(sprite, EndColor, Duration);
    case TweenKind::Shake: return tweens.Shake(self, Duration, EndValue);
  }
  // Reached when Kind holds a number that none of the cases covers.
  throw ArgumentError(Format("{0} is no kind of tween", Kind));
}

Tween TweenPath::Make() {
  Transform& self = GetTransform();
  // A copy, so that making the tween again does not add the offset to Waypoints twice.
  std::vector<Vector3> points = Waypoints;
  if (Relative) {
    // Each point is offset from where the object is now, not from the point before: at (5, 0, 0),
    // points 1 and 2 along x become 6 and 7.
    for (Vector3& point : points) point += Local ? self.LocalPosition() : self.Position();
  }
  return TweenEngine::A().Path(self, std::move(points), Duration, PathType, Local);
}

}  // namespace Engine
