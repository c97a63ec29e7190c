// A small HTTP server that only this machine can reach.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/net/http.h"
#include "platform/net/url.h"

namespace Engine {

struct IncomingRequest {
  std::string method;
  std::string target;  // The path and the query as they were sent.
  std::string path;    // With its escapes decoded.
  QueryParameters query;
  HttpHeaders headers;  // Those with empty values are left out.
  Bytes body;
};

struct OutgoingReply {
  int32_t status = 200;
  Bytes body;
  HttpHeaders headers;
  // Announces the whole body, but closes the connection after this many bytes of it.
  std::optional<size_t> cut_after;
};

class LoopbackListener {
 public:
  // Runs on a thread of the listener, perhaps several at once. An error that it raises is logged and answered with 500.
  using Handler = std::function<OutgoingReply(const IncomingRequest&)>;

  // Listens on 127.0.0.1; port 0 takes any free one. Raises IoError when the port is in use.
  LoopbackListener(uint16_t port, Handler handler);
  // Waits for the handlers that are running, so it must not be called from one.
  ~LoopbackListener();

  uint16_t Port() const { return port_; }
  // Such as "http://127.0.0.1:8080".
  std::string Origin() const;

 private:
  struct Server;

  std::unique_ptr<Server> server_;
  uint16_t port_;
};

}  // namespace Engine
