// Pictures that stand in text, such as emoji, found by index, name or code point.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/render/texture.h"

namespace Engine {

struct SpriteGlyph {
  PixelRect Area;      // In texels.
  float Height = 0;    // As set, in texels.
  float BearingY = 0;  // From the baseline up to its top.
};

struct SpriteCharacter {
  std::string Name;
  char32_t Unicode = 0;  // 0: none.
  SpriteGlyph Glyph;
};

class SpriteSheet : public Asset {
 public:
  // Refuses a glyph that is empty or lies outside the texture.
  SpriteSheet(std::shared_ptr<Texture2D> texture, std::vector<SpriteCharacter> characters);

  const std::shared_ptr<Texture2D>& Texture() const { return texture_; }
  const std::vector<SpriteCharacter>& Characters() const { return characters_; }
  // Null when there is none; the first of equals wins.
  const SpriteCharacter* FindByName(std::string_view name) const;
  const SpriteCharacter* FindByUnicode(char32_t code) const;

 private:
  std::shared_ptr<Texture2D> texture_;
  std::vector<SpriteCharacter> characters_;
  std::unordered_map<char32_t, size_t> by_unicode_;
};

}  // namespace Engine
