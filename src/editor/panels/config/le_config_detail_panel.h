// The level's spawn items, beside the configuration dialog. They belong to the level and not to the dialog's copy of
// the rules, so an edit here counts at once, however the dialog is closed.
#pragma once

#include "editor/shell/ui_node.h"
#include "editor/shell/view_mediator.h"
#include "editor/shell/widgets/grid_item.h"
#include "platform/scene/task.h"

namespace Match3Editor {

class LEConfigDetailPanel final : public UINode {
 public:
  void ShowPanel();
  // Also folds the list, and gives the side bar's property editor back to the brush.
  void HidePanel();
  void TryUpdateView();

  // Its last child stays; the items stand before it.
  Engine::Ref<Engine::SceneObject> m_content;
  // What m_showBtn folds and unfolds.
  Engine::Ref<Engine::SceneObject> m_root;
  Engine::Ref<Engine::Button> m_showBtn;
  Engine::Ref<GridItem> templateItem;
  Engine::Ref<Engine::Button> m_addBtn;
  // While it is on, pressing an item opens its properties instead of the picker.
  Engine::Ref<Engine::Toggle> m_toggle;

 private:
  void OnCreate() override;
  void RefreshItem(int32_t index);
  Engine::Task<> AddItem();
  void CreateDetailTargetItem(int32_t id);
  Engine::Task<> OnItemPressed(Engine::Ref<GridItem> view, int32_t index);
};

class LEConfigDetailPanelMediator final : public ViewMediator<LEConfigDetailPanel> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override { return {Notifications::DetailEditorFinsh}; }
  void HandleNotification(const Notification&) override { view_->TryUpdateView(); }
};

}  // namespace Match3Editor
