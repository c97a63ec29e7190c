// The optional file "package.json" at the root of a content folder.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/ordered_map.h"

namespace Pack {

class PackRules {
 public:
  // Raises FormatError for an unknown member, tag or folder, since a slip there would otherwise go unnoticed.
  explicit PackRules(const std::string& content);

  bool Excludes(std::string_view path) const;
  std::vector<std::string> TagsOf(std::string_view folder) const;
  bool IsOnDemand(const std::vector<std::string>& tags) const;

 private:
  void Read(const std::string& content, std::string_view text);

  std::vector<std::string> excluded_;
  Engine::OrderedMap<std::string, std::vector<std::string>> folders_by_tag_;
  std::vector<std::string> on_demand_tags_;
};

}  // namespace Pack
