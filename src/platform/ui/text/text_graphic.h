// What the two text components share: the text, how it is set, and its size in a layout. Glyphs are rasterised at the
// canvas's scale, so they are sharp at every screen size. A text that was enlarged gets larger ones once it is at rest.
#pragma once

#include <optional>
#include <string>

#include "platform/render/fonts/glyph_atlas.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/layout/layout_roles.h"

namespace Engine {

class TextGraphic : public MaskableGraphic, public LayoutSource {
 public:
  virtual const std::string& Text() const { return text_; }
  virtual void SetText(const std::string& text) { SetContent(text_, text); }
  // The one that was set, or else the default one.
  std::shared_ptr<Engine::Font> Font() const { return font_ ? font_ : Engine::Font::Default(); }
  void SetFont(std::shared_ptr<Engine::Font> font) { SetContent(font_, font); }
  Engine::FontStyle FontStyle() const { return style_; }
  void SetFontStyle(Engine::FontStyle style) { SetContent(style_, style); }
  // Whether tags, such as <b>, are read.
  bool SupportRichText() const { return rich_; }
  void SetSupportRichText(bool rich) { SetContent(rich_, rich); }

  float FontSize() const { return format_.size; }
  void SetFontSize(float size) { SetFormat(format_.size, size); }
  TextAnchor Alignment() const { return format_.alignment; }
  void SetAlignment(TextAnchor alignment) { SetFormat(format_.alignment, alignment); }
  TextJustification Justification() const { return format_.justification; }
  void SetJustification(TextJustification justification) { SetFormat(format_.justification, justification); }
  TextExtent AlignedExtent() const { return format_.aligned_extent; }
  void SetAlignedExtent(TextExtent extent) { SetFormat(format_.aligned_extent, extent); }
  // A factor on the font's line height.
  float LineSpacing() const { return format_.line_spacing; }
  void SetLineSpacing(float spacing) { SetFormat(format_.line_spacing, spacing); }
  bool WordWrap() const { return format_.wrap; }
  void SetWordWrap(bool wrap) { SetFormat(format_.wrap, wrap); }
  TextOverflow Overflow() const { return format_.overflow; }
  void SetOverflow(TextOverflow overflow) { SetFormat(format_.overflow, overflow); }
  bool AutoSize() const { return format_.auto_size; }
  void SetAutoSize(bool auto_size) { SetFormat(format_.auto_size, auto_size); }
  float FontSizeMin() const { return format_.min_size; }
  void SetFontSizeMin(float size) { SetFormat(format_.min_size, size); }
  float FontSizeMax() const { return format_.max_size; }
  void SetFontSizeMax(float size) { SetFormat(format_.max_size, size); }
  const TextFormat& Format() const { return format_; }

  // Unwrapped, and wrapped at the present width. With auto-size, at the largest size.
  float PreferredWidth();
  float PreferredHeight();
  // The text as it stands in the rectangle now. Valid until the next change.
  const TextLayout& Layout();
  // Shapes another text the way this component shapes its own.
  TextLayout Shape(const std::string& text) const;
  // Screen pixels for each unit of the rectangle.
  float PixelsPerUnit();
  void OnDrawn(float pixels_per_unit) override;

  std::shared_ptr<Texture> MainTexture() const override { return GlyphAtlas::Shared().Texture(); }
  LayoutSize SizeOnAxis(int32_t axis) override;

 protected:
  TextGraphic() { Renderer().SnapToPixels = true; }

  virtual TextDirection Direction() const { return TextDirection::LeftToRight; }
  virtual InlineSprite FindSprite(std::string_view, bool) const { return {}; }
  // For a setting that changes which glyphs there are.
  template <class T>
  void SetContent(T& field, const T& value) {
    if (Change(field, value)) SetShapingDirty();
  }
  void SetShapingDirty();
  // The underlines and strikethroughs of the present layout.
  void AddLines(MeshBuilder& mesh);

  void OnGlyphsStale() override { SetVerticesDirty(); }
  void OnTransformParentChanged() override { SetVerticesDirty(); }

 private:
  template <class T>
  void SetFormat(T& field, T value) {
    if (!Change(field, value)) return;
    arranged_in_.reset();
    SetVerticesDirty();
    SetLayoutDirty();
  }
  TextLayout& Shaped();
  Vector2 Measure(float width);

  std::string text_;
  std::shared_ptr<Engine::Font> font_;
  Engine::FontStyle style_ = Engine::FontStyle::Normal;
  bool rich_ = true;
  TextFormat format_;
  std::optional<TextLayout> layout_;
  std::optional<Rect> arranged_in_;
  // Pixels for each unit: as last drawn, and as drawn at rest.
  float drawn_at_ = 0;
  float at_rest_at_ = 0;
  int32_t draws_to_rest_ = 0;  // How often it has yet to be drawn unchanged.
};

}  // namespace Engine
