// The platform-config service, on the hosts "abTest" and "abTestCdn". A request whose token is the present time under
// the secret "platformConfig" gets the file "platform_config.json" of the data folder, which may be edited at any time.
#pragma once

#include "tools/servers/local_servers.h"

namespace Servers {

class PlatformConfig {
 public:
  static constexpr const char* kPath = "/abtest/get_experiment_variant";

  explicit PlatformConfig(LocalServers& servers);

  Host& Main() const { return main_; }
  void Publish(std::string_view text) const;

 private:
  Reply Receive(const Request& request) const;
  bool IsFresh(std::string_view token) const;

  std::string secret_;
  std::string file_;
  Host& main_;
};

}  // namespace Servers
