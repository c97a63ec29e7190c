// Two components that switch their object's first child off when the object gets somewhere in its parent's space.
#pragma once

#include "platform/base/vector.h"
#include "platform/scene/component.h"

namespace Match3 {

// Moves at an even speed, and switches the child off in every frame in which it is at the target.
class TranslateTo : public Engine::Component {
 public:
  Engine::Vector3 TargetPosition;
  float Speed = 1;

 private:
  void Update() override;
};

// Switches the child off outside the bounds; a bound of 0 is none. A horizontal bound logs an error line in each frame.
class ActiveRange : public Engine::Component {
 public:
  float XLeft = 0;
  float XRight = 0;
  float YTop = 0;
  float YBottom = 0;

 private:
  void Update() override;
};

}  // namespace Match3
