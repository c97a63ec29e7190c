/*
 * Finds the face that can draw a character, trying the asked font, its fallbacks and then the
 * installed system fonts. Resolve picks the font by its regular face alone; MatchOf then chooses
 * between that font's bold face and an emboldened regular one. System fonts begin as mere paths,
 * and Face and MatchOf open the files on first use and keep them.
 */
#include "platform/render/fonts/font.h"

#include <utility>

#include <unistd.h>

#include "platform/base/errors.h"
#include "platform/render/fonts/font_face.h"

namespace Engine {
namespace {

// A null `bold` becomes an empty path in Locate, which MatchOf reads as having no bold file.
struct SystemFont {
  const char* name;
  const char* regular;
  const char* bold;
};

// In the order in which they are asked for a character.
constexpr SystemFont kSystemFonts[] = {
    {"Noto Sans", "NotoSans-Regular.ttf", "NotoSans-Bold.ttf"},
    {"Roboto", "Roboto-Regular.ttf", "Roboto-Bold.ttf"},
    {"Noto Sans Arabic", "NotoSansArabic-Regular.ttf", "NotoSansArabic-Bold.ttf"},
    {"Noto Naskh Arabic", "NotoNaskhArabic-Regular.ttf", "NotoNaskhArabic-Bold.ttf"},
    {"WenQuanYi Micro Hei", "wqy-microhei.ttc", nullptr},
    {"Noto Sans CJK", "NotoSansCJK-Regular.ttc", nullptr},
    {"Noto Sans Thai", "NotoSansThai-Regular.ttf", "NotoSansThai-Bold.ttf"},
    {"DejaVu Sans", "DejaVuSans.ttf", "DejaVuSans-Bold.ttf"},
    {"Noto Sans Symbols 2", "NotoSansSymbols2-Regular.ttf", nullptr},
    {"DejaVu Sans Mono", "DejaVuSansMono.ttf", "DejaVuSansMono-Bold.ttf"},
};

// Searched in this order; the first readable copy wins.
constexpr const char* kFontFolders[] = {"/usr/share/fonts/truetype/noto/", "/usr/share/fonts/truetype/wqy/",
                                        "/usr/share/fonts/truetype/dejavu/", "/usr/share/fonts/opentype/noto/",
                                        "/system/fonts/"};

// Empty when the file is not installed.
std::string Locate(const char* file) {
  if (!file) return {};
  for (const char* folder : kFontFolders) {
    std::string path = std::string(folder) + file;
    if (access(path.c_str(), R_OK) == 0) return path;
  }
  return {};
}

}  // namespace

// Leaves files_ empty, so bold text from such a font is always emboldened.
Font::Font(std::string_view bytes) : regular_(FontFace::FromBytes(bytes)) {}

Font::Font(std::string name, Files files) : files_(std::move(files)) { SetName(std::move(name)); }

Font::~Font() = default;

const std::vector<std::shared_ptr<Font>>& Font::SystemFonts() {
  // Runs once, at first use, and only tests for readable files. A font installed later is not
  // noticed until the program restarts.
  static const auto installed = [] {
    std::vector<std::shared_ptr<Font>> fonts;
    for (const SystemFont& known : kSystemFonts) {
      std::string regular = Locate(known.regular);
      // The regular file is required, the bold one is not. The private constructor rules out
      // make_shared.
      if (!regular.empty()) fonts.emplace_back(new Font(known.name, {std::move(regular), Locate(known.bold)}));
    }
    return fonts;
  }();
  return installed;
}

std::shared_ptr<Font> Font::Default() {
  if (SystemFonts().empty()) throw InvalidOperationError("No system font is installed; Noto Sans is the usual one");
  return SystemFonts().front();
}

std::shared_ptr<Font> Font::FromSystem(std::string_view name) {
  for (const auto& font : SystemFonts()) {
    if (font->Name() == name) return font;
  }
  return nullptr;
}

Font::Match Font::Resolve(const std::shared_ptr<Font>& font, char32_t code, bool bold) {
  if (font->HasCharacter(code)) return MatchOf(font, code, bold);
  // as_const gives both pointers the same type, which the braced list needs.
  for (const auto* list : {&std::as_const(font->Fallbacks), &SystemFonts()}) {
    for (const auto& fallback : *list) {
      // Asks only the fallback's own face, not its Fallbacks, so fonts that name each other cannot
      // loop. Each system font asked here has its file opened.
      if (fallback && fallback->HasCharacter(code)) return MatchOf(fallback, code, bold);
    }
  }
  return MatchOf(font, code, bold);
}

Font::Match Font::MatchOf(const std::shared_ptr<Font>& font, char32_t code, bool bold) {
  if (bold && !font->files_.bold.empty()) {
    if (!font->bold_) font->bold_ = FontFace::FromFile(font->files_.bold);
    // The bold file may cover less than the regular one; a character it lacks falls through to the
    // regular face, emboldened.
    if (font->bold_->HasCharacter(code)) return {font, font->bold_.get(), false};
  }
  return {font, &font->Face(), bold};
}

FontFace& Font::Face() {
  // If opening throws, regular_ stays null and the next call tries again.
  if (!regular_) regular_ = FontFace::FromFile(files_.regular);
  return *regular_;
}

bool Font::HasCharacter(char32_t code) { return Face().HasCharacter(code); }

}  // namespace Engine
