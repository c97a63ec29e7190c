// Two grids that differ from the toolkit's in where the children of the one short line go.
#pragma once

#include "platform/ui/layout/grid_layout_group.h"

namespace LumoKit::UI {

// The short line comes first or last, and can be centred: in the whole rectangle, not among the cells, so align the
// children to the start of their lines.
class GridLayoutGroupEh : public Engine::GridLayoutGroup {
 public:
  bool DeficientRowAtStart() const { return m_DeficientRowAtStart; }
  void SetDeficientRowAtStart(bool at_start) { SetProperty(m_DeficientRowAtStart, at_start); }
  bool CenterDeficientRow() const { return m_CenterDeficientRow; }
  void SetCenterDeficientRow(bool center) { SetProperty(m_CenterDeficientRow, center); }

  void SetLayoutVertical() override;

 private:
  bool m_DeficientRowAtStart = false;
  bool m_CenterDeficientRow = false;
};

// The short line comes first, moved along itself by half of the cells that it lacks.
class GridLayoutGroupEx : public Engine::GridLayoutGroup {
 public:
  void SetLayoutVertical() override;
};

}  // namespace LumoKit::UI
