/*
 * Plays a designer's clicks and typing in the windows that send levels to an AI job service, with
 * the test host "aiJobs" answering for the service. The first test takes one level from the form
 * to its downloaded files, the second does so with a batch, and the third sends a level with a
 * strength of its own. They check the text on screen, the JSON that reached the host and the files
 * under AiResultsPath(). The steps depend on each other: a job has to be started and its result
 * fetched before there is a detail to download.
 */
#include "editor/model/level/level_repository.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/ai/ai_analysis.h"
#include "editor/remote/ai/ai_records.h"
#include "platform/base/paths.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "tests/editor/panels/signed_in_test.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;

class AiWindows : public SignedInTest {
 protected:
  // Presses a button while the service holds every answer back, and gives the number of requests that then wait.
  int32_t InFlightAfter(std::string_view button, int32_t at_least) {
    // Answers must be held before the click. An early answer would make room for a further
    // request, and the count would no longer be the number in flight at once.
    jobs.Hold();
    Click(button);
    Hit(KeyCode::Return);  // The overlay keeps it from the button.
    EXPECT_TRUE(StepUntil([&] { return jobs.HeldCount() >= at_least; }));
    // Reaching at_least proves just the lower bound. These frames give a request beyond the limit
    // time to appear, so that a check for exactly 10 can fail with 11.
    StepFrames(30);
    const int32_t held = jobs.HeldCount();
    jobs.Release();
    WaitForServer();
    return held;
  }
  AiRequestInfo FirstRequest() const { return *ReadAiJson<AiRequestInfo>(jobs.Requests("/jobs").at(0).body); }

  Servers::Host& jobs = servers.GetHost("aiJobs");
};

TEST_F(AiWindows, OneJobGoesFromItsStartToItsFiles) {
  Select(2);
  Click("LevelButtons/Ai");
  Click("Request/Progress");
  EXPECT_TRUE(Shows("AI task not started."));
  Type("TaskCount", "12");
  // A lone minus is not a number, so the 12 stands, both in the request and in the window when it
  // is opened again.
  Type("TaskCount", "-");
  Click("Front2");
  Choose("ModelLevel", "L2");
  Press("Request/Play");
  const AiRequestInfo sent = FirstRequest();
  EXPECT_EQ(Format("{0} {1} {2} {3} {4} {5}", sent.level_id, sent.level_version, sent.customer_id, sent.task_total,
                   sent.request_params.front2, sent.request_params.modelLevel),
            "2 v1 designer 12 True L2");

  Click("CloseAi");
  Click("LevelButtons/Ai");
  EXPECT_EQ(Get<InputField>("TaskCount").Text(), "12");
  Press("Request/Progress");
  // The result has not been fetched yet, so there is no file to show. After Request/Result the
  // same button leads to the download.
  Press("Request/Detail");
  EXPECT_TRUE(Shows("文件未生成"));
  Press("Request/Result");
  EXPECT_EQ(TextOf("StatusRow/Status"), "DONE");
  EXPECT_THAT(TextOf("ProgressText"), HasSubstr("\"total_evaluated\": 12"));
  Press("Request/Detail");
  Press("DownloadDetail");
  EXPECT_TRUE(Shows("下载完成"));
  EXPECT_THAT(Files::ListRecursive(AiResultsPath()), ElementsAre(EndsWith("/metadata.json"), EndsWith("/tasks.jsonl")));

  Click("UseJobId");
  Type("OtherJob/JobId", "unknown");
  Press("Request/Result");
  EXPECT_EQ(TextOf("StatusRow/Status"), "Failed");
  EXPECT_THAT(TakeErrors(), Contains("AiRobotGetResultsCommand Fail. 404 no such job"));
}

