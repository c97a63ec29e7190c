/*
 * Keeps one editable row for each curve. A row holds a copy of its entry: a finished text edit is
 * parsed into that copy, the copy is written back to the shared curves by index, and a
 * notification tells the rest of the panel. Since rows know their curve only by position,
 * UpdateView has to run after curves are added or removed.
 */
#include "editor/panels/curves/curve_list.h"

#include "editor/panels/curves/resize_views.h"
#include "editor/shell/services.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Numbers that are pasted from a spreadsheet or a chat often carry invisible characters.
std::string SanitizeNumericInput(std::string_view value) {
  std::string clean(Text::Trim(value));
  for (const char* invisible : {"\u200B", "\u200C", "\u200D", "\uFEFF"}) clean = Text::Replace(clean, invisible, "");
  return clean;
}

}  // namespace

void LECurveConfigDetailItem::OnCreate() {
  stepTitle->OnEndEdit.Add(Bind<&LECurveConfigDetailItem::OnStepTitleEndEdit>(this));
  dataDetail->OnEndEdit.Add(Bind<&LECurveConfigDetailItem::OnDataDetailEndEdit>(this));
}

void LECurveConfigDetailItem::SetData(StepProgressPtr data, size_t index) {
  // Copies the entry, and has to do so before the next line moves `data` away.
  currData = At(Deref(data, "the curves").progress, index);
  parentData = std::move(data);
  itemIndex = index;
  ShowTexts();
  Log::Info(Format("Init Step:{0} ", currData.step_offset));
  prograss->SetData(currData.detail);
}

void LECurveConfigDetailItem::ShowTexts() {
  stepTitle->SetText(ToText(currData.step_offset));
  dataDetail->SetText(Text::Join(", ", currData.detail));
}

void LECurveConfigDetailItem::OnStepTitleEndEdit(const std::string& text) {
  const auto offset = TryParse<int32_t>(SanitizeNumericInput(text));
  if (!offset) return Refuse(Format("Invalid step offset input: '{0}'", text), "步数输入格式不正确");
  currData.step_offset = *offset;
  WriteBackCurrentData();
}

void LECurveConfigDetailItem::OnDataDetailEndEdit(const std::string& text) {
  // The numbers gather in a local list, so an unreadable piece halfway through leaves the former
  // curve whole. "1, 0.5 0" is split at the comma and the spaces, without empty pieces, into three
  // values. Blank text is accepted and gives an empty curve.
  std::vector<float> curve;
  for (const std::string& piece : Text::SplitAny(text, " \t,\n\r", Text::Empties::Drop)) {
    const std::string clean = SanitizeNumericInput(piece);
    Log::Info(Format("charval:{0}", clean));
    const auto value = TryParse<float>(clean);
    if (!value) return Refuse(Format("Invalid detail input: '{0}'", piece), "曲线数据包含无法解析的数字");
    curve.push_back(*value);
  }
  currData.detail = std::move(curve);
  WriteBackCurrentData();
}

void LECurveConfigDetailItem::Refuse(const std::string& error, std::string_view toast) {
  Log::Error(error);
  Services::ShowToast(toast, 3);
  // currData still holds the last accepted values, so this puts them back in place of the refused
  // text.
  ShowTexts();
}

void LECurveConfigDetailItem::WriteBackCurrentData() {
  // A row without data, or one whose index lies past the end of the list, writes nothing and sends
  // nothing.
  if (!parentData || itemIndex >= parentData->progress.size()) return;
  parentData->progress[itemIndex] = currData;
  // The row does not redraw its own chart. LECurveConfigPanelMediator answers with UpdateView,
  // which calls SetData on each row again.
  EditorBus::Notify(Notifications::StepProgressDataChanged);
}

void LECurveConfigDetailPaenl::UpdateView(const StepProgressPtr& data) {
  // Resizing comes first, so that each index in the loop has both a row and a curve. Rows that
  // already exist are used again.
  ResizeViews(item_go_list, Deref(data, "the curves").progress.size(), listItemMeta, listItemContainer);
  for (size_t i = 0; i < item_go_list.size(); ++i) item_go_list[i]->SetData(data, i);
}

void LECurveConfigDetailPaenl::ClearItemView() { ResizeViews(item_go_list, 0, listItemMeta, listItemContainer); }

}  // namespace Match3Editor
