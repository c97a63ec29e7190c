/*
 * Answers sprite requests from a map of weak pointers that belongs to the world. A miss loads the
 * whole atlas, which enters all its sprites in the map, and then looks a second time.
 */
#include "animation/effects/atlas_cache.h"

#include "assets/asset_api.h"
#include "core/kit/logging/lumo_log.h"
#include "platform/base/ordered_map.h"
#include "platform/render/sprite.h"
#include "platform/scene/world.h"

namespace Match3 {

using namespace Engine;

using LumoKit::LumoLog;

namespace {

struct CacheState {
  OrderedMap<std::string, std::weak_ptr<Sprite>> sprites;
};

}  // namespace

std::shared_ptr<Sprite> AtlasCache::LoadSprite(const std::string& sprite_path) {
  const std::string atlas = GetPrefix(sprite_path).value_or("");
  // "star" and "|star" both end up here and are loaded under their full path.
  if (atlas.empty()) return Assets::AssetApi::Load<Sprite>(sprite_path);
  if (auto sprite = QueryCache(sprite_path)) return sprite;
  if (!LoadAtlas(atlas)) {
    LumoLog::ErrorFormat("load atlas error [{0}]", atlas);
    return nullptr;
  }
  // The map holds weak pointers only, so this finds the sprite just when something else has kept
  // it alive since LoadAtlas returned.
  auto sprite = QueryCache(sprite_path);
  if (!sprite) LumoLog::ErrorFormat("what happened to sprite[{0}] in atlas[{1}]", sprite_path, atlas);
  return sprite;
}

std::vector<std::shared_ptr<Sprite>> AtlasCache::LoadSpriteArray(const std::vector<std::string>& sprite_paths) {
  std::vector<std::shared_ptr<Sprite>> sprites;
  for (const std::string& path : sprite_paths) {
    if (auto sprite = LoadSprite(path)) {
      sprites.push_back(std::move(sprite));
    } else {
      LumoLog::WarningFormat("{0} load null sprite {1}", "LoadSpriteArray", path);
    }
  }
  return sprites;
}

std::optional<std::string> AtlasCache::GetPrefix(std::string_view sprite_path) {
  const size_t bar = sprite_path.find('|');
  if (bar == std::string_view::npos) return std::nullopt;
  return std::string(sprite_path.substr(0, bar));
}

std::shared_ptr<Sprite> AtlasCache::QueryCache(std::string_view sprite_path) {
  auto& sprites = World::Get<CacheState>().sprites;
  auto sprite = sprites.GetOr(sprite_path).lock();
  // Drops an entry whose sprite is gone; for an unknown path there is nothing to erase.
  if (!sprite) sprites.erase(sprite_path);
  return sprite;
}

bool AtlasCache::LoadAtlas(const std::string& atlas_path) {
  const auto parts = Assets::AssetApi::LoadAll(atlas_path, &ClassType<Sprite>());
  if (!parts) return false;
  for (const auto& part : *parts) {
    // The key has to equal the requested path: atlas "ui/a" and part "star" give "ui/a|star".
    World::Get<CacheState>().sprites[atlas_path + "|" + part->Name()] = std::dynamic_pointer_cast<Sprite>(part);
  }
  return true;
}

void AtlasCache::Forget() { World::Get<CacheState>().sprites.clear(); }

}  // namespace Match3
