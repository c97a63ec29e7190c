#include "platform/render/layer_mask.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/json.h"
#include "platform/scene/content.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr std::string_view kFile = "layers.json";
constexpr size_t kLayerCount = 32;

struct LayerNames {
  LayerNames() {
    if (names.empty()) names = {"Default", "", "", "", "", "UI"};
    if (names.size() > kLayerCount) throw FormatError(Format("{0}: there are at most {1} layers", kFile, kLayerCount));
  }

  std::vector<std::string> names = ReadLayerNames("Layers");
};

const std::vector<std::string>& Names() { return World::Get<LayerNames>().names; }

}  // namespace

std::vector<std::string> ReadLayerNames(std::string_view list) {
  const Json file = ParseJson(Resources::Library().TryRead(kFile).value_or("{}"), kFile);
  const Json* names = FindMember(file, list);
  if (!names) return {};
  if (!names->is_array() || !std::all_of(names->begin(), names->end(), std::mem_fn(&Json::is_string))) {
    throw FormatError(Format("{0}: '{1}' must be an array of names", kFile, list));
  }
  return names->get<std::vector<std::string>>();
}

int32_t LayerMask::NameToLayer(std::string_view name) {
  const auto found = std::ranges::find(Names(), name);
  return name.empty() || found == Names().end() ? -1 : static_cast<int32_t>(found - Names().begin());
}

std::string LayerMask::LayerToName(int32_t layer) {
  return static_cast<uint32_t>(layer) < Names().size() ? Names()[layer] : "";
}

int32_t LayerMask::GetMask(std::initializer_list<std::string_view> names) {
  int32_t mask = 0;
  for (std::string_view name : names) {
    if (const int32_t layer = NameToLayer(name); layer >= 0) mask |= 1 << layer;
  }
  return mask;
}

}  // namespace Engine
