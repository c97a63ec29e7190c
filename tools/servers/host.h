// One origin of the local servers: its routes, the requests that it has seen, and the faults that a test asks for.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "platform/net/loopback_listener.h"

namespace Servers {

using Request = Engine::IncomingRequest;
using Reply = Engine::OutgoingReply;
using Handler = Engine::LoopbackListener::Handler;

// A path is matched whole, unless it ends in "*".
class Host {
 public:
  static constexpr int32_t kAlways = -1;

  // Handlers run with `mutex` held. Takes `port` if that is free, and any other if not.
  Host(std::recursive_mutex& mutex, uint16_t port);
  ~Host();

  const std::string& Origin() const { return origin_; }
  uint16_t Port() const { return port_; }

  // The route added last wins, so a test can replace a service's. A request with no route gets 404.
  // A FormatError or ArgumentError from the handler is answered with 400, any other error with 500.
  void Route(std::string method, std::string path, Handler handler);
  void Get(std::string path, Handler handler) { Route("GET", std::move(path), std::move(handler)); }
  void Post(std::string path, Handler handler) { Route("POST", std::move(path), std::move(handler)); }

  // The latest requests, oldest first, those that met a fault included.
  std::vector<Request> Requests(std::string_view path = "*") const;
  void ForgetRequests();

  // Faults, each for the next `times` requests that match. Of several that match, the one added first is used.
  // Fail answers with this status, and Answer with this reply, without running the handler.
  void Fail(std::string path, int32_t status, int32_t times = kAlways);
  void Answer(std::string path, Reply reply, int32_t times = kAlways);
  // Closes the connection without running the handler.
  void Drop(std::string path, int32_t times = kAlways);
  // Runs the handler and then changes its reply: to corrupt it, or to cut it short with `cut_after`.
  void Tamper(std::string path, std::function<void(Reply&)> change, int32_t times = kAlways);
  void ClearFaults();

  // Requests that match are recorded and then kept waiting until Release.
  void Hold(std::string path = "*");
  void Release();
  int32_t HeldCount() const;

  // While it is down, connections are refused. Going down releases what is held.
  void SetDown(bool down);

 private:
  struct Path {
    std::string method;
    std::string pattern;
    Handler handler;
  };
  struct Fault {
    std::string pattern;
    int32_t times;
    bool runs_handler;
    std::function<void(Reply&)> change;
  };

  void Listen(uint16_t port);
  Reply Serve(const Request& request);
  Reply Dispatch(const Request& request);
  std::optional<Fault> TakeFault(std::string_view path);
  void AddFault(Fault fault);

  std::recursive_mutex& mutex_;
  std::condition_variable_any released_;
  std::vector<Path> routes_;
  std::vector<Fault> faults_;
  std::vector<Request> requests_;
  std::optional<std::string> held_pattern_;
  int32_t held_count_ = 0;
  uint16_t port_ = 0;
  std::string origin_;
  std::unique_ptr<Engine::LoopbackListener> listener_;
};

}  // namespace Servers
