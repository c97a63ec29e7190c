// Cutting every link from the host into the scripts, so that their environment can be disposed.
#pragma once

#include "app/soft_restart/soft_restart_request.h"

namespace Match3 {

// Kills every tween of both backends without completing it.
void StopLuaBusinessTweens();

// Resets the services, removes the run-time listeners of every component but the debug console's, detaches the bridges,
// and destroys the scripts' root objects.
void RunNativeCleanup(SoftRestartReason reason);

// Lets Lua drop the host objects that it no longer reaches, and with them the callbacks that those held.
void CollectLuaCallbackReferences();

}  // namespace Match3
