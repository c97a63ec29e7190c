// The window for one AI job on one level. Each level's request, job and state last for as long as the editor runs.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "editor/panels/ai/ai_request_form.h"
#include "editor/shell/ui_node.h"
#include "editor/shell/view_mediator.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class LEAiPanel final : public UINode {
 public:
  void ShowLevel(const std::string& level_name);

  void OnPlayClicked();
  // Always for the job that this window started; the next two may name another.
  void OnProgressClicked();
  void OnResultClicked();
  void OnDetailClicked();
  void OnDownloadDetailClicked();

  // Each gets nothing when its call failed.
  void OnPlayAnswer(const std::optional<AiRequestInfoResponse>& answer);
  template <class Response>
  void OnStatusAnswer(const std::optional<Response>& answer, std::string_view subject);
  void OnDetailAnswer(const std::optional<AiJobResultDetailResponse>& answer);

  Engine::Ref<AiRequestForm> form;
  Engine::Ref<Engine::Button> btnDownloadDetail;
  Engine::Ref<Engine::TextGraphic> textLevelName, statusText, progressText;
  Engine::Ref<Engine::Toggle> useInputJobId;
  Engine::Ref<Engine::InputField> jobId;

 private:
  std::string ChosenJobId() const { return useInputJobId->IsOn() ? jobId->Text() : request_->task_id; }
  void SetProgress(AiRequestStatus status);

  std::shared_ptr<AiRequestInfo> request_ = std::make_shared<AiRequestInfo>();
};

class LEAiPanelMediator final : public ViewMediator<LEAiPanel> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override;
  void HandleNotification(const Notification& note) override;
};

}  // namespace Match3Editor
