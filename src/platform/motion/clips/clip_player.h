// The base of the components that play clips: while enabled they are stepped in the Animation phase, after the scripts'
// Update and before their LateUpdate. An override of OnEnable must call this one.
#pragma once

#include <vector>

#include "platform/scene/component.h"

namespace Engine {

struct AnimationEvent;

class ClipPlayer : public Component {
 protected:
  // `delta` is scaled time.
  virtual void Animate(float delta) = 0;
  // An event that no component of the object takes is a warning.
  void Send(const std::vector<AnimationEvent>& events);

  void OnEnable() override;

 private:
  struct Roster;

  bool on_roster_ = false;
};

}  // namespace Engine
