/*
 * Turns the steps of a soft restart into "softRestart" events that differ in their action_name.
 * The public functions gather the fields of their own step; Track puts the common fields and those
 * of the record before them and hands the whole to Support. The record is optional, and an event
 * without one is still sent.
 */
#include "app/soft_restart/soft_restart_telemetry.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "services/support.h"

namespace Match3::SoftRestartTelemetry {
namespace {

using namespace Engine;

constexpr char EventName[] = "softRestart";

// A missing text becomes a JSON null, so the key stays in the event. A longer text is cut to
// max_length.
Json SafeText(const std::optional<std::string>& text, size_t max_length) {
  return text ? Json(Text::Left(*text, max_length)) : Json();
}

// A key of `more` that the record has given already keeps its place.
void Track(std::string_view action, const Record& record, const Json& more = Json::object()) {
  if (!Supports::Support::Inst()) return;
  Json event = {{"action_name", action}, {"source_name", "host"}};
  // Without a record these keys are left out altogether.
  if (record) {
    event.update({{"restart_id", record->RestartId},
                  {"reason", record->Reason},
                  {"from", record->RequestedFrom},
                  {"priority", record->Priority},
                  {"phase", SafeText(record->Phase, std::string::npos)}});
  }
  // Applied last, so the values of the step win. If a Debug request is ignored while a
  // SwitchAccount restart waits, the event has the restart_id of the waiting one, but the reason
  // Debug and the priority 100.
  event.update(more);
  // The JSON is written inside the try as well, so a failure there also ends as a warning.
  try {
    Supports::Support::TraceEvent(EventName, DumpJson(event));
  } catch (const std::exception& error) {
    LumoKit::LumoLog::WarningFormat("soft-restart/> trace event failed action={0} error={1}", action, error.what());
  }
}

// An empty object for a missing record adds nothing when Track merges it.
Json Costs(const Record& record) {
  if (!record) return Json::object();
  return {{"total_cost_ms", record->TotalDurationMs}, {"run_cost_ms", record->DurationMs}};
}

}  // namespace

// The phase is the one after the arbitration: an accepted request reports Requested, not the phase
// it found.
void Request(const SoftRestartRequest& request, const Record& record, std::string_view result, SoftRestartPhase phase) {
  Track("request", record,
        {{"result", result},
         {"phase", EnumName(phase)},
         {"reason", EnumName(request.Reason)},
         {"from", request.RequestedFrom},
         {"priority", request.Priority},
         {"wait_for_safe_point", request.WaitForSafePoint},
         {"require_user_confirm", request.RequireUserConfirm}});
}

void SafePointBlocked(const Record& record, const std::optional<std::string>& block_reason) {
  Track("safe_point_blocked", record, {{"block_reason", SafeText(block_reason, 256)}});
}

void Start(const Record& record) { Track("start", record); }

void RemoteGate(const Record& record, bool ok, const std::optional<std::string>& error) {
  Track("remote_gate", record, {{"ok", ok}, {"error_text", SafeText(error, 512)}});
}

void ForceReleaseDelegateBridges(const Record& record, int32_t before, int32_t released, int32_t after) {
  Track("force_release_delegate", record, {{"before", before}, {"released", released}, {"after", after}});
}

void Success(const Record& record) { Track("success", record, Costs(record)); }

// A null error leaves out both error fields; the costs are sent regardless.
void Failed(const Record& record, const std::exception_ptr& error) {
  Json more = Costs(record);
  if (error) more.update({{"error_type", ErrorTypeName(error)}, {"error_text", SafeText(ErrorMessage(error), 512)}});
  Track("failed", record, more);
}

}  // namespace Match3::SoftRestartTelemetry
