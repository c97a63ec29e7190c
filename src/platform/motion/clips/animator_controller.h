// The states of an Animator, and the transitions between them. It does not change once it is loaded, and loading has
// checked every name in it.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/motion/clips/animation_clip.h"

namespace Engine {

class Animator;

struct AnimatorStateInfo {
  // By the state's name, or by "layer.state".
  bool IsName(std::string_view name) const;

  std::string Name;
  std::string LayerName;
  // Plays so far: it goes on past 1, whether or not the clip loops.
  float NormalizedTime = 0;
  float Length = 0;
  bool Loop = false;
};

// Hears of a state's coming and going, in the animator's step. A controller names the subclass, which must be described
// with a constructor; the animators of one controller share the instance.
class StateBehaviour {
 public:
  virtual ~StateBehaviour() = default;
  // The old state's exit comes before the new state's entry.
  virtual void OnStateEnter(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int32_t /*layer*/) {}
  virtual void OnStateExit(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int32_t /*layer*/) {}
};

enum class ParameterType : int32_t { Float, Int, Bool, Trigger };
LUMO_ENUM_NAMES(ParameterType, Float, Int, Bool, Trigger)

struct AnimatorParameter {
  std::string Name;
  ParameterType Type = ParameterType::Float;
  double Default = 0;
};

enum class ConditionMode : int32_t { If, IfNot, Greater, Less, Equals, NotEqual };
LUMO_ENUM_NAMES(ConditionMode, If, IfNot, Greater, Less, Equals, NotEqual)

struct AnimatorCondition {
  bool HoldsFor(double value) const;

  std::string Parameter;
  ConditionMode Mode = ConditionMode::If;
  double Threshold = 0;
};

struct AnimatorTransition {
  std::string To;
  // All must hold. Taking the transition uses up the triggers among them.
  std::vector<AnimatorCondition> When;
  // The normalised time that the state must have reached; a looping state offers it once in each loop.
  std::optional<float> ExitTime;
  // Of the cross-fade, in seconds.
  float Duration = 0;
};

struct AnimatorState {
  // In seconds of the clip; 1 without one.
  float Length() const;
  bool Loops() const { return Clip && Clip->Loop; }

  std::string Name;
  std::shared_ptr<AnimationClip> Clip;
  float Speed = 1;
  std::vector<AnimatorTransition> Transitions;
  std::vector<std::string> Behaviours;
  std::vector<std::shared_ptr<StateBehaviour>> behaviours;  // Made from those names.
};

struct AnimatorLayer {
  // By its name, or by "layer.state". Null when there is none.
  const AnimatorState* FindState(std::string_view name) const;

  std::string Name = "Base Layer";
  // The first is where the layer starts.
  std::vector<AnimatorState> States;
  // Tried before the current state's own. One to the current state is taken only on a trigger.
  std::vector<AnimatorTransition> AnyState;
};

class AnimatorController : public Asset {
 public:
  // Raises FormatError for a name that is missing or used twice.
  AnimatorController(std::vector<AnimatorParameter> parameters, std::vector<AnimatorLayer> layers);

  const std::vector<AnimatorParameter>& Parameters() const { return parameters_; }
  std::optional<size_t> FindParameter(std::string_view name) const;
  // A later layer's values replace an earlier one's.
  const std::vector<AnimatorLayer>& Layers() const { return layers_; }
  // Each once, in the order of the states.
  std::vector<std::shared_ptr<AnimationClip>> AnimationClips() const;

 private:
  void Check(const AnimatorLayer& layer, const std::vector<AnimatorTransition>& transitions) const;

  std::vector<AnimatorParameter> parameters_;
  std::vector<AnimatorLayer> layers_;
};

}  // namespace Engine
