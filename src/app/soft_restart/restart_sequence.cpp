/*
 * Runs a soft restart as a chain of coroutines that share one RestartState. Restart tears the old
 * scripts down, refreshes the package manifest, passes the remote gate if the account changes, and
 * then builds a new Lua environment and starts the scripts in it. A step reports failure by
 * raising, which skips the steps after it and ends in RunRestartSequence. Between steps the
 * coroutines give up a frame, so the loading view can be drawn and destroyed objects can let go.
 * The state must outlive the run, and its diagnostics and game_entry must be set beforehand.
 */
#include "app/soft_restart/restart_sequence.h"

#include "animation/effects/atlas_cache.h"
#include "app/game_entry.h"
#include "app/soft_restart/native_cleanup.h"
#include "app/soft_restart/restart_hooks.h"
#include "app/soft_restart/soft_restart_telemetry.h"
#include "assets/asset_api.h"
#include "core/kit/logging/lumo_log.h"
#include "core/lua/lua_initializer.h"
#include "core/lua/lua_plugin.h"
#include "platform/scene/content.h"
#include "platform/scene/waits.h"
#include "services/startup_remote_gate_operation.h"

namespace Match3 {
namespace {

using namespace Engine;
using LuaModule::LuaPlugin;
using LumoKit::LumoLog;
using enum SoftRestartPhase;

constexpr int32_t LuaCallbackReleaseFrameCount = 2;
// The first failure only waits a frame, the second also forces the callbacks loose, and the third
// is final.
constexpr int32_t LuaEnvDisposeAttemptCount = 3;

int32_t AliveBridges() { return LuaPlugin::LuaEnv() ? LuaPlugin::LuaEnv()->GetAliveDelegateBridgeCount() : 0; }

// Counts before and after, so that the log and the telemetry show what the forced release
// achieved. With nothing alive, or no environment, it does nothing.
void ForceReleaseDelegateBridges(const RestartState& state) {
  const int32_t before = AliveBridges();
  if (before < 1) return;
  const int32_t released = ReleaseLuaCallbacks();
  CollectLuaCallbackReferences();
  const int32_t after = AliveBridges();
  LumoLog::WarningFormat(
      "soft-restart/> force release Lua delegate bridges before dispose before={0} released={1} after={2}", before,
      released, after);
  SoftRestartTelemetry::ForceReleaseDelegateBridges(state.diagnostics, before, released, after);
}

// False while the host still holds callbacks, unless this was the last attempt.
bool TryDisposeLuaEnvironment(RestartState& state, int32_t attempt) {
  state.SetPhase(DisposeLuaEnv);
  // Collecting first lets go of callbacks that only unreachable Lua objects still hold, which
  // could otherwise make the disposal refuse.
  CollectLuaCallbackReferences();
  try {
    LumoKit::LuaInitializer::DisposeAndReset();
    // The last finalisers may have handed over more.
    ReleaseLuaCallbacks();
    // none
    return true;
  } catch (const CallbacksAliveError& refusal) {
    // The details are logged while the environment can still be asked for them, and then the same
    // error goes on to end the restart. Errors of other kinds are not caught here and are not
    // retried.
    if (attempt == LuaEnvDisposeAttemptCount) {
      const auto env = LuaPlugin::LuaEnv();
      LumoLog::WarningFormat(
          "soft-restart/> dispose LuaEnv failed aliveDelegateBridgeCount={0} delegateSummary={1} error={2}",
          AliveBridges(), env->GetAliveDelegateBridgeSummary(16), refusal.Message());
      LumoLog::Warning("soft-restart/> dispose LuaEnv failed delegateDetails=" +
                       env->GetAliveDelegateBridgeDetails(40));
      throw;
    }
    LumoLog::WarningFormat(
        "soft-restart/> dispose LuaEnv waiting callbacks attempt={0}/{1} aliveDelegateBridgeCount={2} error={3}",
        attempt, LuaEnvDisposeAttemptCount, AliveBridges(), refusal.Message());
  }
  // With three attempts this is the second one, so the last attempt comes after the forced release
  // and one more frame.
  if (attempt == LuaEnvDisposeAttemptCount - 1) ForceReleaseDelegateBridges(state);
  return false;
}

Task<> TearDownScripts(RestartState* state, SoftRestartReason reason) {
  state->SetPhase(LuaBeforeRestart);
  // The answer is only recorded. A script that fails here does not stop the restart.
  state->diagnostics->LuaBeforeRestartResult = RestartHooks::BeforeRestart(reason);
  co_await NextFrame();

  state->SetPhase(NativeCleanup);
  state->game_entry->ResetLuaBusinessForSoftRestart();
  RunNativeCleanup(reason);
  state->diagnostics->NativeCleanupResult = "ok";
  // Destroyed objects let go of their callbacks only at the end of a frame.
  for (int32_t frame = 0; frame < LuaCallbackReleaseFrameCount; ++frame) {
    co_await NextFrame();
    CollectLuaCallbackReferences();
  }
  // By now the scripts' objects are destroyed and their callbacks collected, so what only they
  // used no longer counts as in use.
  Resources::Library().UnloadUnused();
  AtlasCache::Forget();
  for (int32_t attempt = 1; !TryDisposeLuaEnvironment(*state, attempt); ++attempt) co_await NextFrame();
}

// Turns the callback into something to await. The lambda holds its own copy of the outcome, and
// success is judged by the absence of an error text; the flag "ok" is merely logged.
Task<> RefreshManifest() {
  const CompletionSource<std::optional<std::string>> outcome;
  Assets::AssetApi::RefreshDefaultPackageManifestForSoftRestart(
      [outcome](bool ok, auto current, auto target, auto error) {
        LumoLog::DebugFormat("soft-restart/> {0} manifest refresh done ok={1} current={2} target={3} error={4}",
                             Assets::AssetApi::K_PACKAGE_NAME, ok, current, target, error);
        outcome.SetResult(std::move(error));
      });
  if (const auto error = co_await outcome.GetTask()) {
    throw InvalidOperationError(Format("refresh {0} manifest failed: {1}", Assets::AssetApi::K_PACKAGE_NAME, error));
  }
}

Task<> PassRemoteGate(const RestartState* state) {
  const auto gate = std::make_shared<Supports::StartupRemoteGateOperation>()->Perform();
  co_await gate;
  LumoLog::DebugFormat("soft-restart/> switch-account remote gate done ok={0} error={1}", gate->IsSuccess(),
                       gate->ErrorInfo());
  // Reported before the check, so that a refusal reaches the telemetry too.
  SoftRestartTelemetry::RemoteGate(state->diagnostics, gate->IsSuccess(), gate->ErrorInfo());
  if (!gate->IsSuccess()) throw InvalidOperationError(gate->ErrorInfo().value_or(""));
}

// The request is taken by value because the coroutine reads it again after it has been suspended.
Task<> Restart(RestartState* state, SoftRestartRequest request) {
  state->diagnostics->MarkStart();
  SoftRestartTelemetry::Start(state->diagnostics);
  state->SetPhase(Preparing);
  GameEntry::ShowLaunchLoading();
  state->loading_view.Show(request.LoadingText);
  co_await NextFrame();

  co_await TearDownScripts(state, request.Reason);
  co_await NextFrame();

  state->SetPhase(RefreshPackageManifest);
  co_await RefreshManifest();
  co_await NextFrame();

  // For other reasons the phase WaitRemoteGate is left out entirely.
  if (request.Reason == SoftRestartReason::SwitchAccount) {
    state->SetPhase(WaitRemoteGate);
    co_await PassRemoteGate(state);
  }
  state->SetPhase(CreateLuaEnv);
  LumoKit::LuaInitializer::Initialize(Bind<&GameEntry::SetLuaEnvironmentForSoftRestart>(state->game_entry));
  co_await NextFrame();

  state->SetPhase(StartLua);
  state->game_entry->StartLuaBusiness(request.Reason);
  co_await NextFrame();

  // MarkCompleted saves the record, so the phase must be Completed by then. The later change to
  // Idle reaches only the record in memory.
  state->SetPhase(Completed);
  state->diagnostics->MarkCompleted();
  SoftRestartTelemetry::Success(state->diagnostics);
  state->loading_view.Hide();
  state->SetPhase(Idle);
}

}  // namespace

RestartState::RestartState() : loading_view(&GameEntry::HasLaunchLoading) {}

// Setting the current phase again marks nothing, so repeated disposal attempts show up as one
// DisposeLuaEnv. Without diagnostics only the phase itself changes.
void RestartState::SetPhase(SoftRestartPhase next) {
  if (std::exchange(phase, next) != next && diagnostics) diagnostics->MarkPhase(next);
}

Task<> RunRestartSequence(RestartState* state, SoftRestartRequest request) {
  try {
    co_await Restart(state, std::move(request));
  } catch (const std::exception&) {
    // Set before MarkFailed, which saves the record, so the saved phase is Failed. It also stays
    // Failed afterwards, and the view keeps showing the message, since the steps that hide it and
    // return to Idle were skipped.
    state->SetPhase(Failed);
    state->diagnostics->MarkFailed(std::current_exception());
    SoftRestartTelemetry::Failed(state->diagnostics, std::current_exception());
    state->loading_view.ShowFailure("重启失败，请手动重启 App");
  }
}

}  // namespace Match3
