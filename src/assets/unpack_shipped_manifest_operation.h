// Copies the hash file, and then the manifest, of a package's built-in version into the cache. It fails with -1.
#pragma once

#include <memory>
#include <string>

#include "core/kit/operations/operation_base.h"

namespace Engine {
class WebRequest;
}

namespace Assets::PackageExtension {

class UnpackShippedManifestOperation final : public Supports::OperationBase {
 public:
  UnpackShippedManifestOperation(std::string package_name, std::string package_version);

  void Start() override;
  void Update() override;

 private:
  enum class Step { None, UnpackManifestHashFile, UnpackManifestFile, Done };

  // True once the file is there.
  bool Copy(const std::string& file_name);

  std::string package_name_;
  std::string package_version_;
  std::string cache_root_;
  std::string shipped_root_;
  std::shared_ptr<Engine::WebRequest> request_;
  Step steps_ = Step::None;
};

}  // namespace Assets::PackageExtension
