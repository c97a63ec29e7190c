/*
 * Turns the content files of text into assets: fonts, and sheets of sprites that stand for
 * characters. A font is either raw font data or a JSON description that names the font file and
 * its fallbacks. A sprite sheet takes its texture from the library by its own path and reads each
 * entry against that texture's height. A malformed sprite entry throws, so no half-read sheet is
 * returned.
 */
#include "platform/ui/text/text_importers.h"

#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/json_reader.h"
#include "platform/render/fonts/font.h"
#include "platform/scene/content.h"
#include "platform/ui/text/sprite_sheet.h"

namespace Engine {
namespace {

// The share of a sprite's height that stands above the baseline unless its entry says otherwise.
constexpr float kUsualBearing = 0.85f;

// A missing member gives an empty list, so callers need no separate test for it.
template <class T>
std::vector<T> ListMember(const Json& json, std::string_view name) {
  const Json* member = FindMember(json, name);
  if (!member) return {};
  return ReadAt(name, [&] { return FromValue<std::vector<T>>(JsonReader().Read(*member, TypeOf<std::vector<T>>())); });
}

// In a texture 256 high, the Rect [0, 16, 32, 32] gets y = 256 - 16 - 32 = 208 and a usual bearing
// of 32 * 0.85 = 27.2. The subtraction is done in 64 bits so that odd numbers in the file cannot
// overflow before Narrow.
SpriteCharacter ReadSprite(const Json& json, const Texture& texture) {
  const auto rect = ListMember<int32_t>(json, "Rect");
  // A missing Rect arrives here as an empty list and is refused as well.
  if (rect.size() != 4) throw FormatError("'Rect' is [x, y, width, height]");
  // Without a Unicode entry the sprite has code 0.
  const std::optional<uint64_t> code = TryParseHex(OptionalMember<std::string>(json, "Unicode").value_or("0"));
  if (!code) throw FormatError("'Unicode' is a hexadecimal number in quotes");
  // The file counts rows from the top, as picture editors do.
  const PixelRect area{rect[0], Narrow<int32_t>(int64_t{texture.Height()} - rect[1] - rect[3]), rect[2], rect[3]};
  const auto height = static_cast<float>(area.height);
  return {RequiredMember<std::string>(json, "Name"),
          Narrow<uint32_t>(*code),
          {area, height, OptionalMember<float>(json, "BearingY").value_or(height * kUsualBearing)}};
}

}  // namespace

std::shared_ptr<Asset> ImportFont(ImportedFile& file) {
  if (!file.path.ends_with(".json")) return std::make_shared<Font>(file.bytes);
  const Json json = ParseJson(file.bytes);
  const auto font = std::make_shared<Font>(file.library.Read(RequiredMember<std::string>(json, "File")));
  for (const std::string& name : ListMember<std::string>(json, "Fallbacks")) {
    // An installed font is preferred; the name is looked up in the library only when the system
    // has none.
    const std::shared_ptr<Font> system = Font::FromSystem(name);
    font->Fallbacks.push_back(system ? system : file.library.Load<Font>(name));
  }
  return font;
}

std::shared_ptr<Asset> ImportSpriteSheet(ImportedFile& file) {
  const Json json = ParseJson(file.bytes);
  const Json* entries = FindMember(json, "Sprites");
  if (!entries || !entries->is_array()) throw FormatError("'Sprites' must be an array");
  // The importer is registered for this extension, so the path is at least as long:
  // "icons.sheet.json" loads the texture "icons".
  const auto texture =
      file.library.Load<Texture2D>(file.path.substr(0, file.path.size() - kSpriteSheetExtension.size()));
  std::vector<SpriteCharacter> characters;
  for (const Json& entry : *entries) characters.push_back(ReadSprite(entry, *texture));
  return std::make_shared<SpriteSheet>(texture, std::move(characters));
}

}  // namespace Engine
