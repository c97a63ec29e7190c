/*
 * Runs jobs over many levels. The tools that rewrite read the level files, gather the new contents
 * in a FilesById and hand it to LevelDataProxy::SaveChanges once, after their loop. The tools that
 * send take one level after another through ETServer. Ids and rows come from LevelRepo, except
 * where the caller or AddStep.json names the levels, so LevelRepo's rows must have been merged
 * before, or there is nothing to work on.
 */
#include "editor/remote/levels/level_maintenance.h"

#include <algorithm>
#include <array>

#include "editor/model/le_path_utility.h"
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_meta_comparer.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/level_repo.h"
#include "platform/base/device.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Throws where the file yields no level, so callers use the result without a check for null.
LevelPtr ReadLevel(int32_t id, bool sync_to_runtime = false) {
  const LevelPtr level = LevelMeta::DeserializeFlatbuffersFile(LEPathUtility::GetBinaryLevelPath(id), sync_to_runtime);
  if (!level) throw FormatError(Format("the file of level {0} holds no level", id));
  return level;
}

std::string SnapshotPath(std::string_view name) {
  return Paths::Normalise(Paths::Combine(Device::ContentDirectory(), "../../../snapShot", name));
}

struct AddedMoves {
  int32_t source, target, moves;
};

std::vector<AddedMoves> ReadAddedMoves(const std::string& path) {
  const Json entries = ParseJson(Files::ReadText(path), path);
  const auto is_entry = [](const Json& entry) {
    // An entry may be longer than three, but every element must be an integer. [7, 8, 5, 1]
    // passes, and its last number is ignored.
    return entry.is_array() && entry.size() >= 3 && std::ranges::all_of(entry, &Json::is_number_integer);
  };
  if (!entries.is_array() || !std::ranges::all_of(entries, is_entry)) {
    throw FormatError(path + " must be a list of [source id, target id, moves]");
  }
  std::vector<AddedMoves> steps;
  for (const Json& entry : entries) {
    // Read as 64 bits first, so that a number too large for 32 reaches Narrow whole.
    const auto number = [&](size_t index) { return Narrow<int32_t>(entry[index].get<int64_t>()); };
    steps.push_back({number(0), number(1), number(2)});
  }
  return steps;
}

// Looks for the element among the items, the initial board and the main drop. Of a board or drop
// entry only the first number counts, and an empty entry names nothing.
bool Uses(const LevelMeta& level, int32_t element_id) {
  const auto names = [&](const IntArray& entry) { return !entry.empty() && level.StandsFor(entry[0], element_id); };
  return std::ranges::any_of(level.Items(), [&](const ItemPtr& item) { return item && item->id == element_id; }) ||
         std::ranges::any_of(level.config->initBoard, names) || std::ranges::any_of(level.config->mainDrop, names);
}

}  // namespace

void LevelMaintenance::ZMgrToolReSaveLevels() {
  std::string report;
  FilesById changed;
  for (const int32_t id : LevelRepo::Range()) {
    const LevelPtr stored = ReadLevel(id);
    // Stands for opening and saving: the file is read a second time with the runtime form, written
    // to bytes and read back without it. `stored` keeps the file's own contents for the
    // comparison.
    const LevelPtr saved_again = LevelMeta::DeserializeFlatbuffers(ReadLevel(id, true)->SerializeToBinary(id), false);
    Log::Info(Format("Compare level {0}", id));
    // An error in the comparison is logged and skips this level alone, whereas one in the reads
    // above ends the tool before anything is saved.
    CatchAndLog([&] {
      const bool equal = LevelMetaComparer::Equals(*stored, Deref(saved_again, "the saved level"));
      Log::Info(Format("{0} {1}", id, equal));
      if (equal) return;
      // Takes no level, so it has to follow the Equals call whose difference it tells.
      const std::string difference = LevelMetaComparer::FirstDifferenceOfEquals();
      const auto tells = [&](std::string_view part) { return Text::Contains(difference, part); };
      // The text must mention "config.targets" and also "15" or "32". A level that differs in
      // another way is logged as unequal, but neither reported nor saved.
      if (!tells("config.targets") || !(tells("15") || tells("32"))) return;
      report += Format("Lv[{0}] - {1}\n", id, difference);
      changed.insert_or_assign(id, FlatBuffersHelp::Serialize(*saved_again));
    });
  }
  LevelDataProxy::Get()->SaveChanges(changed);
  Log::Info(report);
}

