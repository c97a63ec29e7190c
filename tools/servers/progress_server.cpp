/*
 * Keeps one file of step-progress curves per level and serves them through the tool host. Each
 * route first checks the caller's token through LevelServer, then answers with a FlatBuffers
 * envelope. Reads go through Find and writes through Add, which alone sets versions and save
 * times. Nothing is cached, so the files are the only state.
 */
#include "tools/servers/progress_server.h"

#include <algorithm>

#include "formats/level/progress.h"
#include "formats/level/server.h"
#include "platform/base/clock.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "tools/servers/level_server.h"

namespace Servers {

using namespace Engine;
using namespace gen::fbs;

namespace {

// Sent as the Code inside the envelope; NotFound leaves the HTTP status at its default.
constexpr uint16_t kNotFound = 2;
constexpr uint32_t kSampleCount = 3;

Reply Found(std::string_view data) {
  // The payload is serialized on its own first and travels as plain bytes inside the envelope, so
  // a client decodes twice.
  return {.body = Formats::Serialize(LevelConfigRespT{.Data = Formats::ToByteList(data)})};
}

Reply NotFound() { return {.body = Formats::Serialize(LevelConfigRespT{.Code = kNotFound})}; }

// Two curves that rise evenly, the second over two more steps.
Bytes SampleCurves(int32_t steps) {
  const LevelProgressConfigT file{MakeList<std::shared_ptr<StepProgressT>>()};
  for (const int32_t offset : {0, 2}) {
    const StepProgressT curve{offset, steps + offset, MakeList<float>()};
    // Detail gets one value per step, rounded to two places. With 14 steps, step 1 gives 0.07,
    // step 7 gives 0.5 and step 14 gives 1.
    for (int32_t step = 1; step <= curve.TargetStep; ++step) {
      curve.Detail->push_back(static_cast<float>(RoundHalfToEven(1.0 * step / curve.TargetStep, 2)));
    }
    file.Progress->push_back(std::make_shared<StepProgressT>(curve));
  }
  return Formats::Serialize(file);
}

}  // namespace

ProgressServer::ProgressServer(LocalServers& servers) : servers_(servers) {
  // Samples are added only while no record exists at all, so deleting one of several does not
  // bring it back at the next start.
  if (AllIds().empty()) {
    for (uint32_t id = 1; id <= kSampleCount; ++id) {
      // Levels 1, 2 and 3 get 14, 18 and 22 steps.
      const Bytes curves = SampleCurves(static_cast<int32_t>(10 + 4 * id));
      Add({.Id = id, .Comment = "Sample curves", .Data = Formats::ToByteList(curves), .Author = "sample"});
    }
  }

  const auto route = [this](std::string method, const std::string& name, auto answer) {
    // The handler copies answer, because it is called long after this constructor has returned.
    servers_.GetHost("tool").Route(std::move(method), "/api/m3/config/data/" + name, [=, this](const Request& request) {
      return LevelServer::AccountOf(servers_, request) ? answer(request) : Reply{401, "sign in first"};
    });
  };
  route("POST", "getList_fb", [this](const Request&) { return ListOf(AllIds()); });
  route("POST", "getLevelSet_fb", [this](const Request& request) { return GetSet(request); });
  route("GET", "getLevelSetNameList", [this](const Request&) { return LevelServer::SetNames(servers_); });
  route("POST", "get_fb", [this](const Request& request) { return GetOne(request); });
  route("POST", "save_fb", [this](const Request& request) { return Save(request); });
}

std::string ProgressServer::PathOf(uint32_t id) const {
  return servers_.DataPath(Format("tool/configs/{0}.bytes", id));
}

std::vector<uint32_t> ProgressServer::AllIds() const {
  std::vector<uint32_t> ids;
  for (const std::string& file : Files::List(servers_.DataPath("tool/configs"))) {
    // Files whose stem is no number are passed over.
    if (const auto id = TryParse<uint32_t>(Paths::Stem(file))) ids.push_back(*id);
  }
  // Sorts as numbers, so 2 comes before 10.
  std::ranges::sort(ids);
  return ids;
}

ProgressServer::Record ProgressServer::Find(uint32_t id) const {
  const std::optional<Bytes> file = Files::TryRead(PathOf(id));
  return file ? Formats::Deserialize<LevelConfigDataT>(*file) : nullptr;
}

uint32_t ProgressServer::Add(LevelConfigDataT record) {
  // Reading the old version and writing the new one must be one step, or two callers could both
  // store the same version. Handlers already hold this lock, which is recursive.
  const auto lock = servers_.Lock();
  const Record latest = Find(record.Id);
  // Whatever version the caller filled in is replaced: after 4 comes 5, and a level without a
  // record starts at 1. The write goes to the same path as the old record.
  record.Version = latest ? latest->Version + 1 : 1;
  record.SaveTime = static_cast<uint64_t>(Clock::UtcNow().UnixSeconds());
  Files::Write(PathOf(record.Id), Formats::Serialize(record));
  return record.Version;
}

Reply ProgressServer::ListOf(const std::vector<uint32_t>& ids) const {
  const LevelConfigDataListT list{MakeList<Record>()};
  for (const uint32_t id : ids) {
    // An id without a record is left out, so the list may be shorter than the ids, or empty.
    if (const Record record = Find(id)) list.List->push_back(record);
  }
  return Found(Formats::Serialize(list));
}

Reply ProgressServer::GetSet(const Request& request) const {
  const auto ids = LevelServer::SetOf(servers_, request);
  // Only an unknown set is NotFound; a known one whose levels have no curves gives an empty list.
  return ids ? ListOf(*ids) : NotFound();
}

Reply ProgressServer::GetOne(const Request& request) const {
  const Record record = Find(Parse<uint32_t>(request.query.GetOr("id")));
  return record ? Found(Formats::Serialize(*record)) : NotFound();
}

// The reply has the level API's envelope.
Reply ProgressServer::Save(const Request& request) {
  const Record record = Formats::Deserialize<LevelConfigDataT>(request.body);
  // Curves that cannot be read would fail everybody's next pull.
  Formats::Deserialize<LevelProgressConfigT>(Formats::ViewOf(record->Data));
  // The author is taken from the token and replaces whatever the uploaded record says. The route
  // has already made sure that there is an account.
  record->Author = LevelServer::AccountOf(servers_, request);
  return {.body = Formats::Serialize(LevelDataRespT{.Version = Narrow<int32_t>(Add(*record))})};
}

}  // namespace Servers
