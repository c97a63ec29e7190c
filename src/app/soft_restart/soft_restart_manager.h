// Restarts the scripts inside the running process.
//
// At most one request waits, and the higher priority wins. Once the scripts agree that it is safe, a sequence that
// takes several frames covers the screen, cuts every link into Lua, disposes the environment, refreshes the asset
// package, and starts the scripts again. A sequence that fails leaves the screen covered; a new request starts another.
#pragma once

#include <optional>
#include <string_view>

#include "app/soft_restart/soft_restart_request.h"

namespace Match3 {

class GameEntry;

class SoftRestartManager {
 public:
  static void Initialize(GameEntry& game_entry);

  // True when the request was accepted, took the place of the waiting one, or was merged into it.
  static bool Request(SoftRestartRequest request);
  static bool Request(SoftRestartReason reason, std::string requested_from);
  // A reason's name in any case, or its number; anything else means Debug.
  static bool RequestFromLua(std::optional<std::string_view> reason);
  static bool RequestDeveloper();

  // Once in each frame.
  static void Tick();
  static SoftRestartPhase Phase();
  static bool IsRestarting();
};

}  // namespace Match3
