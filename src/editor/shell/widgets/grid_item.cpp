/*
 * Draws an element record as a picture with small marks. SetProperty is the main way in: it keeps
 * the record, adds the marks for its properties, and picks the picture by the table row that fits
 * the record. The main picture is set through ShowPicture, with or without a colour variant, and
 * the tint is decided there too.
 */
#include "editor/shell/widgets/grid_item.h"

#include "editor/model/tables/element_ids.h"
#include "editor/model/tables/tables.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// The colour's number is the last part of the path, or the one before it when there are four to six.
std::string ColorVariant(std::string_view path, int32_t color) {
  // With color 5, "a_b_3" has three parts and becomes "a_b_5", while "a_b_3_c" has four and
  // becomes "a_b_5_c".
  std::vector<std::string> parts = Text::Split(path, "_");
  const size_t from_end = parts.size() >= 4 && parts.size() <= 6 ? 2 : 1;
  At(parts, parts.size() - from_end) = std::to_string(color);
  return Text::Join("_", parts);
}

std::string HpAndGroup(const ItemProperty& item) {
  std::vector<std::string> lines;
  // A single hit point goes unmentioned. The sum is taken in 64 bits: 3 with an HpFake of 2 gives
  // "x5".
  if (item.hp && item.hp != 1) {
    const ElementRow row = Tables::GetItem(item.id);
    lines.push_back(Format("x{0}", int64_t{*item.hp} + (row ? row->HpFake() : 0)));
  }
  if (item.group > 0) lines.push_back(Format("({0})", item.group));
  return Text::Join("\n", lines);
}

}  // namespace

void GridItem::Reset() {
  for (const Ref<TextGraphic> label : {text, textSpawn, textIndex}) label->SetText("");
  SetShown(subImage, false);
  dirContainer->SetActive(false);
  if (toggle) SetShown(toggle, false);
  if (button) SetShown(button, false);
  DestroyChildren(subContainer->GetTransform());
}

void GridItem::SetProperty(ItemPtr record) {
  const ItemProperty& item = Deref(record, "the element");
  // The reference stays valid after the move, because property now holds the same record.
  property = std::move(record);
  itemId = item.id;
  if (item.spawn) textSpawn->SetText(ToText(item.spawn));
  if (item.target) SetSubItem(*item.target);
  if (item.targets) SetSubItems(*item.targets);
  // Comes last, and so replaces the icons of targets if the record has both.
  if (item.detail_targets) SetSubItems_detail_target(*item.detail_targets);
  // Hit points and size choose among an element's variants, as they do when the level is saved.
  const ElementRow row = Tables::GetItem(item);
  // A record that has no row falls back on its own id.
  const int32_t shown_id = row ? row->Id : item.id;
  item.color ? SetItemByColor(shown_id, *item.color) : SetItem(shown_id);
  if (item.index > 0) textIndex->SetText(Format("({0})", item.index));
  text->SetText(HpAndGroup(item));
}

void GridItem::ShowPicture(int32_t id, std::shared_ptr<Sprite> sprite) {
  image->SetSprite(std::move(sprite));
  if (IsGroupBItemId(id)) image->SetColor(Color::Green());
}

void GridItem::SetItem(int32_t id) { ShowPicture(id, Services::LoadElementSprite(id)); }

void GridItem::SetItemByColor(int32_t id, int32_t color) {
  const ElementRow row = Tables::GetItem(id);
  // Without a row there is no path to vary; the two ids here keep their plain picture whatever the
  // colour.
  if (!row || id == kMowerId || id == 53) return SetItem(id);
  ShowPicture(id, Services::LoadSprite(ColorVariant(row->Path, color)));
}

void GridItem::SetSubItem(int32_t id) {
  subImage->SetSprite(Services::LoadElementSprite(id));
  if (Tables::GetItem(id)) SetShown(subImage, true);
}

void GridItem::SetSubItems(const std::vector<int32_t>& ids) {
  DestroyChildren(subContainer->GetTransform());
  for (int32_t id : ids) {
    const Ref<Image> icon = Instantiate(subImage, subContainer->GetTransform());
    icon->SetSprite(Services::LoadElementSprite(id));
    if (!Tables::GetItem(id)) return;
    // Needed because the icon is a copy of subImage, which Reset hides.
    SetShown(icon, true);
  }
}

void GridItem::SetSubItems_detail_target(const std::vector<ItemPtr>& items) {
  std::vector<int32_t> ids;
  for (const ItemPtr& item : items) ids.push_back(Deref(item, "a detail target").id);
  SetSubItems(ids);
}

void GridItem::SetDirs(const std::vector<int32_t>& dirs) {
  dirContainer->SetActive(true);
  // The children stand in the order of dirs, which needs an entry for each direction; one above 0
  // shows its child.
  for (int32_t i = 0; i < kDirectionCount; ++i) SetShown(dirContainer->GetTransform().GetChild(i), At(dirs, i) > 0);
}

void GridItem::SetSpawnId(int32_t id, float pos_y) {
  SetShown(textSpawnId, true);
  textSpawnId->SetText(std::to_string(id));
  if (pos_y != 0) textSpawnId->Box().SetAnchoredPosition({0, pos_y});
}

void GridItem::SetToggle(Ref<ToggleGroup> group) {
  toggle->SetGroup(group);
  SetShown(toggle, true);
}

void GridItem::UseButton(const Action<>& listener) {
  // The toggle gives way to the button, and the picture starts taking the pointer.
  if (toggle) SetShown(toggle, false);
  image->SetRaycastTarget(true);
  SetShown(button, true);
  // A view that is used again must not call its earlier listeners.
  button->OnClick.Clear();
  button->OnClick.Add(listener);
}

}  // namespace Match3Editor
