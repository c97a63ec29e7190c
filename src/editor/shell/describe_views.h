// Describing the editor's views and mediators. Include this from a *_types.cpp only.
//
//   DescribeView<LELayerPanel>(types).Field<&LELayerPanel::layerContainer>("layerContainer");
//   DescribeMediator<AuthViewMediator>(types).Method<&AuthViewMediator::OnOkClicked>("OnOkClicked").HostOnly();
#pragma once

#include <string>

#include "editor/model/bus/editor_bus.h"
#include "platform/reflect/describe.h"
#include "platform/scene/component.h"

namespace Match3Editor {

// The binding goes by class names, so the described name is the C++ one.
template <class View, class Base = Engine::Component, class... Interfaces>
Engine::ClassBuilder<View> DescribeView(Engine::TypeRegistry& types) {
  return types.Class<View, Base, Interfaces...>("Match3Editor." + ClassName<View>());
}

template <class M>
Engine::ClassBuilder<M> DescribeMediator(Engine::TypeRegistry& types) {
  auto builder = types.Class<M, Mediator>("Match3Editor." + ClassName<M>());
  builder.template Constructor<std::string, Engine::Ref<typename M::View>>();
  return builder;
}

template <class View, class Result>
View ViewOfMethod(Result (View::*)());

// A method as a button's listener, which drops its result: Method<kStart<&Panel::Save>>("Save") for one that is a task.
template <auto Method>
inline constexpr auto kStart = [](decltype(ViewOfMethod(Method))& view) { (view.*Method)(); };

}  // namespace Match3Editor
