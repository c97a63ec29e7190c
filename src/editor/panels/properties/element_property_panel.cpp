/*
 * Edits element records in place through rows of controls. ShowThumbnails lists the records, and a
 * thumbnail that is switched on hands its record to SetProperty, which shows the rows whose Tag
 * names a field that the record has and binds them through BindProperty. The listeners bound there
 * hold the record, write the new value into it and finish with Edited, which announces the change
 * and redraws the thumbnail. Target lists keep their entries and the record's vector in the same
 * order, so an entry's position finds its target.
 */
#include "editor/panels/properties/element_property_panel.h"

#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/element_ids.h"
#include "editor/model/tables/tables.h"
#include "editor/panels/properties/le_item_selector_panel.h"
#include "editor/shell/view_objects.h"
#include "platform/reflect/convert.h"
#include "platform/ui/controls/dropdown.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Looks the field up by its reflected name. An unknown name, a field that is nil in this record
// and the id itself all count as absent, so their rows stay hidden.
bool HasField(const ItemPtr& prop, std::string_view name) {
  const Field* field = ClassType<ItemProperty>().FindField(name);
  return field && name != "id" && !field->Get(ToValue(prop)).IsNil();
}

bool IsInTargetCategory(int32_t id) {
  const ElementRow row = Tables::GetItem(id);
  return row && row->editTargetCategory2 == "target";
}

}  // namespace

// The rows belong to the panel and are only hidden, while the thumbnails are copies made for one
// set of records and are destroyed.
void ElementPropertyPanel::Clear() {
  OnEditorLevelChanged();
  DestroyChildren(selectedGridContainer->GetTransform());
}

void ElementPropertyPanel::OnEditorLevelChanged() {
  for (const Ref<DetailEdit> row : GetComponentsInChildren<DetailEdit>(true)) SetShown(row, false);
}

Ref<GridItem> ElementPropertyPanel::ShowThumbnails(const std::vector<ItemPtr>& properties, bool show_extra_properties) {
  Clear();
  Ref<GridItem> first;
  for (const ItemPtr& prop : properties) {
    if (!prop) continue;
    const Ref<GridItem> thumbnail = ActiveCopy(templateGrid, selectedGridContainer->GetTransform());
    thumbnail->Reset();
    thumbnail->SetItem(prop->id);
    if (show_extra_properties) thumbnail->SetProperty(prop);
    thumbnail->SetToggle(selectedGridContainer->GetComponent<ToggleGroup>());
    // Switching a thumbnail off also fires this, hence the test of `on`.
    thumbnail->toggle->OnValueChanged.Add(Guarded(this, [this, thumbnail](bool on) {
      if (on) SetProperty(thumbnail->property);
    }));
    if (!first) first = thumbnail;
  }
  // Switched on without a notification, because the caller binds the returned thumbnail's record
  // itself and would otherwise bind it twice.
  if (first) first->toggle->SetIsOnWithoutNotify(true);
  return first;
}

// Only rows bound to a field count for the answer: a record with nothing but presets or untagged
// rows gives false.
bool ElementPropertyPanel::SetProperty(const ItemPtr& prop) {
  if (!prop) return false;
  bool bound = false;
  // The rows are collected before the first is bound. Binding a "targets" row replaces that list's
  // entries, which are DetailEdits too, so the new ones are not visited in this pass.
  for (const Ref<DetailEdit> row : GetComponentsInChildren<DetailEdit>(true)) {
    if (!row) continue;  // An entry of a list that has just been made anew.
    const std::string& tag = row->Tag;
    if (tag == "presets") {
      // A row with this tag has to be a DetailEdit_Preset. It depends on the element's id and not
      // on a field, and BindPreset decides whether it is shown.
      BindPreset(*row.As<DetailEdit_Preset>(), prop);
    } else if (HasField(prop, tag) && !(HasDerivedSize(prop->id) && (tag == "width" || tag == "height"))) {
      SetShown(row, true);
      BindProperty(row, prop, tag);
      bound = true;
    } else {
      // A row without a tag names no field and stays visible. One whose field is nil, or whose
      // width or height is derived from the element, is hidden.
      SetShown(row, tag.empty());
    }
  }
  OnRecordShown(*prop);
  return bound;
}

