/*
 * Describes the property panels to the type registry, so that their members can be found by name.
 * Each view is listed with its base types, and each field or method is tied by a member pointer to
 * a text name. The shell types are included first, and ElementPropertyPanel is described before
 * the two panels that name it as their base.
 */
#include "editor/panels/properties/property_types.h"

#include "editor/panels/properties/le_detail_panel.h"
#include "editor/panels/properties/le_item_selector_panel.h"
#include "editor/shell/describe_views.h"
#include "editor/shell/shell_types.h"

namespace Match3Editor {

using namespace Engine;

void RegisterEditorPropertyTypes(TypeRegistry& types) {
  types.Include(RegisterEditorShellTypes);

  DescribeView<ElementPropertyPanel>(types)
      .Field<&ElementPropertyPanel::templateItem>("templateItem")
      .Field<&ElementPropertyPanel::templateGrid>("templateGrid")
      .Field<&ElementPropertyPanel::targetsContainer>("targetsContainer")
      .Field<&ElementPropertyPanel::selectedGridContainer>("selectedGridContainer")
      .Method<&ElementPropertyPanel::OnEditorLevelChanged>("OnEditorLevelChanged");
  DescribeView<LEDetailPanel, ElementPropertyPanel, PropertyEditor>(types)
      .Field<&LEDetailPanel::detailTargetsContainer>("detailTargetsContainer")
      .Field<&LEDetailPanel::m_okBtn>("m_okBtn");
  // OnOkBtnClick is not listed, as OnCreate connects it to okbtn in code.
  DescribeView<LESelectDetailPanel, ElementPropertyPanel>(types).Field<&LESelectDetailPanel::okbtn>("okbtn");
  DescribeMediator<LESelectDetailPanelMediator>(types);
  DescribeView<LESelectableItem>(types).Field<&LESelectableItem::itemId>("itemId");
  // The compiler checks the member pointers but not the texts beside them, so renaming a member
  // does not change the name it is registered under.
  DescribeView<LEItemSelectorPanel, UINode>(types)
      .Field<&LEItemSelectorPanel::btnDelete>("btnDelete")
      .Field<&LEItemSelectorPanel::ItemTemplate>("ItemTemplate")
      .Field<&LEItemSelectorPanel::ItemContainer>("ItemContainer")
      .Field<&LEItemSelectorPanel::templateGroup>("templateGroup")
      .Field<&LEItemSelectorPanel::detail>("detail")
      .Field<&LEItemSelectorPanel::bg>("bg")
      .Field<&LEItemSelectorPanel::main>("main")
      .Field<&LEItemSelectorPanel::templateGrid>("templateGrid")
      .Method<&LEItemSelectorPanel::onButtonClose>("onButtonClose")
      .Method<&LEItemSelectorPanel::onButtonDelete>("onButtonDelete")
      .Method<&LEItemSelectorPanel::onItemSelected>("onItemSelected");
}

}  // namespace Match3Editor
