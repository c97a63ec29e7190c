// The names of the 32 object layers, which cameras and colliders are filtered by. They are the list "Layers" of the
// content's "layers.json"; without one, layer 0 is "Default" and layer 5 is "UI".
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class LayerMask {
 public:
  // -1 for an unknown name.
  static int32_t NameToLayer(std::string_view name);
  // Empty for a layer without a name.
  static std::string LayerToName(int32_t layer);
  // Unknown names add nothing.
  static int32_t GetMask(std::initializer_list<std::string_view> names);
};

// One list of "layers.json"; empty when the file or the list is missing.
std::vector<std::string> ReadLayerNames(std::string_view list);

}  // namespace Engine
