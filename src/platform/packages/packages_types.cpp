#include "platform/packages/packages_types.h"

#include "platform/packages/asset_manager.h"
#include "platform/reflect/describe.h"
#include "platform/scene/asset.h"
#include "platform/scene/scene_types.h"

namespace Engine {
namespace {

// Scripts may leave the type out.
template <auto Load>
std::shared_ptr<AssetHandle> LoadAs(Package& package, std::string location, const Type* type) {
  return (package.*Load)(std::move(location), type ? *type : ClassType<Asset>());
}

void DescribeOperations(TypeRegistry& types) {
  types.Enum<PackageStatus>("Engine.PackageStatus");
  types.Class<PackageOperation>("Engine.PackageOperation")
      .Property<&PackageOperation::Status>("Status")
      .Property<&PackageOperation::IsDone>("IsDone")
      .Property<&PackageOperation::Succeeded>("Succeeded")
      .Property<&PackageOperation::ErrorText>("Error")
      .Method<&PackageOperation::OnCompleted>("OnCompleted");
  types.Class<VersionRequest, PackageOperation>("Engine.VersionRequest").Property<&VersionRequest::Version>("Version");
  types.Class<VersionPreparation, PackageOperation>("Engine.VersionPreparation")
      .Method<&VersionPreparation::CreateDownloader>("CreateDownloader")
      .Defaults(DownloadLimits());
  types.Class<DownloadProgress>("Engine.DownloadProgress")
      .Field<&DownloadProgress::total_count>("TotalCount")
      .Field<&DownloadProgress::current_count>("CurrentCount")
      .Field<&DownloadProgress::total_bytes>("TotalBytes")
      .Field<&DownloadProgress::current_bytes>("CurrentBytes");
  types.Class<Downloader, PackageOperation>("Engine.Downloader")
      .Property<&Downloader::Progress>("Progress")
      .Field<&Downloader::progressed>("Progressed")
      .Method<&Downloader::Begin>("Begin")
      .Method<&Downloader::Cancel>("Cancel");
  types.Class<AssetHandle, PackageOperation>("Engine.AssetHandle")
      .Property<&AssetHandle::Location>("Location")
      .Property<&AssetHandle::AssetObject>("AssetObject")
      .Property<&AssetHandle::SubAssets>("SubAssets")
      .Method<&AssetHandle::Release>("Release");
}

void DescribeOptions(TypeRegistry& types) {
  types.Enum<PlayMode>("Engine.PlayMode");
  types.Class<IRemoteServices>("Engine.IRemoteServices")
      .Method<&IRemoteServices::GetMainUrl>("GetMainUrl")
      .Method<&IRemoteServices::GetFallbackUrl>("GetFallbackUrl");
  types.Class<PackageOptions>("Engine.PackageOptions")
      .Constructor<>()
      .Field<&PackageOptions::mode>("Mode")
      .Field<&PackageOptions::folder>("Folder")
      .Field<&PackageOptions::remote>("Remote")
      .Field<&PackageOptions::cache_root>("CacheRoot");
  types.Class<DownloadLimits>("Engine.DownloadLimits")
      .Constructor<>()
      .Field<&DownloadLimits::at_once>("AtOnce")
      .Field<&DownloadLimits::retries>("Retries");
}

void DescribePackage(TypeRegistry& types) {
  types.Class<Package>("Engine.Package")
      .Property<&Package::Name>("Name")
      .Property<&Package::InitializeStatus>("InitializeStatus")
      .Property<&Package::ActiveVersion>("ActiveVersion")
      .Method<&Package::Initialize>("Initialize")
      .Method<&Package::RequestVersion>("RequestVersion")
      .Defaults(true, Package::kDefaultTimeout)
      .Method<&Package::UpdateManifest>("UpdateManifest")
      .Defaults(Package::kDefaultTimeout)
      .Method<&Package::PrepareVersion>("PrepareVersion")
      .Defaults(Package::kDefaultTimeout)
      .Method<&Package::IsLocationValid>("IsLocationValid")
      .Method<&Package::NeedsDownload>("NeedsDownload")
      .Method<&Package::CreateDownloader>("CreateDownloader")
      .Defaults(DownloadLimits())
      .Method<&Package::CreateTagDownloader>("CreateTagDownloader")
      .Defaults(DownloadLimits())
      .Method<&Package::CreateLocationDownloader>("CreateLocationDownloader")
      .Defaults(DownloadLimits())
      .Method<&Package::CreateUnpacker>("CreateUnpacker")
      .Defaults(DownloadLimits())
      .Method<&LoadAs<&Package::LoadAssetSync>>("LoadAssetSync")
      .Method<&LoadAs<&Package::LoadAssetAsync>>("LoadAssetAsync")
      .Method<&LoadAs<&Package::LoadSubAssetsSync>>("LoadSubAssetsSync")
      .Method<&LoadAs<&Package::LoadSubAssetsAsync>>("LoadSubAssetsAsync")
      .Method<&Package::LoadSceneAsync>("LoadSceneAsync")
      .Defaults(LoadSceneMode::Single)
      .Method<&Package::UnloadAllAssets>("UnloadAllAssets");
  types.StaticClass("Engine.AssetManager")
      .StaticProperty<&AssetManager::IsInitialized>("IsInitialized")
      .StaticProperty<&AssetManager::DefaultPackage, &AssetManager::SetDefaultPackage>("DefaultPackage")
      .Static<&AssetManager::Initialize>("Initialize")
      .Static<&AssetManager::CreatePackage>("CreatePackage")
      .Static<&AssetManager::GetPackage>("GetPackage")
      .Static<&AssetManager::TryGetPackage>("TryGetPackage");
}

}  // namespace

void RegisterPackageTypes(TypeRegistry& types) {
  types.Include(RegisterSceneTypes);
  DescribeOptions(types);
  DescribeOperations(types);
  DescribePackage(types);
}

}  // namespace Engine
