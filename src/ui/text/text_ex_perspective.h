// A text drawn as if turned about the vertical axis through its pivot: for a positive angle its right side recedes.
#pragma once

#include "ui/text/text_ex.h"

namespace LumoKit::UI {

class TextExPerspective : public TextEx {
 public:
  static constexpr float kLargestAngle = 80;

  float RotationAngle() const { return m_RotationAngle; }
  void SetRotationAngle(float degrees);

  // What a scene writes here is not held to the largest angle.
  float m_RotationAngle = 0;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ApplyPerspective(Engine::TextInfo& info);
};

}  // namespace LumoKit::UI
