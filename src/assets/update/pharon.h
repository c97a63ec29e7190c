// The status file on the CDN: which entry-point server answers for which app versions.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "assets/update/version.h"

namespace Assets::AssetUpdate {

// What the file leaves out is empty, 0 or false. The host acts only on the id, and on each server's address and range.
struct Pharon {
  struct MetaAutoGen {
    std::string id;
    std::string operator_name;
    int64_t ts = 0;
  };

  struct Server {
    std::string branch;
    bool force_update = false;
    bool maintenance = false;
    std::string url;
    std::string version_min;  // Both inclusive.
    std::string version_max;
  };

  // The store's notice of a new app version.
  struct UpdateInfo {
    int64_t display_per_day = 0;
    std::string title_desc;
    std::string url_desc;
    std::string url_package;
    std::string url_store;
    std::string version;
  };

  // Raises FormatError.
  static Pharon Parse(std::string_view json);

  const std::string& Id() const { return meta.id; }
  // The first whose range holds the version, or null. A malformed range before it is a FormatError.
  const Server* QueryServer(const Version& app_version) const;

  MetaAutoGen meta;
  std::vector<Server> Servers;
  UpdateInfo update_info;
};

}  // namespace Assets::AssetUpdate
