/*
 * Tests the sign-in through a browser, in which GoogleAuth opens an address and waits on a
 * loopback port for the redirect with a code. The browser is replaced by a list of the opened
 * addresses, which the tests visit themselves or imitate with redirects of their own making.
 * Outcomes gather in `results`, as an error with its text or as the account that the code belongs
 * to.
 */
#include <gmock/gmock.h>

#include "editor/remote/google_auth.h"
#include "platform/base/browser.h"
#include "platform/base/deployment.h"
#include "platform/base/json.h"
#include "tests/support/scene/scene_test.h"
#include "tools/servers/identity_provider.h"

namespace LumoKit::SDK {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class SignIn : public Testing::SceneTest {
 protected:
  SignIn() {
    servers.Start<Servers::IdentityProvider>();
    servers.SetSetting("signIn.port", port);
    settings.emplace(servers.Settings());
    auth = std::make_unique<GoogleAuth>();
  }

  void Begin() {
    auth->BeginAuth([this](auto error, const std::string& text) { results.push_back(Format("{0}: {1}", error, text)); },
                    [this](const std::string& code) {
                      results.push_back(Servers::IdentityProvider::AccountOf(servers, code).value_or("forged"));
                      // This destroys the object from within its own callback, so nothing of it
                      // may be used once the callback returns.
                      auth->Dispose();
                      auth.reset();
                    });
  }

  void Visit(std::string url) {
    EXPECT_THAT(Fetch({.url = std::move(url)}).body, HasSubstr("Please return to the app."));
    Step();
  }
  void RedirectWith(std::string_view query) { Visit(Format("http://127.0.0.1:{0}/auth?{1}", port, query)); }

  const uint16_t port = LoopbackListener(0, {}).Port();
  Servers::LocalServers servers{home.Path()};
  std::optional<Deployment::Override> settings;
  std::vector<std::string> opened, results;
  Browser::Override browser{[this](const std::string& url) { opened.push_back(url); }};
  std::unique_ptr<GoogleAuth> auth;
};

TEST_F(SignIn, OnlyAnAnswerWithTheLatestStateCounts) {
  Begin();
  Begin();
  // A sound code, but with the state of the first attempt, which the second Begin has replaced.
  Visit(opened[0]);
  RedirectWith("error=made_up");
  RedirectWith("code=made_up&state=1");
  RedirectWith("");
  EXPECT_THAT(results, IsEmpty());
  Visit(opened[1]);
  EXPECT_THAT(results, ElementsAre("designer"));
}

TEST_F(SignIn, FailuresAreReportedWithoutTheCode) {
  const auto state = [this] { return auth->Address().substr(auth->Address().find("state=")); };
  Begin();
  RedirectWith("error=access_denied&" + state());
  Begin();
  // The wrong state makes this redirect go unheeded and leaves the attempt open; the next one has
  // the right state but no code, and ends it.
  RedirectWith("code=s3cret&state=1");
  RedirectWith(state());
  auth->Dispose();
  // Takes the port first, so the next attempt cannot listen.
  const LoopbackListener other_program(port, {});
  Begin();
  Step();
  EXPECT_THAT(results, ElementsAre("Authorization: access_denied", "QueryCodeAndState: GoogleAuth: no code or state",
                                   "HttpListener: http listener is null"));
  EXPECT_FALSE(log.Contains("s3cret"));
}

}  // namespace
}  // namespace LumoKit::SDK
