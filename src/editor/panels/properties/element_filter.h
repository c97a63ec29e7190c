// Which elements the picker offers.
#pragma once

#include <cstdint>

#include "platform/base/delegate.h"

namespace Match3Editor {

// Gets an element's id. An empty filter lets all pass.
using ElementFilter = Engine::Delegate<bool(int32_t)>;

}  // namespace Match3Editor
