// The kit's text: a right-to-left capable rich text with presets to pick by number, and a second line spacing for when
// certain fonts draw it (Chinese and Arabic glyphs are taller than Latin ones).
#pragma once

#include "platform/base/list.h"
#include "platform/ui/text/rich_text.h"

namespace LumoKit::UI {

class TextEx : public Engine::RtlText {
 public:
  using FontNames = Engine::List<std::string>;

  // A new text turns tags on, unless a scene file or a clone gives it.
  void SetText(const std::string& text) override;

  // A write shows at the next rebuild that something else causes.
  Engine::Color UnderlayColor() const { return UnderlayColor32.ToColor(); }
  void SetUnderlayColor(Engine::Color color) { UnderlayColor32 = Engine::Color32::From(color); }

  // An index outside the presets picks the nearest; without presets nothing happens.
  void SelectColor(int32_t index);
  void SelectMaterial(int32_t index);
  void SelectUnderlayColor(int32_t index);

  // These store the settings below and apply the rule. Turning it off leaves the spacing as it is.
  void SetAdjustLineSpacingByRenderedFont(bool adjust);
  void SetLineSpacingAdjustedFontNames(FontNames names);
  void SetAdjustedRenderedFontLineSpacing(float spacing);
  // Lays the text out, active or not, and chooses its spacing. Runs by itself on enabling and for each new text.
  void ApplyRenderedFontLineSpacing();
  // The adjusted spacing if one of the named fonts drew a visible character.
  static float ResolveLineSpacingForRenderedFonts(const Engine::TextInfo& info, const FontNames& adjusted_font_names,
                                                  float default_spacing, float adjusted_spacing);

  Engine::List<Engine::Color> colors;
  Engine::List<std::shared_ptr<Engine::Material>> materials;
  Engine::List<Engine::Color> underlayColors;

  bool m_adjustLineSpacingByRenderedFont = false;
  FontNames m_lineSpacingAdjustedFontNames;
  float m_adjustedRenderedFontLineSpacing = 0;
  // Taken once, at creation or at the rule's first run. A clone inherits it, as its own spacing may be the adjusted
  // one.
  std::optional<float> m_defaultRenderedFontLineSpacing;

 protected:
  void OnCreate() override { CaptureDefaultLineSpacing(); }
  void OnEnable() override;

 private:
  void CaptureDefaultLineSpacing();

  bool applyingRenderedFontLineSpacing = false;
};

}  // namespace LumoKit::UI
