/*
 * Opens and closes the side panels through their tabs, and keeps the size and page panels in step
 * with the level. The mediator turns each notification into calls on the bar, which feeds the
 * property editor and sets the tab by its object's name. The mediator also remembers the last
 * level's id, to tell a new level from a change to the same one.
 */
#include "editor/shell/tools/le_left_side_bar.h"

#include "editor/model/state/level_data_proxy.h"
#include "editor/shell/panel_interfaces.h"
#include "platform/ui/controls/toggle.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr std::string_view kDetailTab = "ToggleDetail";

}  // namespace

void LELeftSideBar::TogglePanel(std::string_view name, bool visible) {
  for (const Ref<Toggle> tab : GetComponentsInChildren<Toggle>()) {
    if (tab->Name() == name) return tab->SetIsOn(visible);
  }
}

void LELeftSideBar::ToggleAllOff() {
  for (const Ref<Toggle> tab : GetComponentsInChildren<Toggle>()) tab->SetIsOn(false);
}

void LELeftSideBar::ShowDetail(const ItemPtr& property) {
  if (!detailPanel) return;
  // SetProperties comes first because it switches the panel's object on or off, and the next line
  // reads that to decide whether the tab is on. A null record skips the editor and just turns the
  // tab off.
  if (property) detailPanel->GetComponent<PropertyEditor>()->SetProperties({property}, true);
  TogglePanel(kDetailTab, property && detailPanel->ActiveSelf());
}

void LELeftSideBar::ShowDetail(const std::vector<ItemPtr>& properties) {
  if (!detailPanel) return;
  detailPanel->GetComponent<PropertyEditor>()->SetProperties(properties, true);
  // Turns the tab on whatever the records hold, unlike the call for one record.
  TogglePanel(kDetailTab, true);
}

void LELeftSideBar::ShowDetailDrop(const ItemPtr& property) {
  if (detailPanel && property) detailPanel->GetTransform().SetAsLastSibling();
  ShowDetail(property);
}

// HandleNotification treats a name without a branch of its own as one that carries a level. A name
// added here needs a branch there unless its body is a LevelPtr.
std::vector<std::string_view> LELeftSideBarMediator::NotificationInterests() const {
  using namespace Notifications;
  return {SetElement,          CloseDetail,  SetDropElement,    CopyCell,   SizeChange,
          LevelDataLoaded,     EditingReDo,  EditingUnDo,       AddElement, ToggleAllSideBarOff,
          SizePanelPageChange, ScrollToPage, LevelConfigChanged};
}

void LELeftSideBarMediator::HandleNotification(const Notification& note) {
  using namespace Notifications;
  const std::string& name = note.Name();
  if (name == SetElement) {
    view_->ShowDetail(note.BodyOr<ItemPtr>());
  } else if (name == CloseDetail) {
    // Closes by showing a record of id 0, which also replaces the records that the property editor
    // held.
    view_->ShowDetail(MakeItem(0));
  } else if (name == SetDropElement) {
    view_->ShowDetailDrop(note.Body<ItemPtr>());
  } else if (name == CopyCell) {
    std::vector<ItemPtr> items = note.Body<CopiedCell>().Values();
    // A copied cell can have null entries, which are dropped before the list reaches the property
    // editor.
    std::erase(items, nullptr);
    view_->ShowDetail(items);
  } else if (name == AddElement || name == ToggleAllSideBarOff) {
    view_->ToggleAllOff();
  } else if (name == SizeChange || name == LevelConfigChanged) {
    // An order level has fewer rows than others.
    view_->sizePanel->OnSizeChange(LevelDataProxy::Get()->LevelMeta(), -1);
  } else if (name == SizePanelPageChange || name == ScrollToPage) {
    const auto& page = note.Body<PageInfo>();
    view_->sizePanel->OnSizeChange(page.data, page.index);
    view_->pagePanel->OnScrollToPage(page.index);
  } else {
    // What remains is LevelDataLoaded, EditingReDo and EditingUnDo.
    OnLevelShown(note.Body<LevelPtr>());
  }
}

void LELeftSideBarMediator::OnLevelShown(const LevelPtr& level) {
  view_->sizePanel->OnSizeChange(level, -1);
  const int32_t id = Deref(level, "the level").level;
  // An undo in level 12 finds 12 again and leaves the tabs alone; loading level 13 closes them.
  if (std::exchange(current_level_id_, id) != id) view_->ToggleAllOff();
  view_->pagePanel->OnPageChange();
}

}  // namespace Match3Editor
