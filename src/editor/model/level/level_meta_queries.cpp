// What looks at a level as a whole: the check before test play, and the questions and batch edits of the tools.
#include <algorithm>
#include <set>

#include "editor/model/level/level_meta.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Higher ids stay where they are, so nothing needs to fill the cells below them.
constexpr int32_t kLastFallingElement = 9;

// Spawn configurations are counted from 1 here: with two of them, a spawn of 2 passes and 3 is
// wrong. A point without a spawn counts as 0 and passes. The first wrong point ends the search.
std::optional<std::string> CheckSpawnPoints(const PageItem& page, size_t spawn_configs) {
  bool any = false;
  if (const auto* grid = page.layerDataRuntime.TryGet(LEGlobal::LAYER_SPAWN_POINT)) {
    for (const ItemPtr& point : *grid) {
      if (!point) continue;
      if (std::cmp_greater(point->spawn.value_or(0), spawn_configs)) return "Wrong spawn index!";
      any = true;
    }
  }
  if (!any) return "No spawn point!";
  return std::nullopt;
}

// A cell may be empty only if nothing would fall into it.
bool MayBeEmpty(const LevelMeta& level, int32_t x, int32_t y, int32_t page) {
  // Goes up from the cell itself, and the first thing found decides. A record with id 12 above the
  // cell holds back what is higher, so the cell may be empty; one with id 5 would fall into it, so
  // it may not. Reaching the top without an obstacle also means that something could fall in.
  for (; y >= 0; --y) {
    if (const ItemPtr owner = level.GetOwnerBox(x, y, page)) return owner->id > kLastFallingElement;
    if (level.Get(x, y, LEGlobal::LAYER_DELETE_GRID, page) || level.Get(x, y, LEGlobal::LAYER_PIPE_GRID, page)) {
      return true;
    }
  }
  return false;
}

std::optional<std::string> CheckElements(const LevelMeta& level, int32_t page) {
  const auto* grid = level.Page(page).layerDataRuntime.TryGet(LEGlobal::LAYER_ELEMENTS);
  if (!grid) return "No elements!";
  for (int32_t y = 0; y < grid->Rows(); ++y) {
    for (int32_t x = 0; x < grid->Columns(); ++x) {
      // An empty entry may still lie under a larger record, which MayBeEmpty finds through
      // GetOwnerBox.
      if (!grid->At(x, y) && !MayBeEmpty(level, x, y, page)) return "Error element!";
    }
  }
  return std::nullopt;
}

// Lets each caller choose what counts: HasElementSpawn takes Spawned and Limited, GetSpawnIds only
// Spawned, and ReplaceItem all three.
enum class Mention { Spawned, WithoutWeight, Limited };

// visit(id, mention) for each place where the rules name an element that drops. The id may be changed.
template <class Visit>
void VisitSpawnIds(LevelConfig& config, Visit visit) {
  const auto visit_weights = [&](PairList& weights) {
    // An entry is an id followed by its weight, so {5, 0} names element 5 without letting it drop.
    for (IntArray& entry : weights) visit(At(entry, 0), At(entry, 1) > 0 ? Mention::Spawned : Mention::WithoutWeight);
  };
  visit_weights(config.mainDrop);
  for (const auto& spawn : config.spawnConfigs) {
    visit_weights(spawn->weights);
    for (const auto& stage : spawn->stageWeights) {
      if (stage->weights) visit_weights(*stage->weights);
    }
    for (const auto& round : spawn->roundSpawns) visit(round->item, Mention::Spawned);
    for (const auto& elimination : spawn->elimSpawns) visit(elimination->item, Mention::Spawned);
    // Each spawn configuration must have a preset queue, even an empty one; a null one is an error
    // for every caller.
    for (int32_t& id : Deref(spawn->presetQueue, "the preset queue").queue) visit(id, Mention::Spawned);
    for (const auto& limit : spawn->spawnLimits) visit(limit->item, Mention::Limited);
  }
}

}  // namespace

