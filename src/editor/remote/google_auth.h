// Signing in with OAuth 2.0: opens the provider's page in the browser, waits on a loopback port for the redirect, and
// hands over the authorization code. The level server turns that into an account.
//
// The settings are "signIn.authorizationUri", "signIn.homePage" and "signIn.clientId". "signIn.port" is 8080 unless the
// provider knows the application under another. Main thread only; a callback may dispose of the object or destroy it.
#pragma once

#include <memory>
#include <string>

#include "platform/base/delegate.h"
#include "platform/base/enum_names.h"

namespace Engine {
class LoopbackListener;
}

namespace LumoKit::SDK {

class GoogleAuth {
 public:
  enum class Error {
    None,
    Authorization,
    HttpListener,
    QueryCodeAndState,
    ExchangeCodeForToken,
    RequestUserInfo,
    RequestDrive
  };
  using Failure = Engine::Action<Error, const std::string&>;
  using Success = Engine::Action<const std::string&>;

  // Where the browser is sent back to. Whoever redeems the code must name it too.
  static std::string RedirectUri();

  GoogleAuth();
  // The flow has no use for the client's secret.
  explicit GoogleAuth(const std::string& client_id);
  ~GoogleAuth();

  // Waits for the redirect with this sign-in's state, whatever else comes, and then calls one of the two in a later
  // frame. It replaces a sign-in that is still waiting.
  void BeginAuth(Failure failure, Success success);
  void RetryAuth();
  // The provider's page for the latest sign-in. It serves as well when it is opened by hand.
  const std::string& Address() const { return address_; }
  // Why no browser could be started for it; empty when one could.
  const std::string& BrowserError() const { return browser_error_; }
  // Frees the port, and drops the sign-in that is waiting.
  void Dispose();

 private:
  struct Attempt;
  class Mailbox;

  bool Listen();

  uint16_t port_;
  std::string authorization_base_uri_;
  std::string address_;
  std::string browser_error_;
  std::shared_ptr<Attempt> attempt_;
  std::shared_ptr<Mailbox> mailbox_;
  std::unique_ptr<Engine::LoopbackListener> listener_;
};
LUMO_ENUM_NAMES(GoogleAuth::Error, None, Authorization, HttpListener, QueryCodeAndState, ExchangeCodeForToken,
                RequestUserInfo, RequestDrive)

}  // namespace LumoKit::SDK
