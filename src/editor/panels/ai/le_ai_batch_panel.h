// The window for AI jobs on many levels. The work itself is AiBatch's.
#pragma once

#include <memory>
#include <string>

#include "editor/panels/ai/ai_request_form.h"
#include "editor/remote/ai/ai_batch.h"
#include "editor/shell/ui_node.h"
#include "editor/shell/view_mediator.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

// One row of the batch list. It copies an entry's name and status into its controls and keeps no
// link to the entry, so a later change of status shows only when the list is refreshed.
class LEAIBatchItem final : public Engine::Component {
 public:
  void SetData(const AiBatchRequest& entry);

  Engine::Ref<Engine::TextGraphic> textLvName, textStatus;
  Engine::Ref<Engine::Image> bg;
  Engine::Color idleColor{0, 1, 0, 1};
  Engine::Color pendingColor{0, 0, 1, 1};  // For a running job too.
  Engine::Color completedColor{1, 1, 1, 1};
  Engine::Color failedColor{1, 0, 0, 1};
};

// Turns button presses into calls on the batch and holds no job state of its own. Work that may
// change which results are missing runs through ThenUpdate, so the redownload button is brought up
// to date when it ends.
class LEAIBatchPanel final : public UINode {
 public:
  // Reloads the history, and leaves a batch that was chosen from it.
  void ShowPanel();

  void OnImportClicked() { batch_->Import(inputField->Text()); }
  void OnCustomClicked();
  Engine::Task<> OnStartClicked();
  Engine::Task<> OnResultClicked() { return ThenUpdate(batch_->Poll()); }
  Engine::Task<> OnDownloadClicked() { return ThenUpdate(batch_->Download()); }
  Engine::Task<> OnRedownloadClicked() { return ThenUpdate(batch_->Redownload()); }
  void OnAnalyzeClicked() { batch_->Analyze(); }
  void OnToolClicked();

  Engine::Ref<AiRequestForm> form;
  Engine::Ref<Engine::Button> btnRedownloadResult;
  Engine::Ref<Engine::InputField> inputField, titleField;
  Engine::Ref<Engine::Toggle> toggleProfiler, toggleCut;
  Engine::Ref<Engine::Dropdown> dropdownHistory;
  Engine::Ref<Engine::RecyclingList> listView;
  Engine::Ref<Engine::SceneObject> toolPanel;
  Engine::Ref<Engine::TextGraphic> toolPanelTitle;
  // Sent as "retry_interval", "max_retries" and "speed".
  float stepSpace = 0.1f;
  // This and its two neighbours are copied into the request by OnStartClicked, so a change does
  // not affect a batch already submitted.
  int32_t loopCount = 500;
  float m_speed = 50;

 private:
  void OnCreate() override;
  Engine::Ref<Engine::CellView> ProvideItem(Engine::RecyclingList& list, int32_t index);
  void UpdateListView();
  void UpdateHistoryOptions();
  // Index 0 counts as no choice from the history; ShowPanel uses it to leave a chosen batch.
  void OnHistoryChosen(int32_t index);
  void UpdateRedownloadButton();
  // Taken by value, so the waiting coroutine owns the work for as long as it runs.
  Engine::Task<> ThenUpdate(Engine::Task<> work);

  // The pointer is const because OnCreate binds the form and the listeners to this one object;
  // another batch in its place would leave them attached to the old one.
  const std::shared_ptr<AiBatch> batch_ = std::make_shared<AiBatch>();
};

class LEAIBatchPanelMediator final : public ViewMediator<LEAIBatchPanel> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override { return {Notifications::AiRobotBatchUIShow}; }
  void HandleNotification(const Notification&) override { view_->ShowPanel(); }
};

}  // namespace Match3Editor
