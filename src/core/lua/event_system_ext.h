// What scripts poll about the primary pointer, which is the first finger or else the left mouse button, and about the
// object that the UI has selected.
#pragma once

#include <optional>
#include <string>

#include "platform/base/ref.h"
#include "platform/base/vector.h"

namespace Engine {
class SceneObject;
}

namespace LumoKit {

class EventSystemExt {
 public:
  // How far the pointer may stray between press and release.
  static constexpr float kTapMoveThresholdPx = 12;

  static bool TouchDown();
  static bool TouchUp();
  static Engine::Vector2 CurrentInputPos();
  // True in the frame that releases a tap. It watches the pointer only when it is read, so one caller reads it, once in
  // each frame.
  static bool IsTap();

  static Engine::Ref<Engine::SceneObject> CurrentSelectedGameObject();
  // Whether the selected object is that one; the OrItsChildren forms also accept one below it.
  static bool IsTouchOnName(std::optional<std::string_view> name);
  static bool IsTouchOnNameOrItsChildren(std::optional<std::string_view> name);
  static bool IsTouchOnObject(Engine::Ref<Engine::SceneObject> object);
  static bool IsTouchOnObjectOrItsChildren(Engine::Ref<Engine::SceneObject> object);
  // With the name's index in OptimizeLuaGC.
  static bool IsTouchOnName_NoGC(int32_t text_index);
  static bool IsTouchOnNameOrItsChildren_NoGC(int32_t text_index);
};

}  // namespace LumoKit
