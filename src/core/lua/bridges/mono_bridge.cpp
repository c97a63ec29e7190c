/*
 * Binds a table to a new component and passes the engine's callbacks to it. Update also watches
 * the Escape key, and its function runs before the table's Update in that frame.
 */
#include "core/lua/bridges/mono_bridge.h"

#include "core/lua/lua_notifications.h"
#include "platform/input/input.h"
#include "platform/scene/scene_object.h"

using namespace Engine;

namespace LumoKit::Bridges {

void MonoBridge::Attach(SceneObject& object, std::shared_ptr<Table> table) {
  if (!table) ThrowNullReference("the Lua table");
  MonoBridge& bridge = *object.AddComponent<MonoBridge>();
  bridge.lua_.Bind(std::move(table));
  bridge.lua_.Call(MonoCallback::OnCreate);
}

void MonoBridge::NotifyToLua(std::string_view event_name) { LuaNotifications::NotifyToLua({event_name}); }

void MonoBridge::Update() {
  if (lua_.Has(MonoCallback::OnEscapeKeyDown) && Input::GetKeyDown(KeyCode::Escape)) {
    lua_.Call(MonoCallback::OnEscapeKeyDown);
  }
  lua_.Call(MonoCallback::Update);
}

void MonoBridge::OnDestroy() {
  // Releases the table after its own OnDestroy has run, also when that call throws.
  const ScopeExit detach([this] { DetachLua(); });
  lua_.Call(MonoCallback::OnDestroy);
}

}  // namespace LumoKit::Bridges
