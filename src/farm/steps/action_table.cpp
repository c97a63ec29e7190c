/*
 * Maps each build step action to three functions: one makes the timeline node that plays the step,
 * one puts the result in place at once, and one takes it back. RuleOf finds the row in kRules or
 * falls back to kUnknown, and PelkAnimFactory calls the column it needs. Template parameters fix a
 * row's template name, order or visibility at compile time, so one function can serve several
 * rows.
 */
#include "farm/steps/action_table.h"

#include <algorithm>

#include "animation/timeline/tl_leaves.h"
#include "farm/map/pelk_clouds.h"
#include "farm/materials/property_modifier.h"
#include "farm/nodes/cloud_nodes.h"
#include "farm/nodes/farm_leaves.h"
#include "farm/nodes/group_nodes.h"
#include "farm/nodes/holds.h"
#include "farm/nodes/show_nodes.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using namespace Timeline;
using Factory = PelkAnimFactory;
using Step = PelkBuildStep;

// Shared by the lists that Sprites and Children build.
constexpr float kListInterval = 0.1f;

// Stands where a template's name does, and means the step's own argument.
constexpr std::string_view kArg;
// Names for the bool template arguments below, so that a row of kRules can be read without looking
// up the parameter.
constexpr bool kInTurn = true, kTogether = false;
constexpr bool kShows = true, kHides = false;

std::string ArgOf(const Step& step) { return step.arg.value_or(""); }
// With PELK_POPUP the result is "pelk_popup" whatever the step's argument holds. With kArg, a step
// whose argument is "pelk_cloud" gives "pelk_cloud".
std::string TemplateOf(const Step& step, std::string_view name) {
  return name.empty() ? ArgOf(step) : std::string(name);
}

// Sets the active flag of the direct children only; deeper objects keep their own. Holds are ended
// before the first child is switched. Each child is tested in its turn, as switching an earlier
// one may have run a script that destroyed it.
void SetSubObjectActive(SceneObject& object, bool active) {
  EndHoldsBelow(object);
  for (const Ref<Transform> child : object.GetTransform().Children()) {
    if (child) child->GetObject().SetActive(active);
  }
}

// Replaces the colour outright. Earlier tints are not saved, so AllOff cannot bring them back.
void SetSubSpritesColor(const SceneObject& object, Color color) {
  for (const Ref<SpriteRenderer> sprite : object.GetComponentsInChildren<SpriteRenderer>(true)) sprite->Color = color;
}

namespace Play {

TlNodePtr Nothing(const Step&, Factory&) { return nullptr; }

template <bool kActive>
TlNodePtr Switch(const Step& step, Factory&) {
  return std::make_shared<TlActive>(kActive, step.target);
}

// The name is bound by reference, so it must be an object with static storage, such as kArg or one
// of the factory's constants. A string literal cannot stand here.
template <class Node, const std::string_view& kTemplate>
TlNodePtr One(const Step& step, Factory& factory) {
  return std::make_shared<Node>(step.target, factory, TemplateOf(step, kTemplate));
}

// Uses the name as it is, without TemplateOf, so kArg would not mean the step's argument here.
// Rows must give a real template name.
template <const std::string_view& kTemplate, bool kSequence>
TlNodePtr Group(const Step& step, Factory& factory) {
  return std::make_shared<PelkAnimGroup>(step.target, factory, std::string(kTemplate), kSequence, kShows);
}

// The template plays on the sprites below the target, where Children takes its first-level
// objects. This list can only show; hiding in parallel goes through Children.
template <const std::string_view& kTemplate>
TlNodePtr Sprites(const Step& step, Factory& factory) {
  const auto sprites = std::make_shared<SelectAllSprites>(AsSceneObject(step.target), true);
  return std::make_shared<PelkAnimList>(step.target, factory, TemplateOf(step, kTemplate), sprites, kListInterval,
                                        kShows);
}

template <bool kShow>
TlNodePtr Children(const Step& step, Factory& factory) {
  const auto children = std::make_shared<SelectLevel1Objects>(AsSceneObject(step.target));
  return std::make_shared<PelkAnimList>(step.target, factory, ArgOf(step), children, kListInterval, kShow);
}

// These nodes take the argument first and the target second, the reverse of the nodes made by One,
// and they need no factory.
template <class Node>
TlNodePtr Leaf(const Step& step, Factory&) {
  return std::make_shared<Node>(ArgOf(step), step.target);
}

TlNodePtr OwnAnimator(const Step& step, Factory&) {
  // Goes through Deref and not ArgOf, so a missing argument is not quietly turned into an empty
  // name.
  return std::make_shared<PelkAnimShowOneAnimator>(step.target, Deref(step.arg, "the argument of ItsAnimator"));
}

TlNodePtr Clouds(const Step& step, Factory&) { return std::make_shared<PelkAnimCloudsDisperse>(step.target); }

TlNodePtr Property(const Step& step, Factory& factory) {
  return factory.PropertyModifier()->Create(step.target, ArgOf(step));
}

}  // namespace Play

namespace Apply {

void Nothing(const Step&, SceneObject&) {}
void On(const Step&, SceneObject& target) { target.SetActive(true); }
void Off(const Step&, SceneObject& target) { target.SetActive(false); }
void ChildrenOff(const Step&, SceneObject& target) { SetSubObjectActive(target, false); }

// Each switch can run scripts that destroy the target. A plain reference does not turn empty as a
// Ref does, so IsAlive is asked again before each further step.
void AllOn(const Step&, SceneObject& target) {
  target.SetActive(true);
  if (target.IsAlive()) SetSubObjectActive(target, true);
  if (target.IsAlive()) SetSubSpritesColor(target, Color::White());
}

// Play is handed a factory, but the signatures of Apply and Undo have none, so both look up the
// current one and do nothing when there is none.
void Property(const Step& step, SceneObject& target) {
  if (const auto factory = Factory::Instance()) factory->PropertyModifier()->Apply(target, ArgOf(step));
}

}  // namespace Apply

