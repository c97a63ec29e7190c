#include "tools/servers/chat_webhook.h"

#include "platform/base/clock.h"
#include "platform/base/digest.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "tools/servers/replies.h"

namespace Servers {

using namespace Engine;

namespace {

constexpr int64_t kValidSeconds = 3600;

}  // namespace

ChatWebhook::ChatWebhook(LocalServers& servers)
    : servers_(servers),
      secret_(servers.Secret("chatBotSecret", 20)),
      file_(servers.DataPath("webhook/messages.jsonl")) {
  Host& host = servers.GetHost("webhook");
  const std::string path = "/open-apis/bot/v2/hook/" + servers.Secret("chatBotToken", 36);
  servers.SetSetting("secrets.chatBotWebhook", host.Origin() + path);
  host.Post(path, [this](const Request& request) { return Receive(request); });
}

Reply ChatWebhook::Receive(const Request& request) const {
  const Json message = ParseJson(request.body);
  const std::string timestamp = OptionalMember<std::string>(message, "timestamp").value_or("");
  const int64_t sent = TryParse<int64_t>(timestamp).value_or(0);
  const int64_t now = Clock::UtcNow().UnixSeconds();
  const std::string expected = Text::ToBase64(HmacSha256(timestamp + "\n" + secret_, ""));
  if (sent < now - kValidSeconds || sent > now + kValidSeconds ||
      !SecretsEqual(OptionalMember<std::string>(message, "sign").value_or(""), expected)) {
    return JsonReply({{"code", 1}, {"msg", "the signature is wrong or out of date"}}, 403);
  }
  const Json* content = FindMember(message, "content");
  if (!content) throw FormatError("a message needs \"content\"");
  Files::Append(file_, DumpJson(RequiredMember<std::string>(*content, "text")) + "\n");
  return JsonReply({{"code", 0}, {"msg", "success"}});
}

std::vector<std::string> ChatWebhook::Messages() const {
  const auto lock = servers_.Lock();
  std::vector<std::string> texts;
  for (const std::string& line : Text::Lines(Files::TryRead(file_).value_or(""))) texts.push_back(ParseJson(line));
  return texts;
}

}  // namespace Servers
