// Farm objects that answer a click of PelkFacade::RaycastClickable. Each needs a 2D collider on its object.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "animation/timeline/tl_system.h"
#include "platform/scene/component.h"

namespace Engine {
class Animator;
class ParticleSystem;
}  // namespace Engine

namespace Match3::Mainland {

class PelkClickableBase : public Engine::Component {
 public:
  // On the farm's timeline, from the component's creation; its nodes stop when the component is destroyed.
  std::shared_ptr<Timeline::TlScope> Scope;

  virtual void OnClick();

 protected:
  void OnCreate() override;
  void OnDestroy() override;
};

// A click switches each of its things over. Empty entries are skipped.
class PelkClickActive : public PelkClickableBase {
 public:
  std::vector<Engine::Ref<Engine::SceneObject>> objects;
  std::vector<Engine::Ref<Engine::ParticleSystem>> particleSystems;
  std::vector<Engine::Ref<Engine::Component>> components;

  void OnClick() override;
};

// A click plays one state and then disables the animator. A click during the play is ignored.
class PelkPlayRootAnimator : public PelkClickableBase {
 public:
  Engine::Ref<Engine::Animator> animator;
  std::string animName;

  void OnClick() override;
};

}  // namespace Match3::Mainland
