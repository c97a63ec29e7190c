// LELevelListPanel: the managers' tools that need the window or its selection.
#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/foreign_levels.h"
#include "editor/remote/levels/level_maintenance.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/services.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

// Checks only that a level is selected, so unlike OnPushBtnClicked it also sends a level without
// changes.
void LELevelListPanel::OnForcePush() {
  if (!NoSelect()) CaptureAndPush(selected_level_id_, comment->Text());
}

void LELevelListPanel::StartBatch(std::vector<int32_t> level_ids) {
  // An empty list must not become a batch, and the toast tells the user that there was nothing to
  // push.
  if (level_ids.empty()) return Services::ShowToast("Not found");
  push_many_ = {std::move(level_ids)};
  PushNextOfBatch();
}

// Starts one push per call and moves the index on beforehand, so the next call continues with the
// following level. With the levels 5 and 9, the first two calls push them, and the third finds the
// batch over and clears it. That last call matters, because PushAllNewAndChangedLevels refuses to
// start while a batch exists.
void LELevelListPanel::PushNextOfBatch() {
  if (!push_many_ || push_many_->IsOver()) return push_many_.reset();
  const int32_t id = push_many_->List[push_many_->Index++];
  // Selecting first loads this level's comment into the field and its grid into the preview.
  // Without it, the push would take the text and picture of the level before.
  SelectItem(id);
  CaptureAndPush(id, comment->Text());
}

void LELevelListPanel::PushAllNewAndChangedLevels() {
  if (!MayPush()) return;
  if (push_many_) return Services::ShowToast("Pushing levels, wait.");
  std::vector<int32_t> ids;
  for (const LocalLevelListingVO& row : LevelRepo::LocalVersionList()) {
    const bool changed = row.Status == LevelItemStatus::NEW || row.Status == LevelItemStatus::LOCAL_NEWWER;
    // A save hides from the row that the server's is newer, and a file without an entry may be older than any.
    const RemoteLevelInfo* remote = LevelRepo::FindRemoteVersion(row.Id);
    // With 7 on the server and 5 as the newest known here, the level is left out, as a push would
    // cover work that this editor has not seen. With 7 on both sides it goes along. A level that
    // the server lacks is never outdated.
    const bool outdated = remote && remote->version > LevelDataProxy::Get()->GetLevelLocalVersion(row.Id).NewestKnown();
    if (changed && !outdated) ids.push_back(row.Id);
  }
  // Caught here for a clearer message than the "Not found" of StartBatch.
  if (ids.empty()) return Services::ShowToast("No new or modified levels.");
  // The log and the toast come before the ids are moved into the batch, which leaves the vector
  // unusable for them.
  Log::Info("Push new/modified levels:\n" + Text::Join("\n", ids));
  Services::ShowToast(Format("Push {0} new/modified level(s).", ids.size()));
  StartBatch(std::move(ids));
}

void LELevelListPanel::ZMgrToolRePushByIds() {
  StartBatch({5744,  5745,  5746,  5748,  5755,  5756,  7876,  7877,  7878,  7887,  7892,  7897,  11136,
              15139, 15150, 16227, 16231, 16238, 16243, 16248, 16262, 17076, 17079, 17081, 17087, 17104});
}

void LELevelListPanel::ZMgrToolPushRange() { StartBatch(LevelRepo::Range(62101, 62298)); }

void LELevelListPanel::OnPushAllGalleryClicked() { LevelMaintenance::PushGalleryAsync(LevelRepo::Range(), Captures()); }

void LELevelListPanel::OnPushSelGalleryClicked() {
  if (NoSelect()) return;
  // The same id as start and end limits the upload to the selected level.
  LevelMaintenance::PushGalleryAsync(LevelRepo::Range(selected_level_id_, selected_level_id_), Captures());
}

Task<> LELevelListPanel::OnPushFromGalleryClicked() {
  const auto answer =
      co_await LEInputView::Popup("Input level id:", "startNumber, endNumber", "", InputContentType::Standard);
  // Cancelling and an empty answer both end quietly.
  if (Text::IsNullOrEmpty(answer)) co_return;
  const std::vector<std::string> parts = Text::Split(*answer, ",");
  // Exactly one comma is needed: "10,20" passes, while "10" and "1,2,3" are turned down.
  if (parts.size() != 2) co_return Services::ShowToast("Input level id: startNumber, endNumber");
  const auto start = TryParse<int32_t>(parts[0]);
  const auto end = TryParse<int32_t>(parts[1]);
  if (!start) co_return Services::ShowToast("Input level id: CAN NOT parse startNumber");
  if (!end) co_return Services::ShowToast("Input level id: CAN NOT parse endNumber");
  if (*end < *start) co_return Services::ShowToast("startNumber must be less than endNumber");
  co_await Seconds(1);
  co_await LevelMaintenance::PushGalleryAsync(LevelRepo::Range(*start, *end), Captures());
}

