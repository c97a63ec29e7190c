// The client's life and the collecting of lines; remote_log_posts.cpp sends them.
#include "core/kit/logging/remote_log_client.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/base/clock.h"
#include "platform/base/deployment.h"
#include "platform/base/digest.h"
#include "platform/base/text.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

using namespace Engine;

namespace LumoKit {
namespace {

struct Running {
  Ref<RemoteLogClient> client;
};

}  // namespace

RemoteLogClient::RemoteLogClient() : feishuWebhookUrl(Deployment::TryString("secrets.logWebhook").value_or("")) {
  if (const auto host = Deployment::TryHost("log")) serverUrl = *host + "/ovk/";
}

bool RemoteLogClient::IsEnabled() { return Deployment::Flag("remoteLog.enabled", EnableRemoteLogClient); }

Ref<RemoteLogClient> RemoteLogClient::Instance() { return World::Get<Running>().client; }

Ref<RemoteLogClient> RemoteLogClient::Launch() {
  if (!IsEnabled()) return nullptr;
  if (const auto client = Instance()) {
    LumoLog::DebugFormat("{0} Launch reuse instance session={1}", LogPrefix, client->_sessionId);
    return client;
  }
  const auto client = SceneObject::Create("RemoteLogClient")->AddComponent<RemoteLogClient>();
  LumoLog::DebugFormat("{0} Launch created instance server={1}", LogPrefix, client->serverUrl);
  return client;
}

void RemoteLogClient::StartSession(OptionalText uid) {
  if (!IsEnabled()) return;
  const auto client = Instance();
  LumoLog::DebugFormat("{0} StartSession called uid={1} hasInstance={2}", LogPrefix, uid, static_cast<bool>(client));
  if (client) client->StartWithUid(uid);
}

void RemoteLogClient::SendCustomLog(std::string type, std::string message, std::string stack_trace) {
  if (!IsEnabled()) return;
  if (!Instance()) return LumoLog::DebugFormat("{0} SendCustomLog skipped: instance is null", LogPrefix);
  Instance()->SendLog(std::move(type), std::move(message), std::move(stack_trace));
}

void RemoteLogClient::Flush() {
  if (const auto client = Instance()) client->FlushNow();
}

void RemoteLogClient::StartWithUid(OptionalText uid) {
  if (!IsEnabled()) return;
  if (!uid || uid->empty()) return LumoLog::DebugFormat("{0} StartWithUid ignored: uid is empty", LogPrefix);
  if (!_uid.empty()) return LumoLog::DebugFormat("{0} StartWithUid ignored: already started uid={1}", LogPrefix, _uid);
  _uid = *uid;
  LumoLog::DebugFormat("{0} StartWithUid accepted uid={1} session={2}", LogPrefix, _uid, _sessionId);
  AnnounceSession();
}

void RemoteLogClient::SendLog(std::string type, std::string message, std::string stack_trace) {
  if (!IsEnabled()) return;
  const size_t buffered = Append(type, message, std::move(stack_trace));
  LumoLog::DebugFormat("{0} SendLog queued type={1} buffer={2} sessionStarted={3} message={4}", LogPrefix, type,
                       buffered, _sessionStarted.load(), Shorten(message));
}

void RemoteLogClient::FlushNow() {
  if (!IsEnabled()) return;
  LumoLog::DebugFormat("{0} FlushNow requested buffer={1} sessionStarted={2} flushing={3}", LogPrefix, Buffered(),
                       _sessionStarted.load(), _flushing);
  FlushLogs();
}

void RemoteLogClient::OnCreate() {
  if (!IsEnabled()) return SetEnabled(false);
  World::Get<Running>().client = this;
  GetObject().MakePersistent();
  _sessionId = Text::Replace(NewGuid(), "-", "");
  LumoLog::DebugFormat("{0} Created session={1} server={2}", LogPrefix, _sessionId, serverUrl);
}

void RemoteLogClient::OnEnable() {
  if (!IsEnabled()) return;
  // OnDisable removes the hook, and waits for it if it is running, before this component can go.
  hook_ = Log::AddHook([this](LogType type, std::string_view message) { Capture(type, message); });
  LumoLog::DebugFormat("{0} Subscribed captureLog={1} captureWarning={2} captureError={3}", LogPrefix,
                       captureLog.load(), captureWarning.load(), captureError.load());
}

void RemoteLogClient::OnDisable() {
  if (const auto hook = std::exchange(hook_, std::nullopt)) Log::RemoveHook(*hook);
}

void RemoteLogClient::Update() {
  if (!_sessionStarted || _flushing) return;
  const size_t buffered = Buffered();
  const bool due = Time::RealtimeSinceStartup() - _lastFlushTime >= flushInterval;
  if (buffered > 0 && (due || std::cmp_greater_equal(buffered, flushThreshold))) FlushLogs();
}

void RemoteLogClient::OnApplicationPause(bool paused) {
  if (paused) FlushLogs();
}

void RemoteLogClient::Capture(LogType type, std::string_view message) {
  const bool wanted = type == LogType::Log ? captureLog : type == LogType::Warning ? captureWarning : captureError;
  // The client's own lines would ask for a further flush after every flush.
  const bool own = IsInternalLog(message.starts_with(LumoLog::kTag) ? message.substr(LumoLog::kTag.size()) : message);
  if (!wanted || own) return;
  // The log has no separate stack trace: a script's traceback is part of its message.
  const size_t buffered = Append(MapLogType(type), std::string(message), "");
  LumoLog::DebugFormat("{0} Captured type={1} buffer={2} message={3}", LogPrefix, MapLogType(type), buffered,
                       Shorten(message));
}

size_t RemoteLogClient::Append(std::string type, std::string message, std::string stack_trace) {
  std::string now = Clock::UtcNow().ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'");
  const std::lock_guard lock(buffer_mutex_);
  _buffer.push_back({std::move(type), std::move(message), std::move(stack_trace), std::move(now)});
  return _buffer.size();
}

size_t RemoteLogClient::Buffered() const {
  const std::lock_guard lock(buffer_mutex_);
  return _buffer.size();
}

std::string RemoteLogClient::MapLogType(LogType type) {
  if (type == LogType::Error || type == LogType::Assert) return "Error";
  return type == LogType::Warning || type == LogType::Exception ? EnumName(type) : "Log";
}

std::string RemoteLogClient::Shorten(OptionalText message) {
  return Text::Replace(Text::Replace(Text::Left(message.value_or(""), 120), "\r", " "), "\n", " ");
}

std::string RemoteLogClient::EscapeJson(OptionalText text) {
  std::string escaped;
  for (const char c : text.value_or("")) {
    if (c == '\\' || c == '"') {
      escaped += {'\\', c};
    } else if (c == '\n') {
      escaped += "\\n";
    } else if (static_cast<uint8_t>(c) >= ' ') {
      escaped += c;
    } else if (c != '\r') {
      escaped += Format("\\u{0:X4}", static_cast<int32_t>(c));
    }
  }
  return escaped;
}

}  // namespace LumoKit
