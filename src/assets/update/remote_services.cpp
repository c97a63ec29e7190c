/*
 * Joins a root folder and a file name into an address. A host given to the constructor is used as
 * it is; otherwise AppFolder derives the folder from the configured root, the platform and the app
 * version.
 */
#include "assets/update/remote_services.h"

#include "assets/update/asset_update_controller.h"
#include "assets/update/version.h"
#include "core/kit/settings/config.h"
#include "platform/base/format.h"
#include "platform/scene/application.h"

namespace Assets::PackageExtension {
namespace {

using Engine::Format;

std::string AppFolder(const std::string& root) {
  // Only two parts are used, so apps 1.8.0 and 1.8.5 share a folder.
  const Version app = Version::Parse(Engine::Application::Version());
  return Format("{0}/{1}_{2}.{3}", root, AssetUpdateController::Platform, app.Major(), app.Minor());
}

}  // namespace

std::string RemoteServices::GetMainUrl(const std::string& file_name) const {
  return (default_host_server_ ? *default_host_server_ : AppFolder(Match3::Config::CdnRoot())) + "/" + file_name;
}

std::string RemoteServices::GetFallbackUrl(const std::string& file_name) const {
  return (fallback_host_server_ ? *fallback_host_server_ : AppFolder(Match3::Config::OssRoot())) + "/" + file_name;
}

}  // namespace Assets::PackageExtension