// A name without a branch here, such as "detail_targets", is passed over in silence, so an
// override can call this first and then handle its own names.
void ElementPropertyPanel::BindProperty(Ref<DetailEdit> view, const ItemPtr& prop, std::string_view field_name) {
  constexpr std::pair<std::string_view, std::optional<int32_t> ItemProperty::*> kPlainNumbers[] = {
      {"index", &ItemProperty::index},
      {"group", &ItemProperty::group},
      {"width", &ItemProperty::width},
      {"height", &ItemProperty::height}};
  for (const auto& [name, field] : kPlainNumbers) {
    if (name == field_name) return BindNumber(*view, prop, field, NumberEditor::kNoLimit);
  }

  if (field_name == "hp") {
    BindHp(*view, prop);
  } else if (field_name == "spawn") {
    // With 3 spawn configs the range is 0 to 3. The count is read when the row is bound, so a
    // config added later raises the limit only at the next binding.
    const size_t spawns = LevelDataProxy::Get()->RequireLevel()->config->spawnConfigs.size();
    BindNumber(*view, prop, &ItemProperty::spawn, static_cast<int32_t>(spawns));
  } else if (field_name == "color") {
    BindColor(*view, prop);
  } else if (field_name == "dirs") {
    BindDirections(*view, prop);
  } else if (field_name == "target") {
    view->SetItem(Deref(prop->target));
    SetClick(view, Guarded(this, [this, view, prop] { PickTarget(view, prop); }));
  } else if (field_name == "targets") {
    ShowTargets(prop);
    SetClick(view, Guarded(this, [this, prop] { AddTarget(prop); }));
  }
}

// The new value must already be in the record, since Announce runs first and its receivers may
// read it.
void ElementPropertyPanel::Edited(const ItemPtr& prop, Edit edit) {
  Announce(prop, edit);
  UpdateProperty(prop);
}

void ElementPropertyPanel::UpdateProperty(const ItemPtr& prop) {
  for (const Ref<GridItem> thumbnail : selectedGridContainer->GetComponentsInChildren<GridItem>(true)) {
    // Compares the records themselves and not their ids, because two records of the same element
    // can each have a thumbnail.
    if (thumbnail->property == prop) thumbnail->SetProperty(prop);
  }
  OnRecordShown(*prop);
}

void ElementPropertyPanel::BindNumber(DetailEdit& view, const ItemPtr& prop,
                                      std::optional<int32_t> ItemProperty::* field, int32_t max) {
  view.SetNumber(Deref((*prop).*field), 0, max);
  // Assigned, not added: the row is reused for other records, and a listener left from the last
  // one would write into that record too.
  view.numberEditor->onEditFinish = Guarded(this, [this, prop, field](int32_t value) {
    (*prop).*field = value;
    Edited(prop, Edit::Property);
  });
}

// The designer sees the stored hit points plus the element's offset. With an offset of 2, a stored
// 3 and an hpMin of 1, the row shows 5 and goes down to 3, which is stored as 1. With an offset of
// -1 the lowest stays 1, which is stored as 2.
void ElementPropertyPanel::BindHp(DetailEdit& view, const ItemPtr& prop) {
  const ElementRow row = Tables::GetItem(prop->id);
  const int64_t offset = row ? row->HpFake() : 0;
  // What is stored must not fall below the minimum: a file reads hit points of 0 as the element's default.
  const int32_t lowest = SaturatingAdd(prop->hpMin, std::max<int64_t>(offset, 0));
  view.SetNumber(SaturatingAdd(Deref(prop->hp), offset), lowest, prop->hpMax, row ? row->HpScale() : std::nullopt);
  view.numberEditor->onEditFinish = Guarded(this, [this, prop, offset](int32_t shown) {
    prop->hp = SaturatingAdd(shown, -offset);
    Edited(prop, Edit::PropertyAndSize);
  });
}

void ElementPropertyPanel::BindColor(DetailEdit& view, const ItemPtr& prop) {
  const Ref<Dropdown> choice = view.GetComponentInChildren<Dropdown>(true);
  // Cleared before the options and the value are set, so that a listener of the previous record
  // cannot write this record's color into that one.
  choice->OnValueChanged.Clear();
  choice->SetOptions({"蓝", "黄", "绿", "红", "紫", "橙", "Random"});
  // Stored colors start at 1 and the dropdown's indices at 0: a stored 4 selects index 3, "红", and
  // choosing "Random" at index 6 stores 7.
  choice->SetValue(SaturatingAdd(Deref(prop->color), -1));
  choice->OnValueChanged.Add(Guarded(this, [this, prop](int32_t index) {
    prop->color = index + 1;
    Edited(prop, Edit::Quiet);
  }));
}

// The toggle at position i stands for the Direction with value i, so the order of the toggles
// below the row matters.
void ElementPropertyPanel::BindDirections(DetailEdit& view, const ItemPtr& prop) {
  const auto toggles = view.GetComponentsInChildren<Toggle>(true);
  for (size_t i = 0; i < toggles.size(); ++i) {
    toggles[i]->OnValueChanged.Clear();
    toggles[i]->SetIsOn(prop->Faces(static_cast<Direction>(i)));
    toggles[i]->OnValueChanged.Add(Guarded(this, [this, prop, toggles, i](bool on) {
      // Switching one on switches all others off; switching one off touches only its own entry.
      // With four toggles, turning on the third leaves 0, 0, 1, 0 in dirs.
      for (size_t other = 0; other < toggles.size(); ++other) {
        if (other != i && !on) continue;
        const bool faces = on && other == i;
        At(Deref(prop->dirs), other) = faces ? 1 : 0;
        // Without a notification, or each toggle changed here would run its own listener and
        // announce the edit again.
        toggles[other]->SetIsOnWithoutNotify(faces);
      }
      Edited(prop, on ? Edit::PropertyAndSize : Edit::Property);
    }));
  }
}

