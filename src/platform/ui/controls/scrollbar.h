// A position from 0 to 1, with a handle whose length shows how much of the whole is in view.
#pragma once

#include "platform/ui/controls/track_control.h"

namespace Engine {

class Scrollbar : public TrackControl {
 public:
  float Value() const { return value_; }
  void SetValue(float value);
  void SetValueWithoutNotify(float value) { SetPart(value_, Mathf::Clamp01(value)); }
  // The handle's share of the track.
  float Size() const { return size_; }
  void SetSize(float size) { SetPart(size_, Mathf::Clamp01(size)); }

 protected:
  void UpdateVisuals() override;
  void DragTo(float fraction) override;

 private:
  float value_ = 0;
  float size_ = 0.2f;
};

}  // namespace Engine
