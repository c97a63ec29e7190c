/*
 * Reads the text line by line into curves grouped by level. ParseCurveCsv passes over the header
 * and blank lines, AddCurve turns the cells of one line into a curve, and Read checks each number.
 * The first bad line ends the parse with an error, so a caller gets all curves or none.
 */
#include "editor/remote/progress/curve_csv.h"

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using Cells = std::vector<std::string>;

constexpr size_t kFirstValue = 3;
constexpr size_t kMostQuoted = 20;

// Drops empty cells only at the end: "5,0,10,1,," gives four cells. One in the middle stays, since
// removing it would shift the later columns.
Cells CellsOf(std::string_view line) {
  Cells cells = Text::Split(line, ",");
  while (!cells.empty() && Text::IsBlank(cells.back())) cells.pop_back();
  return cells;
}

// Skips signs and points first, so "-.5" counts as a number and "level" does not.
bool StartsWithNumber(std::string_view line) {
  const std::string_view digits = Text::TrimStart(Text::TrimStart(line), "+-.");
  return !digits.empty() && Text::IsDigit(digits.front());
}

template <class Number>
Number Read(const Cells& cells, size_t column, std::string_view what) {
  const std::optional<Number> number = TryParse<Number>(cells[column]);
  // The finite check turns away values such as "nan" and "inf", which can parse as floats.
  if (number && std::isfinite(*number)) return *number;
  const std::string cell = Text::Sanitise(Text::Left(cells[column], kMostQuoted));
  throw FormatError(Format("\"{0}\" in column {1} is no {2}", cell, column + 1, what));
}

void AddCurve(CurvesByLevel& levels, const Cells& cells) {
  if (cells.size() <= kFirstValue) throw FormatError("expected level,step_offset,target_step,value,...");
  // Writing the id back from its number gives different spellings of one id, such as "7" and
  // "007", the same key.
  const std::string lv = ToText(Read<uint32_t>(cells, 0, "level id"));
  StepProgressItem curve{Read<int32_t>(cells, 1, "step offset"), Read<int32_t>(cells, 2, "target step")};
  for (size_t column = kFirstValue; column < cells.size(); ++column) {
    curve.detail.push_back(Read<float>(cells, column, "number"));
  }

  // The lookup adds a null entry for a new level, which the next line fills.
  StepProgressPtr& level = levels[lv];
  if (!level) level = std::make_shared<StepProgressData>();
  // Curves are found by their offset, so a second one could never be played.
  if (std::ranges::count(level->progress, curve.step_offset, &StepProgressItem::step_offset) > 0) {
    throw FormatError(Format("level {0} has the step offset {1} twice", lv, curve.step_offset));
  }
  level->progress.push_back(std::move(curve));
}

}  // namespace

CurvesByLevel ParseCurveCsv(std::string_view text) {
  CurvesByLevel levels;
  bool first = true;
  for (size_t number = 0; const std::string& line : Text::Lines(Text::WithoutByteOrderMark(text))) {
    ++number;
    const Cells cells = CellsOf(line);
    // A blank line short-circuits before the exchange, so a header may still follow it. Blank
    // lines do count towards the number in errors.
    if (cells.empty() || (std::exchange(first, false) && !StartsWithNumber(line))) continue;
    try {
      AddCurve(levels, cells);
    } catch (const FormatError& error) {
      throw FormatError(Format("line {0}: {1}", number, error.Message()));
    }
  }
  if (levels.empty()) throw FormatError("the file holds no curve");
  return levels;
}

}  // namespace Match3Editor
