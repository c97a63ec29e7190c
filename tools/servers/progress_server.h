// The level-tool server's configuration API, on the host "tool": the levels' step-progress curves. It takes the tokens
// of the LevelServer, and starts with curves for the first sample levels.
//
// The latest version of a level's record is "tool/configs/<id>.bytes" in the data folder. The named sets are those of
// the LevelServer.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "tools/servers/local_servers.h"

namespace gen::fbs {
struct LevelConfigDataT;
}

namespace Servers {

class ProgressServer {
 public:
  using Record = std::shared_ptr<gen::fbs::LevelConfigDataT>;

  explicit ProgressServer(LocalServers& servers);

  // Null when there is none.
  Record Find(uint32_t id) const;
  // Stores the record as its level's next version, and gives that.
  uint32_t Add(gen::fbs::LevelConfigDataT record);

 private:
  std::vector<uint32_t> AllIds() const;
  std::string PathOf(uint32_t id) const;
  Reply ListOf(const std::vector<uint32_t>& ids) const;
  Reply GetSet(const Request& request) const;
  Reply GetOne(const Request& request) const;
  Reply Save(const Request& request);

  LocalServers& servers_;
};

}  // namespace Servers
