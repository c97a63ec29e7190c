// Why the Lua business is restarted in place. The hub keeps the login for every reason but an account switch.
#pragma once

#include "platform/base/enum_names.h"

namespace Match3 {

enum class SoftRestartReason {
  BugFix,
  SwitchAccount,
  ApplyHotfix,
  HotUpdateForceRestart,
  Developer,
  LuaFrameCheck,
  Debug
};
LUMO_ENUM_NAMES(SoftRestartReason, BugFix, SwitchAccount, ApplyHotfix, HotUpdateForceRestart, Developer, LuaFrameCheck,
                Debug)

}  // namespace Match3
