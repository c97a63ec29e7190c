// Components that hold the parts of an effect for the scripts.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "platform/base/list.h"
#include "platform/scene/component.h"

namespace Engine {
class Asset;
class ParticleSystem;
class SpriteRenderer;
}  // namespace Engine

namespace Match3 {

// Restarts its particle systems with one seed, so that an effect plays the same way each time.
class EffectCollect final : public Engine::Component {
 public:
  // Systems are collected first, and count once they are saved.
  void AddParticle(Engine::Ref<Engine::ParticleSystem> particle) { collected_.push_back(particle); }
  void Save() { particles = collected_; }
  void Clear() { collected_.clear(); }
  void SetRandom(int32_t seed);

  std::vector<Engine::Ref<Engine::ParticleSystem>> particles;

 private:
  std::vector<Engine::Ref<Engine::ParticleSystem>> collected_;
};

class EGTemplatePartCollector final : public Engine::Component {
 public:
  void SetAllSprites(Engine::List<Engine::Ref<Engine::SpriteRenderer>> sprites) { spritesArray = std::move(sprites); }

  Engine::List<Engine::Ref<Engine::SpriteRenderer>> spritesArray;
};

using AnyObject = std::variant<Engine::Ref<Engine::Object>, std::shared_ptr<Engine::Asset>>;

struct ObjectKey {
  AnyObject target;
  std::string key;
};

class ObjectKeyList final : public Engine::Component {
 public:
  std::vector<std::shared_ptr<ObjectKey>> list;
};

}  // namespace Match3