void LevelMaintenance::ZMgrToolModify() {
  FilesById changed;
  for (const int32_t id : LevelRepo::Range(2000, 2150)) {
    const LevelPtr level = ReadLevel(id);
    // Where 2 is already present, the replacement would merge two elements that the level keeps
    // apart.
    if (!level->HasElement(5) || level->HasElement(2)) continue;
    level->ReplaceItem(5, 2);
    level->ReplaceColor(32, 5, 2);
    level->ReplaceTarget(21, 10005, 10002);
    level->ReplaceTarget(65, 10005, 10002);
    changed.insert_or_assign(id, FlatBuffersHelp::Serialize(*level));
  }
  LevelDataProxy::Get()->SaveChanges(changed);
}

void LevelMaintenance::ZMgrToolAddStep() {
  Json records = Json::array();
  FilesById changed;
  // If level 7 has 20 moves, the entries [7, 8, 5] and [8, 9, 3] give level 8 25 moves and level 9
  // 28, because the second starts from the pending level 8. The source itself changes only when it
  // is also the target.
  for (const auto& [source, target, moves] : ReadAddedMoves(SnapshotPath("AddStep.json"))) {
    // An entry builds on those before it.
    const Bytes* pending = changed.TryGet(source);
    const LevelPtr level = pending ? LevelMeta::DeserializeFlatbuffers(*pending, false) : ReadLevel(source);
    const int32_t before = level->config->move;
    // Added in 64 bits, so the sum cannot overflow before Narrow receives it.
    level->config->move = Narrow<int32_t>(int64_t{before} + moves);
    changed.insert_or_assign(target, FlatBuffersHelp::Serialize(*level));
    Log::Info(Format("from:{0} to:{1} ", source, target));
    records.push_back({source, target, before, level->config->move});
  }
  LevelDataProxy::Get()->SaveChanges(changed);
  // Written after the save, so a save that throws leaves the earlier result.json as it was.
  Files::Write(SnapshotPath("result.json"), DumpJson(records));
}

void LevelMaintenance::LogElementsNoContains(int32_t start_id, int32_t ended_id, int32_t element_id) {
  // An `ended_id` that has no row lifts the upper bound. LogSomethings passes 99999, so unless
  // that level exists the search runs to the last row.
  std::vector<int32_t> ids = LevelRepo::Range(start_id, LevelRepo::Find(ended_id) ? ended_id : INT32_MAX);
  std::erase_if(ids, [&](int32_t id) { return Uses(*ReadLevel(id), element_id); });
  Log::Info(Format("NO contain {0}: {1}", element_id, Text::Join(",", ids)));
}

Task<> LevelMaintenance::PushGalleryAsync(std::vector<int32_t> level_ids,
                                          ETServer::LevelUploadObject::Captures captures) {
  const WaitingHold hold;
  for (int32_t n = 0; const int32_t id : level_ids) {
    const std::string line = Format("ovk/edit/> Push gallery of level {0} [{1}/{2}]", id, ++n, level_ids.size());
    const auto tell = [id](std::string_view why) {
      ErrorToast(Format("Push gallery of level {0} failed. {1}", id, why));
    };
    try {
      const auto upload = std::make_shared<ETServer::LevelUploadObject>(id, "", captures);
      co_await upload->LoadGamePreviewAsync({});
      const ServerReply reply = co_await ETServer::SetGamePicAsync(id, upload->GamePreviewB64());
      if (!reply.Ok()) co_return tell(reply.payload);
      Log::Info(line + " success.");
    } catch (const Error& error) {
      tell(error.Message());
      Log::Warning(line + " failed.");
      co_return Log::Exception(std::current_exception());
    }
  }
}

Task<> LevelMaintenance::OssPutLevelStep(int32_t c, int32_t e) {
  const WaitingHold hold;
  for (; c < e; ++c) {
    co_await Seconds(0.1f);
    // `c` is a position in the list and not a level id, and the toasts show this position too. The
    // row is looked up after each wait and its id copied, since a merge in the meantime may have
    // rebuilt the list.
    const int32_t id = At(LevelRepo::LocalVersionList(), c).Id;
    const int32_t version = LevelDataProxy::Get()->GetLevelLocalVersion(id).version;
    if (!co_await ETServer::OssPutLevel(id, version, LEPathUtility::GetBinaryLevelPath(id))) {
      co_return Toast(Format("Oss Push Level {0} Failure", c));
    }
    Toast(Format("Oss Push Level {0} Success", c), 0.8f);
  }
}

}  // namespace Match3Editor
