// The tabs that open the side panels, and their mediator, which opens and closes them as the work goes on.
#pragma once

#include <string_view>
#include <vector>

#include "editor/shell/tools/page_panels.h"
#include "editor/shell/view_mediator.h"

namespace Match3Editor {

class LELeftSideBar final : public Engine::Component {
 public:
  // By the name of the tab's object.
  void TogglePanel(std::string_view name, bool visible);
  void ToggleAllOff();
  // Opens the property editor if the record has anything to edit, and closes it otherwise.
  void ShowDetail(const ItemPtr& property);
  void ShowDetail(const std::vector<ItemPtr>& properties);
  // The same as for one record, above whatever dialog is open.
  void ShowDetailDrop(const ItemPtr& property);

  // The object that has the PropertyEditor. A scene without one edits no properties.
  Engine::Ref<Engine::SceneObject> detailPanel;
  Engine::Ref<LESizePanel> sizePanel;
  Engine::Ref<LEPagePanel> pagePanel;
};

class LELeftSideBarMediator final : public ViewMediator<LELeftSideBar> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override;
  void HandleNotification(const Notification& note) override;

 private:
  void OnLevelShown(const LevelPtr& level);

  int32_t current_level_id_ = 0;
};

}  // namespace Match3Editor
