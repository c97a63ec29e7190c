/*
 * Describes the palette, the left side bar, the layer panel and the page and size panels to the
 * type registry, so that their fields and methods can be reached by name at run time. Views and
 * mediators are described apart, because the view binder pairs them by class name and fills
 * mediators from the controls of the window. The names are plain strings, so a renamed member
 * compiles here with its old name and is then no longer found under the new one.
 */
#include "editor/shell/describe_views.h"
#include "editor/shell/shell_types.h"
#include "editor/shell/tools/le_layer_panel.h"
#include "editor/shell/tools/le_left_side_bar.h"
#include "editor/shell/tools/toolkit_view_mediator.h"

namespace Match3Editor {

using namespace Engine;

void RegisterEditorToolTypes(TypeRegistry& types) {
  // The four button methods return a Task and are described through kStart. None of these members
  // is marked HostOnly, so the view binder passes over them when it injects controls.
  DescribeView<ToolkitView, UINode>(types)
      .Field<&ToolkitView::templateItem>("templateItem")
      .Field<&ToolkitView::templateGroup>("templateGroup")
      .Field<&ToolkitView::templateSeperator>("templateSeperator")
      .Field<&ToolkitView::itemContainer>("itemContainer")
      .Field<&ToolkitView::modifiedMarker>("modifiedMarker")
      .Field<&ToolkitView::copiedMarker>("copiedMarker")
      .Field<&ToolkitView::eraseButton>("eraseButton")
      .Field<&ToolkitView::copyButton>("copyButton")
      .Field<&ToolkitView::undoButton>("undoButton")
      .Field<&ToolkitView::redoButton>("redoButton")
      .Field<&ToolkitView::selTransform>("selTransform")
      .Field<&ToolkitView::useStepToggle>("useStepToggle")
      .Method<&ToolkitView::OnEditorInitialize>("OnEditorInitialize")
      .Method<kStart<&ToolkitView::OnButtonClicked_Close>>("OnButtonClicked_Close")
      .Method<kStart<&ToolkitView::OnButtonClicked_Config>>("OnButtonClicked_Config")
      .Method<kStart<&ToolkitView::OnButtonClicked_Delete>>("OnButtonClicked_Delete")
      .Method<kStart<&ToolkitView::OnButtonClicked_Import>>("OnButtonClicked_Import");
  // HostOnly marks the member described just before it, so it has to follow each one that the view
  // binder may touch. A bridge entry "EraseButton" that is a button gets OnEraseButtonClicked as
  // its listener, and "V4Toggle" both fills the field and binds OnV4ToggleChange.
  DescribeMediator<ToolkitViewMediator>(types)
      .Field<&ToolkitViewMediator::V4Toggle>("V4Toggle")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnEraseButtonClicked>("OnEraseButtonClicked")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnCopyButtonClicked>("OnCopyButtonClicked")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnUndoButtonClicked>("OnUndoButtonClicked")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnRedoButtonClicked>("OnRedoButtonClicked")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnSaveLevelButtonClicked>("OnSaveLevelButtonClicked")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnTestLevelButtonClicked>("OnTestLevelButtonClicked")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnMaximumPropToggleChange>("OnMaximumPropToggleChange")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnSuperColorBallToggleChange>("OnSuperColorBallToggleChange")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnSuperBombToggleChange>("OnSuperBombToggleChange")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnCoordinateToggleChange>("OnCoordinateToggleChange")
      .HostOnly()
      .Method<&ToolkitViewMediator::OnV4ToggleChange>("OnV4ToggleChange")
      .HostOnly();

  DescribeView<LELeftSideBar>(types)
      .Field<&LELeftSideBar::detailPanel>("detailPanel")
      .Field<&LELeftSideBar::sizePanel>("sizePanel")
      .Field<&LELeftSideBar::pagePanel>("pagePanel");
  // No members are needed for the pairing: the class name without "Mediator" leads to
  // LELeftSideBar.
  DescribeMediator<LELeftSideBarMediator>(types);
  DescribeView<LELayerItem>(types)
      .Field<&LELayerItem::layerName>("layerName")
      .Field<&LELayerItem::toggleVisible>("toggleVisible")
      .Field<&LELayerItem::toggleLock>("toggleLock");
  DescribeView<LELayerPanel>(types)
      .Field<&LELayerPanel::templateLayer>("templateLayer")
      .Field<&LELayerPanel::layerContainer>("layerContainer")
      .Method<&LELayerPanel::OnToggleAll>("OnToggleAll");
  // Holds the two fields that the page and size panels share, so each of those adds only its own
  // methods.
  DescribeView<PagePanelBase>(types)
      .Field<&PagePanelBase::textSize>("textSize")
      .Field<&PagePanelBase::pageEdit>("pageEdit");
  DescribeView<LEPagePanel, PagePanelBase>(types)
      .Method<&LEPagePanel::ModifyPageAdd>("ModifyPageAdd")
      .Method<&LEPagePanel::ModifyPageSub>("ModifyPageSub");
  DescribeView<LESizePanel, PagePanelBase>(types).Method<&LESizePanel::ModifySize>("ModifySize");
}

}  // namespace Match3Editor
