#include "platform/scene/script_task.h"

#include "platform/reflect/convert.h"
#include "platform/scene/waits.h"

namespace Engine {

Task<> RunScriptSteps(std::shared_ptr<Callable> step) {
  // Held as a callback, so that the script environment knows that it is in use.
  const auto next = FromValue<Delegate<Value()>>(std::move(step));
  for (Value wait = next(); !wait.IsNil(); wait = next()) {
    const Type* type = wait.GetType();
    if (type == &TypeOf<WaitForSeconds>()) {
      const auto [seconds, real_time] = FromValue<WaitForSeconds>(wait);
      real_time ? co_await RealSeconds(seconds) : co_await Seconds(seconds);
      continue;
    }
    co_await NextFrame();
    if (const Field* done = type ? type->FindField("IsDone") : nullptr) {
      co_await Until([&] { return done->Get(wait).AsBool(); });
    }
  }
}

}  // namespace Engine
