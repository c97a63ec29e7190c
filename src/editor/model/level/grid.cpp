/*
 * Holds the two checks behind Grid that do not depend on the cell type: one vets a size before the
 * cells are allocated, the other reports a cell outside.
 */
#include "editor/model/level/grid.h"

#include "editor/model/tables/le_global.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace Match3Editor {

using namespace Engine;

size_t CheckGridSize(int32_t columns, int32_t rows) {
  using namespace LEGlobal;
  if (columns < 0 || rows < 0 || columns > GRID_COL_MAX || rows > GRID_ROW_MAX) {
    throw FormatError(
        Format("a board of {0} x {1} cells; the largest has {2} x {3}", columns, rows, GRID_COL_MAX, GRID_ROW_MAX));
  }
  // Both factors are widened first, so the product is formed in size_t and not in int32_t.
  return static_cast<size_t>(columns) * static_cast<size_t>(rows);
}

void ThrowOutsideGrid(int64_t x, int64_t y, int32_t columns, int32_t rows) {
  throw OutOfRangeError(Format("the cell ({0}, {1}) is outside a grid of {2} x {3}", x, y, columns, rows));
}

}  // namespace Match3Editor
