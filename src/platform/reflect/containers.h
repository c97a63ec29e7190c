// How lists, maps and events are reached at run time. The standard containers get theirs from TypeOf; a type that is
// described at run time brings its own, and is read-only unless it overrides the changing operations.
#pragma once

#include <optional>
#include <vector>

#include "platform/base/event.h"
#include "platform/reflect/arguments.h"

namespace Engine {

// Indices are checked by the caller.
class ListAccess {
 public:
  virtual ~ListAccess() = default;

  virtual const Type& ElementType() const = 0;
  virtual size_t Count(const Value& list) const = 0;
  virtual Value Get(const Value& list, size_t index) const = 0;

  virtual Value Create() const;
  virtual void Set(const Value& list, size_t index, const Value& element) const;
  virtual void Insert(const Value& list, size_t index, const Value& element) const;
  virtual void Erase(const Value& list, size_t first, size_t count) const;

  void Append(const Value& list, const Value& element) const { Insert(list, Count(list), element); }
};

class MapAccess {
 public:
  virtual ~MapAccess() = default;

  virtual const Type& KeyType() const = 0;
  virtual const Type& ElementType() const = 0;
  virtual size_t Count(const Value& map) const = 0;
  virtual std::vector<Value> Keys(const Value& map) const = 0;
  virtual std::optional<Value> Find(const Value& map, const Value& key) const = 0;

  virtual Value Create() const;
  virtual void Set(const Value& map, const Value& key, const Value& element) const;
  virtual bool Erase(const Value& map, const Value& key) const;
  virtual void Clear(const Value& map) const;
};

class EventAccess {
 public:
  virtual ~EventAccess() = default;

  virtual EventBase& Get(const Value& event) const = 0;
  // A listener of the event's own signature that calls `function`.
  virtual std::shared_ptr<DelegateBody> MakeListener(const Value& function) const = 0;
  virtual void Invoke(const Value& event, Arguments arguments) const = 0;
};

// The members that every list, every map or every event has; null for a type of another kind.
const Type* ContainerMembers(const Type& type);

// The elements of a host list or of a table's array part. Raises an InvalidCastError for anything else.
std::vector<Value> ElementsOf(const Value& list);

}  // namespace Engine
