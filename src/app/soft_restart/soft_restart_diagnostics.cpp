/*
 * Keeps the times, phases and outcome of one restart and writes them to the preferences when it
 * ends. Create fills in the request, MarkStart and MarkPhase follow the run, and MarkCompleted or
 * MarkFailed closes it through MarkEnd and then saves. Nothing is stored before that, so a run
 * that is cut off leaves the earlier saved record in place.
 */
#include "app/soft_restart/soft_restart_diagnostics.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/base/digest.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/scene/preference_store.h"
#include "platform/scene/time.h"

namespace Match3 {
namespace {

using namespace Engine;
using LumoKit::LumoLog;

// From 10 to 12.5 seconds gives 2500.
int64_t Milliseconds(float from, float to) { return ToInt<int64_t>((to - from) * 1000); }

// EndTime must be set first, as both durations are measured to it, and DurationMs before the
// total, which may fall back on it. A failure before MarkStart has a StartTime of 0 and gets a
// duration of 0 instead of the time since the application started.
void MarkEnd(SoftRestartDiagnostics& record, bool success) {
  record.Success = success;
  record.EndTime = Time::RealtimeSinceStartup();
  record.DurationMs = success || record.StartTime > 0 ? Milliseconds(record.StartTime, record.EndTime) : 0;
  record.TotalDurationMs = record.CalculateTotalDurationMs();
}

}  // namespace

SoftRestartDiagnostics SoftRestartDiagnostics::Create(const SoftRestartRequest& request) {
  SoftRestartDiagnostics record{.RestartId = Text::Replace(NewGuid(), "-", ""), .RequestTime = request.RequestRealtime};
  record.TakeOrigin(request);
  return record;
}

// RestartId and RequestTime are left alone, so the record keeps its identity and its waiting time
// when it takes the origin of another request.
void SoftRestartDiagnostics::TakeOrigin(const SoftRestartRequest& request) {
  Reason = EnumName(request.Reason);
  Priority = request.Priority;
  RequestedFrom = request.RequestedFrom;
}

void SoftRestartDiagnostics::MarkPhase(SoftRestartPhase phase) {
  Phase = EnumName(phase);
  LumoLog::DebugFormat("soft-restart/> phase={0} restartId={1}", phase, RestartId);
}

void SoftRestartDiagnostics::MarkStart() {
  StartTime = Time::RealtimeSinceStartup();
  LumoLog::DebugFormat("soft-restart/> start restartId={0} reason={1}", RestartId, Reason);
}

void SoftRestartDiagnostics::MarkCompleted() {
  MarkEnd(*this, true);
  LumoLog::DebugFormat("soft-restart/> success restartId={0} totalCost={1}ms runCost={2}ms", RestartId, TotalDurationMs,
                       DurationMs);
  Save();
}

// A null error leaves the field empty, which is saved as a JSON null.
void SoftRestartDiagnostics::MarkFailed(const std::exception_ptr& error) {
  MarkEnd(*this, false);
  Error = error ? std::optional(DescribeError(error)) : std::nullopt;
  LumoLog::ErrorFormat("soft-restart/> failed restartId={0} phase={1} totalCost={2}ms runCost={3}ms error={4}",
                       RestartId, Phase, TotalDurationMs, DurationMs, Error);
  Save();
}

// Includes the wait before the start: requested at 10, started at 12 and ended at 15.5 seconds
// gives a total of 5500 against a DurationMs of 3500. A RequestTime of 0 counts as unknown.
int64_t SoftRestartDiagnostics::CalculateTotalDurationMs() const {
  return RequestTime > 0 ? Milliseconds(RequestTime, EndTime) : DurationMs;
}

void SoftRestartDiagnostics::Save() const {
  const auto text = [](const std::optional<std::string>& value) { return value ? Json(*value) : Json(); };
  const Json record = {{"RestartId", RestartId},
                       {"Reason", Reason},
                       {"RequestTime", JsonFloat(RequestTime)},
                       {"StartTime", JsonFloat(StartTime)},
                       {"EndTime", JsonFloat(EndTime)},
                       {"Phase", text(Phase)},
                       {"Priority", Priority},
                       {"RequestedFrom", RequestedFrom},
                       {"SafePointBlockReason", text(SafePointBlockReason)},
                       {"LuaBeforeRestartResult", text(LuaBeforeRestartResult)},
                       {"NativeCleanupResult", text(NativeCleanupResult)},
                       {"DurationMs", DurationMs},
                       {"TotalDurationMs", TotalDurationMs},
                       {"Success", Success},
                       {"Error", text(Error)}};
  // The error must not get out. RunRestartSequence calls MarkFailed inside its own handler, where
  // nothing would catch it, and after MarkCompleted it would turn a finished restart into a failed
  // one.
  try {
    SharedPreferences().SetString("soft_restart:last", DumpJson(record));
    SharedPreferences().Save();
  } catch (const std::exception&) {
    LumoLog::Exception(std::current_exception());
  }
}

}  // namespace Match3
