// A text that draws emoji as sprites of a sheet. It lays out a placeholder for each sequence, and that is also what
// Text() gives back. A sprite's quad has the sheet's coordinates in its second UV channel; that of a glyph has zeros.
#pragma once

#include "platform/ui/text/font_text.h"
#include "ui/emoji/emoji_search.h"
#include "ui/emoji/wrap_buffer.h"

namespace LumoKit::UI {

class EmojiText : public Engine::FontText {
 public:
  void SetText(const std::string& text) override;
  const std::string& WrittenText() const { return written_; }

  // A sequence is looked up by its name, and then by its first code point; one without a sprite stays blank.
  std::shared_ptr<Engine::SpriteSheet> SpriteAsset() const {
    return emojiSearch ? emojiSearch->SpriteSheet() : nullptr;
  }
  void SetSpriteAsset(std::shared_ptr<Engine::SpriteSheet> sheet);

  // The height that a text, taken as it is, would need in the rectangle and format of the first call.
  int32_t MeasureHeight(const std::string& test_text);

  // The one that was set, or else the sheet's.
  std::shared_ptr<Engine::Material> Material() const override;

 protected:
  void OnPopulateMesh(Engine::MeshBuilder& mesh) override;

 private:
  struct MeasureSettings {
    Engine::TextFormat format;
    float width;
  };

  const Engine::SpriteCharacter* TryGetSpriteCharacter(const Emoji::Token& token) const;
  void CoverWithSprite(std::span<Engine::Vertex, 4> quad, const Engine::SpriteGlyph& glyph, float advance,
                       float line_height);

  std::string written_;
  Emoji::EmojiParser emojiParser;
  Emoji::WrapBuffer _emojiWraps;
  std::shared_ptr<Emoji::EmojiSearch> emojiSearch;
  std::optional<MeasureSettings> _measureSettings;
};

}  // namespace LumoKit::UI
