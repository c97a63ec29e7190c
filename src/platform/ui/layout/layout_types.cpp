/*
 * Registers the layout components, their enums and the rebuilder with the reflection registry
 * under "Engine." names. Properties are bound to the same getters and setters that C++ code uses,
 * so a value set by name is clamped and marks the layout just the same. Shared properties are
 * listed once on the base class, and each derived group names that base and adds its own.
 */
#include "platform/reflect/describe.h"
#include "platform/ui/layout/content_size_fitter.h"
#include "platform/ui/layout/flow_layout_group.h"
#include "platform/ui/layout/grid_layout_group.h"
#include "platform/ui/layout/layout_element.h"
#include "platform/ui/layout/layout_rebuilder.h"
#include "platform/ui/layout/linear_layout_group.h"
#include "platform/ui/ui_types.h"

namespace Engine {

void RegisterLayoutTypes(TypeRegistry& types) {
  types.Enum<FitMode>("Engine.FitMode");
  types.Enum<GridCorner>("Engine.GridCorner");
  types.Enum<GridAxis>("Engine.GridAxis");
  types.Enum<GridConstraint>("Engine.GridConstraint");
  // Padding() returns a copy, so changing a field of it leaves the group as it was. The whole
  // value has to go back through SetPadding, which also marks the layout.
  types.Class<RectOffset>("Engine.RectOffset")
      .Constructor<>()
      .Field<&RectOffset::Left>("Left")
      .Field<&RectOffset::Right>("Right")
      .Field<&RectOffset::Top>("Top")
      .Field<&RectOffset::Bottom>("Bottom")
      .Factory<[](int32_t left, int32_t right, int32_t top, int32_t bottom) {
        // Filled by position, so the parameters must keep the order in which RectOffset declares
        // its members.
        return RectOffset{left, right, top, bottom};
      }>();
  // Abstract, so it is registered without a constructor.
  types.Class<LayoutGroup, UiComponent>("Engine.LayoutGroup")
      .Property<&LayoutGroup::Padding, &LayoutGroup::SetPadding>("Padding")
      .Property<&LayoutGroup::ChildAlignment, &LayoutGroup::SetChildAlignment>("ChildAlignment")
      .Method<[](LayoutGroup& group) {
        // Placing relies on the child list and sizes that Measure stores, so each of these two
        // methods measures first. Only this group is measured and placed; groups nested below keep
        // the sizes from their own last measuring.
        group.Measure(0);
        group.SetLayoutHorizontal();
      }>("SetLayoutHorizontal")
      .Method<[](LayoutGroup& group) {
        // Measuring axis 1 does not collect the children again, so a child added since the last
        // horizontal call is missed until SetLayoutHorizontal runs.
        group.Measure(1);
        group.SetLayoutVertical();
      }>("SetLayoutVertical");
  types.Class<LinearLayoutGroup, LayoutGroup>("Engine.LinearLayoutGroup")
      .Property<&LinearLayoutGroup::Spacing, &LinearLayoutGroup::SetSpacing>("Spacing")
      .Property<&LinearLayoutGroup::ChildControlWidth, &LinearLayoutGroup::SetChildControlWidth>("ChildControlWidth")
      .Property<&LinearLayoutGroup::ChildControlHeight, &LinearLayoutGroup::SetChildControlHeight>("ChildControlHeight")
      .Property<&LinearLayoutGroup::ChildForceExpandWidth, &LinearLayoutGroup::SetChildForceExpandWidth>(
          "ChildForceExpandWidth")
      .Property<&LinearLayoutGroup::ChildForceExpandHeight, &LinearLayoutGroup::SetChildForceExpandHeight>(
          "ChildForceExpandHeight")
      .Property<&LinearLayoutGroup::ReverseArrangement, &LinearLayoutGroup::SetReverseArrangement>(
          "ReverseArrangement");
  // The row and the column differ only in the main axis that their constructors pass on, so
  // neither adds a property.
  types.Class<HorizontalLayoutGroup, LinearLayoutGroup>("Engine.HorizontalLayoutGroup");
  types.Class<VerticalLayoutGroup, LinearLayoutGroup>("Engine.VerticalLayoutGroup");
  // The setter raises ConstraintCount to at least 1, so a 0 written here reads back as 1.
  types.Class<GridLayoutGroup, LayoutGroup>("Engine.GridLayoutGroup")
      .Property<&GridLayoutGroup::StartCorner, &GridLayoutGroup::SetStartCorner>("StartCorner")
      .Property<&GridLayoutGroup::StartAxis, &GridLayoutGroup::SetStartAxis>("StartAxis")
      .Property<&GridLayoutGroup::CellSize, &GridLayoutGroup::SetCellSize>("CellSize")
      .Property<&GridLayoutGroup::Spacing, &GridLayoutGroup::SetSpacing>("Spacing")
      .Property<&GridLayoutGroup::Constraint, &GridLayoutGroup::SetConstraint>("Constraint")
      .Property<&GridLayoutGroup::ConstraintCount, &GridLayoutGroup::SetConstraintCount>("ConstraintCount");
  types.Class<FlowLayoutGroup, LayoutGroup>("Engine.FlowLayoutGroup")
      .Property<&FlowLayoutGroup::Spacing, &FlowLayoutGroup::SetSpacing>("Spacing");
  // The sizes start at -1, which reads as not stated; writing a negative number withdraws a size
  // again.
  types.Class<LayoutElement, UiComponent>("Engine.LayoutElement")
      .Property<&LayoutElement::IgnoreLayout, &LayoutElement::SetIgnoreLayout>("IgnoreLayout")
      .Property<&LayoutElement::MinWidth, &LayoutElement::SetMinWidth>("MinWidth")
      .Property<&LayoutElement::MinHeight, &LayoutElement::SetMinHeight>("MinHeight")
      .Property<&LayoutElement::PreferredWidth, &LayoutElement::SetPreferredWidth>("PreferredWidth")
      .Property<&LayoutElement::PreferredHeight, &LayoutElement::SetPreferredHeight>("PreferredHeight")
      .Property<&LayoutElement::FlexibleWidth, &LayoutElement::SetFlexibleWidth>("FlexibleWidth")
      .Property<&LayoutElement::FlexibleHeight, &LayoutElement::SetFlexibleHeight>("FlexibleHeight");
  types.Class<ContentSizeFitter, UiComponent>("Engine.ContentSizeFitter")
      .Property<&ContentSizeFitter::HorizontalFit, &ContentSizeFitter::SetHorizontalFit>("HorizontalFit")
      .Property<&ContentSizeFitter::VerticalFit, &ContentSizeFitter::SetVerticalFit>("VerticalFit");
  // RebuildMarked is not registered. An immediate rebuild does not clear a mark already set, so a
  // marked root is laid out once more when the marked ones are rebuilt.
  types.StaticClass("Engine.LayoutRebuilder")
      .Static<&LayoutRebuilder::MarkLayoutForRebuild>("MarkLayoutForRebuild")
      .Static<&LayoutRebuilder::ForceRebuildLayoutImmediate>("ForceRebuildLayoutImmediate");
}

}  // namespace Engine
