// Text in the world, sorted like any renderer. A line of font size 10 and character size 1 is about one unit high.
#pragma once

#include <string>

#include "platform/render/fonts/text_layout.h"
#include "platform/render/renderer.h"
#include "platform/ui/graphics/mesh_builder.h"

namespace Engine {

class TextMesh : public Renderer {
 public:
  const std::string& Text() const { return text_; }
  void SetText(const std::string& text) { Set(text_, text); }
  // Null is the default one.
  const std::shared_ptr<Engine::Font>& Font() const { return font_; }
  void SetFont(std::shared_ptr<Engine::Font> font) { Set(font_, font); }
  // The height in pixels at which the glyphs are rasterised.
  float FontSize() const { return format_.size; }
  void SetFontSize(float size) { Set(format_.size, size); }
  Engine::FontStyle FontStyle() const { return style_; }
  void SetFontStyle(Engine::FontStyle style) { Set(style_, style); }
  float CharacterSize() const { return character_size_; }
  void SetCharacterSize(float size) { character_size_ = size; }
  // The point of the text that lies at the object's origin.
  TextAnchor Anchor() const { return format_.alignment; }
  void SetAnchor(TextAnchor anchor) { Set(format_.alignment, anchor); }
  float LineSpacing() const { return format_.line_spacing; }
  void SetLineSpacing(float spacing) { Set(format_.line_spacing, spacing); }
  bool SupportRichText() const { return rich_; }
  void SetSupportRichText(bool rich) { Set(rich_, rich); }
  Engine::Color Color() const { return color_; }
  void SetColor(Engine::Color color) { Set(color_, color); }

  // As of the last frame.
  Engine::Bounds LocalBounds() const override { return bounds_; }

 protected:
  Matrix4 ToWorld() const override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  template <class T>
  void Set(T& field, const T& value) {
    if (field != value) built_for_.reset();
    field = value;
  }
  void Rebuild();
  void Draw(const View& view, DrawList& list) override;

  std::string text_;
  std::shared_ptr<Engine::Font> font_;
  TextFormat format_{.size = 32, .wrap = false};
  Engine::FontStyle style_ = Engine::FontStyle::Normal;
  Engine::Color color_ = Engine::Color::White();
  float character_size_ = 1;
  bool rich_ = true;
  MeshBuilder mesh_;
  Engine::Bounds bounds_;
  std::optional<uint32_t> built_for_;  // A generation of the glyph atlas.
};

// Adds a quad for each glyph of an arranged text, at one pixel for each unit.
void AddGlyphs(MeshBuilder& mesh, const TextLayout& layout, Color color);

}  // namespace Engine
