// What the remote log client sends: the session's start, the batches and the chat card.
#include "core/kit/logging/lumo_log.h"
#include "core/kit/logging/remote_log_client.h"
#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "platform/net/web_request.h"
#include "platform/render/graphics_device.h"
#include "platform/render/screen.h"
#include "platform/scene/application.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"

using namespace Engine;

namespace LumoKit {
namespace {

constexpr float kTimeoutSeconds = 10;
constexpr float kTimeoutAtQuitSeconds = 2;
constexpr const char* kJsonType = "application/json";
constexpr const char* kLogPath = "/api/log";

constexpr std::string_view kCard =
    R"({{"msg_type":"interactive","card":{{"header":{{"title":{{"tag":"plain_text","content":"{0}"}},)"
    R"("template":"blue"}},"elements":[{{"tag":"div","text":{{"tag":"lark_md","content":"{1}"}}}},)"
    R"({{"tag":"action","actions":[{{"tag":"button","text":{{"tag":"plain_text","content":"查看日志"}},)"
    R"("url":"{2}","type":"primary"}}]}}]}}}})";

Task<std::shared_ptr<WebRequest>> Post(std::string url, std::string json) {
  const auto request = WebRequest::Post(std::move(url), std::move(json), kJsonType);
  request->timeout = kTimeoutSeconds;
  co_await request->Send();
  co_return request;
}

Json DeviceInfoData() {
  const DeviceFacts& facts = Device::Facts();
  return {{"deviceModel", facts.model},           {"deviceName", facts.name},      {"os", facts.operating_system},
          {"memorySize", facts.memory_megabytes}, {"gpu", GraphicsDevice::Name()}, {"screenWidth", Screen::Width()},
          {"screenHeight", Screen::Height()}};
}

}  // namespace

std::string RemoteLogClient::BaseUrl() const {
  // With no address of its own, the error names the setting that is missing.
  return serverUrl.empty() ? Deployment::Host("log") + "/ovk" : std::string(Text::TrimEnd(serverUrl, "/"));
}

Task<> RemoteLogClient::AnnounceSession() {
  const Json request = {{"uid", _uid},
                        {"sessionId", _sessionId},
                        {"deviceInfo", DumpJson(DeviceInfoData())},
                        {"platform", EnumName(Device::Platform())},
                        {"appVersion", Application::Version()}};
  LumoLog::DebugFormat("{0} SessionStart begin uid={1} session={2} server={3}", LogPrefix, _uid, _sessionId, serverUrl);
  co_await PostJson("/api/session/start", DumpJson(request));
  _sessionStarted = true;
  LumoLog::DebugFormat("{0} SessionStart done uid={1} session={2}", LogPrefix, _uid, _sessionId);
  if (const size_t buffered = Buffered()) {
    LumoLog::DebugFormat("{0} Flush cached logs count={1}", LogPrefix, buffered);
    FlushLogs();
  }
}

std::pair<std::string, size_t> RemoteLogClient::TakeBatch() {
  std::vector<LogEntry> batch;
  {
    const std::lock_guard lock(buffer_mutex_);
    batch.swap(_buffer);
  }
  Json logs = Json::array();
  for (const auto& [type, message, stack_trace, time] : batch) {
    logs.push_back({{"type", type}, {"message", message}, {"stackTrace", stack_trace}, {"clientTime", time}});
  }
  LumoLog::DebugFormat("{0} FlushLogs begin count={1} uid={2} session={3}", LogPrefix, batch.size(), _uid, _sessionId);
  return {DumpJson({{"uid", _uid}, {"sessionId", _sessionId}, {"logs", std::move(logs)}}), batch.size()};
}

Task<> RemoteLogClient::FlushLogs() {
  if (_flushing || !_sessionStarted || Buffered() == 0) co_return;
  _flushing = true;
  const ScopeExit done([this] { _flushing = false; });
  _lastFlushTime = Time::RealtimeSinceStartup();
  auto [body, count] = TakeBatch();
  co_await PostJson(kLogPath, std::move(body));
  LumoLog::DebugFormat("{0} FlushLogs end count={1} buffer={2}", LogPrefix, count, Buffered());
}

// No frame follows that could move a request on, so the last batch blocks, while the player waits for the window to go.
void RemoteLogClient::OnApplicationQuit() {
  if (!_sessionStarted || Buffered() == 0) return;
  Fetch({"POST", BaseUrl() + kLogPath, {{"Content-Type", kJsonType}}, TakeBatch().first, kTimeoutAtQuitSeconds});
}

Task<> RemoteLogClient::PostJson(std::string path, std::string json) {
  const std::string url = BaseUrl() + path;
  LumoLog::DebugFormat("{0} POST begin path={1} url={2} bytes={3}", LogPrefix, path, url, json.size());
  const auto request = co_await Post(url, std::move(json));
  if (request->Ok()) {
    LumoLog::DebugFormat("{0} POST success path={1} code={2}", LogPrefix, path, request->ResponseCode());
  } else {
    LumoLog::WarningFormat("{0} POST failed path={1} code={2} error={3}", LogPrefix, path, request->ResponseCode(),
                           request->ErrorText());
  }
}

void RemoteLogClient::NotifyFeishu(OptionalText title) {
  if (IsEnabled() && !feishuWebhookUrl.empty()) Post(feishuWebhookUrl, Card(title));
}

std::string RemoteLogClient::Card(OptionalText title) const {
  const DeviceFacts& facts = Device::Facts();
  const std::string lines = Format("**UID:** {0}\n**设备:** {1} ({2})\n**系统:** {3}\n**平台:** {4}", _uid, facts.name,
                                   facts.model, facts.operating_system, Device::Platform());
  const std::string link = Format("{0}?uid={1}&sessionId={2}", BaseUrl(), Text::PercentEncode(_uid), _sessionId);
  return Format(kCard, EscapeJson(title), EscapeJson(lines), EscapeJson(link));
}

}  // namespace LumoKit
