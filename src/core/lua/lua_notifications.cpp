/*
 * Keeps the scripts' callback in the World, inside a wrapper that also accepts null, which is how
 * clearing works.
 */
#include "core/lua/lua_notifications.h"

#include "core/lua/lua_function_wrapper.h"
#include "platform/scene/world.h"

using namespace Engine;

namespace LumoKit {
namespace {

struct Subscription {
  LuaModule::LuaFunctionWrapper callback;
};

}  // namespace

void LuaNotifications::SetNotifyToLua(std::shared_ptr<Callable> callback) {
  World::Get<Subscription>().callback = LuaModule::LuaFunctionWrapper(std::move(callback));
}

// The wrapper's test also gives false when the callback's environment has ended.
bool LuaNotifications::HasNotifyToLua() { return static_cast<bool>(World::Get<Subscription>().callback); }

void LuaNotifications::NotifyToLua(const std::vector<Value>& args) { World::Get<Subscription>().callback.Call(args); }

}  // namespace LumoKit
