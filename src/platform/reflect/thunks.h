// The glue between a C++ function or data member and its description. There is one thunk for each signature, not for
// each function, which keeps descriptions quick to compile. Only describe.h and invoke.cpp use this.
#pragma once

#include <tuple>

#include "platform/base/errors.h"
#include "platform/reflect/convert.h"

namespace Engine::Detail {

// For an error of the function itself. One that takes nil, or anything at all, finds out by itself that an argument
// will not do: then the error is raised again with the names of the member and of that argument.
[[noreturn]] void RethrowFromCall(const Overload& overload, Arguments arguments);

template <class T>
concept Nullable = requires { Convert<T>::kNullable; };

// A class that converts to a reference into the Value, as opposed to a number, a string or a pointer of some kind.
template <class T>
concept HeldInPlace = std::derived_from<Convert<T>, ConvertObject<T>>;

// A member that scripts get live, tied to its holder, instead of as a copy.
template <class T>
concept Lent =
    HeldInPlace<T> && !std::is_const_v<T> && !std::is_trivially_copyable_v<T> && !std::derived_from<T, Object>;

// A non-const reference to a number, string, pointer or plain struct is an out parameter.
template <class P>
concept OutParameter =
    std::is_lvalue_reference_v<P> && !std::is_const_v<std::remove_reference_t<P>> &&
    (!HeldInPlace<std::remove_reference_t<P>> || std::is_trivially_copyable_v<std::remove_reference_t<P>>);

// The object of an instance method; never an out parameter.
template <class T>
struct Self {
  decltype(Convert<T>::From(std::declval<const Value&>())) object;
};

template <class P>
struct Slot {
  using Plain = std::remove_cvref_t<P>;
  static constexpr bool kIsInput = true;
  static constexpr Parameter kParameter{&TypeOf<Plain>, Nullable<Plain>};

  static decltype(auto) Take(const Overload& overload, Arguments arguments, size_t index) {
    if constexpr (std::floating_point<Plain>) {
      if (arguments[index].Kind() == ValueKind::Number) return static_cast<Plain>(arguments[index].AsNumber());
    }
    return TakeChecked(overload, arguments, index);
  }

  static decltype(auto) TakeChecked(const Overload& overload, Arguments arguments, size_t index) {
    try {
      return Convert<Plain>::From(arguments[index]);
    } catch (const Error&) {
      overload.RethrowForArgument(index);
    }
  }
};

template <class T>
struct Slot<Self<T>> : Slot<T> {
  static Self<T> Take(const Overload& overload, Arguments arguments, size_t index) {
    return {Slot<T>::Take(overload, arguments, index)};
  }
};

template <OutParameter P>
struct Slot<P> {
  static constexpr bool kIsInput = false;
  static constexpr Parameter kParameter{};
  static std::remove_reference_t<P> Take(const Overload&, Arguments, size_t) { return {}; }
};

template <>
struct Slot<Arguments> {
  static constexpr bool kIsInput = false;
  static constexpr Parameter kParameter{};
  static Arguments Take(const Overload&, Arguments arguments, size_t index) { return arguments.From(index); }
};

template <class T>
concept Tuple = requires { std::tuple_size<T>::value; };

// What a getter or a function gives, as a Value. A non-const reference promises to live as long as `holder`.
template <class R>
Value ResultValue(const Value& holder, R&& result) {
  using Target = std::remove_pointer_t<std::remove_reference_t<R>>;
  if constexpr (std::is_pointer_v<R> && Lent<Target> && !SharesItself<Target>) {
    return result ? ResultValue(holder, *result) : Value();
  } else if constexpr (std::is_lvalue_reference_v<R> && Lent<std::remove_reference_t<R>> && !SharesItself<Target>) {
    const auto [type, address] = Identify(result);
    return holder.Member(*type, address);
  } else if constexpr (std::is_lvalue_reference_v<R>) {
    return LendValue(result);
  } else {
    return ToValue(std::forward<R>(result));
  }
}

template <class R>
void AddResult(Results* results, const Value& holder, R&& result) {
  if (!results) return;
  if constexpr (Tuple<std::remove_cvref_t<R>>) {
    std::apply([&](const auto&... parts) { (results->Add(LendValue(parts)), ...); }, result);
  } else if constexpr (std::same_as<R, std::string> || std::same_as<R, std::string_view>) {
    results->Add(Value::Borrow(result));
  } else {
    results->Add(ResultValue(holder, std::forward<R>(result)));
  }
}

template <class R, class... P>
struct Signature {
  static constexpr size_t kInputs = (size_t{Slot<P>::kIsInput} + ... + 0);

