/*
 * Publishes the asset API to the type registry under the names that scripts use.
 * RegisterAssetsTypes takes in the package types, then adds the version task, the remote services
 * and the static class AssetApi. The names are plain strings, so renaming a C++ function leaves
 * scripts untouched, while changing a string breaks the scripts that use it.
 */
#include "assets/assets_types.h"

#include "assets/asset_api.h"
#include "assets/update/remote_services.h"
#include "platform/packages/package.h"
#include "platform/packages/packages_types.h"
#include "platform/reflect/describe.h"
#include "platform/scene/asset.h"

namespace Assets {
namespace {

using namespace Engine;

// Scripts wait for it as for a request: by IsDone.
using VersionTask = Task<std::string>;

// The default package lets go of everything at a soft restart, and of nothing before.
void KeepLoaded(const Value& /*asset_or_path*/) {}

}  // namespace

void RegisterAssetsTypes(TypeRegistry& types) {
  types.Include(RegisterPackageTypes);

  // LoadPackageVersion returns this type, and scripts read the version text from Result.
  types.Class<VersionTask, TaskHandle>("Assets.VersionTask").Property<&VersionTask::Result>("Result");
  types.Class<PackageExtension::RemoteServices, IRemoteServices>("Assets.PackageExtension.RemoteServices")
      .Constructor<std::string, std::string>();

  // Load goes through a lambda because the name is also a template, so its plain address would not
  // name one function. The lambda for HasAreaAsset accepts a type and ignores it. LoadScene stands
  // under two names with the same behaviour, and the three unload names lead to KeepLoaded, so
  // scripts may call them without any effect.
  types.StaticClass("Assets.AssetApi")
      .Field<&AssetApi::K_PACKAGE_NAME>("K_PACKAGE_NAME")
      .Field<&AssetApi::K_BOOTSTRAP_LUA>("K_BOOTSTRAP_LUA")
      .Static<&AssetApi::Initialize>("Initialize")
      .Static<&AssetApi::RefreshDefaultPackageManifestForSoftRestart>("RefreshDefaultPackageManifestForSoftRestart")
      .Static<&AssetApi::LoadPackageVersion>("LoadPackageVersion")
      .Static<[](std::string path, const Type& type) { return AssetApi::Load(std::move(path), type); }>("Load")
      .Static<&AssetApi::LoadAsync>("LoadAsync")
      .Static<&AssetApi::LoadAll>("LoadAll")
      .Static<&AssetApi::LoadScene>("LoadScene")
      .Static<&AssetApi::LoadScene>("LoadSceneAsync")
      .Static<&KeepLoaded>("Unload")
      .Static<&KeepLoaded>("UnloadScene")
      .Static<&KeepLoaded>("UnloadSceneAsync")
      .Static<&AssetApi::GetPackage>("GetPackage")
      .Static<&AssetApi::LoadAreaAsset>("LoadAreaAsset")
      .Static<&AssetApi::ReleaseAreaAsset>("ReleaseAreaAsset")
      .Static<[](std::string_view address, const Type* /*type*/) { return AssetApi::HasAreaAsset(address); }>(
          "HasAreaAsset");
}

}  // namespace Assets
