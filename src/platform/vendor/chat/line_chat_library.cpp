/*
 * Turns the client's message and group calls into JSON requests on a ChatSession, and the JSON
 * replies into the typed results that the callbacks take. The library shares each session with its
 * client and keeps it until its thread can be joined, so dropping a client closes the session
 * without waiting for it. Tasks go through a queue to one worker thread, which starts with the
 * first task and ends in Stop. While config_ is absent, no client is made and no task is taken.
 */
#include "platform/vendor/chat/line_chat_library.h"

#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/vendor/chat/chat_session.h"

namespace Engine {
namespace {

// Reads a reply with `read`. One that cannot be read is the service's failure, and still reaches `done`.
template <class Read, class Done>
ChatSession::ReplyHandler Reading(Read read, Done done) {
  // After an error `read` is not called, as the reply may be an empty object, and `done` gets a
  // value-initialized result. For example, an "unread" reply without "counts" makes at() throw, so
  // `done` receives an empty map and ServiceFailure.
  return [read, done = std::move(done)](const Json& reply, int32_t error) {
    decltype(read(reply)) result{};
    try {
      if (error == 0) result = read(reply);
    } catch (const std::exception&) {
      error = static_cast<int32_t>(ChatError::ServiceFailure);
    }
    // Outside the try, so that an exception from `done` itself is not mistaken for an unreadable
    // reply, which would call it a second time or hide the error.
    done(std::move(result), error);
  };
}

ChatHistory ReadHistory(const Json& reply) {
  ChatHistory history{RequiredMember<int64_t>(reply, "cursor"), RequiredMember<int64_t>(reply, "begin"),
                      RequiredMember<int64_t>(reply, "end")};
  for (const Json& message : reply.at("messages")) history.messages.push_back(ChatProtocol::MessageFrom(message));
  return history;
}

class LineChatClient final : public ChatClient {
 public:
  explicit LineChatClient(std::shared_ptr<ChatSession> session) : session_(std::move(session)) {}
  // Closes without joining: the last reference may go in a callback on the session's own thread,
  // which cannot join itself. The library joins it later.
  ~LineChatClient() override { session_->Close(); }

  ChatStatus Status() const override { return session_->Status(); }
  void SetConnectTimeout(double seconds) override { session_->SetConnectTimeout(seconds); }
  bool Login(std::string token, LoginDone done) override { return session_->Login(std::move(token), std::move(done)); }
  void Close() override { session_->Close(); }

  bool SetTranslatedLanguage(std::string language) override {
    // The outcome is dropped, so true means no more than that the session took the request.
    return session_->Request({{"op", "language"}, {"language", language}}, [](const Json&, int32_t) {});
  }

  bool SendToUser(int64_t uid, uint8_t type, std::string text, std::string attributes, SendDone done) override {
    return Send(false, uid, type, text, attributes, std::move(done));
  }

  bool SendToGroup(int64_t group_id, uint8_t type, std::string text, std::string attributes, SendDone done) override {
    return Send(true, group_id, type, text, attributes, std::move(done));
  }

  bool GetGroupHistory(ChatHistoryQuery query, HistoryDone done) override {
    return session_->Request({{"op", "history"},
                              {"group", query.group_id},
                              {"newestFirst", query.newest_first},
                              {"count", query.count},
                              {"begin", query.begin_ms},
                              {"end", query.end_ms},
                              {"cursor", query.last_cursor_id},
                              {"types", query.types}},
                             Reading(ReadHistory, std::move(done)));
  }

  bool GetGroupUnread(std::vector<int64_t> group_ids, int64_t begin_ms, std::vector<uint8_t> types,
                      UnreadDone done) override {
    const auto read = [](const Json& reply) { return reply.at("counts").get<std::map<int64_t, int32_t>>(); };
    return session_->Request({{"op", "unread"}, {"groups", group_ids}, {"begin", begin_ms}, {"types", types}},
                             Reading(read, std::move(done)));
  }

