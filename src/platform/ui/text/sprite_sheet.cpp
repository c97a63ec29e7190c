/*
 * Checks each sprite's area against the texture once, on construction, and afterwards only looks
 * sprites up. Names are searched in order, while code points go through a map of indexes into the
 * list, which stays as it was built.
 */
#include "platform/ui/text/sprite_sheet.h"

#include <algorithm>

#include "platform/base/checked.h"

namespace Engine {

SpriteSheet::SpriteSheet(std::shared_ptr<Texture2D> texture, std::vector<SpriteCharacter> characters)
    : texture_(std::move(texture)), characters_(std::move(characters)) {
  const Texture2D& picture = Deref(texture_, "the sheet's texture");
  for (size_t index = 0; const SpriteCharacter& character : characters_) {
    const PixelRect area = character.Glyph.Area;
    // Compares with the room that is left instead of adding, so a huge width can't overflow: at x
    // 48 in a texture 64 wide, 16 is the most that fits.
    if (area.IsEmpty() || area.x < 0 || area.y < 0 || area.width > picture.Width() - area.x ||
        area.height > picture.Height() - area.y) {
      throw ArgumentError("The sprite '" + character.Name + "' does not lie inside the sheet's texture");
    }
    // try_emplace keeps the entry that is there, so the first sprite with a code point wins.
    if (character.Unicode != 0) by_unicode_.try_emplace(character.Unicode, index);
    ++index;
  }
}

const SpriteCharacter* SpriteSheet::FindByName(std::string_view name) const {
  const auto found = std::ranges::find(characters_, name, &SpriteCharacter::Name);
  return found == characters_.end() ? nullptr : &*found;
}

const SpriteCharacter* SpriteSheet::FindByUnicode(char32_t code) const {
  const auto found = by_unicode_.find(code);
  return found == by_unicode_.end() ? nullptr : &characters_[found->second];
}

}  // namespace Engine
