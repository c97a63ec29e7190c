/*
 * Keeps a number within its limits and shows it. Arrow steps and typed numbers end in Finish,
 * which stores, shows and reports the value, whereas SetNumber makes no report. CheckValue does
 * the clamping and also sets which arrows can be used.
 */
#include "editor/shell/widgets/number_editor.h"

#include <algorithm>
#include <ranges>

#include "platform/base/checked.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

void NumberEditor::OnCreate() {
  btnIncrease->OnClick.Add(Guarded(this, [this] { Step(1); }));
  btnDecrease->OnClick.Add(Guarded(this, [this] { Step(-1); }));
  input->OnEndEdit.Add(Bind<&NumberEditor::OnTyped>(this));
}

void NumberEditor::SetNumber(int32_t num, int32_t min, int32_t max, Scale scale) {
  min_ = min;
  max_ = max;
  scale_ = std::move(scale);
  value_ = CheckValue(num);
  ShowValue();
  input->SetInteractable(min != max && !scale_);
}

int32_t NumberEditor::CheckValue(int64_t value) {
  // The maximum is applied last, so it wins if the limits cross.
  value = std::min<int64_t>(std::max<int64_t>(value, min_), max_);
  btnIncrease->SetInteractable(value < max_);
  btnDecrease->SetInteractable(value > min_);
  return static_cast<int32_t>(value);
}

int32_t NumberEditor::CheckValue(int32_t value, int32_t delta) {
  if (delta == 0) throw ArgumentError("delta");
  std::vector<int32_t> steps = Deref(scale_, "the scale");
  if (delta < 0) std::ranges::reverse(steps);
  // The scale must ascend. With 1, 5, 10 and a value of 7, up finds 10, while down searches 10, 5,
  // 1 and finds 5. With nothing further on, the last step is taken.
  const auto next = std::ranges::find_if(steps, [&](int32_t step) { return delta > 0 ? step > value : step < value; });
  return CheckValue(next != steps.end() ? *next : At(steps, std::ssize(steps) - 1));
}

void NumberEditor::Step(int32_t delta) {
  // Widened first, since adding 1 to the largest int32_t would overflow.
  Finish(scale_ ? CheckValue(value_, delta) : CheckValue(int64_t{value_} + delta));
}

void NumberEditor::OnTyped(const std::string& text) {
  const auto value = TryParse<int32_t>(text);
  value ? Finish(CheckValue(*value)) : ShowValue();
}

void NumberEditor::Finish(int32_t value) {
  value_ = value;
  ShowValue();
  if (onEditFinish) onEditFinish(value);
}

}  // namespace Match3Editor