  bool GetGroupCount(int64_t group_id, CountDone done) override {
    const auto read = [](const Json& reply) {
      return std::pair(RequiredMember<int32_t>(reply, "members"), RequiredMember<int32_t>(reply, "online"));
    };
    // Reading passes on a single result, but CountDone wants two numbers, so this takes the pair
    // apart. After an error both are 0.
    const auto spread = [done = std::move(done)](auto counts, int32_t error) {
      done(counts.first, counts.second, error);
    };
    return session_->Request({{"op", "count"}, {"group", group_id}}, Reading(read, spread));
  }

 private:
  bool Send(bool group, int64_t to, uint8_t type, std::string_view text, std::string_view attributes, SendDone done) {
    // Text and attributes share one limit, counted in bytes and before any JSON escaping. Over it,
    // the result is false and `done` is not called.
    if (text.size() + attributes.size() > ChatProtocol::kMaxMessageBytes) return false;
    const auto read = [](const Json& reply) { return RequiredMember<int64_t>(reply, "message"); };
    return session_->Request(
        {{"op", "send"}, {"group", group}, {"to", to}, {"type", type}, {"text", text}, {"attributes", attributes}},
        Reading(read, std::move(done)));
  }

  const std::shared_ptr<ChatSession> session_;
};

// Splits at the last colon, so the colons of an IPv6 host stay in the host. "chat:443" passes,
// ":443" has no host and "chat" has no colon. The npos test must come before the parse: npos + 1
// is 0, and a bare "443" would otherwise count as a port.
bool IsEndpoint(std::string_view endpoint) {
  const size_t colon = endpoint.rfind(':');
  return colon != 0 && colon != std::string_view::npos && TryParse<uint16_t>(endpoint.substr(colon + 1));
}

}  // namespace

LineChatLibrary::~LineChatLibrary() { Stop(); }

// Joins the worker and every session, so it must not run on any of their threads. Dropping config_
// first turns away new clients and tasks, and closing all sessions before joining any lets them
// wind down together. A task that is already running is finished, while those still queued are
// dropped. Clearing stopping_ at the end lets a later Start use the library again.
void LineChatLibrary::Stop() {
  config_.reset();
  for (const auto& session : sessions_) session->Close();
  {
    // Set under the lock, or the worker could test the flag just before, go to sleep just after,
    // and miss the notification.
    const std::lock_guard lock(mutex_);
    stopping_ = true;
  }
  changed_.notify_all();
  if (worker_.joinable()) worker_.join();
  for (const auto& session : sessions_) session->Join();
  sessions_.clear();
  tasks_.clear();
  stopping_ = false;
}

std::shared_ptr<ChatClient> LineChatLibrary::CreateClient(std::string_view endpoint, int64_t project_id, int64_t uid,
                                                          std::shared_ptr<ChatProcessor> processor, bool auto_relogin) {
  if (!config_ || !IsEndpoint(endpoint)) return nullptr;
  // Sessions that have ended are joined and dropped here, which costs no wait; the others stay
  // listed until a later call or Stop.
  std::erase_if(sessions_, [](const auto& session) { return session->IsOver() && (session->Join(), true); });
  if (!processor) processor = std::make_shared<ChatProcessor>();
  sessions_.push_back(std::make_shared<ChatSession>(
      *config_, ChatSession::Account{std::string(endpoint), project_id, uid, std::move(processor), auto_relogin}));
  return std::make_shared<LineChatClient>(sessions_.back());
}

void LineChatLibrary::RunTask(std::function<void()> task) {
  if (!config_) return;
  // The worker is started on demand. After Stop has joined it, worker_ is no longer joinable, so
  // the next task starts a new one.
  if (!worker_.joinable()) worker_ = std::thread([this] { RunTasks(); });
  const std::lock_guard lock(mutex_);
  tasks_.push_back(std::move(task));
  changed_.notify_all();
}

void LineChatLibrary::RunTasks() {
  for (;;) {
    std::unique_lock lock(mutex_);
    // The condition is tested before sleeping too, so a task queued before this thread got here is
    // not missed.
    changed_.wait(lock, [this] { return stopping_ || !tasks_.empty(); });
    if (stopping_) return;
    const std::function<void()> task = std::move(tasks_.front());
    tasks_.pop_front();
    // The task runs unlocked, so that it may call RunTask itself and other threads can queue more
    // meanwhile.
    lock.unlock();
    CatchAndLog(task);
  }
}

}  // namespace Engine
