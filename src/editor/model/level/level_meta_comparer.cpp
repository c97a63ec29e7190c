/*
 * Compares two levels in their persisted form, part by part, and stops at the first mismatch. The
 * tests are chained with && and each failing one stores its report through Holds, so the report
 * that stays is that of the first difference. The order is size, version, pages, items and then
 * the configuration. The report is kept in the World, and a comparison that finds no difference
 * leaves the earlier one in place.
 */
#include "editor/model/level/level_meta_comparer.h"

#include <algorithm>

#include "platform/base/text.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;

namespace {

struct ComparerState {
  std::string first_difference;
};

std::string Shown(const IntArray& values) { return Text::Join(", ", values); }
std::string Shown(const auto& value) { return ToText(value); }

// Like every test below, true when there is no difference. Otherwise it records the report.
bool Holds(bool same, std::string_view key, const auto& a, const auto& b) {
  // The values are turned into text only here, so equal levels cost no formatting.
  if (!same) {
    World::Get<ComparerState>().first_difference =
        Format("difference by {0}:\n a = {1}\n b = {2}", key, Shown(a), Shown(b));
  }
  return same;
}

bool Same(std::string_view key, const auto& a, const auto& b) { return Holds(a == b, key, a, b); }

// `same(position, a, b)` compares two entries.
template <class T, class Compare>
bool SameLists(std::string_view name, const std::vector<T>& a, const std::vector<T>& b, Compare same) {
  // The sizes are settled first, so that the loop may index `b` by the positions of `a`.
  if (!Same(Format("{0}.size", name), a.size(), b.size())) return false;
  for (size_t i = 0; i < a.size(); ++i) {
    if (!same(i, a[i], b[i])) return false;
  }
  return true;
}

bool EqualsListArray(std::string_view name, const PairList& a, const PairList& b) {
  return SameLists(name, a, b, [&](size_t i, auto& x, auto& y) { return Same(Format("{0}.[{1}]", name, i), x, y); });
}

// Looks only at the id and the weight, and at no more entries than `a` has.
bool EqualsListArray2(std::string_view name, const PairList& a, const PairList& b) {
  // The order of the arguments matters: two entries in `a` against three in `b` can pass, but
  // three against two is a difference.
  if (!Holds(a.size() <= b.size(), Format("{0}.size", name), a.size(), b.size())) return false;
  for (size_t i = 0; i < a.size(); ++i) {
    const bool same = At(a[i], 0) == At(b[i], 0) && At(a[i], 1) == At(b[i], 1);
    if (!Holds(same, Format("{0}.[{1}]", name, i), a[i], b[i])) return false;
  }
  return true;
}

bool SameRule(const auto& a, const auto& b) { return a == b; }
bool SameRule(const ItemProperty& a, const ItemProperty& b) { return a.Equals(b); }
// The weights may be null. Null and an empty list count as the same.
bool SameRule(const StageWeight& a, const StageWeight& b) {
  return a.startMove == b.startMove && a.endMove == b.endMove && OrEmpty(a.weights) == OrEmpty(b.weights);
}

template <class T>
bool SameRecords(std::string_view name, const std::vector<T>& a, const std::vector<T>& b) {
  return SameLists(name, a, b, [&](size_t i, const T& x, const T& y) {
    // Compares what the pointers refer to, not the pointers, so no entry may be null.
    return Holds(SameRule(*x, *y), Format("{0}[{1}]", name, i), *x, *y);
  });
}

bool SameSpawnConfig(size_t position, const std::shared_ptr<SpawnConfig>& a, const std::shared_ptr<SpawnConfig>& b) {
  const std::string name = Format("config.spawnConfigs[{0}].", position);
  // The name becomes the start of each key: a difference in the second weight of the first
  // configuration is reported as "config.spawnConfigs[0].weights;.[1]".
  return EqualsListArray(name + "weights;", a->weights, b->weights) &&
         SameRecords(name + "spawnLimits", a->spawnLimits, b->spawnLimits) &&
         SameRecords(name + "stageWeights", a->stageWeights, b->stageWeights) &&
         SameRecords(name + "roundSpawns", a->roundSpawns, b->roundSpawns) &&
         SameRecords(name + "elimSpawns", a->elimSpawns, b->elimSpawns) &&
         Same(name + "presetQueue", Deref(a->presetQueue), Deref(b->presetQueue));
}

bool SameConfig(const LevelConfig& a, const LevelConfig& b, bool ignore_targets) {
  return (ignore_targets || EqualsListArray("config.targets", a.targets, b.targets)) &&
         EqualsListArray("config.maxOnBoard", a.maxOnBoard, b.maxOnBoard) &&
         EqualsListArray("config.initBoard", a.initBoard, b.initBoard) &&
         EqualsListArray2("config.mainDrop", a.mainDrop, b.mainDrop) &&
         SameLists("config.spawnConfigs", a.spawnConfigs, b.spawnConfigs, SameSpawnConfig);
}

// Sorts a copy, so the level keeps its order, on which the positions in its grids depend. Records
// with different ids may then stand in any order in the two lists. The sort is stable, so records
// that share an id must come in the same order in both. A level without a list counts as having no
// items.
std::vector<ItemPtr> SortedItems(const LevelMeta& level) {
  std::vector<ItemPtr> items = level.items ? *level.items : std::vector<ItemPtr>();
  std::ranges::stable_sort(items, {}, &ItemProperty::id);
  return items;
}

// Walks the layers of both levels side by side. It holds only references, so both levels must
// outlive it.
struct Boards {
  // `same(layer, content of a, content of b)` for each layer that either level has, on each page.
  template <class Layers, class Compare>
  bool SameLayers(Layers PageItem::* member, Compare same) const {
    // Names are gathered from all pages of both levels, so that a layer which only `b` has is not
    // passed over.
    OrderedSet<std::string> names;
    for (const LevelMeta* level : {&a, &b}) {
      for (const auto& page : level->pages) {
        for (const auto& entry : (*page).*member) names.Add(entry.first);
      }
    }
    for (const std::string& name : names) {
      for (int32_t page = 0; page < a.PageCount(); ++page) {
        if (!same(name, (a.Page(page).*member).GetOr(name), (b.Page(page).*member).GetOr(name))) return false;
      }
    }
    return true;
  }

