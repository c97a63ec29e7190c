// The designer's account on the level-tool server. It lasts from run to run in auth.json, which only its owner may read
// and which, despite its name, holds two lines: the name and the token. The token is never logged or shown.
#pragma once

#include <memory>
#include <string>

#include "editor/model/bus/roles.h"
#include "editor/remote/google_auth.h"
#include "platform/base/event.h"
#include "platform/scene/task.h"

namespace Match3Editor {

class AuthProxy final : public Proxy {
 public:
  // Both are empty while nobody is signed in.
  struct Account {
    std::string name;
    std::string token;
  };

  AuthProxy();

  // The one on the bus; an error when there is none.
  static std::shared_ptr<AuthProxy> Get();
  static std::string AuthFilepath();
  // Empty unless the file has exactly two lines that are not empty. Any other file is set aside.
  static Account ReadAccountFile();

  const std::string& AuthName() const { return account_.name; }
  const std::string& AuthToken() const { return account_.token; }
  bool IsAuthenticated() const { return !account_.name.empty() && !account_.token.empty(); }

  void OnRegister() override { LoadAuthentication(); }
  void OnRemove() override { Ended(); }
  void LoadAuthentication();
  void SaveAuthentication() const;

  // Opens the browser; again, when a sign-in is still waiting.
  void Start();
  void Retry() { Start(); }
  // The page that the browser was sent to; empty unless a sign-in is waiting.
  std::string WaitingAddress() const { return google_auth_ ? google_auth_->Address() : ""; }
  // Stops waiting for the browser.
  void Ended();
  // Signs out.
  void Erase();

  void OnAuthSuccess(const std::string& code);
  void OnAuthFailure(LumoKit::SDK::GoogleAuth::Error error, const std::string& reason);

  Engine::Event<> WaitingAddressChanged;

 private:
  Engine::Task<> Exchange(std::string code);

  Account account_;
  std::unique_ptr<LumoKit::SDK::GoogleAuth> google_auth_;
  Engine::TaskHandle exchange_;
};

}  // namespace Match3Editor
