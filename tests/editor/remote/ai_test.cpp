/*
 * Drives the AI batch from import through submission, polling and download against local test
 * servers, along with the parsers, the request queue and the chat notice it relies on. The plain
 * tests feed text straight to the JSON and task-line readers. Those on the Ai fixture script the
 * replies of the job server, let the batch run, and then look at entry statuses, toasts, logged
 * errors and files. A batch needs its title and entries set before it is submitted, and the polls
 * after that move its jobs on.
 */
#include "editor/remote/ai/ai_batch.h"
#include "editor/remote/ai/ai_commands.h"
#include "editor/remote/ai/ai_robot_feishu_notifier.h"
#include "editor/remote/ai/ai_tasks_parser.h"
#include "editor/remote/ai/concurrent_request_queue.h"
#include "platform/scene/waits.h"
#include "tests/editor/remote/remote_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;
using enum AiRequestStatus;

// The id contains an escaped quote and closing braces, so a reader that looks for braces without
// regard to strings would end the object too early.
std::string Line(std::string_view flags, std::string_view completion) {
  return Format(R"({{"id":"a\"}}","result":{{{0},"message":{{"completion":[{1}]}}}}}})", flags, completion);
}

class Ai : public RemoteTest {
 protected:
  std::vector<AiRequestStatus> Statuses() const {
    std::vector<AiRequestStatus> statuses;
    for (const auto& entry : batch->Entries()) statuses.push_back(entry->status);
    return statuses;
  }
  void Submit(std::string title, std::string_view ids) {
    for (const int32_t id : {1, 2, 3}) AddLevel(id, id);
    batch->Title = std::move(title);
    batch->Request.task_total = 8;
    batch->Import(ids);
    Await(batch->Submit());
  }

  const std::shared_ptr<AiBatch> batch = std::make_shared<AiBatch>();
};

TEST(AiRecords, ARequestIsWrittenWholeAndAReplyIsReadLeniently) {
  // The task_id is set here but must not appear in the JSON. The level name is split at its
  // underscores: "12_a_v3" gives level_id "12" and level_version "v3", while lvFileName keeps the
  // whole name.
  AiRequestInfo request{.task_id = "kept here"};
  request.SetLevelName("12_a_v3");
  EXPECT_EQ(
      WriteAiJson(request),
      R"({"level_id":"12","task_total":1000,"customer_id":"","level_version":"v3","priority":false,)"
      R"("profiler":false,"params":{"isSuperBall":false,"front1":false,"front2":false,"front3":false,)"
      R"("winStreak":0,"playCount":0,"isNewDay":false,"lvFileName":"12_a_v3","useLvFileName":true,)"
      R"("modelLevel":"L0","customStrength":false,"randomFirstProb":0.0,"eachSampleProb":0.0,"lastStepN":200,)"
      R"("lastStepProb":0.0,"retry_interval":0.1,"max_retries":500,"speed":50.0},"group_id":"","jobs_group":""})");

  // A number is accepted where text is expected, 1e99 does not make the reply fail, and the
  // unknown key is passed over. An absent result_summary still yields an object, whereas an
  // explicit null for params yields none.
  const auto progress = ReadAiJson<AiJobProgressResponse>(R"({"level_id":7,"params":null,"task_done":1e99,"x":[]})");
  EXPECT_EQ(progress->level_id, "7");
  EXPECT_TRUE(progress->result_summary && !progress->params);
  for (const char* text : {"", "null", "[]", "{", R"({"task_done":{}})"}) {
    EXPECT_FALSE(TryReadAiJson<AiJobProgressResponse>(text)) << text;
  }
}

