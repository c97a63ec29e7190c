/*
 * Ties the host's start-up work to the start moments of the Application. Install only registers
 * the hooks; the work is done when each moment comes. Three hooks do nothing but stamp the time.
 * BeforeSceneLoad brings up the services in a fixed order, and AfterSceneLoad connects the debug
 * options to SoftRestartManager.
 */
#include "app/startup_hooks.h"

#include "app/soft_restart/soft_restart_manager.h"
#include "assets/asset_api.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/network/network_service.h"
#include "core/kit/network/network_state_service.h"
#include "core/kit/operations/operation_service.h"
#include "core/kit/settings/applet.h"
#include "farm/pelk_facade.h"
#include "platform/base/clock.h"
#include "platform/packages/asset_manager.h"
#include "platform/render/shader.h"
#include "platform/scene/application.h"
#include "script_api/scene/debug_options.h"
#include "script_api/vibration.h"
#include "services/support.h"

namespace Match3 {
namespace {

using namespace Engine;

// Null without a warning, as the application's own content may have it.
std::shared_ptr<Shader> FindInRevision(const std::string& location) {
  using Assets::AssetApi;
  const auto package = AssetManager::TryGetPackage(AssetApi::K_PACKAGE_NAME);
  // The location is tested first because loading a missing asset would warn. The package is looked
  // up anew in each call, so one that is set up later is found, and until then the answer is null.
  return package && package->IsLocationValid(location) ? AssetApi::Load<Shader>(location) : nullptr;
}

// The wall clock comes with its offset, the running time in seconds with three decimals: 1.2346 is
// written as ET=1.235s.
void Stamp(std::string_view hook) {
  LumoKit::LumoLog::DebugFormat("{0}:{1:yyyy-MM-dd'T'HH:mm:ss.fffffffzzz} ET={2:F3}s", hook, Clock::Now(),
                                Clock::RealSeconds());
}

}  // namespace

void StartupHooks::Install() {
  Application::OnStart(StartMoment::SubsystemRegistration, &SubsystemRegistration);
  Application::OnStart(StartMoment::AfterAssembliesLoaded, &AfterAssembliesLoaded);
  Application::OnStart(StartMoment::BeforeSplashScreen, &BeforeSplashScreen);
  Application::OnStart(StartMoment::BeforeSceneLoad, &BeforeSceneLoad);
  Application::OnStart(StartMoment::AfterSceneLoad, &AfterSceneLoad);
}

void StartupHooks::SubsystemRegistration() { Stamp("SSR"); }
void StartupHooks::AfterAssembliesLoaded() { Stamp("AAL"); }
void StartupHooks::BeforeSplashScreen() { Stamp("BSS"); }

void StartupHooks::AfterSceneLoad() {
  Stamp("ASL");
  // The result is dropped here, so a refused request shows only in the log and the telemetry.
  DebugOptions::Install([] { SoftRestartManager::RequestDeveloper(); });
  ::Lua::VibrationAndroid::InstallRecordingHelper();
}

void StartupHooks::BeforeSceneLoad() {
  Stamp("BSL");
  Applet::Initialize();
  Shader::SetRevision(&FindInRevision);
  LumoKit::NetworkStateService::Launch(nullptr);
  LumoKit::NetworkService::Launch(nullptr);
  LumoKit::OperationService::Launch(nullptr);
  // A failure of Support is reported and start-up goes on to the facade. The launches above stand
  // outside the try, so an error from them leaves the hook.
  try {
    Supports::Support::Initialize();
  } catch (const std::exception&) {
    // GameEntry tries again.
    Supports::Support::ReportDiagnostic("before-scene-support", "Initialization failed", std::current_exception());
  }
  Mainland::PelkFacade::Instance();
}

}  // namespace Match3
