// The side panels that act on one page. Each keeps its own page number; the bus keeps them in step with the canvas.
#pragma once

#include <string>

#include "editor/model/level/level_meta.h"
#include "editor/shell/widgets/detail_edit.h"

namespace Match3Editor {

class PagePanelBase : public Engine::Component {
 public:
  Engine::Ref<Engine::TextGraphic> textSize;
  Engine::Ref<DetailEdit> pageEdit;

 protected:
  // Of the open level; 0 when there is none.
  static int32_t PageCount();
  void ShowPageIndex() const;
  void ClampPageIndex();

  int32_t page_index_ = 0;

 private:
  void OnCreate() override;
  void OnEnable() override { ShowPageIndex(); }
  void OnEditFinish(int32_t page_index);
};

class LEPagePanel final : public PagePanelBase {
 public:
  // "add" inserts a page at the current one, and "add_last" appends one.
  void ModifyPageAdd(const std::string& dir);
  // Any other word deletes the current page, unless it is the only one.
  void ModifyPageSub(const std::string& dir);
  void OnPageChange();
  void OnScrollToPage(int32_t page_index);
};

// Its first eight buttons add, remove, remove and add a row, and then a column.
class LESizePanel final : public PagePanelBase {
 public:
  // Such as "up,add".
  void ModifySize(const std::string& dir);
  // A negative index keeps the panel's page.
  void OnSizeChange(const LevelPtr& meta, int32_t index);

 private:
  struct Allowed {
    bool add_row = false, drop_row = false, add_column = false, drop_column = false;
  };

  void EnableButtons(Allowed allowed) const;
};

}  // namespace Match3Editor
