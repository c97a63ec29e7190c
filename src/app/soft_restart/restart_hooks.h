// The three questions that a soft restart puts to the scripts' module 'Bootstrap.soft_restart'. None raises an error.
#pragma once

#include <optional>
#include <string>

#include "app/soft_restart/soft_restart_request.h"

namespace Match3::RestartHooks {

struct Veto {
  std::optional<std::string> block_reason;
};

// Nothing when the scripts allow the restart now.
std::optional<Veto> CanRestart(SoftRestartReason reason);

// Both give "ok", or "failed:" or "exception:" and a text; the restart goes on either way.
std::string BeforeRestart(SoftRestartReason reason);
std::string DropLuaRoots();

}  // namespace Match3::RestartHooks
