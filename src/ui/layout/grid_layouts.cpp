/*
 * Both groups describe their children as Lines, which maps a child's number to a column and a row,
 * and then shift the children of the short line. They differ in where that line goes and in what
 * it is centred on: Eh uses the group's inner size and Ex the full lines.
 */
#include "ui/layout/grid_layouts.h"

namespace LumoKit::UI {
namespace {

using namespace Engine;

// Children in lines of one length, but for a short one at either end.
struct Lines {
  // Seven children in lines of three make three lines with two cells missing. Both need at least
  // one child and a length above zero; the callers return early when there are no children.
  int32_t Count() const { return (children - 1) / length + 1; }
  int32_t Missing() const { return (length - children % length) % length; }
  int32_t ShortLine() const { return short_first ? 0 : Count() - 1; }

  // The column and the row.
  std::array<int32_t, 2> CellOf(int32_t child) const {
    // With those seven and the short line first, child 0 stays in slot 0 and child 1 moves to slot
    // 3, the start of the second line.
    const int32_t slot = short_first && child >= length - Missing() ? child + Missing() : child;
    return axis == 0 ? std::array{slot % length, slot / length} : std::array{slot / length, slot % length};
  }

  int32_t axis;  // Along which a line runs.
  int32_t children;
  int32_t length;
  bool short_first;
};

int32_t AxisOf(GridAxis start_axis) { return start_axis == GridAxis::Horizontal ? 0 : 1; }

}  // namespace

void GridLayoutGroupEh::SetLayoutVertical() {
  const auto count = static_cast<int32_t>(LayoutChildren().size());
  if (count == 0) return;
  const int32_t along = AxisOf(StartAxis()), across = 1 - along;
  Cell used = CellCounts();
  // Done before Lines is built, so two children in lines of five count as one full line of two.
  used[along] = std::min(used[along], count);
  const Lines lines{along, count, used[along], m_DeficientRowAtStart};
  const GridConstraint fixed_lines = along == 0 ? GridConstraint::FixedRowCount : GridConstraint::FixedColumnCount;
  // When the number of lines is fixed, lines without children still count: five children in cells
  // of 2 by 4 fill three lines, but the block keeps four.
  used[across] = std::min(used[across], Constraint() == fixed_lines ? count : lines.Count());

  Vector2 shift;
  if (m_CenterDeficientRow && lines.Missing() > 0) {
    shift[along] = Mathf::Max(InnerSize(along) - Extent(along, lines.length - lines.Missing()), 0) / 2;
  }
  for (int32_t i = 0; i < count; ++i) {
    const Cell cell = lines.CellOf(i);
    const auto& child = LayoutChildren()[i];
    // An empty entry is skipped but keeps its cell.
    if (child) PlaceInCell(*child, cell, used, cell[across] == lines.ShortLine() ? shift : Vector2{});
  }
}

void GridLayoutGroupEx::SetLayoutVertical() {
  const auto count = static_cast<int32_t>(LayoutChildren().size());
  if (count == 0) return;
  const int32_t along = AxisOf(StartAxis()), across = 1 - along;
  Cell used = CellCounts();
  // Built with the uncut length, so here two children in lines of five do miss three cells and are
  // shifted.
  const Lines lines{along, count, used[along], true};
  used[along] = std::min(used[along], count);
  used[across] = std::min(used[across], lines.Count());

  // A mirrored short line starts from the far end of the full ones; a lone one has none to go by.
  const bool from_far_end = (static_cast<int32_t>(StartCorner()) >> along & 1) != 0 && lines.Count() > 1;
  Vector2 shift;
  // Cells of 50 with a spacing of 10 and two missing give a shift of 60. A full last line has none
  // missing and stays put.
  shift[along] = (CellSize() + Spacing())[along] * lines.Missing() * (from_far_end ? -0.5f : 0.5f);
  for (int32_t i = 0; i < count; ++i) {
    const Cell cell = lines.CellOf(i);
    const auto& child = LayoutChildren()[i];
    if (child) PlaceInCell(*child, cell, used, cell[across] == lines.ShortLine() ? shift : Vector2{});
  }
}

}  // namespace LumoKit::UI
