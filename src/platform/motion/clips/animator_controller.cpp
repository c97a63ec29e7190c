/*
 * Builds the state machine that animators play and answers questions about its names and
 * conditions. The constructor makes every check: parameters first, then each layer's transitions
 * and states, which are looked up with the same functions that serve the animator later. It also
 * creates the state behaviours from their names. A name that passed can therefore be looked up
 * during play without a test for null.
 */
#include "platform/motion/clips/animator_controller.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/json_reader.h"
#include "platform/reflect/type_registry.h"

namespace Engine {
namespace {

// Takes "Run" or "Base Layer.Run". The length decides which form to test: 14 is 10 + 1 + 3, so the
// latter is compared in parts, without building a string.
bool NamesState(std::string_view name, std::string_view layer, std::string_view state) {
  if (name.size() != layer.size() + 1 + state.size()) return name == state;
  return name.starts_with(layer) && name[layer.size()] == '.' && name.ends_with(state);
}

std::shared_ptr<StateBehaviour> MakeBehaviour(const std::string& name) {
  std::vector<const Type*> candidates = Types().FindByLastName(name);
  // The type with exactly this name goes to the front and is preferred. Find may give null, which
  // the loop passes over.
  candidates.insert(candidates.begin(), Types().Find(name));
  for (const Type* type : candidates) {
    if (type && type->IsA(ClassType<StateBehaviour>()))
      return FromValue<std::shared_ptr<StateBehaviour>>(type->Create());
  }
  throw FormatError(Format("there is no state behaviour '{0}'", name));
}

}  // namespace

bool AnimatorStateInfo::IsName(std::string_view name) const {
  // The info given without a controller has an empty name, which would otherwise match an empty
  // argument.
  return !Name.empty() && NamesState(name, LayerName, Name);
}

bool AnimatorCondition::HoldsFor(double value) const {
  switch (Mode) {
    case ConditionMode::If: return value != 0;
    case ConditionMode::IfNot: return value == 0;
    case ConditionMode::Greater: return value > Threshold;
    case ConditionMode::Less: return value < Threshold;
    case ConditionMode::Equals: return value == Threshold;
    case ConditionMode::NotEqual: return value != Threshold;
  }
  return false;
}

float AnimatorState::Length() const {
  // A single pose counts as one frame, so that its normalised time moves.
  constexpr float kFrame = 1.0f / 60;
  // With a length of 1, normalised time is the same as seconds.
  if (!Clip) return 1;
  return Clip->Length() > 0 ? Clip->Length() : kFrame;
}

const AnimatorState* AnimatorLayer::FindState(std::string_view name) const {
  const auto found =
      std::ranges::find_if(States, [&](const auto& state) { return NamesState(name, Name, state.Name); });
  return found != States.end() ? &*found : nullptr;
}

AnimatorController::AnimatorController(std::vector<AnimatorParameter> parameters, std::vector<AnimatorLayer> layers)
    : parameters_(std::move(parameters)), layers_(std::move(layers)) {
  for (size_t i = 0; i < parameters_.size(); ++i) {
    const std::string& name = parameters_[i].Name;
    // FindParameter gives the first of that name, so a second one at index 2 finds, say, 0 and is
    // refused.
    if (FindParameter(name) != i) throw FormatError(Format("there are two parameters '{0}'", name));
  }
  for (AnimatorLayer& layer : layers_) {
    if (layer.States.empty()) throw FormatError(Format("the layer '{0}' has no states", layer.Name));
    ReadAt("AnyState", [&] { Check(layer, layer.AnyState); });
    for (AnimatorState& state : layer.States) {
      ReadAt(Format("state '{0}'", state.Name), [&] {
        // The same test for states, by address. It also refuses a state called "Base Layer.Run"
        // that comes after "Run" in the layer "Base Layer".
        if (state.Name.empty() || layer.FindState(state.Name) != &state)
          throw FormatError("it needs a name of its own");
        Check(layer, state.Transitions);
        // A clip shared by several states keeps the name of the first.
        if (state.Clip && state.Clip->Name().empty()) state.Clip->SetName(state.Name);
        for (const std::string& name : state.Behaviours) state.behaviours.push_back(MakeBehaviour(name));
      });
    }
  }
}

// Targets are looked up in the transition's own layer only. One with neither a condition nor an
// exit time is refused, as it would hold in every step.
void AnimatorController::Check(const AnimatorLayer& layer, const std::vector<AnimatorTransition>& transitions) const {
  for (const AnimatorTransition& transition : transitions) {
    if (!layer.FindState(transition.To)) throw FormatError(Format("there is no state '{0}'", transition.To));
    if (transition.When.empty() && !transition.ExitTime) {
      throw FormatError(Format("the transition to '{0}' needs When or ExitTime", transition.To));
    }
    for (const AnimatorCondition& condition : transition.When) {
      if (!FindParameter(condition.Parameter)) {
        throw FormatError(Format("there is no parameter '{0}'", condition.Parameter));
      }
    }
  }
}

// The index also serves for the animator's own list of values.
std::optional<size_t> AnimatorController::FindParameter(std::string_view name) const {
  const auto found = std::ranges::find(parameters_, name, &AnimatorParameter::Name);
  return found != parameters_.end() ? std::optional<size_t>(found - parameters_.begin()) : std::nullopt;
}

std::vector<std::shared_ptr<AnimationClip>> AnimatorController::AnimationClips() const {
  std::vector<std::shared_ptr<AnimationClip>> clips;
  for (const AnimatorLayer& layer : layers_) {
    for (const AnimatorState& state : layer.States) {
      // Compares pointers: two clips with equal contents are both listed.
      if (state.Clip && std::ranges::count(clips, state.Clip) == 0) clips.push_back(state.Clip);
    }
  }
  return clips;
}

}  // namespace Engine
