/*
 * Connects views, mediators and controls through the type registry. The constructor pairs each
 * mediator class with a view name; BindView then makes the mediator, hands the bridge's controls
 * first to the view and then to the mediator, and registers it last. Listeners call described
 * methods through reflection, after a check of their parameters at binding time.
 */
#include "editor/shell/view_binder.h"

#include "core/lua/bridges/scene_references.h"
#include "editor/model/bus/editor_bus.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/type_registry.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/toggle.h"

namespace Match3Editor {

using namespace Engine;

using LumoKit::LuaExt::ConcernedComponents;

namespace {

template <class M>
const M* FindBindable(const std::vector<const M*>& members, std::string_view name) {
  // Ignores case and returns the first match. A member that is not HostOnly counts as absent.
  for (const M* member : members) {
    if (member->host_only && Text::EqualsIgnoreCase(member->name, name)) return member;
  }
  return nullptr;
}

template <class... Args>
Action<Args...> ListenerOf(const Method& method, const Value& target) {
  const auto fits = [](const Overload& overload) {
    // A toggle's Event<bool> needs an overload of exactly two parameters, the object and a bool;
    // an Event<> needs one with the object alone.
    size_t next = 1;  // The first parameter is the object.
    return !overload.is_static && overload.parameters.size() == next + sizeof...(Args) &&
           ((&overload.parameters[next++].type() == &TypeOf<Args>()) && ...);
  };
  if (std::ranges::none_of(method.overloads, fits)) {
    throw ArgumentError(method.FullName() + " does not take the arguments of its event");
  }
  // Keeps a reference to the method's description, which must therefore outlive the event. The
  // target is tested at each call, as the control may outlive it.
  return [&method, target](Args... args) {
    if (!target.IsDestroyed()) method.Call({target, ToValue(args)...});
  };
}

template <class... Args>
void BindControl(Event<Args...>& event, const Value& target, const std::string& method_name) {
  const Type& type = *target.GetType();
  const Method* method = FindBindable(type.Methods(), method_name);
  if (!method) return;
  // Made before the event is cleared, so that a method with the wrong parameters throws and leaves
  // the old listeners in place.
  const auto listener = ListenerOf<Args...>(*method, target);
  // If view and mediator both have a method for the control, the mediator's stays, because it is
  // bound second.
  event.Clear();
  event.Add(listener);
  Log::Info(Format("success bind mediator button callback, [{0}.{1}] [{2}]", type.ShortName(), method->name, target));
}

}  // namespace

ViewBinder::ViewBinder() {
  const Type& base = TypeOf<Mediator>();
  for (const Type* type : Types().All()) {
    // "ToolkitViewMediator" is filed under "ToolkitView". The base class is left out, since it
    // belongs to no view.
    if (type != &base && type->IsA(base)) mediator_by_view_.Add(Text::Replace(type->ShortName(), "Mediator", ""), type);
  }
}

void ViewBinder::BindView(Component& view, std::string mediator_name) const {
  Value mediator;
  // Goes by the view's own class name, so a class derived from a mediated view does not get that
  // mediator.
  if (const Type* type = mediator_by_view_.GetOr(view.GetType().ShortName())) {
    mediator = type->Constructors().Call({mediator_name.empty() ? type->ShortName() : mediator_name, ToValue(view)});
  }
  if (const auto bridge = view.GetComponent<ConcernedComponents>()) {
    InjectComponents(*bridge, ToValue(view));
    InjectComponents(*bridge, mediator);
  }
  // Registered after the injection, so that the mediator's fields are filled by the time the bus
  // knows it.
  if (!mediator.IsNil()) EditorBus::RegisterMediator(FromValue<std::shared_ptr<Mediator>>(mediator));
}

void ViewBinder::InjectComponents(const ConcernedComponents& bridge, const Value& target) {
  if (!bridge.names || target.IsNil()) return;
  const Type& type = Deref(target.GetType(), "the target's type");
  // Names and controls are parallel lists: name i belongs to control i.
  for (size_t i = 0; i < bridge.names->size(); ++i) {
    const std::string& name = (*bridge.names)[i];
    const Ref<Object> control = At(Deref(bridge.comps, "comps"), i);
    if (const Field* field = FindBindable(type.Fields(), name)) {
      field->Set(target, ToValue(control));
      Log::Info("success bind mediator field, [" + type.ShortName() + "." + name + "]");
    }
    // An entry may serve both as a field and as the source of an event, so these follow even when
    // a field was set.
    if (const auto button = control.As<Button>()) BindControl(button->OnClick, target, "On" + name + "Clicked");
    if (const auto toggle = control.As<Toggle>()) BindControl(toggle->OnValueChanged, target, "On" + name + "Change");
  }
}

void ViewBinder::Subscribe(Component& component, std::string_view method_name, Event<>& event) {
  const Method* method = component.GetType().FindMethod(method_name);
  if (!method) return;
  Log::Info(Format("[debug] {0} mono:{1}", method_name, component));
  // Adds to the listeners already there, where BindControl replaces them. The method must take
  // nothing but its object.
  event.Add(ListenerOf<>(*method, ToValue(component)));
}

}  // namespace Match3Editor
