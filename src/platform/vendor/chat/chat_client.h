// The client of a real-time messaging service. It may be used from any thread, and calls back on threads of its own.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/enum_names.h"

namespace Engine {

// 0 is success. From 200 on a code is the service's; below that, the client's.
enum class ChatError : int32_t {
  None = 0,
  CannotConnect = 101,
  ConnectionLost = 102,
  Timeout = 103,
  Closed = 104,
  BadRequest = 200,
  TokenRefused = 201,
  UnknownProject = 202,
  ServiceFailure = 203,
};

struct ChatTranslation {
  std::string source_language, target_language, source_text, target_text;
};

struct ChatMessage {
  static constexpr uint8_t kChat = 30;
  static constexpr uint8_t kCommand = 32;

  int64_t from_uid = 0;
  int64_t to_id = 0;  // A user or a group.
  int64_t message_id = 0;
  uint8_t message_type = 0;
  std::string text;
  Bytes binary;
  std::string attributes;
  int64_t modified_ms = 0;
  ChatTranslation translation;
  int64_t cursor_id = 0;  // In a history only.
};

// A limit of 0 is none, and no types are all types.
struct ChatHistoryQuery {
  int64_t group_id = 0;
  bool newest_first = false;
  int32_t count = 0;
  int64_t begin_ms = 0;
  int64_t end_ms = 0;
  int64_t last_cursor_id = 0;  // Goes on after this entry.
  std::vector<uint8_t> types;
};

struct ChatHistory {
  int64_t last_cursor_id = 0;
  int64_t begin_ms = 0;
  int64_t end_ms = 0;
  std::vector<ChatMessage> messages;
};

// Hears what nobody asked for. After ChatClient::Close it is told nothing new, not even that the session closed.
class ChatProcessor {
 public:
  virtual ~ChatProcessor() = default;

  // The connection is lost, and the client has given up.
  virtual void SessionClosed(int32_t /*error*/) {}
  // False keeps the client from logging in again by itself.
  virtual bool ReloginWillStart(int32_t /*last_error*/, int32_t /*retry_count*/) { return true; }
  virtual void ReloginCompleted(bool /*successful*/, bool /*retry_again*/, int32_t /*error*/, int32_t /*retry_count*/) {
  }
  // The user has logged in elsewhere. This is the session's last word: to log in again would kick the other out.
  virtual void Kickout() {}
  virtual void KickoutRoom(int64_t /*room_id*/) {}
  virtual void Push(const ChatMessage& /*message*/) {}
  virtual void PushGroup(const ChatMessage& /*message*/) {}
};

enum class ChatStatus { Closed, Connecting, Connected };
LUMO_ENUM_NAMES(ChatStatus, Closed, Connecting, Connected)

// A request gives false when it could not start. Otherwise its callback is called exactly once.
class ChatClient {
 public:
  // `authenticated` is false only when the service refused the token: another failure is in `error` alone.
  using LoginDone = std::function<void(int64_t project_id, int64_t uid, bool authenticated, int32_t error)>;
  using SendDone = std::function<void(int64_t message_id, int32_t error)>;
  using HistoryDone = std::function<void(ChatHistory history, int32_t error)>;
  using UnreadDone = std::function<void(std::map<int64_t, int32_t> by_group, int32_t error)>;
  using CountDone = std::function<void(int32_t members, int32_t online, int32_t error)>;

  // Closes it.
  virtual ~ChatClient() = default;

  virtual ChatStatus Status() const = 0;
  virtual void SetConnectTimeout(double seconds) = 0;
  // Once for each client.
  virtual bool Login(std::string token, LoginDone done) = 0;
  // For good, and without waiting.
  virtual void Close() = 0;

  virtual bool SetTranslatedLanguage(std::string language) = 0;
  virtual bool SendToUser(int64_t uid, uint8_t type, std::string text, std::string attributes, SendDone done) = 0;
  virtual bool SendToGroup(int64_t group_id, uint8_t type, std::string text, std::string attributes, SendDone done) = 0;
  virtual bool GetGroupHistory(ChatHistoryQuery query, HistoryDone done) = 0;
  virtual bool GetGroupUnread(std::vector<int64_t> group_ids, int64_t begin_ms, std::vector<uint8_t> types,
                              UnreadDone done) = 0;
  virtual bool GetGroupCount(int64_t group_id, CountDone done) = 0;
};

struct ChatConfig {
  bool secure = true;               // Over TLS, with the certificate verified as for HTTPS.
  bool relogin_by_address = false;  // A re-login goes where the login went, without looking the name up again.
  double connect_timeout_seconds = 30;
  double request_timeout_seconds = 30;
  double heartbeat_seconds = 10;  // A service that is silent for three of these counts as lost.
};

// Owns the threads. Main thread only.
class ChatLibrary {
 public:
  // Stops it.
  virtual ~ChatLibrary() = default;

  virtual void Start(const ChatConfig& config) = 0;
  // Closes every client and joins every thread.
  virtual void Stop() = 0;
  // Null when the library is stopped, or `endpoint` is not "host:port".
  virtual std::shared_ptr<ChatClient> CreateClient(std::string_view endpoint, int64_t project_id, int64_t uid,
                                                   std::shared_ptr<ChatProcessor> processor, bool auto_relogin) = 0;
  // Runs `task` on a thread of the library, unless that stops first.
  virtual void RunTask(std::function<void()> task) = 0;

  // The world's library: a LineChatLibrary, unless another was set. It is stopped when the world ends.
  static std::shared_ptr<ChatLibrary> Current();
  static void SetCurrent(std::shared_ptr<ChatLibrary> library);
};

}  // namespace Engine
