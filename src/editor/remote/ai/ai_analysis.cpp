/*
 * Reads the winning runs and the metadata in a batch folder and writes a report from each. For the
 * completion report, workers take level folders off a shared counter and fill one slot per level;
 * the calling thread then joins the slots in sorted order. The summary report is built on the
 * calling thread alone, from metadata files at any depth. Each report is written only once its
 * whole text exists, so an error before that leaves an earlier report as it was.
 */
#include "editor/remote/ai/ai_analysis.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <future>
#include <map>
#include <thread>

#include "editor/model/le_path_utility.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/ai/ai_records.h"
#include "editor/remote/ai/ai_tasks_parser.h"
#include "editor/remote/csv.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Sets the number of move columns in both the header and the rows. A run of 60 moves adds only its
// first 55.
constexpr size_t kMaxMoves = 55;

// The runs of one level that took the same number of moves.
struct StepGroupAggregate {
  std::vector<float> sum;  // Of the completion after each move, as far as kMaxMoves.
  int32_t runCount = 0;
};

// What a worker leaves in a level's slot. The damaged level is set only beside rows, never for a
// level without winning runs.
struct LevelExportResult {
  std::string rows;  // Empty for a level without winning runs.
  std::optional<int32_t> damaged_level;
};

std::string CsvField(std::string_view text) {
  // Quotes are doubled inside a quoted field: a,"b becomes "a,""b".
  if (text.find_first_of(",\"\n") == std::string_view::npos) return std::string(text);
  return '"' + Text::Replace(text, "\"", "\"\"") + '"';
}

// Numbers by their value, and after them all other texts by their bytes. Comparing a number with such a text by bytes
// too would be no order at all: 9 < 10 < "1a" < 9.
auto OrderOf(std::optional<int32_t> number, std::string_view text) {
  return std::tuple(!number, number.value_or(0), text);
}

// Cut, not rounded, to three decimals.
std::string Average(float sum, int32_t count) {
  // A sum of 2 over 3 runs gives 666.67 thousandths, which is cut to 666 and printed as 0.666. A
  // mean that is not finite gives an empty cell.
  const float thousandths = sum / static_cast<float>(count) * 1000;
  return std::isfinite(thousandths) ? ToText(ToInt<int64_t>(thousandths) / 1000.0, "0.000") : "";
}

// Runs on a worker.
LevelExportResult ExportLevel(const std::string& batch_folder, const std::string& level_name) {
  // Keyed by the full number of moves, largest first, so a level's longest wins come first in the
  // report.
  std::map<size_t, StepGroupAggregate, std::greater<>> groups;
  const std::string tasks = Paths::Combine(batch_folder, level_name, AiAnalysis::kTasksFile);
  AiTasksParser::EnumerateWinRuns(tasks, [&](std::span<const double> progress) {
    StepGroupAggregate& group = groups[progress.size()];
    group.sum.resize(std::min(progress.size(), kMaxMoves));
    ++group.runCount;
    for (size_t move = 0; move < group.sum.size(); ++move) group.sum[move] += static_cast<float>(progress[move]);
  });
  // Comes before the name check, so a folder without winning runs may have any name.
  if (groups.empty()) return {};

  const std::optional<int32_t> level_id = LevelIdOfName(level_name);
  if (!level_id) throw FormatError(Format("the folder \"{0}\" is not named for a level", level_name));
  LevelExportResult result;
  int32_t step = 0;
  // An unreadable level file does not end the export: its rows stay, with 0 as the step.
  try {
    step = LevelDataProxy::DeserializeLevelMetaStep(*level_id);
  } catch (const Error&) {
    result.damaged_level = level_id;
  }
  for (const auto& [used_step, group] : groups) {
    result.rows += Format("{0},{1},{2},{3}", CsvField(level_name), step, group.runCount, group.sum.size());
    for (const float sum : group.sum) result.rows += ',' + Average(sum, group.runCount);
    // A group of 20 moves gets 35 more commas, so each row has 4 + 55 fields like the header.
    result.rows += std::string(kMaxMoves - group.sum.size(), ',') + '\n';
  }
  return result;
}

