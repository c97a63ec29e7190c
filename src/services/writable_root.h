// The folder of the home that belongs to the game's own files.
#pragma once

#include "platform/base/device.h"
#include "platform/base/paths.h"

namespace Supports {

inline std::string WritableRoot() { return Engine::Paths::Combine(Engine::Device::HomeDirectory(), "game"); }

}  // namespace Supports
