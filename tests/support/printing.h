// How a failed check shows the project's own values: numbers in full, and enumerations by name. Every test file
// includes this first, through the build, so that no two of them print a type in different ways.
#pragma once

#include <ostream>

#include "platform/base/date_time.h"
#include "platform/base/format.h"

namespace Engine {

template <class T>
concept Printable = std::is_enum_v<T> || requires(const T& value) { value.ToString(); };

template <Printable T>
void PrintTo(const T& value, std::ostream* out) {
  // The text for people rounds, and would show two vectors that differ as equal.
  if constexpr (requires { value.ToString("R"); } && !std::same_as<T, DateTime>) {
    *out << value.ToString("R");
  } else {
    *out << ToText(value);
  }
}

}  // namespace Engine

namespace LumoKit::UI {
using Engine::PrintTo;
}
namespace Match3 {
using Engine::PrintTo;
}
namespace Match3::Animation {
using Engine::PrintTo;
}
namespace Match3Editor {
using Engine::PrintTo;
}
