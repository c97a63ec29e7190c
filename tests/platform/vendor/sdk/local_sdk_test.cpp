/*
 * Calls LocalSdk by operation name with JSON arguments and checks the accounts, codes and remote
 * values that it keeps under the home folder. The listener writes the name of the latest callback
 * to callback and its arguments to answer; Ask makes a call and returns that name, and LogIn adds
 * the check for success and returns the Qvid. Restart puts a new LocalSdk on the same files, so
 * whatever a test still finds afterwards was stored on disk.
 */
#include "platform/vendor/sdk/local_sdk.h"

#include <sys/stat.h>

#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "tests/support/scene/scene_test.h"

namespace {

using namespace Engine;
using namespace testing;

class LocalSdkTest : public Testing::SceneTest {
 protected:
  LocalSdkTest() { Restart(); }

  void Restart() {
    // Destroys the old instance before it builds the new one, which knows no listener and has to
    // be installed again.
    sdk.emplace();
    sdk->SetListener([this](SdkModule, std::string_view name, const Json& arguments) {
      callback = name;
      answer = arguments;
    });
    sdk->Call(SdkModule::Core, "Install", Json::array());
  }

  // The name of the callback that answers.
  std::string Ask(std::string_view operation, std::string_view arguments = "[]",
                  SdkModule module = SdkModule::Account) {
    // Without this, a call that brings no callback would return the name left by the one before.
    // The callback has to arrive before Call returns, as nothing here waits for it.
    callback.clear();
    sdk->Call(module, operation, ParseJson(arguments));
    return callback;
  }

  std::string LogIn(std::string_view operation, std::string_view arguments = "[]") {
    EXPECT_EQ(Ask(operation, arguments), "OnLoginSuccess") << answer;
    return answer[0].value("Qvid", "");
  }

