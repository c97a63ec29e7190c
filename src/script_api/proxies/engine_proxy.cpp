/*
 * Carries out small engine operations for scripts: loading a sprite from a file, setting mask and
 * layout numbers, and playing particles.
 */
#include "script_api/proxies/engine_proxy.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/base/files.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/render/sprite.h"
#include "platform/render/texture.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/graphics/mask.h"
#include "platform/ui/layout/layout_element.h"

using namespace Engine;

namespace Match3::Lua::Proxy {

std::shared_ptr<Sprite> EngineProxy::SpriteFromFile(std::string_view path) {
  try {
    const auto texture = std::make_shared<Texture2D>(2, 2);
    if (!texture->LoadImage(Files::Read(path))) return nullptr;
    // Measured only after LoadImage, so that the sprite's rectangle covers the loaded picture and
    // not the 2 by 2 texture it began as.
    const Vector2 size = Vector2Int{texture->Width(), texture->Height()}.ToFloat();
    return std::make_shared<Sprite>(texture, Rect::FromMinMax({}, size));
  } catch (const std::exception&) {
    LumoKit::LumoLog::Exception(std::current_exception());
    return nullptr;
  }
}

void EngineProxy::RectMask2D_Padding(Ref<RectMask> mask, float left, float right, float top, float bottom) {
  // The stored order differs from the parameters': left 1, right 2, top 3 and bottom 4 are stored
  // as {1, 4, 2, 3}.
  if (mask) mask->Padding = {left, bottom, right, top};
}

void EngineProxy::RectMask2D_Softness(Ref<RectMask> mask, int32_t x, int32_t y) {
  // Negative values are raised to 0, so -3 and 5 give {0, 5}.
  if (mask) mask->Softness = {std::max(x, 0), std::max(y, 0)};
}

void EngineProxy::LayoutElement_SetPreferredWH(LayoutElement& element, float width, float height) {
  element.SetPreferredWidth(width);
  element.SetPreferredHeight(height);
}

void EngineProxy::Particle_Play(SceneObject& object, bool with_children) {
  if (const auto own = object.GetComponent<ParticleSystem>()) return own->Play(with_children);
  // Reached only when the object has no system of its own; with_children plays no part here.
  for (const auto system : object.GetComponentsInChildren<ParticleSystem>()) system->Play(true);
}

}  // namespace Match3::Lua::Proxy