std::vector<AiJobProgressResponse> ReadMetadata(const std::string& batch_folder, std::vector<std::string>& unreadable) {
  std::vector<AiJobProgressResponse> records;
  for (const std::string& file : Files::ListRecursive(batch_folder)) {
    if (Paths::FileName(file) != AiAnalysis::kMetadataFile) continue;
    const std::string path = Paths::Combine(batch_folder, file);
    try {
      // A file that yields no record is passed over; only one that throws is listed as unreadable.
      if (auto record = ReadAiJson<AiJobProgressResponse>(Files::ReadText(path))) records.push_back(*record);
    } catch (const Error& error) {
      Log::Warning(Format("ExportTasksResultToCsv skip invalid metadata: {0}\n{1}", path, error));
      unreadable.push_back(path);
    }
  }
  return records;
}

std::string SummaryCells(const std::optional<AiJobResultSummary>& summary) {
  // Four commas make the five empty cells that keep the row as wide as the header.
  if (!summary) return ",,,,";
  return Format("{0},{1:0.####},{2:0.####},{3:0.####},{4:0.####}", summary->win_count, summary->no_extra_step_win_rate,
                summary->win_1_rate, summary->win_2_rate, summary->total_win_rate);
}

}  // namespace

int32_t AiAnalysis::DefaultWorkers() {
  // The cast comes before the subtraction because hardware_concurrency may give 0: that becomes -2
  // and is clamped to 1, where unsigned arithmetic would wrap around. 4 processors give 2 workers,
  // 16 give 6.
  return std::clamp(static_cast<int32_t>(std::thread::hardware_concurrency()) - 2, 1, 6);
}

AiAnalysis::Completion AiAnalysis::ExportCompletion(const std::string& batch_folder, int32_t workers) {
  std::vector<std::string> levels = Files::ListDirectories(batch_folder);
  std::ranges::sort(levels, {}, [](const std::string& name) { return OrderOf(LevelIdOfName(name), name); });

  // Each level has a slot of its own, so the workers share nothing but the counter.
  std::vector<LevelExportResult> slots(levels.size());
  std::atomic<size_t> next = 0;
  const auto work = [&] {
    // The atomic increment hands out each index once, so no two workers write the same slot.
    for (size_t level; (level = next++) < levels.size();) slots[level] = ExportLevel(batch_folder, levels[level]);
  };
  std::vector<std::future<void>> running;
  for (int32_t worker = 0; worker < std::max(workers, 1); ++worker) {
    running.push_back(std::async(std::launch::async, work));
  }
  // Rethrows a worker's error. The futures left over still wait in their destructors, so no worker
  // outlives the locals it refers to.
  for (std::future<void>& worker : running) worker.get();

  std::string text = Format("{0}level_file_name,官方初始步数,finish事件数,通关步数", kCsvStart);
  for (size_t move = 1; move <= kMaxMoves; ++move) text += Format(",step={0}", move);
  text += '\n';
  Completion outcome;
  for (const auto& [rows, damaged_level] : slots) {
    text += rows;
    if (!rows.empty()) ++outcome.levels;
    if (damaged_level) outcome.damaged_levels.push_back(LEPathUtility::GetBinaryLevelPath(*damaged_level));
  }
  Files::Write(Paths::Combine(batch_folder, kCompletionReport), text, {.durable = false});
  return outcome;
}

std::vector<std::string> AiAnalysis::ExportTasksResultToCsv(const std::string& batch_folder) {
  std::vector<std::string> unreadable;
  std::vector<AiJobProgressResponse> records = ReadMetadata(batch_folder, unreadable);
  if (records.empty()) return unreadable;
  // Stable, so jobs with equal level ids stay in the order in which their files were found.
  std::ranges::stable_sort(records, {},
                           [](const auto& job) { return OrderOf(TryParse<int32_t>(job.level_id), job.level_id); });

  std::string text(kCsvStart);
  text += "关卡,任务总数,任务成功数,任务失败数,胜利次数,无续步胜率,续步1次胜率,续步2次胜率,总胜率\n";
  for (const AiJobProgressResponse& job : records) {
    text += Format("{0},{1},{2},{3},{4}\n", CsvField(job.level_id), job.task_total, job.task_done, job.task_failed,
                   SummaryCells(job.result_summary));
  }
  Files::Write(Paths::Combine(batch_folder, kSummaryReport), text, {.durable = false});
  return unreadable;
}

}  // namespace Match3Editor
