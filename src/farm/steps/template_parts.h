// The list of the farm's templates, and the small components that go with their instances.
//
// An animation template has an animator on its root, whose clips move the first child and a placeholder at "hook/obj"
// or "root/obj". A particle template has a PelkParticle on its root.
#pragma once

#include <vector>

#include "platform/render/drawable.h"
#include "platform/scene/asset.h"
#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace Engine {
class Animator;
class ParticleSystem;
class SpriteRenderer;
}  // namespace Engine

namespace Match3::Mainland {

class PelkAnimTemplates : public Engine::Asset {
 public:
  // Each is found by its object's name; of two with one name the later counts.
  std::vector<Engine::Ref<Engine::SceneObject>> templates;
};

class PelkAnimProperties : public Engine::Component {
 public:
  // For the scripts.
  Engine::Ref<Engine::Animator> animator;
  // On a template: what its target's sprites get while it plays.
  Engine::SpriteMaskInteraction spriteMaskInteraction = Engine::SpriteMaskInteraction::None;
  // On a step's target: the sprites that the build-end particles cover, in place of all of them.
  std::vector<Engine::Ref<Engine::SpriteRenderer>> flashySprites;

  bool ShouldChangeSpriteMaskInteraction() const {
    return spriteMaskInteraction != Engine::SpriteMaskInteraction::None;
  }
};

class PelkParticle : public Engine::Component {
 public:
  using Systems = std::vector<Engine::Ref<Engine::ParticleSystem>>;

  // Left empty, it becomes the active systems on and below the object on first use.
  Systems _particles;

  const Systems& Particles();
  // The first, if any.
  Engine::Ref<Engine::ParticleSystem> Particle() { return Particles().empty() ? nullptr : _particles.front(); }
  int32_t ParticlesCount() { return static_cast<int32_t>(Particles().size()); }
  bool IsSingle() { return ParticlesCount() == 1; }

  void Play();
  void Stop();
  bool IsOver();
};

// Lets the animator beside it run for three more frames, which at a skip's speed reach the end of any clip. Then it
// sets the speed back to 1, switches the animator off and removes itself.
class PelkDisableAnimator : public Engine::Component {
 public:
  // Adds one and starts it.
  static void Schedule(Engine::Animator& animator);
  // For whoever is about to play the animator: it stays on, at speed 1.
  static void Cancel(Engine::Animator& animator);

  // On an inactive object it acts at once.
  void StartCoroutineDisableNextFrame();

 private:
  Engine::Task<> DisableSoon();
  void Disable();
};

// A marker for the scripts.
class PelkEnable : public Engine::Component {};

}  // namespace Match3::Mainland
