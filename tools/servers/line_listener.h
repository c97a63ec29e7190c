// A loopback TCP server for the chat protocol's lines, on one thread that never waits for a peer.
#pragma once

#include <functional>
#include <map>
#include <thread>

#include "platform/vendor/chat/chat_protocol.h"
#include "tools/servers/local_servers.h"

namespace Servers {

// The handlers run with the servers' lock held, and Send and Close need it too.
class LineListener {
 public:
  using Peer = int;
  struct Handlers {
    // An error that it raises ends the connection.
    std::function<void(Peer, const Engine::Json& frame)> on_frame;
    std::function<void(Peer)> on_closed;
  };

  // Takes `port` if that is free, and any other if not.
  LineListener(const LocalServers& servers, uint16_t port, Handlers handlers);
  ~LineListener();

  uint16_t Port() const { return port_; }
  void Send(Peer peer, const Engine::Json& frame);
  // After what has been sent to it.
  void Close(Peer peer);
  // Ends every connection and the thread. The caller must not hold the lock.
  void Stop();

 private:
  struct Connection {
    Engine::ChatProtocol::LineReader incoming;
    std::string outgoing;
    bool closing = false;
  };

  void Run();
  // False when the connection is over.
  bool Exchange(Peer peer, Connection& connection);
  void Wake() const;

  const LocalServers& servers_;
  Handlers handlers_;
  int socket_;
  int wake_;
  uint16_t port_;
  bool stopping_ = false;
  std::map<Peer, Connection> connections_;
  std::thread thread_;
};

}  // namespace Servers
