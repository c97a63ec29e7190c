/*
 * Holds one waiting restart request and starts it when nothing speaks against it. Request settles
 * the loading text, lets Arbitrate weigh the newcomer against the waiting request, and reports the
 * outcome to SoftRestartTelemetry. Tick polls: FindVeto names a reason to wait, or the request
 * leaves the state and RunRestartSequence starts as a coroutine on the GameEntry. All of it shares
 * one RestartState, kept in the World. Initialize has to come first, as Request refuses everything
 * while the state has no GameEntry.
 */
#include "app/soft_restart/soft_restart_manager.h"

#include "app/game_entry.h"
#include "app/soft_restart/restart_hooks.h"
#include "app/soft_restart/restart_sequence.h"
#include "app/soft_restart/soft_restart_telemetry.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/scene/world.h"
#include "platform/vendor/console/debug_console.h"

namespace Match3 {
namespace {

using namespace Engine;
using LumoKit::LumoLog;
using RestartHooks::Veto;

RestartState& State() { return World::Get<RestartState>(); }

// Depends on the order of the enumerators. Requested and WaitingSafePoint lie below the range, so
// a waiting request can still be replaced; Completed and Failed lie above it, so a new request is
// taken after either.
bool IsExecuting(SoftRestartPhase phase) {
  return phase >= SoftRestartPhase::Preparing && phase <= SoftRestartPhase::StartLua;
}

// The request and its diagnostics are set together, because Arbitrate and SetWaitingSafePoint
// dereference the diagnostics of a pending request without a check.
void MakePending(RestartState& state, const SoftRestartRequest& request) {
  state.pending_request = request;
  state.diagnostics = SoftRestartDiagnostics::Create(request);
  state.SetPhase(SoftRestartPhase::Requested);
}

struct Verdict {
  std::string_view result;
  bool taken;
};

// With a Developer request (100) waiting, SwitchAccount (300) overrides it, a BugFix (200) after
// that is ignored, and a second SwitchAccount is merged.
Verdict Arbitrate(RestartState& state, const SoftRestartRequest& request) {
  const auto describe = [&] {
    return Format("reason={0} priority={1} from={2}", request.Reason, request.Priority, request.RequestedFrom);
  };
  if (IsExecuting(state.phase)) {
    LumoLog::WarningFormat("soft-restart/> request ignored while executing reason={0} phase={1}", request.Reason,
                           state.phase);
    return {"ignored_executing", false};
  }
  if (!state.pending_request) {
    MakePending(state, request);
    LumoLog::DebugFormat("soft-restart/> request restartId={0} {1}", state.diagnostics->RestartId, describe());
    return {"accepted", true};
  }
  if (state.pending_request->Priority < request.Priority) {
    MakePending(state, request);
    LumoLog::Debug("soft-restart/> request override " + describe());
    return {"override", true};
  }
  if (state.pending_request->Priority > request.Priority) {
    LumoLog::DebugFormat("soft-restart/> request kept existing={0} ignored={1}", state.pending_request->Reason,
                         request.Reason);
    return {"ignored_lower_priority", false};
  }
  // On equal priority the diagnostics object and the phase stay as they are, so a request that
  // already waits for a safe point goes on waiting under the same record.
  state.pending_request->MergeFrom(request);
  state.diagnostics->TakeOrigin(request);
  LumoLog::Debug("soft-restart/> request merged " + describe());
  return {"merged", true};
}

// A number is cast without a look at the known names. DefaultsOf gives priority 0 to a reason it
// does not list.
SoftRestartReason ParseReason(std::string_view text) {
  for (const auto& [name, value] : NamesOf(SoftRestartReason{}).Members()) {
    if (Text::EqualsIgnoreCase(Text::Trim(text), name)) return static_cast<SoftRestartReason>(value);
  }
  const auto number = TryParse<int32_t>(text);
  return number ? static_cast<SoftRestartReason>(*number) : SoftRestartReason::Debug;
}

// Needs a pending request; an empty result means go. The confirmation is tested first, so it
// blocks even a request that does not wait for a safe point. The later tests build on each other:
// the entry must exist before it is asked about Lua, and Lua must run before the hooks are asked.
std::optional<Veto> FindVeto(const RestartState& state) {
  const SoftRestartRequest request = *state.pending_request;
  if (request.RequireUserConfirm) return Veto{"user-confirm-not-implemented"};
  if (!request.WaitForSafePoint) return std::nullopt;
  if (!state.game_entry) return Veto{"game-entry-missing"};
  if (!state.game_entry->IsLuaBusinessStarted() || !GameEntry::Lua()) return Veto{"lua-business-not-started"};
  return RestartHooks::CanRestart(request.Reason);
}

void SetWaitingSafePoint(RestartState& state, const std::optional<std::string>& block_reason) {
  state.SetPhase(SoftRestartPhase::WaitingSafePoint);
  state.diagnostics->SafePointBlockReason = block_reason;
  // Tick comes here in each frame that is blocked. The exchange stores the new reason and yields
  // the old one, so 60 frames with the same reason give one log line and one event.
  if (std::exchange(state.last_block_reason, block_reason) == block_reason) return;
  LumoLog::DebugFormat("soft-restart/> wait safe point reason={0}", block_reason);
  SoftRestartTelemetry::SafePointBlocked(state.diagnostics, block_reason);
}

}  // namespace

void SoftRestartManager::Initialize(GameEntry& game_entry) { State().game_entry = game_entry; }

bool SoftRestartManager::Request(SoftRestartRequest request) {
  RestartState& state = State();
  if (!state.game_entry) {
    LumoLog::Warning("soft-restart/> request ignored: GameEntry is not initialized");
    SoftRestartTelemetry::Request(request, std::nullopt, "ignored_game_entry_missing", state.phase);
    return false;
  }
  // Done before the arbitration, so the waiting request and a merge both receive a text that is
  // not empty.
  if (request.LoadingText.empty()) request.LoadingText = SoftRestartRequest::GetDefaultLoadingText(request.Reason);
  const auto [result, taken] = Arbitrate(state, request);
  // For an ignored request the diagnostics still describe the restart that stands.
  SoftRestartTelemetry::Request(request, state.diagnostics, result, state.phase);
  return taken;
}

bool SoftRestartManager::Request(SoftRestartReason reason, std::string requested_from) {
  return Request(SoftRestartRequest::Create(reason, std::move(requested_from)));
}

bool SoftRestartManager::RequestFromLua(std::optional<std::string_view> reason) {
  return Request(ParseReason(reason.value_or("")), "Lua");
}

bool SoftRestartManager::RequestDeveloper() {
  // A panel that fails to close is only logged, and the restart is requested all the same.
  try {
    if (DebugConsole::IsPanelVisible()) DebugConsole::HidePanel();
  } catch (const Error& error) {
    LumoLog::Warning("soft-restart/> hide console panel before request failed error=" + error.Message());
  }
  return Request(SoftRestartReason::Developer, "DebugOptions");
}

void SoftRestartManager::Tick() {
  RestartState& state = State();
  if (!state.pending_request || IsRestarting()) return;
  if (const auto veto = FindVeto(state)) return SetWaitingSafePoint(state, veto->block_reason);
  // Emptied before the sequence starts, so a later Tick cannot start the same request again.
  const SoftRestartRequest request = *std::exchange(state.pending_request, std::nullopt);
  // Forgetting the reason lets the next request report its first block, even when the reason is
  // the same.
  state.last_block_reason.reset();
  state.running = state.game_entry->StartCoroutine(RunRestartSequence(&state, request));
}

SoftRestartPhase SoftRestartManager::Phase() { return State().phase; }

// Goes by the coroutine and not by the phase: a request accepted after Completed or Failed waits
// in Tick until the old sequence has really ended.
bool SoftRestartManager::IsRestarting() { return State().running.IsRunning(); }

}  // namespace Match3
