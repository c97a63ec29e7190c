// LELevelListPanel: what a designer does with whole levels.
#include <algorithm>

#include "editor/model/le_path_utility.h"
#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/le_global.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/remote/ai/ai_records.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/remote/remote_commands.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/grid/grid_view.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/render/camera.h"
#include "platform/scene/waits.h"
#include "platform/ui/events/event_system.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Anything but the OK answer counts as a refusal.
Task<bool> Confirm(std::string question) { co_return co_await LEAlertView::Popup(question) == LEAlertView::kOk; }

// 0 for an answer that is empty or, with a toast, no level id.
int32_t ValidateInputLevelId(std::string_view input) {
  // A cancelled dialog and an emptied field both arrive here as an empty text and end quietly,
  // since neither is a mistake worth a toast.
  if (input.empty()) return 0;
  const std::optional<int32_t> id = TryParse<int32_t>(input);
  if (id && *id >= 1 && *id <= LEGlobal::LEVEL_CREATE_LIMIT) return *id;
  // The text depends on whether the input parsed: 0 is a number out of range and gets the first
  // message, while "abc" gets the second.
  Services::ShowToast(Format(id ? "Level id must between 1-{0}" : "Level id must be a valid number(1-{0})",
                             LEGlobal::LEVEL_CREATE_LIMIT));
  return 0;
}

Task<int32_t> AskForNewId() {
  const std::vector<int32_t>& ids = LevelDataProxy::Get()->LocalLevelIds();
  // Suggests one above the highest local id, so 3, 7 and 5 give 8 and gaps are not filled. The
  // empty case must be handled apart because the maximum of an empty range is undefined. The sum
  // is made in 64 bits so that it cannot overflow at the largest id. The suggestion is checked
  // like any typed id when it comes back.
  const int64_t next = ids.empty() ? 1 : int64_t{std::ranges::max(ids)} + 1;
  const auto answer = co_await LEInputView::Popup("Input level id:", ToText(next), InputContentType::IntegerNumber);
  co_return ValidateInputLevelId(answer.value_or(""));
}

}  // namespace

Task<bool> LELevelListPanel::MayDiscardChanges(int32_t level_id) {
  // Another editor may have changed it.
  LevelDataProxy::Get()->TakeChangedElsewhere();
  co_return !LevelDataProxy::Get()->CheckLocalChanged(level_id) || co_await Confirm("Discard local changes?");
}

Task<> LELevelListPanel::OnNewBtnClicked() {
  const int32_t id = co_await AskForNewId();
  // 0 means cancelled or refused, and a refusal has already been toasted.
  if (id == 0) co_return;
  if (LEPathUtility::IsBinaryLevelFileExist(id)) co_return Services::ShowToast(Format("Level {0} already exist", id));
  EditorBus::Notify<CreateLevelCommand>(id);
  // SelectItem works even if the window has been hidden meanwhile. FocusItem selects only in a
  // shown window, but also scrolls to the row.
  SelectItem(id);
  FocusItem(id);
}

Task<> LELevelListPanel::OnSaveAsBtnClicked() {
  // Read before the first wait, because the selection may change while the dialogs are open.
  const int32_t from = selected_level_id_;
  const int32_t id = co_await AskForNewId();
  if (id == 0) co_return;
  // The question comes only for an id that is taken, because && stops at the first false operand.
  if (LEPathUtility::IsBinaryLevelFileExist(id) &&
      !co_await Confirm(Format("Level {0} already exist.\nReplace with Level {1}?", id, from))) {
    co_return;
  }
  // The source comes first: saving level 12 as 40 sends (12, 40).
  EditorBus::Notify<CopyLevelCommand>(IntPair(from, id));
  // The list is merged before the selection, because ShowSelection drops a selected id that has no
  // row.
  MergeRemoteLevelList();
  SelectItem(id);
  FocusItem(id);
}

Task<> LELevelListPanel::OnDelBtnClicked() {
  // The level named in the question is the one deleted, even if the selection moves before the
  // answer.
  const int32_t id = selected_level_id_;
  if (!co_await Confirm(Format("Delete level {0}", id))) co_return;
  Files::Delete(LEPathUtility::GetBinaryLevelPath(id));
  // The file goes first, then its version entry, and the ids are loaded again before the merge
  // builds the rows from the new state. If the row is gone, the merge also clears the selection in
  // a shown window.
  LevelDataProxy::Get()->DeleteLocalVersion(id);
  LevelDataProxy::Get()->LoadLocalLevelIds();
  MergeRemoteLevelList();
}

Task<> LELevelListPanel::OnClearBtnClicked() {
  // Two questions guard this, and refusing either one leaves everything as it is.
  if (!co_await Confirm("Delete <color=red>ALL</color> local levels?")) co_return;
  if (!co_await Confirm("<color=red>*** CONFIRM AGAIN ***</color>")) co_return;
  LevelDataProxy::Get()->ClearLocal();
  MergeRemoteLevelList();
  Services::ShowToast("Done");
}

