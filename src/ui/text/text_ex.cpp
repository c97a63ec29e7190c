/*
 * Applies presets to a text and switches its line spacing according to the fonts that drew it. A
 * new text, a changed spacing setting and enabling lead to ApplyRenderedFontLineSpacing, which
 * builds the mesh, looks at the fonts of its characters and rebuilds if another spacing is due.
 * The usual spacing is captured before the rule first writes one, so that it can be restored. A
 * flag keeps the rule from running inside itself.
 */
#include "ui/text/text_ex.h"

#include "platform/scene/authoring.h"
#include "ui/presets.h"

namespace LumoKit::UI {

using namespace Engine;

void TextEx::SetText(const std::string& text) {
  if (text == Text()) return;
  if (!Authoring::IsUnderWay()) SetSupportRichText(true);
  RtlText::SetText(text);
  ApplyRenderedFontLineSpacing();
}

void TextEx::SelectColor(int32_t index) {
  // Of four colours, index -2 picks the first and index 9 the last.
  if (const auto* color = NearestPreset(colors, index)) {
    SetColor(*color);
    SetAllDirty();
  }
}

void TextEx::SelectMaterial(int32_t index) {
  if (const auto* material = NearestPreset(materials, index)) SetMaterial(*material);
}

void TextEx::SelectUnderlayColor(int32_t index) {
  if (const auto* color = NearestPreset(underlayColors, index)) {
    SetUnderlayColor(*color);
    SetAllDirty();
  }
}

void TextEx::SetAdjustLineSpacingByRenderedFont(bool adjust) {
  if (Change(m_adjustLineSpacingByRenderedFont, adjust)) ApplyRenderedFontLineSpacing();
}

void TextEx::SetLineSpacingAdjustedFontNames(FontNames names) {
  m_lineSpacingAdjustedFontNames = std::move(names);
  ApplyRenderedFontLineSpacing();
}

void TextEx::SetAdjustedRenderedFontLineSpacing(float spacing) {
  if (Mathf::Approximately(spacing, m_adjustedRenderedFontLineSpacing)) return;
  m_adjustedRenderedFontLineSpacing = spacing;
  ApplyRenderedFontLineSpacing();
}

void TextEx::ApplyRenderedFontLineSpacing() {
  if (!m_adjustLineSpacingByRenderedFont || applyingRenderedFontLineSpacing || Authoring::IsUnderWay()) return;
  CaptureDefaultLineSpacing();
  const float default_spacing = *m_defaultRenderedFontLineSpacing;
  // The listeners of a rebuild may write the text.
  applyingRenderedFontLineSpacing = true;
  const ScopeExit done([this] { applyingRenderedFontLineSpacing = false; });
  // Which fonts draw the characters is known only after a layout, hence a rebuild before the
  // choice.
  ForceMeshUpdate(true, true);
  const float spacing = ResolveLineSpacingForRenderedFonts(Info(), m_lineSpacingAdjustedFontNames, default_spacing,
                                                           m_adjustedRenderedFontLineSpacing);
  // The spacing already fits, which saves the second rebuild.
  if (Mathf::Approximately(spacing, LineSpacing())) return;
  SetLineSpacing(spacing);
  ForceMeshUpdate(true);
}

float TextEx::ResolveLineSpacingForRenderedFonts(const TextInfo& info, const FontNames& adjusted_font_names,
                                                 float default_spacing, float adjusted_spacing) {
  const auto calls_for_adjusting = [&](const CharacterInfo& character) {
    return character.IsVisible && character.Font && !character.Font->Name().empty() &&
           std::ranges::count(*adjusted_font_names, character.Font->Name()) > 0;
  };
  // The null test comes first, as the lambda dereferences the list. With a default of 0 and an
  // adjusted spacing of 12, one visible character in a named font gives 12, and none gives 0.
  return adjusted_font_names && std::ranges::any_of(info.Characters, calls_for_adjusting) ? adjusted_spacing
                                                                                          : default_spacing;
}

void TextEx::CaptureDefaultLineSpacing() {
  // Later calls change nothing: by then LineSpacing may return the adjusted value, which must not
  // become the default.
  if (!m_defaultRenderedFontLineSpacing) m_defaultRenderedFontLineSpacing = LineSpacing();
}

void TextEx::OnEnable() {
  RtlText::OnEnable();
  ApplyRenderedFontLineSpacing();
}

}  // namespace LumoKit::UI
