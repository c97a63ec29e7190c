/*
 * Carries out single snapshot entries on live objects. Each function whose name starts with To
 * looks at the entry's code, sets what it stands for and returns true, or returns false and leaves
 * the target alone. What the index means depends on the code: a place in the snapshot's vectors, a
 * plain number, an enum value, a preset, or a switch that is on unless 0. IsTarget tells
 * beforehand whether an object can take entries at all.
 */
#include "animation/effects/snapshots/applying.h"

#include "platform/ui/layout/grid_layout_group.h"
#include "ui/text/text_ex.h"

namespace Match3::Applying {
namespace {

using namespace Engine;
using enum EObjectProperty;

// Alignment codes run from 1 to 6; any other means the second, the middle.
constexpr int32_t kMiddle = 2;
// Guards the two tables below, which are read at code - 1.
bool IsAlignmentCode(int32_t code) { return code >= 1 && code <= 6; }

void SetAnchor(RichText& text, int32_t row, int32_t column) {
  // Anchors are numbered row by row, three to a row: row 1 and column 2 give 5, the middle right.
  text.SetAlignment(static_cast<TextAnchor>(3 * row + column));
}

// Top, middle, bottom, baseline, midline, capline.
void AlignVertically(RichText& text, int32_t code) {
  using enum TextExtent;
  // The last three codes share the middle row and differ only in the extent that is aligned.
  constexpr std::pair<int32_t, TextExtent> kRows[] = {{0, Lines},    {1, Lines},   {2, Lines},
                                                      {1, Baseline}, {1, Letters}, {1, Capitals}};
  const auto [row, extent] = kRows[(IsAlignmentCode(code) ? code : kMiddle) - 1];
  // The remainder is the present column, which is kept: anchor 5 with code 1 becomes 2, the upper
  // right.
  SetAnchor(text, row, static_cast<int32_t>(text.Alignment()) % 3);
  text.SetAlignedExtent(extent);
}

// Left, centre, right, justified, flush, the centre of the glyphs.
void AlignHorizontally(RichText& text, int32_t code) {
  using enum TextJustification;
  // Justified and flush text is anchored on the left; the sixth code does the same as the second.
  constexpr std::pair<int32_t, TextJustification> kColumns[] = {{0, None},      {1, None},  {2, None},
                                                                {0, Justified}, {0, Flush}, {1, None}};
  const auto [column, justification] = kColumns[(IsAlignmentCode(code) ? code : kMiddle) - 1];
  // The quotient is the present row, so the vertical alignment survives.
  SetAnchor(text, static_cast<int32_t>(text.Alignment()) / 3, column);
  text.SetJustification(justification);
}

// The tens are the vertical code and the units the horizontal one.
void Align(RichText& text, int32_t code) {
  // 23 is middle and right, anchor 5. One bad digit spoils both: 27 gives the middle both ways,
  // anchor 4, not the middle row with a default column.
  const bool valid = IsAlignmentCode(code / 10) && IsAlignmentCode(code % 10);
  AlignVertically(text, valid ? code / 10 : kMiddle);
  AlignHorizontally(text, valid ? code % 10 : kMiddle);
}

// Overflow, ellipsis, masking, truncate, scroll rect, page, linked. The masked kinds leave the cutting to a mask above
// the text, and the continued ones show their first part.
TextOverflow OverflowOf(int32_t mode) {
  // Modes 0, 2 and 4, and any unknown number, end up as overflow.
  if (mode == 1) return TextOverflow::Ellipsis;
  return mode == 3 || mode == 5 || mode == 6 ? TextOverflow::Truncate : TextOverflow::Overflow;
}

}  // namespace

// The index is a place in the vectors, with three components for position, angles and scale and
// two for the rest. Anchored position, size and offsets describe the same rectangle, so a later
// entry can alter what an earlier one set.
bool ToRectTransform(RectTransform& box, Entry entry, const SnapshotVectors& vectors) {
  const auto [code, index] = entry;
  switch (code) {
    case RectTransformPosition: box.SetPosition(vectors.GetVector3(index)); break;
    case RectTransformLocalPosition: box.SetLocalPosition(vectors.GetVector3(index)); break;
    case RectTransformEulerAngles: box.SetEulerAngles(vectors.GetVector3(index)); break;
    case RectTransformLocalEulerAngles: box.SetLocalEulerAngles(vectors.GetVector3(index)); break;
    case RectTransformLocalScale: box.SetLocalScale(vectors.GetVector3(index)); break;
    case RectTransformAnchoredPosition: box.SetAnchoredPosition(vectors.GetVector2(index)); break;
    case RectTransformAnchorMin: box.SetAnchorMin(vectors.GetVector2(index)); break;
    case RectTransformAnchorMax: box.SetAnchorMax(vectors.GetVector2(index)); break;
    case RectTransformSizeDelta: box.SetSizeDelta(vectors.GetVector2(index)); break;
    case RectTransformPivot: box.SetPivot(vectors.GetVector2(index)); break;
    case RectTransformOffsetMin: box.SetOffsetMin(vectors.GetVector2(index)); break;
    case RectTransformOffsetMax: box.SetOffsetMax(vectors.GetVector2(index)); break;
    default: return false;
  }
  return true;
}

// The index is the value itself, so font sizes are whole numbers. The combined alignment code sets
// both directions, while the two separate ones leave the other direction as it was.
bool ToRichText(RichText& text, Entry entry) {
  const auto [code, index] = entry;
  switch (code) {
    case RichTextEnableAutoSizing: text.SetAutoSize(index != 0); break;
    case RichTextAlignment: Align(text, index); break;
    case RichTextFontSize: text.SetFontSize(index); break;
    case RichTextFontSizeMax: text.SetFontSizeMax(index); break;
    case RichTextFontSizeMin: text.SetFontSizeMin(index); break;
    case RichTextFontStyle: text.SetFontStyle(static_cast<FontStyle>(index)); break;
    case RichTextOverflowMode: text.SetOverflow(OverflowOf(index)); break;
    case RichTextVerticalAlignment: AlignVertically(text, index); break;
    case RichTextHorizontalAlignment: AlignHorizontally(text, index); break;
    default: return false;
  }
  return true;
}

bool ToTextPresets(LumoKit::UI::TextEx& text, Entry entry) {
  switch (entry.code) {
    case TextColorIndex: text.SelectColor(entry.index); break;
    case TextUnderlayIndex: text.SelectUnderlayColor(entry.index); break;
    case TextMaterialIndex: text.SelectMaterial(entry.index); break;
    default: return false;
  }
  return true;
}

bool ToLayoutGroup(LayoutGroup& group, Entry entry, const SnapshotVectors& vectors) {
  const auto [code, index] = entry;
  if (code == LayoutChildAlignment) {
    group.SetChildAlignment(static_cast<TextAnchor>(index));
    return true;
  }
  // The range test relies on the grid codes being contiguous in the enum. A code put between them
  // would be accepted here, yet do nothing until it has a case below.
  const bool for_grids =
      code == LayoutStartCorner || (code >= LayoutGridStartAxis && code <= LayoutGridConstraintCount);
  if (auto* grid = dynamic_cast<GridLayoutGroup*>(&group)) {
    switch (code) {
      case LayoutStartCorner: grid->SetStartCorner(static_cast<GridCorner>(index)); break;
      case LayoutGridStartAxis: grid->SetStartAxis(static_cast<GridAxis>(index)); break;
      case LayoutGridCellSize: grid->SetCellSize(vectors.GetVector2(index)); break;
      case LayoutGridSpacing: grid->SetSpacing(vectors.GetVector2(index)); break;
      case LayoutGridConstraint: grid->SetConstraint(static_cast<GridConstraint>(index)); break;
      case LayoutGridConstraintCount: grid->SetConstraintCount(index); break;
      default: break;
    }
  }
  // A grid code on another kind of group changes nothing but still counts as handled, so the
  // caller does not take it for a refusal.
  return for_grids;
}

bool ToSwitch(Object& target, Entry entry) {
  auto* object = dynamic_cast<SceneObject*>(&target);
  // A scene object takes only the active code, and anything else only the enabled one.
  if (entry.code != (object ? ObjectActive : BehaviourEnabled)) return false;
  // The cast to a reference throws for a target that is neither a scene object nor a component;
  // EachEntry catches and logs what its callback throws.
  object ? object->SetActive(entry.index != 0) : dynamic_cast<Component&>(target).SetEnabled(entry.index != 0);
  return true;
}

bool IsTarget(Ref<Object> target) {
  // A rect transform needs its own test, as the last one turns transforms away.
  return target.As<SceneObject>() || target.As<RectTransform>() || (target.As<Component>() && !target.As<Transform>());
}

}  // namespace Match3::Applying
