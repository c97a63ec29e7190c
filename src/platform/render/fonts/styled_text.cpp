/*
 * Turns tagged text into a string of codes with one parallel Character record per code, a table of
 * styles those records index, and a list of links. The parser walks the decoded source once: at
 * each '<' it tries to read a tag, and if the tag is refused the '<' is appended as an ordinary
 * character. An opening tag adds a changed copy of the latest style, while a closing tag builds a
 * style from the tags still open. CharacterStyle holds changes relative to a base size and colour,
 * which are combined when a caller supplies that base.
 */
#include "platform/render/fonts/styled_text.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/render/fonts/font.h"

namespace Engine {
namespace {

// Takes a sprite's place in the codes, so that codes and characters keep the same length.
constexpr char32_t kObjectReplacement = 0xFFFC;
// The '>' has to be among this many characters after the '<', or the '<' is plain text.
constexpr size_t kLongestTag = 2048;
constexpr float kLargestSize = 4096;

// <name=value>, <name attribute=value> or </name>.
struct Tag {
  std::string name;
  std::string attribute;
  std::string value;
  bool closing = false;
};

// "size=20" gives name "size" and value "20"; "sprite name=x" gives name "sprite", attribute
// "name" and value "x".
Tag SplitTag(std::string_view body) {
  Tag tag;
  tag.closing = body.starts_with('/');
  if (tag.closing) body.remove_prefix(1);
  const size_t equals = std::min(body.find('='), body.size());
  // The search ends at '=', so spaces inside a value stay part of the value.
  const size_t space = std::min(body.find(' '), equals);
  tag.name = body.substr(0, space);
  for (char& letter : tag.name) letter = Text::AsciiLower(letter);
  if (space < equals) tag.attribute = body.substr(space + 1, equals - space - 1);
  // Without an '=', equals + 1 is one past the size, where substr would throw.
  std::string_view value = body.substr(std::min(equals + 1, body.size()));
  if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front()) {
    value = value.substr(1, value.size() - 2);
  }
  tag.value = value;
  return tag;
}

// "80%" gives factor 0.8 and offset 0, "+2" gives 1 and 2, and "20" gives 0 and 20, which drops
// the base size. The fields are assigned, not multiplied, so 50% inside 50% is still 50%.
bool ApplySize(std::string_view value, CharacterStyle& style) {
  const bool percent = value.ends_with('%');
  const bool relative = value.starts_with('+') || value.starts_with('-');
  if (percent) value.remove_suffix(1);
  // NAN lets the one check below refuse both unreadable and infinite numbers.
  const float number = TryParse<float>(value).value_or(NAN);
  if (!std::isfinite(number)) return false;
  style.size_factor = percent ? number / 100 : relative ? 1.0f : 0.0f;
  style.size_offset = percent ? 0 : number;
  return true;
}

bool ApplyAlpha(std::string_view value, CharacterStyle& style) {
  if (value.size() != 3 || value[0] != '#') return false;
  const std::optional<uint64_t> alpha = TryParseHex(value.substr(1));
  if (alpha) style.alpha = static_cast<uint8_t>(*alpha);
  return alpha.has_value();
}

// False when the tag is not one that sets a style, or its value makes no sense.
bool ApplyStyle(const Tag& tag, CharacterStyle& style) {
  if (!tag.attribute.empty()) return false;
  if (tag.name == "b") return style.bold = true;
  if (tag.name == "i") return style.italic = true;
  if (tag.name == "u") return style.underline = true;
  if (tag.name == "s") return style.strikethrough = true;
  if (tag.name == "size") return ApplySize(tag.value, style);
  if (tag.name == "alpha") return ApplyAlpha(tag.value, style);
  // A font that is not found leaves null in the style; Open then drops its copy.
  if (tag.name == "font") return (style.font = Font::FromSystem(tag.value)) != nullptr;
  if (tag.name != "color") return false;
  const std::optional<Color> color = Color::TryParseHtml(tag.value);
  if (color) style.color = Color32::From(*color);
  return color.has_value();
}

// Keeps a reference to the finder, which must outlive the parser.
class Parser {
 public:
  Parser(std::string_view source, const StyledText::SpriteFinder& find_sprite)
      : source_(Text::Decode(source)), find_sprite_(find_sprite) {}

