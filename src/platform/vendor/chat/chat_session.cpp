/*
 * Runs one chat connection on a thread of its own. Login starts the thread, on which Run connects,
 * reports the result, and then serves and logs in again by turns until the session is closed or
 * gives up. Request only queues a line and its handler under the mutex; the session's thread sends
 * the line and later calls the handler with the reply or an error. Close sets a flag and wakes the
 * socket, and the thread then ends by itself.
 */
#include "platform/vendor/chat/chat_session.h"

#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/log.h"

namespace Engine {
namespace {

constexpr int kTickMilliseconds = 100;
constexpr int32_t kMaxRelogins = 5;

auto Now() { return std::chrono::steady_clock::now(); }
auto After(double seconds) { return Now() + std::chrono::milliseconds(static_cast<int64_t>(seconds * 1000)); }
int32_t Code(ChatError error) { return static_cast<int32_t>(error); }

}  // namespace

ChatSession::ChatSession(const ChatConfig& config, Account account)
    : config_(config), account_(std::move(account)), connect_timeout_(config.connect_timeout_seconds) {}

ChatSession::~ChatSession() {
  // Close comes first, or Join could wait for as long as the connection lasts. The destructor must
  // not run on the session's own thread, which cannot join itself.
  Close();
  Join();
}

bool ChatSession::Login(std::string token, ChatClient::LoginDone done) {
  const std::lock_guard lock(mutex_);
  // A thread that has ended stays joinable until it is joined, so a second login is refused even
  // after the first has failed.
  if (closed_ || thread_.joinable()) return false;
  status_ = ChatStatus::Connecting;
  running_ = true;
  thread_ = std::thread([this, token = std::move(token), done = std::move(done)] {
    CatchAndLog([&] { Run(token, done); });
    // Done even when Run has thrown, so that requests still open get their answer. Only then does
    // running_ become false.
    Disconnect(ChatError::Closed);
    running_ = false;
  });
  return true;
}

bool ChatSession::Request(Json request, ReplyHandler handler) {
  const std::lock_guard lock(mutex_);
  if (Status() != ChatStatus::Connected) return false;
  request["id"] = ++last_id_;
  outgoing_ += ChatProtocol::ToLine(request);
  // The line and its handler are stored under one lock, which sending takes too, so no reply can
  // come before its handler is there.
  pending_[last_id_] = {std::move(handler), After(config_.request_timeout_seconds)};
  socket_.Wake();
  return true;
}

void ChatSession::Close() {
  const std::lock_guard lock(mutex_);
  closed_ = true;
  socket_.Wake();
}

void ChatSession::Join() {
  if (thread_.joinable()) thread_.join();
}

void ChatSession::Run(const std::string& token, const ChatClient::LoginDone& done) {
  ChatError error = Connect(token);
  // Reports the first login only; later ones are told to the processor. If the first fails, there
  // is no re-login.
  done(account_.project_id, account_.uid, error != ChatError::TokenRefused, Code(error));
  if (error != ChatError::None) return;
  do {
    error = Serve();
    Disconnect(error);
  } while (Relogin(token, error));
  // Relogin has replaced the error by that of its last attempt, if it made one.
  if (!closed_) account_.processor->SessionClosed(Code(error));
}

ChatError ChatSession::Connect(const std::string& token) {
  status_ = ChatStatus::Connecting;
  const Moment deadline = After(connect_timeout_);
  std::string login = ChatProtocol::ToLine(
      {{"id", 0}, {"op", "login"}, {"project", account_.project_id}, {"uid", account_.uid}, {"token", token}});
  // What remains when the deadline passes without a reply.
  ChatError error = ChatError::Timeout;
  try {
    socket_.Open(account_.endpoint, config_.secure, config_.relogin_by_address ? address_ : "");
    // The wait is the loop's step, so `continue` waits as well. The same string is sent on each
    // round, so Send must remove what has gone out.
    for (; !closed_ && Now() < deadline; socket_.Wait(!login.empty(), kTickMilliseconds)) {
      if (!socket_.IsOpen()) continue;
      socket_.Send(login);
      if (const auto reply = NextFrame()) {
        error = static_cast<ChatError>(RequiredMember<int32_t>(*reply, "error"));
        break;
      }
    }
  } catch (const Error&) {
    error = ChatError::CannotConnect;
  }
  // Closing wins over any other result, even a login that has just succeeded.
  if (closed_) error = ChatError::Closed;
  if (error != ChatError::None) {
    Disconnect(error);
    return error;
  }
  address_ = socket_.Address();
  status_ = ChatStatus::Connected;
  return error;
}

// With a heartbeat of 10 seconds it pings every 10 and gives up after 30 without a frame. Any
// frame counts as a sign of life, not just the reply to a ping.
ChatError ChatSession::Serve() {
  Moment next_ping = After(config_.heartbeat_seconds);
  Moment silent_at = After(3 * config_.heartbeat_seconds);
  try {
    while (!closed_) {
      const std::optional<Json> frame = NextFrame();
      if (frame) {
        silent_at = After(3 * config_.heartbeat_seconds);
        Dispatch(*frame);
      }
      if (Now() >= silent_at) return ChatError::Timeout;
      if (Now() >= next_ping) {
        next_ping = After(config_.heartbeat_seconds);
        // The handler has nothing to do: the arrival of the reply has already moved silent_at.
        Request({{"op", "ping"}}, [](const Json&, int32_t) {});
      }
      FailRequests(Now(), ChatError::Timeout);
      std::unique_lock lock(mutex_);
      socket_.Send(outgoing_);
      const bool more_to_send = !outgoing_.empty();
      lock.unlock();
      // After a frame it goes round at once, since incoming_ may hold more that the socket would
      // not report. The lock is released by now, or Request would have to wait as well.
      if (!frame) socket_.Wait(more_to_send, kTickMilliseconds);
    }
  } catch (const Error&) {
    return ChatError::ConnectionLost;
  }
  return ChatError::Closed;
}

// Each attempt waits a second longer than the one before.
bool ChatSession::Relogin(const std::string& token, ChatError& error) {
  for (int32_t retries = 0; account_.auto_relogin; ++retries) {
    if (closed_ || !account_.processor->ReloginWillStart(Code(error), retries)) break;
    for (const Moment due = After(retries); !closed_ && Now() < due;) socket_.Wait(false, kTickMilliseconds);
    error = Connect(token);
    if (closed_) break;
    const bool successful = error == ChatError::None;
    // With five attempts the waits are 0, 1, 2, 3 and 4 seconds, and the fifth failure is the
    // last. A refused token ends it at once, as the same token would be sent again.
    const bool again = !successful && error != ChatError::TokenRefused && retries + 1 < kMaxRelogins;
    account_.processor->ReloginCompleted(successful, again, Code(error), retries + 1);
    if (!again) return successful;
  }
  return false;
}

void ChatSession::Disconnect(ChatError reason) {
  {
    // Request checks the status under the same mutex, so a request is either refused or already in
    // pending_ when FailRequests empties it below. None is left without an answer.
    const std::lock_guard lock(mutex_);
    status_ = ChatStatus::Closed;
    outgoing_.clear();
  }
  socket_.Close();
  // Half a line from the old connection must not be joined to the first one of the next.
  incoming_ = {};
  FailRequests(Moment::max(), reason);
}

std::optional<Json> ChatSession::NextFrame() {
  for (;;) {
    // Looks at what is buffered first, because one Receive may have brought several frames.
    if (auto frame = incoming_.Next()) return frame;
    const std::string bytes = socket_.Receive();
    if (bytes.empty()) return std::nullopt;
    incoming_.Add(bytes);
  }
}

void ChatSession::Dispatch(const Json& frame) {
  if (const auto id = OptionalMember<int64_t>(frame, "id")) {
    const int32_t error = RequiredMember<int32_t>(frame, "error");
    std::unique_lock lock(mutex_);
    const auto request = pending_.extract(*id);
    lock.unlock();
    // A reply that comes after its request timed out finds no entry and is dropped. The lock is
    // released first, so the handler may make a request of its own.
    if (request) request.mapped().handler(frame, error);
    return;
  }
  if (closed_) return;
  ChatProcessor& processor = *account_.processor;
  const std::string kind = RequiredMember<std::string>(frame, "push");
  const Json* message = FindMember(frame, "message");
  if (kind == "user" && message) processor.Push(ChatProtocol::MessageFrom(*message));
  if (kind == "group" && message) processor.PushGroup(ChatProtocol::MessageFrom(*message));
  if (kind == "kickoutRoom") processor.KickoutRoom(RequiredMember<int64_t>(frame, "room"));
  if (kind == "kickout") {
    // Closed before the processor hears of it, so that neither a re-login nor SessionClosed
    // follows.
    Close();
    processor.Kickout();
  }
}

// All requests get the same time, so the first in the map is the first to be due.
void ChatSession::FailRequests(Moment due_by, ChatError error) {
  for (;;) {
    std::unique_lock lock(mutex_);
    if (pending_.empty() || pending_.begin()->second.deadline > due_by) return;
    const auto request = pending_.extract(pending_.begin());
    lock.unlock();
    // A handler that throws must not keep the others from being called.
    CatchAndLog([&] { request.mapped().handler(Json::object(), Code(error)); });
  }
}

}  // namespace Engine
