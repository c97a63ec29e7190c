/*
 * Describes the particle system, its renderer and their value types to the type registry, so that
 * scripts and scene files can use them by name.
 */
#include "platform/motion/motion_types.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/reflect/describe.h"

namespace Engine {

// Default arguments are not part of a member function's pointer, so Defaults repeats those of the
// header, and a change there has to be made here too. They fill the last parameters: Simulate has
// three for its four, so the seconds must be given.
void RegisterParticleTypes(TypeRegistry& types) {
  using System = ParticleSystem;
  types.Enum<EmitterShape>("Engine.EmitterShape");
  // A single number makes a range without spread: 3 alone gives Min 3 and Max 3, since the missing
  // maximum falls back to the minimum.
  types.Class<FloatRange>("Engine.FloatRange")
      .Constructor<>()
      .Factory<[](float min, std::optional<float> max) { return FloatRange{min, max.value_or(min)}; }>()
      .Defaults(nullptr)
      .Field<&FloatRange::Min>("Min")
      .Field<&FloatRange::Max>("Max");
  // Has no factory, so a script creates one with the initial values and then sets its fields.
  types.Class<ParticleBurst>("Engine.ParticleBurst")
      .Constructor<>()
      .Field<&ParticleBurst::Time>("Time")
      .Field<&ParticleBurst::Count>("Count");
  types.Class<ParticleRenderer, Renderer>("Engine.ParticleRenderer").Field<&ParticleRenderer::Sprite>("Sprite");
  // Requires the renderer because the system itself draws nothing. The state queries have getters
  // alone, as they are worked out from the emission, the pause and the particle list. Time can be
  // set, which moves the playhead but leaves the particles as they are.
  types.Class<System, Component>("Engine.ParticleSystem")
      .Requires<ParticleRenderer>()
      .Field<&System::Duration>("Duration")
      .Field<&System::Loop>("Loop")
      .Field<&System::PlayOnEnable>("PlayOnEnable")
      .Field<&System::WorldSpace>("WorldSpace")
      .Field<&System::MaxParticles>("MaxParticles")
      .Field<&System::RandomSeed>("RandomSeed")
      .Field<&System::Rate>("Rate")
      .Field<&System::Bursts>("Bursts")
      .Field<&System::Shape>("Shape")
      .Field<&System::ShapeSize>("ShapeSize")
      .Field<&System::ConeAngle>("ConeAngle")
      .Field<&System::ShapeSprite>("ShapeSprite")
      .Field<&System::Lifetime>("Lifetime")
      .Field<&System::Speed>("Speed")
      .Field<&System::Size>("Size")
      .Field<&System::Rotation>("Rotation")
      .Field<&System::Spin>("Spin")
      .Field<&System::Gravity>("Gravity")
      .Field<&System::StartColor>("StartColor")
      .Field<&System::EndColor>("EndColor")
      .Field<&System::SizeOverLifetime>("SizeOverLifetime")
      .Property<&System::IsPlaying>("IsPlaying")
      .Property<&System::IsEmitting>("IsEmitting")
      .Property<&System::IsPaused>("IsPaused")
      .Property<&System::IsStopped>("IsStopped")
      .Property<&System::ParticleCount>("ParticleCount")
      .Property<&System::Time, &System::SetTime>("Time")
      .Transient()
      .Method<&System::Play>("Play")
      .Defaults(true)
      .Method<&System::Pause>("Pause")
      .Defaults(true)
      .Method<&System::Stop>("Stop")
      .Defaults(true)
      .Method<&System::Clear>("Clear")
      .Defaults(true)
      .Method<&System::IsLive>("IsLive")
      .Defaults(true)
      .Method<&System::Simulate>("Simulate")
      .Defaults(true, true, true)
      .Method<&System::Emit>("Emit");
}

}  // namespace Engine