  bool SameCell(const std::string& layer, int32_t x, int32_t y, int32_t first, int32_t second) const {
    // A function, so that the key is built only when there is something to report. The row comes
    // before the column.
    const auto key = [&] { return Format("layerData.{0}.[{1},{2}]", layer, y, x); };
    // In these two layers a value is a position in the level's own `items`. A 3 in one level and a
    // 5 in the other may mean equal records, so the records are compared below. In other layers
    // the numbers themselves must match.
    if (layer != "addition" && layer != LEGlobal::LAYER_ELEMENTS) return first == second || Same(key(), first, second);
    if ((first > 0) != (second > 0)) return Same(key() + " > 0", first > 0, second > 0);
    // Neither cell refers to a record, so 0 and -1 count as the same here.
    if (first <= 0) return true;
    const ItemProperty& item_a = *At(a.Items(), a.ItemPosition(first));
    const ItemProperty& item_b = *At(b.Items(), b.ItemPosition(second));
    return item_a.Equals(item_b) || Holds(false, key(), item_a, item_b);
  }

  bool SameGrid(const std::string& layer, const Grid<int32_t>& first, const Grid<int32_t>& second) const {
    const std::string size_key = "layerData." + layer + ".size";
    // Both dimensions must agree before the loop reads `second` at the positions of `first`.
    if (!Same(size_key, first.Rows(), second.Rows()) || !Same(size_key, first.Columns(), second.Columns()))
      return false;
    for (int32_t y = 0; y < first.Rows(); ++y) {
      for (int32_t x = 0; x < first.Columns(); ++x) {
        if (!SameCell(layer, x, y, first.At(x, y), second.At(x, y))) return false;
      }
    }
    return true;
  }

  bool AreSame() const {
    const auto same_grid = [this](auto& layer, auto&& first, auto&& second) { return SameGrid(layer, first, second); };
    const auto same_cells = [](const std::string& layer, const PairList& first, const PairList& second) {
      return EqualsListArray("otherData." + layer, first, second);
    };
    // The page count comes first, because SameLayers counts the pages of `a` and asks `b` for the
    // same ones.
    return Same("pages.size", a.PageCount(), b.PageCount()) && SameLayers(&PageItem::layerData, same_grid) &&
           SameLayers(&PageItem::otherData, same_cells);
  }

  const LevelMeta& a;
  const LevelMeta& b;
};

}  // namespace

bool LevelMetaComparer::Equals(const LevelMeta& a, const LevelMeta& b, const Options& options) {
  // The whole lists of items are compared, so a record that no cell refers to can still make a
  // difference.
  return Same("size", a.size, b.size) && Same("ver", a.ver, b.ver) && Boards{a, b}.AreSame() &&
         SameRecords("items", SortedItems(a), SortedItems(b)) &&
         SameConfig(*a.config, *b.config, options.contains("ignore_targets"));
}

const std::string& LevelMetaComparer::FirstDifferenceOfEquals() { return World::Get<ComparerState>().first_difference; }

}  // namespace Match3Editor
