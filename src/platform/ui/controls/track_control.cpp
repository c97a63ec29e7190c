/*
 * Converts a pointer position to a fraction of the track for DragTo, and in Span converts
 * fractions back to anchors. A press sets grip_, which the drags after it subtract, so
 * OnPointerDown has to come before them.
 */
#include "platform/ui/controls/track_control.h"

#include "platform/ui/screen_projection.h"

namespace Engine {

RectTransform& TrackControl::Track() { return handle_ && handle_->ParentBox() ? *handle_->ParentBox() : Box(); }

void TrackControl::Span(const Ref<RectTransform>& part, float from, float to) const {
  if (!part) return;
  RectTransform::Shape shape = part->GetShape();
  shape.anchor_min = {0, 0};
  shape.anchor_max = {1, 1};
  // When reversed the stretch is mirrored: 0.2 to 0.5 becomes 0.5 to 0.8.
  shape.anchor_min[Axis()] = Reversed() ? 1 - to : from;
  shape.anchor_max[Axis()] = Reversed() ? 1 - from : to;
  part->SetShape(shape);
}

void TrackControl::OnPointerDown(const PointerEvent& event) {
  if (!Accepts(event)) return;
  Selectable::OnPointerDown(event);
  const ScreenProjection projection(event->PressEventCamera());
  const bool on_handle = handle_ && projection.Contains(*handle_, event->Position);
  // Off the handle the grip is zero, so the OnDrag below centres the handle on the pointer.
  grip_ = on_handle ? (*projection.ToLocal(*handle_, event->Position) - handle_->Rect().Center())[Axis()] : 0;
  if (!on_handle) OnDrag(event);
}

void TrackControl::OnDrag(const PointerEvent& event) {
  if (!Accepts(event)) return;
  const Rect track = Track().Rect();
  const std::optional<Vector2> point = ScreenProjection(event->PressEventCamera()).ToLocal(Track(), event->Position);
  // Written as a negation so that a NaN length is turned away along with zero.
  if (!point || !(track.Size()[Axis()] > 0)) return;
  // On a track 200 long, a point 110 from its low end with a grip of 10 gives 0.5.
  const float fraction = ((*point - track.Min())[Axis()] - grip_) / track.Size()[Axis()];
  DragTo(Reversed() ? 1 - fraction : fraction);
}

void TrackControl::OnEnable() {
  Selectable::OnEnable();
  UpdateVisuals();
}

}  // namespace Engine
