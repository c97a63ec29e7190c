/*
 * Turns build steps into timeline nodes, or applies and undoes them at once, by the rule that
 * RuleOf gives for each action. It also lends out template instances: acquiring takes the oldest
 * live one from the key's pool or else clones the template, and releasing moves it under the root
 * and queues it again. The key must be the same both times, since nothing here checks it. Cloning
 * works only after OnCreate has filled the name map.
 */
#include "farm/steps/pelk_anim_factory.h"

#include <algorithm>

#include "animation/timeline/tl_container.h"
#include "core/kit/logging/lumo_log.h"
#include "farm/copy_of.h"
#include "farm/materials/property_modifier.h"
#include "farm/nodes/particle_nodes.h"
#include "farm/steps/action_table.h"
#include "platform/motion/clips/animator.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using namespace Timeline;

struct FactoryInstance {
  Ref<PelkAnimFactory> factory;
};

// Sprites listed in the properties win, even on a hidden target. Without such a list a hidden
// target gives nothing, and an active one gives the renderers found below it.
std::vector<Ref<SpriteRenderer>> SpritesToFlash(const SceneObject& target) {
  const auto properties = target.GetComponent<PelkAnimProperties>();
  if (properties && !properties->flashySprites.empty()) return properties->flashySprites;
  if (!target.ActiveInHierarchy()) return {};
  return target.GetComponentsInChildren<SpriteRenderer>();
}

// Drops destroyed instances on the way. From a pool of a destroyed one, A and B, the first round
// reads an empty Ref and pops it, the second reads A and pops it, and B stays for the next caller.
template <class T>
Ref<T> TakeOldest(std::deque<Ref<T>>& pool) {
  Ref<T> instance;
  for (; !instance && !pool.empty(); pool.pop_front()) instance = pool.front();
  return instance;
}

// Out of the way, so that the clips find the target under that name.
void RetirePlaceholder(const Transform& instance) {
  // Stops at the first path that exists, so with both present only "hook/obj" is renamed and
  // hidden.
  for (const std::string_view path : {"hook/obj", "root/obj"}) {
    if (const Ref<Transform> placeholder = instance.Find(path)) {
      placeholder->GetObject().SetName("obj(original)");
      return placeholder->GetObject().SetActive(false);
    }
  }
}

// An instance without the component could never come back to a pool.
template <class T>
Ref<T> ComponentOrDiscard(Ref<SceneObject> instance) {
  const Ref<T> component = instance ? instance->GetComponent<T>() : nullptr;
  if (!component) DestroyImmediate(instance);
  return component;
}

}  // namespace

Ref<PelkAnimFactory> PelkAnimFactory::Instance() { return World::Get<FactoryInstance>().factory; }

void PelkAnimFactory::SetInstance(Ref<PelkAnimFactory> factory) { World::Get<FactoryInstance>().factory = factory; }

void PelkAnimFactory::OnCreate() {
  SetInstance(this);
  if (!animTemplates) return;
  for (const Ref<SceneObject> original : animTemplates->templates) {
    // Keyed by object name: of two templates with the same name, the later one in the list is
    // used.
    if (original) _map[original->Name()] = original;
  }
}

TlNodePtr PelkAnimFactory::CreateAnim(const PelkBuildStep& step) {
  return step.target ? RuleOf(step.action).play(step, *this) : nullptr;
}

TlNodePtr PelkAnimFactory::CreateAnim(StepList steps, bool include_build_end_particle) {
  if (!steps || steps->empty()) return nullptr;
  const auto sequence = std::make_shared<TlSequence>();
  for (const StepPtr& step : *steps) {
    // CreateAnim returns null for a step that plays nothing, such as None, so Add has to accept
    // null.
    if (step) sequence->Add(CreateAnim(*step));
  }
  if (include_build_end_particle) sequence->Add(CreateBuildEndParticle(steps));
  return sequence;
}

