// The managers' tools that rewrite or send many levels. Every level that one of them writes is marked as changed here.
// They write only once they have read everything, so a level that cannot be read leaves all as they were.
#pragma once

#include <cstdint>
#include <vector>

#include "editor/remote/server/level_upload_object.h"

namespace Match3Editor {

class LevelMaintenance {
 public:
  // Compares each level with what opening and saving would make of it, and saves that if it changes the targets of the
  // elements 15 or 32.
  static void ZMgrToolReSaveLevels();
  // In the levels 2000 to 2150 that have the colour 5 but not 2, replaces it with 2.
  static void ZMgrToolModify();
  // Follows the entries [source id, target id, moves to add] of snapShot/AddStep.json, three folders above the content,
  // and lists what it did in result.json beside it. A malformed file changes nothing.
  static void ZMgrToolAddStep();
  static void LogElementsNoContains(int32_t start_id, int32_t ended_id, int32_t element_id);
  static void LogSomethings() { LogElementsNoContains(1, 99999, 2); }

  // These two run under the waiting overlay, and stop at the first failure.
  static Engine::Task<> PushGalleryAsync(std::vector<int32_t> level_ids,
                                         ETServer::LevelUploadObject::Captures captures);
  // Puts the files of the rows from `c` up to, but not, `e` into the object storage.
  static Engine::Task<> OssPutLevelStep(int32_t c, int32_t e);
};

}  // namespace Match3Editor
