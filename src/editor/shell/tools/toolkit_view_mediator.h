// Between the palette and the bus. The handlers are bound to the window's controls by their names.
#pragma once

#include "editor/shell/tools/toolkit_view.h"
#include "editor/shell/view_mediator.h"

namespace Match3Editor {

class ToolkitViewMediator final : public ViewMediator<ToolkitView> {
 public:
  using ViewMediator::ViewMediator;

  void OnRegister() override;
  std::vector<std::string_view> NotificationInterests() const override;
  void HandleNotification(const Notification& note) override;

  void OnEraseButtonClicked();
  void OnCopyButtonClicked();
  void OnUndoButtonClicked();
  void OnRedoButtonClicked();
  void OnSaveLevelButtonClicked();
  // Saves first. What the level check finds is logged, and does not stop it.
  void OnTestLevelButtonClicked();
  void OnMaximumPropToggleChange(bool on) { maximum_prop_ = on; }
  void OnSuperColorBallToggleChange(bool on) { super_color_ball_ = on; }
  void OnSuperBombToggleChange(bool on) { super_bomb_ = on; }
  void OnCoordinateToggleChange(bool on);
  // Opens the choice of a curve, which counts while the toggle is on.
  void OnV4ToggleChange(bool on);

  Engine::Ref<Engine::Toggle> V4Toggle;

 private:
  void FitSpawnPoint();
  void ForgetCurve();
  void OnItemClick(Engine::Ref<Engine::SceneObject> entry, const ItemPtr& property);

  bool maximum_prop_ = false;
  bool super_color_ball_ = false;
  bool super_bomb_ = false;
  UseStepData curve_;
  int32_t curve_level_ = 0;  // The level for which it was chosen.
};

}  // namespace Match3Editor
