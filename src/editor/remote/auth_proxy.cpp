/*
 * Keeps the designer's account in memory and in its file, and drives a browser sign-in from start
 * to end. Start creates the GoogleAuth or makes it try again; its success callback starts
 * Exchange, which trades the code for a name and a token at the level server. A failure at either
 * stage goes through OnAuthFailure. The account is replaced only by a complete answer, so a failed
 * sign-in leaves the earlier one in place.
 */
#include "editor/remote/auth_proxy.h"

#include "editor/model/bus/editor_bus.h"
#include "editor/model/le_path_utility.h"
#include "editor/remote/feedback.h"
#include "editor/remote/server/et_server.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/base/stored_json.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;
using LumoKit::SDK::GoogleAuth;

AuthProxy::AuthProxy() : Proxy(ClassName<AuthProxy>()) {}

std::shared_ptr<AuthProxy> AuthProxy::Get() { return EditorBus::RequireProxy<AuthProxy>(); }

std::string AuthProxy::AuthFilepath() { return Paths::Combine(LEPathUtility::GetEditorRootPath(), "auth.json"); }

AuthProxy::Account AuthProxy::ReadAccountFile() {
  Account account;
  ReadStored(AuthFilepath(), [&](std::string_view text) {
    // Splitting at either character and dropping empty pieces makes the "\n\r" that
    // SaveAuthentication writes yield two lines, not three.
    const auto lines = Text::SplitAny(Text::WithoutByteOrderMark(text), "\r\n", Text::Empties::Drop);
    if (lines.size() != 2) throw FormatError("it does not hold a name and a token");
    account = {lines[0], lines[1]};
  });
  return account;
}

void AuthProxy::LoadAuthentication() {
  account_ = ReadAccountFile();
  EditorBus::Notify(Notifications::AuthenticationLoaded);
}

void AuthProxy::SaveAuthentication() const {
  // The file has a line feed and then a carriage return, in that order.
  if (IsAuthenticated()) Files::Write(AuthFilepath(), account_.name + "\n\r" + account_.token, {.owner_only = true});
}

void AuthProxy::Start() {
  // An exchange left from an earlier code would otherwise end the sign-in that begins here.
  exchange_.Stop();
  if (google_auth_) {
    google_auth_->RetryAuth();
  } else {
    google_auth_ = std::make_unique<GoogleAuth>();
    google_auth_->BeginAuth(Bind<&AuthProxy::OnAuthFailure>(this), Bind<&AuthProxy::OnAuthSuccess>(this));
  }
  if (const std::string& why = google_auth_->BrowserError(); !why.empty()) ErrorToast("No browser: " + why);
  WaitingAddressChanged.Invoke();
}

void AuthProxy::Ended() {
  exchange_.Stop();
  if (const auto ended = std::exchange(google_auth_, nullptr)) ended->Dispose();
}

// Exchange takes the code by value, since the callback's reference need not outlive the task's
// first wait.
void AuthProxy::OnAuthSuccess(const std::string& code) { exchange_ = Exchange(code); }

Task<> AuthProxy::Exchange(std::string code) {
  const auto answer = co_await ETServer::GetAuthTokenSync(std::move(code));
  if (!answer || answer->name.empty() || answer->token.empty()) {
    if (answer) Log::Error("The sign-in's answer lacks a name or a token.");
    co_return OnAuthFailure(GoogleAuth::Error::ExchangeCodeForToken, "The level server did not sign you in.");
  }
  account_ = {answer->name, answer->token};
  // An account that cannot be stored still serves this run.
  CatchAndLog([&] { SaveAuthentication(); });
  Ended();
  EditorBus::Notify(Notifications::Authenticated);
  EditorBus::Notify(Notifications::AuthenticationChanged);
}

void AuthProxy::OnAuthFailure(GoogleAuth::Error, const std::string& reason) {
  // Ending comes first, so that whoever listens to WaitingAddressChanged already reads an empty
  // address.
  Ended();
  WaitingAddressChanged.Invoke();
  Toast(reason);
}

void AuthProxy::Erase() {
  Files::Delete(AuthFilepath());
  account_ = {};
  EditorBus::Notify(Notifications::Unauthenticated);
  EditorBus::Notify(Notifications::AuthenticationChanged);
}

}  // namespace Match3Editor
