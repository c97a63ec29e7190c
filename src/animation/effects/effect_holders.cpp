/*
 * Stops, reseeds and replays each system in `particles`, skipping null ones; a negative seed wraps
 * round to unsigned.
 */
#include "animation/effects/effect_holders.h"

#include "platform/motion/particles/particle_system.h"

namespace Match3 {

using namespace Engine;

void EffectCollect::SetRandom(int32_t seed) {
  for (const Ref<ParticleSystem> system : particles) {
    if (!system) continue;
    system->Stop();
    system->RandomSeed = static_cast<uint32_t>(seed);
    system->Play();
  }
}

}  // namespace Match3
