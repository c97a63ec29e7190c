// A rectangle of cells. x is the column and y the row, both from 0 at the top left; a cell outside is an error.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Match3Editor {

// Raises a FormatError for a size that no board can have. A damaged one could claim all memory.
std::size_t CheckGridSize(int32_t columns, int32_t rows);
[[noreturn]] void ThrowOutsideGrid(int64_t x, int64_t y, int32_t columns, int32_t rows);

template <class Cell>
class Grid {
 public:
  Grid() = default;
  Grid(int32_t columns, int32_t rows) : columns_(columns), rows_(rows), cells_(CheckGridSize(columns, rows)) {}

  int32_t Columns() const { return columns_; }
  int32_t Rows() const { return rows_; }
  bool Contains(int64_t x, int64_t y) const { return x >= 0 && y >= 0 && x < columns_ && y < rows_; }

  Cell& At(int64_t x, int64_t y) { return cells_[Offset(x, y)]; }
  const Cell& At(int64_t x, int64_t y) const { return cells_[Offset(x, y)]; }

  // Every cell, row by row from the top.
  auto begin() const { return cells_.begin(); }
  auto end() const { return cells_.end(); }

  // In the same order, visit(x, y, cell) for each cell that is not 0 or null.
  template <class Visit>
  void ForEachFilled(Visit visit) const {
    for (int32_t y = 0; y < rows_; ++y) {
      for (int32_t x = 0; x < columns_; ++x) {
        if (const Cell& cell = At(x, y)) visit(x, y, cell);
      }
    }
  }

  bool operator==(const Grid&) const = default;

 private:
  std::size_t Offset(int64_t x, int64_t y) const {
    if (!Contains(x, y)) ThrowOutsideGrid(x, y, columns_, rows_);
    return static_cast<std::size_t>(y * columns_ + x);
  }

  int32_t columns_ = 0;
  int32_t rows_ = 0;
  std::vector<Cell> cells_;
};

}  // namespace Match3Editor
