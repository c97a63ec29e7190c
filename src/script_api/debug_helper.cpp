/*
 * On each update, sends a waiting command to the scripts and compares two numbers with the values
 * last exchanged.
 */
#include "script_api/debug_helper.h"

#include "core/lua/lua_utils.h"
#include "platform/base/numbers.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

using namespace Engine;
using LumoKit::LuaUtils;

namespace Match3 {
namespace {

struct Created {
  bool flag = false;
};

void UpdateParam(float& value, float& sent, std::string_view getter, std::string_view setter) {
  // Here 0 means "ask the scripts", so a 0 set on this side is never sent to them.
  if (value == 0) {
    const auto results = LuaUtils::CallMethod("DebugHelper", getter);
    value = sent = Parse<float>(At(Deref(results, "the answer of the script table DebugHelper"), 0).ToString());
  }
  // With sent at 1.5 and value at 2, sent becomes 2 and the setter is called once.
  if (std::exchange(sent, value) != value) LuaUtils::CallMethod("DebugHelper", setter, {value});
}

}  // namespace

void DebugHelper::Init() {
  if (std::exchange(World::Get<Created>().flag, true)) return;
  const auto object = SceneObject::Create("DebugHelper");
  object->AddComponent<DebugHelper>();
  object->MakePersistent();
}

void DebugHelper::Update() {
  // The message is emptied before the call, so a command that throws is not repeated.
  if (!msg.empty()) LuaUtils::CallMethod("DebugCmd", "Main", {std::exchange(msg, {})});
  UpdateParam(param1, param1Bak, "GetParam1", "SetParam1");
  UpdateParam(param2, param2Bak, "GetParam2", "SetParam2");
}

}  // namespace Match3
