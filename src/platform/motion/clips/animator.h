// Plays the states of a controller on its object and those below it.
//
// A play or a cross-fade makes its state the current one at once; the objects follow in the next Animation phase. After
// it was disabled the animator starts again, at time 0 of its first states, unless it is told to play something else
// meanwhile or to keep its state; deactivating its object resets the parameters too. An unknown state or parameter is a
// warning.
#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/motion/clips/animator_controller.h"
#include "platform/motion/clips/clip_player.h"
#include "platform/ui/controls/transitions.h"

namespace Engine {

class Animator : public ClipPlayer, public StatePlayer {
 public:
  // The first layer that has the state.
  static constexpr int32_t kAnyLayer = -1;

  float Speed = 1;
  // While the animator is off, in place of starting again.
  bool KeepsState = false;

  const std::shared_ptr<AnimatorController>& Controller() const { return controller_; }
  void SetController(std::shared_ptr<AnimatorController> controller);

  // Without a time, a state that is current already goes on.
  void Play(std::string_view state, int32_t layer = kAnyLayer, std::optional<float> normalized_time = {});
  // Over that fraction of the new state's length. A current state goes on, unless it has played to its end.
  void CrossFade(std::string_view state, float normalized_duration, int32_t layer = kAnyLayer);
  void PlayControlState(std::string_view name) override;
  bool HasState(int32_t layer, std::string_view state) const;
  // Nameless without a controller.
  AnimatorStateInfo GetCurrentAnimatorStateInfo(int32_t layer = 0);
  bool IsInTransition(int32_t layer = 0);

  void SetFloat(std::string_view name, float value) { Set(name, value); }
  void SetInteger(std::string_view name, int32_t value) { Set(name, value); }
  void SetBool(std::string_view name, bool value) { Set(name, value); }
  void SetTrigger(std::string_view name) { Set(name, 1); }
  void ResetTrigger(std::string_view name) { Set(name, 0); }
  float GetFloat(std::string_view name) { return static_cast<float>(Get(name)); }
  int32_t GetInteger(std::string_view name);
  bool GetBool(std::string_view name) { return Get(name) != 0; }

  // Starts afresh, and looks the clips' objects up again: needed after one has been moved in below the animator.
  void Rebind();
  // One step of that length now, enabled or not.
  void Advance(float seconds) { Animate(seconds); }

 protected:
  void OnDisable() override;

 private:
  class LayerPlayer;
  struct Layers;

  const std::shared_ptr<Layers>& Running();
  // Null, with a warning, when there is no such state.
  std::pair<LayerPlayer*, const AnimatorState*> Locate(std::string_view state, int32_t layer);
  // The states that were entered are left, so that what they brought goes with them.
  void DropLayers();
  double* FindValue(std::string_view name);
  void Set(std::string_view name, double value);
  double Get(std::string_view name);
  const AnimatorTransition* TakeTransition(const LayerPlayer& layer);
  void Announce(LayerPlayer& layer, int32_t index);
  void Animate(float delta) override;

  std::shared_ptr<AnimatorController> controller_;
  std::vector<double> values_;  // Of the controller's parameters.
  // Replaced, never changed in size, so that a step can finish whatever its callbacks do.
  std::shared_ptr<Layers> layers_;
};

}  // namespace Engine
