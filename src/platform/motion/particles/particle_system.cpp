/*
 * Runs the life of a particle system: LateUpdate calls Step while it plays, and Step moves the
 * particles, drops the expired ones and emits new ones through Emit and Spawn. Play, Pause, Stop,
 * Clear and Simulate reach the systems below through ForEach. Whether a system still has work
 * follows from emitting_ and the particle list together, so a stopped one goes on until its last
 * particle is gone.
 */
#include "platform/motion/particles/particle_system.h"

#include <algorithm>

#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

namespace Engine {
namespace {

// A long simulation takes longer steps instead of more.
constexpr int32_t kMostSimulatedSteps = 10'000;
constexpr int32_t kMostParticles = 100'000;

// Visits the systems on and below an object, without making a list of them, until `visit` answers false.
template <class Visit>
bool WalkSystems(const SceneObject& root, Visit visit) {
  return root.Walk(false, [&](const SceneObject& object) {
    return std::ranges::all_of(object.Components(), [&](const auto& component) {
      auto* system = dynamic_cast<ParticleSystem*>(component.get());
      return !system || visit(*system);
    });
  });
}

}  // namespace

template <class Operation>
void ParticleSystem::ForEach(bool with_children, Operation operation) {
  if (!with_children) return operation(*this);
  // The comma makes the visitor answer true whatever the operation does, so the walk reaches every
  // system.
  WalkSystems(GetObject(), [&](ParticleSystem& system) { return operation(system), true; });
}

// Leaves living particles and the pause alone. Without a RandomSeed the generator simply runs on,
// which makes each play differ.
void ParticleSystem::Restart() {
  if (RandomSeed) random_.Seed(*RandomSeed);
  playhead_ = Playhead();
  owed_ = 0;
  emitting_ = true;
}

void ParticleSystem::Play(bool with_children) {
  ForEach(with_children, [](ParticleSystem& system) {
    // A paused system resumes even if its emission has ended; one that is neither paused nor
    // emitting starts over, though old particles may still be flying.
    if (!system.IsPaused() && !system.emitting_) system.Restart();
    system.paused_ = false;
  });
}

void ParticleSystem::Pause(bool with_children) {
  ForEach(with_children, [](ParticleSystem& system) { system.paused_ = system.HasWork(); });
}

void ParticleSystem::Stop(bool with_children) {
  ForEach(with_children, [](ParticleSystem& system) { system.emitting_ = system.paused_ = false; });
}

void ParticleSystem::Clear(bool with_children) {
  ForEach(with_children, [](ParticleSystem& system) { system.particles_.clear(); });
}

void ParticleSystem::Simulate(float seconds, bool with_children, bool restart, bool fixed_time_step) {
  const int32_t wanted = fixed_time_step ? Mathf::RoundToInt(seconds / Engine::Time::FixedDeltaTime()) : 1;
  // With a fixed step of 0.02, 1 second takes 50 steps, while 1000 seconds take 10,000 steps of
  // 0.1 instead of 50,000. Zero or negative seconds take none, but still restart and pause.
  const int32_t steps = seconds > 0 ? Mathf::Clamp(wanted, 1, kMostSimulatedSteps) : 0;
  ForEach(with_children, [&](ParticleSystem& system) {
    if (restart) {
      system.particles_.clear();
      system.Restart();
    }
    for (int32_t step = 0; step < steps; ++step) system.Step(seconds / static_cast<float>(steps));
    system.paused_ = system.HasWork();
  });
}

void ParticleSystem::Emit(int32_t count) {
  const int32_t most = std::min(MaxParticles, kMostParticles);
  for (; count > 0 && ParticleCount() < most; --count) particles_.push_back(Spawn());
}

bool ParticleSystem::IsLive(bool with_children) const {
  if (!with_children) return HasWork();
  // The walk breaks off at the first system with work and then yields false, hence the negation.
  return !WalkSystems(GetObject(), [](const ParticleSystem& system) { return !system.HasWork(); });
}

void ParticleSystem::OnEnable() {
  if (PlayOnEnable) Play(false);
}

void ParticleSystem::OnDisable() {
  Stop(false);
  Clear(false);
}

void ParticleSystem::LateUpdate() {
  if (IsPlaying()) Step(Engine::Time::DeltaTime());
}

void ParticleSystem::Step(float delta) {
  for (Particle& particle : particles_) {
    particle.age += delta;
    // Velocity changes before position, so the path depends a little on the step's length.
    particle.velocity += Gravity * delta;
    particle.position += particle.velocity * delta;
    particle.rotation += particle.spin * delta;
  }
  std::erase_if(particles_, [](const Particle& particle) { return !(particle.age < particle.lifetime); });
  if (!emitting_) return;

  // Must be read before Advance moves the playhead. With Duration 5, time 4.9 and a delta of 0.25,
  // only 0.1 seconds still earn particles.
  const float left = Loop ? delta : Mathf::Clamp(Duration - static_cast<float>(playhead_.Time()), 0, delta);
  for (const ParticleBurst& burst : playhead_.Advance(delta, Duration, Loop, Bursts)) {
    Emit(Mathf::RoundToInt(burst.Count));
  }
  owed_ += Rate * left;
  const int32_t due = Mathf::FloorToInt(owed_);
  // The fraction carries over: at 10 a second and steps of 0.016, the seventh step reaches 1.12,
  // emits one and keeps 0.12. Particles refused by the limit in Emit are not owed later.
  owed_ -= static_cast<float>(due);
  Emit(due);
  emitting_ = Loop || playhead_.Time() < Duration;
}

Vector3 ParticleSystem::StartPosition() {
  const auto in_square = [&] { return Vector2{random_.Range(-0.5f, 0.5f), random_.Range(-0.5f, 0.5f)}; };
  if (Shape == EmitterShape::Circle) return ToVector3(random_.InsideUnitCircle() * ShapeSize / 2);
  if (Shape == EmitterShape::Box) return ToVector3(in_square() * ShapeSize);
  if (Shape != EmitterShape::Sprite || !ShapeSprite) return {};
  const Bounds area = ShapeSprite->LocalBounds();
  const Vector3 on_sprite = area.center + ToVector3(in_square() * area.Size().XY());
  // From the sprite's space through the world into this object's space, which Spawn expects.
  return GetTransform().InverseTransformPoint(ShapeSprite->GetTransform().TransformPoint(on_sprite));
}

Particle ParticleSystem::Spawn() {
  const auto draw = [&](FloatRange range) { return random_.Range(range.Min, range.Max); };
  Vector3 position = StartPosition();
  const float spread = Shape == EmitterShape::Cone ? ConeAngle : 180;
  // A start right at the middle has no direction outwards, so an angle is drawn: within 25 degrees
  // either side of up for the default cone, or anywhere around the circle.
  const Vector3 heading =
      position != Vector3{} ? position.Normalized() : Quaternion::Euler(0, 0, draw({-spread, spread})) * Vector3::Up();
  Vector3 velocity = heading * draw(Speed);
  if (WorldSpace) {
    position = GetTransform().TransformPoint(position);
    velocity = GetTransform().TransformVector(velocity);
  }
  // Braces evaluate from left to right, so the order of the draws is fixed. Reordering them
  // changes what a given seed produces.
  return {position, velocity, 0, draw(Lifetime), draw(Size), draw(Rotation), draw(Spin)};
}

}  // namespace Engine
