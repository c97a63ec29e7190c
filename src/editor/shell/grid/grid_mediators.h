// Between the canvases and the bus: strokes become paint commands, and the model's changes are drawn.
#pragma once

#include "editor/shell/grid/grid_view.h"
#include "editor/shell/view_mediator.h"

namespace Match3Editor {

class GridViewMediator final : public ViewMediator<GridView> {
 public:
  using ViewMediator::ViewMediator;

  // A stroke paints the page on which it began. A page without an emitter takes no input.
  static void BindPageEvent(GridPage& page);

  std::vector<std::string_view> NotificationInterests() const override;
  void HandleNotification(const Notification& note) override;

 private:
  void PatchCell(const Notification& note) const;
};

class GridPreviewMediator final : public ViewMediator<GridPreview> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override { return {Notifications::LevelDataPreview}; }
  void HandleNotification(const Notification& note) override;
};

class EditViewMediator final : public ViewMediator<EditView> {
 public:
  using ViewMediator::ViewMediator;
};

}  // namespace Match3Editor
