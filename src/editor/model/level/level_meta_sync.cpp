// Between the runtime form of a level and its persisted form.
#include <algorithm>

#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_json.h"
#include "editor/model/level/level_meta.h"
#include "editor/model/tables/markers.h"
#include "editor/model/tables/tables.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Written into the grids over whatever the cell held. LoadGridLayers skips negative values, and
// the removal itself comes back through the marker lists.
constexpr int32_t kRemovedCell = -1;

// The position of the record in `items`, counted from 1. A copy is appended when no equal one is there.
int32_t Intern(std::vector<ItemPtr>& items, const ItemProperty& item);

// Stores the record's detail targets, and refers to them by position.
void IndexDetailTargets(std::vector<ItemPtr>& items, ItemProperty& item) {
  // Positions from an earlier save refer to an older list, so they go even when there are no
  // detail targets.
  item.detail_targets_index = nullptr;
  if (!item.HasDetailTargets()) return;
  std::vector<int32_t> positions;
  // Intern calls back into IndexDetailTargets, so details that have details of their own are
  // stored too.
  for (const ItemPtr& detail : *item.detail_targets) positions.push_back(Intern(items, Deref(detail)));
  item.detail_targets_index = MakeList(std::move(positions));
}

int32_t Intern(std::vector<ItemPtr>& items, const ItemProperty& item) {
  // The stored copy has null for an empty list, and would never be found equal.
  if (item.detail_targets && item.detail_targets->empty()) return Intern(items, *item.Clone());
  const auto found = std::ranges::find_if(items, [&](const ItemPtr& stored) { return stored->Equals(item); });
  // Taken before the list grows, which could invalidate `found`. The first record gives 1; if none
  // of four records is equal, the result is 5, where the new one is about to go.
  const auto position = static_cast<int32_t>(found - items.begin()) + 1;
  if (found == items.end()) {
    // The pointer is copied, not referenced, because storing the details can grow the list and
    // move its elements.
    const ItemPtr stored = items.emplace_back(item.Clone());
    IndexDetailTargets(items, *stored);
  }
  return position;
}

// An element whose hit points and size are those of one of its variants is stored as that variant.
int32_t InternPlaced(std::vector<ItemPtr>& items, const ItemProperty& item) {
  const ElementRow row = Tables::GetItem(item);
  if (!row) throw MissingKeyError(Format("element {0} is not in the element table", item.id));
  if (row->Id == item.id) return Intern(items, item);
  // Works on a clone, so that the edited record keeps its own id and values.
  const ItemPtr variant = item.Clone();
  variant->id = row->Id;
  // Left out because the variant's id already implies them. Complete fills null fields from the
  // table's defaults for that id.
  variant->hp = variant->width = variant->height = std::nullopt;
  return Intern(items, *variant);
}

PairList PersistMarkers(int32_t marker, const Grid<ItemPtr>& grid) {
  PairList cells;
  grid.ForEachFilled([&](int32_t x, int32_t y, const ItemPtr& item) {
    int32_t value = 1;
    if (marker == kSpawnPointId) value = Deref(item->spawn, "the spawn of a spawn point");
    if (IsPortal(marker)) value = Deref(item->group, "the group of a portal");
    // Coordinates are stored counting from 1: the cell at x = 0, y = 2 with spawn 4 becomes {1, 3,
    // 4}. LoadMarkers takes the 1 off again.
    cells.push_back({x + 1, y + 1, value});
  });
  return cells;
}

PageTarget CountPage(const PageItem& page) {
  PageTarget counts(page.Columns(), page.Rows());
  for (const auto& [layer, grid] : page.layerDataRuntime) {
    const int32_t marker = MarkerOfLayer(layer);
    grid.ForEachFilled([&](int32_t, int32_t, const ItemPtr& item) {
      // Marker 0 means that the layer holds elements; only these are counted as targets. Other
      // layers matter here only if they take cells away.
      if (marker == 0) counts.Count(*item);
      if (RemovesCell(marker)) --counts.availableGridAmount;
    });
  }
  return counts;
}

