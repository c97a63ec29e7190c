// The whole host inside the test's process: every type, the packed sample content and all the local servers.
#pragma once

#include <optional>

#include "platform/base/deployment.h"
#include "tests/support/ui/ui_test.h"
#include "tools/servers/local_servers.h"

namespace Testing {

class AppTest : public UiTest {
 protected:
  AppTest();

  // Takes the place of a module of the sample game, as a downloaded patch does.
  void Patch(const std::string& module_path, std::string_view source) const;
  // Runs the start hooks and loads the first scene.
  void Launch(std::string_view scene = "Main");
  // The same, and then frames until the scripts have started.
  void StartGame(std::string_view scene = "Main");
  // Steps until a restart that has been asked for has ended, well or badly.
  void FinishRestart();
  // In the game's own environment; gives the first result.
  static Engine::Value RunInGame(std::string_view chunk);

  TempDir server_data;
  Servers::LocalServers servers{server_data.Path()};

 private:
  std::optional<Engine::Deployment::Override> settings_;
};

}  // namespace Testing
