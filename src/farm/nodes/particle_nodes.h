// The sparkle at the end of a build. A skip starts these nodes but does not end them: the particles always play out.
#pragma once

#include <string>
#include <vector>

#include "animation/timeline/tl_container.h"
#include "platform/base/ref.h"

namespace Engine {
class SpriteRenderer;
}

namespace Match3::Mainland {

class PelkAnimFactory;
class PelkParticle;

// One burst from a sprite's area, with more particles for a larger one. Without a template that has a burst it logs an
// error and ends, so that the build still does. It must be held by shared_ptr.
class PelkAnimParticle : public Timeline::TlLifeNode, public std::enable_shared_from_this<PelkAnimParticle> {
 public:
  PelkAnimParticle(std::string particle_name, Engine::Ref<PelkAnimFactory> factory,
                   Engine::Ref<Engine::SpriteRenderer> target, float count_factor);

  void Skip() override { Step(0); }

 private:
  void Init() override;
  void Vary(float delta_time) override;
  void Free() override;

  std::string _particleName;
  Engine::Ref<PelkAnimFactory> _factory;
  Engine::Ref<Engine::SpriteRenderer> _target;
  float _diagonalLength;
  float _countFactor;
  double _endTime = 0;
  Engine::Ref<PelkParticle> _particle;
};

// A burst on each sprite, and the sound of a finished build.
class PelkAnimParticleList : public Timeline::TlLifeNode {
 public:
  PelkAnimParticleList(std::vector<Engine::Ref<Engine::SpriteRenderer>> targets, Engine::Ref<PelkAnimFactory> factory,
                       std::string particle_name)
      : _targets(std::move(targets)), _factory(factory), _particleName(std::move(particle_name)) {}

  void Skip() override { Step(0); }

 private:
  void Init() override;
  void Vary(float delta_time) override;
  void Free() override { _group.Stop(); }

  std::vector<Engine::Ref<Engine::SpriteRenderer>> _targets;
  Engine::Ref<PelkAnimFactory> _factory;
  std::string _particleName;
  Timeline::TlParallel _group{0};
};

}  // namespace Match3::Mainland
