/*
 * Shows the spawn items of the current level as a list of views, and lets the user add or replace
 * them. Both paths wait for an item picker that is limited to items with the "drop" feature, then
 * change the level directly, announce OnLevelConfigChangeCommand and rebuild the list from the
 * level. The views are bound to positions in `spawnItems`, so a change to that list has to be
 * followed by TryUpdateView.
 */
#include "editor/panels/config/le_config_detail_panel.h"

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/panels/properties/le_item_selector_panel.h"
#include "platform/base/log.h"

namespace Match3Editor {

using namespace Engine;

namespace {

LevelMeta& Level() { return *LevelDataProxy::Get()->RequireLevel(); }

bool HasDropFeature(int32_t id) { return Tables::IsItemHasFeature(id, "drop"); }

// The side bar's property editor would go on with a spawn item, or with the limits of the former rules.
void GiveBackProperties() {
  LevelDataProxy::Get()->AnnounceBrush();
  EditorBus::Notify(Notifications::ToggleAllSideBarOff);
}

}  // namespace

void LEConfigDetailPanel::OnCreate() {
  m_showBtn->OnClick.Add(Guarded(this, [this] {
    // Folding and unfolding both rebuild the list, so it shows the level's present items whenever
    // it opens.
    m_root->SetActive(!m_root->ActiveSelf());
    TryUpdateView();
  }));
  m_addBtn->OnClick.Add(Guarded(this, [this] { AddItem(); }));
}

void LEConfigDetailPanel::ShowPanel() {
  GetObject().SetActive(true);
  GetTransform().SetAsLastSibling();
}

void LEConfigDetailPanel::HidePanel() {
  GetObject().SetActive(false);
  // ShowPanel leaves m_root alone, so the panel comes back folded after this.
  m_root->SetActive(false);
  GiveBackProperties();
}

void LEConfigDetailPanel::TryUpdateView() {
  // Children go from the front until one is left, which spares the last one. The loop counts the
  // remaining children, so it needs a destroy that takes effect at once.
  Transform& content = m_content->GetTransform();
  while (content.ChildCount() > 1) DestroyImmediate(content.GetChild(0)->GetObject());
  for (int32_t i = 0; i < std::ssize(Level().spawnItems); ++i) RefreshItem(i);
}

void LEConfigDetailPanel::RefreshItem(int32_t index) {
  const ItemPtr item = At(Level().spawnItems, index);
  // Files drop an empty list, and without one the property editor would have no row to add to.
  if (!Deref(item, "a spawn item").detail_targets) {
    item->detail_targets = Tables::GetItemDefaultProperty(item->id)->detail_targets;
  }

  const int32_t id = LEGlobal::SPAWN_ITEMS_OFFSET + index;
  const Ref<GridItem> view = ActiveCopy(templateItem, m_content->GetTransform());
  view->GetObject().SetName(std::to_string(id));
  // The count already includes the new view. With two items and the trailing child in place, the
  // third view makes four children and moves to index 2, just before the trailing one.
  view->GetTransform().SetSiblingIndex(m_content->GetTransform().ChildCount() - 2);
  view->SetProperty(item);
  view->SetSpawnId(id);
  view->UseButton(Guarded(this, [this, view, index] { OnItemPressed(view, index); }));
}

Task<> LEConfigDetailPanel::AddItem() {
  const int32_t id = co_await LEItemSelectorPanel::Popup(false, HasDropFeature);
  if (id > 0) CreateDetailTargetItem(id);
}

void LEConfigDetailPanel::CreateDetailTargetItem(int32_t id) {
  Level().AddSpawnItem(Tables::GetItemDefaultProperty(id));
  EditorBus::Notify<OnLevelConfigChangeCommand>();
  TryUpdateView();
}

Task<> LEConfigDetailPanel::OnItemPressed(Ref<GridItem> view, int32_t index) {
  if (m_toggle->IsOn()) co_return EditorBus::Notify<EditDropDetailCommand>(At(Level().spawnItems, index));

  const int32_t id = co_await LEItemSelectorPanel::Popup(true, HasDropFeature);
  // The list can be rebuilt while the picker is open, which destroys this view. The press is then
  // dropped, because `index` may no longer mean the same item.
  if (!view) co_return;
  if (id == LEItemSelectorPanel::kDelete) {
    // The rules refer to spawn items by position.
    Log::Info("暂不支持删除操作！！！！！！！");
  } else if (id > 0) {
    Level().ReplaceSpawnItem(index, Tables::GetItemDefaultProperty(id));
    EditorBus::Notify<OnLevelConfigChangeCommand>();
    GiveBackProperties();
    TryUpdateView();
  }
}

}  // namespace Match3Editor
