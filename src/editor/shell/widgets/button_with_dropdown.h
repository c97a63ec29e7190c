// A button that acts on the choice of the dropdown beside it.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/ui/controls/button.h"
#include "platform/ui/controls/dropdown.h"

namespace Match3Editor {

class ButtonWithDropdown final : public Engine::Component {
 public:
  // A key and the text that is shown for it.
  using Option = std::pair<std::string, std::string>;

  void SetOption(std::vector<Option> options, int32_t default_index);
  void SetButtonText(const std::string& text);
  void OnButtonClick();

  Engine::Ref<Engine::Dropdown> dropdown;
  Engine::Ref<Engine::Button> button;
  std::string selectValue;
  // Gets the chosen key.
  Engine::Action<std::string> onDoAction;

 private:
  void OnCreate() override;

  std::vector<Option> options_;
};

}  // namespace Match3Editor
