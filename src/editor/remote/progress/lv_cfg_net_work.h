// The step-progress tool's client of the configuration API. As with ETServer, a task never fails: whatever goes wrong
// is its reply. Each call switches the tool's waiting overlay on and off again.
#pragma once

#include <string>
#include <vector>

#include "editor/remote/server/et_server.h"

namespace Match3Editor {

class LvCfgNetWork {
 public:
  using Reply = ETServer::Reply;

  static constexpr std::string_view kPushComment = "test";

  // These give the bytes of a LevelConfigData and of a LevelConfigDataList.
  static Reply PullLevel(const std::string& level_id);
  static Reply PullAllLevel() { return HttpGetProto("getList_fb?"); }

  // Stores the level's curves as a new version, which the reply has, and copies them to object storage. When that copy
  // fails the push counts as failed, though the server has the version. With `ignore_waiting` the overlay is left
  // alone.
  static Reply PushLevel(std::string level_id, bool ignore_waiting);
  // All at once; the first to end takes the overlay away.
  static std::vector<Reply> PushAllLevel(const std::vector<std::string>& level_ids);

 private:
  static Reply HttpGetProto(std::string action);
};

}  // namespace Match3Editor
