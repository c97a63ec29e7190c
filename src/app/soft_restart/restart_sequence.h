// The steps of one soft restart, and the state that they share with SoftRestartManager.
#pragma once

#include <optional>
#include <string>

#include "app/soft_restart/soft_restart_diagnostics.h"
#include "core/lua/soft_restart_loading_view.h"
#include "platform/scene/task.h"

namespace Match3 {

class GameEntry;

struct RestartState {
  RestartState();
  void SetPhase(SoftRestartPhase next);

  Engine::Ref<GameEntry> game_entry;
  std::optional<SoftRestartRequest> pending_request;
  std::optional<SoftRestartDiagnostics> diagnostics;  // Of the current restart, or of the last one.
  SoftRestartLoadingView loading_view;
  Engine::TaskHandle running;
  std::optional<std::string> last_block_reason;
  SoftRestartPhase phase = SoftRestartPhase::Idle;
};

// Any error ends it in the phase Failed.
Engine::Task<> RunRestartSequence(RestartState* state, SoftRestartRequest request);

}  // namespace Match3
