/*
 * Keeps the key of the dropdown's current choice and hands it to the action when the button is
 * clicked.
 */
#include "editor/shell/widgets/button_with_dropdown.h"

#include "platform/base/checked.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

using namespace Engine;

void ButtonWithDropdown::OnCreate() {
  dropdown->OnValueChanged.Add(Guarded(this, [this](int32_t index) { selectValue = At(options_, index).first; }));
}

void ButtonWithDropdown::SetOption(std::vector<Option> options, int32_t default_index) {
  // Read from the argument before the next line moves it away.
  selectValue = At(options, default_index).first;
  options_ = std::move(options);
  std::vector<std::string> texts;
  for (const auto& [key, text] : options_) texts.push_back(text);
  // The texts keep the order of options_, so the dropdown's index finds the matching key.
  dropdown->SetOptions(std::move(texts));
}

void ButtonWithDropdown::SetButtonText(const std::string& text) {
  button->GetComponentInChildren<TextGraphic>()->SetText(text);
}

void ButtonWithDropdown::OnButtonClick() {
  if (onDoAction) onDoAction(selectValue);
}

}  // namespace Match3Editor
