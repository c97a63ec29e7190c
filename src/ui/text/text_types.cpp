/*
 * Tells the type registry which fields, properties and methods of the text widgets scripts and
 * scene files can reach, and under what names. RegisterKitTextTypes is the way in; it leaves
 * TextEx to a function of its own and describes the other types in place. The strings are what
 * scripts and scenes refer to, so renaming a C++ member does not call for a new string. A modifier
 * such as Transient, HostOnly or Defaults follows the entry that it applies to, so nothing may be
 * put between the two.
 */
#include "platform/ui/describe_settings.h"
#include "ui/emoji/emoji_text.h"
#include "ui/text/adaptive_text_sizer.h"
#include "ui/text/multi_text_ex.h"
#include "ui/text/text_ex_perspective.h"
#include "ui/text/text_scale_out.h"
#include "ui/ui_kit_types.h"

namespace LumoKit::UI {
namespace {

using namespace Engine;

// Takes the info by pointer, as a script may have none to give; the usual spacing is then the
// answer.
float ResolveLineSpacing(std::shared_ptr<TextInfo> info, TextEx::FontNames names, float usual, float adjusted) {
  return info ? TextEx::ResolveLineSpacingForRenderedFonts(*info, names, usual, adjusted) : usual;
}

void RegisterTextEx(TypeRegistry& types) {
  // The spacing settings appear twice. The m_ fields are written raw and take effect when the rule
  // next runs, as on enabling; the properties go through the setters, which apply a change at
  // once. The entry for m_defaultRenderedFontLineSpacing lets a clone inherit the captured
  // spacing: with a usual spacing of 0 and a current one of 12, the clone would otherwise take 12
  // for its default.
  types.Class<TextEx, RtlText>("LumoKit.UI.TextEx")
      .Field<&TextEx::colors>("colors")
      .Field<&TextEx::materials>("materials")
      .Field<&TextEx::underlayColors>("underlayColors")
      .Method<&TextEx::SelectColor>("SelectColor")
      .Method<&TextEx::SelectMaterial>("SelectMaterial")
      .Method<&TextEx::SelectUnderlayColor>("SelectUnderlayColor")
      .Property<&TextEx::UnderlayColor, &TextEx::SetUnderlayColor>("UnderlayColor")
      .Transient()
      .Field<&TextEx::m_adjustLineSpacingByRenderedFont>("m_adjustLineSpacingByRenderedFont")
      .HostOnly()
      .Field<&TextEx::m_lineSpacingAdjustedFontNames>("m_lineSpacingAdjustedFontNames")
      .HostOnly()
      .Field<&TextEx::m_adjustedRenderedFontLineSpacing>("m_adjustedRenderedFontLineSpacing")
      .HostOnly()
      .Field<&TextEx::m_defaultRenderedFontLineSpacing>("m_defaultRenderedFontLineSpacing")
      .HostOnly()
      .Property<[](TextEx& text) { return text.m_adjustLineSpacingByRenderedFont; },
                &TextEx::SetAdjustLineSpacingByRenderedFont>("AdjustLineSpacingByRenderedFont")
      .Transient()
      .Property<[](TextEx& text) { return text.m_lineSpacingAdjustedFontNames; },
                &TextEx::SetLineSpacingAdjustedFontNames>("LineSpacingAdjustedFontNames")
      .Transient()
      .Property<[](TextEx& text) { return text.m_adjustedRenderedFontLineSpacing; },
                &TextEx::SetAdjustedRenderedFontLineSpacing>("AdjustedRenderedFontLineSpacing")
      .Transient()
      .Method<&TextEx::ApplyRenderedFontLineSpacing>("ApplyRenderedFontLineSpacing")
      .Static<&ResolveLineSpacing>("ResolveLineSpacingForRenderedFonts");
}

}  // namespace

void RegisterKitTextTypes(TypeRegistry& types) {
  // TextEx goes in before the two classes that name it as their base.
  RegisterTextEx(types);
  types.Class<MultiTextEx, TextEx>("LumoKit.UI.MultiTextEx")
      .Method<&MultiTextEx::StartScaleOutAnimation>("StartScaleOutAnimation");
  // The property clamps the angle and marks the vertices dirty, so a script that sets 90 gets 80;
  // the raw field keeps 90.
  Settings(types.Class<TextExPerspective, TextEx>("LumoKit.UI.TextExPerspective")
               .Property<&TextExPerspective::RotationAngle, &TextExPerspective::SetRotationAngle>("RotationAngle")
               .Transient())
      .AddHostOnly<&TextExPerspective::m_RotationAngle>("m_RotationAngle");
  // The Defaults at the end belongs to the text parameter of SetTextAndUpdate, the method just
  // before it.
  types.Class<AdaptiveTextSizer, Component>("LumoKit.UI.AdaptiveTextSizer")
      .Field<&AdaptiveTextSizer::maxWidth>("maxWidth")
      .Field<&AdaptiveTextSizer::continuousUpdate>("continuousUpdate")
      .Field<&AdaptiveTextSizer::updateDelay>("updateDelay")
      .Field<&AdaptiveTextSizer::forceLayoutRefresh>("forceLayoutRefresh")
      .Method<&AdaptiveTextSizer::UpdateTextSize>("UpdateTextSize")
      .Method<&AdaptiveTextSizer::ForceUpdate>("ForceUpdate")
      .Method<&AdaptiveTextSizer::SetTextAndUpdate>("SetTextAndUpdate")
      .Defaults("");
  types.Class<EmojiText, FontText>("LumoKit.UI.EmojiText")
      .Property<&EmojiText::SpriteAsset, &EmojiText::SetSpriteAsset>("spriteAsset")
      // From Text alone a clone would get the placeholders.
      .Property<&EmojiText::WrittenText, &EmojiText::SetText>("WrittenText")
      .HostOnly()
      .Method<&EmojiText::MeasureHeight>("MeasureHeight");
  using Match3::Animation::TextScaleOut;
  // Run reads the three settings anew in each frame, so a change during an animation takes hold at
  // once.
  types.Class<TextScaleOut, Component>("Match3.Animation.TextScaleOut")
      .Field<&TextScaleOut::charInterval>("charInterval")
      .Field<&TextScaleOut::scaleOutSpan>("scaleOutSpan")
      .Field<&TextScaleOut::scaleInSpan>("scaleInSpan")
      .Method<&TextScaleOut::StartAnimation>("StartAnimation")
      .HostOnly()
      .Method<&TextScaleOut::StopAnimation>("StopAnimation")
      .HostOnly();
}

}  // namespace LumoKit::UI
