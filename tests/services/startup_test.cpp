/*
 * Drives the whole start of the support hub against local game, config and chat servers and a
 * scripted SDK. A run installs the SDK, probes the game server, logs the account in, logs in to
 * the game, fetches a chat token and joins the chat, while a separate gate operation waits for
 * that outcome. The tests step frames and time by hand, then compare the recorded events,
 * requests, SDK calls and log lines with the expected order. Failures are queued before the step
 * they should hit, and recorded lists grow until a test clears them.
 */
#include "core/kit/events/event_dispatcher.h"
#include "core/kit/settings/applet.h"
#include "core/lua/lua_notifications.h"
#include "formats/messages/login.h"
#include "formats/messages/request.h"
#include "formats/messages/response.h"
#include "platform/base/files.h"
#include "platform/scene/preference_store.h"
#include "platform/scene/time.h"
#include "platform/vendor/crash/crash_log.h"
#include "services/models/rtconf_model.h"
#include "services/models/ump_model.h"
#include "services/startup/init_flow.h"
#include "services/startup_remote_gate_operation.h"
#include "tests/support/services/services_test.h"

namespace {

using namespace Engine;
using namespace Supports;
using namespace testing;
using Engine::Value;
using Match3::SoftRestartReason;

class StartupTest : public Testing::ServicesTest {
 protected:
  static std::shared_ptr<LumoKit::Operation> OpenGate() {
    return std::make_shared<StartupRemoteGateOperation>()->Perform();
  }

  // Lets the probe through, and gives the next request this reply.
  void AnswerGameLogin(Servers::Reply reply) {
    // Both rules match any path and serve one request, so their order decides that the probe gets
    // the 404 and the login gets the reply.
    game.Development().Fail("*", 404, 1);
    game.Development().Answer("*", std::move(reply), 1);
  }

