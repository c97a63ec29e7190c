/*
 * Lays out a placeholder text and later puts sprites over it. SetText has the wrap buffer cut the
 * text into tokens; OnPopulateMesh walks the generated quads in step with those tokens and moves
 * the quads of emoji onto their sprites. Tokens, placeholder units and quads must therefore keep
 * one order.
 */
#include "ui/emoji/emoji_text.h"

#include "platform/base/text.h"

namespace LumoKit::UI {

using namespace Engine;

void EmojiText::SetText(const std::string& text) {
  if (text == Text()) return;
  written_ = text;
  _emojiWraps.Parsing(Text::ToUtf16(text), emojiParser);
  FontText::SetText(Text::FromUtf16(_emojiWraps.Placeholder()));
  // One emoji in place of another leaves the placeholder text as it was.
  SetVerticesDirty();
}

void EmojiText::SetSpriteAsset(std::shared_ptr<SpriteSheet> sheet) {
  // Setting the sheet already in use finds the search that this text itself keeps alive, so the
  // pointer is the same and nothing is marked dirty.
  if (Change(emojiSearch, Emoji::EmojiSearch::GetSharedObject(sheet))) SetAllDirty();
}

int32_t EmojiText::MeasureHeight(const std::string& test_text) {
  if (!_measureSettings) _measureSettings = {Format(), Box().Size().x};
  return Mathf::RoundToInt(Shape(test_text).Measure(_measureSettings->format, _measureSettings->width).y);
}

std::shared_ptr<Material> EmojiText::Material() const {
  // A search whose shader was not found has no material, and the font's then serves.
  return !OwnMaterial() && emojiSearch && emojiSearch->Material() ? emojiSearch->Material() : FontText::Material();
}

void EmojiText::OnPopulateMesh(MeshBuilder& mesh) {
  GeneratedText generated = Generate();
  const std::span<const Emoji::Token> tokens = _emojiWraps.Tokens();
  std::span<Vertex> rest = generated.Vertices;
  // Advances go by token, quads do not, as spaces are skipped: in "a b" the third token has the
  // third advance but the second quad. The loop also ends when the quads run out before the
  // tokens.
  for (size_t index = 0; index < tokens.size() && rest.size() >= 4; ++index) {
    if (tokens[index].unicode == ' ') continue;  // It has no quad.
    const std::span<Vertex, 4> quad = rest.first<4>();
    rest = rest.subspan(4);
    if (const SpriteCharacter* sprite = TryGetSpriteCharacter(tokens[index])) {
      CoverWithSprite(quad, sprite->Glyph, At(generated.Advances, index), generated.FirstLineHeight);
    }
    mesh.AddQuad(quad);
  }
  AddLines(mesh);
}

const SpriteCharacter* EmojiText::TryGetSpriteCharacter(const Emoji::Token& token) const {
  if (!token.emoji || !emojiSearch) return nullptr;
  // Only sequences of several code points have a name. When the sheet has no "1f468-1f469", the
  // sprite of 1f468 alone is drawn.
  const SpriteCharacter* named =
      token.emojiName.empty() ? nullptr : emojiSearch->TryGetSpriteCharacter(token.emojiName);
  return named ? named : emojiSearch->TryGetSpriteCharacter(token.unicode);
}

// A square one pixel narrower than the placeholder, lowered by the sprite's descent. The sheet's first sprite is taken
// to be one line high.
void EmojiText::CoverWithSprite(std::span<Vertex, 4> quad, const SpriteGlyph& glyph, float advance, float line_height) {
  const float pixel = 1 / PixelsPerUnit();
  const float side = advance - pixel;
  if (!(side > 0)) return;  // Cut off, or the ellipsis itself.
  const SpriteSheet& sheet = *emojiSearch->SpriteSheet();
  // Text units for each texel of the sheet. At one pixel per unit, a line height of 30.2 rounds to
  // 30, and a first sprite 60 texels high gives 0.5; a descent of 10 texels then lowers the square
  // by 5.
  const float per_texel = Mathf::Round(line_height / pixel) * pixel / sheet.Characters().front().Glyph.Area.height;
  const Vector3 origin = quad[3].position + Vector3{pixel / 2, (glyph.BearingY - glyph.Height) * per_texel};

  // In the order of the quad's vertices: the last corner is {0, 0}, which is why the origin is
  // taken from quad[3].
  constexpr Vector2 kCorners[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
  for (size_t i = 0; i < quad.size(); ++i) {
    quad[i].position = origin + ToVector3(kCorners[i] * side);
    quad[i].uv1 = {(glyph.Area.x + kCorners[i].x * glyph.Area.width) / sheet.Texture()->Width(),
                   (glyph.Area.y + kCorners[i].y * glyph.Area.height) / sheet.Texture()->Height()};
  }
}

}  // namespace LumoKit::UI
