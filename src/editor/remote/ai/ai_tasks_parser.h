// Reads the winning runs of a job's tasks file, which has one JSON object on each line:
//
//   {"result": {"is_win": false, "is_win_1": true, "message": {"completion": [0.2, 0.7, 1]}}}
//
// A run is won when any of "is_win", "is_win_1" and "is_win_2" is true, a number other than 0, or the text "true". A
// line that is not sound JSON is skipped. No document is built, and only one line is held at a time. For any thread.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace Match3Editor {

class AiTasksParser {
 public:
  // `visit` gets the level's completion after each move of a run. A missing file has no runs.
  static void EnumerateWinRuns(std::string_view file_path, const std::function<void(std::span<const double>)>& visit);
  static std::optional<std::vector<double>> ExtractWinProgress(std::string_view json_line);
};

}  // namespace Match3Editor
