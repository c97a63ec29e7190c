/*
 * Fills the bar chart of one curve: the chart matches its number of bars to the values, and each
 * bar sets its own texts, height and colour.
 */
#include "editor/panels/curves/lv_cfg_detail_prograss.h"

#include <cmath>

#include "editor/panels/curves/resize_views.h"
#include "platform/base/format.h"
#include "platform/base/log.h"

namespace Match3Editor {

using namespace Engine;

void LvCfgDetailPrograssItem::SetData(float value, int32_t step) {
  prograssText->SetText(ToText(value));
  stepText->SetText(ToText(step));
  const float height = value * kFullHeight;
  // A value of 0.5 gives a height of 300. An infinite or undefined height becomes 0, while the
  // text still shows the value.
  prograssRect->SetSizeDelta({prograssRect->SizeDelta().x, std::isfinite(height) ? height : 0});
  prograssImage->SetColor(step % 2 != 0 ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1});
  Log::Info(Format("Init prograss Item Step:{0} Value:{1}", step, value));
}

void LvCfgDetailPrograss::SetData(const std::vector<float>& detail) {
  ResizeViews(bars_, detail.size(), prograssItemMeta, prograssContainer);
  // Steps count from one, so the value at index 0 is step 1 and its bar is red.
  for (size_t i = 0; i < detail.size(); ++i) bars_[i]->SetData(detail[i], static_cast<int32_t>(i + 1));
}

}  // namespace Match3Editor
