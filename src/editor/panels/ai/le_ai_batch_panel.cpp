/*
 * Connects the batch window's controls to one AiBatch and draws that batch's state. OnCreate makes
 * the connections once; after that the batch's Changed event redraws the list, and choosing a
 * title from the history makes the batch load it. The button handlers copy the settings into the
 * request or start work on the batch, then refresh what depends on the result. The redownload
 * button is enabled only while some downloads are incomplete.
 */
#include "editor/panels/ai/le_ai_batch_panel.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

void LEAIBatchItem::SetData(const AiBatchRequest& entry) {
  using enum AiRequestStatus;
  textLvName->SetText(entry.levelName);
  textStatus->SetText(Format("status:{0}", entry.status));
  // Colours only; the text above shows the exact status, which tells apart those that share
  // pendingColor.
  switch (entry.status) {
    case Completed: return bg->SetColor(completedColor);
    case Failed: return bg->SetColor(failedColor);
    case Idle: return bg->SetColor(idleColor);
    default: return bg->SetColor(pendingColor);
  }
}

void LEAIBatchPanel::OnCreate() {
  // The pointer aims at the Request inside the batch but shares ownership of the whole batch, so
  // the form cannot outlive what it edits.
  form->Edit({batch_, &batch_->Request});
  titleField->OnValueChanged.Add(Guarded(this, [this](const std::string& title) { batch_->Title = title; }));
  dropdownHistory->OnValueChanged.Add(Bind<&LEAIBatchPanel::OnHistoryChosen>(this));
  batch_->Changed.Add(Bind<&LEAIBatchPanel::UpdateListView>(this));
  listView->Initialize(0, Bind<&LEAIBatchPanel::ProvideItem>(this));
}

void LEAIBatchPanel::ShowPanel() {
  Show();
  // Read before the options are refreshed, since UpdateHistoryOptions falls back to 0 when the
  // chosen title has gone.
  const bool had_chosen = dropdownHistory->Value() > 0;
  batch_->ReloadHistory();
  UpdateHistoryOptions();
  dropdownHistory->SetValueWithoutNotify(0);
  // OnHistoryChosen refreshes the button itself, so the other branch has to do it. Without a
  // choice the current batch stays as it is.
  had_chosen ? OnHistoryChosen(0) : UpdateRedownloadButton();
}

Ref<CellView> LEAIBatchPanel::ProvideItem(RecyclingList& list, int32_t index) {
  const Ref<CellView> item = list.NewItem("itemObject");
  item->GetComponent<LEAIBatchItem>()->SetData(*At(batch_->Entries(), index));
  return item;
}

void LEAIBatchPanel::UpdateListView() {
  // The count goes first, because ProvideItem indexes the batch's present entries.
  listView->SetItemCount(static_cast<int32_t>(batch_->Entries().size()));
  listView->RefreshShownItems();
}

// The chosen title stays chosen, wherever it now stands.
void LEAIBatchPanel::UpdateHistoryOptions() {
  const std::vector<std::string> titles = batch_->HistoryTitles();
  const int32_t chosen = dropdownHistory->Value();
  // Looks up the old title before SetOptions replaces the options it is read from. If it stood at
  // 2 and a newer title now precedes it, the value becomes 3. Entry 0 is never searched for, and a
  // vanished title also gives 0.
  const auto kept = chosen > 0 ? std::ranges::find(titles, At(dropdownHistory->Options(), chosen)) : titles.end();
  dropdownHistory->SetOptions(titles);
  dropdownHistory->SetValueWithoutNotify(kept == titles.end() ? 0 : static_cast<int32_t>(kept - titles.begin()));
}

void LEAIBatchPanel::OnHistoryChosen(int32_t index) {
  const std::string title = At(dropdownHistory->Options(), index);
  titleField->SetText(title);
  batch_->SelectHistory(title);
  UpdateRedownloadButton();
}

void LEAIBatchPanel::UpdateRedownloadButton() {
  const AiBatchList incomplete = batch_->IncompleteDownloads();
  btnRedownloadResult->SetInteractable(!incomplete.empty());
  if (!incomplete.empty()) Log::Error("下载失败的文件为：" + Text::Join(", ", incomplete));
}

Task<> LEAIBatchPanel::ThenUpdate(Task<> work) {
  co_await work;
  UpdateRedownloadButton();
}

void LEAIBatchPanel::OnCustomClicked() {
  // The list holds shared pointers, so the strength window edits this batch's own entries.
  if (batch_->RequireEntries()) EditorBus::Notify(Notifications::AiRobotBatchCustomUIShow, batch_->Entries());
}

Task<> LEAIBatchPanel::OnStartClicked() {
  // These controls are not watched: their values reach the request only here, so a later change
  // counts from the next start.
  AiRequestInfo& request = batch_->Request;
  request.priority = toggleCut->IsOn();
  request.profiler = toggleProfiler->IsOn();
  request.request_params.retry_interval = stepSpace;
  request.request_params.max_retries = loopCount;
  request.request_params.speed = m_speed;
  // Not awaited where it is made: the job ids must be stored even if this window goes.
  const Task<> submission = batch_->Submit();
  co_await submission;
  UpdateHistoryOptions();
  UpdateRedownloadButton();
}

void LEAIBatchPanel::OnToolClicked() {
  toolPanel->SetActive(!toolPanel->ActiveSelf());
  // Read after the flip, so "-" stands for an open panel.
  toolPanelTitle->SetText(toolPanel->ActiveSelf() ? "-" : "+");
}

}  // namespace Match3Editor
