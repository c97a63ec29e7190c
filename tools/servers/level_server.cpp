#include "tools/servers/level_server.h"

#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_json.h"
#include "formats/level/server.h"
#include "platform/base/clock.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "tools/servers/identity_provider.h"
#include "tools/servers/replies.h"
#include "tools/servers/sample_levels.h"
#include "tools/servers/signed_name.h"

namespace Servers {

using namespace Engine;
using namespace gen::fbs;
using Match3Editor::FlatBuffersHelp;

namespace {

constexpr uint16_t kNotFound = 2;
constexpr uint16_t kNotALevel = 3;

Reply Success(std::string_view data = {}, uint32_t version = 0) {
  const LevelDataRespT envelope{.Version = Narrow<int32_t>(version), .Data = Formats::ToByteList(data)};
  return {.body = Formats::Serialize(envelope)};
}

Reply Refusal(uint16_t code, std::string message) {
  return {.body = Formats::Serialize(LevelDataRespT{.Code = code, .Message = std::move(message)})};
}

uint32_t NumberOf(std::string_view text) {
  if (const auto number = TryParse<uint32_t>(text)) return *number;
  throw FormatError(Format("\"{0}\" is no id or version", text));
}

}  // namespace

LevelServer::LevelServer(LocalServers& servers) : servers_(servers), host_(servers.GetHost("tool")) {
  servers.Secret("toolTokens");
  servers.SetSetting("editor.managers", "designer");
  for (const std::string& file : Files::ListRecursive(servers.DataPath("tool/levels"))) {
    const auto id = TryParse<uint32_t>(Paths::Directory(file));
    const auto version = TryParse<uint32_t>(Paths::Stem(file));
    if (id && version) latest_[*id] = std::max(latest_[*id], *version);
  }
  if (latest_.empty()) {
    for (uint32_t id = 1; const std::string_view json : SampleLevels()) {
      const Bytes file = FlatBuffersHelp::Serialize(*Match3Editor::FromJson<Match3Editor::LevelMeta>(json));
      Add({.Id = id++, .Comment = "A sample level", .Data = Formats::ToByteList(file), .Author = "sample"});
    }
  }

  host_.Get("/api/login/editor", [this](const Request& request) { return SignIn(request); });
  const auto route = [this](std::string method, const std::string& name, Action action) {
    host_.Route(std::move(method), "/api/m3/level/data/" + name, [this, action](const Request& request) {
      const std::optional<std::string> account = AccountOf(servers_, request);
      return account ? (this->*action)(request, *account) : Reply{401, "sign in first"};
    });
  };
  route("POST", "getList_fb", &LevelServer::GetList);
  route("POST", "getLevelSet_fb", &LevelServer::GetSet);
  route("GET", "getLevelSetNameList", &LevelServer::GetSetNames);
  route("POST", "get_fb", &LevelServer::GetLevel);
  route("POST", "save_fb", &LevelServer::Save);
  route("POST", "comment_fb", &LevelServer::SaveComment);
  route("POST", "save_game_pic", &LevelServer::SaveGamePicture);
}

std::string LevelServer::TokenFor(LocalServers& servers, std::string_view account) {
  return SignName(servers.Secret("toolTokens"), account);
}

std::optional<std::string> LevelServer::AccountOf(LocalServers& servers, const Request& request) {
  return NameOfSigned(servers.Secret("toolTokens"), request.headers.Get("X-Token").value_or(""));
}

Reply LevelServer::SignIn(const Request& request) const {
  const std::optional<std::string> account = IdentityProvider::AccountOf(servers_, request.query.GetOr("code"));
  if (!account) return {401, "unknown code"};
  return JsonReply({{"name", *account}, {"token", TokenFor(servers_, *account)}});
}

std::string LevelServer::PathOf(uint32_t id, uint32_t version) const {
  return servers_.DataPath(Format("tool/levels/{0}/{1}.bytes", id, version));
}

void LevelServer::Write(const LevelDataT& record) const {
  Files::Write(PathOf(record.Id, record.Version), Formats::Serialize(record));
}

LevelServer::Record LevelServer::Find(uint32_t id, std::optional<uint32_t> version) const {
  const auto lock = servers_.Lock();
  if (!latest_.contains(id)) return nullptr;
  const std::optional<Bytes> file = Files::TryRead(PathOf(id, version.value_or(latest_.at(id))));
  return file ? Formats::Deserialize<LevelDataT>(*file) : nullptr;
}

uint32_t LevelServer::Add(LevelDataT record) {
  const auto lock = servers_.Lock();
  record.Version = latest_.contains(record.Id) ? latest_[record.Id] + 1 : 1;
  record.SaveTime = static_cast<uint64_t>(Clock::UtcNow().UnixSeconds());
  Write(record);
  return latest_[record.Id] = record.Version;
}

Reply LevelServer::ListOf(const std::vector<uint32_t>& ids, bool with_data) const {
  const LevelDataListT list{MakeList<Record>()};
  for (const uint32_t id : ids) {
    const Record record = Find(id);
    if (!record) continue;
    record->Pic = record->GamePic = std::nullopt;
    if (!with_data) record->Data = nullptr;
    list.List->push_back(record);
  }
  return Success(Formats::Serialize(list));
}

Reply LevelServer::GetList(const Request& request, const std::string&) {
  std::vector<uint32_t> ids;
  for (const auto& [id, version] : latest_) ids.push_back(id);
  return ListOf(ids, request.query.GetOr("noData") != "1");
}

std::optional<std::vector<uint32_t>> LevelServer::SetOf(LocalServers& servers, const Request& request) {
  const std::string* name = request.query.TryGet("key");
  const auto text = name ? Files::TryRead(Paths::Inside(servers.DataPath("tool/sets"), *name)) : request.body;
  if (!text) return std::nullopt;
  const Json set = ParseJson(*text);
  const Json* members = FindMember(set, "ids");
  if (!members) throw FormatError("a set needs \"ids\"");
  std::vector<uint32_t> ids;
  for (const Json& id : *members) ids.push_back(NumberOf(DumpJson(id)));
  return ids;
}

Reply LevelServer::SetNames(LocalServers& servers) {
  return JsonReply({{"code", 0}, {"data", Files::List(servers.DataPath("tool/sets"))}});
}

Reply LevelServer::GetSet(const Request& request, const std::string&) {
  const auto ids = SetOf(servers_, request);
  return ids ? ListOf(*ids, true) : Refusal(kNotFound, "no such set");
}

Reply LevelServer::GetSetNames(const Request&, const std::string&) { return SetNames(servers_); }

Reply LevelServer::GetLevel(const Request& request, const std::string&) {
  const std::string* version = request.query.TryGet("version");
  const Record record =
      Find(NumberOf(request.query.GetOr("id")), version ? std::optional(NumberOf(*version)) : std::nullopt);
  return record ? Success(Formats::Serialize(*record)) : Refusal(kNotFound, "no such level or version");
}

Reply LevelServer::Save(const Request& request, const std::string& account) {
  const Record record = Formats::Deserialize<LevelDataT>(request.body);
  if (!FlatBuffersHelp::Deserialize(Formats::ViewOf(record->Data))) return Refusal(kNotALevel, "that is no level");
  record->Author = account;
  return Success({}, Add(*record));
}

Reply LevelServer::SaveComment(const Request& request, const std::string&) {
  const Record change = Formats::Deserialize<LevelDataT>(request.body);
  const Record record = Find(change->Id);
  if (!record) return Refusal(kNotFound, "no such level");
  record->Comment = change->Comment;
  Write(*record);
  return Success();
}

Reply LevelServer::SaveGamePicture(const Request& request, const std::string&) {
  const Record record = Find(NumberOf(request.query.GetOr("id")));
  if (!record) return {404, "no such level"};
  record->GamePic = request.body;
  Write(*record);
  return Success();
}

}  // namespace Servers