bool LELevelListPanel::OnEditBtnClicked() {
  if (selected_level_id_ < 0) return false;
  // The command returns no result, so success is read from the level object: if it is another one
  // after the command, the level was opened. This counts only what the command does before Notify
  // returns.
  const LevelPtr before = LevelDataProxy::Get()->LevelMeta();
  EditorBus::Notify<EnterLevelCommand>(selected_level_id_);
  const bool opened = LevelDataProxy::Get()->LevelMeta() != before;
  if (opened) Hide();
  return opened;
}

void LELevelListPanel::onTestBtnClicked() { EditorBus::Notify<OnTestLevelCommand>(selected_level_id_); }

// The flag is inverted: first_pull_ stays true until the server's first list has come.
bool LELevelListPanel::IsConnected() const {
  if (first_pull_) Services::ShowToast("Couldnot connect to server.");
  return !first_pull_;
}

bool LELevelListPanel::MayPush() const {
  // The connection is tested first, so that a failure shows one toast and not two.
  if (!IsConnected()) return false;
  const bool signed_in = AuthProxy::Get()->IsAuthenticated();
  if (!signed_in) Services::ShowToast("Login first!");
  return signed_in;
}

Task<> LELevelListPanel::OnPullBtnClicked() {
  const int32_t id = selected_level_id_;
  // The order matters: without a connection there is a toast and no question about local changes.
  if (IsConnected() && co_await MayDiscardChanges(id)) EditorBus::Notify<PullLevelCommand>(id);
}

void LELevelListPanel::OnPullAllBtnClicked() {
  if (IsConnected()) EditorBus::Notify<PullLevelListCommand>(true);
}

void LELevelListPanel::OnPushBtnClicked() {
  if (!MayPush()) return;
  // An unchanged level stops here with a toast. OnForcePush goes around this test and those of
  // MayPush.
  if (!LevelDataProxy::Get()->CheckLocalChanged(selected_level_id_)) return Services::ShowToast("No change.");
  CaptureAndPush(selected_level_id_, comment->Text());
}

// Bundles the ways to take the pictures that go with a pushed level. The edit view reads the
// preview's first page when it is called, not when it is made, so it sees the layout that
// CaptureAndPush has waited for.
ETServer::LevelUploadObject::Captures LELevelListPanel::Captures() {
  const auto edit_view = [window = Ref(this)] {
    const auto preview = window->gridPreview->GetComponent<GridPreview>();
    return Services::CaptureEditView(window->GetComponentInParent<Camera>(), BoxOf(preview->Page(0).gridConverter),
                                     {preview->GetWidth(), preview->GetHeight()});
  };
  return {edit_view, [](int32_t level_id) { return Services::CaptureGameViewAsync(level_id); },
          [](int32_t level_id) { return Services::CaptureGameView(level_id); }};
}

// The grid's picture is taken from the screen, so its first page must be in sight, laid out and uncovered.
Task<> LELevelListPanel::CaptureAndPush(int32_t level_id, std::string level_comment) {
  // Remembered because the window has to be active for the picture, and is hidden again at the end
  // if it was hidden before.
  const bool was_shown = GetObject().ActiveSelf();
  GetObject().SetActive(true);
  managerPanel->SetActive(false);
  ScrollRect& pages = *gridPreview->GetComponent<ScrollRect>();
  // The scrolling is stopped before the position is set, or its remaining momentum could carry the
  // first page away before the frame ends.
  pages.StopMovement();
  pages.SetVerticalNormalizedPosition(1);
  // Nothing covers the list yet, and a further press in this frame would push again.
  EventSystem::Current().Enabled = false;
  // Runs when the coroutine's body is left, by an exception too, so that the editor cannot stay
  // deaf to input after a failed push.
  const ScopeExit listen([] { EventSystem::Current().Enabled = true; });
  // The changes above reach the screen only once this frame has been laid out and drawn.
  co_await EndOfFrame();
  EditorBus::Notify<PushLevelCommand>(
      std::make_shared<ETServer::LevelUploadObject>(level_id, level_comment, Captures()));
  if (!was_shown) GetObject().SetActive(false);
}

void LELevelListPanel::OnPushCommentClicked() {
  // Sends the comment without the level, and does nothing while the comment is unedited.
  if (comment_changed_) EditorBus::Notify<PushCommentLevelCommand>(LevelComment(selected_level_id_, comment->Text()));
}

Task<> LELevelListPanel::OnAiBtnClicked() {
  if (first_pull_) co_return Services::ShowToast("Push level first.");
  if (NoSelect()) co_return;
  const int32_t id = selected_level_id_;
  // Read before the question, so the view gets the version that was local when the button was
  // pressed.
  const int32_t version = LevelDataProxy::Get()->GetLevelLocalVersion(id).version;
  // A level that was made here has the version 0, which the server does not know.
  if (version == -1 || !LevelRepo::FindRemoteVersion(id)) co_return Services::ShowToast("Level not found.");
  // The service plays the server's version; the local file stays as it is.
  if (co_await MayDiscardChanges(id)) EditorBus::Notify(Notifications::AiRobotPlayUIShow, AiLevelName(id, version));
}

void LELevelListPanel::OnAiBatchBtnClicked() { EditorBus::Notify(Notifications::AiRobotBatchUIShow); }

void LELevelListPanel::OnAuthorNameClicked() { Services::ShowView<UINode>("AuthView"); }

}  // namespace Match3Editor
