// A hash map and a hash set that are walked in the order of insertion. See ordered_table.h for costs and for what
// invalidates a reference. A key must not be changed through an iterator.
#pragma once

#include <initializer_list>

#include "platform/base/errors.h"
#include "platform/base/ordered_table.h"

namespace Engine {

template <class K, class V, class Hash = KeyHash<K>>
class OrderedMap : public OrderedTable<K, std::pair<K, V>, Hash> {
  using Table = OrderedTable<K, std::pair<K, V>, Hash>;

 public:
  using mapped_type = V;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<std::pair<K, V>> entries) {
    this->reserve(entries.size());
    for (const auto& [key, value] : entries) Add(key, value);
  }

  // Null when the key is missing.
  V* TryGet(KeyView<K> key) { return const_cast<V*>(std::as_const(*this).TryGet(key)); }
  const V* TryGet(KeyView<K> key) const {
    const auto entry = this->find(key);
    return entry != this->end() ? &entry->second : nullptr;
  }

  V GetOr(KeyView<K> key, V fallback = V()) const {
    const V* value = TryGet(key);
    return value ? *value : fallback;
  }

  // Raises MissingKeyError.
  V& at(KeyView<K> key) { return const_cast<V&>(std::as_const(*this).at(key)); }
  const V& at(KeyView<K> key) const {
    const V* value = TryGet(key);
    if (!value) ThrowMissingKey(Table::KeyText(key));
    return *value;
  }

  V& operator[](KeyView<K> key) { return try_emplace(key).first->second; }

  // Raises ArgumentError when the key is there already.
  V& Add(KeyView<K> key, V value) {
    const auto [entry, added] = try_emplace(key, std::move(value));
    if (!added) ThrowDuplicateKey(Table::KeyText(key));
    return entry->second;
  }

  template <class... Args>
  auto try_emplace(KeyView<K> key, Args&&... arguments) {
    if (const auto entry = this->find(key); entry != this->end()) return std::pair(entry, false);
    return std::pair(this->Append({K(key), V(std::forward<Args>(arguments)...)}), true);
  }

  // A key that is there already keeps its place in the order.
  auto insert_or_assign(KeyView<K> key, V value) {
    const auto entry = this->find(key);
    if (entry == this->end()) return std::pair(this->Append({K(key), std::move(value)}), true);
    entry->second = std::move(value);
    return std::pair(entry, false);
  }

  // Copies, for a walk during which the map may change.
  std::vector<K> Keys() const {
    std::vector<K> keys;
    keys.reserve(this->size());
    for (const auto& entry : *this) keys.push_back(entry.first);
    return keys;
  }
  std::vector<V> Values() const {
    std::vector<V> values;
    values.reserve(this->size());
    for (const auto& entry : *this) values.push_back(entry.second);
    return values;
  }
};

template <class K, class Hash = KeyHash<K>>
class OrderedSet : public OrderedTable<K, K, Hash> {
 public:
  OrderedSet() = default;
  OrderedSet(std::initializer_list<K> keys) : OrderedSet(keys.begin(), keys.end()) {}
  template <std::input_iterator Iterator>
  OrderedSet(Iterator first, Iterator last) {
    for (; first != last; ++first) insert(*first);
  }

  auto insert(KeyView<K> key) {
    if (const auto entry = this->find(key); entry != this->end()) return std::pair(entry, false);
    return std::pair(this->Append(K(key)), true);
  }

  // False when the key was there already.
  bool Add(KeyView<K> key) { return insert(key).second; }
};

}  // namespace Engine
