// A text with its tags read: the characters that show, each with its style and its place in the source.
//
// The tags are <b>, <i>, <u>, <s>, <color=#rrggbb[aa]|name>, <alpha=#aa>, <size=20|+2|-2|80%>, <font=name>, <link=id>
// and <noparse>, each ended by </tag>, and <br>, <sprite=index>, <sprite name=name>. Values may be quoted. Anything
// else between angle brackets is ordinary text.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/color.h"

namespace Engine {

class Font;

struct CharacterStyle {
  float SizeFor(float base) const;
  // A tag's colour replaces the component's, but still fades with it.
  Color32 ColorFor(Color32 base) const;

  std::optional<Color32> color;
  uint8_t alpha = 255;
  float size_factor = 1;
  float size_offset = 0;
  bool bold = false;
  bool italic = false;
  bool underline = false;
  bool strikethrough = false;
  std::shared_ptr<Font> font;  // Null: the component's.
};

struct InlineSprite {
  int32_t index = -1;  // -1: no sprite.
  float aspect = 1;    // Width over height.
};

struct TextLink {
  std::string Id;
  int32_t FirstCharacter = 0;
  int32_t CharacterCount = 0;
};

struct StyledText {
  struct Character {
    int32_t source = 0;  // Counted in characters of the source, tags included.
    int32_t style = 0;
    InlineSprite sprite;
  };
  // Given an index or a name; a tag whose sprite is not found stays as text.
  using SpriteFinder = std::function<InlineSprite(std::string_view key, bool by_name)>;

  static StyledText Plain(std::string_view source);
  static StyledText Parse(std::string_view source, const SpriteFinder& find_sprite = {});

  const CharacterStyle& StyleAt(size_t index) const { return styles[characters[index].style]; }

  std::u32string codes;
  std::vector<Character> characters;
  std::vector<CharacterStyle> styles = {{}};
  std::vector<TextLink> links;
};

}  // namespace Engine