void PersistPage(PageItem& page, std::vector<ItemPtr>& items) {
  PairList removed;
  page.ResetLayerOther();
  for (const auto& [layer, grid] : page.layerDataRuntime) {
    if (const int32_t marker = MarkerOfLayer(layer)) {
      const PairList& cells = page.otherData[layer] = PersistMarkers(marker, grid);
      if (RemovesCell(marker)) removed.insert(removed.end(), cells.begin(), cells.end());
      continue;
    }
    Grid<int32_t>& values = page.layerData[layer] = Grid<int32_t>(grid.Columns(), grid.Rows());
    grid.ForEachFilled(
        [&](int32_t x, int32_t y, const ItemPtr& item) { values.At(x, y) = InternPlaced(items, *item); });
  }
  // A second pass, because the layer that removes cells may come after layers already written. A
  // removed cell stored as {1, 3} is found at (0, 2).
  for (auto& [layer, values] : page.layerData) {
    for (const IntArray& cell : removed) values.At(cell[0] - 1, cell[1] - 1) = kRemovedCell;
  }
}

// Needs the element's row and its limits; without them the record stays as it is. With limits of 1
// and 3, a record without hit points gets 1, while hit points already set are kept.
void ApplyHpRange(ItemProperty& item) {
  const ElementRow row = Tables::GetItem(item.id);
  if (!row || row->HpLimit.empty()) return;
  item.hpMin = row->HpLimit[0];
  item.hpMax = At(row->HpLimit, 1);
  if (!item.hp) item.hp = item.hpMin;
}

void LoadMarkers(PageItem& page, int64_t first_coordinate) {
  for (const auto& [layer, cells] : page.otherData) {
    // An empty list makes no runtime layer.
    if (cells.empty()) continue;
    Grid<ItemPtr>& grid = page.layerDataRuntime.try_emplace(layer, page.Columns(), page.Rows()).first->second;
    for (const IntArray& cell : cells) {
      const ItemPtr marker = MakeItem(MarkerOfLayer(layer));
      // With a first coordinate of 1, a stored {1, 3} becomes x = 0, y = 2; with 0 it stays 1, 3.
      // The subtraction is done in 64 bits and then narrowed, so it cannot overflow.
      marker->x = Narrow<int32_t>(At(cell, 0) - first_coordinate);
      marker->y = Narrow<int32_t>(At(cell, 1) - first_coordinate);
      // Spawn points and portals need a third number in their entry; for other markers it is not
      // read.
      if (marker->id == kSpawnPointId) marker->spawn = At(cell, 2);
      if (IsPortal(marker->id)) marker->group = At(cell, 2);
      grid.At(marker->x, marker->y) = marker;
    }
  }
}

}  // namespace

std::string LevelMeta::SerializeToJson(int32_t level_id) {
  std::string json;
  // The text must be made inside the callback, because the computed targets are gone once
  // SyncToPersist returns.
  SyncToPersist(level_id, [&] { json = ToJson(*this); });
  return json;
}

Bytes LevelMeta::SerializeToBinary(int32_t level_id) {
  Bytes bytes;
  SyncToPersist(level_id, [&] { bytes = FlatBuffersHelp::Serialize(*this); });
  return bytes;
}

LevelPtr LevelMeta::Deserialize(std::string_view json, bool sync_to_runtime) {
  return Complete(FromJson<LevelMeta>(json), sync_to_runtime);
}

LevelPtr LevelMeta::DeserializeFlatbuffers(std::string_view bytes, bool sync_to_runtime) {
  const LevelPtr level = FlatBuffersHelp::Deserialize(bytes);
  return level ? Complete(level, sync_to_runtime) : nullptr;
}

LevelPtr LevelMeta::DeserializeFlatbuffersFile(std::string_view path, bool sync_to_runtime) {
  return DeserializeFlatbuffers(Files::Read(path), sync_to_runtime);
}

LevelPtr LevelMeta::Complete(LevelPtr level, bool sync_to_runtime) {
  // Done before the runtime form is built, whose records are clones of these and so carry the
  // defaults too. A level without a list of items fails here.
  for (const ItemPtr& item : level->Items()) item->AssignIfNull(*Tables::GetItemDefaultProperty(item->id));
  if (sync_to_runtime) level->SyncToRuntime();
  return level;
}

