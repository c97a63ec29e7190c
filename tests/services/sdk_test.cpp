/*
 * Drives the SDK facades from Lua and C++ against a local SDK that records calls and gives chosen
 * answers. A call is recorded as module, operation and JSON arguments, which is the form the
 * expectations compare. An answer waits for the next frame, then goes to the facade's delegate,
 * and while the hub exists its delegates turn answers into events. Tests that start the hub
 * therefore step or await before they look at events, and those that ignore an operation answer it
 * by hand.
 */
#include <thread>

#include "platform/base/files.h"
#include "platform/base/text.h"
#include "platform/reflect/type.h"
#include "services/login/kq_sdk_proxy.h"
#include "services/models/push_model.h"
#include "services/sdk/kq_account.h"
#include "services/sdk/kq_sdk.h"
#include "tests/support/services/services_test.h"

namespace {

using namespace Engine;
using namespace Supports;
using namespace brisvanegame;
using namespace testing;
using Engine::Value;

class SdkTest : public Testing::ServicesTest {
 protected:
  static KQSdkProxy& Proxy() { return *Hub().SdkProxy(); }
};

TEST_F(SdkTest, AnswersWaitForTheFrameAndGoToTheLastDelegate) {
  // SetDelegate returns the facade, so the calls can be chained, and the second delegate replaces
  // the first.
  RunLua(R"(heard = ""
            local function named(name) return { OnLogout = function() heard = heard .. name end } end
            brisvanegame.KQAccount.Instance:SetDelegate(named("first")):SetDelegate(named("second")):Logout())");
  // The thread is joined before the check, so its answer has surely been given by then and is
  // still held back until the step.
  std::thread([this] { sdk->Answer(SdkModule::Account, "OnLogout"); }).join();
  EXPECT_EQ(RunLua("return heard"), Value(""));
  Step();
  // The word appears twice because Logout brings an answer of its own besides the one from the
  // thread. The first delegate hears neither.
  EXPECT_EQ(RunLua("return heard"), Value("secondsecond"));
}

TEST_F(SdkTest, AScriptReadsTheUtilitiesDelegateAndCanPutItBack) {
  Support::Initialize();
  // The comparisons are by identity: a script table comes back as the same table, and the delegate
  // that was there before can be stored in a script variable and set again.
  EXPECT_EQ(LuaErrorOf(R"(local utils, mine = brisvanegame.KQSdkUtils.Instance, {}
                          local former = assert(utils.UtilDelegate)
                          utils:SetUtilDelegate(mine)
                          assert(utils.UtilDelegate == mine)
                          utils:SetUtilDelegate(former)
                          assert(utils.UtilDelegate == former))"),
            "");
}

TEST_F(SdkTest, GuardsSendNothingAndAreSilentInProduction) {
  // Seven calls whose arguments are empty or missing, or which are refused as they stand.
  // GetStringResource still returns an empty string instead of raising an error.
  const char* const guarded = R"(local kq = brisvanegame
      kq.KQSdk.Instance:Install()
      kq.KQSdk.Instance:TraceData("", "{}", -1)
      kq.KQSdk.Instance:LogUserLogin(nil)
      kq.KQAdjust.Instance:trackEvent("")
      kq.KQThinkingGame.Instance:UserSet(kq.KQUserTraceType.USER_SET, "")
      kq.KQFacebook.Instance:SendGameRequestWithPlatformId("id", "")
      assert(kq.KQSdkUtils.Instance:GetStringResource() == ""))";
  RunLua(guarded);
  EXPECT_THAT(sdk->Calls(), Each(StartsWith("Utilities.Log[0,")));
  EXPECT_THAT(TakeErrors(), AllOf(SizeIs(7), Contains("kq/> trackEvent `eventToken` must not be empty.")));
  UseSettings(R"({"production": true})");
  RunLua(guarded);
  // The list is not cleared between the runs, so seven entries in total mean that the production
  // run added none, not even a log line.
  EXPECT_THAT(sdk->Calls(), SizeIs(7));
}

