/*
 * Describes the editor's widget classes to the type registry, under the names of their members. A
 * second type argument names the base where a widget does not derive straight from Component. The
 * compiler checks the member pointers but not the strings, so whoever renames a member has to look
 * after its string by hand.
 */
#include "editor/shell/describe_views.h"
#include "editor/shell/shell_types.h"
#include "editor/shell/widgets/button_with_dropdown.h"
#include "editor/shell/widgets/detail_edit.h"
#include "editor/shell/widgets/escape_key.h"
#include "editor/shell/widgets/grid_item.h"
#include "editor/shell/widgets/level_item_view.h"
#include "editor/shell/widgets/name_on_hover.h"
#include "editor/shell/widgets/scroll_fitter.h"
#include "editor/shell/widgets/slip_event_trigger.h"
#include "editor/shell/widgets/toggle_more.h"
#include "editor/shell/widgets/toolkit_group.h"

namespace Match3Editor {

using namespace Engine;

void RegisterEditorWidgetTypes(TypeRegistry& types) {
  // itemId and property are absent, as SetProperty fills them.
  DescribeView<GridItem>(types)
      .Field<&GridItem::bodyRoot>("bodyRoot")
      .Field<&GridItem::bodyPart>("bodyPart")
      .Field<&GridItem::image>("image")
      .Field<&GridItem::subImage>("subImage")
      .Field<&GridItem::subContainer>("subContainer")
      .Field<&GridItem::toggle>("toggle")
      .Field<&GridItem::button>("button")
      .Field<&GridItem::dirContainer>("dirContainer")
      .Field<&GridItem::text>("text")
      .Field<&GridItem::textSpawn>("textSpawn")
      .Field<&GridItem::textSpawnId>("textSpawnId")
      .Field<&GridItem::textIndex>("textIndex");
  // The limits, the scale and the value come through SetNumber instead.
  DescribeView<NumberEditor>(types)
      .Field<&NumberEditor::btnIncrease>("btnIncrease")
      .Field<&NumberEditor::btnDecrease>("btnDecrease")
      .Field<&NumberEditor::input>("input");
  DescribeView<DetailEdit>(types)
      .Field<&DetailEdit::textTitle>("textTitle")
      .Field<&DetailEdit::richTitle>("richTitle")
      .Field<&DetailEdit::ItemImage>("ItemImage")
      .Field<&DetailEdit::numberEditor>("numberEditor")
      .Field<&DetailEdit::button>("button")
      .Field<&DetailEdit::Tag>("Tag")
      .Field<&DetailEdit::mask>("mask");
  // Adds only the container; the other parts belong to DetailEdit, its base.
  DescribeView<DetailEdit_Preset, DetailEdit>(types).Field<&DetailEdit_Preset::container>("container");
  // The class listens to its dropdown but not to its button, so the click method is registered as
  // well.
  DescribeView<ButtonWithDropdown>(types)
      .Field<&ButtonWithDropdown::dropdown>("dropdown")
      .Field<&ButtonWithDropdown::button>("button")
      .Method<&ButtonWithDropdown::OnButtonClick>("OnButtonClick");
  DescribeView<LevelItemView>(types)
      .Field<&LevelItemView::frame>("frame")
      .Field<&LevelItemView::textName>("textName")
      .Field<&LevelItemView::textAuthor>("textAuthor")
      .Field<&LevelItemView::textTime>("textTime")
      .Field<&LevelItemView::imageStatus>("imageStatus")
      .Field<&LevelItemView::normalColor>("normalColor")
      .Field<&LevelItemView::selectColor>("selectColor")
      .Method<&LevelItemView::OnButtonClick>("OnButtonClick");
  // Has no fields: it takes the Button from its own object.
  DescribeView<EscapeKey>(types);
  DescribeView<NameOnHover, UiComponent>(types).Field<&NameOnHover::label>("label");
  // maxHeight starts at 0, which would ask for a view without height, so it needs a value.
  DescribeView<ScrollFitter, UiComponent>(types).Field<&ScrollFitter::view>("view").Field<&ScrollFitter::maxHeight>(
      "maxHeight");
  // The toggle is not a field, because OnCreate looks it up on the same object.
  DescribeView<ToggleMore>(types).Field<&ToggleMore::objects>("objects");
  DescribeView<ToolkitGroup>(types)
      .Field<&ToolkitGroup::groupName>("groupName")
      .Field<&ToolkitGroup::groupRoot>("groupRoot");
  // Both events are fields, while the gesture in progress stays private.
  DescribeView<SlipEventTrigger, UiComponent>(types)
      .Field<&SlipEventTrigger::SlipUp>("SlipUp")
      .Field<&SlipEventTrigger::SlipDown>("SlipDown");
}

}  // namespace Match3Editor