std::vector<ItemPtr>& LevelMeta::Items() const { return Deref(items, "the level's items"); }

size_t LevelMeta::ItemPosition(int32_t value) const {
  // Old files begin the list with a placeholder, and count from 0.
  const bool has_placeholder = !Items().empty() && Items().front()->id < 0;
  // A value of 3 is position 3 with a placeholder and position 2 without. The value must be
  // positive: 0 without a placeholder would wrap round to a huge position.
  return static_cast<size_t>(has_placeholder ? value : value - 1);
}

void LevelMeta::SyncToRuntime() {
  // Comes before the grids are loaded, so that every clone carries the range.
  for (const ItemPtr& item : Items()) ApplyHpRange(*item);
  for (const auto& page : pages) {
    if (page->size.empty()) page->size = size;
    CheckGridSize(page->Columns(), page->Rows());
    // Remembers the size for the next page: if the first page is 8 by 8 and the second has no
    // size, the second becomes 8 by 8 as well.
    size = page->size;
    page->layerDataRuntime.clear();
    LoadGridLayers(*page);
    // Files of version 1 count marker coordinates from 0, later ones from 1.
    LoadMarkers(*page, ver > 1 ? 1 : 0);
  }
  for (const ItemPtr& item : spawnItems) {
    item->ProcessDetailTargetsIndex(Items());
    if (item->hp) ApplyHpRange(*item);
  }
  for (IntArray& target : config->targets) {
    // A positive third number clears the second: {7, 12, 1} becomes {7, 0, 1}.
    if (target.size() >= 3 && target[2] > 0) target[1] = 0;
  }
}

void LevelMeta::LoadGridLayers(PageItem& page) const {
  for (const auto& [layer, values] : page.layerData) {
    Grid<ItemPtr>& grid = page.layerDataRuntime[layer] = Grid<ItemPtr>(values.Columns(), values.Rows());
    values.ForEachFilled([&](int32_t x, int32_t y, int32_t value) {
      if (value < 0) return;
      // A value past the list is an error: skipping it would lose the cell at the next save.
      const ItemProperty& stored = *At(Items(), ItemPosition(value));
      // A cell that refers to the placeholder stays empty.
      if (stored.id < 0) return;
      // Each cell gets its own clone, so editing one does not change others that share the stored
      // record.
      const ItemPtr& item = grid.At(x, y) = stored.Clone();
      item->ProcessDetailTargetsIndex(Items());
      item->x = x;
      item->y = y;
    });
  }
}

void LevelMeta::SyncToPersist(int32_t level_id, const std::function<void()>& write) {
  level = level_id;
  ver = LEVEL_META_VERSION;
  // Starts from an empty list, so positions are counted afresh and no placeholder is carried over.
  items = MakeList<ItemPtr>();
  for (const auto& page : pages) PersistPage(*page, *items);
  // The spawn items' details go into the same list as the pages' records, so this must follow its
  // creation and come before `write`.
  for (const ItemPtr& item : spawnItems) IndexDetailTargets(*items, Deref(item, "a spawn item"));

  // Set up before the targets are replaced, so that the designer's targets come back even if
  // BuildTarget or `write` throws.
  const ScopeExit restore([this, entered = config->targets]() mutable { config->targets = std::move(entered); });
  BuildTarget();
  write();
}

// The last page is won by the level's targets, and each one before it by clearing it.
void LevelMeta::BuildTarget() {
  if (pages.empty()) return;
  const PageTarget last = CountPage(*pages.back());
  for (IntArray& target : config->targets) target = last.BuildLevelTargetById(At(target, 0), At(target, 1), false);
  // With three pages, the first two get targets of their own; those of the last page are left
  // alone.
  for (size_t i = 0; i + 1 < pages.size(); ++i) pages[i]->targets = CountPage(*pages[i]).AllTargets();
}

std::optional<PairList> LevelMeta::GetPageAllItemsButColorBooster(int32_t page_index) const {
  // Only a page past the end gives nothing; a negative index goes on to Page and is an error
  // there.
  if (page_index >= PageCount()) return std::nullopt;
  return CountPage(Page(page_index)).AllTargets();
}

}  // namespace Match3Editor