  // For each parameter, how many inputs come before it.
  static constexpr auto kIndices = [] {
    std::array<size_t, sizeof...(P) + 1> indices{};
    [[maybe_unused]] size_t i = 0;
    ((indices[i + 1] = indices[i] + Slot<P>::kIsInput, ++i), ...);
    return indices;
  }();

  static constexpr auto kParameters = [] {
    std::array<Parameter, kInputs + 1> parameters{};
    [[maybe_unused]] size_t i = 0;
    ((parameters[i] = Slot<P>::kParameter, i += Slot<P>::kIsInput), ...);
    return parameters;
  }();

  static constexpr uint32_t kFloats = [] {
    uint32_t floats = 0;
    [[maybe_unused]] size_t i = 0;
    ((floats |= uint32_t{std::floating_point<P>} << kIndices[i++]), ...);
    return floats;
  }();

  template <class Wanted, class Held>
  static decltype(auto) Pass(Held&& held) {
    if constexpr (OutParameter<Wanted>) {
      return static_cast<Wanted>(held);
    } else {
      return std::forward<Held>(held);
    }
  }

  template <class Wanted, class Held>
  static void AddIfOut([[maybe_unused]] Results* results, [[maybe_unused]] Held& held) {
    if constexpr (OutParameter<Wanted>) {
      if (results) results->Add(LendValue(held));
    }
  }

  template <class... Held>
  static void Run(const Overload& overload, [[maybe_unused]] Arguments arguments, [[maybe_unused]] Results* results,
                  Held&&... held) {
    const auto function = reinterpret_cast<R (*)(P...)>(const_cast<void*>(overload.data));
    try {
      if constexpr (std::is_void_v<R>) {
        function(Pass<P>(std::forward<Held>(held))...);
      } else {
        AddResult(results, (overload.is_static ? Arguments() : arguments)[0],
                  function(Pass<P>(std::forward<Held>(held))...));
      }
    } catch (const Error&) {
      RethrowFromCall(overload, arguments);
    }
    (AddIfOut<P>(results, held), ...);  // NOLINT(bugprone-use-after-move): Pass never moves an out parameter.
  }

  template <size_t... I>
  static void Thunk(const Overload& overload, Arguments arguments, Results* results) {
    Run(overload, arguments, results, Slot<P>::Take(overload, arguments, kIndices[I])...);
  }

  template <size_t... I>
  static Overload Describe(R (*function)(P...), bool is_static, std::index_sequence<I...>) {
    Overload overload{.thunk = &Thunk<I...>,
                      .data = reinterpret_cast<const void*>(function),
                      .parameters = {kParameters.data(), kInputs},
                      .float_parameters = kFloats,
                      .is_static = is_static,
                      .variadic = (std::same_as<P, Arguments> || ...)};
    if constexpr (!std::is_void_v<R> && !Tuple<std::remove_cvref_t<R>>) overload.result = &TypeOf<R>;
    return overload;
  }
};

template <class R, class... P>
Overload StaticOverload(R (*function)(P...)) {
  return Signature<R, P...>::Describe(function, true, std::index_sequence_for<P...>());
}

template <class R, class... P>
Overload InstanceOverload(R (*function)(P...)) {
  return Signature<R, P...>::Describe(function, false, std::index_sequence_for<P...>());
}

// Takes apart a member function, or a function or lambda whose first parameter is the object.
template <class F>
struct InstanceFunction : InstanceFunction<decltype(+std::declval<F>())> {};

template <class R, class S, class... A>
struct InstanceFunction<R (*)(S, A...)> {
  using Result = R;
  using Parameters = std::tuple<A...>;

  template <class T, auto F>
  static R Call(Self<T> self, A... args) {
    if constexpr (std::is_member_pointer_v<decltype(F)>) {
      return (self.object.*F)(std::forward<A>(args)...);
    } else {
      return F(self.object, std::forward<A>(args)...);
    }
  }
};

template <class R, class S, class... A>
struct InstanceFunction<R (*)(S, A...) noexcept> : InstanceFunction<R (*)(S, A...)> {};
template <class R, class C, class... A, bool N>
struct InstanceFunction<R (C::*)(A...) noexcept(N)> : InstanceFunction<R (*)(C&, A...)> {};
template <class R, class C, class... A, bool N>
struct InstanceFunction<R (C::*)(A...) const noexcept(N)> : InstanceFunction<R (*)(C&, A...)> {};

template <class F>
struct FirstParameter : FirstParameter<decltype(+std::declval<F>())> {};
template <class R, class A, bool N>
struct FirstParameter<R (*)(A) noexcept(N)> {
  using Type = std::remove_cvref_t<A>;
};

template <class V>
concept Assignable = !std::is_const_v<V> && std::is_copy_assignable_v<V> && !std::derived_from<V, EventBase> &&
                     requires(const Value& value) { Convert<V>::From(value); };

}  // namespace Engine::Detail
