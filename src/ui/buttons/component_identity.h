// Numbers and texts by which one script handler tells many buttons apart.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/checked.h"
#include "platform/scene/component.h"

namespace LumoKit::UI {

class ComponentIdentity : public Engine::Component {
 public:
  // Past the end these give 0 and nothing; a negative index is an OutOfRangeError.
  int32_t Num(int32_t index) const { return index < std::ssize(numerical) ? Engine::At(numerical, index) : 0; }
  std::optional<std::string> Text(int32_t index) const {
    if (index >= std::ssize(textual)) return std::nullopt;
    return Engine::At(textual, index);
  }

  std::vector<int32_t> numerical;
  std::vector<std::string> textual;
};

}  // namespace LumoKit::UI
