// Ships the log's lines to the studio's log server in batches, tagged with a user and a session, and on request posts a
// card with a link to them to a chat bot. A batch that fails is dropped.
//
// It is switched off, and every entry point does nothing, unless the deployment setting "remoteLog.enabled" is true.
// The server is "hosts.log" and the bot's address "secrets.logWebhook". SendLog is safe on any thread.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/log.h"
#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace LumoKit {

class RemoteLogClient final : public Engine::Component {
 public:
  using OptionalText = std::optional<std::string_view>;

  static constexpr bool EnableRemoteLogClient = false;
  static constexpr std::string_view LogPrefix = "[RemoteLogClient]";

  RemoteLogClient();

  static bool IsEnabled();
  static Engine::Ref<RemoteLogClient> Instance();
  static Engine::Ref<RemoteLogClient> Launch();

  // These pass on to the instance, if there is one.
  static void StartSession(OptionalText uid);
  static void SendLogFromLua(std::string type, std::string message) {
    SendCustomLog(std::move(type), std::move(message), "");
  }
  static void SendCustomLog(std::string type, std::string message, std::string stack_trace);
  static void Flush();

  // Announces the session; lines are kept back until that is over. Only the first id that is not empty counts.
  void StartWithUid(OptionalText uid);
  void SendLog(std::string type, std::string message, std::string stack_trace);
  void FlushNow();
  void NotifyFeishu(OptionalText title);
  const std::string& GetUid() const { return _uid; }
  const std::string& GetSessionId() const { return _sessionId; }

  static bool IsInternalLog(OptionalText message) { return message && message->starts_with(LogPrefix); }
  static std::string MapLogType(Engine::LogType type);
  // The first 120 characters, on one line.
  static std::string Shorten(OptionalText message);
  // For the inside of a JSON string. Carriage returns are dropped.
  static std::string EscapeJson(OptionalText text);

  std::string serverUrl;
  std::string feishuWebhookUrl;  // Empty for no cards.
  // A batch goes when the last one is this many real seconds old, or as soon as it has this many lines.
  float flushInterval = 1;
  int32_t flushThreshold = 20;
  // Read on whichever thread logs.
  std::atomic<bool> captureLog = true;
  std::atomic<bool> captureWarning = true;
  std::atomic<bool> captureError = true;

 private:
  struct LogEntry {
    std::string type;
    std::string message;
    std::string stackTrace;
    std::string clientTime;
  };

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void OnApplicationPause(bool paused) override;
  void OnApplicationQuit() override;

  void Capture(Engine::LogType type, std::string_view message);
  // Gives the number of lines that are waiting now.
  size_t Append(std::string type, std::string message, std::string stack_trace);
  size_t Buffered() const;
  // The body of a flush, and the number of lines in it.
  std::pair<std::string, size_t> TakeBatch();
  std::string BaseUrl() const;
  std::string Card(OptionalText title) const;

  Engine::Task<> AnnounceSession();
  Engine::Task<> FlushLogs();
  Engine::Task<> PostJson(std::string path, std::string json);

  std::string _uid;
  std::string _sessionId;
  mutable std::mutex buffer_mutex_;
  std::vector<LogEntry> _buffer;
  std::atomic<bool> _sessionStarted = false;
  bool _flushing = false;
  float _lastFlushTime = 0;
  std::optional<Engine::Log::HookId> hook_;
};

}  // namespace LumoKit
