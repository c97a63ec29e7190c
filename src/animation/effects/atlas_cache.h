// Sprites by "atlas|name". The first request for an atlas loads all its sprites, and later ones are answered from
// memory. The cache keeps no sprite alive: the asset system owns them.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Sprite;
}

namespace Match3 {

class AtlasCache {
 public:
  // A path without an atlas is loaded as a sprite of its own. Null, with an error line, when the atlas or its sprite
  // is missing.
  static std::shared_ptr<Engine::Sprite> LoadSprite(const std::string& sprite_path);
  // Leaves out what is missing, with a warning.
  static std::vector<std::shared_ptr<Engine::Sprite>> LoadSpriteArray(const std::vector<std::string>& sprite_paths);
  // What stands before the first "|"; nothing when there is none.
  static std::optional<std::string> GetPrefix(std::string_view sprite_path);
  // Null unless the sprite is in the cache and still exists.
  static std::shared_ptr<Engine::Sprite> QueryCache(std::string_view sprite_path);
  // False when the asset is missing; one without sprites is no failure.
  static bool LoadAtlas(const std::string& atlas_path);
  // For a soft restart: an object that stays may hold a sprite of the old revision.
  static void Forget();
};

}  // namespace Match3
