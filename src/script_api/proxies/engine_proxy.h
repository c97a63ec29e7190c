// Engine operations for the scripts that take plain numbers. To the scripts the class also has short names for a part
// of UPerf, and the methods of an object's particle system; uperf_types.cpp lists them.
#pragma once

#include <memory>
#include <string_view>

#include "platform/base/ref.h"

namespace Engine {
class LayoutElement;
class RectMask;
class SceneObject;
class Sprite;
}  // namespace Engine

namespace Match3::Lua::Proxy {

class EngineProxy {
 public:
  // Null for a file that is no PNG or JPEG picture, and, with a log line, for one that cannot be read.
  static std::shared_ptr<Engine::Sprite> SpriteFromFile(std::string_view path);

  // Both do nothing without a mask.
  static void RectMask2D_Padding(Engine::Ref<Engine::RectMask> mask, float left, float right, float top, float bottom);
  static void RectMask2D_Softness(Engine::Ref<Engine::RectMask> mask, int32_t x, int32_t y);
  static void LayoutElement_SetPreferredWH(Engine::LayoutElement& element, float width, float height);

  // The object's own particle system, or else all those below it.
  static void Particle_Play(Engine::SceneObject& object, bool with_children);
};

}  // namespace Match3::Lua::Proxy
