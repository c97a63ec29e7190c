// A named typeface, with the fonts that draw what it lacks. The system's fonts stand behind every font, so Latin,
// Chinese and Arabic text always shows. A system font's file is opened when a character first needs it.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/asset.h"

namespace Engine {

class FontFace;

class Font : public Asset {
 public:
  struct Match {
    std::shared_ptr<Font> font;
    FontFace* face = nullptr;  // Lives as long as `font`.
    bool embolden = false;     // Bold was asked of a font that has no bold face.
  };

  // From a font file's bytes; anything else is a FormatError.
  explicit Font(std::string_view bytes);
  ~Font() override;

  // The first system font that is installed.
  static std::shared_ptr<Font> Default();
  // "Noto Sans", "WenQuanYi Micro Hei", "Noto Sans Arabic" ...; null when unknown or not installed.
  static std::shared_ptr<Font> FromSystem(std::string_view name);
  // Who draws `code`: `font`, else one of its fallbacks, else a system font, else `font` with its missing-glyph box.
  static Match Resolve(const std::shared_ptr<Font>& font, char32_t code, bool bold);

  FontFace& Face();
  bool HasCharacter(char32_t code);

  std::vector<std::shared_ptr<Font>> Fallbacks;

 private:
  struct Files {
    std::string regular, bold;
  };

  Font(std::string name, Files files);
  static const std::vector<std::shared_ptr<Font>>& SystemFonts();
  static Match MatchOf(const std::shared_ptr<Font>& font, char32_t code, bool bold);

  Files files_;
  std::unique_ptr<FontFace> regular_;
  std::unique_ptr<FontFace> bold_;
};

}  // namespace Engine
