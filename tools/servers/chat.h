// The chat service, the host "chat", which speaks the protocol of platform/vendor/chat/chat_protocol.h.
//
// Groups are open: a user joins one by sending to it or asking about it. Their members and histories are kept in the
// folder "chat". A message to a user who is not online is dropped. Tokens last until the service ends.
#pragma once

#include <map>

#include "tools/servers/chat_group.h"
#include "tools/servers/line_listener.h"

namespace Servers {

class Chat {
 public:
  static constexpr int32_t kProjectId = 1;

  explicit Chat(LocalServers& servers);
  ~Chat();

  // "host:port".
  std::string Endpoint() const;
  // A new token takes the place of the user's former one.
  std::string TokenFor(int64_t uid, bool force_new);
  bool IsOnline(int64_t uid) const;
  // Sends a push of the service's own to a user who is online.
  void Push(int64_t uid, const Engine::Json& frame);

  // Faults. A revoked token is still handed out, until a new one is forced.
  void RevokeToken(int64_t uid);
  void DropConnections();
  // While it is silent, connections stay open and nothing is answered.
  void SetSilent(bool silent);
  void SetDown(bool down);

 private:
  using Peer = LineListener::Peer;
  struct Token {
    std::string text;
    bool revoked = false;
  };
  struct Login {
    int64_t uid;
    std::string language;
  };

  void Receive(Peer peer, const Engine::Json& request);
  Engine::ChatError LogIn(Peer peer, const Engine::Json& request);
  Engine::Json Serve(Login& login, const Engine::Json& request);
  int64_t Send(int64_t from, const Engine::Json& request);
  void Deliver(int64_t uid, std::string_view kind, Engine::ChatMessage message);
  ChatGroup& Join(int64_t uid, int64_t group_id);
  std::optional<Peer> PeerOf(int64_t uid) const;

  LocalServers& servers_;
  std::map<int64_t, Token> tokens_;
  std::map<Peer, Login> logins_;
  std::map<int64_t, ChatGroup> groups_;
  int64_t last_message_id_ = 0;
  bool silent_ = false;
  uint16_t port_;
  std::optional<LineListener> listener_;
};

}  // namespace Servers
