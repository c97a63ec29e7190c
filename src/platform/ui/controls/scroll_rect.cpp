/*
 * Moves Content inside the view rect by drag, wheel, scrollbar and its own momentum. All of these
 * work from the overhang, the length of content beyond each edge of the view, and end in MoveBy,
 * which respects the enabled axes. LateUpdate measures the speed during a drag and spends it
 * afterwards. Settle runs once layout is done: it clamps, brings the scrollbars up to date and
 * announces a changed position.
 */
#include "platform/ui/controls/scroll_rect.h"

#include <cmath>

#include "platform/scene/time.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/events/event_system.h"
#include "platform/ui/screen_projection.h"

namespace Engine {
namespace {

// Shorter overhangs and corrections count as none, so rounding does not set the content moving.
constexpr float kTolerance = 0.01f;
constexpr float kRestingSpeed = 1;
// In units: the handle of a very long list can still be grabbed.
constexpr float kShortestHandle = 24;

// Gives less and less, and never more than the size of the view.
float RubberBand(float stretch, float view) {
  // In a view of 500, a pull of 100 past the edge gives 500 * (1 - 1 / 1.11), about 50, and one of
  // 1000 gives about 262.
  return view > 0 ? std::copysign((1 - 1 / (std::abs(stretch) * 0.55f / view + 1)) * view, stretch) : 0;
}

}  // namespace

template <int32_t kAxis>
void ScrollRect::OnBarMoved(float position) {
  // The flag is up while ShowOnBar sets the bar; without it, that change would come back as a
  // scroll and stop the movement.
  if (!showing_on_bar_ && IsActive()) ScrollTo(kAxis, position);
}

template <int32_t kAxis>
void ScrollRect::SetBar(Ref<Scrollbar> bar) {
  // The bar's event carries only a position, so each axis has its own listener. Bound the same way
  // each time, it can also be removed from the old bar.
  const Action<float> listener = Bind<&ScrollRect::OnBarMoved<kAxis>>(this);
  if (bars_[kAxis]) bars_[kAxis]->OnValueChanged.Remove(listener);
  bars_[kAxis] = bar;
  if (bar) bar->OnValueChanged.Add(listener);
}

void ScrollRect::SetHorizontalScrollbar(Ref<Scrollbar> bar) { SetBar<0>(bar); }

void ScrollRect::SetVerticalScrollbar(Ref<Scrollbar> bar) { SetBar<1>(bar); }

ScrollRect::Overhang ScrollRect::OverhangOn(int32_t axis) {
  if (!Content) return {0, 0};
  RectTransform& view = ViewRect();
  const Matrix4 to_view = Content->LocalTo(view);
  const Rect rect = Content->Rect();
  const float a = to_view.MultiplyPoint({rect.x, rect.y, 0})[axis];
  const float b = to_view.MultiplyPoint({rect.XMax(), rect.YMax(), 0})[axis];
  // A view from 0 to 100 and content from -30 to 150 give 30 low and 50 high. Min and Max allow
  // for content that is mirrored or turned.
  Overhang overhang{view.Rect().Min()[axis] - Mathf::Min(a, b), Mathf::Max(a, b) - view.Rect().Max()[axis]};
  // Content smaller than the view has a negative total. The gap is shared out by the pivot, which
  // makes the total zero and both sides zero only where the pivot wants the content to rest. With
  // pivot 1, that is against the upper edge.
  const float missing = Mathf::Max(-overhang.Total(), 0);
  overhang.low += missing * Content->Pivot()[axis];
  overhang.high += missing * (1 - Content->Pivot()[axis]);
  return overhang;
}

float ScrollRect::CorrectionOn(int32_t axis, float shift) {
  const float correction = MovementType == MovementType::Unrestricted ? 0 : OverhangOn(axis).Correction(shift);
  return std::abs(correction) > kTolerance ? correction : 0;
}

float ScrollRect::PositionOn(int32_t axis) {
  const Overhang overhang = OverhangOn(axis);
  // The hidden share on the low side: 30 low and 50 high give 0.375. With nothing hidden, the
  // pivot stands in and avoids a division by zero.
  if (overhang.Total() > kTolerance) return overhang.low / overhang.Total();
  return Content ? Content->Pivot()[axis] : 0;
}

void ScrollRect::SetNormalizedPosition(Vector2 position) {
  for (int32_t axis : {0, 1}) ScrollTo(axis, position[axis]);
}

void ScrollRect::ScrollTo(int32_t axis, float position) {
  // The overhang is only right once pending layout has run.
  CanvasUpdates::Shared().RunLayout();
  const Overhang overhang = OverhangOn(axis);
  // The inverse of PositionOn. With 30 low and 50 high, position 1 moves the content by 30 - 80 =
  // -50, which leaves 80 low and none high.
  MoveBy(axis, overhang.low - position * overhang.Total());
  Velocity[axis] = 0;
}

void ScrollRect::MoveBy(int32_t axis, float shift) {
  // A shift that is not finite would spoil the position for good, as later moves add to it.
  if (!Content || !Scrolls(axis) || shift == 0 || !std::isfinite(shift)) return;
  Vector2 position = Content->AnchoredPosition();
  position[axis] += shift;
  Content->SetAnchoredPosition(position);
}

void ScrollRect::ShiftContent(Vector2 shift) {
  Content->SetAnchoredPosition(Content->AnchoredPosition() + shift);
  // The drag's origin and the last frame's position move along. Otherwise the next OnDrag would
  // undo the shift, and LateUpdate would take it for a burst of speed.
  content_at_drag_start_ += shift;
  content_last_frame_ += shift;
}

void ScrollRect::OnPotentialDrag(const PointerEvent& event) {
  if (Deref(event).IsPrimary()) StopMovement();
}

void ScrollRect::OnBeginDrag(const PointerEvent& event) {
  if (!Deref(event).IsPrimary() || !IsActive() || !Content) return;
  // Most of a quick swipe may lie within its first frame.
  const Vector2 start = EventSystem::Current().DragTrail(*event).front();
  const std::optional<Vector2> point = ScreenProjection(event->PressEventCamera()).ToLocal(ViewRect(), start);
  if (!point) return;
  dragging_ = true;
  drag_pointer_ = event->PointerId;
  drag_start_ = *point;
  // Also resets the position of the last frame, so the speed is measured from the start of the
  // drag.
  content_at_drag_start_ = content_last_frame_ = Content->AnchoredPosition();
}

void ScrollRect::OnDrag(const PointerEvent& event) {
  // Further pointers do not disturb the drag of the first.
  if (!dragging_ || Deref(event).PointerId != drag_pointer_ || !Content) return;
  const std::optional<Vector2> point = ScreenProjection(event->PressEventCamera()).ToLocal(ViewRect(), event->Position);
  if (!point) return;
  // Measured from the start of the drag, not from the last event, so a pull past the edge must be
  // taken back before the content follows again.
  const Vector2 shift = content_at_drag_start_ + *point - drag_start_ - Content->AnchoredPosition();
  for (int32_t axis : {0, 1}) {
    const float correction = CorrectionOn(axis, shift[axis]);
    const float give = MovementType == MovementType::Elastic ? RubberBand(correction, ViewRect().Size()[axis]) : 0;
    // The correction alone stops at the edge; taking off the give lets it stretch. In a view of
    // 500, a shift of 100 beyond the edge has correction -100 and give of about -50, so the
    // content moves about 50.
    MoveBy(axis, shift[axis] + correction - give);
  }
}

void ScrollRect::EndDragOf(const PointerEvent& event) {
  if (Deref(event).PointerId == drag_pointer_) dragging_ = false;
}

void ScrollRect::OnScroll(const PointerEvent& event) {
  Vector2 shift = Deref(event).ScrollDelta * -ScrollSensitivity;
  // Most wheels turn one way only.
  if (!Vertical && shift.x == 0) shift.x = -shift.y;
  StopMovement();
  for (int32_t axis : {0, 1}) {
    // An axis that the wheel did not turn is left alone, even if it is stretched and has a
    // correction due.
    if (shift[axis] != 0) MoveBy(axis, shift[axis] + CorrectionOn(axis, shift[axis]));
  }
}

void ScrollRect::LateUpdate() {
  const float seconds = Time::UnscaledDeltaTime();
  // A frame without time would make the speed below a division by zero.
  if (!Content || seconds <= 0) return;
  if (!dragging_) {
    for (int32_t axis : {0, 1}) Coast(axis, seconds);
  } else if (Inertia) {
    // Blended over several frames, so one uneven frame before the release does not decide the
    // throw. At 60 frames a second each counts for a sixth.
    Velocity = Vector2::Lerp(Velocity, (Content->AnchoredPosition() - content_last_frame_) / seconds, seconds * 10);
  }
  content_last_frame_ = Content->AnchoredPosition();
}

void ScrollRect::Coast(int32_t axis, float seconds) {
  // A reference: SmoothDamp reads and updates the speed through it, so momentum carries over into
  // the spring.
  float& speed = Velocity[axis];
  const float correction = MovementType == MovementType::Elastic && Scrolls(axis) ? CorrectionOn(axis) : 0;
  if (correction != 0) {
    const float step = Mathf::SmoothDamp(0, correction, speed, Elasticity, Mathf::kInfinity, seconds);
    // The spring only creeps up on its target, so the last half unit is taken in one step.
    const bool arrived = std::abs(correction - step) < 0.5f;
    if (arrived) speed = 0;
    return MoveBy(axis, arrived ? correction : step);
  }
  // The rate is the share of speed left after one second, whatever the frame rate. At 0.25, half
  // is left after half a second.
  speed *= Inertia && Scrolls(axis) ? std::pow(DecelerationRate, seconds) : 0;
  // Written as a negation so that a speed that is not a number becomes zero too.
  if (!(std::abs(speed) >= kRestingSpeed)) speed = 0;
  MoveBy(axis, speed * seconds);
}

void ScrollRect::Settle() {
  if (!Content) return;
  for (int32_t axis : {0, 1}) {
    // Elastic content is left to Coast, which eases it back over several frames.
    if (const float correction = MovementType == MovementType::Clamped ? CorrectionOn(axis) : 0; correction != 0) {
      MoveBy(axis, correction);
      Velocity[axis] = 0;
    }
    if (bars_[axis]) ShowOnBar(axis);
  }
  const Vector2 position = NormalizedPosition();
  // The first call only records the position and raises nothing.
  if (std::exchange(announced_, position).value_or(position) != position) OnValueChanged.Invoke(position);
}

void ScrollRect::ShowOnBar(int32_t axis) {
  Scrollbar& bar = *bars_[axis];
  const float view = ViewRect().Size()[axis];
  const float hidden = OverhangOn(axis).Total();
  if (AutoHideScrollbars) bar.GetObject().SetActive(hidden > kTolerance && Scrolls(axis));
  if (!(view > 0)) return;
  showing_on_bar_ = true;
  const ScopeExit done([&] { showing_on_bar_ = false; });
  // The handle shows the visible share: a view of 400 with 1200 hidden gives 0.25. The shortest
  // handle would be 24 / 400 = 0.06 here, and in a tiny view it takes at most half the bar.
  bar.SetSize(Mathf::Max(view / (view + hidden), Mathf::Min(kShortestHandle / view, 0.5f)));
  bar.SetValue(PositionOn(axis));
}

void ScrollRect::OnEnable() {
  CanvasUpdates::Shared().LaidOut.Add(Bind<&ScrollRect::Settle>(this));
  EventSystem::Current().PointerWentUp.Add(Bind<&ScrollRect::EndDragOf>(this));
}

void ScrollRect::OnDisable() {
  CanvasUpdates::Shared().LaidOut.Remove(Bind<&ScrollRect::Settle>(this));
  EventSystem::Current().PointerWentUp.Remove(Bind<&ScrollRect::EndDragOf>(this));
  // The release of the pointer is no longer heard from here on, so the drag must end now.
  dragging_ = false;
  StopMovement();
}

}  // namespace Engine
