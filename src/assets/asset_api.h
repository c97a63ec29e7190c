// How the host and the scripts load assets: from the package "Default", and from a package "Area" that the scripts may
// set up themselves. A missing asset is nil, with a warning. Main thread only.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/list.h"
#include "platform/reflect/convert.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/task.h"

namespace Engine {
class Asset;
class Package;
}  // namespace Engine

namespace Assets {

class AssetApi {
 public:
  static constexpr std::string_view K_PACKAGE_NAME = "Default";
  static constexpr std::string_view K_BOOTSTRAP_LUA = "lua/Bootstrap/main";

  using OptionalText = std::optional<std::string>;
  using RefreshCallback =
      Engine::Delegate<void(bool ok, OptionalText current_version, OptionalText target_version, OptionalText error)>;

  // Brings the default package up, once. Every caller is answered, in order; at once when the result is known.
  static void Initialize(Engine::Action<bool /*ok*/> completed);
  static void RefreshDefaultPackageManifestForSoftRestart(RefreshCallback completed);
  static Engine::Task<std::string> LoadPackageVersion(std::string package_name, std::string package_root);

  // What these load stays loaded until a soft restart.
  static Engine::Value Load(std::string asset_path, const Engine::Type& type);
  // A shared_ptr to an asset, or a Ref to a template or to a component of one.
  template <class T>
  static auto Load(std::string asset_path) {
    using Held = std::conditional_t<std::derived_from<T, Engine::Object>, Engine::Ref<T>, std::shared_ptr<T>>;
    return Engine::FromValue<Held>(Load(std::move(asset_path), Engine::ClassType<T>()));
  }
  // Calls back at once for an asset that is loaded already.
  static void LoadAsync(std::string asset_path, const Engine::Type& type,
                        Engine::Action<Engine::Value /*asset*/> callback);
  // The parts of one asset, such as the sprites of an atlas; of any type for none. Null when the asset is missing.
  static Engine::List<std::shared_ptr<Engine::Asset>> LoadAll(std::string asset_path,
                                                              const Engine::Type* type = nullptr);
  // The scene appears in a later frame.
  static void LoadScene(std::string scene_path, Engine::LoadSceneMode mode);

  static std::shared_ptr<Engine::Package> GetPackage(std::string_view name);
  // Without an "Area" package these give nil and false.
  static Engine::Value LoadAreaAsset(std::string address, const Engine::Type& type);
  // One release undoes any number of loads.
  static void ReleaseAreaAsset(const Engine::Value& asset);
  // Whether it can be loaded without a download.
  static bool HasAreaAsset(std::string_view address);
};

}  // namespace Assets
