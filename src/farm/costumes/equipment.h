// The tools that a character holds only in some states of its animator.
#pragma once

#include <vector>

#include "platform/motion/clips/animator_controller.h"
#include "platform/scene/component.h"

namespace Match3::Mainland {

// On the animator's object.
class PelkRoleEquipments : public Engine::Component {
 public:
  struct AnimationUse {
    // "state" or "layer.state".
    std::string stateName;
    Engine::Ref<Engine::SceneObject> equipment;
  };

  // For the scripts.
  std::vector<Engine::Ref<Engine::SceneObject>> equipments;
  std::vector<std::shared_ptr<AnimationUse>> animationUses;

  // Shows what the state uses, and hides the rest.
  void OnAnimatorStateEnter(const Engine::AnimatorStateInfo& state);
  void OnAnimatorStateExit(const Engine::AnimatorStateInfo& /*state*/) { ShowOnly({}); }

 private:
  void ShowOnly(const std::vector<Engine::Ref<Engine::SceneObject>>& shown) const;
};

// On each state that uses a tool.
class PelkAnimatorUseEquipment : public Engine::StateBehaviour {
 public:
  void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int32_t layer) override;
  void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int32_t layer) override;
};

}  // namespace Match3::Mainland
