#include "platform/net/loopback_listener.h"

#include <future>
#include <list>
#include <mutex>
#include <set>

#include <httplib.h>
#include <poll.h>
#include <sys/socket.h>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

constexpr const char* kLoopback = "127.0.0.1";
constexpr size_t kMaxBodySize = size_t{256} << 20;
// For a peer's next bytes, and until it takes more of the reply.
constexpr int kPatienceMilliseconds = 5000;

// Unlike a pool, this costs nothing while idle and never keeps a request waiting behind slow ones.
class ThreadPerConnection final : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> serve) override {
    running_.remove_if(
        [](const auto& task) { return task.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    running_.push_back(std::async(std::launch::async, std::move(serve)));
  }
  void shutdown() override { running_.clear(); }

 private:
  std::list<std::future<void>> running_;
};

// The library builds its table of methods and its pattern for ranges on first use. That is safe on any thread, but the
// thread sanitizer cannot see the guards inside a library built without it, and reports the next reader as a race. So
// one request is parsed before there are any threads.
struct FirstUse : httplib::Server {
  FirstUse() {
    httplib::detail::BufferStream stream;
    static_cast<httplib::Stream&>(stream).write("GET / HTTP/1.1\r\nRange: bytes=0-\r\n\r\n");
    bool closed = false;
    process_request(stream, /*close_connection=*/true, closed, nullptr);
  }
};

class Connection final : public httplib::Stream {
 public:
  explicit Connection(int socket) : socket_(socket) {}

  bool is_readable() const override { return IsReady(POLLIN); }
  bool is_writable() const override { return IsReady(POLLOUT); }
  ssize_t read(char* to, size_t size) override { return is_readable() ? recv(socket_, to, size, MSG_DONTWAIT) : -1; }
  ssize_t write(const char* from, size_t size) override {
    return is_writable() ? send(socket_, from, size, MSG_DONTWAIT | MSG_NOSIGNAL) : -1;
  }
  void get_remote_ip_and_port(std::string& ip, int& port) const override { ip = kLoopback, port = 0; }
  void get_local_ip_and_port(std::string& ip, int& port) const override { ip = kLoopback, port = 0; }
  socket_t socket() const override { return socket_; }

 private:
  bool IsReady(short direction) const {
    pollfd watched{socket_, direction, 0};
    return poll(&watched, 1, kPatienceMilliseconds) == 1;
  }

  int socket_;
};

IncomingRequest Incoming(const httplib::Request& request) {
  const auto [path, query] = Text::SplitOnce(request.target, "?");
  IncomingRequest incoming{request.method, request.target, Text::PercentDecode(path), ParseQuery(query), {},
                           request.body};
  for (const auto& [name, value] : request.headers) incoming.headers.Merge(name, value);
  return incoming;
}

void Send(OutgoingReply reply, httplib::Response& response) {
  response.status = reply.status;
  if (reply.cut_after) {
    const std::string part = reply.body.substr(0, *reply.cut_after);
    response.set_content_provider(std::max(reply.body.size(), part.size() + 1), "application/octet-stream",
                                  [part](size_t, size_t, httplib::DataSink& sink) {
                                    sink.write(part.data(), part.size());
                                    return false;
                                  });
    return;
  }
  for (const auto& [name, value] : reply.headers) response.set_header(name, value);
  if (!reply.headers.Get("Content-Type")) response.set_header("Content-Type", "application/octet-stream");
  response.body = std::move(reply.body);
}

}  // namespace

// Serves one request on each connection.
struct LoopbackListener::Server final : httplib::Server {
  // Does not wait for peers that have sent no whole request, such as a browser's idle connections. The others still get
  // their replies.
  void End() {
    stop();
    {
      const std::lock_guard lock(mutex_);
      ending_ = true;
      for (const int peer : peers_) shutdown(peer, SHUT_RD);
    }
    listening.wait();
  }

  int socket = -1;
  std::future<bool> listening;

 private:
  bool process_and_close_socket(socket_t peer) override {
    {
      const std::lock_guard lock(mutex_);
      peers_.insert(peer);
      if (ending_) shutdown(peer, SHUT_RD);
    }
    Connection connection(peer);
    bool closed = false;
    const bool served = process_request(connection, /*close_connection=*/true, closed, nullptr);
    const std::lock_guard lock(mutex_);
    peers_.erase(peer);
    shutdown(peer, SHUT_RDWR);
    close(peer);
    return served;
  }

  std::mutex mutex_;
  std::set<int> peers_;
  bool ending_ = false;
};

LoopbackListener::LoopbackListener(uint16_t port, Handler handler) : server_(std::make_unique<Server>()) {
  [[maybe_unused]] static const bool used = (FirstUse(), true);
  const auto serve = [handler = std::move(handler)](const httplib::Request& request, httplib::Response& response) {
    // Ranges are the handler's business: the library would cut any body to them, an error's too.
    const_cast<httplib::Request&>(request).ranges.clear();
    if (!CatchAndLog([&] { Send(handler(Incoming(request)), response); })) response.status = 500;
  };
  httplib::Server& http = *server_;
  http.Get(".*", serve).Post(".*", serve).Put(".*", serve).Patch(".*", serve).Delete(".*", serve);
  http.new_task_queue = [] { return new ThreadPerConnection; };
  http.set_payload_max_length(kMaxBodySize);
  http.set_tcp_nodelay(true);
  // The library's own options would let another process share the port.
  http.set_socket_options([server = server_.get()](int socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    server->socket = socket;
  });

  const int bound = port == 0 ? http.bind_to_any_port(kLoopback) : (http.bind_to_port(kLoopback, port) ? port : -1);
  if (bound < 0) throw IoError(Format("cannot listen on {0}:{1}", kLoopback, port));
  port_ = static_cast<uint16_t>(bound);
  // The library queues five connections; further ones would try again only after a second.
  ::listen(server_->socket, SOMAXCONN);
  server_->listening = std::async(std::launch::async, [&http] { return http.listen_after_bind(); });
}

LoopbackListener::~LoopbackListener() {
  // A stop that comes before the thread has begun to listen is lost.
  while (!server_->is_running()) {
    if (server_->listening.wait_for(std::chrono::microseconds(100)) == std::future_status::ready) return;
  }
  server_->End();
}

std::string LoopbackListener::Origin() const { return Format("http://{0}:{1}", kLoopback, port_); }

}  // namespace Engine
