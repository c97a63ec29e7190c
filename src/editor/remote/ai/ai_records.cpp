/*
 * Turns the records of the job service into JSON and back by way of one table per record. Each
 * KeysOf pairs JSON keys with references to a record's members, and the templates Write and Read
 * walk these tables recursively, choosing at compile time how a member of a given type is handled.
 * WriteAiJson, ReadAiJson and TryReadAiJson wrap the two and are instantiated at the end for the
 * types that callers use. Small helpers beside them build and split level names and translate the
 * service's status words.
 */
#include "editor/remote/ai/ai_records.h"

#include <tuple>

#include "editor/model/le_path_utility.h"
#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// T is deduced as const when the record is const, so the same table serves for writing and for
// reading.
template <class T>
struct Key {
  // Also what Read names in its error when the value does not fit.
  const char* name;
  // A reference into the record: assigning to it changes the record, which must outlive the table.
  T& member;
};

// Ignores const, so that one KeysOf accepts the const record of Write and the mutable one of Read.
template <class T, class Record>
concept Is = std::same_as<std::remove_const_t<T>, Record>;

// Each record's members, in the order in which they are written.
#define KEY(name) (Key{#name, record.name})

auto KeysOf(Is<AiRequestInfoCustomParams> auto& record) {
  return std::tuple(KEY(customStrength), KEY(randomFirstProb), KEY(eachSampleProb), KEY(lastStepN), KEY(lastStepProb));
}

// The five members of `strength` are listed one by one to lie flat beside the others, as in
// {"modelLevel": "L0", "customStrength": false}. A batch entry instead nests the same struct as an
// object under "customParams".
auto KeysOf(Is<AiRequestInfoParams> auto& record) {
  return std::tuple(
      KEY(isSuperBall), KEY(front1), KEY(front2), KEY(front3), KEY(winStreak), KEY(playCount), KEY(isNewDay),
      KEY(lvFileName), KEY(useLvFileName), KEY(modelLevel), Key{"customStrength", record.strength.customStrength},
      Key{"randomFirstProb", record.strength.randomFirstProb}, Key{"eachSampleProb", record.strength.eachSampleProb},
      Key{"lastStepN", record.strength.lastStepN}, Key{"lastStepProb", record.strength.lastStepProb},
      KEY(retry_interval), KEY(max_retries), KEY(speed));
}

// A member that is left out of a table is neither written nor read. That keeps task_id,
// task_progress and task_result_detail out of the request, and after reading they hold their
// defaults.
auto KeysOf(Is<AiRequestInfo> auto& record) {
  return std::tuple(KEY(level_id), KEY(task_total), KEY(customer_id), KEY(level_version), KEY(priority), KEY(profiler),
                    Key{"params", record.request_params}, KEY(group_id), KEY(jobs_group));
}

auto KeysOf(Is<AiRequestInfoResponse> auto& record) { return std::tuple(KEY(job_id), KEY(message)); }

auto KeysOf(Is<AiJobParams> auto& record) {
  return std::tuple(KEY(test), KEY(isSuperBall), KEY(front1), KEY(front2), KEY(front3), KEY(winStreak), KEY(playCount),
                    KEY(isNewDay), KEY(lvFileName), KEY(modelLevel), KEY(start_port), KEY(useLvFileName));
}

auto KeysOf(Is<AiJobResultSummary> auto& record) {
  return std::tuple(KEY(interim_completion_rate), KEY(total_evaluated), KEY(passed_count), KEY(pass_rate),
                    KEY(avg_duration_ms), KEY(max_duration_ms), KEY(min_duration_ms), KEY(total_win_rate),
                    KEY(no_extra_step_win_rate), KEY(win_1_rate), KEY(win_2_rate), KEY(win_count),
                    KEY(no_extra_step_win_count), KEY(win_1_count), KEY(win_2_count), KEY(avg_buy_step_count),
                    KEY(games_with_1_step), KEY(games_with_2_step), KEY(avg_no_extra_left_moves), KEY(avg_completion),
                    KEY(min_completion), KEY(max_completion), KEY(avg_no_extra_step_points), KEY(avg_1_step_points),
                    KEY(avg_2_step_points), KEY(avg_step_points), KEY(min_enter_duration), KEY(max_enter_duration),
                    KEY(avg_enter_duration), KEY(min_step_time), KEY(max_step_time), KEY(avg_step_time),
                    KEY(min_game_time), KEY(max_game_time), KEY(avg_game_time));
}

auto KeysOf(Is<AiJobProgressResponse> auto& record) {
  return std::tuple(KEY(job_id), KEY(customer_id), KEY(level_id), KEY(level_version), KEY(task_total), KEY(task_done),
                    KEY(task_running), KEY(task_failed), KEY(task_pending), KEY(status), KEY(params),
                    KEY(result_summary), KEY(created_at), KEY(updated_at));
}

auto KeysOf(Is<AiJobResultsResponse> auto& record) { return std::tuple(KEY(job_id), KEY(status), KEY(result_summary)); }

auto KeysOf(Is<AiJobResultDetailResponse> auto& record) {
  return std::tuple(KEY(job_id), KEY(metadata_url), KEY(tasks_url), KEY(is_interim), KEY(tasks_is_interim),
                    KEY(message));
}

auto KeysOf(Is<AiBatchRequest> auto& record) {
  return std::tuple(KEY(levelName), KEY(resultInfo), KEY(jobId), KEY(status), KEY(customParams));
}

#undef KEY

// Strings and vectors have a value_type too, so the comparison with std::optional is what tells
// them apart. A type without a value_type just fails the concept.
template <class T>
concept Optional = Is<T, std::optional<typename T::value_type>>;

