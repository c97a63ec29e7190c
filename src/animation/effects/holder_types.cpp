/*
 * Describes the atlas cache as a static class and the effect holders as classes with fields and
 * methods. It also teaches the reflection layer to convert AnyObject, which the `target` field of
 * ObjectKey needs. That specialisation has to stand before the registration that makes use of it.
 */
#include "animation/effects/atlas_cache.h"
#include "animation/effects/effect_holders.h"
#include "animation/effects/effects_types.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/reflect/describe.h"
#include "platform/render/sprite.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/asset.h"

namespace Engine {

// It passes for an Object, which in a scene file is a path, or "@location" of a template or of any asset.
template <>
struct Convert<Match3::AnyObject> {
  static constexpr bool kNullable = true;
  static const Type& GetType() { return ClassType<Object>(); }
  // Assets are picked out first, and IsObject guards the look at the type. Everything else, values
  // that are no objects included, is left to the conversion to an object reference.
  static Match3::AnyObject From(const Value& value) {
    if (value.IsObject() && value.GetType()->IsA(ClassType<Asset>())) return FromValue<std::shared_ptr<Asset>>(value);
    return FromValue<Ref<Object>>(value);
  }
  // Converts whichever alternative is held.
  static Value To(const Match3::AnyObject& object) {
    return std::visit([](const auto& held) { return ToValue(held); }, object);
  }
};

}  // namespace Engine

namespace Match3 {

using namespace Engine;

void RegisterEffectHolderTypes(TypeRegistry& types) {
  types.StaticClass("Match3.AtlasCache")
      .Static<&AtlasCache::LoadSprite>("LoadSprite")
      .Static<&AtlasCache::LoadSpriteArray>("LoadSpriteArray")
      .Static<&AtlasCache::GetPrefix>("GetPrefix")
      .Static<[](std::string_view path) -> std::pair<bool /*found*/, std::shared_ptr<Sprite> /*sprite*/> {
        // Scripts get a flag beside the sprite, so a miss comes back as false and null.
        const auto sprite = AtlasCache::QueryCache(path);
        return {sprite != nullptr, sprite};
      }>("QueryCache")
      .Static<&AtlasCache::LoadAtlas>("LoadAtlas");
  // Only the saved list is a field. The collected one is reached through AddParticle and Clear,
  // and a change to it shows in `particles` after Save.
  types.Class<EffectCollect, Component>("Match3.EffectCollect")
      .Field<&EffectCollect::particles>("particles")
      .Method<&EffectCollect::AddParticle>("AddParticle")
      .Method<&EffectCollect::Save>("Save")
      .Method<&EffectCollect::Clear>("Clear")
      .Method<&EffectCollect::SetRandom>("SetRandom");
  types.Class<EGTemplatePartCollector, Component>("Match3.EGTemplatePartCollector")
      .Field<&EGTemplatePartCollector::spritesArray>("spritesArray")
      .Method<&EGTemplatePartCollector::SetAllSprites>("SetAllSprites");
  // Unlike the components here, a key is a plain object, so it is given a constructor.
  types.Class<ObjectKey>("Match3.ObjectKey")
      .Constructor<>()
      .Field<&ObjectKey::target>("target")
      .Field<&ObjectKey::key>("key");
  types.Class<ObjectKeyList, Component>("Match3.ObjectKeyList").Field<&ObjectKeyList::list>("list");
}

}  // namespace Match3
