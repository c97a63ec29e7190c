// Creates a level with the id that is typed, whatever its range. A refusal is only logged, and the panel stays open.
#pragma once

#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"

namespace Match3Editor {

class LECreateLevelPanel final : public Engine::Component {
 public:
  void Open();

  Engine::Ref<Engine::InputField> inputField;
  Engine::Ref<Engine::Button> okBtn, cancelBtn;

 private:
  void OnCreate() override;
  void OnOKBtnClicked();
  void OnCancelBtnClicked();
};

}  // namespace Match3Editor
