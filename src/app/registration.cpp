/*
 * Fills the type registry for the whole program: first the libraries, one registration function
 * after another, then the bridge types and the launch's own two components. RunProgram passes
 * RegisterAllTypes to the registry before it makes the World and starts the first scene.
 */
#include "app/registration.h"

#include "animation/effects/effects_types.h"
#include "animation/tween/tween_types.h"
#include "app/scene_entry.h"
#include "assets/assets_types.h"
#include "config/store/store_types.h"
#include "core/lua/lua_types.h"
#include "editor/panels/ai/ai_types.h"
#include "editor/panels/config/config_types.h"
#include "editor/panels/level_list/level_list_types.h"
#include "editor/panels/progress_tool/progress_tool_types.h"
#include "editor/shell/shell_types.h"
#include "farm/farm_types.h"
#include "formats/level/types.h"
#include "formats/save/types.h"
#include "platform/net/net_types.h"
#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/render/shader.h"
#include "script_api/script_api_types.h"
#include "services/services_types.h"
#include "ui/ui_kit_types.h"

namespace Match3 {

using namespace Engine;

// It is handed to Include itself, and passes the library functions on in the same way instead of
// calling them directly.
void RegisterAllTypes(TypeRegistry& types) {
  // Each includes the libraries that it builds on.
  types.Include(RegisterNetTypes);
  types.Include(Formats::Level::RegisterTypes);
  types.Include(Formats::Save::RegisterTypes);
  types.Include(gen::conf::RegisterTypes);
  types.Include(LumoKit::RegisterLuaTypes);
  types.Include(Supports::RegisterServicesTypes);
  types.Include(Assets::RegisterAssetsTypes);
  types.Include(LumoKit::UI::RegisterUiKitTypes);
  types.Include(Animation::RegisterAnimationTweenTypes);
  types.Include(RegisterEffectsTypes);
  types.Include(ScriptApi::RegisterScriptApiTypes);
  types.Include(Mainland::RegisterFarmTypes);
  types.Include(Match3Editor::RegisterEditorShellTypes);
  types.Include(Match3Editor::RegisterEditorLevelListTypes);
  types.Include(Match3Editor::RegisterEditorAiTypes);
  types.Include(Match3Editor::RegisterEditorConfigTypes);
  types.Include(Match3Editor::RegisterProgressToolTypes);
  types.Include(RegisterBridgeTypes);

  // It has no fields to register; its whole behaviour is in OnCreate.
  types.Class<FirstSceneOnly, Component>("Match3.FirstSceneOnly");
  // SceneEntry::OnCreate reads each of these fields, so they must have their values by then. The
  // strings are separate from the C++ names: renaming a member does not change the name under
  // which it is registered, and a new member stays unknown to the registry until it is added here.
  types.Class<SceneEntry, Component>("Match3.SceneEntry")
      .Field<&SceneEntry::gameCamera>("gameCamera")
      .Field<&SceneEntry::sceneCamera>("sceneCamera")
      .Field<&SceneEntry::fromEditor>("fromEditor")
      .Field<&SceneEntry::luaStartMethod>("luaStartMethod")
      .Field<&SceneEntry::AssetPlayMode>("AssetPlayMode")
      .Field<&SceneEntry::eg_SVC>("eg_SVC");
}

}  // namespace Match3
