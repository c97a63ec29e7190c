// Chooses the step-progress curve for test play, and hands it to the palette on Close. The curves come from the files
// of the step-progress tool. Edits last as long as the editor's scene; no file is ever written.
#pragma once

#include <optional>
#include <string>

#include "editor/panels/curves/curve_list.h"
#include "editor/shell/level_editor.h"
#include "editor/shell/view_mediator.h"
#include "editor/shell/widgets/number_editor.h"
#include "platform/base/ordered_map.h"
#include "platform/ui/controls/toggle.h"

namespace Match3Editor {

class LECurveConfigPanel final : public Engine::Component {
 public:
  void ShowPanel(int32_t level_id);
  void HidePanel() { GetObject().SetActive(false); }
  void UpdateView();

  Engine::Ref<Engine::Toggle> toggle;
  Engine::Ref<NumberEditor> numberEditor;
  Engine::Ref<Engine::Button> btnClose;
  Engine::Ref<Engine::Button> btnEditor;
  Engine::Ref<Engine::Button> btnAdd;
  Engine::Ref<Engine::Button> btnLoad;
  Engine::Ref<LECurveConfigDetailPaenl> detailPanel;

 private:
  void OnCreate() override;
  void CacheLocalCfg();
  void LoadLevelCfg();
  StepProgressPtr ReadCurves() const;
  void SetNumberEditorData();
  const StepProgressItem* FindCurve(int32_t step_offset) const;
  int32_t CalculateNewStepOffset() const;
  void OnCloseBtnClicked();
  void OnAddBtnClicked();
  void OnLoadBtnClicked();

  Engine::OrderedMap<int32_t, StepProgressPtr> cacheCfgMap;
  // Paths by level id, as they were at the first opening.
  std::optional<Engine::OrderedMap<std::string, std::string>> localCfgMap;
  StepProgressPtr currData;
  int32_t currStepOffset = kNoStepOffset;
  int32_t currLevelId = 0;
};

class LECurveConfigPanelMediator final : public ViewMediator<LECurveConfigPanel> {
 public:
  using ViewMediator::ViewMediator;

  std::vector<std::string_view> NotificationInterests() const override {
    return {Notifications::OpenV4Panel, Notifications::StepProgressDataChanged};
  }
  void HandleNotification(const Notification& note) override;
};

}  // namespace Match3Editor
