// Describing types. Include this from a *_types.cpp only.
//
//   types.Enum<Axis>("Engine.Axis");
//   types.Class<PelkArea, Component>("Match3.Mainland.PelkArea")
//       .Field<&PelkArea::OnArriveNewPoint>("OnArriveNewPoint")
//       .Property<&PelkArea::Speed, &PelkArea::SetSpeed>("Speed")
//       .Method<&PelkArea::Build>("Build").Defaults(false)
//       .Method<[](PelkArea& area) { area.Build(0, true); }>("BuildFirst");
//
// Wherever a function is wanted, a lambda without captures will do. A name given twice makes overloads. A function may
// give several results as a tuple or through out parameters, and takes any further arguments as Arguments.
#pragma once

#include "platform/reflect/thunks.h"
#include "platform/reflect/type_registry.h"

namespace Engine {

// Marks a component that needs another on its object; that one is added first.
struct RequiresComponent {
  const Type* type;
};

// Stands for an event whose owner decides what adding and removing a listener means.
struct EventAccessor {
  Value self;
  void (*add)(const Value& self, const Value& listener);
  void (*remove)(const Value& self, const Value& listener);
};

// The part of a builder that does not depend on the class.
class TypeBuilder {
 public:
  explicit TypeBuilder(Type& type) : type_(type) {}
  Type& GetType() const { return type_; }

 protected:
  struct FieldParts {
    Engine::Field::Getter getter;
    Engine::Field::Setter setter;
    const Type& (*type_of)();
    bool is_static;
    bool in_place;
  };

  void AddField(std::string_view name, FieldParts parts);
  void AddOverload(Engine::Method& method, Overload overload);
  Member& LastMember() const;
  Engine::Field& LastField() const;
  void SetDefaults(std::vector<Value> defaults);
  void AddAttribute(std::any attribute);

  Type& type_;

 private:
  Engine::Field* last_field_ = nullptr;
  Engine::Method* last_method_ = nullptr;
};

template <class T>
class ClassBuilder : public TypeBuilder {
 public:
  using TypeBuilder::TypeBuilder;

  // A further base class or interface.
  template <class Base>
  ClassBuilder& Implements() {
    type_.AddBase({&ClassType<Base>(), [](void* self) -> void* { return static_cast<Base*>(static_cast<T*>(self)); }});
    return *this;
  }

  template <class Needed>
  ClassBuilder& Requires() {
    type_.attributes.Add(RequiresComponent{&ClassType<Needed>()});
    return *this;
  }

  // With the default one a record can also be given as a table, written in a scene file, and is copied by a clone.
  template <class... Args>
  ClassBuilder& Constructor() {
    return Factory<&Construct<Args...>>();
  }

  // A function that stands in for a constructor.
  template <auto Function>
  ClassBuilder& Factory() {
    AddOverload(type_.EditConstructors(), Detail::StaticOverload(+Function));
    return *this;
  }

  // A data member, or the address of a static one.
  template <auto Pointer>
  ClassBuilder& Field(std::string_view name) {
    using V = std::remove_reference_t<decltype(Variable<Pointer>(std::declval<const Value&>()))>;
    FieldParts parts{&GetVariable<Pointer>, nullptr, &TypeOf<V>, !std::is_member_pointer_v<decltype(Pointer)>,
                     Detail::Lent<V>};
    if constexpr (Detail::Assignable<V>) parts.setter = &SetVariable<Pointer, V>;
    AddField(name, parts);
    return *this;
  }

  // Read-only without a setter. A getter that gives a non-const reference lends out the member itself.
  template <auto Getter, auto Setter = nullptr>
  ClassBuilder& Property(std::string_view name) {
    using R = typename Detail::InstanceFunction<decltype(Getter)>::Result;
    constexpr bool kInPlace = std::is_lvalue_reference_v<R> && Detail::Lent<std::remove_reference_t<R>>;
    FieldParts parts{&GetProperty<Getter>, nullptr, &TypeOf<R>, false, kInPlace};
    if constexpr (!std::is_null_pointer_v<decltype(Setter)>) parts.setter = &SetProperty<Setter>;
    AddField(name, parts);
    return *this;
  }

  template <auto Getter, auto Setter = nullptr>
  ClassBuilder& StaticProperty(std::string_view name) {
    FieldParts parts{&GetStatic<Getter>, nullptr, &TypeOf<decltype(Getter())>, true, false};
    if constexpr (!std::is_null_pointer_v<decltype(Setter)>) parts.setter = &SetStatic<Setter>;
    AddField(name, parts);
    return *this;
  }

  // An event that has add and remove functions instead of an Event member. Scripts use it like any other.
  template <auto Add, auto Remove>
  ClassBuilder& Event(std::string_view name) {
    const auto get = [](const Engine::Field&, const Value& self) {
      return ToValue(EventAccessor{self, &CallWith<Add>, &CallWith<Remove>});
    };
    AddField(name, {get, nullptr, &TypeOf<EventAccessor>, false, false});
    return *this;
  }

