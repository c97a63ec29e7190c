/*
 * Adds to the shared record editor a list of detail targets, its own presets and filters, and the
 * notices that an edit sends. SetProperties is the way in: it makes the thumbnails, binds the
 * first record and shows the panel only if that record has a row to edit. Edits then reach
 * Announce, where their kind decides who is told. A detail target is a whole record and not an id,
 * so it comes from the picker's detail pick.
 */
#include "editor/panels/properties/le_detail_panel.h"

#include <algorithm>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/panels/properties/le_item_selector_panel.h"

namespace Match3Editor {

using namespace Engine;

namespace {

bool CanDrop(int32_t id) {
  const ElementRow row = Tables::GetItem(id);
  return row && row->Drop();
}

// Looks for this very record in the level, so a brush of the same element does not count. Without
// a level the answer is false.
bool IsSpawnItem(const ItemPtr& prop) {
  const LevelPtr& level = LevelDataProxy::Get()->LevelMeta();
  return level && std::ranges::count(level->spawnItems, prop) > 0;
}

}  // namespace

void LEDetailPanel::OnCreate() {
  m_okBtn->OnClick.Add(Guarded(this, [this] { GetObject().SetActive(false); }));
}

void LEDetailPanel::SetProperties(const std::vector<ItemPtr>& properties, bool show_extra_properties) {
  // When all records are null the old thumbnails are gone, but the panel stays as shown or hidden
  // as it was.
  if (const Ref<GridItem> first = ShowThumbnails(properties, show_extra_properties)) {
    GetObject().SetActive(SetProperty(first->property));
  }
}

void LEDetailPanel::BindProperty(Ref<DetailEdit> view, const ItemPtr& prop, std::string_view field_name) {
  ElementPropertyPanel::BindProperty(view, prop, field_name);
  if (field_name == "detail_targets") {
    DestroyEntries(detailTargetsContainer);
    for (const ItemPtr& target : Deref(prop->detail_targets)) CreateDetailTargetItem(Deref(target).id, prop);
    SetClick(view, Guarded(this, [this, prop] { AddDetailTarget(prop); }));
  } else if (field_name == "index" || field_name == "group" || field_name == "width" || field_name == "height") {
    // Sent when the row is bound, before any edit, so merely selecting a record with such a field
    // sends it.
    EditorBus::Notify<LEDetailCommand>(prop);
  }
}

ElementFilter LEDetailPanel::GetFilterFunc(int32_t id) const {
  return id == 60 ? ElementFilter(CanDrop) : ElementPropertyPanel::GetFilterFunc(id);
}

const LEGlobal::TargetPresets* LEDetailPanel::PresetsOf(int32_t id) const {
  if (id == 21 || id == 65) return &LEGlobal::DefaultTargets21;
  return id == 48 || id == 93 ? &LEGlobal::DefaultTargetsLightBox : nullptr;
}

// A Quiet edit of a brush sends nothing. An hp edit of a spawn item passes every test here: it
// sends ElementPropertyChange and LEDetailCommand for its kind, then DetailEditorFinsh and
// OnLevelConfigChangeCommand because it is a spawn item.
void LEDetailPanel::Announce(const ItemPtr& prop, Edit edit) {
  if (edit == Edit::Property || edit == Edit::PropertyAndSize) {
    EditorBus::Notify(Notifications::ElementPropertyChange, prop);
  }
  if (edit == Edit::PropertyAndSize) EditorBus::Notify<LEDetailCommand>(prop);
  if (edit == Edit::DetailTargets || IsSpawnItem(prop)) EditorBus::Notify(Notifications::DetailEditorFinsh);
  // Unlike a brush, a spawn item is part of the level, and a level that counts as unchanged is not saved.
  if (IsSpawnItem(prop)) EditorBus::Notify<OnLevelConfigChangeCommand>();
}

void LEDetailPanel::CreateDetailTargetItem(int32_t target_id, const ItemPtr& prop) {
  const Ref<DetailEdit> entry = CreateEntry(detailTargetsContainer, target_id);
  SetClick(entry, Guarded(this, [this, entry, prop] { ChangeDetailTarget(entry, prop); }));
}

Task<> LEDetailPanel::AddDetailTarget(ItemPtr prop) {
  const ItemPtr target = co_await LEItemSelectorPanel::Popup(false, GetFilterFunc(prop->id), false);
  // A closed picker answers with a record whose id is 0, not with null, so the id is what has to
  // be tested.
  if (target->id <= 0) co_return;
  CreateDetailTargetItem(target->id, prop);
  // The record goes in with the properties set in the picker, while its entry shows only the id.
  Deref(prop->detail_targets).push_back(target);
  Edited(prop, Edit::DetailTargets);
}

Task<> LEDetailPanel::ChangeDetailTarget(Ref<DetailEdit> entry, ItemPtr prop) {
  const ItemPtr target = co_await LEItemSelectorPanel::Popup(true, GetFilterFunc(prop->id), false);
  // Taken after the wait, as the entry may have moved or been destroyed in the meantime.
  const std::optional<size_t> index = IndexOf(entry);
  if (!index || target->id == LEItemSelectorPanel::kClosed) co_return;
  std::vector<ItemPtr>& targets = Deref(prop->detail_targets);
  if (target->id == LEItemSelectorPanel::kDelete) {
    targets.erase(targets.begin() + CheckIndex(*index, targets.size()));
    DestroyImmediate(entry->GetObject());
  } else {
    // Replaces the whole record, so properties set on the former target do not carry over.
    At(targets, *index) = target;
    entry->SetItem(target->id);
  }
  Edited(prop, Edit::DetailTargets);
}

}  // namespace Match3Editor