std::vector<std::string> LevelMeta::CheckLevel() const {
  // Without pages the checks below would have nothing to look at, and the level would pass as
  // sound.
  if (pages.empty()) return {"No pages!"};
  std::vector<std::string> problems;
  for (int32_t page = 0; page < PageCount(); ++page) {
    if (auto problem = CheckSpawnPoints(Page(page), config->spawnConfigs.size())) problems.push_back(*problem);
    if (config->targets.empty()) problems.emplace_back("Missing target in config!");
    if (auto problem = CheckElements(*this, page)) problems.push_back(*problem);
  }
  return problems;
}

bool LevelMeta::HasElement(int32_t id) const {
  const std::vector<ItemPtr>& records = Items();
  const auto is_wanted = [&](int32_t value) {
    // The bounds are tested before the record is read, so a value past the list is skipped.
    // GetElementIds treats the same value as an error.
    return value > 0 && ItemPosition(value) < records.size() && records[ItemPosition(value)]->id == id;
  };
  for (const auto& page : pages) {
    const auto* grid = page->layerData.TryGet(LEGlobal::LAYER_ELEMENTS);
    if (grid && std::ranges::any_of(*grid, is_wanted)) return true;
  }
  const auto names = [&](const IntArray& entry) { return StandsFor(At(entry, 0), id); };
  // On the initial board an entry counts only with a positive weight, while the limits and the
  // targets count by being named.
  const auto has_weight = [&](const IntArray& entry) { return names(entry) && At(entry, 1) > 0; };
  return std::ranges::any_of(config->initBoard, has_weight) || std::ranges::any_of(config->maxOnBoard, names) ||
         std::ranges::any_of(config->targets, names) || HasElementSpawn(id);
}

bool LevelMeta::HasElementSpawn(int32_t id) const {
  bool found = false;
  // A reference to a missing spawn item matches nothing here, because StandsFor allows for it.
  VisitSpawnIds(*config,
                [&](int32_t named, Mention how) { found |= how != Mention::WithoutWeight && StandsFor(named, id); });
  return found;
}

std::vector<int32_t> LevelMeta::GetElementIds() const {
  std::set<int32_t> ids;
  for (const auto& page : pages) {
    for (const auto& [layer, grid] : page->layerData) {
      for (int32_t value : grid) {
        // Zero and negative values refer to no record. The set sorts the ids and drops repeats.
        if (value > 0) ids.insert(At(Items(), ItemPosition(value))->id);
      }
    }
  }
  return {ids.begin(), ids.end()};
}

std::vector<int32_t> LevelMeta::GetSpawnIds() const {
  std::set<int32_t> ids;
  VisitSpawnIds(*config, [&](int32_t id, Mention how) {
    // Unlike HasElementSpawn, this fails for a reference to a missing spawn item, since it needs
    // the element's id.
    if (how == Mention::Spawned) ids.insert(ResolveElementId(id));
  });
  return {ids.begin(), ids.end()};
}

void LevelMeta::ReplaceItem(int32_t src, int32_t dst) {
  const auto replace = [&](int32_t& id) { id = id == src ? dst : id; };
  // The records are changed in place, so the grids' positions stay valid. The runtime grids hold
  // clones and do not see the change, and serialising would rebuild `items` from those clones.
  for (const ItemPtr& item : Items()) replace(item->id);
  for (PairList* list : {&config->initBoard, &config->maxOnBoard, &config->targets}) {
    for (IntArray& entry : *list) replace(At(entry, 0));
  }
  // Ids are compared as they are written, so a reference to a spawn item is not followed.
  VisitSpawnIds(*config, [&](int32_t& id, Mention) { replace(id); });
}

void LevelMeta::ReplaceColor(int32_t id, int32_t src, int32_t dst) {
  for (const ItemPtr& item : Items()) {
    if (item->id == id && item->color == src) item->color = dst;
  }
}

void LevelMeta::ReplaceTarget(int32_t id, int32_t src, int32_t dst) {
  for (const ItemPtr& item : Items()) {
    // Changes the targets that belong to the record, not those of the level's rules.
    if (item->id == id && item->targets) std::ranges::replace(*item->targets, src, dst);
  }
}

}  // namespace Match3Editor
