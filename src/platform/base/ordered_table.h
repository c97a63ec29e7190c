// What OrderedMap and OrderedSet share: entries in one array, in insertion order, found through a hash index.
//
// Finding, adding and erasing take constant time. Erasing leaves a gap, so it moves nothing and is safe during a walk.
// Adding may move every entry, as in a vector: it invalidates references and iterators.
#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/base/format.h"

namespace Engine {

// A key is looked up as this type, which spares string keys an allocation.
template <class Key>
using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;

// Hashes a key by its own Hash() member, or else by std::hash.
template <class Key>
struct KeyHash {
  size_t operator()(KeyView<Key> key) const {
    if constexpr (requires { key.Hash(); }) {
      return key.Hash();
    } else {
      return std::hash<std::remove_cvref_t<KeyView<Key>>>()(key);
    }
  }
};

[[noreturn]] void ThrowMissingKey(std::string_view key);
[[noreturn]] void ThrowDuplicateKey(std::string_view key);

template <class Key, class Entry, class Hash>
class OrderedTable {
  using Slot = std::optional<Entry>;
  static constexpr bool kIsSet = std::is_same_v<Key, Entry>;

  template <class Value>
  class Iterator {
    using SlotType = std::conditional_t<std::is_const_v<Value>, const Slot, Slot>;

   public:
    using iterator_category = std::bidirectional_iterator_tag;
    using value_type = Entry;
    using difference_type = ptrdiff_t;
    using pointer = Value*;
    using reference = Value&;

    Iterator() = default;
    Iterator(SlotType* at, SlotType* end) : at_(at), end_(end) { SkipGaps(); }
    operator Iterator<const Entry>() const
      requires(!std::is_const_v<Value>)
    {
      return {at_, end_};
    }

    Value& operator*() const { return **at_; }
    Value* operator->() const { return &**at_; }
    Iterator& operator++() {
      ++at_;
      SkipGaps();
      return *this;
    }
    Iterator& operator--() {
      while (!*--at_) continue;
      return *this;
    }
    Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }
    Iterator operator--(int) { return std::exchange(*this, std::prev(*this)); }
    bool operator==(const Iterator& other) const { return at_ == other.at_; }

   private:
    friend OrderedTable;

    void SkipGaps() {
      while (at_ != end_ && !*at_) ++at_;
    }

    SlotType* at_ = nullptr;
    SlotType* end_ = nullptr;
  };

 public:
  using key_type = Key;
  using value_type = Entry;
  using size_type = size_t;
  using const_iterator = Iterator<const Entry>;
  using iterator = std::conditional_t<kIsSet, const_iterator, Iterator<Entry>>;

  OrderedTable() = default;
  OrderedTable(const OrderedTable&) = default;
  OrderedTable(OrderedTable&& other) noexcept { swap(other); }
  OrderedTable& operator=(OrderedTable other) noexcept {
    swap(other);
    return *this;
  }

  iterator begin() { return IteratorAt(first_); }
  iterator end() { return IteratorAt(slots_.size()); }
  const_iterator begin() const { return IteratorAt(first_); }
  const_iterator end() const { return IteratorAt(slots_.size()); }

