// The editable list of a level's curves in the curve panel. An edit sends "StepProgressDataChanged".
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "editor/panels/curves/lv_cfg_detail_prograss.h"
#include "editor/remote/progress/step_progress.h"
#include "platform/ui/controls/input_field.h"

namespace Match3Editor {

// One curve. Text that cannot be read changes nothing.
class LECurveConfigDetailItem final : public Engine::Component {
 public:
  // Can be called repeatedly on the same row; each call replaces the held entry, the texts and the
  // chart.
  void SetData(StepProgressPtr data, size_t index);

  Engine::Ref<Engine::InputField> stepTitle;
  Engine::Ref<Engine::InputField> dataDetail;
  Engine::Ref<LvCfgDetailPrograss> prograss;

 private:
  void OnCreate() override;
  void ShowTexts();
  void OnStepTitleEndEdit(const std::string& text);
  void OnDataDetailEndEdit(const std::string& text);
  void Refuse(const std::string& error, std::string_view toast);
  // Stores currData in the shared curves and announces the change.
  void WriteBackCurrentData();

  // The row's own copy of the entry. It also serves to restore the texts after refused input.
  StepProgressItem currData;
  // The curves that the panel works on, shared and not copied, so a write here is seen there.
  StepProgressPtr parentData;
  // Position in the list of parentData, assigned anew by each SetData.
  size_t itemIndex = 0;
};

// The column of rows. It holds no curves itself, only the views that UpdateView fills.
class LECurveConfigDetailPaenl final : public Engine::Component {
 public:
  void ShowPanel() { GetObject().SetActive(true); }
  void HidePanel() { GetObject().SetActive(false); }
  void UpdateView(const StepProgressPtr& data);
  void ClearItemView();

  Engine::Ref<Engine::Transform> listItemContainer;
  // The model that is copied for each new row.
  Engine::Ref<LECurveConfigDetailItem> listItemMeta;

 private:
  // After UpdateView, the row at index i shows the curve at index i.
  std::vector<Engine::Ref<LECurveConfigDetailItem>> item_go_list;
};

}  // namespace Match3Editor