// Sprites are not made unique: two showing steps on one target list its sprites twice. The node is
// made even when no sprite was found.
TlNodePtr PelkAnimFactory::CreateBuildEndParticle(StepList steps) {
  if (!steps || steps->empty()) return nullptr;
  std::vector<Ref<SpriteRenderer>> sprites;
  for (const StepPtr& step : *steps) {
    const auto target = step && IsActionWillShow(step->action) ? step->target.As<SceneObject>() : nullptr;
    if (target) std::ranges::copy(SpritesToFlash(*target), std::back_inserter(sprites));
  }
  return std::make_shared<PelkAnimParticleList>(std::move(sprites), this, std::string(kBuildEndParticle));
}

void PelkAnimFactory::ApplySteps(StepList steps) { std::ranges::for_each(CopyOf(steps), ApplyStep); }

// Skips a target that is not a scene object, whereas ReverseStep passes it on and leaves the check
// to the rule.
void PelkAnimFactory::ApplyStep(StepPtr step) {
  if (const auto target = step ? step->target.As<SceneObject>() : nullptr) RuleOf(step->action).apply(*step, *target);
}

// Take Hide and then Show on one visible object. Backwards, Show is undone by switching it off,
// then Hide by switching it on, and it ends visible as it began. Forwards it would end hidden. The
// copy keeps the walk steady if a step's scripts change the list.
void PelkAnimFactory::ReverseSteps(StepList steps) {
  const std::vector<StepPtr> copy = CopyOf(steps);
  std::for_each(copy.rbegin(), copy.rend(), ReverseStep);
}

void PelkAnimFactory::ReverseStep(StepPtr step) {
  if (step) RuleOf(step->action).reverse(*step);
}

// Names the exceptions, so a number that is no action counts as showing, in line with the fallback
// of RuleOf.
bool PelkAnimFactory::IsActionWillShow(PelkActions action) {
  using enum PelkActions;
  return action != None && action != Hide && action != ParalCloud && action != DogActiveState;
}

// Made on the first call and then kept, so playing, applying and undoing through this factory
// share one modifier.
const std::shared_ptr<PelkPropertyModifierFacade>& PelkAnimFactory::PropertyModifier() {
  if (!_propertyModifier) _propertyModifier = std::make_shared<PelkPropertyModifierFacade>();
  return _propertyModifier;
}

// Also empty when the template was registered but has since been destroyed.
Ref<SceneObject> PelkAnimFactory::NewInstance(const std::string& key) const {
  const auto found = _map.find(key);
  return found != _map.end() && found->second ? Instantiate(found->second) : nullptr;
}

Ref<Animator> PelkAnimFactory::AcquireAnimator(const std::string& key) {
  if (const Ref<Animator> pooled = TakeOldest(_animators[key])) {
    // An animator can come back to the pool with its delayed switch-off still pending. Left alone,
    // that would disable it a few frames into its new use. Cancelling also sets the speed back to
    // 1.
    PelkDisableAnimator::Cancel(*pooled);
    return pooled;
  }
  const Ref<SceneObject> instance = NewInstance(key);
  if (instance) {
    RetirePlaceholder(instance->GetTransform());
  } else {
    LumoKit::LumoLog::Error("ovk/mainalnd/> AcquireAnimator: " + key + " not found");
  }
  return ComponentOrDiscard<Animator>(instance);
}

// The animator must be alive, as it is used without a test. Only its parent changes here.
void PelkAnimFactory::ReleaseAnimator(const std::string& key, Ref<Animator> animator) {
  animator->GetTransform().SetParent(root);
  _animators[key].push_back(animator);
}

// A new instance is stopped before it is handed out, so nothing plays until the caller starts it.
// A pooled one is returned just as it was released.
Ref<PelkParticle> PelkAnimFactory::AcquireParticle(const std::string& key) {
  if (const Ref<PelkParticle> pooled = TakeOldest(_particles[key])) return pooled;
  const auto particle = ComponentOrDiscard<PelkParticle>(NewInstance(key));
  if (particle) particle->Stop();
  return particle;
}

void PelkAnimFactory::ReleaseParticle(const std::string& key, Ref<PelkParticle> particle) {
  particle->GetTransform().SetParent(root);
  _particles[key].push_back(particle);
}

}  // namespace Match3::Mainland
