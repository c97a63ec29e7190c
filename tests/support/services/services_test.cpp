/*
 * Builds the surroundings that the Support hub runs in and records the named events it raises. The
 * constructor installs the scripted SDK, empty settings and the services, then hooks the
 * dispatcher. StartUp comes later, from the test itself, so settings and SDK replacements can be
 * put in place first. The waiting and lookup methods all read the one event record.
 */
#include "tests/support/services/services_test.h"

#include <algorithm>
#include <thread>

#include "core/kit/events/event_dispatcher.h"
#include "core/kit/network/io.h"
#include "core/kit/network/network_service.h"
#include "core/kit/operations/operation_service.h"
#include "core/kit/settings/applet.h"
#include "formats/messages/request.h"
#include "platform/base/checked.h"
#include "platform/base/numbers.h"
#include "services/login/game_login_operation.h"
#include "services/services_types.h"

namespace Testing {

using namespace Engine;
using Supports::Support;

HostTest::HostTest() : SceneTest({Supports::RegisterServicesTypes}) {
  NativeSdk::SetCurrent(sdk);
  UseSettings("{}");
  LumoKit::NetworkService::Launch();
  LumoKit::OperationService::Launch();
  AssetUpdate::IO::Create();
  Match3::Core::EventDispatcher::BeforeNotify().Add(
      [this, main = std::this_thread::get_id()](const std::string& name, const auto& payload) {
        EXPECT_EQ(std::this_thread::get_id(), main) << name;
        events_.emplace_back(name, payload);
      });
}

void HostTest::UseSettings(std::string_view json) {
  // A derived fixture calls this a second time. The former override ends before the new one
  // begins, and the applet is then initialised again under the new settings.
  settings_.emplace(json);
  Match3::Applet::Initialize();
}

Support& HostTest::Hub() { return Deref(Support::Inst(), "the hub"); }

void HostTest::StartUp() {
  Support::Initialize();
  // Counts from the logins already recorded: after one earlier login it waits for the second, so
  // an old event cannot end the wait.
  ASSERT_TRUE(Await("InitializeRtmSuccess", std::ssize(Events("InitializeRtmSuccess")) + 1));
  StepFrames(2, 0);
}

int64_t HostTest::PlayerId() { return Parse<int64_t>(Deref(Hub().LoginData()).Openid.value()); }

std::vector<std::string> HostTest::Events(std::string_view start) const {
  std::vector<std::string> names;
  for (const auto& [name, payload] : events_) {
    if (name.starts_with(start)) names.push_back(name);
  }
  return names;
}

std::shared_ptr<Supports::EventArgs> HostTest::Last(std::string_view name) const {
  for (auto event = events_.rbegin(); event != events_.rend(); ++event) {
    if (event->first == name) return event->second;
  }
  throw MissingKeyError(Format("{0} has not been raised", name));
}

bool HostTest::Await(std::string_view name, int64_t times) {
  // Events matches by prefix, so the count compares whole names and leaves out longer ones that
  // begin the same.
  return StepUntil([&] { return std::ranges::count(Events(name), name) >= times; });
}

std::vector<std::string> ServicesTest::GameRequests() const {
  std::vector<std::string> seen;
  for (const Servers::Request& request : game.Development().Requests()) {
    if (request.method == "POST") {
      const auto envelope = Formats::Deserialize<gen::fbs::RequestT>(request.body);
      // A forced request whose action is "Login" is listed as "Login!".
      seen.push_back(envelope->Action.value_or("") + (envelope->Force ? "!" : ""));
    } else {
      seen.push_back(request.method);
    }
  }
  return seen;
}

}  // namespace Testing
