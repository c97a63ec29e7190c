/*
 * Writes a level's id, author, time and status into the parts of its row, and passes the id on
 * when the row is clicked.
 */
#include "editor/shell/widgets/level_item_view.h"

#include "editor/model/time_stamps.h"
#include "platform/base/checked.h"
#include "platform/base/format.h"

namespace Match3Editor {

using namespace Engine;

Color LevelItemView::StatusColor(LevelItemStatus status) {
  // Indexed by the number of the status, so the entries must keep the order of LevelItemStatus: 0
  // gives white.
  static constexpr Color32 kByStatus[] = {
      {255, 255, 255, 255}, {200, 240, 210, 255}, {200, 225, 240, 255}, {240, 203, 200, 255}};
  return At(kByStatus, static_cast<int32_t>(status)).ToColor();
}

void LevelItemView::SetLevel(int32_t id, const std::optional<std::string>& author, int32_t timestamp,
                             LevelItemStatus status) {
  id_ = id;
  textName->SetText(Format("Lv. {0}", id));
  textAuthor->SetText(author.value_or(""));
  UpdateTime(timestamp);
  UpdateStatus(status);
}

void LevelItemView::UpdateTime(int32_t timestamp) {
  textTime->SetText(timestamp < 1 ? "" : TimeStamps::ConvertToDateTime(timestamp).ToString());
}

void LevelItemView::OnButtonClick() {
  if (callback_) callback_(id_);
}

}  // namespace Match3Editor
