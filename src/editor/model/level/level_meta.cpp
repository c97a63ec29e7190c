/*
 * Edits the runtime grids of a level's pages and keeps their bookkeeping in step: a record's x and
 * y with its cell, the grids with the page's size, and a page's index with its place in the list.
 * Cell access goes through Page, which fails for a page that does not exist, and records enter a
 * grid through Place. Ids in the rules are turned into element ids by their position among the
 * spawn items.
 */
#include "editor/model/level/level_meta.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// A record without a width or a height covers nothing. The 64-bit coordinates keep the subtraction
// from overflowing. With x = 2 and a width of 2, columns 2 and 3 are covered, but not 4.
bool Covers(const ItemProperty& item, int64_t x, int64_t y) {
  return item.width && item.height && x >= item.x && y >= item.y && x - item.x < *item.width &&
         y - item.y < *item.height;
}

void Place(Grid<ItemPtr>& grid, int32_t x, int32_t y, ItemPtr item) {
  const ItemPtr& placed = grid.At(x, y) = std::move(item);
  if (!placed) return;
  placed->x = x;
  placed->y = y;
}

void Renumber(const std::vector<std::shared_ptr<PageItem>>& pages) {
  int32_t index = 0;
  for (const auto& page : pages) page->index = index++;
}

}  // namespace

PageItem& LevelMeta::Page(int32_t page_index) const { return Deref(At(pages, page_index), "the page"); }

ItemPtr LevelMeta::Get(int32_t x, int32_t y, std::string_view layer, int32_t page_index) const {
  const Grid<ItemPtr>* grid = Page(page_index).layerDataRuntime.TryGet(layer);
  return grid && grid->Contains(x, y) ? grid->At(x, y) : nullptr;
}

void LevelMeta::Set(int32_t x, int32_t y, std::string_view layer, const ItemPtr& prop, int32_t page_index) {
  PageItem& page = Page(page_index);
  // A layer that exists keeps its grid; only a missing one is made, at the page's size.
  Grid<ItemPtr>& grid = page.layerDataRuntime.try_emplace(layer, page.Columns(), page.Rows()).first->second;
  // The clone lets Place write the position without touching the caller's record.
  Place(grid, x, y, prop ? prop->Clone() : nullptr);
}

bool LevelMeta::Same(int32_t x, int32_t y, std::string_view layer, const ItemProperty& prop, int32_t page_index) const {
  const ItemPtr item = Get(x, y, layer, page_index);
  return item && item->Equals(prop);
}

std::vector<Vector2Int> LevelMeta::Query(std::string_view layer, int32_t id, int32_t group, int32_t page_index) const {
  std::vector<Vector2Int> cells;
  Page(page_index).layerDataRuntime.at(layer).ForEachFilled([&](int32_t x, int32_t y, const ItemPtr& item) {
    if (item->id == id && item->group == group) cells.push_back({x, y});
  });
  return cells;
}

ItemPtr LevelMeta::GetOwnerBox(int32_t x, int32_t y, int32_t page_index) const {
  const Grid<ItemPtr>* grid = Page(page_index).layerDataRuntime.TryGet(LEGlobal::LAYER_ELEMENTS);
  if (!grid) return nullptr;
  // A record in the cell itself wins over a larger one that reaches it. A cell outside the page
  // still goes on to the scan below.
  if (grid->Contains(x, y) && grid->At(x, y)) return grid->At(x, y);
  for (const ItemPtr& item : *grid) {
    if (item && Covers(*item, x, y)) return item;
  }
  return nullptr;
}

void LevelMeta::Resize(std::string_view dir, std::string_view action, int32_t page_index) {
  PageItem& page = Page(page_index);
  const int32_t change = action == "add" ? 1 : -1;
  const int32_t columns = SaturatingAdd(page.Columns(), dir == "left" || dir == "right" ? change : 0);
  const int32_t rows = SaturatingAdd(page.Rows(), dir == "up" || dir == "down" ? change : 0);
  // Checked before any layer is touched, so that a refused size leaves the page as it was.
  CheckGridSize(columns, rows);

  // Only a change at the left or the top moves records. Dropping the left column shifts by -1: a
  // record at x = 0 would land at -1 and is left out, and one at x = 3 moves to 2.
  const int32_t shift_x = dir == "left" ? change : 0;
  const int32_t shift_y = dir == "up" ? change : 0;
  for (auto& [layer, grid] : page.layerDataRuntime) {
    Grid<ItemPtr> resized(columns, rows);
    grid.ForEachFilled([&](int32_t x, int32_t y, const ItemPtr& item) {
      if (resized.Contains(x + shift_x, y + shift_y)) Place(resized, x + shift_x, y + shift_y, item);
    });
    grid = std::move(resized);
  }
  page.size = {columns, rows};
}

void LevelMeta::AddPage(int32_t page_index) {
  // One past the last page is allowed, and appends.
  CheckIndex(page_index, pages.size() + 1);
  pages.insert(pages.begin() + page_index, std::make_shared<PageItem>(page_index, IsOrderLevel()));
  Renumber(pages);
}

void LevelMeta::DeletePage(int32_t page_index) {
  CheckIndex(page_index, pages.size());
  pages.erase(pages.begin() + page_index);
  Renumber(pages);
}

void LevelMeta::RemoveSpawnItem(int32_t index) {
  CheckIndex(index, spawnItems.size());
  spawnItems.erase(spawnItems.begin() + index);
}

void LevelMeta::ReplaceSpawnItem(int32_t index, ItemPtr property) { At(spawnItems, index) = std::move(property); }

int32_t LevelMeta::ResolveElementId(int32_t id) const {
  if (!LEGlobal::IsSpawnItemId(id)) return id;
  return Deref(At(spawnItems, id - LEGlobal::SPAWN_ITEMS_OFFSET), "the spawn item").id;
}

bool LevelMeta::StandsFor(int32_t rules_id, int32_t element_id) const {
  // Tested first, because ResolveElementId fails for a position past the end of the list.
  const bool dangles = LEGlobal::IsSpawnItemId(rules_id) &&
                       std::cmp_greater_equal(rules_id - LEGlobal::SPAWN_ITEMS_OFFSET, spawnItems.size());
  return !dangles && ResolveElementId(rules_id) == element_id;
}

}  // namespace Match3Editor
