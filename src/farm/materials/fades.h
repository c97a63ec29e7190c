// One value, from 0 (unseen) to 1, that fades a set of renderers. A mesh takes it as the material property "_Fade".
#pragma once

#include <memory>
#include <vector>

#include "platform/motion/tween/tween.h"
#include "platform/scene/component.h"

namespace Engine {
class Renderer;
class SpriteRenderer;
}  // namespace Engine

namespace Match3::Mainland {

using Renderers = std::vector<Engine::Ref<Engine::Renderer>>;

class IFade {
 public:
  virtual ~IFade() = default;
  virtual float Fade() const = 0;
  virtual void SetFade(float fade) = 0;
  // Stops the fade and makes everything opaque.
  virtual void Reset() = 0;
  // Replaces a running fade. Nothing changes before the first update.
  virtual void StartFade(float from, float to, float duration, Engine::Action<> on_complete) = 0;
  // With `complete` it jumps to its end and calls back.
  virtual void StopFade(bool complete) = 0;
};

class PelkRendererFade : public Engine::Component, public IFade {
 public:
  // Setting the fade wipes their other overrides.
  Renderers meshRenderers;
  // These take it as their alpha.
  std::vector<Engine::Ref<Engine::SpriteRenderer>> spriteRenderers;

  float Fade() const override { return _fade; }
  void SetFade(float fade) override;
  void Reset() override;
  void StartFade(float from, float to, float duration, Engine::Action<> on_complete) override;
  void StopFade(bool complete) override;

 protected:
  void OnDestroy() override { StopFade(false); }

 private:
  float _fade = 1;
  Engine::Tween _tween;
};

class IFadeModifier {
 public:
  virtual ~IFadeModifier() = default;
  virtual float Fade() const = 0;
  virtual void SetFade(float fade) = 0;
};

class IFadeModifierProvider {
 public:
  virtual ~IFadeModifierProvider() = default;
  virtual std::shared_ptr<IFadeModifier> GetFadeModifier() const = 0;
};

// Overrides every material of its renderers. One that is added gets the fade when that is next set.
class RendererMaterialModifier : public IFadeModifier {
 public:
  float Fade() const override { return fade_; }
  void SetFade(float fade) override;

  void Add(Engine::Ref<Engine::Renderer> renderer);
  void AddRange(const Renderers& renderers);
  void ReplaceRange(Renderers renderers) { renderers_ = std::move(renderers); }
  void Remove(Engine::Ref<Engine::Renderer> renderer) { std::erase(renderers_, renderer); }
  void Clear() { renderers_.clear(); }

 private:
  Renderers renderers_;
  float fade_ = 1;
};

}  // namespace Match3::Mainland
