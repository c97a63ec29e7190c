// Between C++ types and Value. Every conversion from a Value is checked: a wrong kind is an InvalidCastError, a number
// out of range an OutOfRangeError, and nil or a destroyed object, where one is needed, a NullReferenceError.
//
//   C++                                       Value
//   bool, integers, floats, enumerations      boolean, integer, number, integer (or a member's name)
//   std::string, std::string_view             string
//   std::optional<T>                          nil, or as T
//   Ref<T>, T* and T& of an Object            the object, by handle; nil once it is destroyed
//   std::shared_ptr<T>                        the object, shared; or nil
//   std::vector<T>, maps, any other class     a copy; from a table too
//   Delegate<R(A...)>                         function, or nil
//   const Type*, const Type&                  the type object
#pragma once

#include <array>
#include <limits>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/event.h"
#include "platform/reflect/callable.h"
#include "platform/reflect/class_type.h"
#include "platform/reflect/containers.h"
#include "platform/reflect/table.h"

namespace Engine {

// A specialisation has GetType(), To(const T&), From(const Value&), and kNullable when nil is a value of T.
template <class T>
struct Convert;

template <class T>
const Type& TypeOf() {
  return Convert<std::remove_cvref_t<T>>::GetType();
}

template <class T>
Value ToValue(T&& value) {
  return Convert<std::decay_t<T>>::To(std::forward<T>(value));
}

template <class T>
T FromValue(const Value& value) {
  if constexpr (!std::is_reference_v<T>) {
    if (value.Kind() == ValueKind::Table) return Convert<T>::From(Coerce(value, TypeOf<T>()));
  }
  return Convert<std::remove_cvref_t<T>>::From(value);
}

template <class... T>
std::vector<Value> ToValues(T&&... values) {
  return {ToValue(std::forward<T>(values))...};
}

namespace Detail {

const Type& BasicType(TypeKind kind);
[[noreturn]] void ThrowIntegerRange(int64_t value, int64_t min, int64_t max);
[[noreturn]] void ThrowNotShared(const Value& value);
int64_t EnumValue(const Value& value, const Type& type);
// The handle of a scene object that is a `type`, destroyed or not; the empty one for nil.
Handle HandleOf(const Value& value, const Type& type);

template <class I>
I NarrowInteger(int64_t value) {
  if constexpr (sizeof(I) < sizeof(int64_t)) {
    constexpr int64_t kMin = std::numeric_limits<I>::min(), kMax = std::numeric_limits<I>::max();
    if (value < kMin || value > kMax) ThrowIntegerRange(value, kMin, kMax);
  }
  return static_cast<I>(value);
}

// The most derived described type of an object, and where that begins.
template <class T>
std::pair<const Type*, const void*> Identify(const T& object) {
  if constexpr (std::is_polymorphic_v<T>) {
    if (&typeid(object) != &typeid(T)) {
      if (const Type* type = FindDescribedType(typeid(object))) return {type, dynamic_cast<const void*>(&object)};
    }
  }
  return {&TypeOf<T>(), &object};
}

// As ToValue, but a string is not copied: for a Value that is gone before the string is.
template <class T>
Value LendValue(T&& value) {
  using Plain = std::remove_cvref_t<T>;
  if constexpr (std::same_as<Plain, std::string> || std::same_as<Plain, std::string_view>) {
    return Value::Borrow(value);
  } else {
    return ToValue(std::forward<T>(value));
  }
}

template <class T>
concept SharesItself = requires(T& object) { object.weak_from_this(); };

// What every class, container and event has in common; they differ in their Type.
template <class T>
struct ConvertObject {
  static T& From(const Value& value) { return *static_cast<T*>(value.Address(TypeOf<T>())); }

  template <class U>
  static Value To(U&& object) {
    if constexpr (std::derived_from<T, Object>) {
      if (!object.IsAlive()) return {};
      const auto [type, address] = Identify<T>(object);
      return Value::Handled(*type, address, object.GetHandle());
    } else if constexpr (SharesItself<T> && std::is_lvalue_reference_v<U>) {
      const auto [type, address] = Identify<T>(object);
      return Value::Shared(*type, address, object.shared_from_this());
    } else if constexpr (std::is_trivially_copyable_v<T> && sizeof(T) <= Value::kStructCapacity) {
      return Value::Struct(TypeOf<T>(), &object, sizeof(T));
    } else {
      const auto copy = std::make_shared<T>(std::forward<U>(object));
      return Value::Shared(TypeOf<T>(), copy.get(), copy);
    }
  }
};

template <TypeKind Kind>
struct ConvertBasic {
  static const Type& GetType() { return BasicType(Kind); }
};

// Converts the first result as it comes, so that the function's own environment can say whose result was wrong.
template <class R>
struct ResultAs final : Results {
  ResultAs() : Results(1) {}
  void Add(const Value& result) override {
    if (!value) value.emplace(From(result));
  }
  static R From(const Value& result) {
    // As in a script's own conditions, nothing means no, and anything else but false means yes.
    if constexpr (std::same_as<R, bool>) {
      if (result.Kind() != ValueKind::Bool) return !result.IsNil();
    }
    return FromValue<R>(result);
  }