  template <auto Function>
  ClassBuilder& Method(std::string_view name) {
    using Parts = Detail::InstanceFunction<decltype(Function)>;
    AddOverload(type_.AddMethod(name), Detail::InstanceOverload(&Parts::template Call<T, Function>));
    return *this;
  }

  template <auto Function>
  ClassBuilder& Static(std::string_view name) {
    AddOverload(type_.AddMethod(name), Detail::StaticOverload(+Function));
    return *this;
  }

  template <auto Getter, auto Setter = nullptr>
  ClassBuilder& Indexer() {
    Method<Getter>(Operator::kGetIndex);
    if constexpr (!std::is_null_pointer_v<decltype(Setter)>) Method<Setter>(Operator::kSetIndex);
    return *this;
  }

  // The rest qualifies the member described last.

  // The values of the last parameters when they are absent or nil.
  template <class... Values>
  ClassBuilder& Defaults(Values&&... values) {
    SetDefaults(ToValues(std::forward<Values>(values)...));
    return *this;
  }

  // A clone does not inherit it: run-time state, or a property that follows from others.
  ClassBuilder& Transient() {
    LastField().transient = true;
    return *this;
  }

  ClassBuilder& ReadOnly() {
    LastField().setter = nullptr;
    return Transient();
  }

  // For scene files, clips and binding by name, but not for scripts.
  ClassBuilder& HostOnly() {
    LastMember().host_only = true;
    return *this;
  }

  // An attribute of that member; of the type itself before the first member.
  template <class A>
  ClassBuilder& With(A attribute) {
    AddAttribute(std::move(attribute));
    return *this;
  }

 private:
  template <class... Args>
  static auto Construct(Args... args) {
    if constexpr (std::is_trivially_copyable_v<T>) {
      return T(std::forward<Args>(args)...);
    } else {
      return std::make_shared<T>(std::forward<Args>(args)...);
    }
  }

  template <auto Pointer>
  static auto& Variable([[maybe_unused]] const Value& self) {
    if constexpr (std::is_member_pointer_v<decltype(Pointer)>) {
      return Convert<T>::From(self).*Pointer;
    } else {
      return *Pointer;
    }
  }

  template <auto Pointer>
  static Value GetVariable(const Engine::Field&, const Value& self) {
    return Detail::ResultValue(std::is_member_pointer_v<decltype(Pointer)> ? self : Arguments()[0],
                               Variable<Pointer>(self));
  }

  template <auto Pointer, class V>
  static void SetVariable(const Engine::Field&, const Value& self, const Value& value) {
    Variable<Pointer>(self) = Convert<V>::From(value);
  }

  template <auto Getter>
  static Value GetProperty(const Engine::Field&, const Value& self) {
    using Parts = Detail::InstanceFunction<decltype(Getter)>;
    return Detail::ResultValue(self, Parts::template Call<T, Getter>({Convert<T>::From(self)}));
  }

  template <auto Function>
  static void CallWith(const Value& self, const Value& value) {
    using Parts = Detail::InstanceFunction<decltype(Function)>;
    using V = std::remove_cvref_t<std::tuple_element_t<0, typename Parts::Parameters>>;
    Parts::template Call<T, Function>({Convert<T>::From(self)}, Convert<V>::From(value));
  }

  template <auto Setter>
  static void SetProperty(const Engine::Field&, const Value& self, const Value& value) {
    CallWith<Setter>(self, value);
  }

  template <auto Getter>
  static Value GetStatic(const Engine::Field&, const Value&) {
    return Detail::ResultValue(Value(), Getter());
  }

  template <auto Setter>
  static void SetStatic(const Engine::Field&, const Value&, const Value& value) {
    Setter(Convert<typename Detail::FirstParameter<decltype(Setter)>::Type>::From(value));
  }
};

template <class T, class... Bases>
ClassBuilder<T> TypeRegistry::Class(std::string_view name) {
  ClassBuilder<T> builder(Publish(Detail::EditClassType<T>(), name));
  (builder.template Implements<Bases>(), ...);
  return builder;
}

template <class T>
ClassBuilder<T> TypeRegistry::Extend() {
  return ClassBuilder<T>(Detail::EditClassType<T>());
}

inline ClassBuilder<NoInstances> TypeRegistry::StaticClass(std::string_view name) {
  return ClassBuilder<NoInstances>(Define(name));
}

template <class E>
void TypeRegistry::Enum(std::string_view name) {
  static_assert(NamedEnum<E>, "List the members with LUMO_ENUM_NAMES");
  Publish(Convert<E>::GetType(), name);
}

}  // namespace Engine
