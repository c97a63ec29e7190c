// The named sorting layers, back to front. "Default" always exists and has the id 0; other ids derive from the name.
// The list starts as the content's "layers.json" gives it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class SortingLayer {
 public:
  // Replaces the list. "Default" is put first unless it is listed.
  static void Define(const std::vector<std::string>& names);
  static std::vector<std::string> Names();

  // 0 for an unknown name.
  static int32_t NameToID(std::string_view name);
  // Empty for an unknown id.
  static std::string IDToName(int32_t id);
  static bool IsValid(int32_t id);
  // The layer's place in the list, counted from "Default"; 0 for an unknown id.
  static int32_t GetLayerValueFromID(int32_t id);
};

// The place in the drawing order of a renderer or a sorting group.
struct Sorted {
  int32_t SortingLayerID = 0;
  int32_t SortingOrder = 0;

  std::string SortingLayerName() const { return SortingLayer::IDToName(SortingLayerID); }
  // An unknown name stands for "Default".
  void SetSortingLayerName(std::string_view name) { SortingLayerID = SortingLayer::NameToID(name); }
};

}  // namespace Engine
