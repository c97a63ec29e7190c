// What stands on one page, counted while the level is persisted. Targets without a count take theirs from here.
#pragma once

#include <cstdint>

#include "editor/model/level/item_property.h"
#include "editor/model/level/level_config.h"
#include "platform/base/ordered_map.h"

namespace Match3Editor {

struct PageTarget {
  PageTarget(int32_t columns, int32_t rows);

  void Count(const ItemProperty& item);

  // [id, count, 0] for a count of 1 or more. Otherwise [id, computed count, 1], or just [id, 0] for an element that has
  // no rule and is not on the page. With `double_check_carpet`, carpet counts only where something spreads it.
  IntArray BuildLevelTargetById(int32_t id, int32_t count, bool double_check_carpet) const;
  // The computed target of every element that has one, colours and boosters aside.
  PairList AllTargets() const;

  int32_t availableGridAmount;
  int32_t additionOutAmount = 0;
  int32_t dropOutAmount = 0;
  int32_t sideStillAmount = 0;
  int32_t stillColorAmount = 0;
  int32_t coinAmount = 0;
  int32_t dropSpawnerAmount = 0;
  int32_t colorAreaAmount = 0;
  int32_t catFoodAmount = 0;
  int32_t shoeBoxAmount = 0;
  int32_t Fish2x2Amount = 0;
  int32_t PizzaAmount = 0;
  Engine::OrderedSet<int32_t> plantGroupMap;
  int32_t LightBoxAmount = 0;
  Engine::OrderedSet<int32_t> CleanerGroupMap;
  Engine::OrderedMap<int32_t, int32_t> elementNumMap;
  int32_t booster3Amount = 0;
  int32_t moveCupAmount = 0;
  int32_t drop2x1Amount = 0;
};

}  // namespace Match3Editor
