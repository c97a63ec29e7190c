// A text that passes what is written to it on to the texts below it, such as its shadow and outline layers. It knows
// those that were there, active or not, when it was created.
#pragma once

#include "ui/text/text_ex.h"

namespace Match3::Animation {
class TextScaleOut;
}

namespace LumoKit::UI {

class MultiTextEx : public TextEx {
 public:
  void SetText(const std::string& text) override;
  // On the objects below this one; not on its own.
  void StartScaleOutAnimation();

 protected:
  void OnCreate() override;

 private:
  void Collect();

  std::vector<Engine::Ref<TextEx>> childTexts;
  std::vector<Engine::Ref<Match3::Animation::TextScaleOut>> childScaleOuts;
  bool initialized = false;
  bool passing_on_ = false;
};

}  // namespace LumoKit::UI
