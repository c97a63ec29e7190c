/*
 * Lets the user choose one of a level's curves by its step offset. ShowPanel lists the curve files
 * once, takes the level's curves from the cache or reads them, and fills both the rows and the
 * number editor. The cache, currData and the rows share one object, so edits survive closing the
 * panel and switching levels until Load drops the entry. Closing sends the choice as UseStepData.
 */
#include "editor/panels/curves/le_curve_config_panel.h"

#include <algorithm>

#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/shell/panel_interfaces.h"
#include "editor/shell/services.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"

namespace Match3Editor {

using namespace Engine;

void LECurveConfigPanel::OnCreate() {
  numberEditor->onEditFinish = Guarded(this, [this](int32_t value) { currStepOffset = value; });
  btnClose->OnClick.Add(Bind<&LECurveConfigPanel::OnCloseBtnClicked>(this));
  btnEditor->OnClick.Add(Bind<&LECurveConfigDetailPaenl::ShowPanel>(detailPanel));
  btnAdd->OnClick.Add(Bind<&LECurveConfigPanel::OnAddBtnClicked>(this));
  btnLoad->OnClick.Add(Bind<&LECurveConfigPanel::OnLoadBtnClicked>(this));
}

void LECurveConfigPanel::ShowPanel(int32_t level_id) {
  // The exchange gives the level shown before. Reopening the same level keeps the chosen offset,
  // while another level starts without one, since offsets belong to a level's own curves.
  if (std::exchange(currLevelId, level_id) != level_id) currStepOffset = kNoStepOffset;
  GetObject().SetActive(true);
  GetTransform().SetAsLastSibling();
  detailPanel->ClearItemView();
  CacheLocalCfg();
  LoadLevelCfg();
}

void LECurveConfigPanel::CacheLocalCfg() {
  if (localCfgMap) return;
  // Makes the map exist even if no file is found, so the files are listed only once. If two files
  // name the same level, the later one counts.
  localCfgMap.emplace();
  for (const CfgConst::CurveFile& file : CfgConst::ListCurveFiles()) (*localCfgMap)[file.level] = file.path;
}

void LECurveConfigPanel::LoadLevelCfg() {
  // A failed read is cached too, as an empty set of curves, so the file is not tried again until
  // Load is pressed.
  if (!cacheCfgMap.contains(currLevelId)) cacheCfgMap.Add(currLevelId, ReadCurves());
  currData = cacheCfgMap.at(currLevelId);
  UpdateView();
}

StepProgressPtr LECurveConfigPanel::ReadCurves() const {
  StepProgressPtr curves;
  if (const std::string* path = Deref(localCfgMap).TryGet(std::to_string(currLevelId))) {
    // A file that cannot be read or decoded leaves `curves` null, and so ends in the same toast as
    // a level without a file.
    CatchAndLog([&] { curves = LCEFlatBufferHelper::Deserialize(Files::Read(*path)); });
  }
  if (curves) return curves;
  Services::ShowToast(Format("当前关卡未读取到曲线！！！！ 关卡Id:{0}", currLevelId), 3);
  // Callers get an empty set and never null, so curves can be added to a level that has no file.
  return std::make_shared<StepProgressData>();
}

void LECurveConfigPanel::UpdateView() {
  detailPanel->UpdateView(currData);
  SetNumberEditorData();
}

void LECurveConfigPanel::SetNumberEditorData() {
  std::vector<int32_t> offsets;
  for (const StepProgressItem& curve : currData->progress) offsets.push_back(curve.step_offset);
  if (offsets.empty()) return numberEditor->SetNumber(0, 0, 0, offsets);
  // The arrows would skip an offset that is out of order, and the field cannot be typed in.
  std::ranges::sort(offsets);
  // Without a choice, the smallest offset is taken. Curves at 5, 1 and 3 are sorted to 1, 3, 5,
  // which selects 1 with the limits 1 and 5.
  if (currStepOffset == kNoStepOffset) currStepOffset = offsets.front();
  numberEditor->SetNumber(currStepOffset, offsets.front(), offsets.back(), offsets);
}

const StepProgressItem* LECurveConfigPanel::FindCurve(int32_t step_offset) const {
  const auto& curves = Deref(currData, "the curves").progress;
  const auto found = std::ranges::find(curves, step_offset, &StepProgressItem::step_offset);
  // Points into the list itself, so it must not be kept across a change of the list. If several
  // curves have the same offset, the first is found.
  return found != curves.end() ? &*found : nullptr;
}

void LECurveConfigPanel::OnCloseBtnClicked() {
  currStepOffset = Parse<int32_t>(numberEditor->input->Text());
  const auto choice = std::make_shared<UseStepData>(UseStepData{toggle->IsOn(), currStepOffset, nullptr});
  // The curve's values go along only if the toggle is on and a curve has this offset. Otherwise
  // `prograss` stays null, and the message is sent all the same.
  if (const StepProgressItem* curve = FindCurve(currStepOffset);
      curve && choice->useStepOffset && currStepOffset != kNoStepOffset) {
    choice->prograss = MakeList(curve->detail);
  }
  EditorBus::Notify(Notifications::UseStepEnableChanged, choice);
  HidePanel();
}

// Gives 0 for the first curve, and after that the smallest positive offset not in use: with 0, 1
// and 3 present, the result is 2.
int32_t LECurveConfigPanel::CalculateNewStepOffset() const {
  if (currData->progress.empty()) return 0;
  int32_t offset = 1;
  while (FindCurve(offset)) ++offset;
  return offset;
}

void LECurveConfigPanel::OnAddBtnClicked() {
  // A new curve starts with the two values 1 and 0. It goes into the cached object, and an offset
  // chosen before stays chosen.
  Deref(currData, "the curves").AddProgress(CalculateNewStepOffset(), 0, {1.0f, 0.0f});
  UpdateView();
}

void LECurveConfigPanel::OnLoadBtnClicked() {
  // Drops the edits made to this level's curves, so that LoadLevelCfg has to read the file again.
  cacheCfgMap.erase(currLevelId);
  LoadLevelCfg();
}

void LECurveConfigPanelMediator::HandleNotification(const Notification& note) {
  if (note.Name() == Notifications::OpenV4Panel) {
    view_->ShowPanel(LevelDataProxy::Get()->CurrentLevelId());
  } else {
    // Sent after a row was edited. A changed step offset also alters the limits and the list of
    // offsets in the number editor.
    view_->UpdateView();
  }
}

}  // namespace Match3Editor
