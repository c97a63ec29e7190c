// The described types of the process, by name. Each library has one function that describes its own:
//
//   void RegisterTypes(TypeRegistry& types);
//
// The program passes them all to Include. Main thread only.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

class Type;
enum class TypeKind : uint8_t;
template <class T>
class ClassBuilder;
struct NoInstances {};

class TypeRegistry {
 public:
  using Registration = void (*)(TypeRegistry& types);

  // Runs the function unless it has run before.
  void Include(Registration registration);

  // The builders need describe.h. A name has the namespace that scripts use, with dots; a second use is an error.
  template <class T, class... Bases>
  ClassBuilder<T> Class(std::string_view name);
  // A class that is only a home for static members.
  ClassBuilder<NoInstances> StaticClass(std::string_view name);
  // Adds members to a class that a lower layer described.
  template <class T>
  ClassBuilder<T> Extend();
  template <class E>
  void Enum(std::string_view name);

  // A class with no C++ type behind it, for descriptions made from schemas.
  Type& Define(std::string_view name);
  Type& Define(std::string_view name, TypeKind kind);
  // Gives an existing type its name.
  Type& Publish(Type& type, std::string_view name);

  const Type* Find(std::string_view name) const;
  // Those whose name ends in this one after a dot.
  std::vector<const Type*> FindByLastName(std::string_view name) const;
  // Whether some type's name begins with this and a dot.
  bool IsNamespace(std::string_view name) const;
  // In the order of description.
  const std::vector<const Type*>& All() const { return all_; }

 private:
  std::map<std::string, const Type*, std::less<>> by_name_;
  // By the last part of the name, and then by all of it.
  std::map<std::pair<std::string, std::string>, const Type*> by_last_name_;
  std::vector<const Type*> all_;
  std::vector<Registration> included_;
};

// It starts with the types of this library: Object, Type, the vectors, colours and rectangles.
TypeRegistry& Types();

}  // namespace Engine
