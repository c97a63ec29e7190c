// Step-progress curves as a spreadsheet exports them, one on each line:
//
//   level,step_offset,target_step,value,value,...
//
// A first line that starts with no number is a header. A byte order mark, any line ends, blank lines and empty cells at
// the end of a line are passed over.
#pragma once

#include <string_view>

#include "editor/remote/progress/step_progress.h"

namespace Match3Editor {

// Levels and curves keep the text's order. A text without a curve is a FormatError, and so is a line that is no curve
// or repeats a level's offset, whose number the error then gives.
CurvesByLevel ParseCurveCsv(std::string_view text);

}  // namespace Match3Editor
