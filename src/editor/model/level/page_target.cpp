/*
 * Tallies the elements of one page and turns the tallies into level targets. Count must see the
 * page's elements first; it feeds both elementNumMap and the counters of special ids, which
 * ComputedCount then combines by target id. BuildLevelTargetById uses that result when it is given
 * no positive count, and AllTargets asks it about the rows of the element table.
 */
#include "editor/model/level/page_target.h"

#include <algorithm>
#include <array>

#include "editor/model/level/grid.h"
#include "editor/model/tables/tables.h"

namespace Match3Editor {

namespace {

constexpr int32_t kCarpetTarget = 16;
constexpr std::array kCarpetSources = {16, 23, 24, 77};
// Below it are the colours and the boosters.
constexpr int32_t kFirstPageTarget = 15;

// An id listed here follows its own formula, even if elements with that id are in elementNumMap.
// Other ids give their plain tally, or nothing when none stood on the page, which the caller tells
// apart from a computed 0.
std::optional<int32_t> ComputedCount(const PageTarget& page, int32_t id) {
  // clang-format off
  switch (id) {
    case kCarpetTarget: return page.availableGridAmount - page.additionOutAmount;
    // Two elements 19, one 46 and one 76 give 2 + 3 * 1 + 1 = 6.
    case 19: return page.elementNumMap.GetOr(19) + 3 * page.dropSpawnerAmount + page.shoeBoxAmount;
    case 29: return page.coinAmount;
    case 72: return page.catFoodAmount;
    case 79: return page.Fish2x2Amount;
    case 96: return page.booster3Amount;
    case 10006: return page.stillColorAmount;
    case 10007: return page.dropOutAmount;
    case 10008: return page.sideStillAmount;
    case 10011: return page.colorAreaAmount;
    case 10012: return page.PizzaAmount;
    case 10014: return static_cast<int32_t>(page.plantGroupMap.size());
    case 10015: return page.LightBoxAmount;
    // Groups count, not elements: three in group 1 and one in group 2 make 2.
    case 10016: return 2 * static_cast<int32_t>(page.CleanerGroupMap.size());
    case 10017: return page.moveCupAmount;
    case 10018: return page.drop2x1Amount;
    default: return page.elementNumMap.contains(id) ? std::optional(page.elementNumMap.at(id)) : std::nullopt;
  }
  // clang-format on
}

}  // namespace

PageTarget::PageTarget(int32_t columns, int32_t rows)
    : availableGridAmount(static_cast<int32_t>(CheckGridSize(columns, rows))) {}

void PageTarget::Count(const ItemProperty& item) {
  ++elementNumMap[item.id];
  const auto add = [](int32_t& counter, int64_t amount) { counter = SaturatingAdd(counter, amount); };
  // For elements whose first hit only opens them.
  const int64_t hp_inside = item.hp ? int64_t{*item.hp} - 1 : 1;
  // clang-format off
  switch (item.id) {
    case 16: return add(additionOutAmount, 1);
    // An hp of 3 adds 2, and a missing hp adds 1.
    case 17: return add(sideStillAmount, hp_inside);
    case 21: return add(stillColorAmount, item.hp.value_or(1));
    case 23: case 24: return add(dropOutAmount, 1);
    case 28: case 29: return add(coinAmount, 1);
    case 46: return add(dropSpawnerAmount, 1);
    case 50: return add(colorAreaAmount, item.hp.value_or(0));
    case 65: return add(stillColorAmount, hp_inside);
    case 69: return add(catFoodAmount, 4);
    case 76: return add(shoeBoxAmount, 1);
    case 79: return add(Fish2x2Amount, 4);
    case 82: return add(PizzaAmount, hp_inside);
    case 89: plantGroupMap.Add(item.group.value_or(0)); return;
    case 93: return add(LightBoxAmount, item.hp.value_or(1));
    case 94: CleanerGroupMap.Add(item.group.value_or(0)); return;
    case 97: return add(booster3Amount, 3);
    case 102: return add(moveCupAmount, item.hp >= 1 ? 1 : 0);
    // An hp of 4 counts as 3, any other hp as itself, and a missing one as 0.
    case 103: case 104: return add(drop2x1Amount, item.hp == 4 ? 3 : item.hp.value_or(0));
    default: return;
  }
  // clang-format on
}

IntArray PageTarget::BuildLevelTargetById(int32_t id, int32_t count, bool double_check_carpet) const {
  if (count >= 1) return {id, count, 0};
  const auto on_page = [this](int32_t element) { return elementNumMap.contains(element); };
  // Without this test the formula would claim the whole page: 81 on a 9 by 9 board with no source.
  if (id == kCarpetTarget && double_check_carpet && std::ranges::none_of(kCarpetSources, on_page)) return {id, 0, 1};
  const std::optional<int32_t> computed = ComputedCount(*this, id);
  return computed ? IntArray{id, *computed, 1} : IntArray{id, 0};
}

PairList PageTarget::AllTargets() const {
  PairList targets;
  for (const ElementRow& row : Tables::ItemList()) {
    if (row->Id < kFirstPageTarget) continue;
    // The arrays that BuildLevelTargetById returns have at least two entries, so index 1 exists
    // even in the short form.
    if (IntArray target = BuildLevelTargetById(row->Id, 0, true); target[1] > 0) targets.push_back(std::move(target));
  }
  return targets;
}

}  // namespace Match3Editor
