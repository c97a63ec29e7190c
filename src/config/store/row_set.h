// The rows that one tag of one table serves, in the order in which their keys first came. Rows are shared between sets,
// never copied, and each keeps itself alive: a row outlives its set, its table and its snapshot.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/base/ordered_map.h"

namespace google::protobuf {
class Message;
}

namespace gen::conf::conf_loader {

using AnyRow = std::shared_ptr<const google::protobuf::Message>;

// Keys of a table. Its shape says which of the lists is in use; a slice table uses neither.
struct KeyList {
  std::vector<int32_t> numbers;
  std::vector<std::string> texts;

  size_t Count() const { return numbers.size() + texts.size(); }

  template <class Key>
  const std::vector<Key>& As() const {
    if constexpr (std::is_same_v<Key, int32_t>) {
      return numbers;
    } else {
      return texts;
    }
  }
};

class RowSet {
 public:
  int32_t Count() const { return static_cast<int32_t>(rows_.size()); }
  const std::vector<AnyRow>& Rows() const { return rows_; }
  // Throws when there is no such position.
  const AnyRow& At(int32_t index) const;
  // In the order of the rows.
  const KeyList& Keys() const { return keys_; }

  // Null when there is no such row.
  const AnyRow* Find(int32_t key) const { return Find(by_number_, key); }
  const AnyRow* Find(std::string_view key) const { return Find(by_text_, key); }

  // A key that is present keeps its position. One set takes one of these three, as its table's shape says.
  void Set(int32_t key, AnyRow row);
  void Set(const std::string& key, AnyRow row);
  void Append(AnyRow row) { rows_.push_back(std::move(row)); }
  // Sets, or in a slice table appends, every row of another set.
  void Overlay(const RowSet& other);

 private:
  template <class Index, class Key>
  const AnyRow* Find(const Index& index, Key key) const {
    const int32_t* position = index.TryGet(key);
    return position ? &rows_[*position] : nullptr;
  }
  template <class Index, class Key>
  void Set(Index& index, std::vector<Key>& keys, const Key& key, AnyRow row);

  std::vector<AnyRow> rows_;
  KeyList keys_;
  Engine::OrderedMap<int32_t, int32_t> by_number_;
  Engine::OrderedMap<std::string, int32_t> by_text_;
};

using RowSetPtr = std::shared_ptr<const RowSet>;

// The one set without rows.
const RowSetPtr& NoRows();

}  // namespace gen::conf::conf_loader
