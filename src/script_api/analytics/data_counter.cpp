/*
 * Assembles event text and passes it to the analytics services by two routes. The chained route
 * has one shared builder: NewEvent resets it, the Add methods append pairs, SetFinish closes the
 * object, and the text is then sent or parked as a snapshot. The other route hands a whole table
 * to a JSON writer through Send. Builder, snapshots and stream buffer live together in Counters,
 * so an event must be finished before the next NewEvent.
 */
#include "script_api/analytics/data_counter.h"

#include <cmath>
#include <map>

#include "core/kit/logging/lumo_log.h"
#include "core/kit/utilities/optimize_lua_gc.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/scene/world.h"
#include "script_api/analytics/event_json.h"
#include "script_api/analytics/json_text.h"
#include "services/sdk/kq_analytics.h"
#include "services/support.h"

using namespace Engine;
using LumoKit::LumoLog;
using Supports::Support;

namespace Match3 {
namespace {

constexpr size_t kBuilderCapacity = 10240;
constexpr size_t kStreamCapacity = 16384;

struct SnapshotResult {
  std::string EventName;
  std::string Json;
};

struct Counters {
  const std::shared_ptr<DataCounter> builder = std::make_shared<DataCounter>();
  std::map<int32_t, SnapshotResult> snapshots;
  int32_t next_snapshot_id = 0;
  std::string stream;
};

Counters& State() { return World::Get<Counters>(); }

template <class Real>
void AppendRounded(std::string& out, Real value) {
  // With this format 3.14159 becomes 3.14, and 2.5 stays 2.5. Infinities and NaN have no such form
  // and are left to AppendJsonNumber.
  std::isfinite(value) ? FormatArgument(value).AppendTo(out, "0.##") : AppendJsonNumber(out, value);
}

// Both table routes end here and differ in the writer and the buffer. The event is traced after
// the writer has returned, so text cut short by an exception is not sent.
void Send(std::string_view operation, decltype(&WriteEventByTree) write, std::string& text, std::string_view name,
          const Table* parameters) {
  if (name.empty()) return LumoLog::ErrorFormat("DataCounter.{0}: eventName is null or empty.", operation);
  try {
    write(text, name, parameters);
    Support::TraceEvent(name, text);
  } catch (const std::exception& error) {
    LumoLog::ErrorFormat("DataCounter.{0} failed: {1}\n{2}", operation, ErrorMessage(std::current_exception()),
                         error.what());
  }
}

}  // namespace

DataCounter::DataCounter() { text_.reserve(kBuilderCapacity); }

DataCounter& DataCounter::Inst() { return *State().builder; }

DataCounter& DataCounter::NewEvent(std::string_view name) {
  DataCounter& builder = Inst();
  builder.event_name_ = name;
  // Leaves the object open, as in {"eventName":"level_end", which is why BeginPair can put a comma
  // before each pair without a test.
  AppendJsonString(builder.text_ = "{\"eventName\":", name);
  return builder;
}

std::string& DataCounter::BeginPair(std::string_view key) {
  AppendJsonString(text_ += ',', key);
  return text_ += ':';
}

DataCounter& DataCounter::AddBoolean(std::string_view key, bool value) {
  return AddCustom(key, value ? "true" : "false");
}

DataCounter& DataCounter::AddInteger(std::string_view key, int32_t value) {
  AppendJsonInteger(BeginPair(key), value);
  return *this;
}

DataCounter& DataCounter::AddFloat(std::string_view key, float value) {
  AppendRounded(BeginPair(key), value);
  return *this;
}

DataCounter& DataCounter::AddDouble(std::string_view key, double value) {
  AppendRounded(BeginPair(key), value);
  return *this;
}

// An absent value is written as an empty string, not as null.
DataCounter& DataCounter::AddString(std::string_view key, std::optional<std::string_view> value) {
  AppendJsonString(BeginPair(key), value.value_or(""));
  return *this;
}

DataCounter& DataCounter::AddStringIndex(std::string_view key, int32_t value_index) {
  return AddString(key, OptimizeLuaGC::GetString(value_index));
}

DataCounter& DataCounter::AddCustom(std::string_view key, std::string_view json) {
  BeginPair(key) += json;
  return *this;
}

// Call it once per event: each call appends another brace.
DataCounter& DataCounter::SetFinish() {
  text_ += '}';
  return *this;
}

void DataCounter::Emit() const { Support::TraceEvent(event_name_, text_); }

void DataCounter::FinishAndUpdateUser() {
  brisvanegame::KQThinkingGame::Instance().UserSet(brisvanegame::KQUserTraceType::USER_SET, SetFinish().GetResult());
}

int32_t DataCounter::FinishAndGetResultId() {
  const int32_t id = State().next_snapshot_id;
  // Ids count up from 0, and after INT32_MAX go on at INT32_MIN instead of overflowing.
  State().next_snapshot_id = WrappingAdd(id, 1);
  // The snapshot has its own copies, because the next NewEvent overwrites the builder.
  State().snapshots[id] = {event_name_, SetFinish().GetResult()};
  return id;
}

void DataCounter::EmitSnapshot(int32_t id) {
  const auto parked = State().snapshots.find(id);
  // An id that is unknown or already sent is passed over quietly. The entry is erased last, since
  // the call reads its strings.
  if (parked == State().snapshots.end()) return;
  Support::TraceEvent(parked->second.EventName, parked->second.Json);
  State().snapshots.erase(id);
}

void DataCounter::SendEvent(std::string_view name, const std::shared_ptr<Table>& parameters) {
  std::string text;
  Send("SendEvent", WriteEventByTree, text, name, parameters.get());
}

void DataCounter::SendEventStreamed(std::string_view name, const std::shared_ptr<Table>& parameters) {
  std::string& stream = State().stream;
  // The writer appends, so the former event must go first. The buffer is kept between calls to
  // save allocations.
  stream.clear();
  stream.reserve(kStreamCapacity);
  Send("SendEventStreamed", WriteEventStreamed, stream, name, parameters.get());
}

}  // namespace Match3
