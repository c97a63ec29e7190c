// One placed element: its id, its cell, and those properties that its kind has. An absent property differs from 0, and
// a null list from an empty one. Records are shared and edited in place; Clone is the only way to copy one.
#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/list.h"

namespace Match3Editor {

struct ItemProperty;
using ItemPtr = std::shared_ptr<ItemProperty>;

// The positions in ItemProperty::dirs.
enum Direction : int32_t { kUp, kRight, kDown, kLeft, kDirectionCount };

struct ItemProperty {
  ItemProperty() = default;
  ItemProperty(const ItemProperty&) = delete;
  ItemProperty& operator=(const ItemProperty&) = delete;

  // An empty list of detail targets becomes null in the copy.
  ItemPtr Clone() const;
  // Leaves out the cell, showHp and detail_targets_index. For group and index, absent and 0 are the same.
  bool Equals(const ItemProperty& item) const;
  // Takes the numbers that this record lacks.
  void AssignIfNull(const ItemProperty& other);
  // Makes the detail targets from their stored positions in a level's `items`.
  void ProcessDetailTargetsIndex(const std::vector<ItemPtr>& items);
  // Whether that flag of `dirs` is 1. Flags that are missing are an error.
  bool Faces(Direction direction) const;
  bool HasDetailTargets() const { return detail_targets && !detail_targets->empty(); }
  std::string ToString() const;

  int32_t id = 0;
  int32_t x = 0;
  int32_t y = 0;
  std::optional<int32_t> width;
  std::optional<int32_t> height;
  std::optional<int32_t> spawn;
  std::optional<int32_t> hp;
  std::optional<int32_t> group;
  std::optional<int32_t> target;
  Engine::List<int32_t> targets;
  Engine::List<int32_t> dirs;
  int32_t hpMax = std::numeric_limits<int32_t>::max();
  int32_t hpMin = 0;
  bool showHp = false;
  std::optional<int32_t> color;
  Engine::List<int32_t> detail_targets_index;  // Counted from 1.
  Engine::List<ItemPtr> detail_targets;        // These have none of their own.
  std::optional<int32_t> index;
  int32_t page = 0;
};

// A record with nothing but its id. Tables::GetItemDefaultProperty makes one that can be placed.
ItemPtr MakeItem(int32_t id);

// Designers can type any number up to the limit, so sums stop there instead of wrapping round.
int32_t SaturatingAdd(int32_t a, int64_t b);

}  // namespace Match3Editor