TEST_F(AiWindows, ABatchOfTwentyFiveIsSubmittedPolledDownloadedAnalysedAndLoadedAgain) {
  std::string ids;
  for (int32_t id = 101; id <= 125; ++id) {
    LevelRepository::SaveBinary(id, FileOf(1));
    // The version ends up in the folder names, as in 107_v3 below.
    LevelDataProxy::Get()->SetLocalVersion(id, 3, 0);
    ids += Format("{0} ", id);
  }
  Click("AiBatch");
  Type("LevelIds", ids);
  Click("LEAIBatchPanel/Import");
  Type("BatchTitle", "spring");
  Type("TaskCount", "30");
  // Of 25 starts 10 wait together, and of 25 polls 5.
  EXPECT_EQ(InFlightAfter("Request/Start", 10), 10);
  EXPECT_EQ(InFlightAfter("Results/Poll", 5), 5);
  EXPECT_TRUE(Shows("status:Running"));
  Press("Results/Poll");
  EXPECT_EQ(InFlightAfter("Results/Download", 1), 1);
  EXPECT_THAT(jobs.Requests("/jobs"), SizeIs(25));
  EXPECT_THAT(Text::Lines(Files::Read(servers.DataPath("webhook/messages.jsonl"))),
              ElementsAre(HasSubstr("提交成功: 25")));

  const std::string folder = Paths::Combine(AiResultsPath(), "spring");
  EXPECT_EQ(Files::Read(folder + "/group_id.txt"), FirstRequest().group_id);
  // Leaves a gap of one file: loading the batch from the history has to name it, and Redownload
  // has to fetch it with a single request.
  Files::Delete(folder + "/107_v3/tasks.jsonl");
  // Replaces the imported ids, so that 125_v3 can come only from the history.
  Type("LevelIds", "1");
  Click("LEAIBatchPanel/Import");
  Choose("History", "spring");
  EXPECT_TRUE(Shows("125_v3") && Shows("status:Completed"));
  EXPECT_THAT(TakeErrors(), ElementsAre("下载失败的文件为：107_v3"));
  Settle();
  jobs.ForgetRequests();
  Press("Redownload");
  EXPECT_THAT(jobs.Requests(), SizeIs(1));
  EXPECT_FALSE(Get<Button>("Redownload").Interactable());

  LevelRepository::SaveBinary(110, "damaged");
  Click("Analyze");
  EXPECT_TRUE(Shows("导出完成：25 个关卡") && Shows("/110.bytes"));
  EXPECT_THAT(TakeErrors(), SizeIs(1));
  // One line more than the 25 levels, so the damaged level 110 still has its line.
  EXPECT_THAT(Text::Lines(Files::Read(Paths::Combine(folder, AiAnalysis::kSummaryReport))), SizeIs(26));
}

TEST_F(AiWindows, ALevelsOwnStrengthIsClampedAndSent) {
  Click("AiBatch");
  Type("LevelIds", "2");
  Click("LEAIBatchPanel/Import");
  Click("LevelButtons/Custom");
  Click("UseCustom");
  Type("itemObject/FirstProb", "40");
  EXPECT_EQ(Get<InputField>("itemObject/FirstProb").Text(), "25");
  // The field counts up to 25 but the request carries a share: 10 goes out as 10 / 25 = 0.4.
  Type("itemObject/FirstProb", "10");
  // Above the upper end of 0 to 1, so 1 is sent. The NaN further down is refused with a message
  // and sent as 0.
  Type("itemObject/SampleProb", "2");
  Type("itemObject/FinishProb", "7");
  Type("itemObject/LastStepProb", "NaN");
  EXPECT_TRUE(Shows("请输入正确的值 数字0->1之间"));
  Click("CloseCustom");
  Click("More/Tool");
  Click("ToolPanel/Cut");
  Type("BatchTitle", "one");
  Press("Request/Start");
  const AiRequestInfoCustomParams sent = FirstRequest().request_params.strength;
  EXPECT_EQ(Format("{0} {1} {2} {3} {4}", sent.customStrength, sent.randomFirstProb, sent.eachSampleProb,
                   sent.lastStepN, sent.lastStepProb),
            "True 0.4 1 7 0");
  EXPECT_TRUE(FirstRequest().priority);
}

}  // namespace
}  // namespace Match3Editor
