/*
 * Plays a controller's state machine: each layer's time moves on, transitions are taken, and the
 * layers' clips are blended into one pose for the objects. Play and CrossFade only change a
 * LayerPlayer; Animate does the rest, layer by layer: a held-back exit or an advance, then a
 * transition, then the news to the state behaviours. The pose is written after the last layer, and
 * the clips' events go out after that. Running() builds the layers when they are first needed and
 * DropLayers() ends them. Behaviours may call back into the animator, so state is copied or
 * cleared before they are called.
 */
#include "platform/motion/clips/animator.h"

#include <algorithm>
#include <cmath>

#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/motion/clips/pose.h"
#include "platform/motion/playhead.h"
#include "platform/scene/scene_object.h"

namespace Engine {

// One layer at play: its current state, and the one that is fading out under it.
class Animator::LayerPlayer {
 public:
  // A state and its playhead. A null state stands for no play at all, and then the methods here
  // must not be called.
  struct Play {
    double NormalizedTime() const { return playhead.Time() / state->Length(); }
    float ShownTime(bool ends = false) const { return playhead.ShownTime(state->Length(), state->Loops() && !ends); }
    std::vector<AnimationEvent> Advance(float delta) {
      static const std::vector<AnimationEvent> none;
      return playhead.Advance(delta * state->Speed, state->Length(), state->Loops(),
                              state->Clip ? state->Clip->Events() : none);
    }

    const AnimatorState* state = nullptr;
    Playhead playhead;
  };

  explicit LayerPlayer(const AnimatorLayer& layer) : layer(layer), current{&layer.States.front()} {}

  // The old state is copied to `left` and `fading_` before `current` is overwritten. With an entry
  // still pending, `left` stays as it is: going from A to B to C between two steps tells of A's
  // exit and C's entry, and B is never heard of. A fade that was under way is cut short, since
  // only one state can fade out.
  void Enter(const AnimatorState& state, float normalized_time, float fade_seconds) {
    if (!entry_pending) left = current;
    entry_pending = true;
    due = nullptr;
    fading_ = fade_seconds > 0 ? current : Play{};
    fade_length_ = fade_seconds;
    fade_time_ = 0;
    current = {&state, Playhead(normalized_time * state.Length())};
    time_before_ = current.NormalizedTime();
  }

  std::vector<AnimationEvent> Advance(float delta) {
    // The fade runs in the animator's time, not the state's, and forwards even when the delta is
    // negative.
    fade_time_ += std::abs(delta);
    if (fade_time_ >= fade_length_) fading_ = {};
    // The events of the state that fades out are dropped.
    if (IsFading()) fading_.Advance(delta);
    time_before_ = current.NormalizedTime();
    return current.Advance(delta);
  }

  // A state that does not loop stays past its exit time once it is there. A looping one must cross
  // it in this step: with 0.75, going from 1.7 to 1.8 counts, as floor(1.05) is above floor(0.95),
  // but going on from 1.8 to 1.9 does not.
  bool Reached(float exit_time) const {
    const double now = current.NormalizedTime();
    if (now < exit_time) return false;
    return !current.state->Loops() || std::floor(now - exit_time) > std::floor(time_before_ - exit_time);
  }

  // Not when its exit is due.
  bool StaysIn(const AnimatorState& state) const { return &state == current.state && !due; }

  // In this step.
  bool Ends() const { return time_before_ < 1 && current.NormalizedTime() >= 1; }

  // The two weights add up to 1: 0.1 s into a fade of 0.4 s the new state has 0.25 and the old one
  // 0.75. While an exit is due, the time is asked for as if the clip did not loop, so that its end
  // is shown and not its start.
  void AddTo(Pose& pose) const {
    const float weight = IsFading() ? fade_time_ / fade_length_ : 1;
    if (IsFading()) pose.Add(fading_.state->Clip, fading_.ShownTime(), 1 - weight);
    pose.Add(current.state->Clip, current.ShownTime(due != nullptr), weight);
  }

  bool IsFading() const { return fading_.state != nullptr; }

  AnimatorStateInfo InfoOf(const Play& play) const {
    const AnimatorState& state = *play.state;
    return {state.Name, layer.Name, static_cast<float>(play.NormalizedTime()), state.Length(), state.Loops()};
  }

  template <class Notice>
  void Tell(Animator& animator, const Play& play, Notice notice, int32_t index) const {
    // Nothing was left when a layer enters its first state.
    if (!play.state) return;
    for (const auto& behaviour : play.state->behaviours) {
      // Asked again for each behaviour, because the one before may have destroyed the animator.
      if (animator.IsAlive()) CatchAndLog([&] { (*behaviour.*notice)(animator, InfoOf(play), index); });
    }
  }

