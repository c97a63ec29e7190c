/*
 * Draws the curves of one level, one row for each curve, and follows both clicks in the level list
 * and changes to the store. The handlers only note the selection and decide whether a redraw is
 * due. ShowSelected then reads the store afresh, and UpdateView fits the rows to what it found.
 */
#include "editor/panels/progress_tool/lv_cfg_detail_list_panel.h"

#include "editor/panels/curves/resize_views.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "editor/remote/progress/lv_cfg_list_data.h"
#include "platform/base/log.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

void LvCfgDetailListItem::SetData(const StepProgressItem& curve) {
  stepTitle->SetText(Format("stepOffset:{0}  targetStep:{1}", curve.step_offset, curve.target_step));
  dataDetail->SetText(Text::Join(", ", curve.detail));
  Log::Info(Format("Init Step:{0} ", curve.step_offset));
  prograss->SetData(curve.detail);
}

void LvCfgDetailListPanel::OnCreate() {
  CfgNotification::Register<std::string>(CfgConst::ClickLvCfgListItem,
                                         Bind<&LvCfgDetailListPanel::OnLevelSelected>(this));
  CfgNotification::Register<std::string>(CfgConst::UpdateItemData, Bind<&LvCfgDetailListPanel::OnLevelUpdated>(this));
  CfgNotification::Register(CfgConst::ConfigListUpdated, Bind<&LvCfgDetailListPanel::ShowSelected>(this));
}

void LvCfgDetailListPanel::OnLevelSelected(const std::string& lv) {
  selected_ = lv;
  ShowSelected();
}

void LvCfgDetailListPanel::OnLevelUpdated(const std::string& lv) {
  // News of other levels is dropped, as their curves are not on show.
  if (lv == selected_) ShowSelected();
}

void LvCfgDetailListPanel::ShowSelected() {
  // Before the first click, or when the store has nothing for the level, an empty record clears
  // the rows of the level shown before.
  const StepProgressPtr data = selected_ ? LvCfgListData::Instance().GetData(*selected_) : nullptr;
  UpdateView(data ? *data : StepProgressData());
}

void LvCfgDetailListPanel::UpdateView(const StepProgressData& data) {
  // Must come before the loop, which counts rows but indexes curves, so the two sizes have to
  // agree.
  ResizeViews(rows_, data.progress.size(), listItemMeta, listItemContainer);
  for (size_t i = 0; i < rows_.size(); ++i) rows_[i]->SetData(data.progress[i]);
}

}  // namespace Match3Editor
