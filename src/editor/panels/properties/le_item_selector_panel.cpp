/*
 * Runs the element picker and turns a click into the answer that a coroutine awaits. Popup opens
 * the view, Init fills it once with the table's elements, SetOffer fits it to the request, and a
 * WaitForResult method then suspends on a new completion source. Which source is set decides what
 * a click on an element does: tcs is answered with the id, while tcs_detail_targets opens the
 * detail editor, whose callback answers with the record.
 */
#include "editor/panels/properties/le_item_selector_panel.h"

#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/shell/dialogs/dialogs.h"
#include "editor/shell/services.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

namespace {

const std::string kConfigItemsGroup = "config_items";
constexpr float kSpawnIdHeight = 32.6f;

}  // namespace

Task<int32_t> LEItemSelectorPanel::Popup(bool can_delete, ElementFilter filter) {
  return Open()->WaitForResult({can_delete, std::move(filter)});
}

Task<int32_t> LEItemSelectorPanel::PopupWithItems(bool can_delete, ElementFilter filter) {
  return Open()->WaitForResult({can_delete, std::move(filter), true});
}

Task<ItemPtr> LEItemSelectorPanel::Popup(bool can_delete, ElementFilter filter, bool) {
  return Open()->WaitForResult_DetailTargets({can_delete, std::move(filter)});
}

Ref<LEItemSelectorPanel> LEItemSelectorPanel::Open() {
  const auto picker = Services::ShowView<LEItemSelectorPanel>();
  picker->GetTransform().SetAsLastSibling();
  picker->Init();
  PlayOpenAnimation(picker->bg, picker->main);
  return picker;
}

void LEItemSelectorPanel::Init() {
  // The element views are built at the first opening only; later picks just show or hide them.
  if (std::exchange(initialized_, true)) return;
  DestroyChildren(ItemContainer->GetTransform());
  for (const ElementRow& row : Tables::ItemList()) {
    const auto group = GetOrNewGroup(row->editTargetCategory.empty() ? "noGroup" : row->editTargetCategory);
    const Ref<SceneObject> view = ActiveCopy(ItemTemplate, group->groupRoot);
    view->SetName(row->Name);
    const Ref<Image> picture = view->GetComponentInChildren<Image>();
    picture->SetSprite(Services::LoadSprite(row->Path));
    if (IsGroupBItemId(row->Id)) picture->SetColor(Color::Green());
    view->GetComponent<LESelectableItem>()->itemId = row->Id;
    // The id is captured by value, because the row is a loop variable that is gone when the click
    // comes.
    view->GetComponent<Button>()->OnClick.Add(Guarded(this, [this, id = row->Id] { OnElementClicked(id); }));
  }
}

void LEItemSelectorPanel::Inititems() {
  // Emptied at each offer, even when spawn items are not wanted, so that none are left from an
  // earlier pick. GetOr avoids making the group only to clear it.
  if (const auto group = group_map_.GetOr(kConfigItemsGroup)) group->ClearChildren();
  if (!offer_.spawn_items) return;
  // A spawn item is known by its place in the level's list: the third one is answered as
  // SPAWN_ITEMS_OFFSET + 2.
  for (int32_t id = LEGlobal::SPAWN_ITEMS_OFFSET;
       const ItemPtr& item : LevelDataProxy::Get()->RequireLevel()->spawnItems) {
    const Ref<GridItem> view = ActiveCopy(templateGrid, GetOrNewGroup(kConfigItemsGroup)->groupRoot);
    view->GetObject().SetName(std::to_string(id));
    view->SetProperty(item);
    view->SetSpawnId(id, kSpawnIdHeight);
    view->UseButton(Guarded(this, [this, id] { AnswerPlain(id); }));
    ++id;
  }
}

Ref<ToolkitGroup> LEItemSelectorPanel::GetOrNewGroup(const std::string& group_name) {
  // A reference into the map, so the assignment below also stores the new group.
  Ref<ToolkitGroup>& group = group_map_[group_name];
  if (!group) {
    group = ActiveCopy(templateGroup, ItemContainer->GetTransform())->GetComponent<ToolkitGroup>();
    group->SetName(group_name);
  }
  return group;
}