  std::optional<LocalSdk> sdk;
  std::string callback;
  Json answer;
};

TEST_F(LocalSdkTest, TheGuestOutlastsARestartAndALogout) {
  // With nothing stored yet, 11 is refused; after the restart the same argument returns the guest
  // that 0 created.
  EXPECT_EQ(Ask("Login", "[11]"), "OnLoginError");
  const std::string guest = LogIn("Login", "[0]");
  const Json distinct_id = sdk->Call(SdkModule::Analytics, "GetDistinctId", Json::array());
  Restart();
  EXPECT_EQ(LogIn("Login", "[11]"), guest);
  EXPECT_EQ(sdk->Call(SdkModule::Analytics, "GetDistinctId", Json::array()), distinct_id);
  Ask("Logout");
  EXPECT_EQ(sdk->Call(SdkModule::Account, "IsUserLoggedIn", Json::array()), false);
  EXPECT_EQ(LogIn("Login", "[0]"), guest);
}

TEST_F(LocalSdkTest, ABoundIdentityLeadsBackToItsAccount) {
  const std::string first = LogIn("Login", "[0]");
  // The identity 12 is new here, so it is bound to the guest and the answer starts with true. Once
  // another account is logged in, 12 still belongs to the first one: binding it again fails, and
  // after the confirmation it leads back to first, this time with false because nothing was bound.
  EXPECT_EQ(Ask("BindOrLogin", "[12]"), "OnBindOrLoginSuccess");
  EXPECT_EQ(answer[0], true);
  EXPECT_NE(LogIn("CreateNewExpressAccount"), first);
  EXPECT_EQ(Ask("BindAccount", "[12]"), "OnBindAccountError");
  EXPECT_EQ(Ask("BindOrLoginWithAgainConfirmLogin", "[12]"), "OnBindOrLoginWithAgainConfirm");
  EXPECT_EQ(Ask("AgainConfirmLogin", "[true]"), "OnBindOrLoginSuccess");
  EXPECT_EQ(answer[0], false);
  EXPECT_EQ(answer[1]["Qvid"], first);
}

TEST_F(LocalSdkTest, PasswordsAndCodesAreChecked) {
  const std::string player = LogIn("RegisterWithEmail", R"(["a@example.org", "open sesame"])");
  // The password must not be readable in the stored state.
  EXPECT_THAT(home.Read("sdk/state.json"), Not(HasSubstr("sesame")));
  EXPECT_EQ(Ask("RegisterWithEmail", R"(["a@example.org", "mine now"])"), "OnLoginError");
  EXPECT_EQ(Ask("LoginWithEmail", R"(["a@example.org", "guess"])"), "OnLoginError");
  // Letter case in the address makes no difference: the capital A finds the account registered
  // with a small one.
  EXPECT_EQ(LogIn("LoginWithEmail", R"(["A@example.org", "open sesame"])"), player);

  Ask("RequestLoginEmailVerificationCode", R"(["a@example.org", 6])");
  struct stat outbox;
  ASSERT_EQ(stat(home.Path("sdk/outbox.jsonl").c_str(), &outbox), 0);
  // The outbox holds login codes in plain text, so nobody but its owner may read or write it. The
  // mask drops the bits of st_mode that give the file's type.
  EXPECT_EQ(outbox.st_mode & 0777, 0600u);
  const std::string with_code =
      DumpJson(Json::array({"a@example.org", ParseJson(home.Read("sdk/outbox.jsonl"))["code"]}));
  EXPECT_EQ(LogIn("LoginWithEmailCode", with_code), player);
  // A code works once: the very arguments that just logged in are now refused.
  EXPECT_EQ(Ask("LoginWithEmailCode", with_code), "OnLoginError");
}

TEST_F(LocalSdkTest, AStateThatIsMalformedOrOfTheWrongShapeIsSetAside) {
  // The counter runs on through the list, so the twelve states end up in files ending in damaged-1
  // to damaged-12 and none replaces an earlier one. The three entries that give p a qvid fail for
  // different reasons: the first lacks a key for p, the second has text as its type, and the third
  // has no type.
  for (int number = 0; const char* state : {
                           "damaged",
                           "[]",
                           R"({"current": 7})",
                           R"({"current": null})",
                           R"({"keys": []})",
                           R"({"identities": "none"})",
                           R"({"identities": {"0:": 1}})",
                           R"({"identities": {"0:": {"qvid": "p", "type": 0, "name": ""}}})",
                           R"({"identities": {"0:": {"qvid": "p", "type": "guest", "name": ""}}, "keys": {"p": "k"}})",
                           R"({"identities": {"0:": {"qvid": "p", "name": ""}}, "keys": {"p": "k"}})",
                           R"({"distinctId": 7})",
                           R"({"notifications": "yes"})",
                       }) {
    home.Write("sdk/state.json", state);
    Restart();
    EXPECT_EQ(Ask("Login", "[0]"), "OnLoginSuccess") << state;
    EXPECT_EQ(home.Read(Format("sdk/state.json.damaged-{0}", ++number)), state);
  }
}

TEST_F(LocalSdkTest, AnAccountIsNotTakenForNoneWhileThereIsNoDescriptorToReadItWith) {
  const std::string player = LogIn("RegisterWithEmail", R"(["a@example.org", "open sesame"])");
  {
    // Reads fail for want of a file descriptor, which says nothing about what the file holds.
    // Taking that for an empty or damaged state would cost the player the account, so the call has
    // to throw.
    const Files::FailureHook no_descriptors(
        [](FileOperation operation, auto) { return operation == FileOperation::Read; }, EMFILE);
    Restart();
    EXPECT_THROW(sdk->Call(SdkModule::Account, "IsUserLoggedIn", Json::array()), IoError);
    TakeErrors();
  }
  // There was no further Restart: the instance created while reads failed must read the state once
  // they work again.
  EXPECT_EQ(LogIn("Login", "[11]"), player);
}

TEST_F(LocalSdkTest, ProgramsOnOneHomeShareTheirAccountsButNotTheLogin) {
  LocalSdk other;
  // Both programs write to the same answer, so it has to be read before the other one calls.
  other.SetListener([this](SdkModule, std::string_view, const Json& arguments) { answer = arguments; });
  const auto player_of = [&](LocalSdk& program, const char* operation, const Json& arguments = Json::array()) {
    program.Call(SdkModule::Account, operation, arguments);
    // Some answers end with the account as a plain string, others start with an object that has a
    // Qvid; this takes either.
    return answer.back().is_string() ? answer.back().get<std::string>() : answer[0].value("Qvid", "");
  };
  other.Call(SdkModule::Core, "Install", Json::array());
  const std::string guest = LogIn("Login", "[0]");
  EXPECT_EQ(player_of(other, "Login", {0}), guest);
  const std::string friend_account = player_of(other, "Login", {12});
  EXPECT_NE(friend_account, guest);
  // The first program is still on the guest although the other has moved on to 12, and this
  // binding in turn leaves the other's login alone.
  EXPECT_EQ(Ask("BindWithEmail", R"(["a@example.org", "open sesame"])"), "OnBindAccountSuccess");
  EXPECT_EQ(answer[0]["Qvid"], guest);
  EXPECT_EQ(player_of(other, "GetAccountInfo"), friend_account);
  Restart();
  // Both accounts are found after the restart, so neither program's writes have lost what the
  // other stored.
  EXPECT_EQ(LogIn("LoginWithEmail", R"(["a@example.org", "open sesame"])"), guest);
  EXPECT_EQ(LogIn("Login", "[12]"), friend_account);
}

TEST_F(LocalSdkTest, AnAccountThatCannotBeStoredIsNotHandedOut) {
  const Files::FailureHook full(
      [](FileOperation operation, std::string_view) { return operation == FileOperation::Write; });
  // An account that was never written could not be found again after a restart, so the login fails
  // and nobody is logged in.
  EXPECT_EQ(Ask("Login", "[0]"), "OnLoginError");
  EXPECT_EQ(sdk->Call(SdkModule::Account, "IsUserLoggedIn", Json::array()), false);
}

TEST_F(LocalSdkTest, ALogoutThatCannotBeStoredStillHolds) {
  LogIn("Login", "[0]");
  const Files::FailureHook full(1);
  EXPECT_EQ(Ask("Logout"), "OnLogout");
  // Shows that storing did fail during Logout. The login after it must still find no account to
  // resume.
  EXPECT_EQ(full.Failures(), 1);
  EXPECT_EQ(Ask("Login", "[11]"), "OnLoginError");
}

TEST_F(LocalSdkTest, AMobileNumberIsProvenByItsCode) {
  const auto with_code = [&](std::string_view password) {
    Ask("SendSmsWithMobile", R"(["555", "1", "any"])");
    // The outbox grows by a line with each message, so the code that counts is in the last one.
    const Json sent = ParseJson(Text::Lines(Text::Trim(home.Read("sdk/outbox.jsonl"))).back());
    return DumpJson({"555", "1", sent["code"], password});
  };
  EXPECT_EQ(Ask("SendSmsWithMobile", R"(["", "1", "any"])"), "OnSendSmsCodeError");
  EXPECT_EQ(Ask("RegisterWithMobile", R"(["555", "1", "", "first"])"), "OnLoginError");
  // Each use of with_code has a new code sent first. Once the reset has gone through, the password
  // first is refused and second opens the same account.
  const std::string player = LogIn("RegisterWithMobile", with_code("first"));
  EXPECT_EQ(Ask("ResetPasswordMobile", with_code("second")), "OnResetMobilePasswordSuccess");
  EXPECT_EQ(Ask("LoginWithMobile", R"(["555", "1", "first"])"), "OnLoginError");
  EXPECT_EQ(LogIn("LoginWithMobile", R"(["555", "1", "second"])"), player);
}

TEST_F(LocalSdkTest, RemoteValuesHoldOnceActivated) {
  home.Write("sdk/config/default.json", R"({"defaults": {"lives": 5}, "values": {"lives": 7}})");
  // The answer is text even though the file has a number. After the fetch alone the default 5
  // still holds; activating brings 7, which then outlasts a restart.
  const auto lives = [&] { return sdk->Call(SdkModule::RemoteConfig, "GetConfigParam", Json::array({"lives"})); };
  Ask("FetchConfig", "[]", SdkModule::RemoteConfig);
  EXPECT_EQ(lives(), "5");
  Ask("ActivateConfig", "[]", SdkModule::RemoteConfig);
  Restart();
  EXPECT_EQ(lives(), "7");
}

}  // namespace