TEST_F(SdkTest, ScriptOperationsForwardTheirArgumentsAndResults) {
  // Presets the result of the native call. The script must see this 7 as the unknown network type.
  sdk->Return("Utilities.GetNetworkType", 7);
  RunLua(R"(local kq = brisvanegame
      assert(kq.KQSdkUtils.Instance:GetNetworkType() == kq.KQNetworkType.KQNetworkTypeUnknown)
      kq.KQSdk.Instance:SetGameUserData({ zoneName = "east", exchangeRate = 3 })
      kq.KQAdvertising.GetIntance():LoadAd(kq.KQAdvertising.KQAdvertisingType.KQMax, "OpenAd", "unit")
      kq.KQAppRate.Instance:inAppReviewStore()
      kq.KQAccount.Instance:Login()
      kq.KQAccount.Instance:Login(kq.KQAccountType.QVAccountTypeApple)
      assert(kq.KQSdkUtils.Instance:GetFreeDiskSpaceBytes(true) > 0))");
  // Fields that the script's table leaves out are sent as null. An enum may be given by name, so
  // "OpenAd" arrives as 2, and Login without an account type is a different call from Login with
  // one.
  EXPECT_THAT(
      sdk->Calls(),
      IsSupersetOf(
          {R"(Core.SetGameUserData[{"zoneName":"east","balance":null,"partyName":null,"currencyName":null,"exchangeRate":3}])",
           R"(Advertising.LoadAd[4,2,"unit"])", "AppRate.inAppReview[]", "Account.Login[]", "Account.Login[12]"}));
  // An argument of the wrong type raises a script error that names the method.
  EXPECT_THAT(LuaErrorOf("brisvanegame.KQSdkUtils.Instance:SetBrightness('dim')"), HasSubstr("SetBrightness"));
  EXPECT_THAT(LuaErrorOf("brisvanegame.KQSdk.Instance:setGameLanguage(99)"), Not(IsEmpty()));
}

// The facades' tables and the local SDK's are written apart, so a name that one of them lacks would show only in use.
TEST_F(SdkTest, TheLocalSdkKnowsEveryOperationAndTheFacadesEveryAnswer) {
  Support::Initialize();
  StepFrames(3);
  int called = 0;
  for (const Type* type : Engine::Types().All()) {
    // The facades are recognised by their Instance field, so other types of the namespace, such as
    // data classes and enums, are passed over.
    if (!type->Name().starts_with("brisvanegame.") || !type->FindField("Instance")) continue;
    const Value facade = type->FindField("Instance")->Get({});
    for (const Method* method : type->Methods()) {
      // Delegate accessors, the instance getter and Log are left out, as they are not operations
      // to try with made-up arguments.
      if (Text::Contains(method->name, "Delegate") || method->name == "GetIntance" || method->name == "Log") continue;
      for (const Overload& overload : method->overloads) {
        std::vector<Value> arguments = {facade};
        // The first parameter is the receiver, which is already in the list as the facade. The
        // others get a placeholder of their kind: a text, true, an empty table, no function, or 2
        // for the rest, which covers numbers and enums.
        for (const Parameter& parameter : overload.parameters.subspan(1)) {
          const Type& wanted = parameter.type();
          if (wanted.Kind() == TypeKind::String)
            arguments.emplace_back("text");
          else if (wanted.Kind() == TypeKind::Bool)
            arguments.emplace_back(true);
          else if (wanted.Kind() == TypeKind::Class)
            arguments.push_back(RunLua("return {}"));
          else
            arguments.push_back(wanted.Kind() == TypeKind::Function ? Value() : Value(2));
        }
        EXPECT_NO_THROW(method->Invoke(ArgumentList(arguments), nullptr)) << method->name;
        ++called;
      }
    }
  }
  // The answers to all these calls are delivered in this step, so without it the facades' side
  // would go untried.
  Step();
  // A lower bound, so that the test cannot pass because the reflection loop found nothing to call.
  EXPECT_GT(called, 170);
}

