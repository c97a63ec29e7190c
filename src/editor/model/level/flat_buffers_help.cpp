/*
 * Converts levels between the editor's model and the FlatBuffers tables of the level file. Saving
 * goes from ValueToTransfer through the Write functions to bytes, and loading goes from the
 * unpacked tables through the Read functions to a LevelMeta. Tables of member pointers drive both
 * directions for layers, element properties and pair lists, so these cannot drift apart. The other
 * fields are copied by hand, and a new one needs a line on each side. The step and level type can
 * also be read without building a level.
 */
#include "editor/model/level/flat_buffers_help.h"

#include "formats/level/level_accessors.h"
#include "platform/base/files.h"

namespace Match3Editor {

using namespace Engine;
using namespace gen::fbs;

namespace {

// Both the list and its rows are pointers, so in a loaded file either may be null; ReadAll treats
// the two cases differently.
template <class T>
using Rows = List<std::shared_ptr<T>>;

// Pairs a key of PageItem::layerData with its field in the file. WritePage and ReadPage both walk
// this list, so a layer missing here is neither saved nor loaded.
constexpr std::pair<std::string_view, Rows<intArrayT> layerDataT::*> kGridLayers[] = {
    {"conveyor", &layerDataT::Conveyor}, {"addition", &layerDataT::Addition}, {"elements", &layerDataT::Elements},
    {"obstacle", &layerDataT::Obstacle}, {"wall", &layerDataT::Wall},         {"curtain", &layerDataT::Curtain},
    {"top", &layerDataT::Top},
};

// The same for PageItem::otherData, whose layers are lists of points instead of full grids.
constexpr std::pair<std::string_view, Rows<Vec3T> otherDataT::*> kPointLayers[] = {
    {LEGlobal::LAYER_DELETE_GRID, &otherDataT::DeleteGrid},
    {LEGlobal::LAYER_SPAWN_POINT, &otherDataT::SpawnPoint},
    {LEGlobal::LAYER_BAN_MARK, &otherDataT::BanMark},
    {LEGlobal::LAYER_DROP_EXIT, &otherDataT::DropExit},
    {LEGlobal::LAYER_PIPE_GRID, &otherDataT::PipeGrid},
    {LEGlobal::LAYER_BAN_MARK_1, &otherDataT::BanMark1},
    {LEGlobal::LAYER_PORTAL_ENTRY, &otherDataT::PortalEntry},
    {LEGlobal::LAYER_PORTAL_EXIT, &otherDataT::PortalExit},
    {LEGlobal::LAYER_BAN_MARK_2, &otherDataT::BanMark2},
    {LEGlobal::LAYER_BAN_MARK_3, &otherDataT::BanMark3},
    {LEGlobal::LAYER_PLANE_PRIORITY, &otherDataT::PlanePriority},
    {LEGlobal::LAYER_BAN_MARK_BEER, &otherDataT::BanMarkBeer},
    {LEGlobal::LAYER_FIREWORK_PRIORITY, &otherDataT::FireworkPriority},
    {LEGlobal::LAYER_BAN_MARK_Carpet, &otherDataT::BanMarkCarpet},
    {LEGlobal::LAYER_BAN_MARK_Cup3, &otherDataT::BanMarkCup3},
    {LEGlobal::LAYER_BAN_MARK_Bottle, &otherDataT::BanMarkBottle},
    {LEGlobal::LAYER_BAN_MARK_Letter, &otherDataT::BanMarkLetter},
    {LEGlobal::LAYER_BAN_MARK_Booster3, &otherDataT::BanMarkBooster3},
};

// The model's side comes first. Writing loops bind a pair as [from, to] and reading loops as [to,
// from].
constexpr std::pair<std::optional<int32_t> ItemProperty::*, int32_t fbbItemT::*> kItemNumbers[] = {
    {&ItemProperty::width, &fbbItemT::Width},   {&ItemProperty::height, &fbbItemT::Height},
    {&ItemProperty::group, &fbbItemT::Group},   {&ItemProperty::hp, &fbbItemT::Hp},
    {&ItemProperty::target, &fbbItemT::Target}, {&ItemProperty::color, &fbbItemT::Color},
    {&ItemProperty::index, &fbbItemT::Index},
};

constexpr std::pair<List<int32_t> ItemProperty::*, List<int32_t> fbbItemT::*> kItemLists[] = {
    {&ItemProperty::dirs, &fbbItemT::Dirs},
    {&ItemProperty::targets, &fbbItemT::Targets},
    {&ItemProperty::detail_targets_index, &fbbItemT::DetailTargetsIndex},
};

constexpr std::pair<PairList LevelConfig::*, Rows<Vec2T> ConfigT::*> kConfigPairs[] = {
    {&LevelConfig::initBoard, &ConfigT::InitBoard},
    {&LevelConfig::mainDrop, &ConfigT::MainDrop},
    {&LevelConfig::maxOnBoard, &ConfigT::MaxOnBoard},
    {&LevelConfig::skillColorCount, &ConfigT::SkillColorCount},
};

template <class T>
std::shared_ptr<T> Share(T value) {
  return std::make_shared<T>(std::move(value));
}

// Writing

template <class T, class Convert>
auto WriteAll(const std::vector<T>& list, Convert convert) {
  // The call on list[0] is only inspected for its type, never run, so an empty list is fine and
  // gives an empty, non-null result.
  const auto rows = MakeList<decltype(Share(convert(list[0])))>();
  for (const T& element : list) rows->push_back(Share(convert(element)));
  return rows;
}

Vec2T WritePair(const IntArray& entry) { return {At(entry, 0), At(entry, 1)}; }
Vec3T WriteTriple(const IntArray& entry) { return {At(entry, 0), At(entry, 1), At(entry, 2)}; }
Vec3T WritePairAsTriple(const IntArray& entry) { return {At(entry, 0), At(entry, 1), 0}; }
// The file has room for three numbers per target, so a pair gets a third of 0: {5, 20} is stored
// as {5, 20, 0}, and ReadTarget shortens it again.
Vec3T WriteTarget(const IntArray& entry) { return entry.size() == 3 ? WriteTriple(entry) : WritePairAsTriple(entry); }

fbbItemT WriteItem(const ItemPtr& record) {
  const ItemProperty& item = Deref(record, "an element");
  fbbItemT row{.Id = item.id};
  // The file has no way to say "unset", so missing and negative values both become 0. ReadItem
  // leaves a 0 unset, which means that an explicit 0, such as an hp of 0, comes back as no value.
  for (const auto& [from, to] : kItemNumbers) row.*to = std::max((item.*from).value_or(0), 0);
  for (const auto& [from, to] : kItemLists) {
    // A null list leaves the field as it is in a new row.
    if (item.*from) row.*to = MakeList(*(item.*from));
  }
  return row;
}

spawnConfigT WriteSpawn(const std::shared_ptr<SpawnConfig>& spawn) {
  // The preset queue is required, unlike the weights of a stage, where null counts as empty.
  const PresetQueue& preset = Deref(spawn->presetQueue, "the preset queue");
  spawnConfigT row;
  row.Weights = WriteAll(spawn->weights, WritePair);
  row.SpawnLimits = WriteAll(spawn->spawnLimits, [](const auto& r) {
    // The values are matched by position, and neighbours of the same type would swap without a
    // compile error, so the order must follow the generated struct.
    return spawnLimitT{r->item, r->maxOnBoard, r->maxDropPerRound, r->maxTotal, r->reduceRate};
  });
  row.StageWeights = WriteAll(spawn->stageWeights, [](const auto& r) {
    return stageWeightT{r->startMove, r->endMove, WriteAll(OrEmpty(r->weights), WritePair)};
  });
  row.RoundSpawns = WriteAll(spawn->roundSpawns, [](const auto& r) {
    return roundSpawnT{r->item, r->startMove, r->minMove, r->maxMove, r->maxDropPerRound, r->maxTotal};
  });
  row.ElimSpawns = WriteAll(spawn->elimSpawns, [](const auto& r) {
    return elimSpawnT{r->item, r->maxOnBoard, r->maxDropPerRound, r->maxTotal};
  });
  row.PresetQueue = Share(presetQueueT{preset.cycles, MakeList(preset.queue)});
  return row;
}

pageOrderTargetsT WriteOrders(const std::shared_ptr<PageOrderTargets>& orders) {
  return {WriteAll(orders->pageTargets, [](const auto& order) {
    return pageTargetItemT{WriteAll(OrEmpty(order->oneOrder), WritePairAsTriple), order->gold};
  })};
}

ConfigT WriteConfig(const LevelConfig& config) {
  ConfigT table;
  table.Move = config.move;
  table.Targets = WriteAll(config.targets, WriteTarget);
  // Covers the four lists of pairs; targets are apart because they may have three numbers.
  for (const auto& [from, to] : kConfigPairs) table.*to = WriteAll(config.*from, WritePair);
  table.SpawnConfigs = WriteAll(config.spawnConfigs, WriteSpawn);
  table.LevelType = config.levelType;
  table.DanceTheme = config.danceTheme;
  table.OrderTime = config.orderTime;
  table.OrderTargets = WriteAll(config.orderTargets, WriteOrders);
  return table;
}

// Writes one array per row, top index first: a page of 2 columns and 3 rows gives three arrays of
// two values. The extent comes from the page, not from the grid, so the grid must be at least as
// large.
Rows<intArrayT> WriteGrid(const Grid<int32_t>& grid, const PageItem& page) {
  const auto rows = MakeList<std::shared_ptr<intArrayT>>();
  for (int32_t y = 0; y < page.Rows(); ++y) {
    const auto values = MakeList<int32_t>();
    for (int32_t x = 0; x < page.Columns(); ++x) values->push_back(grid.At(x, y));
    rows->push_back(Share(intArrayT{values}));
  }
  return rows;
}

page_itemT WritePage(const std::shared_ptr<PageItem>& page) {
  layerDataT grids;
  for (const auto& [layer, field] : kGridLayers) {
    // A layer the page does not have leaves its field unset, and ReadPage then makes no entry for
    // it.
    if (const auto* grid = page->layerData.TryGet(layer)) grids.*field = WriteGrid(*grid, *page);
  }
  otherDataT points;
  for (const auto& [layer, field] : kPointLayers) {
    if (const auto* cells = page->otherData.TryGet(layer)) points.*field = WriteAll(*cells, WriteTriple);
  }
  return {page->index, MakeList(page->size), Share(grids), Share(points), WriteAll(page->targets, WriteTriple)};
}

// Reading

template <class T>
bool HasAny(const List<T>& list) {
  // Absent and empty lists count as the same, since a writer may store either for "nothing".
  return list && !list->empty();
}

IntArray ReadNumbers(const List<int32_t>& list) { return list ? *list : IntArray(); }

// A null list reads as an empty one, because a field may be absent from the file. A null row
// inside a list is an error instead.
template <class T, class Convert>
auto ReadAll(const Rows<T>& rows, Convert convert) {
  std::vector<std::invoke_result_t<Convert, const T&>> list;
  if (!rows) return list;
  for (const auto& row : *rows) list.push_back(convert(Deref(row)));
  return list;
}

IntArray ReadPair(const Vec2T& v) { return {v.X, v.Y}; }
IntArray ReadTriple(const Vec3T& v) { return {v.X, v.Y, v.Z}; }
// The reverse of WriteTarget: {5, 20, 0} becomes {5, 20}, while {5, 20, 3} keeps all three. A
// third number below 1 therefore does not survive a save and a load.
IntArray ReadTarget(const Vec3T& v) { return v.Z < 1 ? IntArray{v.X, v.Y} : ReadTriple(v); }

ItemPtr ReadItem(const fbbItemT& row) {
  ItemPtr item = MakeItem(row.Id);
  for (const auto& [to, from] : kItemNumbers) {
    // Only positive numbers are set, so the optional stays empty for what WriteItem stored as 0.
    if (row.*from > 0) (*item).*to = row.*from;
  }
  for (const auto& [to, from] : kItemLists) {
    if (HasAny(row.*from)) (*item).*to = MakeList(*(row.*from));
  }
  return item;
}

std::shared_ptr<SpawnConfig> ReadSpawn(const spawnConfigT& row) {
  // Checked before anything is built; a spawn configuration without a preset queue fails the whole
  // level. The queue is later assigned through the pointer that a new SpawnConfig already holds,
  // so its constructor has to make one.
  const presetQueueT& preset = Deref(row.PresetQueue);
  auto spawn = std::make_shared<SpawnConfig>();
  spawn->weights = ReadAll(row.Weights, ReadPair);
  spawn->spawnLimits = ReadAll(row.SpawnLimits, [](const spawnLimitT& r) {
    return Share(SpawnLimit{r.Item, r.MaxOnBoard, r.MaxDropPerRound, r.MaxTotal, r.ReduceRat});
  });
  spawn->stageWeights = ReadAll(row.StageWeights, [](const stageWeightT& r) {
    return Share(StageWeight{r.StartMove, r.EndMove, Share(ReadAll(r.Weights, ReadPair))});
  });
  spawn->roundSpawns = ReadAll(row.RoundSpawns, [](const roundSpawnT& r) {
    return Share(RoundSpawn{r.Item, r.StartMove, r.MinMove, r.MaxMove, r.MaxDropPerRound, r.MaxTotal});
  });
  spawn->elimSpawns = ReadAll(row.ElimSpawns, [](const elimSpawnT& r) {
    return Share(ElimSpawn{r.Item, r.MaxOnBoard, r.MaxDropPerRound, r.MaxTotal});
  });
  *spawn->presetQueue = {preset.Cycles, ReadNumbers(preset.Queue)};
  return spawn;
}

std::shared_ptr<PageOrderTargets> ReadOrders(const pageOrderTargetsT& row) {
  return Share(PageOrderTargets{ReadAll(row.PageTargets, [](const pageTargetItemT& order) {
    // Gold comes first in PageTargetItem but last in pageTargetItemT, so the two initialisers are
    // not mirror images.
    return Share(PageTargetItem{order.Gold, Share(ReadAll(order.OneOrder, ReadTriple))});
  })});
}

LevelConfig ReadConfig(const ConfigT& table) {
  LevelConfig config;
  config.move = table.Move;
  config.targets = ReadAll(table.Targets, ReadTarget);
  for (const auto& [to, from] : kConfigPairs) config.*to = ReadAll(table.*from, ReadPair);
  config.spawnConfigs = ReadAll(table.SpawnConfigs, ReadSpawn);
  config.levelType = table.LevelType;
  config.danceTheme = table.DanceTheme;
  config.orderTime = table.OrderTime;
  config.orderTargets = ReadAll(table.OrderTargets, ReadOrders);
  return config;
}

// Takes its dimensions from the page and ignores surplus rows and values in the file. A null row
// or a row without its array is an error.
Grid<int32_t> ReadGrid(const std::vector<std::shared_ptr<intArrayT>>& rows, const PageItem& page) {
  Grid<int32_t> grid(page.Columns(), page.Rows());
  for (int32_t y = 0; y < grid.Rows(); ++y) {
    const IntArray& values = Deref(Deref(At(rows, y)).Array);
    for (int32_t x = 0; x < grid.Columns(); ++x) grid.At(x, y) = At(values, x);
  }
  return grid;
}

std::shared_ptr<PageItem> ReadPage(const page_itemT& row, int32_t index_offset) {
  // Both layer tables are required, even if they hold no layers.
  const layerDataT& grids = Deref(row.LayerData);
  const otherDataT& points = Deref(row.OtherData);
  // The offset makes room for a page put in front; the addition saturates, so a huge index from a
  // file cannot overflow.
  auto page = std::make_shared<PageItem>(SaturatingAdd(row.Index, index_offset), false);
  // The size has to be set before the grids are read, since ReadGrid sizes them by the page.
  page->size = ReadNumbers(row.Size);
  for (const auto& [layer, field] : kGridLayers) {
    // Empty layers get no entry at all, so code that looks one up must expect it to be missing.
    if (HasAny(grids.*field)) page->layerData[layer] = ReadGrid(*(grids.*field), *page);
  }
  for (const auto& [layer, field] : kPointLayers) {
    if (HasAny(points.*field)) page->otherData[layer] = ReadAll(points.*field, ReadTriple);
  }
  page->targets = ReadAll(row.Targets, ReadTriple);
  return page;
}

// Builds the level from the root table. The configuration is assigned through the pointer that a
// new LevelMeta already holds, and a file without one is an error.
LevelPtr ReadLevel(const LevelMetaStructureT& file) {
  auto level = std::make_shared<LevelMeta>();
  level->ver = file.Ver;
  level->level = file.Level;
  level->items = Share(ReadAll(file.Items, ReadItem));
  *level->config = ReadConfig(Deref(file.Config));
  level->spawnItems = ReadAll(file.SpawnItems, ReadItem);
  // Old files hold their first page in the root table.
  const bool has_legacy_page = file.LayerData || file.OtherData;
  // With a first page in the root, the stored pages move up by one: indices 0 and 1 become 1 and
  // 2, and the root's page takes 0.
  level->pages = ReadAll(file.Pages, [&](const page_itemT& row) { return ReadPage(row, has_legacy_page ? 1 : 0); });
  if (has_legacy_page) {
    // The root's page is wrapped as an ordinary row so that ReadPage can handle it. It has no
    // targets of its own, and the null list reads as empty.
    level->pages.insert(level->pages.begin(), ReadPage({0, file.Size, file.LayerData, file.OtherData, nullptr}, 0));
  }
  return level;
}

// Goes through the accessors instead of unpacking, which spares building every page just to read
// one number.
Config ConfigOf(std::string_view bytes) {
  return Deref(LevelMetaStructure::GetRootAsLevelMetaStructure(bytes).Config(), "the level's configuration");
}

}  // namespace

// Every page goes into Pages and the root's own page fields stay unset, so a level loaded from the
// older layout is saved in the newer one, and its indices are not shifted at the next load.
LevelMetaStructureT FlatBuffersHelp::ValueToTransfer(const LevelMeta& level) {
  LevelMetaStructureT file;
  file.Level = level.level;
  file.Ver = level.ver;
  file.Items = WriteAll(level.Items(), WriteItem);
  file.Config = Share(WriteConfig(Deref(level.config, "the level's configuration")));
  file.SpawnItems = WriteAll(level.spawnItems, WriteItem);
  file.Pages = WriteAll(level.pages, WritePage);
  return file;
}

Bytes FlatBuffersHelp::Serialize(const LevelMeta& level) { return ValueToTransfer(level).SerializeToBinary(); }

Bytes FlatBuffersHelp::Serialize(const LevelMeta& level, std::string_view path) {
  // The same bytes are written and returned, so the caller need not read the file back.
  Bytes bytes = Serialize(level);
  Files::Write(path, bytes);
  return bytes;
}

// A FormatError passes through to the caller, while any other Error, such as a missing table,
// gives null. Callers therefore have to check the result as well as be ready to catch.
LevelPtr FlatBuffersHelp::TransferToValue(const LevelMetaStructureT& file) {
  try {
    return ReadLevel(file);
  } catch (const FormatError&) {
    throw;
  } catch (const Error&) {
    return nullptr;
  }
}

LevelPtr FlatBuffersHelp::Deserialize(std::string_view bytes) {
  // Unpacking happens before TransferToValue is entered, so its errors are not turned into null.
  return TransferToValue(*Formats::Deserialize<LevelMetaStructureT>(bytes));
}

LevelPtr FlatBuffersHelp::DeserializeFile(std::string_view path) { return Deserialize(Files::Read(path)); }

// The step is the configuration's Move value. Unlike Deserialize, this has no null result: a
// missing configuration throws.
int32_t FlatBuffersHelp::DeserializeStep(std::string_view bytes) { return ConfigOf(bytes).Move(); }

int32_t FlatBuffersHelp::DeserializeStepFile(std::string_view path) { return DeserializeStep(Files::Read(path)); }

int32_t FlatBuffersHelp::DeserializeLevelType(std::string_view bytes) { return ConfigOf(bytes).LevelType(); }

}  // namespace Match3Editor
