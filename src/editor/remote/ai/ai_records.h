// The documents of the AI job service, and the entries of a batch. Members are named as their JSON keys are.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/enum_names.h"

namespace Match3Editor {

// Stored as its number.
enum class AiRequestStatus { Pending, Running, Completed, Failed, Idle };
LUMO_ENUM_NAMES(AiRequestStatus, Pending, Running, Completed, Failed, Idle)

// For the service's "DONE", "RUNNING" and "FAILED"; any other word is Pending.
AiRequestStatus StatusOfText(std::string_view status);

// The service knows a level as "<id>_v<version>".
std::string AiLevelName(int32_t level_id, int32_t version);
std::optional<int32_t> LevelIdOfName(std::string_view level_name);
// The folder of all downloaded results.
std::string AiResultsPath();

// How well the automated player plays.
struct AiRequestInfoCustomParams {
  bool customStrength = false;
  float randomFirstProb = 0;  // A fraction of the level's moves.
  float eachSampleProb = 0;
  int32_t lastStepN = 200;
  float lastStepProb = 0;
};

struct AiRequestInfoParams {
  bool isSuperBall = false;
  bool front1 = false;
  bool front2 = false;
  bool front3 = false;
  int32_t winStreak = 0;
  int32_t playCount = 0;
  bool isNewDay = false;
  std::string lvFileName;
  bool useLvFileName = true;
  std::string modelLevel = "L0";
  AiRequestInfoCustomParams strength;  // Its members stand among these.
  float retry_interval = 0.1f;
  int32_t max_retries = 500;
  float speed = 50;
};

struct AiJobResultDetailResponse {
  std::string job_id;
  std::string metadata_url;  // Of an AiJobProgressResponse.
  std::string tasks_url;     // See ai_tasks_parser.h.
  std::optional<bool> is_interim;
  std::optional<bool> tasks_is_interim;
  std::string message;
};

struct AiRequestInfo {
  // Fills level_id, level_version and lvFileName.
  void SetLevelName(std::string_view level_name);

  std::string level_id;
  int32_t task_total = 1000;
  std::string customer_id;
  std::string level_version;
  bool priority = false;
  bool profiler = false;
  AiRequestInfoParams request_params;  // "params".
  std::string group_id;
  std::string jobs_group;

  // The editor's own, which are never sent.
  std::string task_id;
  AiRequestStatus task_progress = AiRequestStatus::Pending;
  AiJobResultDetailResponse task_result_detail;
};

struct AiRequestInfoResponse {
  std::string job_id;
  std::string message;
};

// The parameters as the service echoes them.
struct AiJobParams {
  bool test = false, isSuperBall = false, front1 = false, front2 = false, front3 = false;
  int32_t winStreak = 0, playCount = 1;
  bool isNewDay = false;
  std::optional<std::string> lvFileName;
  std::string modelLevel = "L1";
  int32_t start_port = 9000;
  bool useLvFileName = false;
};

struct AiJobResultSummary {
  double interim_completion_rate = 0;
  int32_t total_evaluated = 0, passed_count = 0;
  double pass_rate = 0, avg_duration_ms = 0;
  int32_t max_duration_ms = 0, min_duration_ms = 0;
  double total_win_rate = 0, no_extra_step_win_rate = 0, win_1_rate = 0, win_2_rate = 0;
  int32_t win_count = 0, no_extra_step_win_count = 0, win_1_count = 0, win_2_count = 0;
  double avg_buy_step_count = 0;
  int32_t games_with_1_step = 0, games_with_2_step = 0;
  double avg_no_extra_left_moves = 0, avg_completion = 0, min_completion = 0, max_completion = 0;
  double avg_no_extra_step_points = 0, avg_1_step_points = 0, avg_2_step_points = 0, avg_step_points = 0;
  double min_enter_duration = 0, max_enter_duration = 0, avg_enter_duration = 0;
  double min_step_time = 0, max_step_time = 0, avg_step_time = 0;
  double min_game_time = 0, max_game_time = 0, avg_game_time = 0;
};

struct AiJobProgressResponse {
  std::string job_id, customer_id, level_id, level_version;
  int32_t task_total = 0, task_done = 0, task_running = 0, task_failed = 0, task_pending = 0;
  std::string status;
  std::optional<AiJobParams> params = AiJobParams();
  std::optional<AiJobResultSummary> result_summary = AiJobResultSummary();
  std::string created_at, updated_at;
};

struct AiJobResultsResponse {
  std::string job_id;
  std::string status;
  std::optional<AiJobResultSummary> result_summary = AiJobResultSummary();
};

// One level of a batch.
struct AiBatchRequest {
  const std::string& ToString() const { return levelName; }
  bool HasJob() const { return jobId && !jobId->empty(); }

  std::string levelName;
  std::optional<AiJobProgressResponse> resultInfo;
  std::optional<std::string> jobId;
  AiRequestStatus status = AiRequestStatus::Idle;
  AiRequestInfoCustomParams customParams;
};
// The entries are shared with the windows that show and edit them.
using AiBatchList = std::vector<std::shared_ptr<AiBatchRequest>>;

// For AiRequestInfo, the responses and AiBatchList. Every member is written. On reading, an unknown key is ignored and
// a missing one leaves the default; null empties an optional member or a text.
template <class Record>
std::string WriteAiJson(const Record& record, int indent = -1);
// Nothing for a text that is empty or null, and a FormatError for anything else that does not fit.
template <class Record>
std::optional<Record> ReadAiJson(std::string_view json);
// Nothing in either case.
template <class Record>
std::optional<Record> TryReadAiJson(std::string_view json);

}  // namespace Match3Editor