TEST_F(SdkTest, CallbacksBecomeEventsUntilTheHubIsGone) {
  StartUp();
  ForgetEvents();
  log.Clear();
  // The error code is 2^32 + 5 and is expected to arrive as 5, its low 32 bits.
  sdk->Answer(SdkModule::Utilities, "clipPhotoPathFailed", R"([{"errorCode": 4294967301, "uniMsg": "m"}])");
  // This answer raises no event, so nothing is found for it below.
  sdk->Answer(SdkModule::Account, "OnAuthorizeVipMallUserCallback", R"([{"errorCode": 1}])");
  sdk->Answer(SdkModule::Social, "OnGetGameFriendsSuccess", R"([[{"Name": "Ada"}]])");
  sdk->Answer(SdkModule::Push, "OnSdkPushRegisterReadyMessage", R"([true, "push-token"])");
  RunLua("brisvanegame.KQSdkUtils.Instance:RequestPermissions('camera')");
  Step();
  EXPECT_EQ(Last("KQSdkUtils_ClipPhotoPathFailed")->Code, 5);
  EXPECT_EQ(Last("KQAccount_OnAuthorizeVipMallUserCallback"), nullptr);
  EXPECT_EQ(Last("KQFacebook_OnGetGameFriendsSuccess")->Get<List<std::shared_ptr<KQFBFriend>>>(0)->at(0)->Name, "Ada");
  EXPECT_EQ(Last("KQPush_OnSdkPushRegisterReadyMessage")->Get(1), Value("push-token"));
  // The token reaches the event's arguments but must not be written to the log.
  EXPECT_FALSE(log.Contains("push-token"));
  EXPECT_TRUE(log.Contains("ovk/push/> OnRequestPermissionResult: camera"));

  // Once the hub is destroyed its delegates must be out of the way, so answers that arrive later
  // raise no events.
  Support::Destroy();
  ForgetEvents();
  sdk->Answer(SdkModule::Account, "OnLogout");
  sdk->Answer(SdkModule::Push, "OnPushNotificationClickBack", R"(["m"])");
  sdk->Answer(SdkModule::SmartHelp, "OnCloseSmartHelpView");
  Step();
  EXPECT_THAT(Events(), IsEmpty());
}

TEST_F(SdkTest, ABadAnswerIsAnErrorLineAndTheNextStillArrives) {
  // Keeps the local SDK from answering the login by itself, so the answers below are the ones that
  // decide it.
  sdk->Ignore("Account.Login");
  Support::Initialize();
  // Waits until the login has been asked for. An answer given earlier would find no operation
  // listening.
  ASSERT_TRUE(StepUntil([&] { return !sdk->Calls("Account.Login").empty(); }));
  sdk->Answer(SdkModule::Account, "OnLoginSuccess", "[null]");
  sdk->Answer(SdkModule::Account, "OnNothing");
  sdk->Answer(SdkModule::Account, "OnLoginError", R"([{"errorCode": 3}])");
  ASSERT_TRUE(Await("M3_KQLoginErr"));
  // The null argument and the unknown name leave one error line apiece, in this order, and neither
  // stops the valid answer behind them.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("first argument"), HasSubstr("OnNothing")));
}

TEST_F(SdkTest, ABindOfAnotherTypeWaitsForARunningOneButNotForAFailedOne) {
  StartUp();
  // Makes the first bind fail with code 5, while the one after it succeeds.
  sdk->Fail("Account.BindOrLogin", "OnBindOrLoginError", 5);
  const auto apple = Proxy().KQBindAsync(KQAccountType::QVAccountTypeApple);
  // The first bind is still running, so the request for another type gets that same operation and
  // is not sent to the SDK.
  EXPECT_EQ(Proxy().KQBindAsync(KQAccountType::QVAccountTypeGoogle), apple);
  ASSERT_TRUE(Await("M3_KQBindOrLoginErr"));

  Proxy().KQBindAsync(KQAccountType::QVAccountTypeGoogle);
  ASSERT_TRUE(Await("M3_KQBindOrLoginOk"));
  EXPECT_EQ(Last("M3_KQBindOrLoginOk")->Get(0), Value());
  // Two calls in all: 12 for the first type and 10 for the second, which went out once the first
  // had failed.
  EXPECT_THAT(sdk->Calls("Account.Bind"), ElementsAre("Account.BindOrLogin[12]", "Account.BindOrLogin[10]"));

  RunLua("brisvanegame.KQAccount.Instance:GetBindInfo()");
  ASSERT_TRUE(Await("KQAccount_OnGetBindInfoSuccess"));
  const auto bound = Last("KQAccount_OnGetBindInfoSuccess")->Get<List<std::shared_ptr<KQSocialInfo>>>(1);
  EXPECT_THAT(*bound,
              ElementsAre(Pointee(testing::Field(&KQSocialInfo::AccountType, KQAccountType::QVAccountTypeGoogle))));
}

