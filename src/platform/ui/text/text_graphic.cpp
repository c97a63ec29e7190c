/*
 * Holds the text's layout in two cached stages: shaping, which depends on the content, and
 * arranging, which also depends on the format and the rectangle. Setters drop just the stages they
 * affect, and Layout() or a measurement makes up what is missing when it is needed. Drawing
 * reports the real scale back, and once that has settled the mesh may be rebuilt with glyphs of a
 * fitting size.
 */
#include "platform/ui/text/text_graphic.h"

#include <cmath>

#include "platform/ui/canvas.h"

namespace Engine {
namespace {

// In ems above the baseline.
constexpr float kUnderline = -0.16f;
constexpr float kStrikethrough = 0.26f;
constexpr float kLineThickness = 0.06f;
// The share by which two scales must differ to count as different: 1.005 against 1 does not.
constexpr float kVisibleStretch = 0.01f;
constexpr int32_t kDrawsToRest = 6;

}  // namespace

void TextGraphic::SetShapingDirty() {
  layout_.reset();
  // Must go together with the layout: if it still matched the rectangle, Layout() would skip
  // shaping and read an empty optional.
  arranged_in_.reset();
  SetVerticesDirty();
  SetLayoutDirty();
}

TextLayout TextGraphic::Shape(const std::string& text) const {
  const auto find_sprite = [this](std::string_view key, bool by_name) { return FindSprite(key, by_name); };
  return {rich_ ? StyledText::Parse(text, find_sprite) : StyledText::Plain(text), font_, style_, Direction()};
}

TextLayout& TextGraphic::Shaped() {
  if (!layout_) layout_ = Shape(text_);
  return *layout_;
}

const TextLayout& TextGraphic::Layout() {
  const Rect rect = Box().Rect();
  // An empty optional equals no rectangle, so the first call after a reset arranges even if the
  // box has not changed.
  if (arranged_in_ != rect) Shaped().Arrange(format_, rect);
  arranged_in_ = rect;
  return *layout_;
}

Vector2 TextGraphic::Measure(float width) {
  TextFormat format = format_;
  if (format.auto_size) format.size = format.max_size;
  return Shaped().Measure(format, width);
}

float TextGraphic::PreferredWidth() { return Measure(TextLayout::kUnbounded).x; }

// Wraps at the box's present width, so the width has to be settled before the height is asked for.
float TextGraphic::PreferredHeight() { return Measure(Box().Size().x).y; }

// Whole units, which keep the neighbours' edges on the pixel grid.
LayoutSize TextGraphic::SizeOnAxis(int32_t axis) {
  return {.preferred = std::ceil(axis == 0 ? PreferredWidth() : PreferredHeight())};
}

float TextGraphic::PixelsPerUnit() {
  Canvas* canvas = Box().NearestCanvas();
  // With a canvas scale of 2, a text enlarged to rest at 3 uses 3, and one shrunk to 1 stays at 2.
  // Before the first draw the resting scale is 0 and the canvas decides.
  return Mathf::Max(canvas ? canvas->RootCanvas().ScaleFactor() : 1, at_rest_at_);
}

void TextGraphic::OnDrawn(float pixels_per_unit) {
  const auto differ = [](float a, float b) { return Mathf::Abs(a / b - 1) > kVisibleStretch; };
  // While a tween or a slow pinch enlarges it, the text keeps its glyphs. A new text counts as at rest.
  const float last = std::exchange(drawn_at_, pixels_per_unit);
  if (last > 0 && !Mathf::Approximately(last, pixels_per_unit)) draws_to_rest_ = kDrawsToRest;
  // A changed draw sets 6 and takes one off at once, so five unchanged draws must follow before
  // the fifth gets past this line. Any change between them starts the count again.
  if (draws_to_rest_ > 0 && --draws_to_rest_ > 0) return;
  if (!differ(at_rest_at_, pixels_per_unit)) return;
  const float before = PixelsPerUnit();
  at_rest_at_ = pixels_per_unit;
  // Compares the scales in effect, not those drawn: under a canvas scale of 2, going from 1.5 to 1
  // leaves both at 2 and rebuilds nothing.
  if (differ(PixelsPerUnit(), before)) SetVerticesDirty();
}

void TextGraphic::AddLines(MeshBuilder& mesh) {
  const TextLayout& layout = Layout();
  const float scale = PixelsPerUnit();
  for (size_t i = 0; i < layout.Characters().size(); ++i) {
    const PlacedCharacter& character = layout.Characters()[i];
    const CharacterStyle& style = layout.Text().StyleAt(i);
    const auto add = [&](float height) {
      // Snaps the line to whole pixels. At scale 2, with the pen at 10 and size 20, an underline
      // starts at 6.8, which is pixel 13.6, rounded to 14, so 7 units. Its thickness of 2.4 pixels
      // becomes 2, and the minimum of one pixel keeps lines under small text from vanishing.
      const float bottom = std::round((character.pen.y + height * character.size) * scale) / scale;
      const float thickness = Mathf::Max(std::round(kLineThickness * character.size * scale), 1) / scale;
      const GlyphQuad quad =
          GlyphAtlas::Shared().Solid(EdgesOf({character.pen.x, bottom, character.advance, thickness}));
      mesh.AddQuad(quad.corners, quad.uv, style.ColorFor(Color32::From(Color())));
    };
    if (character.shown && style.underline) add(kUnderline);
    if (character.shown && style.strikethrough) add(kStrikethrough);
  }
}

}  // namespace Engine
