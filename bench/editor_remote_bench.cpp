/*
 * Measures two parts of the editor: reading and analysing AI task files, and showing the level
 * list. The first group writes the same generated tasks for 24 levels, then times a reader against
 * JSON documents and six workers against one. The second opens one window with a short and a long
 * list, then uses the rows still on show to count how many are drawn again when a single level
 * changes.
 */
#include "bench/bench.h"
#include "editor/model/le_path_utility.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/panels/level_list/level_list_types.h"
#include "editor/remote/ai/ai_analysis.h"
#include "editor/remote/ai/ai_records.h"
#include "editor/remote/ai/ai_tasks_parser.h"
#include "editor/remote/levels/level_sync.h"
#include "editor/shell/widgets/level_item_view.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/content.h"
#include "platform/scene/world.h"

namespace {

using namespace Engine;
using namespace Match3Editor;

// Two thirds of the runs are won.
std::string TaskLines(int count) {
  std::string text;
  for (int task = 0; task < count; ++task) {
    std::vector<double> completion;
    // Curves have 20 to 34 points and rise by 0.0283 a move, so the longest ends at 0.9622 and
    // stays below 1.
    for (int move = 1; move <= 20 + task % 15; ++move) completion.push_back(move * 283 / 10000.0);
    const Json message = {{"completion", completion}, {"seed", task}, {"boosters", {"rocket", "bomb"}}};
    // Tasks 0, 3, 6 and so on are lost. The flag is_win_1 is false throughout, so a reader that
    // took it for is_win would find no wins.
    const Json result = {{"is_win", task % 3 != 0}, {"is_win_1", false}, {"duration_ms", 8214}, {"message", message}};
    text += DumpJson({{"task_id", Format("task-{0}", task)}, {"status", "DONE"}, {"result", result}}) + "\n";
  }
  return text;
}

double SumOfRuns(const std::string& path) {
  double sum = 0;
  // Adds up the last point of each won run, which makes the result depend on every curve that is
  // read. The generated curves are never empty, so there is a last point.
  AiTasksParser::EnumerateWinRuns(path, [&](std::span<const double> progress) { sum += progress.back(); });
  return sum;
}

// The list never opens the files, so they can be empty.
void InstallLevels(int32_t count) {
  for (int32_t id = 1; id <= count; ++id) Files::Write(LEPathUtility::GetBinaryLevelPath(id), "", {.durable = false});
  const auto proxy = std::make_shared<LevelDataProxy>();
  for (int32_t id = 1; id <= count; ++id) proxy->SetLocalVersion(id, 1, 0);
  EditorBus::Setup();
  EditorBus::RegisterProxy(proxy);
}

}  // namespace

LUMO_BENCH(editor_ai, bench) {
  const std::string text = TaskLines(10'000);
  const std::string folder = AiResultsPath();
  // Equal files make equal work, and 24 of them divide evenly into four for each of six workers.
  for (int level = 1; level <= 24; ++level) {
    Files::Write(Format("{0}/{1}_v1/tasks.jsonl", folder, level), text, {.durable = false});
  }
  const std::string path = folder + "/1_v1/tasks.jsonl";
  // Split beforehand, so the floor pays for parsing alone, while ours also has to read the file.
  const std::vector<std::string> lines = Text::Lines(text);
  const auto documents = [&] {
    for (const std::string& line : lines) Bench::Keep(Json::parse(line));
  };
  // Ours must be at least three times as fast. Both sides go through all 10,000 tasks in a call,
  // so the printed times are for one task.
  bench.Compare(
      "read a task, against a JSON document", 1.0 / 3, [&] { Bench::Keep(SumOfRuns(path)); }, documents, 10'000);
  // The buffers for a piece, a line and a curve, as they grow to the longest.
  bench.Allocations("read 10,000 tasks: allocations", 20, [&] { Bench::Keep(SumOfRuns(path)); });

  const auto analyse = [&](int32_t workers) {
    // Captures by value, because `workers` is gone by the time the returned function runs.
    return [=] { return Bench::Seconds([&] { AiAnalysis::ExportCompletion(folder, workers); }); };
  };
  // A third of the time is half of what six workers could gain at best.
  bench.CompareTimes("analyse with six workers, against one", 1.0 / 3, analyse(6), analyse(1));
}

LUMO_BENCH(editor_level_list, bench) {
  const World world;
  Types().Include(RegisterEditorLevelListTypes);
  Resources::Library().Mount(std::make_shared<FolderSource>(LUMO_SOURCE_DIR "/content"));
  const auto canvas = Instantiate(Resources::Library().LoadTemplate("ui/canvas"));
  const auto window =
      Instantiate(Resources::Library().LoadTemplate("editor/windows/LELevelListPanel"), canvas->GetTransform())
          ->GetComponent<LELevelListPanel>();

  // Installs that many levels, then gives the best of nine openings in milliseconds.
  const auto open = [&](int32_t levels) {
    InstallLevels(levels);
    std::vector<RemoteLevelInfo> list;
    for (int32_t id = 1; id <= levels; ++id) list.push_back({id, 1, 1700000000, "designer", "a comment"});
    double best = 1e9;
    for (int round = 0; round < 9; ++round) {
      // Hidden before the clock starts, so that each round measures a fresh opening, up to the end
      // of the next frame.
      window->Hide();
      best = std::min(best, Bench::Seconds([&] {
                        ReconcileLevelList(list);
                        window->MergeRemoteLevelList();
                        window->Show();
                        World::RunFrame();
                      }));
    }
    return best * 1000;
  };
  // The short list must come first: InstallLevels leaves its files behind, and 6,000 levels would
  // otherwise be timed with 60,000 on disk. Ten times the levels at linear cost gives a ratio of
  // 10, below the goal of 15.
  const double few = open(6'000);
  bench.CompareFigures("merge and open 60,000 levels, against 6,000", 15, open(60'000), few, "ms");

  // A row that is drawn again gets its name back.
  const auto rows = window->GetComponentsInChildren<LevelItemView>();
  for (const auto& row : rows) row->textName->SetText("");
  window->OnLevelUpdate(3);
  World::RunFrame();
  const auto redrawn = std::ranges::count_if(rows, [](const auto& row) { return !row->textName->Text().empty(); });
  // Count only sets an upper limit, so a window that redrew nothing would meet the goal. This
  // check rules that out.
  if (redrawn == 0) throw InvalidOperationError("the changed level's row was not drawn again");
  bench.Count("rows drawn again for one change", 1, redrawn);
}
