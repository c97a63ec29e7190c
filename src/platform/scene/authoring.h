// The time in which a scene file or a clone gives components their values. A setter then only stores: the rules that it
// would run wait for OnCreate and OnEnable, when every value is in place, and authored listeners are silent.
#pragma once

#include <cstdint>

#include "platform/scene/world.h"

namespace Engine {

class Authoring {
 public:
  Authoring() { ++World::Get<Depth>().count; }
  Authoring(const Authoring&) = delete;
  Authoring& operator=(const Authoring&) = delete;
  ~Authoring() { --World::Get<Depth>().count; }

  static bool IsUnderWay() {
    const Depth* depth = World::Find<Depth>();
    return depth && depth->count > 0;
  }

 private:
  struct Depth {
    int32_t count = 0;
  };
};

}  // namespace Engine
