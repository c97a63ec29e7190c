// The editor's object storage: puts into one bucket of an S3 store. Its settings are "hosts.s3", "s3.bucket",
// "s3.region", "secrets.s3AccessId" and "secrets.s3SecretKey".
#pragma once

#include <string>

#include "core/kit/registry/service_interfaces.h"
#include "platform/net/signature_v4.h"

namespace Match3Editor {

class AmazonS3 final : public LumoKit::IOssService {
 public:
  // Registers the one client as the IOssService. A deployment without "hosts.s3" has no storage, and gets none.
  static void Launch();

  AmazonS3();

  // The callback comes once, with true for the status 200; a put is not tried again. A file that cannot be read is an
  // error at once.
  void PostObject(const std::string& key, const std::string& filepath, Engine::Action<bool> callback) override;
  void PostObjectBytes(const std::string& key, Engine::Bytes content, Engine::Action<bool> callback) override;
  // This client lists nothing, and never calls back.
  void ListObjects(const std::string& /*prefix*/, ListResult /*callback*/) override {}

 private:
  std::string endpoint_;
  std::string bucket_;
  Engine::StorageAccount account_;
};

}  // namespace Match3Editor
