// One level: its pages, its rules and its spawn items.
//
// The board has two forms. The runtime form, a grid of records for each layer, is what is edited. The persisted form,
// `items` and the pages' integer grids and cell lists, is what files hold; it is current only right after the level was
// read or serialised. A page that does not exist is an OutOfRangeError.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "editor/model/level/page_item.h"
#include "editor/model/level/page_target.h"
#include "platform/base/bytes.h"
#include "platform/base/vector_int.h"

namespace Match3Editor {

class LevelMeta;
using LevelPtr = std::shared_ptr<LevelMeta>;

class LevelMeta {
 public:
  static constexpr int32_t LEVEL_META_VERSION = 2;

  // Reading and writing. Serialising first rebuilds the persisted form from the runtime form, so it is not for a level
  // that was read without one; it fails for an element that the table lacks.

  std::string SerializeToJson(int32_t level_id);
  Engine::Bytes SerializeToBinary(int32_t level_id);
  static LevelPtr Deserialize(std::string_view json, bool sync_to_runtime = true);
  // Damaged bytes are an error; sound ones that hold no level give null.
  static LevelPtr DeserializeFlatbuffers(std::string_view bytes, bool sync_to_runtime);
  static LevelPtr DeserializeFlatbuffersFile(std::string_view path, bool sync_to_runtime);

  // Cells, in the runtime form

  // The stored record itself. Null for an empty cell, a cell outside the page, and a layer that the page lacks.
  ItemPtr Get(int32_t x, int32_t y, std::string_view layer, int32_t page_index) const;
  // Stores a copy, or empties the cell. The layer is made if need be.
  void Set(int32_t x, int32_t y, std::string_view layer, const ItemPtr& prop, int32_t page_index);
  bool Same(int32_t x, int32_t y, std::string_view layer, const ItemProperty& prop, int32_t page_index) const;
  // The cells of one group of an element. The layer must exist.
  std::vector<Engine::Vector2Int> Query(std::string_view layer, int32_t id, int32_t group, int32_t page_index) const;
  // The record of the layer "elements" that stands in the cell or covers it.
  ItemPtr GetOwnerBox(int32_t x, int32_t y, int32_t page_index) const;

  // Pages

  PageItem& Page(int32_t page_index) const;
  int32_t PageCount() const { return static_cast<int32_t>(pages.size()); }
  // Adds (action "add") or drops the row or column at the side `dir`: "up", "down", "left" or "right".
  void Resize(std::string_view dir, std::string_view action, int32_t page_index);
  void AddPage(int32_t page_index);
  void DeletePage(int32_t page_index);
  void SetDefaultPage() { AddPage(PageCount()); }
  bool IsOrderLevel() const { return config->levelType == LevelConfig::kOrderLevel; }

  // Spawn items

  void AddSpawnItem(ItemPtr property) { spawnItems.push_back(std::move(property)); }
  void RemoveSpawnItem(int32_t index);
  void ReplaceSpawnItem(int32_t index, ItemPtr property);
  // The element that an id in the rules stands for: itself, unless it refers to a spawn item.
  int32_t ResolveElementId(int32_t id) const;
  // Whether an id in the rules stands for that element. A reference to no spawn item stands for none.
  bool StandsFor(int32_t rules_id, int32_t element_id) const;

  // The level as a whole

  // What would go wrong in play; nothing for a sound level.
  std::vector<std::string> CheckLevel() const;
  // The targets that a page offers; nothing if there is no such page.
  std::optional<PairList> GetPageAllItemsButColorBooster(int32_t page_index) const;

  // For the tools that work on files. These read and change the persisted form and the rules.

  // On the layer "elements" or anywhere in the rules, also by way of a spawn item.
  bool HasElement(int32_t id) const;
  bool HasElementSpawn(int32_t id) const;
  // Both sorted, without repeats.
  std::vector<int32_t> GetElementIds() const;
  std::vector<int32_t> GetSpawnIds() const;
  // Spawn items stay as they are.
  void ReplaceItem(int32_t src, int32_t dst);
  void ReplaceColor(int32_t id, int32_t src, int32_t dst);
  void ReplaceTarget(int32_t id, int32_t src, int32_t dst);
  // `items`; an error for a level that has never been persisted.
  std::vector<ItemPtr>& Items() const;
  // The position in `items` that a grid's positive value means.
  size_t ItemPosition(int32_t value) const;

  int32_t level = 0;
  IntArray size = {LEGlobal::GRID_WIDTH, LEGlobal::GRID_HEIGHT};  // For a page without a size of its own.
  Engine::List<ItemPtr> items;
  std::shared_ptr<LevelConfig> config = std::make_shared<LevelConfig>();
  int32_t ver = 1;
  std::vector<ItemPtr> spawnItems;
  std::vector<std::shared_ptr<PageItem>> pages;

 private:
  static LevelPtr Complete(LevelPtr level, bool sync_to_runtime);
  void SyncToRuntime();
  void LoadGridLayers(PageItem& page) const;
  // `write` runs while the rules hold the computed targets; afterwards they hold the designer's again.
  void SyncToPersist(int32_t level_id, const std::function<void()>& write);
  void BuildTarget();
};

}  // namespace Match3Editor
