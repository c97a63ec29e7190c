/*
 * Tells a type registry about the step-progress tool's views, so that their fields can be found by
 * name. One function does it all: it first includes the curve types, then describes each view with
 * a chain that pairs a member pointer with a string. What the panels work out while they run is
 * left out, such as the selected level or the path that follows the import field.
 */
#include "editor/panels/progress_tool/progress_tool_types.h"

#include "editor/panels/curves/curve_types.h"
#include "editor/panels/progress_tool/feedback_panels.h"
#include "editor/panels/progress_tool/lv_cfg_detail_list_panel.h"
#include "editor/panels/progress_tool/lv_cfg_list_panel.h"
#include "editor/panels/progress_tool/lv_cfg_panel.h"
#include "editor/shell/describe_views.h"

namespace Match3Editor {

using namespace Engine;

void RegisterProgressToolTypes(TypeRegistry& types) {
  // Handed over as a function instead of being called here, which leaves the call to the registry.
  types.Include(RegisterEditorCurveTypes);

  // The compiler checks the member pointer but not the string beside it, so a member renamed
  // without its string still compiles while the registry keeps the old name.
  DescribeView<LvCfgPanel>(types)
      .Field<&LvCfgPanel::btnImport>("btnImport")
      .Field<&LvCfgPanel::btnPull>("btnPull")
      .Field<&LvCfgPanel::btnPush>("btnPush")
      .Field<&LvCfgPanel::btnPullAll>("btnPullAll")
      .Field<&LvCfgPanel::btnPushAll>("btnPushAll")
      .Field<&LvCfgPanel::importPanel>("importPanel");
  // filePath and clean are not described, because they follow inputPath and toggleClean.
  DescribeView<LvCfgImportPanel>(types)
      .Field<&LvCfgImportPanel::inputPath>("inputPath")
      .Field<&LvCfgImportPanel::toggleClean>("toggleClean")
      .Field<&LvCfgImportPanel::btnCancel>("btnCancel")
      .Field<&LvCfgImportPanel::btnOK>("btnOK");
  DescribeView<LvCfgListPanel>(types)
      .Field<&LvCfgListPanel::listItemMeta>("listItemMeta")
      .Field<&LvCfgListPanel::lvInput>("lvInput")
      .Field<&LvCfgListPanel::go_btn>("go_btn")
      .Field<&LvCfgListPanel::listView>("listView");
  DescribeView<LvCfgListItem>(types)
      .Field<&LvCfgListItem::imageBg>("imageBg")
      .Field<&LvCfgListItem::textName>("textName")
      .Field<&LvCfgListItem::authorText>("authorText")
      .Field<&LvCfgListItem::timeText>("timeText")
      .Field<&LvCfgListItem::versionText>("versionText")
      .Field<&LvCfgListItem::button>("button")
      .Field<&LvCfgListItem::bg>("bg")
      .Field<&LvCfgListItem::selected_mask>("selected_mask");
  DescribeView<LvCfgDetailListPanel>(types)
      .Field<&LvCfgDetailListPanel::listItemContainer>("listItemContainer")
      .Field<&LvCfgDetailListPanel::listItemMeta>("listItemMeta");
  DescribeView<LvCfgDetailListItem>(types)
      .Field<&LvCfgDetailListItem::stepTitle>("stepTitle")
      .Field<&LvCfgDetailListItem::dataDetail>("dataDetail")
      .Field<&LvCfgDetailListItem::prograss>("prograss");
  DescribeView<LvCfgToastPanel>(types)
      .Field<&LvCfgToastPanel::toastItemMeta>("toastItemMeta")
      .Field<&LvCfgToastPanel::toastItemContainer>("toastItemContainer");
  DescribeView<LvCfgToastItem>(types).Field<&LvCfgToastItem::text>("text").Field<&LvCfgToastItem::canvasGroup>(
      "canvasGroup");
  DescribeView<LvCfgWaitingPanel>(types)
      .Field<&LvCfgWaitingPanel::loadingIcon>("loadingIcon")
      .Field<&LvCfgWaitingPanel::root>("root");
}

}  // namespace Match3Editor
