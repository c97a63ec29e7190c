/*
 * Copies two small files out of the shipped content, one after the other, as steps that Update
 * polls. Start arms the first step, and Copy sends a request on its first call and reports on
 * later ones whether it has ended. An error thrown in either step ends the whole operation as
 * failed.
 */
#include "assets/unpack_shipped_manifest_operation.h"

#include "assets/asset_package_helper.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/paths.h"
#include "platform/net/web_request.h"
#include "platform/packages/manifest.h"

namespace Assets::PackageExtension {

using namespace Engine;

// `shipped_root_` reads `package_name_`, which is already set because the header declares it
// earlier.
UnpackShippedManifestOperation::UnpackShippedManifestOperation(std::string package_name, std::string package_version)
    : package_name_(std::move(package_name)),
      package_version_(std::move(package_version)),
      cache_root_(AssetPackageHelper::ManifestFolder()),
      shipped_root_(Paths::Combine(AssetPackageHelper::GetShippedRoot(), package_name_)) {}

void UnpackShippedManifestOperation::Start() {
  OperationBase::Start();
  steps_ = Step::UnpackManifestHashFile;
}

void UnpackShippedManifestOperation::Update() {
  if (IsDone()) return;
  try {
    // Two separate tests, not an else, so the manifest's request goes out in the same Update that
    // finds the hash file done.
    if (steps_ == Step::UnpackManifestHashFile && Copy(PackageFiles::HashFileName(package_name_, package_version_))) {
      steps_ = Step::UnpackManifestFile;
    }
    if (steps_ == Step::UnpackManifestFile && Copy(PackageFiles::ManifestFileName(package_name_, package_version_))) {
      steps_ = Step::Done;
      SetSuccess({});
    }
  } catch (const Engine::Error& error) {
    steps_ = Step::Done;
    SetFailure(-1, error.Message());
  }
}

bool UnpackShippedManifestOperation::Copy(const std::string& file_name) {
  if (!request_) {
    const std::string source = AssetPackageHelper::ToPackageUrl(Paths::Combine(shipped_root_, file_name));
    // Every start makes this copy again, so it is not worth waiting for the disk.
    const auto target =
        std::make_shared<FileDownloadHandler>(Paths::Combine(cache_root_, file_name), WriteOptions{.durable = false});
    request_ = std::make_shared<WebRequest>(source, "GET", target)->Send();
  }
  if (!request_->IsDone()) return false;
  // Moving empties `request_`. Otherwise the manifest's step would take the finished hash request
  // for its own.
  const auto request = std::move(request_);
  if (!request->Ok()) throw IoError(Format("URL : {0} Error : {1}", request->url, request->ErrorText()));
  return true;
}

}  // namespace Assets::PackageExtension
