// Holds the four points of a curve for whoever moves along it.
#pragma once

#include "platform/base/vector.h"
#include "platform/scene/component.h"

namespace Match3 {

struct CurveTween : Engine::Component {
  std::vector<Engine::Vector3> points = std::vector<Engine::Vector3>(4);
};

}  // namespace Match3
