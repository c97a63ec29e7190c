/*
 * Builds the editor's lists from the configuration store and answers lookups on them. Initialize
 * first passes the files to the loaders, then reads elements and layers back, each with the
 * markers appended, and indexes the elements by id and by category. The result replaces the shared
 * TablesState in one move at the end, and the other methods read it from there. A lookup can
 * therefore find a row only after Initialize has run.
 */
#include "editor/model/tables/tables.h"

#include <algorithm>

#include "config/store/data.h"
#include "editor/model/tables/markers.h"
#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/scene/asset.h"
#include "platform/scene/world.h"
#include "rawdata/AreaConf.pb.h"
#include "rawdata/AreaLandConf.pb.h"
#include "rawdata/ItemConf.pb.h"
#include "rawdata/LayerConf.pb.h"

namespace Match3Editor {

using namespace Engine;
using gen::conf::conf_loader::Data;

namespace {

// The item list and both maps hold shared pointers to the same rows, so sorting items changes
// neither map. layer_names runs parallel to layers: one index gives a layer and its name.
struct TablesState {
  std::vector<ElementRow> items;
  std::vector<LayerRow> layers;
  std::vector<std::string> layer_names;
  std::vector<std::shared_ptr<const rawdata::AreaLand>> area_lands;
  std::vector<std::shared_ptr<const rawdata::Area>> areas;
  OrderedMap<int32_t, ElementRow> items_by_id;
  OrderedMap<std::string, std::vector<ElementRow>> variants_by_category;
};

TablesState& State() { return World::Get<TablesState>(); }

constexpr auto kEveryRow = [](const auto&) { return true; };

void LoadTableFile(const TextAsset& file) {
  if (const auto* loader = Data::Loaders().TryGet(file.Name())) {
    (*loader)(file.GetBytes());
    Log::Info("/> load config " + file.Name() + " ok.s");
  } else {
    Log::Error("!> NO config loader for name: " + file.Name());
  }
}

std::vector<ElementRow> ReadElements(bool is_qor) {
  std::vector<ElementRow> items;
  for (const auto& row : Data::GetItemByFilter(kEveryRow)) {
    const int32_t id = row->id();
    if (is_qor || id < 990'000 || id == 990'074 || id == 990'067) items.push_back(std::make_shared<ElementData>(*row));
  }
  // Rows with the same id keep the store's order. The markers are appended after this sort, so
  // marker 1000 stands behind element 990067 until SortItemList runs.
  std::ranges::stable_sort(items, {}, &ElementData::Id);
  for (const Marker& marker : kMarkers) {
    if (marker.sprite.empty()) continue;
    // A marker's id is also its layer number: element 1000 has Layer 1000, which ReadLayers adds
    // under the same name, so GetLayerByElement can find it.
    auto row = std::make_shared<ElementData>(marker.id, std::string(marker.layer),
                                             Format("atlastp/edit|{0}", marker.sprite), marker.id);
    row->EditCategory = marker.palette_group;
    items.push_back(std::move(row));
  }
  return items;
}

std::vector<LayerRow> ReadLayers() {
  std::vector<LayerRow> layers;
  for (const auto& row : Data::GetLayerByFilter(kEveryRow)) {
    layers.push_back(std::make_shared<LayerData>(row->id(), row->name()));
  }
  std::ranges::stable_sort(layers, {}, &LayerData::id);
  for (const Marker& marker : kMarkers) {
    layers.push_back(std::make_shared<LayerData>(marker.id, std::string(marker.layer)));
  }
  return layers;
}

// Whether the column agrees with what the record says about it, if it says anything.
bool Fits(const std::vector<int32_t>& column, size_t position, std::optional<int32_t> wanted) {
  // Only the value at this position is compared, so a wanted 2 does not fit the limits [1, 3]. An
  // empty column fits only a record that leaves the value unset.
  return !wanted || (!column.empty() && At(column, position) == *wanted);
}

void SwitchOnProperty(ItemProperty& item, std::string_view word) {
  // The tests go by prefix and the first hit wins, so "targets" has to be tried before "target",
  // or it would set the single target instead.
  if (word.starts_with("group")) {
    // "group=3" gives 3. Both "group" and "group=" give 1, since the empty part is dropped.
    const auto parts = Text::Split(word, "=", Text::Empties::Drop);
    item.group = parts.size() > 1 ? Parse<int32_t>(parts[1]) : 1;
  } else if (word.starts_with("targets")) {
    item.targets = MakeList<int32_t>();
  } else if (word.starts_with("detail_targets")) {
    item.detail_targets = MakeList<ItemPtr>();
  } else if (word.starts_with("target")) {
    item.target = 0;
  } else if (word.starts_with("dirs")) {
    item.dirs = MakeList({0, 0, 0, 0});
  } else if (word.starts_with("color")) {
    item.color = 1;
  } else if (word.starts_with("index")) {
    item.index = 0;
  }
}

}  // namespace

void Tables::Initialize(const std::vector<std::shared_ptr<TextAsset>>& bytes_assets, bool is_qor) {
  // The lists below are read from the store that these calls fill, so this step has to come first.
  for (const auto& file : bytes_assets) LoadTableFile(Deref(file, "a table file"));

  TablesState state;
  state.items = ReadElements(is_qor);
  state.layers = ReadLayers();
  state.area_lands = Data::GetAreaLandByFilter(kEveryRow);
  state.areas = Data::GetAreaByFilter(kEveryRow);
  for (const LayerRow& layer : state.layers) state.layer_names.push_back(layer->name);
  for (const ElementRow& row : state.items) {
    state.items_by_id.Add(row->Id, row);
    if (!row->Category.empty()) state.variants_by_category[row->Category].push_back(row);
  }
  // Until this line the previous lists stay in place, also when a step above throws.
  State() = std::move(state);
}

void Tables::SortItemList() { std::ranges::stable_sort(State().items, {}, &ElementData::Id); }

const std::vector<ElementRow>& Tables::ItemList() { return State().items; }
const std::vector<LayerRow>& Tables::LayerList() { return State().layers; }
const std::vector<std::string>& Tables::LayerNameList() { return State().layer_names; }
const std::vector<std::shared_ptr<const rawdata::AreaLand>>& Tables::AreaLandList() { return State().area_lands; }
const std::vector<std::shared_ptr<const rawdata::Area>>& Tables::AreaList() { return State().areas; }

ElementRow Tables::GetItem(int32_t id) { return State().items_by_id.GetOr(id); }

ElementRow Tables::GetItem(const ItemProperty& prop) {
  ElementRow own = GetItem(prop.id);
  if (!own || own->Category.empty()) return own;
  // The map is filled together with items_by_id, so the category of a row found there is a key
  // here. The variants stand in id order. For a record with hp 2 and no size, rows with the limits
  // [1, 1] and [2, 2] give the second.
  for (const ElementRow& row : State().variants_by_category.at(own->Category)) {
    if (Fits(row->HpLimit, 0, prop.hp) && Fits(row->Size, 0, prop.width) && Fits(row->Size, 1, prop.height)) return row;
  }
  return own;
}

LayerRow Tables::GetLayer(int32_t id) {
  const auto layer = std::ranges::find(LayerList(), id, &LayerData::id);
  return layer != LayerList().end() ? *layer : nullptr;
}

LayerRow Tables::GetLayerByElement(int32_t id) {
  const ElementRow row = GetItem(id);
  return row ? GetLayer(row->Layer) : nullptr;
}

bool Tables::IsItemHasFeature(int32_t id, std::string_view feature) {
  Log::Info(Format("[debug] feature:{0}", id));
  const ElementRow row = GetItem(id);
  return row && row->ContainFeature(feature);
}

ItemPtr Tables::GetItemDefaultProperty(int32_t id) {
  ItemPtr item = MakeItem(id);
  const ElementRow row = GetItem(id);
  if (!row) return item;

  // Later steps override earlier ones. With the limits [1, 5] and hp_scale=1|3|5, hp goes from 1
  // to 3, and hp_init=4 then makes it 4, while hpMin and hpMax stay 1 and 5.
  if (!row->HpLimit.empty()) {
    item->hp = item->hpMin = row->HpLimit[0];
    item->hpMax = At(row->HpLimit, 1);
  }
  if (row->HpScale()) item->hp = At(*row->HpScale(), 1);
  if (row->InitHp()) item->hp = row->InitHp();
  if (id == kSpawnPointId) item->spawn = 0;
  if (IsPortal(id)) item->group = 1;
  if (id == 33) item->hp = 2;
  if (id == 60) item->hp = 3;
  if (!row->Size.empty()) {
    item->width = row->Size[0];
    item->height = At(row->Size, 1);
  }
  // These words come last, so a portal with "group=2" gets group 2 instead of the 1 set above.
  for (const std::string& word : row->Prop) SwitchOnProperty(*item, word);
  return item;
}

std::string Tables::GetElementNameById(int32_t element_id) {
  const ElementRow row = GetItem(element_id);
  return row ? row->Name : std::string(kUnknownElementName);
}

}  // namespace Match3Editor