namespace Undo {

void Nothing(const Step&) {}

template <bool kActive>
void Switch(const Step& step) {
  if (const auto target = AsSceneObject(step.target)) target->SetActive(kActive);
}
// Named for the state they leave behind: Hide is undone by On, Show by Off.
constexpr ActionRule::Reverse On = Switch<true>, Off = Switch<false>;

// Asks the Ref again after the first switch, because that may have destroyed the target.
void AllOff(const Step& step) {
  const auto target = step.target.As<SceneObject>();
  if (target) target->SetActive(false);
  if (target) SetSubObjectActive(*target, false);
}

void ChildrenOn(const Step& step) {
  if (const auto target = step.target.As<SceneObject>()) SetSubObjectActive(*target, true);
}

// The target may be an object that carries PelkClouds or the component itself. An object is
// switched on first, which takes back Apply::Off; a component is only reset.
void Clouds(const Step& step) {
  const auto target = step.target.As<SceneObject>();
  if (target) target->SetActive(true);
  if (const auto clouds = target ? target->GetComponent<PelkClouds>() : step.target.As<PelkClouds>()) clouds->Reset();
}

void Property(const Step& step) {
  if (const auto factory = Factory::Instance()) factory->PropertyModifier()->Reverse(step.target, ArgOf(step));
}

}  // namespace Undo

using enum PelkActions;

// Rows are found by their action, not by position, because the numbers have gaps: 12 is followed
// by 110. If an action had two rows, the first would win. The columns need not mirror each other:
// ShowPathOnce shows its target when played, while applying it changes nothing.
constexpr ActionRule kRules[] = {
    {None, Play::Nothing, Apply::Nothing, Undo::Nothing},
    {Hide, Play::Switch<false>, Apply::Off, Undo::On},
    {Show, Play::Switch<true>, Apply::On, Undo::Off},
    {Popup, Play::One<PelkAnimShowOne, Factory::PELK_POPUP>, Apply::On, Undo::Off},
    {Build, Play::One<PelkAnimShowOne, Factory::PELK_BUILD>, Apply::On, Undo::Off},
    {GroupCrops, Play::Group<Factory::PELK_MAGNIFY, kTogether>, Apply::On, Undo::Off},
    {GroupPopup, Play::Group<Factory::PELK_POPUP, kInTurn>, Apply::On, Undo::Off},
    {Ground3, Play::One<PelkAnimMask, Factory::PELK_GROUND3>, Apply::On, Undo::Off},
    {Ground4, Play::One<PelkAnimMask, Factory::PELK_GROUND4>, Apply::On, Undo::Off},
    {Ground5, Play::One<PelkAnimMask, Factory::PELK_GROUND5>, Apply::On, Undo::Off},
    {Magnify, Play::One<PelkAnimShowOne, Factory::PELK_MAGNIFY>, Apply::On, Undo::Off},
    {ParalCloud, Play::Clouds, Apply::Off, Undo::Clouds},
    {PropertyModify, Play::Property, Apply::Property, Undo::Property},
    {ParalPopup100, Play::Sprites<Factory::PELK_POPUP>, Apply::AllOn, Undo::AllOff},
    {ParalMagnify100, Play::Sprites<Factory::PELK_MAGNIFY>, Apply::AllOn, Undo::AllOff},
    {AloneArg, Play::One<PelkAnimShowOne, kArg>, Apply::On, Undo::Off},
    {AloneHideArg, Play::One<PelkAnimHideOne, kArg>, Apply::Off, Undo::On},
    {ParalArg, Play::Sprites<kArg>, Apply::AllOn, Undo::AllOff},
    {ParalHideArg, Play::Children<kHides>, Apply::ChildrenOff, Undo::ChildrenOn},
    {AloneObjectArg, Play::One<PelkAnimShowObject, kArg>, Apply::On, Undo::Off},
    {ParalObjectArg, Play::Children<kShows>, Apply::On, Undo::Off},
    {ItsAnimator, Play::OwnAnimator, Apply::On, Undo::Off},
    {PlayAnimation, Play::Leaf<TlPlayAnimation>, Apply::On, Undo::Off},
    {FadeIn, Play::Leaf<TlFadeIn>, Apply::On, Undo::Off},
    {FadeOut, Play::Leaf<TlFadeOut>, Apply::On, Undo::Off},
    {ShowPathOnce, Play::Switch<true>, Apply::Nothing, Undo::Off},
    {ApplyPath, Play::Switch<true>, Apply::On, Undo::Off},
    {DogActiveState, Play::Nothing, Apply::Nothing, Undo::Nothing},
};
// Carries the action None but is not None's row, which does nothing in all three columns. The
// number 13, for example, ends up here and is applied with On.
constexpr ActionRule kUnknown{None, Play::Nothing, Apply::On, Undo::Off};

}  // namespace

// The rows are constants that live as long as the program, so callers may keep the reference.
const ActionRule& RuleOf(PelkActions action) {
  const auto found = std::ranges::find(kRules, action, &ActionRule::action);
  return found != std::end(kRules) ? *found : kUnknown;
}

}  // namespace Match3::Mainland
