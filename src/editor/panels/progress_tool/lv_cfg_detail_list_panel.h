// The curves of the level that is selected in the step-progress tool.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "editor/panels/curves/lv_cfg_detail_prograss.h"
#include "editor/remote/progress/step_progress.h"

namespace Match3Editor {

// One curve of the level, given both as text and as a drawing of the same numbers.
class LvCfgDetailListItem final : public Engine::Component {
 public:
  void SetData(const StepProgressItem& curve);

  Engine::Ref<Engine::TextGraphic> stepTitle;
  Engine::Ref<Engine::TextGraphic> dataDetail;
  Engine::Ref<LvCfgDetailPrograss> prograss;
};

class LvCfgDetailListPanel final : public Engine::Component {
 public:
  // Leaves selected_ alone, so the next ShowSelected replaces whatever was drawn through here.
  void UpdateView(const StepProgressData& data);

  Engine::Ref<Engine::Transform> listItemContainer;
  Engine::Ref<LvCfgDetailListItem> listItemMeta;

 private:
  void OnCreate() override;
  void OnLevelSelected(const std::string& lv);
  void OnLevelUpdated(const std::string& lv);
  void ShowSelected();

  // Empty until the first click. Only the id is kept, so each redraw fetches the current curves.
  std::optional<std::string> selected_;
  // In the order of the drawn record's curves.
  std::vector<Engine::Ref<LvCfgDetailListItem>> rows_;
};

}  // namespace Match3Editor
