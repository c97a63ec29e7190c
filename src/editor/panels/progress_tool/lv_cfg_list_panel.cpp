/*
 * Shows the store's levels in a scrolling list and announces the one that is chosen, by a click or
 * by the jump field. Row indices are positions in the store's LocalVersionKeys, which is read anew
 * for each lookup. Rows exist only for levels in sight, so the selection is kept as a level id and
 * put on a row whenever MakeRow fills one. Changes to single levels either repaint a shown row or
 * ask Update for one rebuild.
 */
#include "editor/panels/progress_tool/lv_cfg_list_panel.h"

#include <algorithm>

#include "editor/model/time_stamps.h"
#include "editor/panels/progress_tool/lv_cfg_panel.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "editor/shell/view_objects.h"
#include "editor/shell/widgets/level_item_view.h"
#include "platform/base/format.h"
#include "platform/input/input.h"
#include "platform/ui/events/event_system.h"

namespace Match3Editor {

using namespace Engine;

namespace {

LvCfgListData& Store() { return LvCfgListData::Instance(); }

// The result is also the row's index in the list, because MakeRow reads the same vector.
std::optional<int32_t> IndexOf(const std::string& lv) {
  const std::vector<std::string>& keys = Store().LocalVersionKeys();
  const auto found = std::ranges::find(keys, lv);
  if (found == keys.end()) return std::nullopt;
  return static_cast<int32_t>(found - keys.begin());
}

}  // namespace

void LvCfgListItem::SetData(const std::string& name, const LvCfgListData::ItemStatus& item) {
  lv = name;
  textName->SetText("Lv. " + name);
  imageBg->SetColor(LevelItemView::StatusColor(item.status));
  // A NEW level shows its name alone. The texts are still filled below, but stay hidden.
  for (const Ref<TextGraphic> text : {authorText, timeText, versionText}) {
    SetShown(text, item.status != LevelItemStatus::NEW);
  }
  authorText->SetText(item.shown.author);
  timeText->SetText(TimeStamps::ConvertToDateTime(item.shown.time).ToString());
  versionText->SetText(Format("v {0}", item.shown.version));
}

void LvCfgListItem::OnClick() {
  OnSelect();
  // A copy: the listeners may give this row to another level.
  if (callback_) callback_(std::string(lv));
}

void LvCfgListPanel::OnCreate() {
  CfgNotification::Register(CfgConst::ConfigListUpdated, Bind<&LvCfgListPanel::UpdateListView>(this));
  CfgNotification::Register<std::string>(CfgConst::UpdateItemData, Bind<&LvCfgListPanel::UpdateItem>(this));
  listView->Initialize(0, Bind<&LvCfgListPanel::MakeRow>(this));
  go_btn->OnClick.Add(Bind<&LvCfgListPanel::Jump>(this));
}

void LvCfgListPanel::Update() {
  // Pays off what UpdateItem has put off, however many levels were announced since the last frame.
  if (rebuild_due_) UpdateListView();
  const bool pressed = Input::GetKeyDown(KeyCode::Return) || Input::GetKeyDown(KeyCode::KeypadEnter);
  if (!pressed || !EventSystem::Current().CanReach(go_btn->GetObject())) return;
  // A key that was the import dialog's may have closed it by now.
  const Ref<SceneObject> selected = EventSystem::Current().CurrentSelectedObject();
  if (!selected || !selected->GetComponentInParent<LvCfgImportPanel>(true)) Jump();
}

void LvCfgListPanel::UpdateListView() {
  rebuild_due_ = false;
  listView->SetItemCount(static_cast<int32_t>(Store().LocalVersionKeys().size()));
  listView->RefreshShownItems();
}

Ref<CellView> LvCfgListPanel::MakeRow(RecyclingList& list, int32_t index) {
  // No row for an index outside the keys, which the lookup below would read out of bounds.
  if (index < 0 || index >= std::ssize(Store().LocalVersionKeys())) return nullptr;
  const std::string& lv = Store().LocalVersionKeys()[index];
  const Ref<CellView> cell = list.GetCellView(listItemMeta);
  cell->GetObject().SetName("Lv" + lv);
  // The cell may have served another level, so its data, selection mark and callback are all set
  // again.
  const Ref<LvCfgListItem> row = cell->GetComponent<LvCfgListItem>();
  row->SetData(lv, Store().GetItemStatus(lv));
  lv == currentSelectedLv ? row->OnSelect() : row->OnDeselect();
  row->SetCallback(Bind<&LvCfgListPanel::ClickItem>(this));
  return cell;
}

Ref<LvCfgListItem> LvCfgListPanel::ShownRow(const std::string& lv) const {
  const std::optional<int32_t> index = IndexOf(lv);
  const Ref<CellView> cell = index ? listView->ShownItem(*index) : nullptr;
  return cell ? cell->GetComponent<LvCfgListItem>() : nullptr;
}

void LvCfgListPanel::UpdateItem(const std::string& lv) {
  // A pending rebuild will cover this level too. If 3000 levels are announced and the first has no
  // row, the other 2999 return here.
  if (rebuild_due_ || !Store().GetData(lv)) return;
  const Ref<LvCfgListItem> row = ShownRow(lv);
  // Without a row the level may be out of sight or new to the list, and only a rebuild brings in a
  // new one.
  rebuild_due_ = !row;
  if (row) row->SetData(lv, Store().GetItemStatus(lv));
}

void LvCfgListPanel::SetSelect(const std::string& lv, bool select) {
  // A level out of sight needs nothing here, as MakeRow marks it when its row is made.
  if (const Ref<LvCfgListItem> row = ShownRow(lv)) select ? row->OnSelect() : row->OnDeselect();
}

void LvCfgListPanel::ClickItem(const std::string& lv) {
  // The old mark goes first, so a second click on the same level leaves it selected.
  SetSelect(std::exchange(currentSelectedLv, lv), false);
  SetSelect(lv, true);
  CfgNotification::Send<std::string>(CfgConst::ClickLvCfgListItem, lv);
}

void LvCfgListPanel::Jump() {
  const std::string lv = lvInput->Text();
  if (lv.empty()) return CfgNotification::Send<std::string>(CfgConst::Toast, "请输入跳转id");
  const std::optional<int32_t> index = IndexOf(lv);
  if (!index) return CfgNotification::Send<std::string>(CfgConst::Toast, "Not found");
  listView->JumpTo(*index);
  // Takes the same way as a click, so the curves and the buttons follow the jump as well.
  ClickItem(lv);
}

}  // namespace Match3Editor
