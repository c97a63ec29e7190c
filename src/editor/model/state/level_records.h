// What the editor knows about a level besides its content. Times are Unix seconds, but for the mark of a local change,
// which is one of the editor's time stamps (time_stamps.h).
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "platform/base/enum_names.h"

namespace Match3Editor {

class LevelMeta;

// A level as the level server has it.
struct RemoteLevelInfo {
  int32_t id = 0;
  int32_t version = 0;
  int32_t saveTime = 0;
  std::optional<std::string> author;
  std::optional<std::string> comment;
  std::shared_ptr<LevelMeta> data;  // Null in a list's entries.
};

// How a local file stands to the server's.
struct LocalLevelInfo {
  int32_t id = 0;
  int32_t version = 0;  // With which it was last synchronised.
  std::optional<std::string> author;
  int32_t saveTime = 0;
  std::optional<std::string> comment;
  int32_t localEditAt = 0;  // 0 while the file is as it was synchronised.
  int32_t replaces = -1;    // The newer version in whose place an old one was taken; else -1.

  // As far as the marks tell.
  bool IsOfSameFile(const LocalLevelInfo& other) const {
    return version == other.version && localEditAt == other.localEditAt;
  }
  // What a change here is meant to follow. Anything newer on the server is somebody else's.
  int32_t NewestKnown() const { return std::max(version, replaces); }
};

enum class LevelItemStatus { NO_CHANGE, NEW, LOCAL_NEWWER, REMOTE_NEWWER };
LUMO_ENUM_NAMES(LevelItemStatus, NO_CHANGE, NEW, LOCAL_NEWWER, REMOTE_NEWWER)

}  // namespace Match3Editor
