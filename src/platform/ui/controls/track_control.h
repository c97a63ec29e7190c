// What a slider and a scrollbar share: a handle that is dragged along its parent's rectangle, the track.
#pragma once

#include "platform/base/event.h"
#include "platform/ui/controls/selectable.h"

namespace Engine {

// The way in which the value grows.
enum class TrackDirection : int32_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
LUMO_ENUM_NAMES(TrackDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

class TrackControl : public Selectable, public PotentialDragHandler, public DragHandler {
 public:
  TrackDirection Direction() const { return direction_; }
  void SetDirection(TrackDirection direction) { SetPart(direction_, direction); }
  Ref<RectTransform> HandleRect() const { return handle_; }
  void SetHandleRect(Ref<RectTransform> handle) { SetPart(handle_, handle); }

  // A press on the handle takes hold of it where it is; one elsewhere brings the handle's middle there.
  void OnPointerDown(const PointerEvent& event) override;
  void OnPotentialDrag(const PointerEvent& event) override { Deref(event).UseDragThreshold = false; }
  void OnDrag(const PointerEvent& event) override;

  Event<float /*value*/> OnValueChanged;

 protected:
  virtual void UpdateVisuals() = 0;
  // The middle of the handle is wanted at this fraction of the track, counted in the direction of growth.
  virtual void DragTo(float fraction) = 0;
  virtual RectTransform& Track();
  // Anchors `part` over this stretch of its parent, counted likewise.
  void Span(const Ref<RectTransform>& part, float from, float to) const;

  template <class T>
  void SetPart(T& field, const T& value) {
    if (Change(field, value) && IsActive()) UpdateVisuals();
  }
  void OnEnable() override;

 private:
  int32_t Axis() const { return direction_ <= TrackDirection::RightToLeft ? 0 : 1; }
  bool Reversed() const { return static_cast<int32_t>(direction_) % 2 == 1; }

  TrackDirection direction_ = TrackDirection::LeftToRight;
  Ref<RectTransform> handle_;
  float grip_ = 0;  // From the handle's middle to where it is held.
};

}  // namespace Engine
