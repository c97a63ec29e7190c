/*
 * Gives the motion tests a scene fixture with the motion types registered, and a helper that makes
 * an object and returns its Transform.
 */
#pragma once

#include "platform/motion/motion_types.h"
#include "tests/support/scene/near.h"
#include "tests/support/scene/scene_test.h"

namespace Testing {

class MotionTest : public SceneTest {
 protected:
  MotionTest() : SceneTest({Engine::RegisterMotionTypes}) {}

  static Engine::Ref<Engine::Transform> NewTransform(std::string name = "Mover") {
    return Engine::SceneObject::Create(std::move(name))->GetTransform();
  }
};

}  // namespace Testing
