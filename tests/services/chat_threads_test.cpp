/*
 * Checks the chat client against a local chat server: messages between two processes, history,
 * recovery from lost connections, refused logins and shutdown. Calls on the proxy return a code at
 * once, and their results arrive later as M3_Rtm events, which the tests await and then inspect.
 * StartUp brings the hub to a logged-in state, and tests that count events from there first forget
 * the earlier ones.
 */
#include "core/kit/events/event_dispatcher.h"
#include "services/startup/init_flow.h"
#include "tests/support/child_process.h"
#include "tests/support/paths.h"
#include "tests/support/services/services_test.h"

namespace {

using namespace Engine;
using namespace Supports;
using namespace testing;
using Engine::Value;

class ChatTest : public Testing::ServicesTest {
 protected:
  // Looks the proxy up through the hub on each use, so it needs an initialized hub and follows a
  // new one after a restart.
  static RtmProxy& Proxy() { return *Hub().RtmProxy(); }
};

TEST_F(ChatTest, TwoProcessesExchangeGroupMessages) {
  StartUp();
  // Zero means that the request was accepted, and the count itself comes with the event.
  ASSERT_EQ(Proxy().FetchGroupOnlineCount(7), 0);
  ASSERT_TRUE(Await("M3_RtmFetchGroupOnlineCount"));
  // The peer starts once this player is logged in and has had a reply, so its greeting finds
  // someone online.
  Testing::ChildProcess peer({Testing::BuildPath("bin/chat_peer")}, {{"LUMO_PEER_SETTINGS=" + servers.Settings()}});

  ASSERT_TRUE(Await("M3_RtmPushGroupChat"));
  const auto greeting = Last("M3_RtmPushGroupChat")->Get<ChatMessage>(0);
  EXPECT_EQ(greeting.text, "hello");
  EXPECT_EQ(greeting.translation.target_language, "en");
  EXPECT_NE(greeting.from_uid, PlayerId());

  Proxy().FetchGroupUnread(7, 3, 0);
  Proxy().FetchGroupOnlineCount(7);
  // Waits for the second such event, since the first one answered the request made before the peer
  // started.
  ASSERT_TRUE(Await("M3_RtmFetchGroupOnlineCount", 2));
  EXPECT_THAT(*Last("M3_RtmFetchGroupUnread")->Args, ElementsAre(_, Value(7), Value(3), Value(1)));
  EXPECT_THAT(*Last("M3_RtmFetchGroupOnlineCount")->Args, ElementsAre(_, Value(7), Value(2), Value(2)));

  Proxy().SendGroupMessage(7, "你好", "{}");
  // The peer runs a test of its own, so a failed check there shows as a non-zero exit code, and
  // its output is added to the message.
  const auto result = peer.Wait();
  EXPECT_EQ(result.exit_code, 0) << result.output;
  EXPECT_THAT(result.output, HasSubstr("heard 你好 {}"));
}

TEST_F(ChatTest, ScriptsSendAndReadTheHistory) {
  Support::Initialize();
  RunLua("chat = Supports.Support.Inst.RtmProxy");
  // Without a login both calls refuse by code instead of raising an error, and the two codes add
  // up to -4. After the login, the three nil messages below add up to -3.
  EXPECT_EQ(RunLua("return chat:SendGroupChat(1, nil) + chat:FetchGroupOnlineCount(1)"), Value(-4));
  StartUp();
  RunLua(R"(chat:SendGroupChat(1, "first")
            chat:SendGroupMessage(1, "of a type that no query asks for")
            chat:SendGroupChat(1, "bad \xff byte")
            chat:SendMessage(chat.LoginUserId, "to myself", "{}")
            assert(chat:SendGroupChat(1, ("x"):rep(5000)) == -1)
            assert(chat:SendGroupChat(1, nil) + chat:SendGroupMessage(1, nil) + chat:SendMessage(1, nil, nil) == -3)
            assert(chat.MTypes.Count == 3 and chat.MTypes[0] == 30 and Supports.RtmProxy.MTypes[2] == 51)
            chat:FetchGroupChats(1, 9, 10, true, 0, 0, 0))");
  ASSERT_TRUE(Await("M3_RtmFetchGroupChats"));
  RunLua("return function(args) reply = args end").AsFunction()->Call(ToValues(Last("M3_RtmFetchGroupChats")));
  // The query returns two messages, newest first: the one of another type is left out, and the one
  // with cursor 1 comes last. The invalid byte \xff has become the replacement character.
  EXPECT_EQ(
      RunLua("local all = reply.Arg3 return table.concat({reply.Arg2, all.Count, all[0].Text, all[1].CursorId}, '|')"),
      Value("9|2|bad \uFFFD byte|1"));
  EXPECT_EQ(Last("M3_RtmFetchGroupChats")->Info, R"({"errorCode":0,"extra":"fetch_group_chats_err_0","uniCode":0})");
  // The message went to the sender's own id, so the id in the send result must equal the one in
  // the push.
  EXPECT_THAT(*Last("M3_RtmSendMessage")->Args,
              ElementsAre(Value(Last("M3_RtmPushMessage")->Get<ChatMessage>(0).message_id), Value(0)));
}

TEST_F(ChatTest, ADroppedConnectionRecoversByItself) {
  StartUp();
  ForgetEvents();
  // A silent server leaves the unread request open, so it is still pending when the connection
  // drops and has to end with an error.
  chat.SetSilent(true);
  Proxy().FetchGroupUnread(1, 0, 0);
  chat.DropConnections();
  ASSERT_TRUE(Await("M3_RtmSessionClosed"));
  EXPECT_THAT(Events("M3_Rtm"),
              ElementsAre("M3_RtmFetchGroupUnread", "M3_RtmReloginWillStart", "M3_RtmClose", "M3_RtmSessionClosed"));
  EXPECT_NE(Last("M3_RtmFetchGroupUnread")->Code, 0);
  EXPECT_EQ(Proxy().LoginUserId(), 0);

  chat.SetSilent(false);
  Step(5);
  ASSERT_TRUE(Await("InitializeRtmSuccess"));
  EXPECT_TRUE(Proxy().ClientOk());
  // Recovery asks for a chat token again but does not repeat the game login.
  EXPECT_THAT(GameRequests(), ElementsAre("GET", "/login/tolvane", "/rtm/token", "/rtm/token"));
}

TEST_F(ChatTest, AConnectionLostJustAsTheRunSucceedsStillRecovers) {
  // Runs inside the login event, so the connection is lost before the startup run has finished. It
  // is unregistered right after StartUp, or it would break the next login as well.
  const EventHandler lose = [](const std::string&, const auto&) {
    Proxy().Close();
    Proxy().ConnectionLost.Invoke();
  };
  Match3::Core::EventDispatcher::Register("M3_RtmLoginOk", lose);
  StartUp();
  Match3::Core::EventDispatcher::Unregister("M3_RtmLoginOk", lose);
  Step(5);
  // The first success belongs to the startup run, the second to the recovery.
  EXPECT_TRUE(Await("InitializeRtmSuccess", 2));
}

TEST_F(ChatTest, ARefusedTokenIsReplacedByAForcedOne) {
  StartUp();
  chat.RevokeToken(PlayerId());
  Hub().ResetForSoftRestart(Match3::SoftRestartReason::Debug);
  game.Development().ForgetRequests();
  StartUp();
  // The first token is refused by the chat server, and the second request carries the mark of a
  // forced one.
  EXPECT_THAT(GameRequests(), ElementsAre("/rtm/token", "/rtm/token!"));
  EXPECT_EQ(Last("M3_RtmLoginErr")->Code, -1011);
  EXPECT_THAT(Events("M3_RtmSessionClosed"), IsEmpty()) << "the host closed the first client itself";
}

TEST_F(ChatTest, ALoginElsewhereKicksThisOneOutForGood) {
  StartUp();
  chat.Push(PlayerId(), {{"push", "kickoutRoom"}, {"room", 12}});
  // Logs the same player in through a second client, which makes the server kick the first one
  // out.
  const auto elsewhere = std::make_shared<RtmLoginOperation>(
      chat.Endpoint(), Servers::Chat::kProjectId, Hub().LoginData()->Openid, Hub().TokenData()->Token, nullptr);
  elsewhere->Perform();
  ASSERT_TRUE(Await("M3_RtmKickout"));
  EXPECT_EQ(Last("M3_RtmKickoutRoom")->Get(0), Value(12));
  EXPECT_FALSE(Proxy().ClientOk());
  // Three frames of five seconds leave ample time for a relogin, since the dropped connection
  // above recovers after a single step of five.
  StepFrames(3, 5);
  EXPECT_FALSE(log.Contains("connection lost"));
}

TEST_F(ChatTest, ALoginChecksItsArguments) {
  Support::Initialize();
  // The first uid is too large for 64 bits. The first three cases fail in the client with codes
  // from -9000 downwards, while 202 is the server's answer to a wrong token.
  const std::tuple<std::string, const char*, const char*, int32_t, const char*> cases[] = {
      {chat.Endpoint(), "99999999999999999999", "t", -9000, "parse uid error src:[99999999999999999999]"},
      {chat.Endpoint(), "1", "", -9001, R"({"errorCode":-9001,"extra":"rtm_token_is_null","uniCode":0})"},
      {"nowhere", "1", "t", -9011, "Create RtmClient instance error {ep:nowhere,pid:5,uid:1}"},
      {chat.Endpoint(), "1", "t", 202, "rtm login failure err=202"}};
  for (const auto& [endpoint, uid, token, code, info] : cases) {
    const auto login = std::make_shared<RtmLoginOperation>(endpoint, 5, uid, token, nullptr)->Perform();
    ASSERT_TRUE(StepUntil([&] { return login->IsDone(); }));
    EXPECT_EQ(login->ErrorCode(), code);
    EXPECT_EQ(login->ErrorInfo(), info);
  }
}

TEST_F(ChatTest, AReplacedLoginReachesNobodyAndTheHubEndsWhileAnotherHangs) {
  StartUp();
  const auto token = Hub().TokenData()->Token;
  Proxy().LoginErase();
  ForgetEvents();
  chat.SetSilent(true);
  const auto first = Proxy().LoginAsync(Hub().LoginData(), token);
  const auto second = Proxy().LoginAsync(Hub().LoginData(), token);
  // The second login must have ended the first and be connecting itself before Destroy is called,
  // so that the shutdown meets a login that is still waiting.
  ASSERT_TRUE(StepUntil([&] { return first->IsDone() && second->Client()->Status() == ChatStatus::Connecting; }));
  Support::Destroy();
  Step();
  EXPECT_TRUE(second->IsFailure()) << "its thread has answered and ended before Destroy returns";
  EXPECT_THAT(Events("M3_Rtm"), IsEmpty());
}

}  // namespace
