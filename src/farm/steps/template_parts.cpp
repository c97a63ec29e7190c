#include "farm/steps/template_parts.h"

#include <algorithm>

#include "platform/motion/clips/animator.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/waits.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

constexpr int kFramesOfGrace = 3;
constexpr float kSecondsOfGrace = 0.05f;

void SwitchOff(Animator& animator) {
  // While hidden it has not run, and would later be seen in the middle of the clip.
  if (animator.KeepsState && !animator.GetObject().ActiveInHierarchy()) animator.Advance(kSecondsOfGrace);
  animator.Speed = 1;
  animator.SetEnabled(false);
}

}  // namespace

const PelkParticle::Systems& PelkParticle::Particles() {
  if (_particles.empty()) _particles = GetComponentsInChildren<ParticleSystem>();
  return _particles;
}

void PelkParticle::Play() {
  for (const Ref<ParticleSystem> system : Particles()) {
    if (system) system->Play();
  }
}

void PelkParticle::Stop() {
  for (const Ref<ParticleSystem> system : Particles()) {
    if (system) system->Stop();
  }
}

bool PelkParticle::IsOver() {
  return std::ranges::none_of(Particles(), [](Ref<ParticleSystem> system) { return system && system->IsPlaying(); });
}

void PelkDisableAnimator::Schedule(Animator& animator) {
  // An object that is being destroyed is inactive, and takes no more components.
  if (!animator.GetObject().ActiveInHierarchy()) return SwitchOff(animator);
  animator.GetObject().AddComponent<PelkDisableAnimator>()->StartCoroutineDisableNextFrame();
}

void PelkDisableAnimator::Cancel(Animator& animator) {
  for (const Ref<PelkDisableAnimator> pending : animator.GetComponents<PelkDisableAnimator>()) {
    DestroyImmediate(pending);
    animator.Speed = 1;
  }
}

void PelkDisableAnimator::StartCoroutineDisableNextFrame() {
  // Not StartCoroutine: the task must outlast the move into a pool whose root is inactive.
  GetObject().ActiveInHierarchy() ? void(DisableSoon()) : Disable();
}

Task<> PelkDisableAnimator::DisableSoon() {
  for (int frame = 0; frame < kFramesOfGrace; ++frame) co_await EndOfFrame();
  Disable();
}

void PelkDisableAnimator::Disable() {
  if (const Ref<Animator> animator = GetComponent<Animator>()) SwitchOff(*animator);
  DestroyImmediate(this);
}

}  // namespace Match3::Mainland