void LEItemSelectorPanel::SetOffer(Offer offer) {
  offer_ = std::move(offer);
  Inititems();
  SetShown(btnDelete, offer_.can_delete);
  for (const auto item : ItemContainer->GetComponentsInChildren<LESelectableItem>(true)) {
    SetShown(item, !offer_.filter || offer_.filter(item->itemId));
  }
  // Groups come last, since they depend on which views the filter has left active. ActiveSelf asks
  // for a view's own state; a test that included its parents would keep a group hidden once it had
  // been hidden.
  for (const auto& [name, group] : group_map_) {
    const auto& views = group->groupRoot->GetObject().Children();
    SetShown(group, std::ranges::any_of(views, [](const auto& view) { return view->ActiveSelf(); }));
  }
}

Task<int32_t> LEItemSelectorPanel::WaitForResult(Offer offer) {
  // Sets a waiting detail pick aside in this coroutine. While it is gone, OnElementClicked answers
  // with a plain id instead of opening the detail editor.
  const auto interrupted = std::exchange(tcs_detail_targets, std::nullopt);
  // Copied before SetOffer overwrites it, to bring back the detail pick's filter and delete button
  // afterwards.
  const Offer interrupted_offer = offer_;
  const bool was_editing = detail->GetObject().ActiveSelf();
  detail->Hide();

  SetOffer(std::move(offer));
  const int32_t id = co_await tcs.emplace().GetTask();
  if (interrupted) {
    // The interrupted pick goes on where it stopped, with its offer and its editor, so the window
    // stays open.
    tcs_detail_targets = interrupted;
    SetOffer(interrupted_offer);
    SetShown(detail, was_editing);
  } else {
    Hide();
  }
  co_return id;
}

Task<ItemPtr> LEItemSelectorPanel::WaitForResult_DetailTargets(Offer offer) {
  // Drops a waiting plain pick, which keeps at most one source pending.
  tcs.reset();
  detail->Hide();
  SetOffer(std::move(offer));
  ItemPtr record = co_await tcs_detail_targets.emplace().GetTask();
  Hide();
  co_return record;
}

void LEItemSelectorPanel::OnElementClicked(int32_t id) {
  if (!tcs_detail_targets) return AnswerPlain(id);
  detail->Show();
  detail->SetProperties({Tables::GetItemDefaultProperty(id)}, true);
  detail->SetCallBack(Bind<&LEItemSelectorPanel::AnswerDetail>(this));
}

void LEItemSelectorPanel::AnswerPlain(int32_t id) {
  detail->Hide();
  // Emptied before the result is set, so that a pick which the resumed caller starts can put in
  // its own source without having it cleared here. With nothing pending the id is dropped.
  if (const auto pending = std::exchange(tcs, std::nullopt)) pending->SetResult(id);
}

void LEItemSelectorPanel::AnswerDetail(const ItemPtr& record) {
  if (const auto pending = std::exchange(tcs_detail_targets, std::nullopt)) pending->SetResult(record);
}

// Closing during an interrupting plain pick answers that pick alone, and the detail pick returns.
void LEItemSelectorPanel::onButtonClose() {
  EditorBus::Notify(Notifications::ItemSelectCancel);
  Dismiss(kClosed);
}

void LEItemSelectorPanel::onItemSelected(const std::string& arg) {
  Log::Info(arg);
  // "CLOSE" gives 0, "DELETE" gives -1 and "17" gives 17. During a detail pick the text is only
  // logged.
  if (tcs) AnswerPlain(arg == "CLOSE" ? kClosed : arg == "DELETE" ? kDelete : Parse<int32_t>(arg));
}

// A detail pick gets the special id wrapped in a record, so its callers read the id and need no
// test for null.
void LEItemSelectorPanel::Dismiss(int32_t id) { tcs ? AnswerPlain(id) : AnswerDetail(MakeItem(id)); }

}  // namespace Match3Editor
