/*
 * Puts authored values back onto live images, texts, rectangles, layout groups and other targets.
 * A public call finds a snapshot by index or key and walks its states entry by entry; the target's
 * runtime type picks the handler, and the entry's code picks the setter. An entry's index is
 * either a place in the shared storage or the number of a preset on the target. A handler answers
 * false for a code it does not take.
 */
#include "animation/effects/snapshots/components_save_load.h"

#include "animation/effects/snapshots/applying.h"
#include "platform/ui/layout/layout_group.h"
#include "ui/graphics/image_ex.h"
#include "ui/text/text_ex.h"

namespace Match3 {
namespace {

using namespace Engine;
using LumoKit::UI::ImageEx;
using LumoKit::UI::TextEx;
using Storage = ComponentsSaveLoad::Storage;
using Entry = ComponentsSaveLoad::ObjectProperty;
using enum EStoredProperty;

// Falls back for a null list as well as for an index below 0 or past the end: with 3 entries, 2 is
// the last index that reads the list. Result may differ from T, which lets GetString tell an
// absent string from an empty one.
template <class T, class Result = T>
Result EntryOr(const List<T>& list, int32_t index, Result fallback = {}) {
  return list && index >= 0 && index < std::ssize(*list) ? Result((*list)[index]) : fallback;
}

bool ApplyToImage(Image& image, Entry entry, const Storage& storage) {
  auto* presets = dynamic_cast<ImageEx*>(&image);
  // A plain Image has no presets. This guard turns the preset codes away for it, so the pointer is
  // not null in the three preset cases below.
  if (!presets && entry.property != ImageSprite && entry.property != ImageColor) return false;
  switch (entry.property) {
    case ImageSprite: image.SetSprite(storage.GetSprite(entry.index)); break;
    case ImageColor: image.SetColor(storage.GetColor(entry.index)); break;
    case ImageColorIndex: presets->SelectColor(entry.index); break;
    case ImageSpriteIndex: presets->SelectSprite(entry.index); break;
    case ImageMaterialIndex: presets->SelectMaterial(entry.index); break;
    default: return false;
  }
  return true;
}

// Of the sizes and alignments, a TextEx takes only the largest font size.
bool ApplyToText(RichText& text, Entry entry, const Storage& storage) {
  switch (entry.property) {
    case RichTextColor: text.SetColor(storage.GetColor(entry.index)); return true;
    case RichTextMaterial: text.SetMaterial(storage.GetMaterial(entry.index)); return true;
    case RichTextFontSizeMax: return Applying::ToRichText(text, entry);
    default:
      if (auto* presets = dynamic_cast<TextEx*>(&text)) return Applying::ToTextPresets(*presets, entry);
      return entry.property == Empty || Applying::ToRichText(text, entry);
  }
}

bool ApplyEntry(Object& target, Entry entry, const Storage& storage) {
  // Images and texts are tested before Empty, so their handlers meet such entries themselves:
  // ApplyToImage answers false to one, ApplyToText answers true for a plain RichText.
  if (auto* image = dynamic_cast<Image*>(&target)) return ApplyToImage(*image, entry, storage);
  if (auto* text = dynamic_cast<RichText*>(&target)) return ApplyToText(*text, entry, storage);
  if (entry.property == Empty) return true;
  if (auto* box = dynamic_cast<RectTransform*>(&target)) return Applying::ToRectTransform(*box, entry, storage);
  if (auto* group = dynamic_cast<LayoutGroup*>(&target)) return Applying::ToLayoutGroup(*group, entry, storage);
  return Applying::ToSwitch(target, entry);
}

}  // namespace

Vector2 Storage::GetVector2(int32_t index) const { return EntryOr(Vector2List, index); }
Vector3 Storage::GetVector3(int32_t index) const { return EntryOr(Vector3List, index); }
Color Storage::GetColor(int32_t index) const { return EntryOr(ColorList, index, Color::White()); }
std::shared_ptr<Sprite> Storage::GetSprite(int32_t index) const { return EntryOr(SpriteList, index); }
std::shared_ptr<Material> Storage::GetMaterial(int32_t index) const { return EntryOr(MaterialList, index); }
std::optional<std::string> Storage::GetString(int32_t index) const {
  return EntryOr(StringList, index, std::optional<std::string>());
}

void ComponentsSaveLoad::Snapshot::Apply(const Storage& storage) const {
  // The loop runs over a copy, so it stays valid, and the states stay alive, if a setter leads to
  // code that edits objectStates.
  for (const auto& state : std::vector(objectStates)) {
    if (!state) continue;
    Applying::EachEntry(*state, [&](Object& target, Entry entry) { return ApplyEntry(target, entry, storage); });
  }
}

void ComponentsSaveLoad::ApplyIndex(int32_t index) { Apply(Applying::FindOrWarn(*this, index)); }

void ComponentsSaveLoad::ApplyKey(std::string_view key) { Apply(Applying::FindOrWarn(*this, key)); }

bool ComponentsSaveLoad::TryApplyKey(std::string_view key) { return Apply(Applying::Find(snapshots, key)); }

bool ComponentsSaveLoad::HasKey(std::string_view key) const { return Applying::Find(snapshots, key) != nullptr; }

bool ComponentsSaveLoad::Apply(const std::shared_ptr<Snapshot>& snapshot) const {
  // A copy, which shares the lists: a script may replace the storage meanwhile.
  if (snapshot) snapshot->Apply(storage ? *storage : Storage());
  // Tells only whether there was a snapshot, not whether its entries took effect.
  return snapshot != nullptr;
}

}  // namespace Match3
