/*
 * Ties a set of controls to one shared request record. Edit fills the controls from the record,
 * and from then on a change in one of them makes Store copy all of them back, so whoever else
 * holds the record sees the new values. The record given to Edit must not be null.
 */
#include "editor/panels/ai/ai_request_form.h"

#include <algorithm>

#include "platform/base/checked.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

void AiRequestForm::OnCreate() {
  const auto store = [this](const auto&) { Store(); };
  for (const Ref<Toggle> toggle : {toggleSuperBall, toggleFront1, toggleFront2, toggleFront3}) {
    toggle->OnValueChanged.Add(Guarded(this, store));
  }
  for (const Ref<InputField> field : {inputWinStreak, totalTaskCount}) field->OnValueChanged.Add(Guarded(this, store));
  dropdownModelLevel->OnValueChanged.Add(Guarded(this, store));
}

void AiRequestForm::Edit(std::shared_ptr<AiRequestInfo> request) {
  request_ = std::move(request);
  const AiRequestInfoParams& params = request_->request_params;
  // With notification, Store would run halfway through, and the controls not yet filled would
  // overwrite the new record with their old values.
  toggleSuperBall->SetIsOnWithoutNotify(params.isSuperBall);
  toggleFront1->SetIsOnWithoutNotify(params.front1);
  toggleFront2->SetIsOnWithoutNotify(params.front2);
  toggleFront3->SetIsOnWithoutNotify(params.front3);
  inputWinStreak->SetTextWithoutNotify(ToText(params.winStreak));
  totalTaskCount->SetTextWithoutNotify(ToText(request_->task_total));
  const auto& models = dropdownModelLevel->Options();
  const auto index = std::ranges::find(models, params.modelLevel) - models.begin();
  // A model that is not among the options is added at the end. With three options the search gives
  // index 3, which is then the new option's place.
  if (index == std::ssize(models)) dropdownModelLevel->AddOptions({params.modelLevel});
  dropdownModelLevel->SetValueWithoutNotify(static_cast<int32_t>(index));
}

void AiRequestForm::Store() {
  AiRequestInfoParams& params = request_->request_params;
  params.isSuperBall = toggleSuperBall->IsOn();
  params.front1 = toggleFront1->IsOn();
  params.front2 = toggleFront2->IsOn();
  params.front3 = toggleFront3->IsOn();
  // An empty text, as while a number is being retyped, keeps the last good value.
  params.winStreak = TryParse<int32_t>(inputWinStreak->Text()).value_or(params.winStreak);
  params.modelLevel = At(dropdownModelLevel->Options(), dropdownModelLevel->Value());
  request_->task_total = TryParse<int32_t>(totalTaskCount->Text()).value_or(request_->task_total);
}

}  // namespace Match3Editor
