// Describes plain data members of a UI component so that it hears of each write, by OnPropertiesAnimated. Include this
// from a *_types.cpp only.
//
//   Settings(types.Class<Glow, MeshEffect>("Glow")).Add<&Glow::radius>("radius").Add<&Glow::color>("color");
#pragma once

#include "platform/reflect/describe.h"
#include "platform/ui/ui_component.h"

namespace Engine {

template <class T>
class Settings {
 public:
  explicit Settings(ClassBuilder<T> builder) : builder_(builder) {}

  template <auto Member>
  Settings& Add(std::string_view name) {
    builder_.template Property<&Read<Member>, &Write<Member>>(name);
    return *this;
  }

  template <auto Member>
  Settings& AddHostOnly(std::string_view name) {
    Add<Member>(name).builder_.HostOnly();
    return *this;
  }

 private:
  template <auto Member>
  using TypeOfMember = std::remove_cvref_t<decltype(std::declval<T>().*Member)>;

  template <auto Member>
  static TypeOfMember<Member> Read(T& component) {
    return component.*Member;
  }

  template <auto Member>
  static void Write(T& component, TypeOfMember<Member> value) {
    if (Change(component.*Member, value)) static_cast<UiComponent&>(component).OnPropertiesAnimated();
  }

  ClassBuilder<T> builder_;
};

}  // namespace Engine