  std::optional<R> value;
};

}  // namespace Detail

// Calls a function with typed arguments and converts its first result. Allocates nothing.
template <class R = void, class... Args>
[[gnu::always_inline]] inline R CallFunction(Callable& function, Args&&... args) {
  return [&](const auto&... values) -> R {
    const std::array<const Value*, sizeof...(Args)> pointers{&values...};
    if constexpr (std::is_void_v<R>) {
      function.Invoke(Arguments(pointers), nullptr);
    } else {
      Detail::ResultAs<R> result;
      function.Invoke(Arguments(pointers), &result);
      return result.value ? *std::move(result.value) : result.From({});
    }
  }(Detail::LendValue(std::forward<Args>(args))...);
}

template <class T>
struct Convert : Detail::ConvertObject<T> {
  static const Type& GetType() { return ClassType<T>(); }
};

template <>
struct Convert<Value> : Detail::ConvertBasic<TypeKind::Any> {
  static constexpr bool kNullable = true;
  static const Value& From(const Value& value) { return value; }
  static Value To(Value value) { return value; }
};

template <>
struct Convert<std::nullptr_t> {
  static Value To(std::nullptr_t) { return {}; }
};

template <>
struct Convert<bool> : Detail::ConvertBasic<TypeKind::Bool> {
  static bool From(const Value& value) { return value.AsBool(); }
  static Value To(bool flag) { return flag; }
};

template <std::integral I>
struct Convert<I> : Detail::ConvertBasic<TypeKind::Integer> {
  static I From(const Value& value) { return Detail::NarrowInteger<I>(value.AsInteger()); }
  static Value To(I integer) { return integer; }
};

template <std::floating_point F>
struct Convert<F> : Detail::ConvertBasic<TypeKind::Number> {
  static F From(const Value& value) { return static_cast<F>(value.AsNumber()); }
  static Value To(F number) { return number; }
};

// Any number of the underlying type is accepted: stored files and flags hold values outside the members.
template <class E>
  requires std::is_enum_v<E>
struct Convert<E> {
  using Underlying = std::underlying_type_t<E>;

  static Type& GetType() {
    static Type& type = []() -> Type& {
      Type& made = Detail::NewType(TypeKind::Enum, &typeid(E));
      if constexpr (NamedEnum<E>) made.enum_names = &NamesOf(E{});
      return made;
    }();
    return type;
  }
  static E From(const Value& value) {
    return static_cast<E>(Detail::NarrowInteger<Underlying>(Detail::EnumValue(value, GetType())));
  }
  static Value To(E member) { return static_cast<Underlying>(member); }
};

template <>
struct Convert<std::string_view> : Detail::ConvertBasic<TypeKind::String> {
  static std::string_view From(const Value& value) { return value.AsString(); }
  static Value To(std::string_view text) { return text; }
};

template <>
struct Convert<std::string> : Detail::ConvertBasic<TypeKind::String> {
  static std::string From(const Value& value) { return std::string(value.AsString()); }
  static Value To(std::string text) { return std::move(text); }
};

template <>
struct Convert<const char*> : Detail::ConvertBasic<TypeKind::String> {
  static Value To(const char* text) { return text ? Value(text) : Value(); }
};

template <class T>
struct Convert<std::optional<T>> {
  static constexpr bool kNullable = true;
  static const Type& GetType() { return TypeOf<T>(); }
  static std::optional<T> From(const Value& value) {
    if (value.IsNil()) return std::nullopt;
    return Convert<T>::From(value);
  }
  static Value To(const std::optional<T>& value) { return value ? ToValue(*value) : Value(); }
};

template <>
struct Convert<Type> {
  static const Type& GetType() { return ClassType<Type>(); }
  static const Type& From(const Value& value) { return *static_cast<const Type*>(value.Address(GetType())); }
  static Value To(const Type& type) { return Value::Shared(GetType(), &type, nullptr); }
};

template <class T>
struct Convert<T*> {
  using Plain = std::remove_const_t<T>;

