// The rules of a level, apart from its board. Wherever they name an element, an id from SPAWN_ITEMS_OFFSET on stands
// for one of the level's spawn items. level_config_fields.h says how each field is stored and edited.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/list.h"

namespace Match3Editor {

// [element id, number]. A target may have a third value: 1 when its count was computed, 0 when it was entered.
using IntArray = std::vector<int32_t>;
using PairList = std::vector<IntArray>;

struct StageWeight {
  std::string ToString() const;

  int32_t startMove = 0;
  int32_t endMove = 0;
  Engine::List<IntArray> weights;
};

struct SpawnLimit {
  std::string ToString() const;
  bool operator==(const SpawnLimit&) const = default;

  int32_t item = 1;
  int32_t maxOnBoard = 0;
  int32_t maxDropPerRound = 0;
  int32_t maxTotal = 0;
  int32_t reduceRate = 0;
};

struct RoundSpawn {
  std::string ToString() const;
  bool operator==(const RoundSpawn&) const = default;

  int32_t item = 1;
  int32_t startMove = 0;
  int32_t minMove = 0;
  int32_t maxMove = 0;
  int32_t maxDropPerRound = 0;
  int32_t maxTotal = 0;
};

struct ElimSpawn {
  std::string ToString() const;
  bool operator==(const ElimSpawn&) const = default;

  int32_t item = 1;
  int32_t maxOnBoard = 0;
  int32_t maxDropPerRound = 0;
  int32_t maxTotal = 0;
};

struct PresetQueue {
  std::string ToString() const;
  bool operator==(const PresetQueue&) const = default;

  int32_t cycles = 1;
  std::vector<int32_t> queue;
};

// What the spawn points that select it drop.
struct SpawnConfig {
  PairList weights;
  std::vector<std::shared_ptr<SpawnLimit>> spawnLimits;
  std::vector<std::shared_ptr<StageWeight>> stageWeights;
  std::vector<std::shared_ptr<RoundSpawn>> roundSpawns;
  std::vector<std::shared_ptr<ElimSpawn>> elimSpawns;
  std::shared_ptr<PresetQueue> presetQueue = std::make_shared<PresetQueue>();
};

// One order.
struct PageTargetItem {
  int32_t gold = 0;
  Engine::List<IntArray> oneOrder;
};

// The orders of one page.
struct PageOrderTargets {
  std::vector<std::shared_ptr<PageTargetItem>> pageTargets;
};

struct LevelConfig {
  static constexpr int32_t kDanceLevel = 2;
  static constexpr int32_t kOrderLevel = 3;

  // What a newly created level starts with: four colours, equally likely.
  void FillDefaultValue();

  int32_t move = 20;
  PairList targets;  // A count of 0 or less is computed from the board when the level is stored.
  PairList maxOnBoard;
  PairList initBoard;
  PairList mainDrop;
  std::vector<std::shared_ptr<SpawnConfig>> spawnConfigs;
  PairList skillColorCount;
  int32_t levelType = 1;
  int32_t danceTheme = 1;
  int32_t orderTime = 60;
  std::vector<std::shared_ptr<PageOrderTargets>> orderTargets;
};

// For the lists that may be null, where that reads as empty.
const PairList& OrEmpty(const Engine::List<IntArray>& list);

}  // namespace Match3Editor