TEST_F(SdkTest, TheConsentFormHasThreeRetriesInItsLife) {
  StartUp();
  std::vector<bool> outcomes;
  // Queues the given number of failures, asks for the form twice, and runs twelve one-second
  // frames so that the retries have time to finish. The second request comes while the first is
  // running, and its callback must not be called.
  const auto show = [&](int failures) {
    while (failures-- > 0) sdk->Fail("Consent.DisplayUMPForm", "OnDisplayUMPForm", 8);
    Proxy().UMPDisplayFormAsync([&](bool ok) { outcomes.push_back(ok); });
    Proxy().UMPDisplayFormAsync([](bool) { ADD_FAILURE(); });
    StepFrames(12, 1);
  };
  show(3);
  show(1);
  EXPECT_THAT(outcomes, ElementsAre(true, false));
  // The first round takes three failures and a success, four calls, and uses up the three retries.
  // The second round has none left, so one failure ends it: 4 + 1 = 5.
  EXPECT_THAT(sdk->Calls("Consent.Display"), SizeIs(5));
}

TEST_F(SdkTest, UnreadCountsAndThePushStatusReuseTheirOperations) {
  StartUp();
  // With these two answers held back, the operations stay open long enough to be asked for again
  // and found to be the same.
  sdk->Ignore("HelpDesk.RequestUnreadMessagesCount");
  sdk->Ignore("SmartHelp.RequestUnreadMessage");
  const auto help_desk = Proxy().HelpshiftUnreadAsync();
  const auto smart_help = Proxy().SmartHelpUnreadAsync();
  const auto status = Hub().Push()->GetAppNotificationAuthorizationStatusAsync();
  EXPECT_EQ(Proxy().HelpshiftUnreadAsync(), help_desk);
  EXPECT_EQ(Hub().Push()->GetAppNotificationAuthorizationStatusAsync(), status);
  sdk->Answer(SdkModule::HelpDesk, "qvDidReceiveUnreadMessagesCount", "[5]");
  sdk->Answer(SdkModule::SmartHelp, "OnReceiveSmartHelpMessage", R"([0, {"errorCode": 6}])");
  StepFrames(2);
  EXPECT_EQ(Proxy().HelpshiftUnreadCount(), 5);
  EXPECT_EQ(Last("M3_KQSmartHelpUnreadErr")->Code, 6);
  EXPECT_EQ(status->Object(), ToValue(KQNotificationAuthorizationStatus::NotDetermined));
  // Asking for the status twice led to one call.
  EXPECT_THAT(sdk->Calls("Push."), SizeIs(1));

  // The same operation is returned even after its error, and it runs again: the count is good at
  // the end.
  EXPECT_EQ(Proxy().SmartHelpUnreadAsync(), smart_help);
  const auto single = std::make_shared<HelpshiftUnreadOperation>();
  single->Perform();
  // No answer has come yet, so there is no number to convert and reading the count throws.
  EXPECT_THROW(single->UnreadCount(), InvalidCastError);
  StepFrames(2);
  sdk->Answer(SdkModule::HelpDesk, "qvDidReceiveUnreadMessagesCount", "[9]");
  Step();
  EXPECT_TRUE(Proxy().SmartHelpUnreadOk());
  // Reading no longer throws, and the count is 0 and not the 9 that was answered last.
  EXPECT_EQ(single->UnreadCount(), 0);
}

TEST_F(SdkTest, ScriptsRaiseEventsAndTraceThroughTheHub) {
  StartUp();
  // The error object comes first in the argument list, and the event takes its code from there. An
  // event without arguments leaves nothing for Last to return.
  RunLua(R"(Supports.Support.Notify("Mine", { brisvanegame.KQError.E(5, "x"), 2 })
            Supports.Support.Notify("Bare")
            Supports.Support.TraceEvent("levelUp", "{}"))");
  EXPECT_EQ(Last("Mine")->Code, 5);
  EXPECT_EQ(Last("Bare"), nullptr);
  // The script passes two values, and the third, -1, is filled in on the way to the SDK.
  EXPECT_THAT(home.Read("sdk/analytics.jsonl"), HasSubstr(R"("call":"Core.TraceData","with":["levelUp","{}",-1])"));
  EXPECT_THAT(sdk->Calls("Analytics.UserSet"), ElementsAre(HasSubstr("kq__graphics_shader_level")));
}

}  // namespace
