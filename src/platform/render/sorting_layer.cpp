/*
 * Keeps the ordered list of sorting layers and translates between names, ids and places. Ids are
 * computed from names alone, so stored ids stay valid when Define replaces the list with the same
 * names in another order. All lookups search the list through FindLayer, which relies on
 * LayersNamed to keep ids unique.
 */
#include "platform/render/sorting_layer.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/render/layer_mask.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr std::string_view kDefault = "Default";

struct Layer {
  std::string name;
  int32_t id = 0;
};

// FNV-1a: an id survives a reordering of the list.
int32_t IdOf(std::string_view name) {
  if (name == kDefault) return 0;
  uint32_t hash = 2166136261;
  // Through uint8_t, so that letters above 127 hash alike whether char is signed or not.
  for (char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619;
  // The shift keeps the id from being negative, and the set bit keeps it from being 0, which
  // belongs to "Default".
  return static_cast<int32_t>(hash >> 1 | 1);
}

std::vector<Layer> LayersNamed(const std::vector<std::string>& names) {
  std::vector<Layer> layers;
  if (std::ranges::count(names, kDefault) == 0) layers.push_back({std::string(kDefault), 0});
  for (const std::string& name : names) {
    // Compares ids, not names, because an id must lead to one layer.
    if (std::ranges::count(layers, IdOf(name), &Layer::id) != 0) {
      throw ArgumentError(Format("The sorting layer '{0}' is listed twice", name));
    }
    layers.push_back({name, IdOf(name)});
  }
  return layers;
}

struct SortingLayers {
  std::vector<Layer> list = LayersNamed(ReadLayerNames("SortingLayers"));
};

std::vector<Layer>& Layers() { return World::Get<SortingLayers>().list; }

auto FindLayer(int32_t id) { return std::ranges::find(Layers(), id, &Layer::id); }

}  // namespace

// The new list is complete before it is assigned, so a refused one leaves the old in place.
void SortingLayer::Define(const std::vector<std::string>& names) { Layers() = LayersNamed(names); }

std::vector<std::string> SortingLayer::Names() {
  std::vector<std::string> names;
  for (const Layer& layer : Layers()) names.push_back(layer.name);
  return names;
}

int32_t SortingLayer::NameToID(std::string_view name) { return IsValid(IdOf(name)) ? IdOf(name) : 0; }

std::string SortingLayer::IDToName(int32_t id) { return IsValid(id) ? FindLayer(id)->name : ""; }

bool SortingLayer::IsValid(int32_t id) { return FindLayer(id) != Layers().end(); }

int32_t SortingLayer::GetLayerValueFromID(int32_t id) {
  // In the list Back, Default, Front the values are -1, 0 and 1.
  return id != 0 && IsValid(id) ? static_cast<int32_t>(FindLayer(id) - FindLayer(0)) : 0;
}

}  // namespace Engine
