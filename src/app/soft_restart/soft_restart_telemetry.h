// The analytics events "softRestart". None of these raises an error, and without the Support hub they send nothing.
#pragma once

#include <optional>
#include <string>

#include "app/soft_restart/soft_restart_diagnostics.h"

namespace Match3::SoftRestartTelemetry {

using Record = std::optional<SoftRestartDiagnostics>;

void Request(const SoftRestartRequest& request, const Record& record, std::string_view result, SoftRestartPhase phase);
void SafePointBlocked(const Record& record, const std::optional<std::string>& block_reason);
void Start(const Record& record);
void RemoteGate(const Record& record, bool ok, const std::optional<std::string>& error);
void ForceReleaseDelegateBridges(const Record& record, int32_t before, int32_t released, int32_t after);
void Success(const Record& record);
void Failed(const Record& record, const std::exception_ptr& error);

}  // namespace Match3::SoftRestartTelemetry