  static constexpr bool kNullable = true;
  static const Type& GetType() { return TypeOf<Plain>(); }
  static T* From(const Value& value) {
    return value.IsNil() || value.IsDestroyed() ? nullptr : &Convert<Plain>::From(value);
  }
  static Value To(T* object) { return object ? ToValue(*object) : Value(); }
};

template <class T>
struct Convert<Ref<T>> {
  static constexpr bool kNullable = true;
  static const Type& GetType() { return ClassType<T>(); }
  static Ref<T> From(const Value& value) { return Ref<T>::FromHandle(Detail::HandleOf(value, GetType())); }
  static Value To(const Ref<T>& ref) {
    if (!ref) return {};
    const auto [type, address] = Detail::Identify(*ref);
    return Value::Handled(*type, address, ref.GetHandle());
  }
};

template <class T>
struct Convert<std::shared_ptr<T>> {
  using Plain = std::remove_const_t<T>;

  static constexpr bool kNullable = true;
  static const Type& GetType() { return TypeOf<Plain>(); }
  static std::shared_ptr<T> From(const Value& value) {
    if (value.IsNil()) return nullptr;
    Plain& object = Convert<Plain>::From(value);
    if (value.Kind() == ValueKind::Object && !value.Guard().IsSet()) return {value.Owner(), &object};
    // A struct, or a member of a scene object, cannot be shared.
    if constexpr (std::is_trivially_copyable_v<Plain> || requires { typename Plain::value_type; }) {
      return std::make_shared<Plain>(object);
    } else {
      Detail::ThrowNotShared(value);
    }
  }
  static Value To(const std::shared_ptr<T>& object) {
    if (!object) return {};
    const auto [type, address] = Detail::Identify<Plain>(*object);
    return Value::Shared(*type, address, object);
  }
};

template <>
struct Convert<std::shared_ptr<Table>> : Detail::ConvertBasic<TypeKind::Table> {
  static constexpr bool kNullable = true;
  static std::shared_ptr<Table> From(const Value& value) { return value.IsNil() ? nullptr : value.AsTable(); }
  static Value To(std::shared_ptr<Table> table) { return std::move(table); }
};

template <>
struct Convert<std::shared_ptr<Callable>> : Detail::ConvertBasic<TypeKind::Function> {
  static constexpr bool kNullable = true;
  static std::shared_ptr<Callable> From(const Value& value) { return value.IsNil() ? nullptr : value.AsFunction(); }
  static Value To(std::shared_ptr<Callable> function) { return std::move(function); }
};

template <class T>
struct Convert<std::vector<T>> : Detail::ConvertObject<std::vector<T>> {
  static const Type& GetType() {
    static const Type& type = []() -> Type& {
      [[clang::no_destroy]] static const Access access;
      Type& made = Detail::NewType(TypeKind::List, &typeid(std::vector<T>));
      made.list = &access;
      return made;
    }();
    return type;
  }

 private:
  struct Access final : ListAccess {
    static std::vector<T>& Of(const Value& list) { return Convert::From(list); }

    const Type& ElementType() const override { return TypeOf<T>(); }
    size_t Count(const Value& list) const override { return Of(list).size(); }
    Value Get(const Value& list, size_t index) const override { return Convert<T>::To(std::as_const(Of(list))[index]); }
    Value Create() const override { return Convert::To(std::vector<T>()); }
    void Set(const Value& list, size_t index, const Value& element) const override {
      T converted = Convert<T>::From(element);
      Of(list)[index] = std::move(converted);
    }
    void Insert(const Value& list, size_t index, const Value& element) const override {
      T converted = Convert<T>::From(element);
      Of(list).insert(Of(list).begin() + index, std::move(converted));
    }
    void Erase(const Value& list, size_t first, size_t count) const override {
      const auto begin = Of(list).begin() + first;
      Of(list).erase(begin, begin + count);
    }
  };
};

template <class M>
  requires requires { typename M::mapped_type; }
struct Convert<M> : Detail::ConvertObject<M> {
  static const Type& GetType() {
    static const Type& type = []() -> Type& {
      [[clang::no_destroy]] static const Access access;
      Type& made = Detail::NewType(TypeKind::Map, &typeid(M));
      made.map = &access;
      return made;
    }();
    return type;
  }

