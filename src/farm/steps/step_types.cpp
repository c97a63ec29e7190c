/*
 * Describes the build step types to the reflection registry, under the names by which the registry
 * knows them. The template asset and the helper components come first, then the action enum, the
 * step and the factory. RegisterStepTypes is the way in and runs both halves. Small free functions
 * stand in for the factory's overloads of CreateAnim.
 */
#include "farm/farm_types.h"
#include "farm/materials/property_modifier.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/reflect/describe.h"
#include "platform/render/importers.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using Timeline::TlNodePtr;

// CreateAnim is overloaded, so its bare address is ambiguous as a template argument. A free
// function that takes the factory first gives each overload an address of its own.
TlNodePtr CreateForStep(PelkAnimFactory& factory, const PelkBuildStep& step) { return factory.CreateAnim(step); }

TlNodePtr CreateForSteps(PelkAnimFactory& factory, StepList steps, bool include_build_end_particle) {
  return factory.CreateAnim(std::move(steps), include_build_end_particle);
}

// Builds a step on the spot, with num left at 0. That step is gone once the call returns, which
// works because the Play functions hand its target and argument to their nodes and never the step
// itself.
TlNodePtr CreateForTarget(PelkAnimFactory& factory, Ref<Object> target, PelkActions action,
                          std::optional<std::string> arg) {
  return factory.CreateAnim({target, action, std::move(arg)});
}

void RegisterTemplateParts(TypeRegistry& types) {
  // The importer ties the ending ".anims.json" to this asset type.
  types.Class<PelkAnimTemplates, Asset>("Match3.Mainland.PelkAnimTemplates")
      .With(Importer{{".anims.json"}, &ImportDescribed<PelkAnimTemplates>})
      .Constructor<>()
      .Field<&PelkAnimTemplates::templates>("templates");
  types.Class<PelkAnimProperties, Component>("Match3.Mainland.PelkAnimProperties")
      .Field<&PelkAnimProperties::animator>("animator")
      .Field<&PelkAnimProperties::spriteMaskInteraction>("spriteMaskInteraction")
      .Field<&PelkAnimProperties::flashySprites>("flashySprites")
      .Property<&PelkAnimProperties::ShouldChangeSpriteMaskInteraction>("shouldChangeSpriteMaskInteraction");
  // The list `_particles` may be left empty: Particles() then fills it from the children on first
  // use, and Play, Stop and IsOver all go through it.
  types.Class<PelkParticle, Component>("Match3.Mainland.PelkParticle")
      .Field<&PelkParticle::_particles>("_particles")
      .HostOnly()
      .Property<&PelkParticle::Particles>("Particles")
      .Property<&PelkParticle::Particle>("Particle")
      .Property<&PelkParticle::ParticlesCount>("ParticlesCount")
      .Property<&PelkParticle::IsSingle>("IsSingle")
      .Method<&PelkParticle::Play>("Play")
      .Method<&PelkParticle::Stop>("Stop")
      .Method<&PelkParticle::IsOver>("IsOver");
  // Schedule and Cancel are not registered. The registered method works on the component's own
  // object, and if that has no animator the component merely removes itself in the end.
  types.Class<PelkDisableAnimator, Component>("Match3.Mainland.PelkDisableAnimator")
      .Method<&PelkDisableAnimator::StartCoroutineDisableNextFrame>("StartCoroutineDisableNextFrame");
  types.Class<PelkEnable, Component>("Match3.Mainland.PelkEnable");
}

void RegisterFactory(TypeRegistry& types) {
  // A new action needs its number in the enum, its name in LUMO_ENUM_NAMES and a row in kRules.
  // Without the row it would fall back to kUnknown.
  types.Enum<PelkActions>("Match3.Mainland.PelkActions");
  // A freshly constructed step has no target, the action None and no argument, so it does nothing
  // until it is filled in.
  types.Class<PelkBuildStep>("Match3.Mainland.PelkBuildStep")
      .Constructor<>()
      .Field<&PelkBuildStep::target>("target")
      .Field<&PelkBuildStep::action>("action")
      .Field<&PelkBuildStep::arg>("arg")
      .Field<&PelkBuildStep::num>("num");
  // The template names are constants, not functions, so each is wrapped in a lambda to serve as a
  // getter. `_instance` has a setter as well, so the current factory can be replaced through the
  // registry. The three CreateAnim entries share a name and differ only in their parameters: a
  // step; a list and a flag; or a target, an action and an argument.
  types.Class<PelkAnimFactory, Component>("Match3.Mainland.PelkAnimFactory")
      .StaticProperty<[] { return PelkAnimFactory::PELK_MAGNIFY; }>("PELK_MAGNIFY")
      .StaticProperty<[] { return PelkAnimFactory::PELK_CLOUD; }>("PELK_CLOUD")
      .StaticProperty<[] { return PelkAnimFactory::PELK_BUILD; }>("PELK_BUILD")
      .StaticProperty<[] { return PelkAnimFactory::PELK_POPUP; }>("PELK_POPUP")
      .StaticProperty<[] { return PelkAnimFactory::PELK_GROUND3; }>("PELK_GROUND3")
      .StaticProperty<[] { return PelkAnimFactory::PELK_GROUND4; }>("PELK_GROUND4")
      .StaticProperty<[] { return PelkAnimFactory::PELK_GROUND5; }>("PELK_GROUND5")
      .StaticProperty<&PelkAnimFactory::Instance, &PelkAnimFactory::SetInstance>("_instance")
      .Field<&PelkAnimFactory::root>("root")
      .Field<&PelkAnimFactory::animTemplates>("animTemplates")
      .Property<&PelkAnimFactory::PropertyModifier>("PropertyModifier")
      .Method<&CreateForStep>("CreateAnim")
      .Method<&CreateForSteps>("CreateAnim")
      .Method<&CreateForTarget>("CreateAnim")
      .Method<&PelkAnimFactory::CreateBuildEndParticle>("CreateBuildEndParticle")
      .Method<&PelkAnimFactory::AcquireAnimator>("AcquireAnimator")
      .Method<&PelkAnimFactory::ReleaseAnimator>("ReleaseAnimator")
      .Method<&PelkAnimFactory::AcquireParticle>("AcquireParticle")
      .Method<&PelkAnimFactory::ReleaseParticle>("ReleaseParticle")
      .Static<&PelkAnimFactory::ApplySteps>("ApplySteps")
      .Static<&PelkAnimFactory::ApplyStep>("ApplyStep")
      .Static<&PelkAnimFactory::ReverseSteps>("ReverseSteps")
      .Static<&PelkAnimFactory::ReverseStep>("ReverseStep")
      .Static<&PelkAnimFactory::IsActionWillShow>("IsActionWillShow");
}

}  // namespace

// The factory's fields and methods use PelkAnimTemplates and PelkParticle, which the first call
// registers.
void RegisterStepTypes(TypeRegistry& types) {
  RegisterTemplateParts(types);
  RegisterFactory(types);
}

}  // namespace Match3::Mainland
