/*
 * Runs one AI job for the level on show. ShowLevel picks or creates the level's shared request and
 * puts it in the form; the button handlers send commands built from it; the answers come back as
 * notifications, which the mediator unpacks and hands to the matching handler. Those handlers
 * update the request and the labels together. The stored progress also decides whether a result
 * detail is accepted.
 */
#include "editor/panels/ai/le_ai_panel.h"

#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/ai/ai_commands.h"
#include "editor/remote/auth_proxy.h"
#include "editor/shell/services.h"
#include "platform/base/format.h"

namespace Match3Editor {

using namespace Engine;
using enum AiRequestStatus;

namespace {

// Sends the command only when there is a job id; an empty one means that nothing was started or
// typed, and gives a toast instead.
template <class Command>
void AskAbout(const std::string& job_id) {
  job_id.empty() ? Services::ShowToast("AI task not started.") : EditorBus::Notify<Command>(job_id);
}

// A note without a body stands for a failed call and becomes an empty optional, which the answer
// handlers test first.
template <class Response>
std::optional<Response> AnswerOf(const Notification& note) {
  return note.HasBody() ? std::optional(note.Body<Response>()) : std::nullopt;
}

}  // namespace

void LEAiPanel::ShowLevel(const std::string& level_name) {
  const auto proxy = LevelDataProxy::Get();
  auto request = proxy->GetAiRequestInfo(level_name);
  if (!request) {
    request = std::make_shared<AiRequestInfo>(AiRequestInfo{.customer_id = AuthProxy::Get()->AuthName()});
    // Stored at once, so the next showing of this level finds the same object with its edits, job
    // id and progress.
    proxy->SetAiRequestInfo(level_name, request);
  }
  // The progress text belongs to the request shown before. It is cleared only when another request
  // takes over, so reopening the same level keeps it.
  if (std::exchange(request_, request) != request) progressText->SetText("");
  request->SetLevelName(level_name);
  Show();
  textLevelName->SetText("AI Play: " + level_name);
  SetProgress(request->task_progress);
  form->Edit(request);
  btnDownloadDetail->SetInteractable(request->task_result_detail.is_interim.value_or(false));
}

void LEAiPanel::SetProgress(AiRequestStatus status) {
  request_->task_progress = status;
  statusText->SetText(EnumName(status));
}

void LEAiPanel::OnPlayClicked() { EditorBus::Notify<AiRobotPlayLevelCommand>(WriteAiJson(*request_)); }

void LEAiPanel::OnProgressClicked() { AskAbout<AiRobotGetProgressCommand>(request_->task_id); }

void LEAiPanel::OnResultClicked() { AskAbout<AiRobotResultCommand>(ChosenJobId()); }

void LEAiPanel::OnDetailClicked() { AskAbout<AiRobotResultDetailCommand>(ChosenJobId()); }

void LEAiPanel::OnDownloadDetailClicked() {
  EditorBus::Notify<DownloadAiDetailFileCommand>(request_->task_result_detail);
}

void LEAiPanel::OnPlayAnswer(const std::optional<AiRequestInfoResponse>& answer) {
  // An answer without a job id counts as a failure too. The earlier task_id is then left as it
  // was.
  const bool started = answer && !answer->job_id.empty();
  if (started) request_->task_id = answer->job_id;
  SetProgress(started ? Running : Failed);
  Services::ShowToast(started ? "AI task started." : "Failed to start AI task.");
}

// Defined in this source file, so it can be instantiated only here; HandleNotification does so for
// the progress and the results answers.
template <class Response>
void LEAiPanel::OnStatusAnswer(const std::optional<Response>& answer, std::string_view subject) {
  if (!answer) {
    SetProgress(Failed);
    return Services::ShowToast(Format("Failed to get AI task {0}.", subject));
  }
  // The stored value has just two outcomes here, while the label shows the answer's own wording.
  // SetProgress is not used because it would put the enum's name there.
  request_->task_progress = StatusOfText(answer->status) == Completed ? Completed : Running;
  statusText->SetText(answer->status);
  progressText->SetText(WriteAiJson(*answer, 2));
  Services::ShowToast(Format("AI task {0} updated.", subject));
}

void LEAiPanel::OnDetailAnswer(const std::optional<AiJobResultDetailResponse>& answer) {
  if (!answer) return Services::ShowToast("Failed to get AI task result detail.");
  // Both addresses must be present and the stored progress must be Completed. So a progress or
  // results answer has to report completion before a detail is accepted; until then the detail
  // stored earlier is kept.
  const bool ready =
      !answer->metadata_url.empty() && !answer->tasks_url.empty() && request_->task_progress == Completed;
  if (ready) request_->task_result_detail = *answer;
  btnDownloadDetail->SetInteractable(ready);
  Services::ShowToast(ready ? "文件已生成" : "文件未生成");
}

std::vector<std::string_view> LEAiPanelMediator::NotificationInterests() const {
  using namespace Notifications;
  // Each name here has its branch in HandleNotification; change the two together.
  return {AiRobotPlayUIShow, AiRobotPlayLevelResponse, AiRobotGetProgressResponse, AiRobotGetResultsResponse,
          AiRobotGetResultDetailResponse};
}

void LEAiPanelMediator::HandleNotification(const Notification& note) {
  using namespace Notifications;
  const std::string& name = note.Name();
  if (name == AiRobotPlayUIShow) view_->ShowLevel(note.Body<std::string>());
  if (name == AiRobotPlayLevelResponse) view_->OnPlayAnswer(AnswerOf<AiRequestInfoResponse>(note));
  if (name == AiRobotGetProgressResponse) view_->OnStatusAnswer(AnswerOf<AiJobProgressResponse>(note), "progress");
  if (name == AiRobotGetResultsResponse) view_->OnStatusAnswer(AnswerOf<AiJobResultsResponse>(note), "results");
  if (name == AiRobotGetResultDetailResponse) view_->OnDetailAnswer(AnswerOf<AiJobResultDetailResponse>(note));
}

}  // namespace Match3Editor