// A record is recognised by having a KeysOf, so a new one needs only its table, placed above.
// Types that no branch names, such as texts, integers and the status, are left to Json's own
// conversion.
template <class T>
Json Write(const T& value) {
  if constexpr (requires { KeysOf(value); }) {
    Json object = Json::object();
    std::apply([&](auto... keys) { ((object[keys.name] = Write(keys.member)), ...); }, KeysOf(value));
    return object;
  } else if constexpr (Is<T, AiBatchList>) {
    Json list = Json::array();
    for (const auto& entry : value) list.push_back(Write(*entry));
    return list;
  } else if constexpr (Optional<T>) {
    // The key stays, with null as its value. Leaving it out would not read back as empty, because
    // members such as result_summary start out filled.
    return value ? Write(*value) : Json();
  } else if constexpr (Is<T, float>) {
    return JsonFloat(value);
  } else {
    return value;
  }
}

// The order of the branches matters. Optional members and texts come before the test for null
// because null empties them, while a member of another type keeps what it has. `name` serves only
// the error message.
template <class T>
void Read(const Json& json, std::string_view name, T& value) {
  const auto require = [&](bool fits) {
    if (!fits) throw FormatError(Format("{0} cannot be this {1}", name, json.type_name()));
  };
  if constexpr (Optional<T>) {
    // The value is made anew before it is read, so nothing of an earlier one is mixed in:
    // {"params": {}} gives an AiJobParams with its defaults, such as a playCount of 1.
    json.is_null() ? value.reset() : Read(json, name, value.emplace());
  } else if constexpr (Is<T, std::string>) {
    require(json.is_primitive());
    // A number or a boolean is taken as its JSON text, so a level_id of 120 reads as "120". Arrays
    // and objects are refused above.
    value = json.is_string() ? json.get<std::string>() : json.is_null() ? "" : DumpJson(json);
  } else if (json.is_null()) {
    return;
  } else if constexpr (requires { KeysOf(value); }) {
    require(json.is_object());
    const auto read = [&](auto key) {
      if (const auto member = json.find(key.name); member != json.end()) Read(*member, key.name, key.member);
    };
    std::apply([&](auto... keys) { (read(keys), ...); }, KeysOf(value));
  } else if constexpr (Is<T, AiBatchList>) {
    require(json.is_array());
    // A null entry still adds a request with its defaults, so the list keeps the array's positions
    // and holds no null pointer, which Write relies on when it dereferences each entry.
    for (const Json& entry : json) Read(entry, "an entry", *value.emplace_back(std::make_shared<AiBatchRequest>()));
  } else if constexpr (Is<T, bool>) {
    require(json.is_boolean());
    value = json.get<bool>();
  } else {
    require(json.is_number());
    const double number = json.get<double>();
    // Integers and the status come by way of a double, which holds each int32_t exactly, so 3.0 is
    // accepted as well as 3.
    value = std::floating_point<T> ? static_cast<T>(number) : static_cast<T>(ToInt(number));
  }
}

}  // namespace

// The comparison is exact, so "done" in small letters or an empty text gives Pending. Idle never
// comes from here.
AiRequestStatus StatusOfText(std::string_view status) {
  using enum AiRequestStatus;
  return status == "DONE" ? Completed : status == "RUNNING" ? Running : status == "FAILED" ? Failed : Pending;
}

std::string AiLevelName(int32_t level_id, int32_t version) { return Format("{0}_v{1}", level_id, version); }

// Only what stands before the first underscore counts: "120_v3" gives 120, and "abc_v3" gives
// nothing.
std::optional<int32_t> LevelIdOfName(std::string_view level_name) {
  return TryParse<int32_t>(Text::SplitOnce(level_name, "_").first);
}

std::string AiResultsPath() { return Paths::Combine(LEPathUtility::GetEditorRootPath(), "ai_results"); }

// The id ends at the first underscore and the version starts after the last, so "120_b_v3" gives
// "120" and "v3", with the "v" kept. Without an underscore the version is empty.
void AiRequestInfo::SetLevelName(std::string_view level_name) {
  const size_t last = level_name.rfind('_');
  level_id = Text::SplitOnce(level_name, "_").first;
  level_version = last == std::string_view::npos ? "" : level_name.substr(last + 1);
  request_params.lvFileName = level_name;
}

template <class Record>
std::string WriteAiJson(const Record& record, int indent) {
  return DumpJson(Write(record), indent);
}

// Reading into an optional gives the document "null" its meaning: it empties the record, while
// "{}" yields one with its defaults. A blank text never reaches the parser.
template <class Record>
std::optional<Record> ReadAiJson(std::string_view json) {
  std::optional<Record> record;
  if (!Text::IsBlank(json)) Read(ParseJson(json), "the document", record);
  return record;
}

// Only a FormatError becomes an empty result; an error of another kind still reaches the caller.
template <class Record>
std::optional<Record> TryReadAiJson(std::string_view json) {
  try {
    return ReadAiJson<Record>(json);
  } catch (const FormatError&) {
    return std::nullopt;
  }
}

// The templates are defined here and not in the header, so other files can link only with the
// types listed below. A new document type needs its line here as well as its table.
#define INSTANTIATE(Record)                                    \
  template std::string WriteAiJson(const Record&, int);        \
  template std::optional<Record> ReadAiJson(std::string_view); \
  template std::optional<Record> TryReadAiJson(std::string_view)
INSTANTIATE(AiRequestInfo);
INSTANTIATE(AiRequestInfoResponse);
INSTANTIATE(AiJobProgressResponse);
INSTANTIATE(AiJobResultsResponse);
INSTANTIATE(AiJobResultDetailResponse);
INSTANTIATE(AiBatchList);

}  // namespace Match3Editor
