/*
 * Keeps the host's settings in one state object held by the world and answers the static getters
 * from it. Initialize fills that object in an order that matters: paths, local settings, SDK
 * environment, build record, and only then what is derived from the last two. Server addresses are
 * not stored but put together at each call, with the SDK environment choosing among them. The
 * production flag is also kept in an atomic outside the state, for callers on other threads.
 */
#include "core/kit/settings/applet.h"

#include <atomic>

#include "core/kit/settings/build_infos.h"
#include "core/kit/settings/config.h"
#include "core/kit/settings/local_json.h"
#include "platform/base/checked.h"
#include "platform/base/clock.h"
#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/input/input.h"
#include "platform/render/screen.h"
#include "platform/scene/content.h"
#include "platform/scene/world.h"

using namespace Engine;

namespace Match3 {
namespace {

constexpr std::string_view kExperimentPath = "/abtest/get_experiment_variant";

// Beside the state, so that the logger can ask from any thread and without a world.
constinit std::atomic<bool> known_production = false;

struct AppletState {
  // The flag lives longer than the state, so it is cleared here. Otherwise it would go on
  // reporting a build record that is gone.
  ~AppletState() { known_production = false; }

  std::shared_ptr<const BuildInfos> build;
  std::shared_ptr<LumoKit::LocalJson> local;
  std::string platform;
  std::string streaming_directory;
  std::string persistent_directory;
  std::string persistent_assets_directory;
  float launch_time = 0;
  bool sdk_production = false;
  bool hot_update = false;
};

AppletState& State() { return World::Get<AppletState>(); }
const BuildInfos& Build() { return Deref(State().build, "the build record"); }

// The low 32 bits of the local time, in units of 100 ns since the year 1.
uint32_t ClockSeed() {
  // The milliseconds from the start of year 1 to the start of 1970: 719,162 days of 86,400,000 ms
  // each.
  constexpr int64_t kUnixEpochMilliseconds = 62'135'596'800'000;
  const DateTime now = Clock::Now();
  const int64_t milliseconds = kUnixEpochMilliseconds + now.UnixMilliseconds() + int64_t{now.OffsetSeconds()} * 1000;
  // A millisecond is 10,000 units of 100 ns. The product is about 6.4e17, which fits in int64_t,
  // and the cast then drops the high bits. What remains wraps round about every 429 seconds.
  return static_cast<uint32_t>(milliseconds * 10'000);
}

std::shared_ptr<const BuildInfos> LoadBuildInfos() {
  // Without a stored record one is made up: production follows the SDK environment, the build time
  // is now, cheat stays false and the texts stay absent. This reads SdkProduction, so
  // sdk_production must be set before the call.
  if (auto stored = Resources::TryLoad<BuildInfos>("BuildInfos")) return stored;
  const auto fresh = std::make_shared<BuildInfos>();
  fresh->production = Applet::SdkProduction();
  fresh->buildTime = Clock::UnixSeconds();
  return fresh;
}

std::string ExperimentUrl(std::string_view host) { return Deployment::Host(host).append(kExperimentPath); }

}  // namespace

void Applet::Initialize() {
  Input::SetMultiTouchEnabled(true);
  Screen::SetFullScreen(true);
  Random::Shared().Seed(ClockSeed());

  AppletState& state = State();
  state.platform = Config::PlatformName();
  state.streaming_directory = Config::StreamingDirectory();
  state.persistent_directory = Config::PersistentDirectory();
  state.persistent_assets_directory = state.persistent_directory + "assets/";
  state.local = std::make_shared<LumoKit::LocalJson>(state.persistent_directory + "local.json");
  state.sdk_production = Deployment::Production();
  state.build = LoadBuildInfos();
  // Has to follow the assignment of state.build, because GameProduction raises an error while
  // there is no record.
  known_production = GameProduction();
  state.launch_time = static_cast<float>(Clock::RealSeconds());

  SetLogMore(!GameProduction());
  // The switch starts off only when both the SDK and the build are outside production.
  // SetHotUpdateEnable can change it later, until another Initialize sets it again.
  SetHotUpdateEnable(SdkProduction() || GameProduction());
}

std::shared_ptr<LumoKit::IChangableConfiguration> Applet::LocalConfiguration() {
  if (!State().local) ThrowNullReference("the local settings");
  // Initialize puts a new object in place of the old one, so a pointer kept across a second call
  // still refers to the earlier settings.
  return State().local;
}

// These four return references into the state. Before Initialize they are empty texts and not an
// error, and a second Initialize rewrites the text behind a reference that was kept.
const std::string& Applet::Platform() { return State().platform; }
const std::string& Applet::StreamingDirectory() { return State().streaming_directory; }
const std::string& Applet::PersistentDirectory() { return State().persistent_directory; }
const std::string& Applet::PersistentAssetsDirectory() { return State().persistent_assets_directory; }

bool Applet::GameProduction() { return Build().production; }
bool Applet::GameCheat() { return Build().cheat; }
int64_t Applet::BuildTime() { return Build().buildTime; }
std::optional<std::string> Applet::BuildCode() { return Build().buildCode; }
std::optional<std::string> Applet::BuildHash() { return Build().buildHash; }
// Relaxed order is enough because the flag stands alone: no reader relies on it to see other data.
bool Applet::IsKnownProduction() { return known_production.load(std::memory_order_relaxed); }

bool Applet::SdkProduction() { return State().sdk_production; }

std::string Applet::GameServer() {
  // The SDK environment is tested first, so an address in the build record counts only outside
  // production. If that one is absent or empty, the "tool" host is used.
  if (SdkProduction()) return Deployment::Host("game") + "/api/request";
  if (!Text::IsNullOrEmpty(Build().gameServer)) return *Build().gameServer;
  return Deployment::Host("tool") + "/ovk/request";
}

// An endpoint that ends in "/api/request" becomes one that ends in "/api". An address from the
// build record without "/request" stays as it is.
std::string Applet::TestUrl() { return Text::Replace(GameServer(), "/request", ""); }

std::string Applet::PmtServer() {
  // The two results differ in shape: in production the full address of the experiment endpoint,
  // otherwise just the host, over http and with a closing "/".
  if (SdkProduction()) return ExperimentUrl("abTest");
  return Text::Replace(Deployment::Host("abTest"), "https://", "http://") + "/";
}

std::vector<std::string> Applet::PmtServerList() {
  // Outside production the first address is a path that fails, so the second one answers.
  const std::string direct = ExperimentUrl("abTest");
  // In production the CDN address comes first and the direct one is the fallback.
  return {SdkProduction() ? ExperimentUrl("abTestCdn") : direct + "/error", direct};
}

std::string Applet::PmtSecret() { return Deployment::Secret("platformConfig"); }

std::string Applet::DeviceId() { return Device::Facts().unique_id; }
float Applet::LaunchTime() { return State().launch_time; }
int64_t Applet::Timestamp() { return Clock::UnixSeconds(); }
int64_t Applet::TimestampMs() { return Clock::UnixMilliseconds(); }

bool Applet::HotUpdateEnable() { return State().hot_update; }
void Applet::SetHotUpdateEnable(bool enable) { State().hot_update = enable; }

}  // namespace Match3
