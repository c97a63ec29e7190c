// ETServer: the calls that stall the frame.
#include "editor/remote/server/et_server.h"
#include "formats/level/server.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/net/http.h"

namespace Match3Editor {

using namespace Engine;
using namespace gen::fbs;

namespace {

// Limits how long a single call can hold up the frame.
constexpr double kTimeoutSeconds = 60;

// Only status 200 counts as success. Status 0 means that no answer came; the reason is then logged
// as a warning and no body is shown. The caller gets nothing in either case and cannot tell them
// apart.
std::optional<Bytes> RequestSync(const std::string& method, const std::string& url) {
  Log::Info("=> " + method + " " + url);
  HttpResponse response = Fetch({.method = method,
                                 .url = url,
                                 .headers = {{std::string(ETServer::kTokenHeader), ETServer::GetAuthToken()}},
                                 .timeout_seconds = kTimeoutSeconds});
  if (response.status == 200) {
    Log::Info("<= " + method + " " + url);
    return std::move(response.body);
  }
  if (response.status == 0) Log::Warning("The server did not answer: " + response.error);
  const std::string body = response.status == 0 ? "" : "\n" + Text::Sanitise(response.body);
  Log::Error(Format("<= {0} [{1}] {2}{3}", method, response.status, url, body));
  return std::nullopt;
}

// What `call` gives, or nothing when it raises an error, which is logged.
template <class Call>
auto OrNothing(Call call) {
  decltype(call()) result{};
  // After an error the default value remains: nullopt from CallSync, null from Unpack, an empty
  // list from NameListSync. The type that `call` gives must therefore have a default that reads as
  // "nothing".
  CatchAndLog([&] { result = call(); });
  return result;
}

// Opens the envelope of an answer that came with status 200, as the server can still report a
// failure inside it. On success the data is copied out, because the view points into the envelope,
// which ends here.
template <class Envelope>
std::optional<Bytes> PayloadOf(std::string_view action, std::string_view bytes) {
  const auto envelope = Formats::Deserialize<Envelope>(bytes);
  if (envelope->Code == 0) {
    Log::Info(Format("logical: {0}, succ, size={1}", action, Formats::ViewOf(envelope->Data).size()));
    return Bytes(Formats::ViewOf(envelope->Data));
  }
  std::string line = Format("logical: {0}, fail, code={1}", action, envelope->Code);
  // Lets the template also compile for an envelope type that has no Message field.
  if constexpr (requires { envelope->Message; }) line += Format(" text={0}", envelope->Message);
  Log::Error(line);
  return std::nullopt;
}

// Null stands for a failed call as well as for bytes that could not be read.
template <class Table>
std::shared_ptr<Table> Unpack(const std::optional<Bytes>& bytes) {
  return bytes ? OrNothing([&] { return Formats::Deserialize<Table>(*bytes); }) : nullptr;
}

// The encoding keeps a name from breaking up the query: "a&b" is sent as "key=a%26b&".
std::string SetAction(std::string_view name) { return "getLevelSet_fb?key=" + Text::PercentEncode(name) + "&"; }

}  // namespace

std::optional<Bytes> ETServer::CallSync(Api api, const std::string& action) {
  // The two APIs answer with different envelope types, so `api` selects the one to read. The
  // return type is written out because the lambda returns both nullopt and an optional.
  return OrNothing([&]() -> std::optional<Bytes> {
    const std::optional<Bytes> reply = RequestSync("POST", UrlOf(api, action));
    if (!reply) return std::nullopt;
    return api == Api::Level ? PayloadOf<LevelDataRespT>(action, *reply) : PayloadOf<LevelConfigRespT>(action, *reply);
  });
}

std::shared_ptr<LevelDataListT> ETServer::GetLevelListSync(bool with_meta) {
  return Unpack<LevelDataListT>(CallSync(Api::Level, with_meta ? "getList_fb?" : "getList_fb?noData=1&"));
}

std::shared_ptr<LevelDataListT> ETServer::GetLevelSetSyncT(std::string_view collection_name) {
  return Unpack<LevelDataListT>(CallSync(Api::Level, SetAction(collection_name)));
}

bool ETServer::GetLevelSetSync(std::string_view collection_name, LevelDataListT& list) {
  const auto set = GetLevelSetSyncT(collection_name);
  // After a failure the caller's list is empty and not absent. After a success it is the reply's
  // List as it stands, so the return value is what tells a failure from a set without levels.
  list.List = set ? set->List : MakeList<std::shared_ptr<LevelDataT>>();
  return set != nullptr;
}

std::shared_ptr<LevelConfigDataListT> ETServer::GetLevelConfigSetSync(std::string_view collection_name) {
  return Unpack<LevelConfigDataListT>(CallSync(Api::Config, SetAction(collection_name)));
}

std::vector<std::string> ETServer::NameListSync(Api api) {
  return OrNothing([&] {
    // This answer is plain JSON without an envelope. A failed request and an empty body both
    // become "", which skips the parser and ends in an empty list, as does a body without "data".
    const std::string text = RequestSync("GET", UrlOf(api, "getLevelSetNameList")).value_or("");
    const Json body = text.empty() ? Json() : ParseJson(text, "the list of level sets");
    const Json* names = FindMember(body, "data");
    return names ? names->get<std::vector<std::string>>() : std::vector<std::string>();
  });
}

std::vector<std::string> ETServer::GetLevelSetNameListSync() { return NameListSync(Api::Level); }

std::vector<std::string> ETServer::GetLevelConfigSetNameListSync() { return NameListSync(Api::Config); }

}  // namespace Match3Editor
