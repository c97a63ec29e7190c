/*
 * Captures the screen once, when a Screenshot is made, and answers questions about that picture,
 * so later frames do not change the answers. Colours are compared with a small tolerance in
 * IsNear, which the matcher, the counting and the letters share. The letters work both ways:
 * Letters turns a picture into rows of text, and PictureOf and SpriteOf turn such rows into
 * something to draw.
 */
#include "tests/support/display/pixels.h"

#include <cstdlib>

#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/vector_int.h"
#include "platform/render/compositor.h"
#include "tests/support/paths.h"

namespace Testing {
namespace {

using namespace Engine;

// The bits of a letter's place are its red, green and blue.
constexpr std::string_view kLetters = ".RGYBMCW";

// For example, 'M' stands at place 5, binary 101, which gives red 1, green 0 and blue 1. For a
// letter that is not in the list, find returns npos, which is outside the range handed to
// CheckIndex.
Color ColorOf(char letter) {
  if (letter == ' ') return Color::Clear();
  const size_t bits = CheckIndex(kLetters.find(letter), kLetters.size());
  return {static_cast<float>(bits & 1), static_cast<float>(bits >> 1 & 1), static_cast<float>(bits >> 2), 1};
}

// The channel that is furthest off decides, and alpha counts like the others.
bool IsNear(Color32 actual, Color expected, int32_t tolerance = 2) {
  const Color32 wanted = Color32::From(expected);
  return std::max({std::abs(actual.r - wanted.r), std::abs(actual.g - wanted.g), std::abs(actual.b - wanted.b),
                   std::abs(actual.a - wanted.a)}) <= tolerance;
}

MATCHER_P2(IsNearColor, color, tolerance, "is about " + Color32::From(color).ToString()) {
  return IsNear(arg, color, tolerance);
}

}  // namespace

Screenshot::Screenshot() : picture_(Compositor::Get().CaptureScreen()) {}

Color32 Screenshot::At(Vector2 position) const {
  // Rounding down means that 10.7 still lies in pixel 10.
  const Vector2Int pixel = Vector2Int::FloorToInt(position);
  CheckIndex(pixel.x, picture_->Width());
  CheckIndex(pixel.y, picture_->Height());
  return picture_->GetPixel32(pixel.x, pixel.y);
}

int32_t Screenshot::Count(Color color, Rect area) const {
  int32_t count = 0;
  // Clipping to the picture lets the huge default area mean the whole screen. The upper bounds are
  // exclusive.
  for (int32_t y = std::max(ToInt(area.y), 0); y < std::min(ToInt(area.YMax()), picture_->Height()); ++y) {
    for (int32_t x = std::max(ToInt(area.x), 0); x < std::min(ToInt(area.XMax()), picture_->Width()); ++x) {
      count += IsNear(picture_->GetPixel32(x, y), color);
    }
  }
  return count;
}

std::vector<std::string> Screenshot::Letters(int32_t cell) const {
  std::vector<std::string> rows;
  // Row 0 of the picture is at the bottom, so the walk goes down from the top. With a height of
  // 100 and cells of 20, it reads y = 89, 69, 49, 29 and 9.
  for (int32_t y = picture_->Height() - 1 - cell / 2; y >= 0; y -= cell) {
    std::string& row = rows.emplace_back();
    for (int32_t x = cell / 2; x < picture_->Width(); x += cell) {
      const auto found =
          std::ranges::find_if(kLetters, [&](char l) { return IsNear(picture_->GetPixel32(x, y), ColorOf(l)); });
      row += found == kLetters.end() ? '?' : *found;
    }
  }
  return rows;
}

std::string Screenshot::Save(std::string_view name) const {
  const std::string path = BuildPath(Format("screenshots/{0}.png", name));
  Files::Write(path, picture_->EncodeToPNG(), {.durable = false});
  return path;
}

testing::Matcher<Color32> IsColor(Color color, int32_t tolerance) { return IsNearColor(color, tolerance); }

std::shared_ptr<Texture2D> PictureOf(const std::vector<std::string>& rows) {
  auto picture = std::make_shared<Texture2D>(Narrow<int32_t>(rows.at(0).size()), Narrow<int32_t>(rows.size()));
  picture->SetFilter(FilterMode::Point);
  // The first string is the top row, so y starts at the highest row. The first string also sets
  // the width, and at() throws when a later one is shorter.
  for (int32_t y = picture->Height() - 1; const std::string& row : rows) {
    for (int32_t x = 0; x < picture->Width(); ++x) picture->SetPixel(x, y, ColorOf(row.at(x)));
    --y;
  }
  return picture;
}

std::shared_ptr<Sprite> SpriteOf(const std::vector<std::string>& rows, Vector4 border) {
  const auto picture = PictureOf(rows);
  const Vector2 size = Vector2Int{picture->Width(), picture->Height()}.ToFloat();
  return std::make_shared<Sprite>(picture, Rect{0, 0, size.x, size.y}, Vector2{0.5f, 0.5f}, 1, border);
}

}  // namespace Testing
