// A value whose type is known only at run time: an event argument, a script's argument, a member reached by name.
//
// Numbers, strings and small plain structs are held by value. Any other object is held by reference, in the way its
// kind demands: a shared object is kept alive, a scene object is held by handle, and a member of either is tied to its
// holder. A Value therefore never dangles. ToValue and FromValue (convert.h) cross to and from C++ types.
#pragma once

#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>

#include "platform/base/ref.h"

namespace Engine {

class Callable;
class Table;
class Type;

enum class ValueKind : uint8_t { Nil, Bool, Integer, Number, String, Struct, Object, Function, Table };

class Value {
 public:
  static constexpr size_t kStructCapacity = 16;

  Value() {}
  Value(std::nullptr_t) {}
  template <std::same_as<bool> B>
  Value(B flag) : kind_(ValueKind::Bool), payload_{.flag = flag} {}
  // An unsigned 64-bit integer keeps its bits.
  template <std::integral I>
    requires(!std::same_as<I, bool>)
  Value(I integer) : kind_(ValueKind::Integer), payload_{.integer = static_cast<int64_t>(integer)} {}
  template <std::floating_point F>
  Value(F number) : kind_(ValueKind::Number), payload_{.number = number} {}
  Value(std::string text);
  Value(std::string_view text) : Value(std::string(text)) {}
  Value(const char* text) : Value(std::string(text)) {}
  Value(std::shared_ptr<Callable> function);
  Value(std::shared_ptr<Table> table);

  // A string that is not copied until the Value is. The text must outlive this one Value.
  static Value Borrow(std::string_view text) { return Value(ValueKind::String, {.text = {text.data(), text.size()}}); }
  static Value Struct(const Type& type, const void* bytes, size_t size);
  // An object kept alive by `owner`. Without an owner it must live as long as the world does.
  static Value Shared(const Type& type, const void* address, std::shared_ptr<const void> owner);
  // An object that exists as long as `guard` resolves.
  static Value Handled(const Type& type, const void* address, Handle guard);
  // An object inside this one, held as this one is.
  Value Member(const Type& type, const void* address) const;

  Value(const Value& other) : kind_(other.kind_), type_(other.type_), payload_(other.payload_), owner_(other.owner_) {
    if (IsBorrowed()) OwnText();
  }
  Value(Value&& other) noexcept
      : kind_(other.kind_), type_(other.type_), payload_(other.payload_), owner_(std::move(other.owner_)) {
    other.kind_ = ValueKind::Nil;
    if (IsBorrowed()) OwnText();
  }
  Value& operator=(Value other) noexcept;

  ValueKind Kind() const { return kind_; }
  bool IsNil() const { return kind_ == ValueKind::Nil; }
  bool IsObject() const { return kind_ == ValueKind::Struct || kind_ == ValueKind::Object; }
  bool IsDestroyed() const { return Guard().IsSet() && !Guard().Resolve(); }
  // The type of an object or struct, else null.
  const Type* GetType() const { return IsObject() ? type_ : nullptr; }

  // Each raises an InvalidCastError for a value of another kind. Integers and whole numbers stand for each other.
  bool AsBool() const { return kind_ == ValueKind::Bool ? payload_.flag : (ThrowExpected("a boolean"), false); }
  int64_t AsInteger() const { return kind_ == ValueKind::Integer ? payload_.integer : WholeNumber(); }
  double AsNumber() const {
    if (kind_ == ValueKind::Number) return payload_.number;
    if (kind_ != ValueKind::Integer) ThrowExpected("a number");
    return static_cast<double>(payload_.integer);
  }
  std::string_view AsString() const {
    if (kind_ != ValueKind::String) ThrowExpected("a string");
    return {payload_.text.data, payload_.text.size};
  }
  std::shared_ptr<Callable> AsFunction() const;
  std::shared_ptr<Table> AsTable() const;

  // The object as a `type`, which may be one of its bases. Raises a NullReferenceError for nil or a destroyed object.
  void* Address(const Type& type) const {
    if (kind_ == ValueKind::Object && type_ == &type && !IsDestroyed()) return payload_.object.address;
    return CastAddress(type);
  }
  // Where the object is or was, unchecked: for telling objects apart.
  const void* RawAddress() const { return kind_ == ValueKind::Struct ? payload_.bytes : payload_.object.address; }
  Handle Guard() const { return kind_ == ValueKind::Object ? payload_.object.guard : Handle{}; }
  const std::shared_ptr<const void>& Owner() const { return owner_; }

  // Numbers and strings by value, objects by their described "==" or else by identity.
  bool operator==(const Value& other) const;
  // As a log line would show it; nil is the empty text.
  std::string ToString() const;
  // What kind of thing this is, for error messages: "nil", "a string", "Engine.Vector3".
  std::string Describe() const;
  [[noreturn]] void ThrowExpected(std::string_view expected) const;

 private:
  union Payload {
    bool flag;
    int64_t integer;
    double number;
    struct {
      const char* data;
      size_t size;
    } text;
    struct {
      void* address;
      Handle guard;
    } object;
    unsigned char bytes[kStructCapacity];
  };

  Value(ValueKind kind, Payload payload) : kind_(kind), payload_(payload) {}
  bool IsBorrowed() const { return kind_ == ValueKind::String && !owner_; }
  void OwnText();
  int64_t WholeNumber() const;
  void* CastAddress(const Type& type) const;

  ValueKind kind_ = ValueKind::Nil;
  const Type* type_ = nullptr;
  mutable Payload payload_{.integer = 0};  // Like any object, a struct can be changed through a const Value.
  std::shared_ptr<const void> owner_;
};

}  // namespace Engine
