// An S3 store with one bucket, on the host "s3". It takes puts that are signed with its account, and keeps the objects
// in the folder "s3" of the data folder.
#pragma once

#include <string>
#include <string_view>

#include "platform/net/signature_v4.h"
#include "tools/servers/host.h"
#include "tools/servers/local_servers.h"

namespace Servers {

class ObjectStore {
 public:
  explicit ObjectStore(LocalServers& servers);

  // The file of the object with this key.
  std::string PathOf(std::string_view key) const;

 private:
  bool IsSigned(const Request& request) const;

  std::string folder_;
  Engine::StorageAccount account_;
};

}  // namespace Servers