 private:
  struct Access final : MapAccess {
    using Key = typename M::key_type;
    using Element = typename M::mapped_type;
    static M& Of(const Value& map) { return Convert::From(map); }

    const Type& KeyType() const override { return TypeOf<Key>(); }
    const Type& ElementType() const override { return TypeOf<Element>(); }
    size_t Count(const Value& map) const override { return Of(map).size(); }
    std::vector<Value> Keys(const Value& map) const override {
      std::vector<Value> keys;
      for (const auto& entry : Of(map)) keys.push_back(ToValue(entry.first));
      return keys;
    }
    std::optional<Value> Find(const Value& map, const Value& key) const override {
      const auto entry = Of(map).find(Convert<Key>::From(key));
      if (entry == Of(map).end()) return std::nullopt;
      return ToValue(entry->second);
    }
    Value Create() const override { return Convert::To(M()); }
    void Set(const Value& map, const Value& key, const Value& element) const override {
      Of(map).insert_or_assign(Key(Convert<Key>::From(key)), Element(Convert<Element>::From(element)));
    }
    bool Erase(const Value& map, const Value& key) const override {
      return Of(map).erase(Convert<Key>::From(key)) != 0;
    }
    void Clear(const Value& map) const override { Of(map).clear(); }
  };
};

template <class R, class... Args>
struct Convert<Delegate<R(Args...)>> : Detail::ConvertBasic<TypeKind::Function> {
  using Host = Delegate<R(Args...)>;

  static constexpr bool kNullable = true;
  static Host From(const Value& value) {
    if (value.IsNil()) return nullptr;
    const auto function = value.AsFunction();
    if (const auto* own = dynamic_cast<const FromHost*>(function.get())) return own->delegate;
    return Host(std::shared_ptr<typename Host::Body>(new ToScript(function->AsCallback(typeid(R(Args...))))));
  }
  static Value To(const Host& delegate) {
    if (!delegate) return {};
    if (const auto* script = dynamic_cast<const ToScript*>(delegate.GetBody().get())) return script->function;
    return std::shared_ptr<Callable>(new FromHost(delegate));
  }

  // Calls `function` with the arguments converted to this signature.
  template <class F>
  static decltype(auto) Spread(Arguments arguments, const F& function) {
    return [&]<size_t... I>(std::index_sequence<I...>) -> decltype(auto) {
      return function(Take<Args>(arguments[I])...);
    }(std::index_sequence_for<Args...>());
  }

 private:
  template <class A>
  static decltype(auto) Take(const Value& value) {
    if constexpr (std::is_reference_v<A>) {
      return Convert<std::remove_cvref_t<A>>::From(value);
    } else {
      return FromValue<A>(value);
    }
  }

  struct ToScript final : Host::Body {
    explicit ToScript(std::shared_ptr<Callable> callback)
        : Host::Body({callback->Identity()}, callback->MayDieInCall()), function(std::move(callback)) {}
    bool Expired() const override { return function->IsReleased(); }
    R Call(Args... args) override { return CallFunction<R>(*function, std::forward<Args>(args)...); }
    const std::shared_ptr<Callable> function;
  };

  struct FromHost final : Callable {
    explicit FromHost(Host host) : delegate(std::move(host)) {}
    const void* Identity() const override { return delegate.GetBody().get(); }
    void Invoke(Arguments arguments, [[maybe_unused]] Results* results) override {
      if constexpr (std::is_void_v<R>) {
        Spread(arguments, delegate);
      } else {
        const Value result = ToValue(Spread(arguments, delegate));
        if (results) results->Add(result);
      }
    }
    const Host delegate;
  };
};

template <class... Args>
struct Convert<Event<Args...>> : Detail::ConvertObject<Event<Args...>> {
  static const Type& GetType() {
    static const Type& type = []() -> Type& {
      [[clang::no_destroy]] static const Access access;
      Type& made = Detail::NewType(TypeKind::Event, &typeid(Event<Args...>));
      made.event = &access;
      return made;
    }();
    return type;
  }

 private:
  struct Access final : EventAccess {
    using Listener = Convert<Action<Args...>>;

    EventBase& Get(const Value& event) const override { return Convert::From(event); }
    std::shared_ptr<DelegateBody> MakeListener(const Value& function) const override {
      return Listener::From(function).GetBody();
    }
    void Invoke(const Value& event, Arguments arguments) const override {
      Listener::Spread(arguments, [&](Args... args) { Convert::From(event).Invoke(args...); });
    }
  };
};

}  // namespace Engine
