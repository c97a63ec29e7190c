// A whole number within limits, changed by two arrows or by typing. Text that is no
// number, or does not fit into one, changes nothing and gives way to the value once typing ends.
#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"

namespace Match3Editor {

class NumberEditor final : public Engine::Component {
 public:
  static constexpr int32_t kNoLimit = std::numeric_limits<int32_t>::max();
  using Scale = std::optional<std::vector<int32_t>>;

  // With a scale the arrows step through its values, and nothing can be typed.
  void SetNumber(int32_t num, int32_t min, int32_t max, Scale scale = {});
  // The value within the limits. It also enables the arrows that lead on from there.
  int32_t CheckValue(int64_t value);
  // The same for the scale's next value above (a positive delta) or below.
  int32_t CheckValue(int32_t value, int32_t delta);

  Engine::Ref<Engine::Button> btnIncrease;
  Engine::Ref<Engine::Button> btnDecrease;
  Engine::Ref<Engine::InputField> input;
  // After each change that the designer completes.
  Engine::Action<int32_t> onEditFinish;

 private:
  void OnCreate() override;
  void Step(int32_t delta);
  void OnTyped(const std::string& text);
  void Finish(int32_t value);
  void ShowValue() { input->SetText(std::to_string(value_)); }

  int32_t value_ = 0;
  int32_t min_ = 0;
  int32_t max_ = kNoLimit;
  Scale scale_;
};

}  // namespace Match3Editor