  // Refers into the controller, which must be kept alive for as long as the player is used.
  const AnimatorLayer& layer;
  Play current;
  // An exit at the end, which waits for the next step: nobody else would see that the state has ended.
  const AnimatorTransition* due = nullptr;
  // What the state behaviours have yet to hear of.
  Play left;
  // True from the start, with `left` empty, so that the first step announces the first state.
  bool entry_pending = true;

 private:
  Play fading_;
  float fade_time_ = 0;
  float fade_length_ = 0;
  double time_before_ = 0;
};

// The layers, and the one pose that they make together.
struct Animator::Layers {
  void Show() {
    for (const LayerPlayer& player : players) {
      if (&player != &players.front()) pose.NextLayer();
      player.AddTo(pose);
    }
    pose.Write();
  }

  std::vector<LayerPlayer> players;
  Pose pose;
};

void Animator::SetController(std::shared_ptr<AnimatorController> controller) {
  // The old layers go while the controller that their states belong to is still held.
  DropLayers();
  controller_ = std::move(controller);
  Rebind();
}

void Animator::Rebind() {
  DropLayers();
  values_.clear();
  if (!controller_) return;
  // Keeps the order of Parameters(), since FindValue uses the same index for both.
  for (const AnimatorParameter& parameter : controller_->Parameters()) values_.push_back(parameter.Default);
}

void Animator::DropLayers() {
  const std::shared_ptr<AnimatorController> controller = controller_;
  // Taken out of the member first, so that an exit callback which drops the layers again does not
  // tell of the same exits twice.
  const std::shared_ptr<Layers> layers = std::exchange(layers_, nullptr);
  for (int32_t i = 0; layers && i < std::ssize(layers->players); ++i) {
    LayerPlayer& layer = layers->players[i];
    // While an entry is pending, the behaviours know only of the state in `left`, so that is the
    // one to exit.
    layer.Tell(*this, layer.entry_pending ? layer.left : layer.current, &StateBehaviour::OnStateExit, i);
  }
}

void Animator::OnDisable() {
  if (KeepsState) return;
  DropLayers();
  if (!GetObject().ActiveInHierarchy()) Rebind();
}

// Without a controller there are layers too, but with no players. The result refers to the member,
// so a caller that runs callbacks must copy it.
const std::shared_ptr<Animator::Layers>& Animator::Running() {
  if (layers_) return layers_;
  layers_ = std::make_shared<Layers>(Layers{{}, Pose(GetObject(), true)});
  if (controller_) {
    for (const AnimatorLayer& layer : controller_->Layers()) layers_->players.emplace_back(layer);
  }
  return layers_;
}

std::pair<Animator::LayerPlayer*, const AnimatorState*> Animator::Locate(std::string_view state, int32_t layer) {
  int32_t index = 0;
  for (LayerPlayer& player : Running()->players) {
    // The index also counts the layers that are passed over.
    if (index++ != layer && layer != kAnyLayer) continue;
    if (const AnimatorState* found = player.layer.FindState(state)) return {&player, found};
  }
  Log::Warning(Format("The animator of '{0}' has no state '{1}'", Name(), state));
  return {};
}

// Given a time, even the current state is entered anew. There is no fade.
void Animator::Play(std::string_view state, int32_t layer, std::optional<float> normalized_time) {
  const auto [player, found] = Locate(state, layer);
  if (found && (normalized_time || !player->StaysIn(*found))) player->Enter(*found, normalized_time.value_or(0), 0);
}

void Animator::CrossFade(std::string_view state, float normalized_duration, int32_t layer) {
  const auto [player, found] = Locate(state, layer);
  if (!found) return;
  if (player->StaysIn(*found) && (found->Loops() || player->current.NormalizedTime() < 1)) return;
  // A fraction of 0.25 and a state of 2 s give a fade of 0.5 s.
  player->Enter(*found, 0, normalized_duration * found->Length());
}

void Animator::PlayControlState(std::string_view name) {
  // Asks first, because Play would warn of a missing state.
  if (HasState(kAnyLayer, name)) Play(name);
}

// Looks in the controller itself, so that asking does not start the layers.
bool Animator::HasState(int32_t layer, std::string_view state) const {
  int32_t index = 0;
  return controller_ && std::ranges::any_of(controller_->Layers(), [&](const AnimatorLayer& candidate) {
           return (index++ == layer || layer == kAnyLayer) && candidate.FindState(state);
         });
}

AnimatorStateInfo Animator::GetCurrentAnimatorStateInfo(int32_t layer) {
  if (!controller_) return {};
  const LayerPlayer& player = At(Running()->players, layer);
  return player.InfoOf(player.current);
}

bool Animator::IsInTransition(int32_t layer) { return controller_ && At(Running()->players, layer).IsFading(); }

double* Animator::FindValue(std::string_view name) {
  if (const auto index = controller_ ? controller_->FindParameter(name) : std::nullopt) return &values_[*index];
  Log::Warning(Format("The animator of '{0}' has no parameter '{1}'", Name(), name));
  return nullptr;
}

void Animator::Set(std::string_view name, double value) {
  if (double* stored = FindValue(name)) *stored = value;
}

double Animator::Get(std::string_view name) {
  const double* stored = FindValue(name);
  return stored ? *stored : 0;
}

int32_t Animator::GetInteger(std::string_view name) {
  const double value = Get(name);
  // NaN fails both comparisons and gives 0, as does a value out of range, for which the cast would
  // be undefined. Fractions are cut off: 2.9 gives 2.
  return value >= INT32_MIN && value <= INT32_MAX ? static_cast<int32_t>(value) : 0;
}

// The first transition that fits wins. Triggers are reset only when theirs is taken; until then
// they stay set for a later step.
const AnimatorTransition* Animator::TakeTransition(const LayerPlayer& layer) {
  const auto holds = [&](const AnimatorCondition& condition) { return condition.HoldsFor(Get(condition.Parameter)); };
  const auto is_trigger = [&](const AnimatorCondition& condition) {
    return controller_->Parameters()[*controller_->FindParameter(condition.Parameter)].Type == ParameterType::Trigger;
  };
  for (const auto* transitions : {&layer.layer.AnyState, &layer.current.state->Transitions}) {
    for (const AnimatorTransition& transition : *transitions) {
      if (transition.ExitTime && !layer.Reached(*transition.ExitTime)) continue;
      if (!std::ranges::all_of(transition.When, holds)) continue;
      // Without this, an AnyState transition on a switch that stays on would restart its own
      // target in each step. A trigger is used up, so it may restart the state.
      const bool idles = transitions == &layer.layer.AnyState && std::ranges::none_of(transition.When, is_trigger) &&
                         layer.layer.FindState(transition.To) == layer.current.state;
      if (idles) continue;
      for (const AnimatorCondition& condition : transition.When) {
        if (is_trigger(condition)) ResetTrigger(condition.Parameter);
      }
      return &transition;
    }
  }
  return nullptr;
}

void Animator::Announce(LayerPlayer& layer, int32_t index) {
  // Cleared before the callbacks, so that a Play from one of them is pending again and is
  // announced in the next step.
  if (!std::exchange(layer.entry_pending, false)) return;
  // A copy, because the exit callback may make another state current.
  const LayerPlayer::Play entered = layer.current;
  layer.Tell(*this, std::exchange(layer.left, {}), &StateBehaviour::OnStateExit, index);
  layer.Tell(*this, entered, &StateBehaviour::OnStateEnter, index);
}

void Animator::Animate(float delta) {
  // These two copies keep the states and players alive if a callback replaces the controller or
  // the layers.
  const std::shared_ptr<AnimatorController> controller = controller_;
  const std::shared_ptr<Layers> layers = Running();
  const auto still_running = [&] { return IsAlive() && layers == layers_; };
  std::vector<AnimationEvent> events;
  for (size_t i = 0; i < layers->players.size() && still_running(); ++i) {
    LayerPlayer& layer = layers->players[i];
    // An exit held back by the last step takes the place of this step's advance.
    const AnimatorTransition* transition = std::exchange(layer.due, nullptr);
    if (!transition) {
      std::ranges::move(layer.Advance(delta * Speed), std::back_inserter(events));
      transition = TakeTransition(layer);
      // With an exit time of 1, a first play going from 0.98 to 1.03 is still current after this
      // step, and the next state is entered in the following one. In later loops Ends() is false,
      // and the exit is taken at once.
      if (transition && transition->ExitTime >= 1 && layer.Ends()) layer.due = std::exchange(transition, nullptr);
    }
    if (transition) layer.Enter(*layer.layer.FindState(transition->To), 0, transition->Duration);
    Announce(layer, static_cast<int32_t>(i));
  }
  if (still_running()) layers->Show();
  // Sent last, so that the receivers find the objects in their new pose.
  Send(events);
}

}  // namespace Engine
