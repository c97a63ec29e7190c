// The game server: the login, and the chat token. It is the host "game" at "/api/request", and outside production the
// host "tool" at "/ovk/request". It accepts the accounts of the LocalSdk, and its sessions outlast a restart.
#pragma once

#include <deque>

#include "tools/servers/local_servers.h"

namespace gen::fbs {
struct RequestT;
}

namespace Servers {

class Chat;

class Game {
 public:
  static constexpr int16_t kUnknownRoute = 404;
  static constexpr int16_t kBadSdkSession = 1128;
  static constexpr int16_t kBadGameSession = 1130;

  Game(LocalServers& servers, Chat& chat);

  // Where a build that is not in production sends its requests.
  Host& Development() const { return development_; }
  // The next login is answered with this code, after those that were refused before.
  void RefuseLogin(int16_t code);

 private:
  Reply Receive(const Request& request);
  Reply LogIn(const gen::fbs::RequestT& request);
  Reply GiveChatToken(const gen::fbs::RequestT& request);
  std::string SessionOf(std::string_view player) const;

  LocalServers& servers_;
  Chat& chat_;
  Host& development_;
  std::string session_key_;
  std::deque<int16_t> refusals_;
};

}  // namespace Servers
