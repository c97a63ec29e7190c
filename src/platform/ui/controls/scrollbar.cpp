/*
 * Turns a drag into a clamped value and lays the handle out from it.
 */
#include "platform/ui/controls/scrollbar.h"

namespace Engine {

void Scrollbar::SetValue(float value) {
  const float before = value_;
  SetValueWithoutNotify(value);
  if (value_ != before) OnValueChanged.Invoke(value_);
}

void Scrollbar::UpdateVisuals() {
  const float start = value_ * (1 - size_);
  Span(HandleRect(), start, start + size_);
}

void Scrollbar::DragTo(float fraction) {
  // With a size of 0.2, a fraction of 0.3 gives 0.2 / 0.8 = 0.25. A full-length handle has no room
  // to move and would divide by zero.
  if (size_ < 1) SetValue((fraction - size_ / 2) / (1 - size_));
}

}  // namespace Engine