void ElementPropertyPanel::BindPreset(DetailEdit_Preset& view, const ItemPtr& prop) {
  const LEGlobal::TargetPresets* presets = PresetsOf(prop->id);
  SetShown(view, presets != nullptr);
  if (!presets) return;
  view.Cleanup();
  for (const std::vector<int32_t>& targets : *presets) view.CreatePreset(prop, targets);
  view.onClick.Add(
      Guarded(this, [this, prop](const std::vector<int32_t>& targets) { ApplyPresetTargets(prop, targets); }));
}

ElementFilter ElementPropertyPanel::GetFilterFunc(int32_t id) const {
  return id == 44 ? ElementFilter(IsInTargetCategory) : nullptr;
}

// The parameters are taken by value because the coroutine is suspended while the picker is open,
// and a reference into the listener that started it might not last that long.
Task<> ElementPropertyPanel::PickTarget(Ref<DetailEdit> view, ItemPtr prop) {
  const int32_t id = co_await LEItemSelectorPanel::Popup(false, GetFilterFunc(prop->id));
  // Closing the picker answers 0, which leaves the record as it was.
  if (id <= 0) co_return;
  view->SetItem(id);
  prop->target = id;
  Edited(prop, Edit::Property);
}

Ref<DetailEdit> ElementPropertyPanel::CreateEntry(Ref<SceneObject> container, int32_t id) const {
  const Ref<DetailEdit> entry = ActiveCopy(templateItem, container->GetTransform());
  entry->GetTransform().SetLocalScale(Vector3::One() * 0.5f);
  entry->SetItem(id);
  return entry;
}

// Sibling 0 is not an entry, so the entry at sibling 3 has index 2.
std::optional<size_t> ElementPropertyPanel::IndexOf(Ref<DetailEdit> entry) {
  if (!entry) return std::nullopt;
  return static_cast<size_t>(entry->GetTransform().GetSiblingIndex() - 1);
}

// Destroyed at once, since old entries that lingered in the container would raise the sibling
// indices of the new ones and IndexOf would point past their targets.
void ElementPropertyPanel::DestroyEntries(Ref<SceneObject> container) {
  for (const Ref<DetailEdit> entry : container->GetComponentsInChildren<DetailEdit>(true)) {
    DestroyImmediate(entry->GetObject());
  }
}

// Replaces the listener, so that a row bound to one record after another acts on the latest only.
void ElementPropertyPanel::SetClick(Ref<DetailEdit> view, const Action<>& listener) {
  view->button->OnClick.Clear();
  view->button->OnClick.Add(listener);
}

void ElementPropertyPanel::ShowTargets(const ItemPtr& prop) {
  DestroyEntries(targetsContainer);
  for (const int32_t id : Deref(prop->targets)) CreateTargetItem(id, prop);
}

void ElementPropertyPanel::CreateTargetItem(int32_t target_id, const ItemPtr& prop) {
  const Ref<DetailEdit> entry = CreateEntry(targetsContainer, target_id);
  SetClick(entry, Guarded(this, [this, entry, prop] { ChangeTarget(entry, prop); }));
}

void ElementPropertyPanel::ApplyPresetTargets(const ItemPtr& prop, const std::vector<int32_t>& targets) {
  prop->targets = MakeList(targets);
  ShowTargets(prop);
  Edited(prop, Edit::Quiet);
}

Task<> ElementPropertyPanel::AddTarget(ItemPtr prop) {
  const int32_t id = co_await LEItemSelectorPanel::Popup(false, GetFilterFunc(prop->id));
  if (id <= 0) co_return;
  // The entry and the id both go to the end, which keeps the two lists in step.
  CreateTargetItem(id, prop);
  Deref(prop->targets).push_back(id);
  Edited(prop, Edit::Quiet);
}

Task<> ElementPropertyPanel::ChangeTarget(Ref<DetailEdit> entry, ItemPtr prop) {
  const int32_t id = co_await LEItemSelectorPanel::Popup(true, GetFilterFunc(prop->id));
  // Looked up after the wait, because the list can be rebuilt or shortened while the picker is
  // open. An entry destroyed by then gives no index and the answer is dropped.
  const std::optional<size_t> index = IndexOf(entry);
  if (!index || id == LEItemSelectorPanel::kClosed) co_return;
  std::vector<int32_t>& targets = Deref(prop->targets);
  if (id == LEItemSelectorPanel::kDelete) {
    // Value and entry go together. Deleting the second of 5, 8, 9 removes index 1, and the entry
    // of 9 moves from sibling 3 to 2, so it again matches its place in the vector.
    targets.erase(targets.begin() + CheckIndex(*index, targets.size()));
    DestroyImmediate(entry->GetObject());
  } else {
    At(targets, *index) = id;
    entry->SetItem(id);
  }
  Edited(prop, Edit::Quiet);
}

}  // namespace Match3Editor
