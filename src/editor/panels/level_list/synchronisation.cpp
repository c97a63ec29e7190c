// LELevelListPanel and its mediator: following the server and the local files.
#include <algorithm>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/remote/levels/level_sync.h"
#include "editor/remote/remote_commands.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/level_editor.h"
#include "editor/shell/panel_interfaces.h"
#include "editor/shell/services.h"
#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

void LELevelListPanel::OnSignedIn() const {
  if (first_pull_) EditorBus::Notify<FirstAuthCommand>(true);
}

Task<> LELevelListPanel::OnLevelListUpdate(std::vector<RemoteLevelInfo> pull_list) {
  // A file that has been put into the folder since must not be taken for missing, and written over. Nor must a level
  // that another editor has saved.
  LevelDataProxy::Get()->LoadLocalLevelIds();
  LevelDataProxy::Get()->TakeChangedElsewhere();
  const ListDifference difference = ReconcileLevelList(pull_list);
  // At the end of the pull these entries would go over what another editor has saved by then.
  CatchAndLog([] { LevelDataProxy::Get()->SaveLocalVersion(); });
  Toast("Pull remote level success!");
  const bool first = std::exchange(first_pull_, false);

  // The first list comes unasked, and so never touches a level that was changed here.
  std::vector<int32_t> ids;
  if (first) {
    for (const Ref<Button> button : {pullAllBtn, pushBtn, pullBtn}) button->SetInteractable(true);
  } else if (!difference.conflicts.empty()) {
    const std::string question = "Conflicted! Replace with remote?\nLevels:" + Text::Join(",", difference.conflicts);
    if (co_await LEAlertView::Popup(question) != LEAlertView::kOk) co_return MergeRemoteLevelList();
    ids = difference.conflicts;
  }
  ids.insert(ids.end(), difference.new_levels.begin(), difference.new_levels.end());
  ids.insert(ids.end(), difference.updates.begin(), difference.updates.end());

  if (first || !ids.empty()) Log::Info(Format("{0} level(s) to update", ids.size()));
  if (!ids.empty()) {
    EditorBus::Notify<PullSelectedLevelsCommand>(Text::Join(",", ids));
  } else {
    MergeRemoteLevelList();
  }
}

Task<> LELevelListPanel::OnLevelSetUpdate(std::vector<FetchedLevel> data) {
  Log::Info("OnLevelSetUpdate/> begin");
  const bool has_selected = std::ranges::count(data, selected_level_id_, &RemoteLevelInfo::id) > 0;
  co_await StoreFetchedLevels(std::move(data));
  Log::Info("OnLevelSetUpdate/> merge remote list");
  MergeRemoteLevelList();
  // The next push must not take the replaced level's comment.
  if (has_selected) OnItemClick(selected_level_id_);
  Log::Info("OnLevelSetUpdate/> final");
}

void LELevelListPanel::OnLevelUpdate(int32_t id) {
  const LocalLevelListingVO* row = LevelRepo::MarkEdited(id);
  row ? UpdateItemView(*row) : MergeRemoteLevelList();
  OnItemClick(selected_level_id_);
}

// Saving what is still on the board would take back the pull, or the tool's work, unseen.
Task<> LELevelListPanel::OnLevelFileReplaced() {
  const auto state = LevelDataProxy::Get();
  const int32_t id = state->CurrentLevelId();
  // What is typed into the rules dialog is no edit of the level until that closes.
  co_await Until([] { return !LevelEditor::Instance()->GetComponentInChildren<ConfigEditor>(); });
  if (state->HasChange()) {
    const std::string question =
        Format("The file of level {0} has been replaced.\nOpen it and discard your unsaved edits?", id);
    if (co_await LEAlertView::Popup(question) != LEAlertView::kOk) {
      co_return Services::ShowToast(Format("Saving will write over the new level {0}.", id));
    }
  }
  if (state->CurrentLevelId() != id) co_return;

  const LevelPtr before = state->LevelMeta();
  reopening_ = true;
  const ScopeExit reopened([this] { reopening_ = false; });
  EditorBus::Notify<EnterLevelCommand>(id);
  if (state->LevelMeta() == before) {
    Services::ShowError(Format("The new level {0} cannot be opened. Saving will write over it.", id));
  } else if (!GetObject().ActiveSelf()) {
    Services::ShowToast(Format("The file of level {0} has been replaced, and is open now.", id));
  }
}

void LELevelListPanel::OnLevelSyncDone(const RemoteLevelInfo& data) {
  if (const LocalLevelListingVO* row = LevelRepo::SyncRemote(data)) UpdateItemView(*row);
  Services::ShowToast("Done.");
  OnItemClick(selected_level_id_);
  SetCommentChanged(false);
  PushNextOfBatch();
}

void LELevelListPanel::OnLevelPushFailed(const LevelFailure& failure) {
  push_many_.reset();
  Services::ShowError(Format("Push of level {0} failed. {1}", failure.first, failure.second));
}

void LELevelListPanel::OnLevelPushCommentDone(const RemoteLevelInfo& data) {
  LevelRepo::SyncComment(data);
  SetCommentChanged(false);
  Services::ShowToast("Push comment done.");
}

std::vector<std::string_view> LELevelListPanelMediator::NotificationInterests() const {
  using namespace Notifications;
  return {LevelListUpdate,      LevelSetUpdate,  LevelLocalChanged, LevelSyncDone, AuthenticationChanged,
          LevelPushCommentDone, LevelPushFailed, LevelFileReplaced, Authenticated};
}

void LELevelListPanelMediator::HandleNotification(const Notification& note) {
  using namespace Notifications;
  const std::string& name = note.Name();
  if (name == LevelListUpdate) view_->OnLevelListUpdate(note.Body<std::vector<RemoteLevelInfo>>());
  if (name == LevelSetUpdate) view_->OnLevelSetUpdate(note.Body<std::vector<FetchedLevel>>());
  if (name == LevelLocalChanged) view_->OnLevelUpdate(note.Body<int32_t>());
  // A question that is still open holds for the latest file too.
  if (name == LevelFileReplaced && reopening_.IsDone()) reopening_ = view_->OnLevelFileReplaced();
  if (name == LevelSyncDone) view_->OnLevelSyncDone(note.Body<RemoteLevelInfo>());
  if (name == AuthenticationChanged) UpdateAuthentication();
  if (name == LevelPushCommentDone) view_->OnLevelPushCommentDone(note.Body<RemoteLevelInfo>());
  if (name == LevelPushFailed) view_->OnLevelPushFailed(note.Body<LevelFailure>());
  if (name == Authenticated) view_->OnSignedIn();
}

void LELevelListPanelMediator::UpdateAuthentication() {
  const auto account = AuthProxy::Get();
  view_->SetAuthor(account->IsAuthenticated() ? account->AuthName() : "No Author...");
}

}  // namespace Match3Editor
