/*
 * Runs the chat client of LineChatLibrary against a chat server started in the same process, and
 * checks logins, history, timeouts and the ways a session ends. Results arrive in callbacks; an
 * Outcome carries each one to the test's thread, which waits for it. LogIn has to come first,
 * since it starts the library and creates the client that Send and History use. Listener gathers
 * what the session reports unasked, a new login or its end.
 */
#include <future>
#include <thread>

#include <gmock/gmock.h>

#include "platform/base/json.h"
#include "platform/vendor/chat/line_chat_library.h"
#include "tests/support/temp_dir.h"
#include "tools/servers/chat.h"

namespace {

using namespace Engine;
using namespace testing;

// What a callback gave, waited for on the test's thread.
template <class T>
class Outcome {
 public:
  // Const, because the callbacks capture their Outcome by copy and see it as const. The copies
  // share one promise, so a value set in a copy reaches Get on the original. A promise takes one
  // value; a second Set would throw.
  void Set(T value) const { promise_->set_value(std::move(value)); }
  T Get() const {
    // A promise gives out its future once, so Get works a single time for each Outcome.
    auto future = promise_->get_future();
    // The limit turns a callback that never comes into a failed test instead of one that hangs.
    if (future.wait_for(std::chrono::seconds(20)) != std::future_status::ready) throw std::runtime_error("no callback");
    return future.get();
  }

 private:
  std::shared_ptr<std::promise<T>> promise_ = std::make_shared<std::promise<T>>();
};

struct Listener : ChatProcessor {
  bool ReloginWillStart(int32_t, int32_t) override { return relogin; }
  void ReloginCompleted(bool successful, bool, int32_t, int32_t) override { relogged.Set(successful); }
  void SessionClosed(int32_t error) override { closed.Set(static_cast<ChatError>(error)); }

  // Atomic, as the test sets it while a callback may read it on another thread.
  std::atomic<bool> relogin = false;
  Outcome<bool> relogged;
  Outcome<ChatError> closed;
};

class ChatClientTest : public Test {
 protected:
  ChatError LogIn(ChatConfig config = {.secure = false, .relogin_by_address = true}) {
    // A second call starts the library with the new settings and replaces the client, which the
    // timeout test relies on.
    library.Start(config);
    client = library.CreateClient(chat.Endpoint(), Servers::Chat::kProjectId, 1, listener, true);
    const Outcome<int32_t> error;
    client->Login(chat.TokenFor(1, false), [error](int64_t, int64_t, bool, int32_t code) { error.Set(code); });
    return static_cast<ChatError>(error.Get());
  }

  ChatError Send(std::string text) {
    const Outcome<int32_t> error;
    EXPECT_TRUE(client->SendToGroup(5, 30, std::move(text), "", [error](int64_t, int32_t code) { error.Set(code); }));
    return static_cast<ChatError>(error.Get());
  }

  ChatHistory History(ChatHistoryQuery query) {
    const Outcome<ChatHistory> history;
    client->GetGroupHistory(std::move(query), [history](ChatHistory got, int32_t) { history.Set(std::move(got)); });
    return history.Get();
  }

  // Members are destroyed in reverse order: the client and the library go before the servers, and
  // the folder that the servers write to goes last.
  Testing::TempDir data;
  Servers::LocalServers servers{data.Path()};
  Servers::Chat& chat = servers.Start<Servers::Chat>();
  std::shared_ptr<Listener> listener = std::make_shared<Listener>();
  LineChatLibrary library;
  std::shared_ptr<ChatClient> client;
};

TEST_F(ChatClientTest, TheHistoryComesInPagesOfAnySizeAndIsKeptOnDisk) {
  // A line that breaks off halfway. It must neither count as a message nor spoil those appended
  // after it, so the first one sent still gets cursor 1.
  data.Write("chat/5.jsonl", R"({"from": 1, "text": "cut sh)");
  ASSERT_EQ(LogIn(), ChatError::None);
  for (int i = 0; i < 102; ++i) ASSERT_EQ(Send(std::string(4000, 'x')), ChatError::None);
  // A page stops at 100 messages though 1000 are asked for. Newest first it covers cursors 102
  // down to 3, about 400,000 characters, and the next page has 2 and 1 left.
  const ChatHistory page = History({.group_id = 5, .newest_first = true, .count = 1000});
  EXPECT_THAT(page.messages, SizeIs(100));
  EXPECT_THAT(History({.group_id = 5, .newest_first = true, .last_cursor_id = page.last_cursor_id}).messages,
              ElementsAre(Field(&ChatMessage::cursor_id, 2), Field(&ChatMessage::cursor_id, 1)));
  const Servers::ChatGroup stored(data.Path("chat/5.jsonl"));
  EXPECT_THAT(stored.Members(), ElementsAre(1));
  EXPECT_EQ(stored.Unread(2, {}), 102);
}

TEST_F(ChatClientTest, ItLogsInAgainWhenAllowedTo) {
  ASSERT_EQ(LogIn(), ChatError::None);
  // Has to be set before the connections drop, because ReloginWillStart answers with it and it is
  // false at first.
  listener->relogin = true;
  chat.DropConnections();
  EXPECT_TRUE(listener->relogged.Get());
  EXPECT_EQ(Send("again"), ChatError::None);
}

TEST_F(ChatClientTest, ASilentServiceTimesRequestsAndLoginsOut) {
  ASSERT_EQ(LogIn({.secure = false, .request_timeout_seconds = 0.05}), ChatError::None);
  // Silence starts after the login, which needs an answer itself. Then Send runs into the request
  // limit, and the second LogIn into the connect limit.
  chat.SetSilent(true);
  EXPECT_EQ(Send("anyone?"), ChatError::Timeout);
  EXPECT_EQ(LogIn({.secure = false, .connect_timeout_seconds = 0.05}), ChatError::Timeout);
}

TEST_F(ChatClientTest, MissedHeartbeatsEndTheSessionAndAnsweredOnesKeepIt) {
  ASSERT_EQ(LogIn({.secure = false, .heartbeat_seconds = 0.5}), ChatError::None);
  // Two seconds span four heartbeats of half a second, enough for a client that overlooks the
  // answers to have closed.
  std::this_thread::sleep_for(std::chrono::seconds(2));
  EXPECT_EQ(client->Status(), ChatStatus::Connected);
  chat.SetSilent(true);
  EXPECT_EQ(listener->closed.Get(), ChatError::Timeout);
  EXPECT_EQ(client->Status(), ChatStatus::Closed);
}

TEST_F(ChatClientTest, AMalformedPushEndsTheSession) {
  ASSERT_EQ(LogIn(), ChatError::None);
  chat.Push(1, {{"push", "group"}, {"message", {{"type", 4096}}}});
  EXPECT_EQ(listener->closed.Get(), ChatError::ConnectionLost);
}

TEST_F(ChatClientTest, ASecureClientNeverFallsBackToPlainText) {
  // A config given here replaces the whole default of LogIn, its secure = false included, so the
  // value ChatConfig itself sets applies.
  EXPECT_NE(LogIn({.connect_timeout_seconds = 0.5}), ChatError::None);
  EXPECT_FALSE(chat.IsOnline(1));
}

}  // namespace
