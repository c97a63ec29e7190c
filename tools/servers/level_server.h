// The level-tool server, on the host "tool": the editor's sign-in and the level API. It starts with the sample levels.
//
// Every version of a level is kept, as "tool/levels/<id>/<version>.bytes" in the data folder. A named set of levels is
// a file "tool/sets/<name>" that holds {"ids": [...]}.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "tools/servers/local_servers.h"

namespace gen::fbs {
struct LevelDataT;
}

namespace Servers {

class LevelServer {
 public:
  using Record = std::shared_ptr<gen::fbs::LevelDataT>;

  explicit LevelServer(LocalServers& servers);

  // Whose "X-Token" the request carries. Nothing for one that this server did not give.
  static std::optional<std::string> AccountOf(LocalServers& servers, const Request& request);
  static std::string TokenFor(LocalServers& servers, std::string_view account);
  // The ids of the set that a request names or lists; nothing for an unknown name.
  static std::optional<std::vector<uint32_t>> SetOf(LocalServers& servers, const Request& request);
  static Reply SetNames(LocalServers& servers);

  Host& GetHost() const { return host_; }
  // The latest version unless one is named; null when there is no such.
  Record Find(uint32_t id, std::optional<uint32_t> version = {}) const;
  // Stores the record as its level's next version, and gives that.
  uint32_t Add(gen::fbs::LevelDataT record);

 private:
  using Action = Reply (LevelServer::*)(const Request& request, const std::string& account);

  Reply SignIn(const Request& request) const;
  Reply GetList(const Request& request, const std::string& account);
  Reply GetSet(const Request& request, const std::string& account);
  Reply GetSetNames(const Request& request, const std::string& account);
  Reply GetLevel(const Request& request, const std::string& account);
  Reply Save(const Request& request, const std::string& account);
  Reply SaveComment(const Request& request, const std::string& account);
  Reply SaveGamePicture(const Request& request, const std::string& account);

  Reply ListOf(const std::vector<uint32_t>& ids, bool with_data) const;
  std::string PathOf(uint32_t id, uint32_t version) const;
  void Write(const gen::fbs::LevelDataT& record) const;

  LocalServers& servers_;
  Host& host_;
  std::map<uint32_t, uint32_t> latest_;  // By id.
};

}  // namespace Servers
