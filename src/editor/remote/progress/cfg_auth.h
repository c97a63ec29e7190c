// The step-progress tool's account. The tool has no sign-in of its own: it reads what the level editor's has stored.
#pragma once

#include <string>

#include "editor/remote/auth_proxy.h"
#include "platform/scene/world.h"

namespace Match3Editor {

class CfgAuth {
 public:
  // Reads the file at the first use, and at the first after ClearInstance.
  static CfgAuth& Instance() {
    CfgAuth& instance = Engine::World::Get<CfgAuth>();
    if (!instance.loaded_) instance.LoadAuthentication();
    return instance;
  }
  static void ClearInstance() { Engine::World::Get<CfgAuth>() = {}; }

  void LoadAuthentication() {
    account_ = AuthProxy::ReadAccountFile();
    loaded_ = true;
  }
  const std::string& AuthName() const { return account_.name; }
  const std::string& AuthToken() const { return account_.token; }
  bool IsAuthenticated() const { return !account_.name.empty() && !account_.token.empty(); }

 private:
  AuthProxy::Account account_;
  bool loaded_ = false;
};

}  // namespace Match3Editor
