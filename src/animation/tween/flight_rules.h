// Where the designers' named flights put their control points.
#pragma once

#include <utility>

#include "platform/base/vector.h"

namespace Match3::Animation {

// `offset.y` above the lower of the mark and the target, and `offset.x` from it towards the other.
Engine::Vector3 DecorateAreaControl(Engine::Vector2 mark, Engine::Vector3 target, Engine::Vector3 offset);
// `offset.y` above the higher end. `offset.x` moves it away from a lower target, or from a higher one towards the
// start.
Engine::Vector3 SpawnerControl(Engine::Vector3 start, Engine::Vector3 target, Engine::Vector3 offset);
// The control near the start and the one near the end of an arc that rises well above both.
std::pair<Engine::Vector3, Engine::Vector3> WinStreakControls(Engine::Vector3 start, Engine::Vector3 target);

}  // namespace Match3::Animation
