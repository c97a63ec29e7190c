// Plays and pauses the particle systems that were on and below its object when it was first used.
#pragma once

#include "platform/motion/particles/particle_system.h"
#include "platform/scene/scene_object.h"

namespace Match3::Lua::Proxy {

class ParticleProxy : public Engine::Component {
 public:
  using Systems = std::vector<Engine::Ref<Engine::ParticleSystem>>;

  const Systems& Particles() {
    if (!particles_) particles_ = GetComponentsInChildren<Engine::ParticleSystem>();
    return *particles_;
  }

  void Play() {
    for (const auto system : Particles()) {
      if (system) system->Play(false);
    }
  }

  void Pause() {
    for (const auto system : Particles()) {
      if (system) system->Pause(false);
    }
  }

 private:
  std::optional<Systems> particles_;
};

}  // namespace Match3::Lua::Proxy