  size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }

  iterator find(KeyView<Key> key) { return IteratorAt(PositionOf(key)); }
  const_iterator find(KeyView<Key> key) const { return IteratorAt(PositionOf(key)); }
  bool contains(KeyView<Key> key) const { return PositionOf(key) != slots_.size(); }

  size_t erase(KeyView<Key> key) {
    const size_t position = PositionOf(key);
    if (position == slots_.size()) return 0;
    EraseAt(position);
    return 1;
  }

  iterator erase(const_iterator entry) {
    const auto position = static_cast<size_t>(entry.at_ - slots_.data());
    EraseAt(position);
    return IteratorAt(position);
  }

  template <class Predicate>
  size_t erase_if(Predicate matches) {
    const size_t before = size_;
    for (auto entry = begin(); entry != end();) entry = matches(*entry) ? erase(entry) : std::next(entry);
    return before - size_;
  }

  void clear() { OrderedTable().swap(*this); }

  void reserve(size_t count) {
    if (count > slots_.capacity()) Rebuild(count);
  }

  void swap(OrderedTable& other) noexcept {
    slots_.swap(other.slots_);
    index_.swap(other.index_);
    std::swap(size_, other.size_);
    std::swap(first_, other.first_);
  }

  // Equal entries in the same order.
  friend bool operator==(const OrderedTable& a, const OrderedTable& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end());
  }

 protected:
  // Adds an entry whose key is not there yet. It is taken by value because it may be made from another entry.
  iterator Append(Entry entry) {
    if (slots_.size() == slots_.capacity() || slots_.size() >= index_.size() / 2) Rebuild(size_t{size_} * 2 + 2);
    slots_.emplace_back(std::move(entry));
    Link(slots_.size() - 1);
    ++size_;
    return IteratorAt(slots_.size() - 1);
  }

  static std::string KeyText(KeyView<Key> key) {
    if constexpr (std::is_arithmetic_v<Key> || std::is_enum_v<Key> || std::is_same_v<Key, std::string>) {
      return ToText(key);
    } else {
      return {};
    }
  }

 private:
  static constexpr uint32_t kFree = UINT32_MAX;

  static const Key& KeyOf(const Entry& entry) {
    if constexpr (kIsSet) {
      return entry;
    } else {
      return entry.first;
    }
  }

  iterator IteratorAt(size_t position) { return {slots_.data() + position, slots_.data() + slots_.size()}; }
  const_iterator IteratorAt(size_t position) const { return {slots_.data() + position, slots_.data() + slots_.size()}; }

  // Multiplying by the golden ratio spreads keys that std::hash leaves in runs, such as row numbers and addresses.
  size_t FirstBucket(KeyView<Key> key) const {
    return static_cast<size_t>((Hash()(key) * uint64_t{0x9E3779B97F4A7C15}) >> (64 - std::countr_zero(index_.size())));
  }
  size_t NextBucket(size_t bucket) const { return (bucket + 1) & (index_.size() - 1); }

  size_t PositionOf(KeyView<Key> key) const {
    if (size_ == 0) return slots_.size();
    for (size_t bucket = FirstBucket(key); index_[bucket] != kFree; bucket = NextBucket(bucket)) {
      const Slot& slot = slots_[index_[bucket]];
      if (slot && KeyOf(*slot) == key) return index_[bucket];
    }
    return slots_.size();
  }

  // A bucket that points at a gap is taken over, so that erasing and adding one key again and again stays quick.
  void Link(size_t position) {
    size_t bucket = FirstBucket(KeyOf(*slots_[position]));
    while (index_[bucket] != kFree && slots_[index_[bucket]]) bucket = NextBucket(bucket);
    index_[bucket] = static_cast<uint32_t>(position);
  }

  // The entry dies last, when the table is whole again: its destructor may use the table.
  void EraseAt(size_t position) {
    [[maybe_unused]] const Entry erased = std::move(*slots_[position]);
    slots_[position].reset();
    --size_;
    while (first_ < slots_.size() && !slots_[first_]) ++first_;
  }

  // Closes the gaps and makes room for `capacity` entries, with the index at most half full.
  void Rebuild(size_t capacity) {
    std::vector<uint32_t> index(std::bit_ceil(capacity * 2), kFree);
    std::vector<Slot> slots;
    slots.reserve(capacity);
    for (Slot& slot : slots_) {
      if (slot) slots.push_back(std::move(slot));
    }
    slots_.swap(slots);
    index_.swap(index);
    first_ = 0;
    for (size_t position = 0; position < slots_.size(); ++position) Link(position);
  }

  std::vector<Slot> slots_;
  std::vector<uint32_t> index_;  // Positions in slots_, by open addressing; its size is a power of two.
  uint32_t size_ = 0;
  uint32_t first_ = 0;  // No entry stands before this position.
};

}  // namespace Engine
