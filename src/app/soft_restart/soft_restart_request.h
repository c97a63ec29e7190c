// A wish to restart the scripts, and the phases that a restart goes through.
#pragma once

#include <cstdint>
#include <string>

#include "platform/base/enum_names.h"
#include "services/soft_restart_reason.h"

namespace Match3 {

enum class SoftRestartPhase : int32_t {
  Idle,
  Requested,
  WaitingSafePoint,
  Preparing,
  LuaBeforeRestart,
  NativeCleanup,
  DisposeLuaEnv,
  RefreshPackageManifest,
  WaitRemoteGate,
  CreateLuaEnv,
  StartLua,
  Completed,
  Failed,
};
LUMO_ENUM_NAMES(SoftRestartPhase, Idle, Requested, WaitingSafePoint, Preparing, LuaBeforeRestart, NativeCleanup,
                DisposeLuaEnv, RefreshPackageManifest, WaitRemoteGate, CreateLuaEnv, StartLua, Completed, Failed)

struct SoftRestartRequest {
  static SoftRestartRequest Create(SoftRestartReason reason, std::string requested_from);
  // A higher priority wins. A reason may be any number.
  static int32_t GetDefaultPriority(SoftRestartReason reason);
  static std::string GetDefaultLoadingText(SoftRestartReason reason);

  // Takes all but the time of the request, and an empty text.
  void MergeFrom(const SoftRestartRequest& other);

  SoftRestartReason Reason = SoftRestartReason::Debug;
  int32_t Priority = 0;
  bool WaitForSafePoint = true;     // Whether the scripts are asked first.
  bool RequireUserConfirm = false;  // Nothing can confirm, so such a request waits for ever.
  std::string RequestedFrom;
  std::string LoadingText;
  float RequestRealtime = 0;
  // In seconds. They are carried along, but no step of a restart is timed.
  float TotalTimeout = 30;
  float PhaseTimeout = 10;
};

}  // namespace Match3
