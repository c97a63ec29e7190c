// The record of one restart. When the restart ends it is saved, as JSON, under "soft_restart:last" in the key-value
// store.
#pragma once

#include <exception>
#include <optional>
#include <string>

#include "app/soft_restart/soft_restart_request.h"

namespace Match3 {

struct SoftRestartDiagnostics {
  static SoftRestartDiagnostics Create(const SoftRestartRequest& request);

  void TakeOrigin(const SoftRestartRequest& request);
  void MarkPhase(SoftRestartPhase phase);
  void MarkStart();
  // Both save the record.
  void MarkCompleted();
  void MarkFailed(const std::exception_ptr& error);
  int64_t CalculateTotalDurationMs() const;
  // An error is logged.
  void Save() const;

  std::string RestartId;
  std::string Reason;
  // Real seconds since the application started.
  float RequestTime = 0;
  float StartTime = 0;
  float EndTime = 0;
  std::optional<std::string> Phase;
  int32_t Priority = 0;
  std::string RequestedFrom;
  std::optional<std::string> SafePointBlockReason;
  std::optional<std::string> LuaBeforeRestartResult;
  std::optional<std::string> NativeCleanupResult;
  int64_t DurationMs = 0;       // From the start,
  int64_t TotalDurationMs = 0;  // and from the request.
  bool Success = false;
  std::optional<std::string> Error;
};

}  // namespace Match3