  StyledText Run() && {
    // After a tag, position_ rests on its '>', and the increment steps past it.
    for (; position_ < source_.size(); ++position_) {
      if (source_[position_] != '<' || !ReadTag()) Append(source_[position_]);
    }
    // A link still open runs to the end of the text.
    EndLink();
    return std::move(text_);
  }

 private:
  void Append(char32_t code, InlineSprite sprite = {}) {
    text_.codes += code;
    // The styles start with one default entry, so this index is at least 0. For <br> and sprites
    // position_ is still at the '<', because ReadTag moves it only after the tag is accepted.
    text_.characters.push_back(
        {static_cast<int32_t>(position_), static_cast<int32_t>(text_.styles.size()) - 1, sprite});
  }

  bool ReadTag() {
    const auto rest = std::u32string_view(source_).substr(position_ + 1, kLongestTag);
    const size_t length = rest.find_first_of(U"<>");
    if (length == rest.npos || rest[length] != '>') return false;
    const Tag tag = SplitTag(Text::Encode(rest.substr(0, length)));
    if (literal_ && tag.name != "noparse") return false;
    if (!(tag.closing ? Close(tag) : Open(tag))) return false;
    position_ += length + 1;
    return true;
  }

  bool Open(const Tag& tag) {
    if (tag.name == "noparse") return literal_ = true;
    if (tag.name == "sprite") return AppendSprite(tag);
    if (tag.name == "br") {
      Append('\n');
    } else if (tag.name == "link") {
      // Links do not nest: a new one ends the one before.
      EndLink();
      link_ = TextLink{tag.value, static_cast<int32_t>(text_.codes.size())};
    } else {
      // Works on a copy, so a refused tag leaves the table as it was.
      CharacterStyle style = text_.styles.back();
      if (!ApplyStyle(tag, style)) return false;
      text_.styles.push_back(std::move(style));
      open_.push_back(tag);
    }
    return true;
  }

  bool Close(const Tag& tag) {
    // Gives the old value, so a </noparse> with nothing to end stays as text.
    if (tag.name == "noparse") return std::exchange(literal_, false);
    if (tag.name == "link") return EndLink();
    // Tags need not nest, so the style is made anew of those that stay open.
    const auto match = std::ranges::find(open_.rbegin(), open_.rend(), tag.name, &Tag::name);
    if (match == open_.rend()) return false;
    // The base of a reverse iterator is one past its element. In <b><i>x</b>y this removes b, and
    // y is italic only.
    open_.erase(std::prev(match.base()));
    CharacterStyle& style = text_.styles.emplace_back();
    // Applied in the order they were opened, so the later of two colours wins.
    for (const Tag& open : open_) ApplyStyle(open, style);
    return true;
  }

  bool AppendSprite(const Tag& tag) {
    const InlineSprite sprite = find_sprite_ ? find_sprite_(tag.value, tag.attribute == "name") : InlineSprite{};
    if (sprite.index >= 0) Append(kObjectReplacement, sprite);
    return sprite.index >= 0;
  }

  bool EndLink() {
    if (!link_) return false;
    link_->CharacterCount = static_cast<int32_t>(text_.codes.size()) - link_->FirstCharacter;
    text_.links.push_back(*std::exchange(link_, std::nullopt));
    return true;
  }

  const std::u32string source_;
  const StyledText::SpriteFinder& find_sprite_;
  size_t position_ = 0;
  StyledText text_;
  std::vector<Tag> open_;
  std::optional<TextLink> link_;
  bool literal_ = false;
};

}  // namespace

float CharacterStyle::SizeFor(float base) const {
  const float size = base * size_factor + size_offset;
  // A negative size, such as base 1 with offset -2, becomes 0, and so does NaN.
  return size > 0 ? std::min(size, kLargestSize) : 0;
}

Color32 CharacterStyle::ColorFor(Color32 base) const {
  Color32 result = color.value_or(base);
  // With both alphas at 128 this gives 128 * 128 / 255 = 64; the alpha tag then scales that again.
  if (color) result.a = static_cast<uint8_t>(result.a * base.a / 255);
  result.a = static_cast<uint8_t>(result.a * alpha / 255);
  return result;
}

StyledText StyledText::Plain(std::string_view source) {
  StyledText text;
  text.codes = Text::Decode(source);
  text.characters.resize(text.codes.size());
  for (int32_t index = 0; Character & character : text.characters) character.source = index++;
  return text;
}

StyledText StyledText::Parse(std::string_view source, const SpriteFinder& find_sprite) {
  return Parser(source, find_sprite).Run();
}

}  // namespace Engine
