/*
 * Holds the Lua environment in the World, ticks it at intervals and finds the source of modules.
 * OnInit installs CustomLuaLoad as the environment's loader; it reads a patch file where one
 * exists and otherwise turns to the package. Tick and Global reach the environment through LuaEnv,
 * so they raise an error before OnInit and after OnDispose.
 */
#include "core/lua/lua_plugin.h"

#include <algorithm>

#include "core/kit/settings/applet.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/paths.h"
#include "platform/packages/asset_manager.h"
#include "platform/scene/asset.h"
#include "platform/scene/world.h"

using namespace Engine;

namespace LuaModule {
namespace {

constexpr int32_t kLoadAttempts = 3;

struct Current {
  // Closing runs the scripts' finalisers, which may use any part of the host.
  Current() {
    World::OnEnd([this] {
      if (!environment) return;
      // The bridges go first, because Dispose refuses while one is alive.
      environment->ForceReleaseDelegateBridgesForSoftRestart();
      environment->Dispose();
    });
  }

  std::shared_ptr<LuaScriptEnv> environment;
};

std::optional<Bytes> TryLoadText(Package& package, const std::string& location) {
  if (package.ActiveVersion().empty()) return std::nullopt;
  const auto handle = package.LoadAssetSync(location, ClassType<TextAsset>());
  // The result is built before this runs, so the asset is still held while its bytes are read.
  const ScopeExit release([&] { handle->Release(); });
  const Value asset = handle->AssetObject();
  if (asset.GetType() != &ClassType<TextAsset>()) return std::nullopt;
  return FromValue<const TextAsset&>(asset).GetBytes();
}

std::optional<Bytes> LoadFromPackage(const std::string& location) {
  const auto package = AssetManager::TryGetPackage("Default");
  for (int32_t attempt = 1; attempt <= kLoadAttempts; ++attempt) {
    // A missing package counts as a failed attempt too, and so ends in three error lines.
    if (auto source = package ? TryLoadText(*package, location) : std::nullopt) return source;
    const bool need_download = package && package->NeedsDownload(location);
    Log::Error(Format("!> load lua [{0}] error. attempt={1} locationValid={2} needDownload={3}", location, attempt,
                      package && package->IsLocationValid(location), need_download));
    // Nothing in this loop downloads, so a further attempt could not succeed; this case logs one
    // error line.
    if (need_download) break;
  }
  return std::nullopt;
}

}  // namespace

std::shared_ptr<LuaScriptEnv> LuaPlugin::LuaEnv() {
  const Current* current = World::Find<Current>();
  return current ? current->environment : nullptr;
}

void LuaPlugin::OnInit() {
  const auto environment = std::make_shared<ScriptEnvironment>();
  environment->AddLoader(&CustomLuaLoad);
  World::Get<Current>().environment = std::make_shared<LuaScriptEnv>(environment);
}

void LuaPlugin::OnDispose() {
  if (const auto environment = LuaEnv()) environment->Dispose();
  World::Get<Current>().environment = nullptr;
}

void LuaPlugin::Update(float /*elapse_time*/, float real_elapse_time) {
  _gcTime += real_elapse_time;
  if (_gcTime < GCInterval) return;
  Tick();
  // The surplus is dropped: 9.9 s plus a frame of 0.3 s ticks at 10.2 s, and the next tick is
  // again a full 10 s away.
  _gcTime = 0;
}

void LuaPlugin::Tick() { Deref(LuaEnv(), "the Lua environment").Tick(); }

LuaTableWrapper LuaPlugin::Global() { return Deref(LuaEnv(), "the Lua environment").Global(); }

bool LuaPlugin::CheckExists(std::string_view path) {
  const std::string folder = Paths::Directory(Paths::Absolute(path));
  // Both sides are cut to their stems, so "ui/Home.lua" is also satisfied by a Home.txt in that
  // folder.
  return std::ranges::count(Files::List(folder), Paths::Stem(path), Paths::Stem) > 0;
}

std::optional<Bytes> LuaPlugin::CustomLuaLoad(std::string& file_name) {
  // With its dots gone, the name cannot climb out of the patch folder.
  std::ranges::replace(file_name, '.', '/');
  const std::string patch = Match3::Applet::PersistentAssetsDirectory() + file_name + ".lua";
  // For "ui.Home" the patch path ends in "ui/Home.lua", while the package is asked for
  // "lua/ui/Home" without an extension. The caller's string has changed to "ui/Home" as well.
  if (!Files::Exists(patch)) return LoadFromPackage("lua/" + file_name);
  Log::Info("lua/loader/> load patch file: [" + patch + "]}");
  return Files::Read(patch);
}

}  // namespace LuaModule
