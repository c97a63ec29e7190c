// The window that lists the local levels with their state against the level-tool server, and starts all that a designer
// does with whole levels. What needs the server is refused until its first list has come. A refusal is a toast.
//
// The managers' tools show for the accounts in the setting "editor.managers", which are separated by commas.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "editor/remote/levels/level_sync.h"
#include "editor/remote/remote_commands.h"
#include "editor/remote/server/level_upload_object.h"
#include "editor/shell/ui_node.h"
#include "editor/shell/view_mediator.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

struct LocalLevelListingVO;
class LevelItemView;

class LELevelListPanel final : public UINode {
 public:
  // The rows and the selection

  void OnEditorInitialize() { MergeOnceStarted(); }
  void OnEditorLevelChanged() {
    if (!reopening_) Hide();
  }
  void SetAuthor(const std::string& name);
  void MergeRemoteLevelList();
  void UpdateListView();
  void UpdateItemView(const LocalLevelListingVO& row);

  // -1 until a level has been selected.
  int32_t SelectedLevelId() const { return selected_level_id_; }
  // True, with a toast, while there is none.
  bool NoSelect() const;
  void SelectItem(int32_t level_id);
  // Selects only while the window is shown.
  void OnItemClick(int32_t level_id);
  // Also scrolls the row to the top.
  void FocusItem(int32_t level_id);
  void SelectNeighbor(int32_t id, int32_t offset);
  void OnSlipDown() { SelectNeighbor(selected_level_id_, -1); }
  void OnSlipUp() { SelectNeighbor(selected_level_id_, 1); }

  // The designer's actions

  void OnGoBtnClicked();
  Engine::Task<> OnNewBtnClicked();
  Engine::Task<> OnSaveAsBtnClicked();
  Engine::Task<> OnDelBtnClicked();
  Engine::Task<> OnClearBtnClicked();
  // Whether the selected level could be opened. The window stays when not.
  bool OnEditBtnClicked();
  void onTestBtnClicked();
  Engine::Task<> OnPullBtnClicked();
  void OnPullAllBtnClicked();
  void OnPushBtnClicked();
  void OnCommentChanged();
  void OnPushCommentClicked();
  Engine::Task<> OnAiBtnClicked();
  void OnAiBatchBtnClicked();
  void OnAuthorNameClicked();
  void OnCloseBtnClicked() { Hide(); }
  // Asks only for a level that has been changed here.
  static Engine::Task<bool> MayDiscardChanges(int32_t level_id);

  // What the server and the editor report

  // Fetches the server's list unless one has come already.
  void OnSignedIn() const;
  Engine::Task<> OnLevelListUpdate(std::vector<RemoteLevelInfo> pull_list);
  Engine::Task<> OnLevelSetUpdate(std::vector<FetchedLevel> data);
  void OnLevelUpdate(int32_t id);
  // Opens the open level anew, whether or not this window is shown. Asks first if it has unsaved edits.
  Engine::Task<> OnLevelFileReplaced();
  void OnLevelSyncDone(const RemoteLevelInfo& data);
  void OnLevelPushFailed(const LevelFailure& failure);
  void OnLevelPushCommentDone(const RemoteLevelInfo& data);

  // The managers' tools; see also LevelMaintenance and foreign_levels.h

  void ToggleManagerPanel() { managerPanel->SetActive(!managerPanel->ActiveSelf()); }
  void OnForcePush();
  void PushAllNewAndChangedLevels();
  void ZMgrToolRePushByIds();
  void ZMgrToolPushRange();
  void OnPushAllGalleryClicked();
  void OnPushSelGalleryClicked();
  Engine::Task<> OnPushFromGalleryClicked();
  Engine::Task<> OnSaveOneGalleryClicked();
  void ZMgrToolOssPutAll();
  void ZMgrToolOssPutOne();
  void ZMgrToolOssPutFromSelect();
  Engine::Task<> ZMgrToolPullLastHistory();
  void ZMgrToolSaveForeignLevels();
  void ZMgrToolConvertForeignLevels();
  void ZMgrToolConvertForeignLevelsAndCopy();
  // Replaces the levels 1061 to 1099 with outside ones, by opening, importing, saving and pushing each in plain view.
  Engine::Task<> RefreshForeignLevel();

  Engine::Ref<Engine::InputField> levelInputField, comment;
  Engine::Ref<Engine::TextGraphic> authorText, levelText;
  Engine::Ref<Engine::Button> pullAllBtn, pullBtn, pushBtn, delBtn;
  Engine::Ref<Engine::RecyclingList> listView;
  Engine::Ref<Engine::RectTransform> gridPreview;
  Engine::Ref<Engine::SceneObject> previewView, levelOperation, commentChangedSignal, managerTool, managerPanel;

 private:
  // A batch of pushes, each of which starts when the one before it is done.
  struct PushManyLevels {
    bool IsOver() const { return Index >= List.size(); }

    std::vector<int32_t> List;
    size_t Index = 0;  // Of the next to start.
  };

  void OnCreate() override;
  Engine::Task<> MergeOnceStarted();
  Engine::Ref<Engine::CellView> ProvideItem(Engine::RecyclingList& list, int32_t index);
  Engine::Ref<LevelItemView> ShownItemOf(int32_t level_id) const;
  void Draw(LevelItemView& view, const LocalLevelListingVO& row) const;
  // The selected level's preview and buttons. A level without a row is selected no longer.
  void ShowSelection();
  // Selects the open level.
  void OnShown();
  // No further than it takes to see the whole row.
  void ScrollToRow(int32_t index);
  void SetCommentChanged(bool changed);

  // These toast when not.
  bool IsConnected() const;
  bool MayPush() const;
  ETServer::LevelUploadObject::Captures Captures();
  Engine::Task<> CaptureAndPush(int32_t level_id, std::string level_comment);
  void StartBatch(std::vector<int32_t> level_ids);
  void PushNextOfBatch();

  int32_t selected_level_id_ = -1;
  bool first_pull_ = true;
  bool comment_changed_ = false;
  bool reopening_ = false;
  std::optional<PushManyLevels> push_many_;
};

class LELevelListPanelMediator final : public ViewMediator<LELevelListPanel> {
 public:
  using ViewMediator::ViewMediator;

  void OnRegister() override { UpdateAuthentication(); }
  std::vector<std::string_view> NotificationInterests() const override;
  void HandleNotification(const Notification& note) override;

 private:
  void UpdateAuthentication();

  Engine::Task<> reopening_;
};

}  // namespace Match3Editor
