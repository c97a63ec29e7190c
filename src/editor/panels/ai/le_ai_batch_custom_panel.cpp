/*
 * Shows one editable row for each batch entry and writes every accepted edit straight into the
 * shared entry, so there is no save step. ShowPanel keeps the entries and starts the recycling
 * list, which calls ProvideItem to bind a row to its entry and to the level's move total. The
 * row's handlers then parse the typed text, toast when it is no number, and otherwise store the
 * value.
 */
#include "editor/panels/ai/le_ai_batch_custom_panel.h"

#include <algorithm>
#include <cmath>

#include "editor/model/state/level_data_proxy.h"
#include "editor/shell/services.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

namespace {

std::optional<int32_t> WholeNumberOf(std::string_view text) {
  const std::optional<int32_t> number = TryParse<int32_t>(text);
  if (!number) Services::ShowToast("请输入正确的值 整数");
  return number;
}

// Limits a number to 0..most and rewrites the field only if that changed it: with 30 as the limit,
// a typed 45 is shown and returned as 30. `most` must not be negative, as std::clamp requires;
// SetData floors the total at 0 for that.
template <class Number>
Number ClampShown(Number typed, Number most, InputField& field) {
  const Number value = std::clamp(typed, Number(), most);
  if (value != typed) field.SetTextWithoutNotify(ToText(value));
  return value;
}

void StoreProbability(std::string_view text, InputField& field, float& probability) {
  const std::optional<float> number = TryParse<float>(text);
  // NaN is refused here because it compares false with both limits and would pass through the
  // clamp.
  if (!number || std::isnan(*number)) return Services::ShowToast("请输入正确的值 数字0->1之间");
  probability = ClampShown(*number, 1.0f, field);
}

}  // namespace

void LEAIBatchCustomItem::SetData(std::shared_ptr<AiBatchRequest> entry, int32_t total_step) {
  entry_ = std::move(entry);
  total_step_ = std::max(total_step, 0);
  const AiRequestInfoCustomParams& strength = Strength();
  textLvName->SetText(entry_->levelName);
  totalStepText->SetText(Format("总步数: {0}", total_step));
  toggleUseCustom->SetIsOnWithoutNotify(strength.customStrength);
  // The fraction is turned back into whole moves for display only: 0.25 of 30 is 7.5 and shows as
  // 8, while the entry keeps 0.25.
  const float first_moves = strength.randomFirstProb * static_cast<float>(total_step_);
  inputFirstProb->SetTextWithoutNotify(ToText(ToInt(RoundHalfToEven(first_moves))));
  inputSampleProb->SetTextWithoutNotify(ToText(strength.eachSampleProb));
  inputFinishProb->SetTextWithoutNotify(ToText(strength.lastStepN));
  inputLastStepProb->SetTextWithoutNotify(ToText(strength.lastStepProb));
}

void LEAIBatchCustomItem::OnFirstProbChanged(const std::string& text) {
  const std::optional<int32_t> typed = WholeNumberOf(text);
  if (!typed) return;
  const int32_t moves = ClampShown(*typed, total_step_, *inputFirstProb);
  // 6 of 30 moves is stored as 0.2. With a total of 0 the clamp leaves 0 moves, and this test then
  // avoids dividing by zero.
  Strength().randomFirstProb = moves == 0 ? 0 : static_cast<float>(moves) / static_cast<float>(total_step_);
}

void LEAIBatchCustomItem::OnSampleProbChanged(const std::string& text) {
  StoreProbability(text, *inputSampleProb, Strength().eachSampleProb);
}

void LEAIBatchCustomItem::OnFinishProbChanged(const std::string& text) {
  if (const auto moves = WholeNumberOf(text)) Strength().lastStepN = *moves;
}

void LEAIBatchCustomItem::OnLastStepProbChanged(const std::string& text) {
  StoreProbability(text, *inputLastStepProb, Strength().lastStepProb);
}

void LEAIBatchCustomPanel::ShowPanel(AiBatchList entries) {
  Show();
  // Dropped on each showing, so that a level edited in between gets its new total.
  step_map_.clear();
  entries_ = std::move(entries);
  listView->Initialize(static_cast<int32_t>(entries_.size()), Bind<&LEAIBatchCustomPanel::ProvideItem>(this));
  listView->RefreshShownItems();
}

Ref<CellView> LEAIBatchCustomPanel::ProvideItem(RecyclingList& list, int32_t index) {
  const auto& entry = At(entries_, index);
  const Ref<CellView> item = list.NewItem("itemObject");
  item->GetComponent<LEAIBatchCustomItem>()->SetData(entry, GetTotalStep(entry->levelName));
  return item;
}

int32_t LEAIBatchCustomPanel::GetTotalStep(std::string_view level_name) {
  const std::optional<int32_t> id = LevelIdOfName(level_name);
  if (!id) return 0;
  // A read that throws is logged and its 0 is cached too, so scrolling does not repeat the failing
  // read for the same level.
  if (!step_map_.contains(*id)) {
    int32_t moves = 0;
    CatchAndLog([&] { moves = LevelDataProxy::DeserializeLevelMetaStep(*id); });
    step_map_[*id] = moves;
  }
  return step_map_.at(*id);
}

}  // namespace Match3Editor
