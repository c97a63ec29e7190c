/*
 * Describes the curve panel's components to the type registry, each with its object references
 * under a text name, and then the panel's mediator. The names are plain strings, so renaming a
 * member in C++ does not change the registered name.
 */
#include "editor/panels/curves/curve_types.h"

#include "editor/panels/curves/le_curve_config_panel.h"
#include "editor/shell/describe_views.h"
#include "editor/shell/shell_types.h"

namespace Match3Editor {

using namespace Engine;

void RegisterEditorCurveTypes(TypeRegistry& types) {
  // The panel below has a field of the shell's NumberEditor type, so the shell's registration is
  // included ahead of the descriptions.
  types.Include(RegisterEditorShellTypes);

  // The descriptions run from the inside out: a chart refers to its bar, a row to its chart, the
  // list to its row, and the panel to the list.
  DescribeView<LvCfgDetailPrograssItem>(types)
      .Field<&LvCfgDetailPrograssItem::prograssText>("prograssText")
      .Field<&LvCfgDetailPrograssItem::stepText>("stepText")
      .Field<&LvCfgDetailPrograssItem::prograssRect>("prograssRect")
      .Field<&LvCfgDetailPrograssItem::prograssImage>("prograssImage");
  DescribeView<LvCfgDetailPrograss>(types)
      .Field<&LvCfgDetailPrograss::prograssItemMeta>("prograssItemMeta")
      .Field<&LvCfgDetailPrograss::prograssContainer>("prograssContainer");
  DescribeView<LECurveConfigDetailItem>(types)
      .Field<&LECurveConfigDetailItem::stepTitle>("stepTitle")
      .Field<&LECurveConfigDetailItem::dataDetail>("dataDetail")
      .Field<&LECurveConfigDetailItem::prograss>("prograss");
  DescribeView<LECurveConfigDetailPaenl>(types)
      .Field<&LECurveConfigDetailPaenl::listItemContainer>("listItemContainer")
      .Field<&LECurveConfigDetailPaenl::listItemMeta>("listItemMeta");
  // Only the object references are described. The caches, the current curves and the chosen offset
  // are private run-time state and stay out.
  DescribeView<LECurveConfigPanel>(types)
      .Field<&LECurveConfigPanel::toggle>("toggle")
      .Field<&LECurveConfigPanel::numberEditor>("numberEditor")
      .Field<&LECurveConfigPanel::btnClose>("btnClose")
      .Field<&LECurveConfigPanel::btnEditor>("btnEditor")
      .Field<&LECurveConfigPanel::btnAdd>("btnAdd")
      .Field<&LECurveConfigPanel::btnLoad>("btnLoad")
      .Field<&LECurveConfigPanel::detailPanel>("detailPanel");
  DescribeMediator<LECurveConfigPanelMediator>(types);
}

}  // namespace Match3Editor
