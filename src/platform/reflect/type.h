// The description of a type: the one way to reach a member by name. Scripts, scene files, cloning, clips and the
// editor's binding all read the same description. Descriptions are written with the builders of describe.h, belong to
// the process and are never freed, so pointers to them stay valid.
#pragma once

#include <any>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/reflect/arguments.h"

namespace Engine {

class EventAccess;
class ListAccess;
class MapAccess;
class Method;

enum class TypeKind : uint8_t { Any, Bool, Integer, Number, String, Enum, Class, List, Map, Event, Function, Table };

// The names under which a type's operators are described, as static methods.
namespace Operator {
inline constexpr std::string_view kAdd = "+", kSubtract = "-", kMultiply = "*", kDivide = "/", kNegate = "negate",
                                  kEqual = "==", kGetIndex = "[]", kSetIndex = "[]=";
}  // namespace Operator

// Marks that a description's reader agrees on with its writer, found by their C++ type.
class Attributes {
 public:
  void Add(std::any attribute) { attributes_.push_back(std::move(attribute)); }
  template <class T>
  std::vector<const T*> All() const {
    std::vector<const T*> found;
    for (const std::any& attribute : attributes_) {
      if (const T* match = std::any_cast<T>(&attribute)) found.push_back(match);
    }
    return found;
  }
  template <class T>
  const T* Find() const {
    const auto found = All<T>();
    return found.empty() ? nullptr : found.front();
  }

 private:
  std::vector<std::any> attributes_;
};

class Member {
 public:
  std::string FullName() const;

  std::string name;
  const Type* owner = nullptr;
  bool host_only = false;  // Hidden from scripts.
  Attributes attributes;
};

// A data member or a property. A static one ignores `self`.
class Field : public Member {
 public:
  using Getter = Value (*)(const Field& field, const Value& self);
  using Setter = void (*)(const Field& field, const Value& self, const Value& value);

  // A list, map, event or record that lies inside `self` comes back live; anything else as a copy.
  Value Get(const Value& self) const { return getter(*this, self); }
  // Takes a table for a list, map or record. The error for a wrong value or a read-only field names the field.
  void Set(const Value& self, const Value& value) const;
  const Type& GetType() const { return type ? *type : type_of(); }
  // Whether a clone inherits it.
  bool IsStored() const { return !is_static && !transient && (setter || in_place); }

  Getter getter = nullptr;
  Setter setter = nullptr;
  const Type* type = nullptr;  // Or else `type_of`, which spares start-up the work.
  const Type& (*type_of)() = nullptr;
  const void* data = nullptr;  // For the getter and the setter.
  bool is_static = false;
  bool in_place = false;  // Get gives the member itself.
  bool transient = false;
};

struct Parameter {
  const Type& (*type)();
  bool nullable;
};

// One function under a method's name. An instance method takes its object as the first parameter.
class Overload {
 public:
  using Thunk = void (*)(const Overload& overload, Arguments arguments, Results* results);

  // For a thunk's handler: raises the current error again, naming the method and the argument.
  [[noreturn]] void RethrowForArgument(size_t index) const;

  Thunk thunk = nullptr;
  const void* data = nullptr;  // For the thunk.
  const Method* method = nullptr;
  std::span<const Parameter> parameters;  // Without out parameters and the variadic rest.
  const Type& (*result)() = nullptr;
  std::vector<Value> defaults;    // Of the last parameters.
  uint32_t float_parameters = 0;  // A bit for each parameter that is a float.
  bool is_static = false;
  bool variadic = false;
};

class Method : public Member {
 public:
  // Picks the overload that fits best, fills in defaults, and turns tables into the lists and records wanted.
  void Invoke(Arguments arguments, Results* results) const;
  // Gives the first result.
  Value Call(std::initializer_list<Value> arguments) const;
  Overload& Add(Overload overload);

  std::vector<Overload> overloads;
};

class Type {
 public:
  struct Base {
    const Type* type;
    void* (*upcast)(void* derived);
  };

  Type(TypeKind kind, const std::type_info* cpp_type, std::string name = {});
  Type(const Type&) = delete;
  Type& operator=(const Type&) = delete;

  TypeKind Kind() const { return kind_; }
  // With the namespace, as scripts write it: "Engine.Vector3". An undescribed class goes by its C++ name.
  std::string Name() const;
  std::string ShortName() const;
  std::string Namespace() const;
  std::string ToString() const { return Name(); }
  const std::type_info* CppType() const { return cpp_type_; }

  // True for the type itself and for all its bases.
  bool IsA(const Type& other) const;
  // The address of the `target` inside an object of this type, or null.
  void* Cast(void* address, const Type& target) const;
  std::span<const Base> Bases() const { return bases_; }

  // Own members hide those of the bases. Null when there is none.
  const Field* FindField(std::string_view name) const;
  const Method* FindMethod(std::string_view name) const;
  // In the order of description, those of the bases first, without the hidden ones.
  const std::vector<const Field*>& Fields() const;
  const std::vector<const Method*>& Methods() const;
  const Method& Constructors() const;
  bool HasDefaultConstructor() const;
  // A new object from the default constructor, or an empty list or map.
  Value Create() const;

  // For the builders.
  void SetName(std::string name) { name_ = std::move(name); }
  void AddBase(Base base) { bases_.push_back(base); }
  Field& AddField(Field field);
  Method& AddMethod(std::string_view name);
  Method& EditConstructors();
  // Puts off adding the members until somebody asks for one.
  void DescribeLater(void (*describe)(Type& type)) { describe_later_ = describe; }

  bool is_handle = false;  // Derives from Object.
  bool is_plain = false;   // Copied byte by byte, like a number.
  std::unique_ptr<Object> (*make_object)() = nullptr;
  const EnumNames* enum_names = nullptr;
  const ListAccess* list = nullptr;
  const MapAccess* map = nullptr;
  const EventAccess* event = nullptr;
  const void* data = nullptr;  // For whoever describes the type at run time.
  Attributes attributes;

 private:
  void Complete() const;

  TypeKind kind_;
  const std::type_info* cpp_type_;
  std::string name_;
  std::vector<Base> bases_;
  std::vector<std::unique_ptr<Field>> own_fields_;
  std::vector<std::unique_ptr<Method>> own_methods_;
  Method constructors_;
  mutable void (*describe_later_)(Type&) = nullptr;
  // The members with those of the bases, gathered again whenever any description has grown.
  mutable std::vector<const Field*> fields_;
  mutable std::vector<const Method*> methods_;
  mutable uint32_t gathered_at_ = 0;
};

// The described type of an object with virtual functions; null when its class was not described.
const Type* FindDescribedType(const std::type_info& cpp_type);

// A table as the list, map or record that `type` asks for; any other value unchanged.
Value Coerce(const Value& value, const Type& type);

}  // namespace Engine