  // The frames without time let the failed run finish and start its wait before the five seconds
  // are spent.
  void AwaitRetry() {
    StepFrames(3, 0);
    Step(5);
  }
};

TEST_F(StartupTest, AColdStartProbesLogsInAndJoinsTheChat) {
  // The Lua function stores each event's arguments under its name in the global `heard`, which a
  // later chunk reads. An event without arguments is stored as true.
  LumoKit::LuaNotifications::SetNotifyToLua(
      RunLua("heard = {} return function(name, args) heard[name] = args or true end").AsFunction());
  Support::Initialize();
  // The gate is opened before the flow has run, so it has to wait for real results instead of
  // finding cached ones.
  const auto gate = OpenGate();
  StartUp();
  ASSERT_TRUE(StepUntil([&] { return gate->IsDone(); }));

  EXPECT_THAT(GameRequests(), ElementsAre("GET", "/login/tolvane", "/rtm/token"));
  EXPECT_THAT(Events("M3_"),
              ElementsAre("M3_KQInitOk", "M3_KQLoginOk", "M3_GameLoginOk", "M3_RtmTokenOk", "M3_RtmLoginOk"));
  EXPECT_THAT(sdk->Calls("Core."), ElementsAre("Core.Install[false]", "Core.startGameServer[]"));
  EXPECT_THAT(sdk->Calls("Analytics.TraceEvent"), ElementsAre(R"(Analytics.TraceEvent["loadingStep","{\"step\":3}"])"));
  EXPECT_TRUE(gate->IsSuccess());
  EXPECT_TRUE(Hub().Rtconf()->PlatformConfigState()->IsSuccess());
  EXPECT_EQ(RunLua("return heard.M3_GameLoginOk.Arg0.Openid == Supports.Support.Inst.SdkSession.Qvid"), Value(true));

  // Request 0 is the probe, so the login is at index 1. Its Data holds a second serialized
  // message, which is unpacked separately.
  const auto login = Formats::Deserialize<gen::fbs::RequestT>(game.Development().Requests().at(1).body);
  EXPECT_EQ(login->ApiVersion, 2);
  EXPECT_EQ(login->Session, std::nullopt);
  EXPECT_EQ(Formats::Deserialize<gen::fbs::LoginReqT>(Formats::ViewOf(login->Data))->DeviceId,
            Device::Facts().unique_id);

  // Session key, game session, chat token and config secret must stay out of the log, the crash
  // log and the analytics file, all of which outlive the call that used them.
  for (const std::string& secret : {*Hub().SdkSession()->SessionKey, *Hub().LoginData()->Session,
                                    *Hub().TokenData()->Token, Deployment::Secret("platformConfig")}) {
    EXPECT_FALSE(log.Contains(secret));
    EXPECT_THAT(Files::Read(CrashLog::Path()) + home.Read("sdk/analytics.jsonl"), Not(HasSubstr(secret)));
  }

  // With every result present, a new gate reports its cached reason within Perform; no frame is
  // stepped before the log is read.
  OpenGate();
  EXPECT_THAT(log.Lines(),
              Contains(ContainsRegex("reason=cached .* kq=success:cached m3=success:cached platform=success:stat=1")));
}

TEST_F(StartupTest, NoErrorOfAScriptEndsTheLogin) {
  // `fail` serves both as the hook for all notifications and as a handler of three single events.
  // It is global so that the consent listener below can use it again.
  LumoKit::LuaNotifications::SetNotifyToLua(RunLua(R"(
    function fail() error("a script's mistake") end
    for _, event in ipairs({ "KQAccount_OnLoginSuccess", "M3_KQInitOk", "M3_KQLoginOk" }) do
      Match3.Core.EventDispatcher.Register(event, fail)
    end
    return fail)")
                                                .AsFunction());
  StartUp();
  EXPECT_TRUE(StepUntil([&] { return Hub().Rtconf()->PlatformConfigState()->IsSuccess(); }));

  RunLua("Supports.Support.Inst.SdkProxy.UMPCheckCompleted:AddListener(fail)");
  EXPECT_TRUE(Hub().SdkProxy()->UMPCheckAsync()->IsSuccess());
  // The three registered handlers and the consent listener alone account for four errors, hence
  // more than three.
  EXPECT_THAT(TakeErrors(), AllOf(SizeIs(Gt(3)), Each(HasSubstr("a script's mistake"))));
}

TEST_F(StartupTest, ARefusedSessionLeadsThroughLogoutAndLogin) {
  // Two refusals are queued, so the first two game logins fail and the third passes. Each refusal
  // costs a logout and a fresh account login, yet the step as a whole reports success once and no
  // failure.
  game.RefuseLogin(1128);
  game.RefuseLogin(1129);
  StartUp();
  EXPECT_THAT(sdk->Calls("Account.Log"), ElementsAre("Account.Login[0]", "Account.Logout[]", "Account.Login[0]",
                                                     "Account.Logout[]", "Account.Login[0]"));
  EXPECT_THAT(Events("M3_Game"), ElementsAre("M3_GameLoginErr", "M3_GameLoginErr", "M3_GameLoginOk"));
  EXPECT_THAT(Events("InitializeSdk"), ElementsAre("InitializeSdkSuccess"));
}

TEST_F(StartupTest, AFailedRunIsRetriedAfterFiveRealSecondsAndKeepsWhatSucceeded) {
  // With scaled time stopped, a retry that counted scaled seconds would never come.
  Time::SetTimeScale(0);
  AnswerGameLogin({500});
  Support::Initialize();
  const auto step = Hub().InitFlow()->InitializeSdkAsync();
  ASSERT_TRUE(Await("InitializeSdkFailure"));
  EXPECT_EQ(Last("InitializeSdkFailure")->Code, 500);
  // The step passes on the error of the operation that failed, with that operation's name in
  // front.
  EXPECT_EQ(step->ErrorInfo(), R"(Supports.GameLoginOperation : {"errorCode":500,"uniCode":0})");

  // At 4.75 seconds another TriggerBegin must not bring the retry forward; the last 0.25 makes up
  // the five.
  StepFrames(3, 0);
  Step(4.75f);
  Hub().InitFlow()->TriggerBegin();
  EXPECT_FALSE(log.Contains("trigger: call"));
  Step(0.25f);
  ASSERT_TRUE(Await("InitializeRtmSuccess"));
  // The second run repeats the game login only: one probe, one install and one account login serve
  // both runs.
  EXPECT_THAT(GameRequests(), ElementsAre("GET", "/login/tolvane", "/login/tolvane", "/rtm/token"));
  EXPECT_THAT(sdk->Calls("Core.Install"), SizeIs(1));
  EXPECT_THAT(sdk->Calls("Account.Login"), SizeIs(1));
}

TEST_F(StartupTest, EveryBadReplyEndsTheGameLogin) {
  // Builds a well-formed reply whose success flag and code can contradict each other.
  const auto envelope = [](bool success, int16_t code) {
    gen::fbs::ResponseT response;
    response.Success = success;
    response.Code = code;
    return response.SerializeToBinary();
  };
  // An HTTP failure keeps its status, a body that cannot be read gives -1, and a refusal gives the
  // server's own code. A flag and code that disagree, such as success with 9 or failure with 0,
  // give -1001.
  const std::pair<Servers::Reply, int32_t> cases[] = {{{502}, 502},
                                                      {{200, ""}, -1},
                                                      {{200, "<html>a captive portal</html>"}, -1},
                                                      {{200, envelope(false, -7)}, -7},
                                                      {{200, envelope(true, 9)}, -1001},
                                                      {{200, envelope(false, 0)}, -1001}};
  for (const auto& [reply, code] : cases) {
    game.Development().Answer("*", reply, 1);
    // The operation runs by itself, outside the flow, so no retry can use up the reply meant for
    // the next case. An empty session will do, since the answer is fixed beforehand.
    const auto login = std::make_shared<GameLoginOperation>(std::make_shared<brisvanegame::KQSession>())->Perform();
    ASSERT_TRUE(StepUntil([&] { return login->IsDone(); }));
    EXPECT_EQ(login->ErrorCode(), code);
  }
}

TEST_F(StartupTest, TheGameServerRefusesAnotherPlayersSession) {
  StartUp();
  // Only the player id is changed, and on copies, so the keys still belong to the real player and
  // the hub's own data stays intact. The server has to notice that id and key do not match.
  const auto forged = std::make_shared<brisvanegame::KQSession>(*Hub().SdkSession());
  forged->Qvid = "42";
  const auto stolen = std::make_shared<M3LoginData>(*Hub().LoginData());
  stolen->Openid = "42";
  const auto login = std::make_shared<GameLoginOperation>(forged)->Perform();
  const auto token = std::make_shared<RtmTokenOperation>(stolen, false)->Perform();
  ASSERT_TRUE(StepUntil([&] { return login->IsDone() && token->IsDone(); }));
  EXPECT_EQ(login->ErrorCode(), 1128);
  EXPECT_EQ(token->ErrorCode(), Servers::Game::kBadGameSession);
}

TEST_F(StartupTest, WithEveryServerDownTheGateOpensAndTheFlowRecoversLater) {
  game.Development().SetDown(true);
  config.Main().SetDown(true);
  chat.SetDown(true);
  Support::Initialize();
  const auto gate = OpenGate();
  ASSERT_TRUE(Await("InitializeSdkFailure"));
  // The gate reports success although the run failed: it holds the start back only until the
  // outcome is known, good or bad.
  EXPECT_TRUE(gate->IsSuccess());
  // The failed probe ends the run before the SDK is asked for an account, so no Account.Login is
  // recorded and the platform config is skipped.
  EXPECT_EQ(Last("M3_KQLoginErr")->Code, 2);
  EXPECT_THAT(sdk->Calls("Account.Login"), IsEmpty());
  EXPECT_EQ(Hub().Rtconf()->PlatformConfigState()->Stat, RtconfModel::ConfigStateSkipped);

  // A chat service that cannot be reached is no reason to ask for new tokens.
  game.Development().SetDown(false);
  AwaitRetry();
  ASSERT_TRUE(Await("InitializeRtmFailure"));
  EXPECT_THAT(GameRequests(), ElementsAre("GET", "/login/tolvane", "/rtm/token"));
  chat.SetDown(false);
  AwaitRetry();
  EXPECT_TRUE(Await("InitializeRtmSuccess"));
}

TEST_F(StartupTest, WithNoSettingsTheGateOpensAndTheErrorNamesTheKey) {
  UseSettings("{}");
  Support::Initialize();
  const auto gate = OpenGate();
  ASSERT_TRUE(Await("InitializeSdkFailure"));
  EXPECT_TRUE(gate->IsSuccess());
  EXPECT_THAT(*Last("InitializeSdkFailure")->Info, HasSubstr("hosts.tool"));
}

TEST_F(StartupTest, AFailedInstallResolvesTheGateAndIsTriedAgain) {
  // The install answers once through its error callback with code 77; later installs work
  // normally.
  sdk->Fail("Core.Install", "OnSdkInstallError", 77);
  Support::Initialize();
  ASSERT_TRUE(Await("InitializeSdkFailure"));
  EXPECT_EQ(Last("M3_KQInitErr")->Code, 77);
  // No frame is stepped here, so the gate has to resolve at once from the failure already
  // recorded.
  EXPECT_TRUE(OpenGate()->IsSuccess());
  EXPECT_TRUE(log.Contains("kq=failure:install-cached m3=skipped:install-cached platform=skipped:install-failed"));

  // Asking again does not wait for the trigger, and cancels it.
  StepFrames(2, 0);
  // Six seconds are more than the five of the retry, so a trigger left armed by the failed run
  // would show up in the log.
  StartUp();
  Step(6);
  EXPECT_FALSE(log.Contains("trigger: call"));
}

TEST_F(StartupTest, TheGateSucceedsAtItsTimeOutAndFailsWithoutItsHub) {
  // An install that never answers leaves the time-out as the only way for the gate to finish.
  sdk->Ignore("Core.Install");
  Support::Initialize();
  Match3::Applet::LocalConfiguration()->SetFloat("startup_remote_gate_timeout", 0.05f);
  const auto gate = OpenGate();
  // The setting asks for 0.05 seconds, but the gate is still shut at 0.09 and open at 0.11, so so
  // small a value is raised to a minimum in between.
  Step(0.09f);
  EXPECT_FALSE(gate->IsDone());
  Step(0.02f);
  EXPECT_TRUE(gate->IsSuccess());
  EXPECT_TRUE(log.Contains("kq=timeout m3=timeout platform=timeout"));

  // The hub goes away while this gate is waiting. The gate still holds its reference, hence
  // supportNull=False, but that hub is no longer the current one, and the next frame ends the wait
  // with an error.
  const auto orphan = OpenGate();
  Support::Destroy();
  Step(0);
  EXPECT_EQ(orphan->ErrorInfo(),
            "Startup support unavailable: supportNull=False current=False initialized=False rtconfNull=False");
}

TEST_F(StartupTest, OnlyAnIPhoneAsksForTheTwoPermissions) {
  StartUp();
  EXPECT_THAT(sdk->Calls("Push."), IsEmpty());
  // The events are cleared between the runs but the SDK's calls are not: of the two logins below,
  // the first belongs to the default platform and the second to the iPhone.
  Support::Destroy();
  ForgetEvents();
  Device::Settings().platform = RuntimePlatform::IPhonePlayer;
  StartUp();
  EXPECT_THAT(Events("KQ"), ElementsAre("KQSdk_OnSdkInstallSuccess", "KQSdkUtils_OnRequestIDFATrackingAuthorization",
                                        "KQPush_OnNotificationAuthorizationStatus", "KQAccount_OnLoginSuccess"));
  EXPECT_THAT(sdk->Calls("Account.Login"), ElementsAre("Account.Login[0]", "Account.Login[11]"));
}

TEST_F(StartupTest, AFailedConsentCheckIsLookedAtForThreeSecondsAndMayStillPass) {
  // One failure is for the first run and one for its retry, so the retry can pass only through the
  // late answer given further down.
  sdk->Fail("Consent.Install", "OnUMPInitialize", 9);
  sdk->Fail("Consent.Install", "OnUMPInitialize", 9);
  Support::Initialize();
  Hub().SetUMP(std::make_shared<UMPModel>(true));
  int passed = 0;
  // The second callback replaces the first. Were both kept, `passed` would end at 101 instead of
  // 1.
  Support::SetUMPCheckCallback([&] { passed += 100; });
  Support::SetUMPCheckCallback([&] { ++passed; });
  // Frames alone do not use up the wait: through three rounds of eight frames and one second no
  // result is announced, and only the frame after the third second brings the failure.
  for (int wait = 0; wait < 3; ++wait) {
    StepFrames(8, 0);
    EXPECT_THAT(Events("InitializeSdk"), IsEmpty());
    Step(1);
  }
  Step(0);
  EXPECT_EQ(Last("InitializeSdkFailure")->Code, 9);
  EXPECT_THAT(sdk->Calls("Consent."), SizeIs(1));

  AwaitRetry();
  StepFrames(8, 0);
  // The answer arrives after the retry's install has failed, and the next look, a second later,
  // finds it. This time the form is displayed, and that fact is stored in local.json.
  sdk->Answer(SdkModule::Consent, "OnUMPInitialize", R"([null, {"isGdprRegion": true, "umpDisplayStatus": 1}])");
  StepFrames(3, 0);
  Step(1);
  ASSERT_TRUE(Await("InitializeSdkSuccess"));
  EXPECT_EQ(passed, 1);
  EXPECT_THAT(sdk->Calls("Consent.Display"), SizeIs(1));
  EXPECT_THAT(home.Read("local.json"), HasSubstr("HasBeenDisplayed"));
}

TEST_F(StartupTest, OnlyAEuropeanWhoHasNotSeenTheFormWaitsForIt) {
  const auto waits = [&](const char* country, bool enable) {
    sdk->Return("Utilities.GetCountry", country);
    return UMPModel(enable).ShouldWaitUMPDisplay();
  };
  EXPECT_TRUE(waits("DE", true));
  // Each of the three differs from the waiting case in one point: the check disabled, the country
  // code in lower case, or a country outside the region.
  EXPECT_FALSE(waits("DE", false) || waits("de", true) || waits("US", true));
  // The flag is set through one model and seen by another, so it lives in stored settings and not
  // in the object.
  UMPModel().SetHasBeenDisplayed(true);
  EXPECT_FALSE(waits("DE", true));
}

TEST_F(StartupTest, AResetForgetsEverythingAndTheChatStepAloneCanBeRepeated) {
  StartUp();
  game.Development().ForgetRequests();
  RunLua("Supports.Support.Inst:Reset()");
  EXPECT_EQ(Hub().LoginData(), nullptr);
  StartUp();
  // The SDK's call list spans both runs: the reset makes the second start install again and send
  // every request anew.
  EXPECT_THAT(sdk->Calls("Core.Install"), SizeIs(2));
  EXPECT_THAT(GameRequests(), ElementsAre("GET", "/login/tolvane", "/rtm/token"));

  // Events still due are let out before the list is cleared, so the shutdown counted at the end is
  // the one asked for below.
  StepFrames(2, 0);
  ForgetEvents();
  game.Development().Fail("*", 503, 1);
  RunLua("hub = Supports.Support.Inst; hub.RtmProxy:Shutdown(); hub.InitFlow:InitializeRtmAsync()");
  ASSERT_TRUE(Await("InitializeRtmFailure"));
  EXPECT_EQ(RunLua("return hub.RtmProxy.LoginError.ErrorCode"), Value(503));
  // A direct call repeats the chat step at once, without the five-second wait.
  RunLua("hub.InitFlow:InitializeRtmAsync()");
  EXPECT_TRUE(Await("InitializeRtmSuccess"));
  EXPECT_THAT(Events("M3_RtmShutdown"), SizeIs(1));
}

TEST_F(StartupTest, ASoftRestartKeepsTheLoginUnlessTheAccountIsSwitched) {
  StartUp();
  const auto login = Hub().LoginData();
  game.Development().ForgetRequests();
  Hub().ResetForSoftRestart(SoftRestartReason::BugFix);
  // The very same login object survives this kind of restart, while the chat connection is
  // dropped. The next start therefore asks for a chat token only.
  EXPECT_EQ(Hub().LoginData(), login);
  EXPECT_FALSE(Hub().RtmProxy()->ClientOk());
  StartUp();
  EXPECT_THAT(GameRequests(), ElementsAre("/rtm/token"));

  RunLua("brisvanegame.KQAccount.Instance:CreateNewExpressAccount()");
  Step(0);
  SharedPreferences().SetString("m3_login_session_key", "old");
  {
    // Every file operation on preferences.json fails while this hook lives. The reset must still
    // go through and report a single error; the save after the block works again.
    const Files::FailureHook full(
        [](FileOperation, std::string_view path) { return path.ends_with("preferences.json"); });
    Hub().ResetForSoftRestart(SoftRestartReason::SwitchAccount);
    EXPECT_THAT(TakeErrors(), SizeIs(1));
  }
  SharedPreferences().Save();
  // The platform config does not depend on the player, so it stays cached across the switch.
  EXPECT_TRUE(Hub().Rtconf()->PlatformConfigState()->IsCached());
  StartUp();
  EXPECT_EQ(Preferences().GetString("m3_login_session_key", "absent"), "");
  EXPECT_NE(Hub().LoginData()->Openid, login->Openid);
  EXPECT_EQ(Hub().RtmProxy()->LoginUserId(), PlayerId());
}

TEST_F(StartupTest, AStepFromBeforeAnAccountSwitchNeverLogsTheOldPlayerIn) {
  Support::Initialize();
  ASSERT_TRUE(Await("M3_GameLoginOk"));
  // The hold is set right after the game login, before the token request goes out, so the old
  // player's request is caught in flight.
  game.Development().Hold("/ovk/request");
  ASSERT_TRUE(StepUntil([&] { return game.Development().HeldCount() == 1; })) << "the old player's chat token";
  const int64_t old_player = PlayerId();

  RunLua("brisvanegame.KQAccount.Instance:CreateNewExpressAccount()");
  Step(0);
  // The new account's login is left unanswered, so the old reply, released after the reset,
  // arrives while no new player is logged in yet.
  sdk->Ignore("Account.Login");
  Hub().ResetForSoftRestart(SoftRestartReason::SwitchAccount);
  game.Development().Release();
  // The first recorded login was the old player's; the second shows that the flow has moved on to
  // the new account.
  ASSERT_TRUE(StepUntil([&] { return sdk->Calls("Account.Login").size() == 2; }));
  RunLua("brisvanegame.KQAccount.Instance:Login()");
  ASSERT_TRUE(Await("InitializeRtmSuccess"));
  EXPECT_NE(PlayerId(), old_player);
  EXPECT_EQ(Hub().RtmProxy()->LoginUserId(), PlayerId());
  // A single chat login in the log proves that the old player's late token was dropped.
  EXPECT_THAT(log.Lines(), Contains(EndsWith("RTM login")).Times(1));
}

TEST_F(StartupTest, AnSdkThatCannotStoreItsStateFailsTheLoginAndIsTriedAgain) {
  {
    // Only writes of the SDK's state file fail, and only inside this block, so the retry finds the
    // disk working.
    const Files::FailureHook full([](FileOperation operation, std::string_view path) {
      return operation == FileOperation::Write && path.ends_with("state.json");
    });
    Support::Initialize();
    ASSERT_TRUE(Await("M3_KQLoginErr"));
  }
  AwaitRetry();
  EXPECT_TRUE(Await("InitializeRtmSuccess"));
}

TEST_F(StartupTest, AHandlerMayDestroyTheHubAtAnyPointOfTheStart) {
  for (const char* name : {"KQSdk_OnSdkInstallSuccess", "KQAccount_OnLoginSuccess", "M3_KQLoginOk", "M3_GameLoginOk",
                           "OnPelkRtconf_PlatformConfig", "M3_RtmTokenOk", "M3_RtmLoginOk"}) {
    // The hub is destroyed from within the dispatch of its own event, so code that resumes after
    // the handler must cope with its absence. The handler is kept in a variable because Unregister
    // needs the same one.
    const EventHandler destroy = [](const std::string&, const auto&) { Support::Destroy(); };
    Match3::Core::EventDispatcher::Register(name, destroy);
    Support::Initialize();
    ASSERT_TRUE(StepUntil([] { return !Support::Inst(); })) << name;
    Match3::Core::EventDispatcher::Unregister(name, destroy);
    ForgetEvents();
    // Three frames of five seconds exceed the retry wait, so a timer or callback left behind by
    // the destroyed hub would raise an event here.
    StepFrames(3, 5);
    EXPECT_THAT(Events(), IsEmpty()) << name;
  }
  EXPECT_THROW(Support::TraceEvent("late", "{}"), NullReferenceError);
  StartUp();
}

TEST_F(StartupTest, AHubThatCannotBeMadeNamesTheStageAndTheDiagnosticIsSeenInProduction) {
  // The chat host is a number where text is expected, so construction stops at the chat proxy. The
  // format error is wrapped in one that names the stage, and no half-made hub remains as the
  // instance.
  UseSettings(R"({"production": true, "hosts": {"chat": 5}})");
  try {
    Support::Initialize();
  } catch (const InvalidOperationError&) {
    // The exception has to be captured inside the handler, where it is still the current one.
    Support::ReportDiagnostic("stage", "detail", std::current_exception());
  }
  EXPECT_EQ(Support::Inst(), nullptr);
  EXPECT_THAT(log.Warnings(), ElementsAre(StartsWith("LaunchLog ovk/support/> stage: detail\nInvalidOperationError: "
                                                     "Support initialization failed at rtm-proxy. ---> FormatError")));
  EXPECT_THAT(Files::Read(CrashLog::Path()), HasSubstr("stage: detail"));
}

}  // namespace
