// The components behind the debug console's templates.
#pragma once

#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/toggle.h"
#include "platform/vendor/console/debug_option.h"

namespace Engine {

class ConsoleTrigger : public UiComponent, public PointerClickHandler {
 public:
  void OnPointerClick(const PointerEvent& event) override;
};

// Keeps one row for each option, under a heading for each category.
class ConsolePanel : public Component {
 public:
  void Hide();

  Ref<Transform> Rows;

 protected:
  void OnEnable() override { shown_revision_.reset(); }

 private:
  void Update() override;

  std::optional<uint32_t> shown_revision_;
};

// Ties an option to whichever control the row's template has. It holds the option weakly, so a row keeps no script
// alive.
class OptionRow : public Component {
 public:
  void Show(const std::shared_ptr<DebugOption>& option);

  // The controls' listeners.
  void OnPressed();
  void OnSwitched(bool on) { Write(on); }
  void OnChosen(int32_t index);
  void OnEdited(const std::string& text);

  Ref<TextGraphic> Label;
  Ref<TextGraphic> Readout;
  Ref<Toggle> Switch;
  Ref<Dropdown> Choice;
  Ref<InputField> Field;

 private:
  void Update() override;
  void Read();
  void Write(const Value& value);

  std::weak_ptr<DebugOption> option_;
  uint32_t read_revision_ = 0;
};

}  // namespace Engine
