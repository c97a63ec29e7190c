// The host's one connection to the chat service. The client calls back on threads of its own; the proxy carries each
// callback to the main thread and raises it there as a named event.
//
// The client never logs in again by itself. A lost session raises ConnectionLost, and the start-up flow recovers.
#pragma once

#include <array>

#include "platform/base/event.h"
#include "services/chat/rtm_operations.h"

namespace Supports {

class RtmProxy : public std::enable_shared_from_this<RtmProxy> {
 public:
  // The message types that the queries ask for. That of SendMessage and SendGroupMessage is not among them.
  static constexpr std::array<uint8_t, 3> MTypes = {Engine::ChatMessage::kChat, Engine::ChatMessage::kCommand, 51};

  // Starts the client library.
  static std::shared_ptr<RtmProxy> Create();

  // "host:port" and the project, from the deployment's "hosts.chat" and "chat.projectId".
  static std::string K_END_POINT();
  static int32_t K_PROJECT_ID();

  bool LoginOk() const;
  // Logged in, and still connected.
  bool ClientOk() const { return LoginUserId() > 0 && IsConnected(); }
  int64_t LoginUserId() const { return login_ ? login_->ResultUid() : 0; }
  std::shared_ptr<brisvanegame::KQError> LoginError() const;
  std::shared_ptr<Engine::ChatClient> Client() const { return login_ ? login_->Client() : nullptr; }

  // A token that is under way or good is given again, whatever the arguments, until it is erased.
  std::shared_ptr<RtmTokenOperation> TokenAsync(std::shared_ptr<M3LoginData> session, bool force);
  void TokenErase();
  // Only a connected login is given again; any other is closed and replaced.
  std::shared_ptr<RtmLoginOperation> LoginAsync(const std::shared_ptr<M3LoginData>& session,
                                                std::optional<std::string> rtm_token);
  void LoginErase();

  // All three erase both. Reset raises no event, and Shutdown also removes the handlers of ConnectionLost.
  void Reset();
  void Close();
  void Shutdown();
  // Stops the client library and joins its threads.
  void Destroy() { library_->Stop(); }

  // These give 0 when the request has started, and its event then follows; -1 when the client refused it or there is
  // no message; and -2 when there is no usable client. An `index` is the caller's own, and comes back in the event.
  int32_t SendGroupChat(int64_t group_id, std::optional<std::string> message);
  int32_t SendGroupMessage(int64_t group_id, std::optional<std::string> message, std::string attrs);
  int32_t SendMessage(int64_t uid, std::optional<std::string> message, std::string attrs);
  int32_t FetchGroupChats(int64_t group_id, int32_t index, int32_t count, bool descent, int64_t begin_ms,
                          int64_t ended_ms, int64_t cursor_id);
  int32_t FetchGroupUnread(int64_t group_id, int32_t index, int64_t begin_ms);
  int32_t FetchGroupOnlineCount(int64_t group_id);

  Engine::Event<> ConnectionLost;

 private:
  class ProcessorWorker;

  RtmProxy() = default;

  bool IsConnected() const { return Client() && Client()->Status() == Engine::ChatStatus::Connected; }
  void TokenCompleted(LumoKit::Operation& operation);
  void LoginCompleted(LumoKit::Operation& operation);

  std::shared_ptr<Engine::ChatLibrary> library_ = Engine::ChatLibrary::Current();
  std::shared_ptr<ProcessorWorker> worker_;
  std::shared_ptr<RtmTokenOperation> token_;
  std::shared_ptr<RtmLoginOperation> login_;
};

}  // namespace Supports
