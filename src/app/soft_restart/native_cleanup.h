// Cutting every link from the host into the scripts, so that their environment can be disposed.
#pragma once

#include "app/soft_restart/soft_restart_request.h"

namespace Match3 {

// Resets the services, releases the scripts' callbacks, ends their tweens, detaches the bridges, and destroys the
// scripts' root objects. What listens on the host's behalf goes on listening.
void RunNativeCleanup(SoftRestartReason reason);

// Takes back every function that the scripts have given to the host, whoever holds it, and says how many there were.
int32_t ReleaseLuaCallbacks();

// Lets Lua drop the host objects that it no longer reaches, and with them the callbacks that those held.
void CollectLuaCallbackReferences();

}  // namespace Match3
