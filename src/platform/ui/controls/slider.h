// A number between two limits. The fill stretches over its parent as far as the value goes.
#pragma once

#include "platform/ui/controls/track_control.h"

namespace Engine {

// The stored value may lie outside the limits while the slider is inactive, so read it through
// Value(), which clamps and, for whole numbers, rounds.
class Slider : public TrackControl {
 public:
  float Value() const { return Constrained(value_); }
  // The old value is read before Set overwrites it. With limits 0 and 1, going from 1 to 5 still
  // reads 1 and tells no listener.
  void SetValue(float value) { Set(value, Value(), true); }
  void SetValueWithoutNotify(float value) { Set(value, Value(), false); }
  float NormalizedValue() const { return Mathf::InverseLerp(min_, max_, Value()); }
  // With limits 0 and 10 and whole numbers, 0.26 gives 2.6, kept as 3, so NormalizedValue() then
  // returns 0.3.
  void SetNormalizedValue(float fraction) { SetValue(Mathf::Lerp(min_, max_, fraction)); }

  float MinValue() const { return min_; }
  void SetMinValue(float min) { SetLimit(min_, min); }
  float MaxValue() const { return max_; }
  void SetMaxValue(float max) { SetLimit(max_, max); }
  bool WholeNumbers() const { return whole_; }
  void SetWholeNumbers(bool whole) { SetLimit(whole_, whole); }
  Ref<RectTransform> FillRect() const { return fill_; }
  void SetFillRect(Ref<RectTransform> fill) { SetPart(fill_, fill); }

 protected:
  void UpdateVisuals() override;
  void DragTo(float fraction) override { SetNormalizedValue(fraction); }
  RectTransform& Track() override;

 private:
  // A new limit can move the value: if the maximum drops from 10 to 5 while the value is 8,
  // listeners hear 5. An active slider also stores that 5, so raising the maximum again does not
  // bring back 8.
  template <class T>
  void SetLimit(T& field, T value) {
    const float before = Value();
    field = value;
    Set(value_, before, true);
  }
  float Constrained(float value) const;
  void Set(float value, float before, bool notify);

  float value_ = 0;
  float min_ = 0;
  float max_ = 1;
  bool whole_ = false;
  Ref<RectTransform> fill_;
};

}  // namespace Engine
