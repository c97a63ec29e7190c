/*
 * Carries out the AI commands by calling the server and passing the outcome on. Four of them go
 * through Answer, which sends a notification with the parsed response, or without a body when the
 * request fails. The download command goes through Download, which fetches up to two files and
 * reports to a callback or, without one, in a toast. Execute does not wait for the coroutine it
 * starts, so a sender learns the outcome only in these ways.
 */
#include "editor/remote/ai/ai_commands.h"

#include <algorithm>

#include "editor/remote/feedback.h"
#include "editor/remote/server/et_server.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/net/url.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Nothing is logged without a prefix.
template <class Response>
Task<> Answer(ETServer::Reply call, std::string_view notification, std::string_view log_prefix) {
  const ServerReply reply = co_await WhileWaiting(call);
  if (!reply.Ok()) {
    EditorBus::Notify(notification);
    if (!log_prefix.empty()) Log::Error(Format("{0} Fail. {1} {2}", log_prefix, reply.code, reply.payload));
    co_return;
  }
  if (!log_prefix.empty()) Log::Info(Format("{0} Succ. response={1}", log_prefix, reply.payload));
  const auto response = TryReadAiJson<Response>(reply.payload);
  // Sent even when the payload cannot be read, then with an empty body, so listeners must check
  // for one before using it.
  EditorBus::Notify(notification, response ? std::any(*response) : std::any());
}

// The address came in a reply: it is trusted neither to be a web address nor to end in a harmless name.
Task<bool> DownloadFile(std::string kind, std::string address, std::string folder) {
  // Stands as the result when the address does not parse, so that case is logged below like a
  // failed download.
  ServerReply reply{ServerReply::kUnreadable, "not an http or https address"};
  if (const auto url = Url::TryParse(address)) {
    // A path of /a/b.json gives b.json. Without a slash, npos + 1 wraps to 0 and the whole path is
    // the name.
    const std::string name = url->path.substr(url->path.rfind('/') + 1);
    const std::string path = Paths::Combine(folder, Paths::IsPlainName(name) ? name : kind + ".json");
    reply = co_await ETServer::DownloadFileToLocal(address, path);
  }
  if (reply.Ok()) {
    Log::Info(Format("Downloaded {0} file: {1}", kind, reply.payload));
  } else {
    Log::Error(Format("DownloadAiDetailFileCommand {0}_url Fail. {1} {2}", kind, reply.code, reply.payload));
  }
  co_return reply.Ok();
}

Task<bool> DownloadFiles(AiJobResultDetailResponse detail, std::string folder) {
  const auto fail = [](std::string_view reason) {
    Log::Error(Format("DownloadAiDetailFileCommand: {0}", reason));
    return false;
  };
  if (detail.metadata_url.empty() && detail.tasks_url.empty()) {
    co_return fail("Both metadata_url and tasks_url are empty.");
  }
  if (folder.empty()) {
    // The job id comes from the reply and is about to become a folder name, so it is checked
    // first.
    if (!Paths::IsPlainName(detail.job_id)) co_return fail("The job id cannot name a folder: " + detail.job_id);
    folder = Paths::Combine(AiResultsPath(), detail.job_id);
  }

  std::vector<Task<bool>> downloads;
  if (!detail.metadata_url.empty()) downloads.push_back(DownloadFile("metadata", detail.metadata_url, folder));
  if (!detail.tasks_url.empty()) downloads.push_back(DownloadFile("tasks", detail.tasks_url, folder));
  // Waits for both downloads even if one fails, so a file that did arrive is kept.
  const auto arrived = std::ranges::count(co_await WhenAll(downloads), true);
  if (arrived == 0) co_return fail("All downloads failed.");
  Log::Info(Format("Download completed: {0}/{1} files downloaded to {2}", arrived, downloads.size(), folder));
  // One file out of two gives false; one out of one gives true, although the other address was
  // empty.
  co_return arrived == std::ssize(downloads);
}

Task<> Download(DownloadAiDetailRequest request) {
  const Task<bool> files = DownloadFiles(request.detail, request.downloadDirectory);
  const bool arrived = co_await (request.showWaitingView ? WhileWaiting(files) : files);
  // A callback takes the place of the toasts and hears of failure as well as success, which the
  // batch's DownloadOne waits for.
  if (request.onComplete) co_return request.onComplete(arrived);
  arrived ? Toast("下载完成") : ErrorToast("Download failed.");
}

}  // namespace

void AiRobotPlayLevelCommand::Execute(const Notification& note) {
  Answer<AiRequestInfoResponse>(ETServer::AiRobotPlayLevel(note.Body<std::string>()),
                                Notifications::AiRobotPlayLevelResponse, "AiRobotPlayLevelCommand");
}

void AiRobotGetProgressCommand::Execute(const Notification& note) {
  Answer<AiJobProgressResponse>(ETServer::AiRobotGetProgress(note.Body<std::string>()),
                                Notifications::AiRobotGetProgressResponse, "AiRobotGetProgressCommand");
}

void AiRobotResultCommand::Execute(const Notification& note) {
  Answer<AiJobResultsResponse>(ETServer::AiRobotGetResults(note.Body<std::string>()),
                               Notifications::AiRobotGetResultsResponse, "AiRobotGetResultsCommand");
}

void AiRobotResultDetailCommand::Execute(const Notification& note) {
  Answer<AiJobResultDetailResponse>(ETServer::AiRobotGetResultDetail(note.Body<std::string>()),
                                    Notifications::AiRobotGetResultDetailResponse, {});
}

void DownloadAiDetailFileCommand::Execute(const Notification& note) {
  // A bare detail record is accepted too, and becomes a request with its other fields at their
  // defaults.
  Download(note.BodyIs<DownloadAiDetailRequest>() ? note.Body<DownloadAiDetailRequest>()
                                                  : DownloadAiDetailRequest{note.Body<AiJobResultDetailResponse>()});
}

}  // namespace Match3Editor
