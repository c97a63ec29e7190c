/*
 * Plays a burst of particles on each of a list of sprites. The list node makes one particle node
 * per live sprite and steps them as a group until all are over. Each particle node borrows an
 * instance from the factory, hangs it on its sprite, plays it until a clock time, and gives it
 * back in Free.
 */
#include "farm/nodes/particle_nodes.h"

#include "core/kit/logging/lumo_log.h"
#include "farm/nodes/holds.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"
#include "script_api/audio_ext.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

constexpr float kFewestParticles = 10;
constexpr float kParticlesPerUnit = 4;
// From this many sprites on, each gets half the particles.
constexpr size_t kManySprites = 9;

}  // namespace

// The target is measured here, so it must not be empty.
PelkAnimParticle::PelkAnimParticle(std::string particle_name, Ref<PelkAnimFactory> factory, Ref<SpriteRenderer> target,
                                   float count_factor)
    : _particleName(std::move(particle_name)),
      _factory(factory),
      _target(target),
      _diagonalLength(target->Size().Magnitude() * target->GetTransform().LocalScale().x),
      _countFactor(count_factor) {}

void PelkAnimParticle::Init() {
  if (!_target || !_factory) return;
  _particle = _factory->AcquireParticle(_particleName);
  const Ref<ParticleSystem> system = _particle ? _particle->Particle() : nullptr;
  if (!system || system->Bursts.empty()) {
    LumoKit::LumoLog::Error("ovk/pelk/> PelkAnimParticle: no template " + _particleName + " with a burst");
    // Free still returns an instance that was acquired but has no burst.
    return Stop();
  }
  // The hold is on the instance, not the sprite. Ending the holds below an ancestor therefore
  // takes the instance out of the sprite again.
  Hold(_particle->GetObject(), weak_from_this());
  Transform& instance = _particle->GetTransform();
  instance.SetParent(_target->GetTransform(), false);
  instance.SetLocalPosition(Vector3::Zero());
  instance.SetLocalRotation(Quaternion::Identity());
  instance.SetLocalScale(Vector3::One());
  // A diagonal of 5 gives 4 * 5 = 20 particles; one of 2 would give 8 and is raised to 10. The
  // factor comes last, so with 0.5 those become 10 and 5.
  At(system->Bursts, 0).Count = _countFactor * Mathf::Max(kFewestParticles, kParticlesPerUnit * _diagonalLength);
  system->Shape = EmitterShape::Sprite;
  system->ShapeSprite = _target;
  _particle->Play();
  _endTime = Time::NowAsDouble() + system->Duration;
}

// The end is read from the clock, not summed from steps, so the zero step of a skip does not
// shorten the burst.
void PelkAnimParticle::Vary(float) {
  if (!_particle || Time::NowAsDouble() > _endTime) Stop();
}

void PelkAnimParticle::Free() {
  const Ref<PelkParticle> particle = std::exchange(_particle, nullptr);
  if (!particle) return;
  _factory ? _factory->ReleaseParticle(_particleName, particle) : Destroy(particle->GetObject());
}

void PelkAnimParticleList::Init() {
  // Eight targets get full bursts and nine get half. Empty ones count here too, although they get
  // no node.
  const float count_factor = _targets.size() < kManySprites ? 1 : 0.5f;
  for (const Ref<SpriteRenderer> target : _targets) {
    if (target) _group.Add(std::make_shared<PelkAnimParticle>(_particleName, _factory, target, count_factor));
  }
  LumoKit::AudioExt::PostEvent("ui_task_build_complete");
}

void PelkAnimParticleList::Vary(float delta_time) {
  _group.Step(delta_time);
  if (_group.IsOver()) Stop();
}

}  // namespace Match3::Mainland
