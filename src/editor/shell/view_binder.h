// Ties views to their mediators, and both to their controls, by name. It works on the type descriptions, and touches
// only members that are described as HostOnly. A member of the right name and the wrong type is an error.
#pragma once

#include <string>
#include <string_view>

#include "platform/base/event.h"
#include "platform/base/ordered_map.h"
#include "platform/reflect/type.h"
#include "platform/scene/component.h"

namespace LumoKit::LuaExt {
class ConcernedComponents;
}

namespace Match3Editor {

class ViewBinder {
 public:
  // Finds the described mediator classes.
  ViewBinder();

  // Makes and registers the view's mediator, if its class has one: by default under that class's name.
  void BindView(Engine::Component& view, std::string mediator_name = {}) const;

  // For each entry "x" of the bridge, whatever the case: fills the target's field x, and makes its method OnXClicked a
  // button's one listener, or OnXChange a toggle's.
  static void InjectComponents(const LumoKit::LuaExt::ConcernedComponents& bridge, const Engine::Value& target);

  // Adds the component's method of that name, if it has one, to the event.
  static void Subscribe(Engine::Component& component, std::string_view method_name, Engine::Event<>& event);

 private:
  Engine::OrderedMap<std::string, const Engine::Type*> mediator_by_view_;
};

}  // namespace Match3Editor
