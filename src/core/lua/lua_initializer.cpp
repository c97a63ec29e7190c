/*
 * Keeps one plugin in the World, made by the first Initialize and handed on by later ones. A new
 * plugin opens its environment, then the preload script runs in it, and only then does the
 * callback receive it. DisposeAndReset ends the environment and forgets the plugin, so that the
 * next Initialize starts afresh.
 */
#include "core/lua/lua_initializer.h"

#include "core/lua/lua_plugin.h"
#include "platform/scene/world.h"

using namespace Engine;
using LuaModule::LuaPlugin;

namespace LumoKit {
namespace {

struct Initialized {
  // Null means that the next Initialize makes a plugin.
  std::shared_ptr<LuaPlugin> plugin;
};

}  // namespace

// A program that registers fewer libraries simply has fewer aliases.
const std::string_view LuaInitializer::PreloadScript = R"lua(
local function alias(namespace, names)
  for name in names:gmatch("%S+") do
    local class = namespace and namespace[name]
    if class then _G[name], _G[name .. "_t"] = class, typeof(class) end
  end
end

alias(LuaModule, "GC")
alias(Engine, [[
  Char Directory File Path Convert Guid
  Mathf Screen Time Application SceneManager Debug Resources SystemInfo Preferences
  Animation AnimationClip AnimationCurve Animator
  SceneObject Transform RectTransform Camera Canvas CanvasGroup
  Color Rect Vector2 Vector3 Vector4 Vector3Int Quaternion
  LayoutGroup HorizontalLayoutGroup VerticalLayoutGroup GridLayoutGroup LayoutElement ContentSizeFitter
  FitMode GridAxis GridConstraint GridCorner TextAnchor
  SortingGroup OnDemandRendering
  Renderer SpriteRenderer MeshRenderer SkinnedMeshRenderer TrailRenderer ParticleSystem ParticleRenderer
  Sprite SpriteAtlas SpriteMask SpriteMaskInteraction Texture Texture2D RenderTexture TextAsset TextMesh Tilemap
  Collider2D BoxCollider2D CircleCollider2D PolygonCollider2D Rigidbody2D PhysicsMaterial2D LayerMask
  PointerEventData RaycastResult WaitForSeconds
  ScrollRect RecyclingList Toggle Slider Button Scrollbar CanvasScaler Image ImageType InputField FontText RichText
  Mask MaskableGraphic
  WebRequest WebResult RawUploadHandler BufferDownloadHandler FileDownloadHandler
]])
alias(LumoKit and LumoKit.UI, "TextEx ImageEx MultiTextEx")
)lua";

void LuaInitializer::Initialize(const Action<std::shared_ptr<LuaPlugin>>& callback) {
  std::shared_ptr<LuaPlugin>& plugin = World::Get<Initialized>().plugin;
  if (!plugin) {
    plugin = std::make_shared<LuaPlugin>();
    plugin->OnInit();
    // OnInit must have run, since it fills LuaEnv. The script sets each class that exists under
    // its name and its type under the name with _t, so Vector2 also gives Vector2_t.
    LuaPlugin::LuaEnv()->DoString(PreloadScript, "chunk");
  }
  if (callback) callback(plugin);
}

void LuaInitializer::DisposeAndReset() {
  std::shared_ptr<LuaPlugin>& plugin = World::Get<Initialized>().plugin;
  // An error raised here skips the reset below, so the plugin stays and the call can be repeated.
  if (plugin) plugin->OnDispose();
  plugin = nullptr;
}

}  // namespace LumoKit
