// The base of a view's mediator. A described class named <View>Mediator is made and registered for each view of that
// class when the editor starts:
//
//   types.Class<GridViewMediator, Mediator>("Match3Editor.GridViewMediator").Constructor<std::string, Ref<GridView>>();
#pragma once

#include <string>
#include <utility>

#include "editor/model/bus/editor_bus.h"
#include "platform/base/ref.h"

namespace Match3Editor {

template <class V>
class ViewMediator : public Mediator {
 public:
  using View = V;

  ViewMediator(std::string name, Engine::Ref<V> view) : Mediator(std::move(name)), view_(view) {}

 protected:
  const Engine::Ref<V> view_;
};

}  // namespace Match3Editor
