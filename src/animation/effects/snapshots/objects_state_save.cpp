/*
 * Applies snapshots that hold their own vectors and paddings, and lets one snapshot trigger
 * another. ObjectsStateSave finds the snapshot, which walks its states and hands each entry to the
 * handler for the target's runtime type. Codes with special needs are dealt with here, and the
 * rest go on to the shared Applying helpers. While it runs, a snapshot counts itself as being
 * applied, and nested entries check that count to stop a cycle.
 */
#include "animation/effects/snapshots/objects_state_save.h"

#include "animation/effects/snapshots/applying.h"
#include "ui/graphics/image_ex.h"
#include "ui/text/text_ex.h"

namespace Match3 {
namespace {

using namespace Engine;
using LumoKit::UI::ImageEx;
using LumoKit::UI::TextEx;
using enum EObjectProperty;

// The rotation is stored as Euler angles in the snapshot's vector3List and becomes a quaternion
// only here.
bool ApplyToRectTransform(RectTransform& box, ObjectProperty entry, const Snapshot& snapshot) {
  if (entry.property != RectTransformLocalRotation) return Applying::ToRectTransform(box, entry, snapshot);
  box.SetLocalRotation(Quaternion::Euler(snapshot.GetVector3(entry.index)));
  return true;
}

bool ApplyToLayoutGroup(LayoutGroup& group, ObjectProperty entry, const Snapshot& snapshot) {
  if (entry.property != LayoutPadding) return Applying::ToLayoutGroup(group, entry, snapshot);
  group.SetPadding(At(snapshot.rectList, entry.index));
  return true;
}

bool ApplyToSave(ObjectsStateSave& save, ObjectProperty entry) {
  if (entry.property != ObjectsStateSaveIndex) return false;
  // The check must come before ApplyIndex: if A applies B and B has an entry for A, A's count is
  // still 1 and the throw ends the recursion. An index without a snapshot passes the check and
  // gets its warning from ApplyIndex.
  if (const auto nested = Applying::Find(save.snapshots, entry.index); nested && nested->IsBeingApplied()) {
    throw InvalidOperationError(Format("the snapshot '{0}' leads back to itself", nested->key));
  }
  save.ApplyIndex(entry.index);
  return true;
}

bool ApplyToImage(ImageEx& image, ObjectProperty entry) {
  switch (entry.property) {
    case ImageSpriteIndex: image.SelectSprite(entry.index); break;
    case ImageColorIndex: image.SelectColor(entry.index); break;
    case ImageMaterialIndex: image.SelectMaterial(entry.index); break;
    case ImagePixelsPerUnitMultiplierIndex: image.SelectPixelsPerUnitMultiplier(entry.index); break;
    default: return false;
  }
  return true;
}

bool HandleRichText(Object& target, ObjectProperty entry) {
  const auto [code, index] = entry;
  if (auto* presets = dynamic_cast<TextEx*>(&target); presets && code == TextUnderlayIndex) {
    presets->SelectUnderlayColor(index);
  }
  // Empty and the preset codes count as handled without being applied, so a walk over a whole
  // state does not report them. For a TextEx, ApplyToTextEx applies presets when their own entry
  // comes up.
  return code == Empty || (code >= TextColorIndex && code <= TextMaterialIndex) ||
         Applying::ToRichText(dynamic_cast<RichText&>(target), entry);
}

// An entry for the size, style or a single alignment applies all rich-text entries of its state. Only so do
// auto-sizing and the combined alignment reach a TextEx, which refuses them on their own.
bool ApplyToTextEx(TextEx& text, ObjectProperty entry, const ObjectState& state) {
  // The range test relies on the order of the enumerators. Three such entries in one state cause
  // three full walks; HandleRichText does not call back into this function, so the walks do not
  // nest further.
  if (entry.property >= RichTextFontSize && entry.property <= RichTextHorizontalAlignment) {
    Applying::EachEntry(state, HandleRichText);
    return true;
  }
  if (entry.property == TextUnderlayIndex) {
    LumoKit::LumoLog::DebugFormat("proj/comp/> TextUnderlayIndex {0}", entry.index);
  }
  return Applying::ToTextPresets(text, entry);
}

bool ApplyEntry(Object& target, ObjectProperty entry, const ObjectState& state, const Snapshot& snapshot) {
  if (entry.property == Empty) return true;
  if (auto* box = dynamic_cast<RectTransform*>(&target)) return ApplyToRectTransform(*box, entry, snapshot);
  if (auto* save = dynamic_cast<ObjectsStateSave*>(&target)) return ApplyToSave(*save, entry);
  // TextEx has to be tested before RichText, since a TextEx passes that test too and would miss
  // its presets.
  if (auto* text = dynamic_cast<TextEx*>(&target)) return ApplyToTextEx(*text, entry, state);
  if (dynamic_cast<RichText*>(&target)) return HandleRichText(target, entry);
  if (auto* group = dynamic_cast<LayoutGroup*>(&target)) return ApplyToLayoutGroup(*group, entry, snapshot);
  if (auto* image = dynamic_cast<ImageEx*>(&target)) return ApplyToImage(*image, entry);
  return Applying::ToSwitch(target, entry);
}

}  // namespace

void Snapshot::Apply() {
  // A count rather than a flag: if the same snapshot is applied again from within, the inner run
  // takes it from 2 to 1 and the outer one still shows. ScopeExit lowers it on an exception as
  // well.
  ++applying_;
  const ScopeExit done([this] { --applying_; });
  for (const auto& state : std::vector(objectStates)) {
    if (!state) continue;
    Applying::EachEntry(*state,
                        [&](Object& target, ObjectProperty entry) { return ApplyEntry(target, entry, *state, *this); });
  }
}

void ObjectsStateSave::ApplyIndex(int32_t index) {
  // The local pointer keeps the snapshot alive until Apply returns, even if an entry changes the
  // list it came from.
  if (const auto snapshot = Applying::FindOrWarn(*this, index)) snapshot->Apply();
}

void ObjectsStateSave::ApplyKey(std::string_view key) {
  if (const auto snapshot = Applying::FindOrWarn(*this, key)) snapshot->Apply();
}

}  // namespace Match3
