// The main and the fallback address of a package's files.
#pragma once

#include <optional>
#include <string>

#include "platform/packages/package_options.h"

namespace Assets::PackageExtension {

class RemoteServices final : public Engine::IRemoteServices {
 public:
  // This app version's folder, such as "android_1.8", on the CDN and on the object storage. The hosts are looked up
  // when an address is needed, so a game that downloads nothing runs without them.
  RemoteServices() = default;
  RemoteServices(std::string default_host_server, std::string fallback_host_server)
      : default_host_server_(std::move(default_host_server)), fallback_host_server_(std::move(fallback_host_server)) {}

  std::string GetMainUrl(const std::string& file_name) const override;
  std::string GetFallbackUrl(const std::string& file_name) const override;

 private:
  std::optional<std::string> default_host_server_;
  std::optional<std::string> fallback_host_server_;
};

}  // namespace Assets::PackageExtension