TEST(AiTasks, ALineIsARunWhenItIsSoundAndWon) {
  // One winning flag is enough, even beside a losing one: "True" wins over 0, and 0.5 counts
  // because it is not zero. From the completion list just the plain numbers -1 and 0.5 remain; the
  // quoted number, the nested values and null are dropped.
  for (const char* flags : {R"("is_win":1)", R"("is_win_1":"True","is_win_2":0)", R"("is_win":[1],"is_win_2" : 0.5)"}) {
    EXPECT_THAT(AiTasksParser::ExtractWinProgress(Line(flags, R"(-1, "2", [3], {"a":4}, null, 5e-1)")),
                Optional(ElementsAre(-1, 0.5)))
        << flags;
  }
  // The third case has its flag one level too deep to count, and the last is not valid JSON.
  for (const char* flags : {R"("is_win":"yes")", R"("is_win":0.0)", R"("x":{"is_win":true})", R"("is_win":tru)"}) {
    EXPECT_FALSE(AiTasksParser::ExtractWinProgress(Line(flags, "1"))) << flags;
  }
  const std::string line = Line(R"("is_win":true)", "0.5,1");
  // Each proper prefix of a good line is refused, so a line that was still being written when it
  // was read does not count as a run.
  for (size_t cut = 0; cut < line.size(); ++cut) EXPECT_FALSE(AiTasksParser::ExtractWinProgress(line.substr(0, cut)));
  // Deep nesting must end in an empty result. A reader that recursed once per bracket without a
  // limit could run out of stack here.
  EXPECT_FALSE(AiTasksParser::ExtractWinProgress(Line(R"("is_win":true)", std::string(100'000, '['))));
}

TEST_F(Ai, TheQueueKeepsItsOrderAndOutlivesFailures) {
  std::vector<CompletionSource<>> started;
  std::vector<std::string> ended;
  const auto request = [&](int item) {
    // Throws before a task exists, so the queue has to treat an exception from the call itself
    // like a task that fails later.
    if (item == 2) throw IoError("at once");
    return started.emplace_back().GetTask();
  };
  // With two slots, item 1 takes the first, item 2 fails at once and frees the second, and item 3
  // takes that. Hence two sources exist before anything has been settled.
  const Task<> all = ConcurrentRequestQueue::ExecuteAsync(
      std::vector{1, 2, 3, 4}, request, 2, [&](int item, bool ok) { ended.push_back(Format("{0} {1}", item, ok)); });
  ASSERT_THAT(started, SizeIs(2));
  // Settling this task makes the queue start item 4 within the call, and that appends to the
  // vector and may move its elements. The copy keeps the source valid until SetError returns.
  CompletionSource(started[1]).SetError(std::make_exception_ptr(IoError("later")));
  started[2].SetResult();
  // Item 4 is finished, but item 1 still holds its slot, so the whole is not done yet.
  EXPECT_TRUE(all.IsRunning());
  started[0].SetResult();
  EXPECT_TRUE(all.IsDone());
  EXPECT_THAT(ended, ElementsAre("2 False", "3 False", "4 True", "1 True"));
}

TEST_F(Ai, AStoppedQueueStartsNoMoreAndDoesNotComplete) {
  int32_t started = 0, completed = 0;
  std::stop_source stop;
  const auto request = [&](int item) -> Task<> {
    ++started;
    // The stop is requested from inside a running item, so the queue must look at the token again
    // before it starts the next one.
    if (item == 0) stop.request_stop();
    co_await NextFrame();
  };
  const auto run = [&](std::vector<int> items) {
    Await(ConcurrentRequestQueue::ExecuteAsync(items, request, 1, {}, [&] { ++completed; }, stop.get_token()));
  };
  run({1, 2});
  EXPECT_THROW(run({1, 0, 2}), ConcurrentRequestQueue::CancelledError);
  // The first run starts 2 items and completes once. The second starts 1 and 0 but not 2, which
  // makes 4 starts, and its completion callback is not called.
  EXPECT_THAT(std::pair(started, completed), Pair(4, 1));
}

TEST_F(Ai, TheNoticeIsSignedAndItsSecretsStayOutOfTheLog) {
  EXPECT_EQ(AiRobotFeishuNotifier::BuildSign("1700000000", "abc"), "VIS10b0EBvzzSdFnuk4tznEmK5wHaruvf/WnViv2yR4=");
  EXPECT_EQ(AiRobotFeishuNotifier::BuildTextPayload("a\"\n", ""), R"({"msg_type":"text","content":{"text":"a\"\n"}})");

  // The variable takes precedence over the configured secret, so the server refuses the signature
  // with 403. It is removed before the reply arrives, hence the notifier has to read it during the
  // call.
  setenv("FEISHU_BOT_SECRET", "another-secret", 1);
  AiRobotFeishuNotifier::SendBatchSubmitted("title", {}, 1);
  unsetenv("FEISHU_BOT_SECRET");
  ASSERT_TRUE(StepUntil([&] { return !log.Errors().empty(); }));
  EXPECT_THAT(webhook.Messages(), IsEmpty());
  EXPECT_FALSE(log.Contains("another-secret") || log.Contains(servers.Secret("chatBotToken")));
  EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("AiRobotFeishuNotifier failed: [403]")));
}

TEST_F(Ai, AReplyCannotChooseWhereFilesGo) {
  Files::Write(files.PathOf("m.json"), "{}");
  files.GetHost().Get("/dots/*", [](const Servers::Request&) { return Servers::Reply{.body = "x"}; });
  // Collects each answer given to the callback, so that a download which reported twice, or not at
  // all, would show up as well.
  const auto download = [&](AiJobResultDetailResponse detail) {
    std::vector<bool> told;
    Run<DownloadAiDetailFileCommand>(DownloadAiDetailRequest{detail, "", true, [&](bool ok) { told.push_back(ok); }});
    return told;
  };
  // The job id becomes a folder name, so ids that are empty, climb upwards or contain a separator
  // are refused even though the address is good.
  for (const char* id : {"..", "../x", "a/b", ""})
    EXPECT_THAT(download({id, files.UrlOf("m.json")}), ElementsAre(false));
  EXPECT_THAT(download({"job", "file://" + files.PathOf("m.json")}), ElementsAre(false));
  // The query is no part of the file name, so m.json is kept. An address ending in a slash offers
  // no name, and that file is stored as tasks.json.
  EXPECT_THAT(download({"job", files.UrlOf("m.json") + "?a=/../b", files.GetHost().Origin() + "/dots/"}),
              ElementsAre(true));
  EXPECT_THAT(Files::ListRecursive(AiResultsPath()), ElementsAre("job/m.json", "job/tasks.json"));
  TakeErrors();
}

TEST_F(Ai, AnImportLeavesOutWhatTheServiceCannotPlay) {
  for (const int32_t id : {1, 2, 3, 5}) AddLevel(id, id);
  // Marks level 2 as changed locally, which is why the import leaves it out.
  proxy->SetLocalSaveTime(2);
  batch->Import("1, 5 2\n9\r\n3");
  EXPECT_THAT(screen->toasts,
              ElementsAre("已剔除 1 个订单关(LevelType==3): 5", EndsWith("\n未提交的关卡: 9\n修改的关卡: 2")));
  // Neither a list with an unreadable id nor one of which nothing remains replaces the entries of
  // the first import.
  batch->Import("2 1a");
  batch->Import("5");
  EXPECT_EQ(Text::Join(" ", batch->Entries()), "3_v1 1_v1");
  EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(Ai, ATitleNeverLeadsToAnotherFolder) {
  for (const char* title : {"..", ".", "a/b", "a\\b"}) {
    Submit(title, "1");
    batch->Analyze();
  }
  EXPECT_THAT(screen->toasts, Each("标题不能包含/符号"));
  EXPECT_THAT(jobs.Requests(), IsEmpty());

  Submit("first", "1");
  const std::string path = AiResultsPath() + "/first/lvs_data.json";
  const Bytes submitted = Files::Read(path);
  // Selecting the old batch and importing another level must not let the poll or the refused
  // submission overwrite the level list stored under that title.
  batch->SelectHistory("first");
  batch->Import("2");
  Await(batch->Poll());
  Await(batch->Submit());
  EXPECT_EQ(screen->toasts.back(), "标题已存在，请重新输入");
  EXPECT_EQ(Files::Read(path), submitted);
}

TEST_F(Ai, ABadReplyCostsOnlyItsOwnJob) {
  // Each of these replies is used once. The first is valid JSON that confirms no job, the second
  // is not JSON at all. Repeated ids are separate jobs, so two of the five fail and three run.
  jobs.Answer("/jobs", {200, "{}"}, 1);
  jobs.Answer("/jobs", {200, "<html>"}, 1);
  Submit("mixed", "1 1 2 2 3");
  EXPECT_THAT(Statuses(), UnorderedElementsAre(Failed, Failed, Running, Running, Running));
  EXPECT_THAT(screen->toasts, ElementsAre(StartsWith("Not submitted: ")));
  // The notice may still be under way when the submission is complete, so frames are stepped until
  // it arrives.
  ASSERT_TRUE(StepUntil([&] { return !webhook.Messages().empty(); }));
  EXPECT_THAT(webhook.Messages(),
              ElementsAre("AI完成度曲线任务已提交\n标题: mixed\n关卡数: 5\n提交成功: 3\n提交失败: 2\n每关任务数: 8"));

  Await(batch->Poll());
  jobs.Answer("/jobs/*", {200, "{"}, 1);
  jobs.Fail("/jobs/*", 500, 1);
  Await(batch->Poll());
  EXPECT_THAT(Statuses(), UnorderedElementsAre(Failed, Failed, Pending, Running, Completed))
      << "the job whose progress failed is known from its metadata file";
  EXPECT_EQ(screen->toasts.back(), "获取结果完成：3 / 5，失败：0 / 5");
  EXPECT_THAT(jobs.Requests(), Contains(testing::Field(&Servers::Request::target, HasSubstr("/getDetail?dt="))));

  jobs.Drop("/jobs/*");
  Await(batch->Poll());
  // Two jobs were still open, and those are the failures. The completed one and the two that were
  // not submitted are not counted among them.
  EXPECT_EQ(screen->toasts.back(), "获取结果完成：0 / 5，失败：2 / 5");
  EXPECT_THAT(TakeErrors(), Contains(StartsWith("UpdateByDetail failed. item:")));
}

TEST_F(Ai, ADownloadIsCalledDoneOnlyWhenEachJobHasBothFiles) {
  Submit("late", "1 2");
  Await(batch->Download());
  EXPECT_EQ(screen->toasts.back(), "下载失败的文件为：2_v1, 1_v1") << "a running job has no tasks file";
  // Two polls bring both jobs to the point where their files can be fetched.
  for (int32_t poll = 0; poll < 2; ++poll) Await(batch->Poll());
  jobs.Fail("/jobs/*", 503, 1);
  Await(batch->Download());
  EXPECT_EQ(screen->toasts.back(), "下载失败的文件为：2_v1");
  EXPECT_THAT(TakeErrors(), Contains("AiRobotGetResultDetail Fail. lv:2_v1 err:503"));
  Await(batch->Redownload());
  EXPECT_EQ(screen->toasts.back(), "重新下载完成");

  Files::Write(files.PathOf("m.json"), "{}");
  // One of the two addresses leads nowhere, and that alone makes the whole download count as
  // failed.
  EditorBus::Notify<DownloadAiDetailFileCommand>(
      AiJobResultDetailResponse{"job", files.UrlOf("m.json"), files.UrlOf("gone.jsonl")});
  ASSERT_TRUE(StepUntil([&] { return screen->holds == 0; }, 0.1f));
  EXPECT_EQ(screen->toasts.back(), "Download failed.");
  TakeErrors();
}

}  // namespace
}  // namespace Match3Editor
