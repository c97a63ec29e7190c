// Fixtures with all that the Support hub needs, and a record of the named events. A test fails if one of those is
// raised off the main thread.
#pragma once

#include "core/kit/events/event_args.h"
#include "platform/base/deployment.h"
#include "services/support.h"
#include "tests/support/scene/scene_test.h"
#include "tests/support/services/scripted_sdk.h"
#include "tools/servers/chat.h"
#include "tools/servers/game.h"
#include "tools/servers/platform_config.h"

namespace Testing {

// With no deployment settings, and no hub yet.
class HostTest : public SceneTest {
 protected:
  HostTest();

  void UseSettings(std::string_view json);
  static Supports::Support& Hub();
  // Starts the hub, and waits until it is logged in to the chat service.
  void StartUp();
  static int64_t PlayerId();

  // The names that begin so, oldest first.
  std::vector<std::string> Events(std::string_view start = {}) const;
  // The payload of the last event of that name, of which there must be one.
  std::shared_ptr<Supports::EventArgs> Last(std::string_view name) const;
  // Steps frames of no length until the event has been raised that many times in all.
  [[nodiscard]] bool Await(std::string_view name, int64_t times = 1);
  void ForgetEvents() { events_.clear(); }

  std::shared_ptr<ScriptedSdk> sdk = std::make_shared<ScriptedSdk>();

 private:
  std::optional<Engine::Deployment::Override> settings_;
  std::vector<std::pair<std::string, std::shared_ptr<Supports::EventArgs>>> events_;
};

// The same, pointed at local servers.
class ServicesTest : public HostTest {
 protected:
  ServicesTest() { UseSettings(servers.Settings()); }

  // What the game server has been sent: "GET", or a request's route, with "!" after a forced one.
  std::vector<std::string> GameRequests() const;

  TempDir data;
  Servers::LocalServers servers{data.Path()};
  Servers::Chat& chat = servers.Start<Servers::Chat>();
  Servers::Game& game = servers.Start<Servers::Game>(chat);
  Servers::PlatformConfig& config = servers.Start<Servers::PlatformConfig>();
};

}  // namespace Testing
