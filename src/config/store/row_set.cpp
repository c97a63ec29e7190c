/*
 * Fills a RowSet, whose rows and keys are parallel lists with an index from key to position.
 * Overlay goes through the same Set and Append, which keeps the three in step.
 */
#include "config/store/row_set.h"

#include "platform/base/checked.h"

namespace gen::conf::conf_loader {

template <class Index, class Key>
void RowSet::Set(Index& index, std::vector<Key>& keys, const Key& key, AnyRow row) {
  // Count() is taken before the row is added, so it is the new row's position. Keys 5, 9, 5 give
  // positions 0 and 1, and the third call replaces row 0.
  const auto [entry, is_new] = index.try_emplace(key, Count());
  if (is_new) {
    keys.push_back(key);
    rows_.push_back(std::move(row));
  } else {
    rows_[entry->second] = std::move(row);
  }
}

void RowSet::Set(int32_t key, AnyRow row) { Set(by_number_, keys_.numbers, key, std::move(row)); }

void RowSet::Set(const std::string& key, AnyRow row) { Set(by_text_, keys_.texts, key, std::move(row)); }

const AnyRow& RowSet::At(int32_t index) const { return Engine::At(rows_, index); }

void RowSet::Overlay(const RowSet& other) {
  for (size_t i = 0; i < other.rows_.size(); ++i) {
    // The key list that is filled tells the shape of the other set; with neither filled, its rows
    // have no keys and are appended.
    if (!other.keys_.numbers.empty()) {
      Set(other.keys_.numbers[i], other.rows_[i]);
    } else if (!other.keys_.texts.empty()) {
      Set(other.keys_.texts[i], other.rows_[i]);
    } else {
      Append(other.rows_[i]);
    }
  }
}

const RowSetPtr& NoRows() {
  static const RowSetPtr rows = std::make_shared<const RowSet>();
  return rows;
}

}  // namespace gen::conf::conf_loader
