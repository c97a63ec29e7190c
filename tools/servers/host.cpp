#include "tools/servers/host.h"

#include <algorithm>

#include "platform/base/errors.h"

namespace Servers {
namespace {

// A server that runs all day must not keep every request.
constexpr size_t kRequestsKept = 2000;

bool Matches(std::string_view pattern, std::string_view path) {
  return pattern.ends_with('*') ? path.starts_with(pattern.substr(0, pattern.size() - 1)) : path == pattern;
}

}  // namespace

Host::Host(std::recursive_mutex& mutex, uint16_t port) : mutex_(mutex) {
  try {
    Listen(port);
  } catch (const Engine::IoError&) {
    Listen(0);
  }
  port_ = listener_->Port();
  origin_ = listener_->Origin();
}

Host::~Host() { SetDown(true); }

void Host::Listen(uint16_t port) {
  listener_ =
      std::make_unique<Engine::LoopbackListener>(port, [this](const Request& request) { return Serve(request); });
}

void Host::Route(std::string method, std::string path, Handler handler) {
  const std::lock_guard lock(mutex_);
  routes_.insert(routes_.begin(), {std::move(method), std::move(path), std::move(handler)});
}

std::vector<Request> Host::Requests(std::string_view path) const {
  const std::lock_guard lock(mutex_);
  std::vector<Request> matching;
  for (const Request& request : requests_) {
    if (Matches(path, request.path)) matching.push_back(request);
  }
  return matching;
}

void Host::ForgetRequests() {
  const std::lock_guard lock(mutex_);
  requests_.clear();
}

void Host::Fail(std::string path, int32_t status, int32_t times) {
  Answer(std::move(path), {status, "injected fault"}, times);
}

void Host::Answer(std::string path, Reply reply, int32_t times) {
  AddFault({std::move(path), times, false, [reply = std::move(reply)](Reply& sent) { sent = reply; }});
}

void Host::Drop(std::string path, int32_t times) { Answer(std::move(path), {.cut_after = 0}, times); }

void Host::Tamper(std::string path, std::function<void(Reply&)> change, int32_t times) {
  AddFault({std::move(path), times, true, std::move(change)});
}

void Host::AddFault(Fault fault) {
  const std::lock_guard lock(mutex_);
  faults_.push_back(std::move(fault));
}

void Host::ClearFaults() {
  const std::lock_guard lock(mutex_);
  faults_.clear();
}

void Host::Hold(std::string path) {
  const std::lock_guard lock(mutex_);
  held_pattern_ = std::move(path);
}

void Host::Release() {
  const std::lock_guard lock(mutex_);
  held_pattern_.reset();
  released_.notify_all();
}

int32_t Host::HeldCount() const {
  const std::lock_guard lock(mutex_);
  return held_count_;
}

void Host::SetDown(bool down) {
  if (down) {
    Release();
    listener_.reset();
  } else if (!listener_) {
    Listen(port_);
  }
}

Reply Host::Serve(const Request& request) {
  std::unique_lock lock(mutex_);
  if (requests_.size() == kRequestsKept) requests_.erase(requests_.begin());
  requests_.push_back(request);
  ++held_count_;
  released_.wait(lock, [&] { return !held_pattern_ || !Matches(*held_pattern_, request.path); });
  --held_count_;

  const std::optional<Fault> fault = TakeFault(request.path);
  Reply reply = !fault || fault->runs_handler ? Dispatch(request) : Reply();
  if (fault) fault->change(reply);
  return reply;
}

Reply Host::Dispatch(const Request& request) {
  const std::string_view method = request.method == "HEAD" ? std::string_view("GET") : request.method;
  const auto route = std::ranges::find_if(
      routes_, [&](const Path& path) { return path.method == method && Matches(path.pattern, request.path); });
  if (route == routes_.end()) return {404, "not found"};
  try {
    return Handler(route->handler)(request);
  } catch (const Engine::FormatError& error) {
    return {400, error.Message()};
  } catch (const Engine::ArgumentError& error) {
    return {400, error.Message()};
  }
}

std::optional<Host::Fault> Host::TakeFault(std::string_view path) {
  const auto fault =
      std::ranges::find_if(faults_, [&](const Fault& one) { return one.times != 0 && Matches(one.pattern, path); });
  if (fault == faults_.end()) return std::nullopt;
  if (fault->times > 0) --fault->times;
  return *fault;
}

}  // namespace Servers
