#include "tools/servers/job_service.h"

#include "platform/base/clock.h"
#include "platform/base/digest.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "tools/servers/replies.h"

namespace Servers {

using namespace Engine;

namespace {

constexpr int32_t kMostTasks = 100'000;
constexpr std::string_view kPrefix = "/jobs/";

std::string MetadataFile(std::string_view job_id) { return Format("ai/{0}/metadata.json", job_id); }

std::string TasksFile(std::string_view job_id) { return Format("ai/{0}/tasks.jsonl", job_id); }

std::string Now() { return Clock::UtcNow().ToString("yyyy-MM-dd'T'HH:mm:ss'Z'"); }

struct MadeUpResults {
  std::string tasks;
  Json summary;
};

MadeUpResults MakeUp(int32_t task_total) {
  enum Outcome { kWin, kWinWithOneExtra, kWinWithTwoExtras, kLoss, kOutcomeCount };
  Random random;
  std::string tasks;
  int32_t counts[kOutcomeCount] = {};
  for (int32_t task = 0; task < task_total; ++task) {
    const int32_t outcome = random.Range(0, int32_t{kOutcomeCount});
    ++counts[outcome];
    const int32_t moves = random.Range(15, 21) + 5 * outcome;
    Json completion = Json::array();
    for (int32_t move = 1; move <= moves; ++move) {
      completion.push_back(RoundHalfToEven((outcome == kLoss ? 0.8 : 1.0) * move / moves, 4));
    }
    const Json result = {{"is_win", outcome == kWin},
                         {"is_win_1", outcome == kWinWithOneExtra},
                         {"is_win_2", outcome == kWinWithTwoExtras},
                         {"message", {{"completion", completion}}}};
    tasks += DumpJson({{"task", task}, {"made_up", true}, {"result", result}}) + "\n";
  }
  const auto rate = [&](int32_t count) { return static_cast<double>(count) / task_total; };
  const int32_t wins = task_total - counts[kLoss];
  return {std::move(tasks),
          {{"total_evaluated", task_total},
           {"win_count", wins},
           {"total_win_rate", rate(wins)},
           {"no_extra_step_win_count", counts[kWin]},
           {"no_extra_step_win_rate", rate(counts[kWin])},
           {"win_1_count", counts[kWinWithOneExtra]},
           {"win_1_rate", rate(counts[kWinWithOneExtra])},
           {"win_2_count", counts[kWinWithTwoExtras]},
           {"win_2_rate", rate(counts[kWinWithTwoExtras])}}};
}

}  // namespace

JobService::JobService(LocalServers& servers, const StaticFiles& files)
    : host_(servers.GetHost("aiJobs")), files_(files) {
  servers.SetSetting("aiJobs.address", host_.Origin() + "/");
  host_.Post("/jobs", [this](const Request& request) { return Create(request); });
  host_.Get(Format("{0}*", kPrefix), [this](const Request& request) { return Ask(request); });
}

void JobService::Store(Json& job) const {
  job["updated_at"] = Now();
  Files::Write(files_.PathOf(MetadataFile(job["job_id"].get<std::string>())), DumpJson(job), {.durable = false});
}

Reply JobService::Create(const Request& request) const {
  Json job = ParseJson(request.body);
  const int32_t total = RequiredMember<int32_t>(job, "task_total");
  if (total < 1 || total > kMostTasks) throw ArgumentError(Format("task_total must be from 1 to {0}", kMostTasks));
  RequiredMember<std::string>(job, "level_id");
  // The prefix shows in the editor, which drops the members that it does not know.
  job.update({{"job_id", "made-up-" + NewGuid()},
              {"made_up", true},
              {"status", "PENDING"},
              {"task_pending", total},
              {"created_at", Now()}});
  Store(job);
  return JsonReply({{"job_id", job["job_id"]}, {"message", "Accepted. The results will be made up."}});
}

void JobService::Advance(Json& job) const {
  const int32_t total = job["task_total"];
  if (job["status"] == "PENDING") {
    job.update({{"status", "RUNNING"}, {"task_pending", 0}, {"task_running", total}});
  } else if (job["status"] == "RUNNING") {
    const MadeUpResults results = MakeUp(total);
    Files::Write(files_.PathOf(TasksFile(job["job_id"].get<std::string>())), results.tasks, {.durable = false});
    job.update({{"status", "DONE"}, {"task_running", 0}, {"task_done", total}, {"result_summary", results.summary}});
  } else {
    return;
  }
  Store(job);
}

Reply JobService::Ask(const Request& request) const {
  const auto [id, question] = Text::SplitOnce(std::string_view(request.path).substr(kPrefix.size()), "/");
  const std::optional<Bytes> record = Files::TryRead(files_.PathOf(MetadataFile(id)));
  if (!record) return {404, "no such job"};
  Json job = ParseJson(*record);
  if (question == "getDetail") {
    const bool done = job["status"] == "DONE";
    return JsonReply({{"job_id", id},
                      {"metadata_url", files_.UrlOf(MetadataFile(id))},
                      {"tasks_url", done ? files_.UrlOf(TasksFile(id)) : ""},
                      {"is_interim", !done},
                      {"message", "The results are made up."}});
  }
  if (!question.empty() && question != "results") return {404, "not found"};
  Advance(job);
  return JsonReply(job);
}

}  // namespace Servers
