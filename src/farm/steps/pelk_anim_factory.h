// Plays, applies and undoes build steps, and keeps the instances of the templates that play them.
//
// Each template has a pool that only grows and hands out its oldest idle instance first. Nothing is reset on release.
#pragma once

#include <deque>
#include <map>

#include "animation/timeline/tl_node.h"
#include "farm/steps/pelk_build_step.h"
#include "farm/steps/template_parts.h"

namespace Match3::Mainland {

class PelkPropertyModifierFacade;

class PelkAnimFactory : public Engine::Component {
 public:
  static constexpr std::string_view PELK_MAGNIFY = "pelk_magnify";
  static constexpr std::string_view PELK_CLOUD = "pelk_cloud";
  static constexpr std::string_view PELK_BUILD = "pelk_build";
  static constexpr std::string_view PELK_POPUP = "pelk_popup";
  static constexpr std::string_view PELK_GROUND3 = "pelk_ground_3";
  static constexpr std::string_view PELK_GROUND4 = "pelk_ground_4";
  static constexpr std::string_view PELK_GROUND5 = "pelk_ground_5";
  static constexpr std::string_view kBuildEndParticle = "fx_building_appear";

  // Where idle instances wait.
  Engine::Ref<Engine::Transform> root;
  // Read once, when the component is created.
  std::shared_ptr<PelkAnimTemplates> animTemplates;

  // The one created last. Without it property changes are neither applied nor undone.
  static Engine::Ref<PelkAnimFactory> Instance();
  static void SetInstance(Engine::Ref<PelkAnimFactory> factory);

  // The nodes are not started. Null for a missing target, and for an action that plays nothing.
  Timeline::TlNodePtr CreateAnim(const PelkBuildStep& step);
  // A sequence; null when there are no steps.
  Timeline::TlNodePtr CreateAnim(StepList steps, bool include_build_end_particle);
  // Chooses its sprites now, so a target that is still hidden gets particles only on its `flashySprites`.
  Timeline::TlNodePtr CreateBuildEndParticle(StepList steps);

  static void ApplySteps(StepList steps);
  static void ApplyStep(StepPtr step);
  // Last first.
  static void ReverseSteps(StepList steps);
  static void ReverseStep(StepPtr step);
  static bool IsActionWillShow(PelkActions action);

  const std::shared_ptr<PelkPropertyModifierFacade>& PropertyModifier();

  // Empty, with an error line, when there is no such template.
  Engine::Ref<Engine::Animator> AcquireAnimator(const std::string& key);
  void ReleaseAnimator(const std::string& key, Engine::Ref<Engine::Animator> animator);
  // Empty when there is no such template.
  Engine::Ref<PelkParticle> AcquireParticle(const std::string& key);
  void ReleaseParticle(const std::string& key, Engine::Ref<PelkParticle> particle);

 protected:
  void OnCreate() override;

 private:
  template <class T>
  using Pools = std::map<std::string, std::deque<Engine::Ref<T>>>;

  // Empty when there is no such template.
  Engine::Ref<Engine::SceneObject> NewInstance(const std::string& key) const;

  std::map<std::string, Engine::Ref<Engine::SceneObject>> _map;
  Pools<Engine::Animator> _animators;
  Pools<PelkParticle> _particles;
  std::shared_ptr<PelkPropertyModifierFacade> _propertyModifier;
};

}  // namespace Match3::Mainland
