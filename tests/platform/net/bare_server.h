// A loopback server that does nothing unasked, for tests of what happens on the wire. Its connections stay open.
#pragma once

#include <map>
#include <string>

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <unistd.h>

#include "platform/base/format.h"

namespace Testing {

class BareServer {
 public:
  BareServer() {
    socklen_t size = sizeof address_;
    EXPECT_EQ(bind(listener_, reinterpret_cast<sockaddr*>(&address_), size), 0);
    listen(listener_, SOMAXCONN);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address_), &size);
  }
  BareServer(const BareServer&) = delete;
  ~BareServer() {
    for (const auto& [peer, unread] : peers_) close(peer);
    close(listener_);
  }

  std::string Origin() const { return Engine::Format("http://127.0.0.1:{0}", ntohs(address_.sin_port)); }

  // The next request up to its body, or nothing while none has come.
  std::string TakeRequest() {
    if (const int peer = accept(listener_, nullptr, nullptr); peer >= 0) peers_[peer];
    for (auto& [peer, head] : peers_) {
      for (char byte; recv(peer, &byte, 1, MSG_DONTWAIT) == 1;) {
        if (!(head += byte).ends_with("\r\n\r\n")) continue;
        asking_ = peer;
        return std::exchange(head, {});
      }
    }
    return {};
  }
  std::string AwaitRequest() {
    for (;; usleep(1000)) {
      if (std::string head = TakeRequest(); !head.empty()) return head;
    }
  }

  // These two are for the connection of the last request.
  void Send(std::string_view bytes) const { send(asking_, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  void HangUp() {
    if (peers_.erase(asking_)) close(asking_);
  }

 private:
  const int listener_ = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
  sockaddr_in address_{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  std::map<int, std::string> peers_;
  int asking_ = -1;
};

}  // namespace Testing
