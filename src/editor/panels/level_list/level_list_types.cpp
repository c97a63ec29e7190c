/*
 * Makes the level list's views known to the type registry, so that their fields and methods can be
 * reached by name. The list window names UINode as its base, and its mediator is described right
 * after it. Some names on the window lead to LevelMaintenance functions that take no window, which
 * RunTool adapts. Handlers that a view attaches itself in OnCreate are not registered here.
 */
#include "editor/panels/level_list/level_list_types.h"

#include "editor/panels/level_list/le_create_level_panel.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/panels/level_list/le_manage_tools.h"
#include "editor/remote/levels/level_maintenance.h"
#include "editor/shell/describe_views.h"
#include "editor/shell/shell_types.h"
#include "ui/ui_kit_types.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// As the listener of a tool that needs no window.
template <auto Tool>
void RunTool(LELevelListPanel&) {
  // The window is accepted only to fit the signature of a listener, and is ignored. The tool is a
  // template argument, so each tool yields a plain function of its own whose address can be
  // registered.
  Tool();
}

}  // namespace

void RegisterEditorLevelListTypes(TypeRegistry& types) {
  // The views below build on types from both: UINode comes from the editor's shell, and the button
  // group of LEManageTools from the UI kit.
  types.Include(&RegisterEditorShellTypes);
  types.Include(&LumoKit::UI::RegisterUiKitTypes);

  // The string is what counts for a lookup by name, so renaming a C++ member leaves the registered
  // name alone, and changing the string breaks whoever refers to it. The names mostly equal the
  // members', but PushAllNewAndChangedLevels is registered as ZMgrToolPushModified. Methods that
  // return void are given directly, while those with a result, a Task or the bool of
  // OnEditBtnClicked, go through kStart. A new handler must follow the same split.
  DescribeView<LELevelListPanel, UINode>(types)
      .Field<&LELevelListPanel::levelInputField>("levelInputField")
      .Field<&LELevelListPanel::comment>("comment")
      .Field<&LELevelListPanel::authorText>("authorText")
      .Field<&LELevelListPanel::levelText>("levelText")
      .Field<&LELevelListPanel::pullAllBtn>("pullAllBtn")
      .Field<&LELevelListPanel::pullBtn>("pullBtn")
      .Field<&LELevelListPanel::pushBtn>("pushBtn")
      .Field<&LELevelListPanel::delBtn>("delBtn")
      .Field<&LELevelListPanel::listView>("listView")
      .Field<&LELevelListPanel::gridPreview>("gridPreview")
      .Field<&LELevelListPanel::previewView>("previewView")
      .Field<&LELevelListPanel::levelOperation>("levelOperation")
      .Field<&LELevelListPanel::commentChangedSignal>("commentChangedSignal")
      .Field<&LELevelListPanel::managerTool>("managerTool")
      .Field<&LELevelListPanel::managerPanel>("managerPanel")
      .Method<&LELevelListPanel::OnEditorInitialize>("OnEditorInitialize")
      .Method<&LELevelListPanel::OnEditorLevelChanged>("OnEditorLevelChanged")
      .Method<&LELevelListPanel::OnSlipDown>("OnSlipDown")
      .Method<&LELevelListPanel::OnSlipUp>("OnSlipUp")
      .Method<&LELevelListPanel::OnGoBtnClicked>("OnGoBtnClicked")
      .Method<&LELevelListPanel::onTestBtnClicked>("onTestBtnClicked")
      .Method<&LELevelListPanel::OnPullAllBtnClicked>("OnPullAllBtnClicked")
      .Method<&LELevelListPanel::OnPushBtnClicked>("OnPushBtnClicked")
      .Method<&LELevelListPanel::OnCommentChanged>("OnCommentChanged")
      .Method<&LELevelListPanel::OnPushCommentClicked>("OnPushCommentClicked")
      .Method<&LELevelListPanel::OnAiBatchBtnClicked>("OnAiBatchBtnClicked")
      .Method<&LELevelListPanel::OnAuthorNameClicked>("OnAuthorNameClicked")
      .Method<&LELevelListPanel::OnCloseBtnClicked>("OnCloseBtnClicked")
      .Method<&LELevelListPanel::ToggleManagerPanel>("ToggleManagerPanel")
      .Method<&LELevelListPanel::OnForcePush>("OnForcePush")
      .Method<&LELevelListPanel::ZMgrToolRePushByIds>("ZMgrToolRePushByIds")
      .Method<&LELevelListPanel::ZMgrToolPushRange>("ZMgrToolPushRange")
      .Method<&LELevelListPanel::OnPushAllGalleryClicked>("OnPushAllGalleryClicked")
      .Method<&LELevelListPanel::OnPushSelGalleryClicked>("OnPushSelGalleryClicked")
      .Method<&LELevelListPanel::ZMgrToolOssPutAll>("ZMgrToolOssPutAll")
      .Method<&LELevelListPanel::ZMgrToolOssPutOne>("ZMgrToolOssPutOne")
      .Method<&LELevelListPanel::ZMgrToolOssPutFromSelect>("ZMgrToolOssPutFromSelect")
      .Method<kStart<&LELevelListPanel::ZMgrToolPullLastHistory>>("ZMgrToolPullLastHistory")
      .Method<&LELevelListPanel::ZMgrToolSaveForeignLevels>("ZMgrToolSaveForeignLevels")
      .Method<&LELevelListPanel::ZMgrToolConvertForeignLevels>("ZMgrToolConvertForeignLevels")
      .Method<&LELevelListPanel::ZMgrToolConvertForeignLevelsAndCopy>("ZMgrToolConvertForeignLevelsAndCopy")
      .Method<kStart<&LELevelListPanel::OnNewBtnClicked>>("OnNewBtnClicked")
      .Method<kStart<&LELevelListPanel::OnSaveAsBtnClicked>>("OnSaveAsBtnClicked")
      .Method<kStart<&LELevelListPanel::OnDelBtnClicked>>("OnDelBtnClicked")
      .Method<kStart<&LELevelListPanel::OnClearBtnClicked>>("OnClearBtnClicked")
      .Method<kStart<&LELevelListPanel::OnEditBtnClicked>>("OnEditBtnClicked")
      .Method<kStart<&LELevelListPanel::OnPullBtnClicked>>("OnPullBtnClicked")
      .Method<kStart<&LELevelListPanel::OnAiBtnClicked>>("OnAiBtnClicked")
      .Method<kStart<&LELevelListPanel::OnPushFromGalleryClicked>>("OnPushFromGalleryClicked")
      .Method<kStart<&LELevelListPanel::OnSaveOneGalleryClicked>>("OnSaveOneGalleryClicked")
      .Method<kStart<&LELevelListPanel::RefreshForeignLevel>>("RefreshForeignLevel")
      .Method<&LELevelListPanel::PushAllNewAndChangedLevels>("ZMgrToolPushModified")
      .Method<&RunTool<&LevelMaintenance::ZMgrToolReSaveLevels>>("ZMgrToolReSaveLevels")
      .Method<&RunTool<&LevelMaintenance::ZMgrToolModify>>("ZMgrToolModify")
      .Method<&RunTool<&LevelMaintenance::ZMgrToolAddStep>>("ZMgrToolAddStep")
      .Method<&RunTool<&LevelMaintenance::LogSomethings>>("LogSomethings");
  // The mediator has no fields or methods to be reached by name, so its type alone is enough.
  DescribeMediator<LELevelListPanelMediator>(types);
  // Only the text field's listener needs a name. OnButtonClicked is bound to the button group in
  // OnCreate, and PullVersion is started from there.
  DescribeView<LEManageTools>(types)
      .Field<&LEManageTools::buttonGroup>("buttonGroup")
      .Field<&LEManageTools::itemField>("itemField")
      .Method<&LEManageTools::OnInputFieldChanged>("OnInputFieldChanged");
  // Open is the one entry from outside. The OK and cancel buttons and the field's submit are
  // connected in OnCreate, which is why their handlers are private and missing here.
  DescribeView<LECreateLevelPanel>(types)
      .Field<&LECreateLevelPanel::inputField>("inputField")
      .Field<&LECreateLevelPanel::okBtn>("okBtn")
      .Field<&LECreateLevelPanel::cancelBtn>("cancelBtn")
      .Method<&LECreateLevelPanel::Open>("Open");
}

}  // namespace Match3Editor
