// The names of the editor's notifications, with the types of their bodies. A command is run by the notification that
// has its class's name; see EditorBus::Notify.
#pragma once

#include <string_view>

#define LUMO_NOTIFICATION(Name) inline constexpr std::string_view Name = #Name

namespace Match3Editor::Notifications {

// The brush and the cells
LUMO_NOTIFICATION(SetElement);             // ItemPtr, the brush; none for the eraser.
LUMO_NOTIFICATION(AddElement);             // UpdateElementArgs.
LUMO_NOTIFICATION(DelElement);             // UpdateElementArgs.
LUMO_NOTIFICATION(ReplaceElement);         // UpdateElementArgs.
LUMO_NOTIFICATION(ElementPropertyChange);  // ItemPtr.
LUMO_NOTIFICATION(SetDropElement);         // ItemPtr.
LUMO_NOTIFICATION(CopyCell);               // CopiedCell.
LUMO_NOTIFICATION(SetFallItem);

// Panels
LUMO_NOTIFICATION(CloseDetail);
LUMO_NOTIFICATION(ToggleAllSideBarOff);
LUMO_NOTIFICATION(ToggleLayer);  // LayerSwitch: whether it is visible.
LUMO_NOTIFICATION(LockLayer);
LUMO_NOTIFICATION(ToggleCoordinate);  // bool.
LUMO_NOTIFICATION(ItemSelectCancel);
LUMO_NOTIFICATION(DetailEditorFinsh);
LUMO_NOTIFICATION(OpenV4Panel);
LUMO_NOTIFICATION(UseStepEnableChanged);  // shared_ptr<UseStepData>.
LUMO_NOTIFICATION(StepProgressDataChanged);

// Pages
LUMO_NOTIFICATION(SizeChange);           // LevelPtr.
LUMO_NOTIFICATION(PageChange);           // LevelPtr.
LUMO_NOTIFICATION(SizePanelPageChange);  // PageInfo.
LUMO_NOTIFICATION(JumpToPage);           // IntPair: the page and the number of pages.
LUMO_NOTIFICATION(ScrollToPage);         // PageInfo.

// The open level
LUMO_NOTIFICATION(HistoryChanged);  // IntPair: the steps that can be undone and redone.
LUMO_NOTIFICATION(EditingReDo);     // LevelPtr.
LUMO_NOTIFICATION(EditingUnDo);     // LevelPtr.
LUMO_NOTIFICATION(LevelConfigChanged);
LUMO_NOTIFICATION(LevelDataLoaded);  // LevelPtr.
LUMO_NOTIFICATION(LevelChange);      // LevelPtr.
LUMO_NOTIFICATION(LevelReset);
LUMO_NOTIFICATION(LevelFileReplaced);
LUMO_NOTIFICATION(LevelDataPreview);  // LevelPtr.

// The level list
LUMO_NOTIFICATION(LevelSyncDone);         // RemoteLevelInfo.
LUMO_NOTIFICATION(LevelPushFailed);       // LevelFailure.
LUMO_NOTIFICATION(LevelPushCommentDone);  // RemoteLevelInfo.
LUMO_NOTIFICATION(LevelLocalChanged);     // int32_t, the level's id.
LUMO_NOTIFICATION(LevelListUpdate);       // vector<RemoteLevelInfo>, without levels.
LUMO_NOTIFICATION(LevelSetUpdate);        // vector<FetchedLevel>.

// The account
LUMO_NOTIFICATION(AuthenticationLoaded);
LUMO_NOTIFICATION(Authenticated);
LUMO_NOTIFICATION(Unauthenticated);
LUMO_NOTIFICATION(AuthenticationChanged);

// AI play-testing
LUMO_NOTIFICATION(AiRobotPlayUIShow);
LUMO_NOTIFICATION(AiRobotPlayLevelResponse);
LUMO_NOTIFICATION(AiRobotGetProgressResponse);
LUMO_NOTIFICATION(AiRobotGetResultsResponse);
LUMO_NOTIFICATION(AiRobotGetResultDetailResponse);
LUMO_NOTIFICATION(AiRobotBatchUIShow);
LUMO_NOTIFICATION(AiRobotBatchCustomUIShow);

}  // namespace Match3Editor::Notifications

#undef LUMO_NOTIFICATION
