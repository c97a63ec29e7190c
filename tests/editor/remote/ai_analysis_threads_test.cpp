/*
 * Runs the two AI result exports over a temporary folder of result files and compares the CSV text
 * they write. Win builds one won run as a line of tasks.jsonl, and the tests place such lines in
 * folders named after a level and its version. One test fixes the grouping, order and number
 * format of the rows, the other compares the output of six workers with that of one.
 */
#include "editor/model/level/level_repository.h"
#include "editor/remote/ai/ai_analysis.h"
#include "platform/base/files.h"
#include "platform/base/text.h"
#include "tests/support/editor/sample_levels.h"
#include "tests/support/scene/scene_test.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;

std::string Win(std::string_view completion) {
  return Format(R"({{"result":{{"is_win":true,"message":{{"completion":[{0}]}}}}}})", completion) + "\r\n";
}

class AiResults : public Testing::SceneTest {
 protected:
  Bytes Completion() const { return home.Read("batch/完成度数据_export.csv"); }

  const std::string folder = home.Path("batch");
};

TEST_F(AiResults, ReportsAreCutAndSortedByNumber) {
  LevelRepository::SaveBinary(20, Testing::SampleLevel(2));
  // Of the 60 values 55 are kept. The run with 1e300 still gets a row, but its value cells stay
  // empty.
  home.Write("batch/100_v1/tasks.jsonl", Win(Text::Join(",", std::vector(60, 0.5))) + Win("1e300"));
  // The two runs of one value share a row holding their mean, (0.25 + 0.75) / 2 = 0.500. The run
  // of two values has its own row, cut rather than rounded: 0.9999 gives 0.999. The broken line
  // adds nothing.
  home.Write("batch/20_v1/tasks.jsonl", Win("0.25") + "{\"completion\"\n" + Win("0.12349,0.9999") + Win("0.75"));
  for (const char* id : {"100", "a7", "20", "a10"}) {
    home.Write(Format("batch/x/{0}/metadata.json", id),
               Format(R"({{"level_id":"{0}","task_total":9,"result_summary":{{"win_1_rate":0.12346}}}})", id));
  }
  home.Write("batch/y/metadata.json", R"({"level_id":"3,\"b","result_summary":null})");
  home.Write("batch/z/metadata.json", "{");

  LevelRepository::SaveBinary(100, "damaged");
  EXPECT_THAT(AiAnalysis::ExportCompletion(folder), FieldsAre(2, ElementsAre(EndsWith("/100.bytes"))));
  EXPECT_THAT(
      Text::Lines(Completion()),
      ElementsAre(AllOf(StartsWith("\xEF\xBB\xBFlevel_file_name,官方初始步数"), EndsWith(",step=55")),
                  "20_v1,25,1,2,0.123,0.999" + std::string(53, ','), "20_v1,25,2,1,0.500" + std::string(54, ','),
                  "100_v1,0,1,55," + Text::Join(",", std::vector<std::string>(55, "0.500")),
                  "100_v1,0,1,1" + std::string(55, ',')));

  EXPECT_THAT(AiAnalysis::ExportTasksResultToCsv(folder), ElementsAre(EndsWith("/z/metadata.json")));
  EXPECT_THAT(Text::Lines(home.Read("batch/任务结果汇总_export.csv")),
              ElementsAre(StartsWith("\xEF\xBB\xBF关卡,"), "20,9,0,0,0,0,0.1235,0,0", StartsWith("100,"),
                          R"("3,""b",0,0,0,,,,,)", StartsWith("a10,"), StartsWith("a7,")));
}

// The six come first, so that whatever is set up on first use is set up by several at once.
TEST_F(AiResults, SixWorkersWriteWhatOneDoesAndNothingWhenOneFails) {
  const Bytes level = Testing::SampleLevel(1);
  for (int32_t id = 1; id <= 48; ++id) {
    std::string runs;
    // Lengths run from 1 to 7, so each folder yields several groups of runs.
    for (int32_t run = 0; run < 100; ++run) runs += Win(Text::Join(",", std::vector(1 + run % 7, 1.0 / (id + run))));
    home.Write(Format("batch/{0}_v1/tasks.jsonl", id), runs);
    if (id % 4 != 0) LevelRepository::SaveBinary(id, level);
  }
  EXPECT_THAT(AiAnalysis::ExportCompletion(folder, 6), FieldsAre(48, IsEmpty()));
  const Bytes together = Completion();
  AiAnalysis::ExportCompletion(folder, 1);
  EXPECT_EQ(Completion(), together);

  // A folder name without a level number makes the export throw, and the earlier CSV must survive
  // unchanged.
  home.Write("batch/no_id/tasks.jsonl", Win("1"));
  EXPECT_THROW(AiAnalysis::ExportCompletion(folder, 6), FormatError);
  EXPECT_EQ(Completion(), together);
}

}  // namespace
}  // namespace Match3Editor
