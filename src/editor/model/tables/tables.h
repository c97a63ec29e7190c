// The editor's elements and layers: the configuration tables' rows, sorted by id, and then the markers. Filled at each
// start of the editor. A lookup gives null for an id without a row. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "editor/model/level/item_property.h"
#include "editor/model/tables/element_data.h"

namespace Engine {
class TextAsset;
}

namespace rawdata {
class Area;
class AreaLand;
}  // namespace rawdata

namespace Match3Editor {

struct LayerData {
  int32_t id = 0;
  std::string name;
};
using LayerRow = std::shared_ptr<const LayerData>;

class Tables {
 public:
  static constexpr std::string_view kUnknownElementName = "??";

  // Loads table files, named as their assets are, into the configuration store, and takes the lists from there. Only
  // the Qor variant has the elements from 990000 on, but for two that the game shares with it.
  static void Initialize(const std::vector<std::shared_ptr<Engine::TextAsset>>& bytes_assets, bool is_qor = false);
  // Puts the markers among the other elements.
  static void SortItemList();

  static const std::vector<ElementRow>& ItemList();
  static const std::vector<LayerRow>& LayerList();
  static const std::vector<std::string>& LayerNameList();
  static const std::vector<std::shared_ptr<const rawdata::AreaLand>>& AreaLandList();
  static const std::vector<std::shared_ptr<const rawdata::Area>>& AreaList();

  static ElementRow GetItem(int32_t id);
  // The first variant of the element that has the record's hit points and size, else the element's own row.
  static ElementRow GetItem(const ItemProperty& prop);
  static ElementRow GetItem(const ItemPtr& prop) { return prop ? GetItem(*prop) : nullptr; }
  static LayerRow GetLayer(int32_t id);
  static LayerRow GetLayerByElement(int32_t id);
  static bool IsItemHasFeature(int32_t id, std::string_view feature);
  // A new record, as the element is when newly placed.
  static ItemPtr GetItemDefaultProperty(int32_t id);
  static std::string GetElementNameById(int32_t element_id);
};

}  // namespace Match3Editor
