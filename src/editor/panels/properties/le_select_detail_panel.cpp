/*
 * Puts the records of a pick on show and, on OK, passes the stored copy to the callback before
 * hiding.
 */
#include "editor/panels/properties/le_select_detail_panel.h"

namespace Match3Editor {

using namespace Engine;

void LESelectDetailPanel::SetProperties(const std::vector<ItemPtr>& properties, bool show_extra_properties) {
  GetTransform().SetAsLastSibling();
  // Cleared first, so that with no record to show OK calls nothing back.
  m_proxy = nullptr;
  if (const Ref<GridItem> first = ShowThumbnails(properties, show_extra_properties)) SetProperty(first->property);
}

void LESelectDetailPanel::OnOkBtnClick() {
  if (m_cb && m_proxy) m_cb(m_proxy);
  Hide();
}

const LEGlobal::TargetPresets* LESelectDetailPanel::PresetsOf(int32_t id) const {
  if (id == 21 || id == 65) return &LEGlobal::DefaultTargets21;
  return id == 48 ? &LEGlobal::DefaultTargets48 : nullptr;
}

}  // namespace Match3Editor
