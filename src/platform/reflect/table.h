// A script's table as host logic sees it. Every operation is protected: a script's error arrives as a host error, and
// so does any use after the script environment is gone.
#pragma once

#include <utility>
#include <vector>

#include "platform/reflect/value.h"

namespace Engine {

class Table {
 public:
  using Entry = std::pair<Value, Value>;

  virtual ~Table() = default;

  // Both follow metatables, as the script's own indexing does.
  virtual Value Get(const Value& key) const = 0;
  virtual void Set(const Value& key, const Value& value) = 0;
  // The length of the array part, whose keys count from 1.
  virtual int64_t Length() const = 0;
  // The table's own entries, in the order of Lua's `next`.
  virtual std::vector<Entry> Entries() const = 0;
  virtual void SetMetatable(const std::shared_ptr<Table>& metatable) = 0;
  // Equal for all references to one table.
  virtual const void* Identity() const = 0;
  // Expires when the environment next releases its callbacks, or ends: for whoever keeps a table in place of one.
  virtual std::weak_ptr<const void> Tenure() const = 0;
};

}  // namespace Engine
