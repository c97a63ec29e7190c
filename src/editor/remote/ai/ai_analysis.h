// Turns the downloaded results of a batch into two CSV reports in its folder: the mean completion curves of the winning
// runs, and each job's summary. Levels come in the order of their ids, whatever the number of workers.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Match3Editor {

class AiAnalysis {
 public:
  // In a level's folder.
  static constexpr std::string_view kMetadataFile = "metadata.json";
  static constexpr std::string_view kTasksFile = "tasks.jsonl";
  // In the batch's folder.
  static constexpr std::string_view kCompletionReport = "完成度数据_export.csv";
  static constexpr std::string_view kSummaryReport = "任务结果汇总_export.csv";

  struct Completion {
    int32_t levels = 0;                       // That have winning runs.
    std::vector<std::string> damaged_levels;  // The paths of local level files, which count as missing.
  };

  // Six at most, and two processors are left to others.
  static int32_t DefaultWorkers();

  // Blocks until the workers have read every tasks file. A level with winning runs whose folder is not named for its id
  // is an error, and then nothing is written.
  static Completion ExportCompletion(const std::string& batch_folder, int32_t workers = DefaultWorkers());
  // Gives the paths of the metadata files that cannot be read, and writes nothing when none can. A job without a
  // summary has empty cells for it.
  static std::vector<std::string> ExportTasksResultToCsv(const std::string& batch_folder);
};

}  // namespace Match3Editor
