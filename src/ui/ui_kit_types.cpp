/*
 * Registers the widget kit's types, and those of the layers below it, in one call.
 * RegisterUiKitTypes includes the platform's UI and motion types and then runs one function for
 * each part of the kit: three that the header declares, and three local ones for the pointer
 * forwarders, the arc layout and the grids. The local ones name a class with its base, and then
 * its members with the strings that scripts and scenes use. They keep no state; the result is in
 * the registry passed in.
 */
#include "ui/ui_kit_types.h"

#include "platform/motion/motion_types.h"
#include "platform/ui/describe_settings.h"
#include "platform/ui/ui_types.h"
#include "ui/events/nested_drag_scroll_rect.h"
#include "ui/events/pointer_forwarders.h"
#include "ui/layout/curvature_arc_layout.h"
#include "ui/layout/grid_layouts.h"

namespace LumoKit::UI {
namespace {

using namespace Engine;

void RegisterForwarders(TypeRegistry& types) {
  using namespace Events;
  // The base comes before the two handlers derived from it.
  types.Class<PointerForwarder, Component>("LumoKit.UI.Events.PointerForwarder")
      .Field<&PointerForwarder::onEvent>("onEvent")
      .Method<&PointerForwarder::OnPointerDown>("OnPointerDown")
      .Method<&PointerForwarder::OnPointerUp>("OnPointerUp")
      .Method<&PointerForwarder::OnPotentialDrag>("OnPotentialDrag")
      .Method<&PointerForwarder::OnBeginDrag>("OnBeginDrag")
      .Method<&PointerForwarder::OnDrag>("OnDrag")
      .Method<&PointerForwarder::OnEndDrag>("OnEndDrag");
  // No members are listed here, as the handler has those of PointerForwarder through its base.
  types.Class<TouchEventHandler, PointerForwarder>("LumoKit.UI.Events.TouchEventHandler");
  types.Class<DragEventHandler, PointerForwarder>("LumoKit.UI.Events.DragEventHandler")
      .Field<&DragEventHandler::horizontal>("horizontal")
      .Field<&DragEventHandler::vertical>("vertical")
      .Field<&DragEventHandler::routeToParent>("routeToParent")
      .Field<&DragEventHandler::blockToParent>("blockToParent");
  types.Class<NestedDragScrollRect, ScrollRect>("LumoKit.UI.NestedDragScrollRect")
      .Field<&NestedDragScrollRect::disableRouteToParent>("disableRouteToParent");
}

void RegisterArcLayout(TypeRegistry& types) {
  using Arc = CurvatureArcLayout;
  // The enums nested in the class are registered under its full name, ahead of the class itself.
  types.Enum<Arc::ArcDirection>("LumoKit.UI.CurvatureArcLayout.ArcDirection");
  types.Enum<Arc::Alignment>("LumoKit.UI.CurvatureArcLayout.Alignment");
  types.Enum<Arc::RotationMode>("LumoKit.UI.CurvatureArcLayout.RotationMode");
  // Several settings have two entries that differ in case. Curvature and Spacing go through the
  // setters, while curvature and spacing are the raw fields. Direction, DirectionOffset and
  // AutoUpdate are read-only entries for fields that come again below in lower case. The alignment
  // is called LayoutAlignment here, which keeps it apart from the enum Alignment. The lambda gives
  // GetChildren a single flag, false if left out, and returns the result by value.
  Settings(types.Class<Arc, UiComponent>("LumoKit.UI.CurvatureArcLayout")
               .Property<&Arc::Curvature, &Arc::SetCurvature>("Curvature")
               .Transient()
               .Property<&Arc::Spacing, &Arc::SetSpacing>("Spacing")
               .Transient()
               .Field<&Arc::autoUpdate>("AutoUpdate")
               .ReadOnly()
               .Field<&Arc::direction>("Direction")
               .ReadOnly()
               .Field<&Arc::directionOffset>("DirectionOffset")
               .ReadOnly()
               .Field<&Arc::alignment>("LayoutAlignment")
               .ReadOnly()
               .Method<&Arc::UpdateLayout>("UpdateLayout")
               .Defaults(false)
               .Method<[](Arc& arc, bool force_refresh) { return arc.GetChildren(force_refresh); }>("GetChildren")
               .Defaults(false)
               .Method<&Arc::ForceUpdate>("ForceUpdate")
               .Method<&Arc::GetCurrentRadius>("GetCurrentRadius")
               .Method<&Arc::GetCurrentTotalAngle>("GetCurrentTotalAngle")
               .Method<&Arc::GetDebugInfo>("GetDebugInfo"))
      .AddHostOnly<&Arc::curvature>("curvature")
      .AddHostOnly<&Arc::maxCurvature>("maxCurvature")
      .AddHostOnly<&Arc::direction>("direction")
      .AddHostOnly<&Arc::directionOffset>("directionOffset")
      .AddHostOnly<&Arc::alignment>("alignment")
      .AddHostOnly<&Arc::spacing>("spacing")
      .AddHostOnly<&Arc::rotationMode>("rotationMode")
      .AddHostOnly<&Arc::rotationOffset>("rotationOffset")
      .AddHostOnly<&Arc::autoUpdate>("autoUpdate")
      .AddHostOnly<&Arc::includeInactive>("includeInactive");
}

void RegisterGrids(TypeRegistry& types) {
  using Eh = GridLayoutGroupEh;
  // The two flags are offered through their setters and not as fields, so that a write passes
  // through SetProperty.
  types.Class<Eh, GridLayoutGroup>("LumoKit.UI.GridLayoutGroupEh")
      .Property<&Eh::DeficientRowAtStart, &Eh::SetDeficientRowAtStart>("deficientRowAtStart")
      .HostOnly()
      .Property<&Eh::CenterDeficientRow, &Eh::SetCenterDeficientRow>("centerDeficientRow")
      .HostOnly();
  // SetLayoutHorizontal is inherited from the base, while SetLayoutVertical is the class's own
  // override.
  types.Class<GridLayoutGroupEx, GridLayoutGroup>("LumoKit.UI.GridLayoutGroupEx")
      .Method<&GridLayoutGroupEx::SetLayoutHorizontal>("SetLayoutHorizontal")
      .Method<&GridLayoutGroupEx::SetLayoutVertical>("SetLayoutVertical");
}

}  // namespace

void RegisterUiKitTypes(TypeRegistry& types) {
  // The layers below go in first, as the kit's classes name bases from them, such as ScrollRect
  // and GridLayoutGroup.
  types.Include(RegisterUiTypes);
  types.Include(RegisterMotionTypes);
  RegisterKitButtonTypes(types);
  RegisterKitTextTypes(types);
  RegisterKitGraphicTypes(types);
  RegisterForwarders(types);
  RegisterArcLayout(types);
  RegisterGrids(types);
}

}  // namespace LumoKit::UI
