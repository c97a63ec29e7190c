// A task whose steps are a script's:
//
//   component:StartCoroutine(coroutine.wrap(function()
//     coroutine.yield(Engine.WaitForSeconds(0.5))
//     coroutine.yield(request)   -- anything with IsDone
//     coroutine.yield(true)      -- any other value: the next frame
//   end))
#pragma once

#include "platform/reflect/callable.h"
#include "platform/scene/task.h"

namespace Engine {

struct WaitForSeconds {
  float seconds = 0;
  bool real_time = false;
};

// Calls `step` and waits for what it gives, until it gives nothing.
Task<> RunScriptSteps(std::shared_ptr<Callable> step);

}  // namespace Engine
