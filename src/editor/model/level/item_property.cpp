/*
 * Copies, compares, completes and prints the record of a placed element. Clone starts from a bare
 * record and fills its optional numbers through AssignIfNull, which walks one table of member
 * pointers. ProcessDetailTargetsIndex in turn clones records from a level's item list to build the
 * detail targets. A copy shares no list and no detail record with its source, so either can be
 * edited alone.
 */
#include "editor/model/level/item_property.h"

#include <algorithm>

#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// AssignIfNull, and through it Clone, carries over just the optional numbers listed here; a new
// one must be added or copies lose it.
constexpr std::optional<int32_t> ItemProperty::* kOptionalNumbers[] = {
    &ItemProperty::width, &ItemProperty::height, &ItemProperty::spawn, &ItemProperty::hp,
    &ItemProperty::group, &ItemProperty::target, &ItemProperty::color, &ItemProperty::index};

List<int32_t> CopyOf(const List<int32_t>& list) { return list ? MakeList(*list) : nullptr; }

template <class T, class Equal = std::ranges::equal_to>
bool SameList(const List<T>& a, const List<T>& b, Equal equal = {}) {
  // With at least one list null, a == b holds only if both are, so null and empty count as
  // different.
  return a && b ? std::ranges::equal(*a, *b, equal) : a == b;
}

}  // namespace

ItemPtr MakeItem(int32_t id) {
  auto item = std::make_shared<ItemProperty>();
  item->id = id;
  return item;
}

// The sum is formed in double, where it cannot wrap: 2147483647 + 1 gives exactly 2147483648.0,
// and ToInt then brings it back to int32_t.
int32_t SaturatingAdd(int32_t a, int64_t b) { return ToInt(static_cast<double>(a) + static_cast<double>(b)); }

ItemPtr ItemProperty::Clone() const {
  ItemPtr copy = MakeItem(id);
  copy->x = x;
  copy->y = y;
  // The fresh record has no optional number set, so this copies each one that is present.
  copy->AssignIfNull(*this);
  copy->targets = CopyOf(targets);
  copy->dirs = CopyOf(dirs);
  copy->hpMax = hpMax;
  copy->hpMin = hpMin;
  copy->showHp = showHp;
  copy->detail_targets_index = CopyOf(detail_targets_index);
  if (HasDetailTargets()) {
    const auto details = MakeList<ItemPtr>();
    for (const ItemPtr& detail : *detail_targets) {
      // Details may go one level deep. A detail with details of its own ends the copy early,
      // without index, detail targets or page.
      if (Deref(detail, "a detail target").HasDetailTargets()) {
        Log::Error("不要套娃！！！！！！！！！！！！");
        copy->index.reset();
        return copy;
      }
      details->push_back(detail->Clone());
    }
    copy->detail_targets = details;
  }
  copy->page = page;
  return copy;
}

bool ItemProperty::Equals(const ItemProperty& item) const {
  const auto numbers = [](const ItemProperty& p) {
    return std::tie(p.id, p.width, p.height, p.spawn, p.hp, p.target, p.hpMax, p.hpMin, p.color, p.page);
  };
  const auto same_detail = [](const ItemPtr& a, const ItemPtr& b) { return Deref(a).Equals(Deref(b)); };
  return numbers(*this) == numbers(item) && group.value_or(0) == item.group.value_or(0) &&
         index.value_or(0) == item.index.value_or(0) && SameList(targets, item.targets) && SameList(dirs, item.dirs) &&
         SameList(detail_targets, item.detail_targets, same_detail);
}

void ItemProperty::AssignIfNull(const ItemProperty& other) {
  for (const auto number : kOptionalNumbers) {
    if (!(this->*number)) this->*number = other.*number;
  }
}

void ItemProperty::ProcessDetailTargetsIndex(const std::vector<ItemPtr>& items) {
  if (!detail_targets_index || detail_targets_index->empty()) return;
  const auto details = MakeList<ItemPtr>();
  // Positions count from 1, so 1 picks items[0]. The 64-bit position keeps the subtraction from
  // overflowing.
  for (int64_t position : *detail_targets_index) details->push_back(Deref(At(items, position - 1)).Clone());
  detail_targets = details;
}

bool ItemProperty::Faces(Direction direction) const { return At(Deref(dirs, "dirs"), int32_t{direction}) == 1; }

std::string ItemProperty::ToString() const {
  std::string text = Format("id={0}", id);
  const auto add_number = [&](std::string_view label, std::optional<int32_t> value) {
    if (value) text += Format("{0}={1}", label, *value);
  };
  const auto add_list = [&](std::string_view label, const List<int32_t>& values) {
    if (values && !values->empty()) text += Format("{0}:{1}", label, Text::Join(",", *values));
  };
  add_number("w", width);
  add_number("h", height);
  add_number("spawn", spawn);
  add_number("hp", hp);
  // An absent group compares as less than 0, so neither absent nor 0 is printed.
  if (group > 0) add_number("group", group);
  add_number("target", target);
  add_number("color", color);
  add_list("targets", targets);
  add_list("dirs", dirs);
  add_number("i", index);
  return text;
}

}  // namespace Match3Editor
