/*
 * Reads the rules of a content folder and answers which paths are left out, which tags a folder
 * has and whether those make it on demand. The constructor reads and checks everything, so the
 * queries work on settled lists and cannot fail over a bad rule. Paths in the rules are relative
 * to the content folder and cover all that lies below them.
 */
#include "tools/pack/pack_rules.h"

#include <algorithm>

#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Pack {
namespace {

using namespace Engine;

constexpr std::string_view kRulesFile = "package.json";

std::vector<std::string> Names(const Json& list, std::string_view member) {
  if (!list.is_array() || !std::ranges::all_of(list, &Json::is_string)) {
    throw FormatError(Format("\"{0}\" must be a list of names", member));
  }
  std::vector<std::string> names;
  // The slash at the end goes, so "ui/" and "ui" mean the same, and IsWithinAny can add its own.
  for (const Json& name : list) names.emplace_back(Text::TrimEnd(name.get_ref<const std::string&>(), "/"));
  return names;
}

// The root "ui" covers "ui" and "ui/icons", but not "uikit".
bool IsWithinAny(std::string_view path, const std::vector<std::string>& roots) {
  return std::ranges::any_of(roots,
                             [&](const std::string& root) { return path == root || path.starts_with(root + "/"); });
}

}  // namespace

PackRules::PackRules(const std::string& content) {
  const std::string path = Paths::Combine(content, kRulesFile);
  try {
    // Without the file there are no tags, and only the built-in exclusions apply.
    if (const auto text = Files::TryRead(path)) Read(content, *text);
  } catch (const FormatError& error) {
    throw FormatError(Format("{0}: {1}", path, error.Message()));
  }
}

void PackRules::Read(const std::string& content, std::string_view text) {
  const Json rules = ParseJson(text);
  for (const auto& [member, value] : rules.items()) {
    if (member == "exclude") {
      excluded_ = Names(value, member);
    } else if (member == "onDemand") {
      on_demand_tags_ = Names(value, member);
    } else if (member == "tags" && value.is_object()) {
      for (const auto& [tag, folders] : value.items()) folders_by_tag_[tag] = Names(folders, tag);
    } else {
      throw FormatError(Format("\"{0}\" is not the list \"exclude\" or \"onDemand\", or the object \"tags\"", member));
    }
  }
  // This waits until all members are read, because "onDemand" may stand before "tags".
  for (const std::string& tag : on_demand_tags_) {
    if (!folders_by_tag_.contains(tag)) throw FormatError(Format("there is no tag \"{0}\"", tag));
  }
  for (const auto& [tag, folders] : folders_by_tag_) {
    for (const std::string& folder : folders) {
      if (!Files::DirectoryExists(Paths::Combine(content, folder)))
        throw FormatError(Format("there is no folder \"{0}\"", folder));
    }
  }
}

bool PackRules::Excludes(std::string_view path) const {
  // A dot at the start of any part hides the path: ".cache/a" as well as "ui/.cache/a".
  const bool hidden = path.starts_with('.') || Text::Contains(path, "/.");
  return hidden || path == kRulesFile || IsWithinAny(path, excluded_);
}

std::vector<std::string> PackRules::TagsOf(std::string_view folder) const {
  std::vector<std::string> tags;
  for (const auto& [tag, folders] : folders_by_tag_) {
    // A folder may have several tags, and takes on those of the folders above it.
    if (IsWithinAny(folder, folders)) tags.push_back(tag);
  }
  return tags;
}

bool PackRules::IsOnDemand(const std::vector<std::string>& tags) const {
  // One on-demand tag among several is enough, and a folder without tags is never on demand.
  return std::ranges::find_first_of(tags, on_demand_tags_) != tags.end();
}

}  // namespace Pack
