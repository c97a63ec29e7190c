#include "platform/ui/controls/slider.h"

#include <cmath>

namespace Engine {

float Slider::Constrained(float value) const {
  const float inside = std::isnan(value) ? min_ : Mathf::Clamp(value, min_, max_);
  return whole_ ? Mathf::Round(inside) : inside;
}

void Slider::Set(float value, float before, bool notify) {
  // Kept as given while inactive: a scene file may name the value before the limits.
  value_ = IsActive() ? Constrained(value) : value;
  if (IsActive()) UpdateVisuals();
  if (notify && Value() != before) OnValueChanged.Invoke(Value());
}

void Slider::UpdateVisuals() {
  const float fraction = NormalizedValue();
  Span(fill_, 0, fraction);
  Span(HandleRect(), fraction, fraction);
}

RectTransform& Slider::Track() {
  return !HandleRect() && fill_ && fill_->ParentBox() ? *fill_->ParentBox() : TrackControl::Track();
}

}  // namespace Engine
