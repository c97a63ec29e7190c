/*
 * Posts a short text about a submitted batch to a chat webhook. SendBatchSubmitted looks up the
 * address and the secret, counts the batch's entries into the text, builds the payload and starts
 * the request, then leaves Report to wait for the answer. An Error on the way is logged and does
 * not reach the caller. BuildTextPayload and BuildSign keep no state, so the same text, secret and
 * time give the same body.
 */
#include "editor/remote/ai/ai_robot_feishu_notifier.h"

#include <algorithm>
#include <cstdlib>

#include "platform/base/clock.h"
#include "platform/base/deployment.h"
#include "platform/base/digest.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/net/url.h"
#include "platform/net/web_request.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr float kTimeoutSeconds = 10;

// A variable that is set but empty counts as not set, and the next one is tried. An empty result
// means that neither a variable nor the setting has a value.
std::string Resolve(std::initializer_list<const char*> variables, std::string_view setting) {
  for (const char* variable : variables) {
    if (const char* value = std::getenv(variable); value && *value) return value;
  }
  return Deployment::TryString(setting).value_or("");
}

std::string BuildText(std::string_view title, const AiBatchList& requests, int32_t task_total) {
  using enum AiRequestStatus;
  // The two counts can overlap, since an entry that got a job and then failed is in both. With one
  // entry running under a job, one failed under a job and one idle without any, 2 are submitted
  // and 1 has failed.
  const auto submitted = std::ranges::count_if(requests, &AiBatchRequest::HasJob);
  const auto failed = std::ranges::count_if(requests, [](const auto& entry) {
    return entry->status == Failed || (!entry->HasJob() && entry->status != Pending && entry->status != Idle);
  });
  return Format("AI完成度曲线任务已提交\n标题: {0}\n关卡数: {1}\n提交成功: {2}\n提交失败: {3}\n每关任务数: {4}", title,
                requests.size(), submitted, failed, task_total);
}

// Holds the request by value, because SendBatchSubmitted has returned by the time the answer
// comes.
Task<> Report(std::shared_ptr<WebRequest> request) {
  co_await request;
  if (request->Ok()) co_return Log::Info("AiRobotFeishuNotifier sent.");
  // An error page may quote the address, whose last part is the bot's token.
  const std::string token = request->url.substr(request->url.rfind('/') + 1);
  Log::Error(Format("AiRobotFeishuNotifier failed: [{0}] {1}\n{2}", request->ResponseCode(), request->ErrorText(),
                    Text::Replace(request->Text(), token, "***")));
}

}  // namespace

void AiRobotFeishuNotifier::SendBatchSubmitted(std::string_view title, const AiBatchList& requests,
                                               int32_t task_total) {
  try {
    const std::string webhook = Resolve({"AI_ROBOT_FEISHU_WEBHOOK", "FEISHU_BOT_WEBHOOK"}, "secrets.chatBotWebhook");
    if (webhook.empty())
      return Log::Warning("AiRobotFeishuNotifier skipped: AI_ROBOT_FEISHU_WEBHOOK is not configured.");
    // The message does not quote the address, since it goes to the log below.
    if (!Url::TryParse(webhook)) throw FormatError("the webhook is not an http or https address");
    const std::string secret = Resolve({"AI_ROBOT_FEISHU_SECRET", "FEISHU_BOT_SECRET"}, "secrets.chatBotSecret");
    const auto request =
        WebRequest::Post(webhook, BuildTextPayload(BuildText(title, requests, task_total), secret), "application/json");
    request->timeout = kTimeoutSeconds;
    Report(request->Send());
  } catch (const Error& error) {
    Log::Error(Format("AiRobotFeishuNotifier start failed: {0}", error));
  }
}

std::string AiRobotFeishuNotifier::BuildTextPayload(std::string_view text, std::string_view secret,
                                                    std::optional<int64_t> unix_timestamp) {
  Json payload = {{"msg_type", "text"}, {"content", {{"text", text}}}};
  if (!secret.empty()) {
    // The same text is sent and signed. The receiver can check the signature only if both agree,
    // so the time is taken once.
    const std::string timestamp = ToText(unix_timestamp.value_or(Clock::UtcNow().UnixSeconds()));
    payload["timestamp"] = timestamp;
    payload["sign"] = BuildSign(timestamp, secret);
  }
  return DumpJson(payload);
}

// The chat service's own scheme: all goes into the key, and the message is empty.
std::string AiRobotFeishuNotifier::BuildSign(std::string_view timestamp, std::string_view secret) {
  // For the timestamp 100 and the secret "abc" the key is "100", a line break and "abc".
  return Text::ToBase64(HmacSha256(Format("{0}\n{1}", timestamp, secret), ""));
}

}  // namespace Match3Editor