Task<> LELevelListPanel::OnSaveOneGalleryClicked() {
  if (NoSelect()) co_return;
  // Kept for the toast, since the selection may change during the capture.
  const int32_t id = selected_level_id_;
  co_await Services::CaptureGameViewAsync(id, true);
  Services::ShowToast(Format("Level {0} exported to ./Temp/_Capture.jpg", id));
}

void LELevelListPanel::ZMgrToolOssPutAll() { LevelMaintenance::OssPutLevelStep(0, LevelRepo::Count()); }

void LELevelListPanel::ZMgrToolOssPutOne() {
  const int32_t index = LevelRepo::IndexOf(selected_level_id_);
  // The step takes positions in the list, not level ids, and its end is exclusive: a level in row
  // 4 gives 4 and 5. NoSelect comes first for its toast.
  if (!NoSelect() && index >= 0) LevelMaintenance::OssPutLevelStep(index, index + 1);
}

void LELevelListPanel::ZMgrToolOssPutFromSelect() {
  const int32_t index = LevelRepo::IndexOf(selected_level_id_);
  if (!NoSelect() && index >= 0) LevelMaintenance::OssPutLevelStep(index, LevelRepo::Count());
}

Task<> LELevelListPanel::ZMgrToolPullLastHistory() {
  const int32_t id = selected_level_id_;
  // The question precedes the fetch, which replaces the local copy.
  if (NoSelect() || !co_await MayDiscardChanges(id)) co_return;
  const int32_t version = LevelDataProxy::Get()->GetLevelLocalVersion(id).version;
  Log::Info(Format("version = {0}", version));
  // A local version 5 fetches 4. Below 1 there is no earlier version to ask for, so the request is
  // skipped and the same toast appears.
  if (version < 1 || !co_await WhileWaiting(ETServer::GetLevelSync(id, version - 1))) Services::ShowToast("Not found");
}

void LELevelListPanel::ZMgrToolSaveForeignLevels() { PullForeignStep(1, 951); }

void LELevelListPanel::ZMgrToolConvertForeignLevels() {
  ConvForeignToPrepare(1, 150);
  Services::ShowToast("Conv Quillet Done!");
}

void LELevelListPanel::ZMgrToolConvertForeignLevelsAndCopy() {
  ConvForeignToPrepare(1, 151);
  ConvForeignToEditor(1, 151);
  Services::ShowToast("Conv Quillet Done!");
}

// Takes each level through the editor as a designer would: select, open, import, save, show the
// list again and push. The pauses let each step be seen and add up to 18 seconds for a level that
// gets through. A level that fails at a step is given up, and the loop goes on with the next.
Task<> LELevelListPanel::RefreshForeignLevel() {
  constexpr float kPause = 3;
  managerPanel->SetActive(false);
  for (int32_t id = 1061; id <= 1099; ++id) {
    // Leaves out 1070, 1080 and 1090, and ids without a row.
    if (id % 10 == 0 || !LevelRepo::Find(id)) continue;
    // The designer can work the editor in the pauses, and another level must not be overwritten for that.
    const auto is_open = [id] { return LevelDataProxy::Get()->CurrentLevelId() == id; };
    Log::Info(Format("Importing level {0}.", id));
    SelectItem(id);
    co_await Seconds(kPause);
    // The selection is compared first, since OnEditBtnClicked opens whatever is selected by then.
    if (selected_level_id_ != id || !OnEditBtnClicked()) continue;
    co_await Seconds(kPause);
    if (!is_open()) continue;
    const auto import = std::make_shared<ViewOperations::ImportForeignLevelOperation>();
    // The outside level's number is the id less 1000, so 1061 imports 61.
    co_await import->Import(ToText(id - 1000));
    if (import->IsFailure()) {
      ReportError(Format("Level {0} has not been imported: {1}", id, import->Error()));
      continue;
    }
    co_await Seconds(kPause);
    // Tested again because the import and the pause gave time to open another level, which the
    // save would otherwise hit.
    if (!is_open()) continue;
    EditorBus::Notify<SaveLevelCommand>();
    co_await Seconds(kPause);
    // Opening the level has hidden the window, and the push below works on its selection.
    Show();
    SelectItem(id);
    co_await Seconds(kPause);
    OnPushBtnClicked();
    co_await Seconds(kPause);
    Log::Info(Format("Imported level {0}.", id));
  }
}

}  // namespace Match3Editor
