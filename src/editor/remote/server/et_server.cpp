// ETServer: the calls that answer in a later frame.
#include "editor/remote/server/et_server.h"

#include "core/kit/registry/service_interfaces.h"
#include "core/kit/settings/scene_entry_values.h"
#include "editor/model/bus/editor_bus.h"
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/remote/server/level_upload_object.h"
#include "formats/level/server_accessors.h"
#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/scene/take_result.h"

namespace Match3Editor {

using namespace Engine;
using namespace gen::fbs;
using Match3::SceneEntryValues;

namespace {

// In place, since the list of all levels has tens of megabytes.
ServerReply OpenEnvelope(std::string_view action, ServerReply reply) {
  // A failed transport passes through unchanged, because its payload is an error text and not an
  // envelope.
  if (!reply.Ok()) return reply;
  try {
    const auto envelope = LevelDataResp::GetRootAsLevelDataResp(reply.payload);
    if (envelope.Code() != 0) {
      Log::Error(Format("logical fail: action={0}, code={1}, text={2}", action, envelope.Code(), envelope.Message()));
      return {envelope.Code(), Text::IsNullOrEmpty(envelope.Message()) ? "unknown error" : *envelope.Message()};
    }
    // The version is taken first: the envelope reads from reply.payload, which the next line
    // overwrites, so nothing may be read from the envelope after that.
    reply.version = envelope.Version();
    reply.payload = envelope.GetDataBytes().value_or("");
    return reply;
  } catch (const Error&) {
    return ServerReply::OfCurrentError();
  }
}

// Encoding keeps the id within one path segment, so that the suffixes its callers append stay
// separate: "a/b" becomes "jobs/a%2Fb".
std::string JobAction(std::string_view job_id) { return "jobs/" + Text::PercentEncode(job_id); }

}  // namespace

std::string ETServer::UrlOf(Api api, std::string_view action) {
  return Format("{0}/{1}", api == Api::Level ? SceneEntryValues::LevelDataUrl() : SceneEntryValues::ConfigDataUrl(),
                action);
}

// A registered proxy decides even when its token is empty; the account file is read only when
// there is no proxy.
std::string ETServer::GetAuthToken() {
  if (const auto account = EditorBus::RetrieveProxy<AuthProxy>()) return account->AuthToken();
  return AuthProxy::ReadAccountFile().token;
}

Bytes ETServer::BufferOf(const LevelDataT& record) { return Formats::Serialize(record); }

// The parameters are taken by value, since the coroutine still needs them after its caller has
// moved on. UrlOf stands inside the try so that a missing address setting also becomes a reply and
// does not leave the task as an exception.
ETServer::Reply ETServer::Post(Api api, std::string action, std::optional<Bytes> body, std::string token) {
  try {
    const std::string url = UrlOf(api, action);
    // Logged before the body is moved away below. The size is blank without a body, while an empty
    // body shows 0.
    Log::Info(Format("=>: url={0} bufferSize={1}", url, body ? ToText(body->size()) : ""));
    co_return co_await TakeResult(EditWebRequest::NewPost(url, std::move(body)).SetToken(token).Perform());
  } catch (const Error&) {
    co_return ServerReply::OfCurrentError();
  }
}

// Works on the level API with the editor account's token. Post gets its own copy of the action,
// because the log lines need it after the wait.
ETServer::Reply ETServer::Call(std::string action, std::optional<Bytes> body) {
  ServerReply reply = OpenEnvelope(action, co_await TakeResult(Post(Api::Level, action, std::move(body))));
  if (reply.Ok()) Log::Info(Format("logical succ: action={0}, size={1}", action, reply.payload.size()));
  co_return reply;
}

// Unlike Call, this lets the caller choose the API and the token. The log lines name "save_fb"
// whatever action was posted.
ETServer::Reply ETServer::Save(Api api, std::string action, Bytes record, std::string token) {
  ServerReply reply = OpenEnvelope("save_fb", co_await Post(api, action, std::move(record), std::move(token)));
  if (reply.Ok()) Log::Info("logical succ: action=save_fb");
  co_return reply;
}

ETServer::Reply ETServer::GetList(bool with_meta) { return Call(with_meta ? "getList_fb?" : "getList_fb?noData=1"); }

ETServer::Reply ETServer::GetSelectedLevels(std::string_view ids) {
  // Doubled braces are Format's escape for single ones, so "3,7" gives {"ids":[3,7]}. The ids go
  // in unchecked and must already be a valid list of JSON numbers.
  return Call("getLevelSet_fb", Format("{{\"ids\":[{0}]}}", ids));
}

ETServer::Reply ETServer::GetLevel(int32_t level_id) { return Call(Format("get_fb?id={0}&", level_id)); }

ETServer::Reply ETServer::SetComment(int32_t level_id, std::string comment) {
  LevelDataT record;
  record.Id = static_cast<uint32_t>(level_id);
  record.Comment = std::move(comment);
  return Call("comment_fb?", BufferOf(record));
}

// The upload's Load methods must have run before, since nothing is loaded here: a picture that was
// not taken goes out as an empty text. This is no coroutine, so `upload` is copied and serialized
// before Save starts and need not outlive the call.
ETServer::Reply ETServer::SetLevel(const LevelUploadObject& upload, std::string author) {
  LevelDataT record;
  record.Id = static_cast<uint32_t>(upload.LevelId());
  record.Author = std::move(author);
  record.Comment = upload.Comment();
  record.Pic = upload.EditPreviewB64();
  record.GamePic = upload.GamePreviewB64();
  record.Data = Formats::ToByteList(upload.Data());
  record.LevelSteps = upload.Steps();
  record.LevelElementIds = MakeList(upload.ElementIds());
  record.LevelBornPoints = MakeList(upload.BornPoints());
  return Save(Api::Level, "save_fb?", BufferOf(record));
}

ETServer::Reply ETServer::SetGamePicAsync(int32_t level_id, std::string game_b64) {
  const std::string action = Format("save_game_pic?id={0}&", level_id);
  // Kept unopened, because OpenEnvelope replaces the payload of the copy that it gets.
  const ServerReply reply = co_await Post(Api::Level, action, std::move(game_b64));
  // This call's reply need not be an envelope.
  const ServerReply opened = OpenEnvelope(action, reply);
  // A body that opens, or that is no envelope at all, is handed on as it came. Only a readable
  // envelope with a nonzero code replaces it. After a failed transport both replies are the same,
  // so an HTTP 500 stays 500 either way.
  co_return opened.Ok() || opened.code == ServerReply::kUnreadable ? reply : opened;
}

Task<> ETServer::SetGamePic(int32_t level_id, std::string game_b64, Action<int32_t, const Bytes&> callback) {
  const ServerReply reply = co_await SetGamePicAsync(level_id, std::move(game_b64));
  // The callback runs after a failure as well, with a nonzero code and the failure's text, so it
  // has to look at the code first.
  if (callback) callback(reply.code, reply.payload);
}

RemoteLevelInfo ETServer::InfoOf(const LevelDataT& record) {
  return {.id = static_cast<int32_t>(record.Id),
          .version = static_cast<int32_t>(record.Version),
          .saveTime = static_cast<int32_t>(record.SaveTime),
          .author = record.Author,
          .comment = record.Comment};
}

RemoteLevelInfo ETServer::TakeLevel(int32_t asked_id, std::string_view record_bytes) {
  const auto proxy = LevelDataProxy::Get();
  const auto record = Formats::Deserialize<LevelDataT>(record_bytes);
  // Compares an unsigned id with a signed one by value: an asked id of -1 does not match
  // 4294967295, as it would after the usual conversion.
  if (std::cmp_not_equal(record->Id, asked_id)) {
    throw FormatError(Format("the server sent level {0} in place of {1}", record->Id, asked_id));
  }
  const std::string_view file = Formats::ViewOf(record->Data);
  RemoteLevelInfo info = InfoOf(*record);
  // Parsed before anything is written, so that bytes without a level cannot replace a good local
  // file.
  info.data = FlatBuffersHelp::Deserialize(file);
  if (!info.data) throw FormatError(Format("the server's record of level {0} holds no level", asked_id));

  // The request took several frames, in which another editor may have touched the same level.
  // Throwing here leaves that editor's file as it is.
  if (proxy->TakeChangedElsewhere().contains(info.id)) {
    throw InvalidOperationError(Format("another editor has saved or fetched level {0} meanwhile", info.id));
  }
  // The highest version known from the server's list or from local records, with 0 for a level
  // that is not listed. It is read before SetLocalVersion below changes the local record. With 9
  // listed, 7 local and 5 fetched, newest is 9, so the copy is marked as a change that replaces 9;
  // fetching 9 itself leaves no mark.
  const RemoteLevelInfo* listed = LevelRepo::FindRemoteVersion(info.id);
  const int32_t newest = std::max(listed ? listed->version : 0, proxy->GetLevelLocalVersion(info.id).NewestKnown());
  // All checks of the record lie above this line, so a refused one never reaches SaveBinary.
  proxy->ExpectFetched({info});
  LevelRepository::SaveBinary(info.id, file);
  proxy->OnFileReplaced(info.id);
  proxy->SetLocalVersion(info.id, info.version, info.saveTime);
  // To go back to an old version is a change: it can be pushed, and no list takes it back unasked.
  if (info.version < newest) {
    proxy->SetLocalSaveTime(info.id);
    proxy->LocalLevelVersion[info.id].replaces = newest;
  }
  // The file is replaced by now, so the windows must hear of it in any case.
  CatchAndLog([&] { proxy->SaveLocalVersion(); });
  EditorBus::Notify(Notifications::LevelSyncDone, info);
  return info;
}

Task<std::optional<RemoteLevelInfo>> ETServer::GetLevelSync(int32_t level_id, int32_t version) {
  const ServerReply record = co_await Call(Format("get_fb?id={0}&version={1}&", level_id, version));
  std::optional<RemoteLevelInfo> taken;
  // If TakeLevel throws, the assignment does not happen and `taken` stays empty. The caller cannot
  // tell a refused record from a failed request, except by the log.
  if (record.Ok()) CatchAndLog([&] { taken = TakeLevel(level_id, record.payload); });
  co_return taken;
}

Task<std::optional<ETServer::GetAuthTokenBody>> ETServer::GetAuthTokenSync(std::string code) {
  std::string host;
  // A missing host setting would otherwise leave the task as an exception. The flag is needed
  // because a co_return inside the lambda could not end this coroutine.
  if (!CatchAndLog([&] { host = Deployment::Host("tool"); })) co_return std::nullopt;
  const std::string url = Format("{0}/api/login/editor?code={1}&redirect={2}", host, Text::PercentEncode(code),
                                 Text::PercentEncode(LumoKit::SDK::GoogleAuth::RedirectUri()));
  // The url already holds its own encoded copy of the code, so the original can be moved away
  // here.
  const ServerReply reply = co_await EditWebRequest::NewGet(url).SetSecret(std::move(code)).Perform();
  if (!reply.Ok() || reply.payload.empty()) co_return std::nullopt;
  // A parser's message would quote the text, and the token with it.
  const Json body = TryParseJson(reply.payload).value_or(Json());
  const auto text = [&](std::string_view name) {
    const Json* member = FindMember(body, name);
    return member && member->is_string() ? member->get<std::string>() : "";
  };
  // A reply that is no JSON also ends here, with both texts empty. A caller must therefore check
  // the token and not just whether there is a value.
  co_return GetAuthTokenBody{text("name"), text("token")};
}

// Level 12 in version 3 becomes "12_v3.bytes" below the prefix, so each version has a key of its
// own.
std::string ETServer::OssKeyOf(int32_t level_id, int32_t version) {
  return Format("{0}/{1}_v{2}.bytes", SceneEntryValues::OssLevelRepoPrefix, level_id, version);
}

Task<bool> ETServer::OssPut(std::string key, Bytes content) {
  const auto storage = LumoKit::Services::Retrieve<LumoKit::IOssService>();
  if (!storage) {
    Log::Error("OSS service is not available.");
    co_return false;
  }
  const CompletionSource<bool> stored;
  // The callback may run after this statement, so it holds its own copy of `stored`. If the call
  // itself throws, the callback may never come; returning at once avoids waiting for it forever.
  if (!CatchAndLog([&] { storage->PostObjectBytes(key, content, [stored](bool ok) { stored.SetResult(ok); }); })) {
    co_return false;
  }
  co_return co_await stored.GetTask();
}

Task<bool> ETServer::OssPutLevel(int32_t level_id, int32_t version, std::string file_path) {
  return OssPutLevel(OssKeyOf(level_id, version), std::move(file_path));
}

Task<bool> ETServer::OssPutLevel(std::string key, std::string file_path) {
  Bytes content;
  // The whole file is in memory before the upload begins, so later changes on disk do not affect
  // what is sent.
  if (!CatchAndLog([&] { content = Files::Read(file_path); })) co_return false;
  co_return co_await OssPut(std::move(key), std::move(content));
}

ETServer::Reply ETServer::HttpGetAIJson(std::string action, std::string json, std::string method) {
  try {
    // No slash is put in between, unlike in UrlOf, so the address has to end in one. A missing
    // setting is caught below and becomes the reply.
    const std::string url = SceneEntryValues::AiServerUrl() + action;
    if (method == "POST") Log::Info("HttpGetAIRowCo POST json=" + json);
    co_return co_await EditWebRequest::NewJson(method, url, json).Perform();
  } catch (const Error&) {
    co_return ServerReply::OfCurrentError();
  }
}

ETServer::Reply ETServer::AiRobotPlayLevel(std::string json) { return HttpGetAIJson("jobs", std::move(json), "POST"); }

ETServer::Reply ETServer::AiRobotGetProgress(std::string_view job_id) { return HttpGetAIJson(JobAction(job_id)); }

ETServer::Reply ETServer::AiRobotGetResults(std::string_view job_id) {
  return HttpGetAIJson(JobAction(job_id) + "/results");
}

ETServer::Reply ETServer::AiRobotGetResultDetail(std::string_view job_id, std::string_view dt) {
  return HttpGetAIJson(JobAction(job_id) + "/getDetail" + (dt.empty() ? "" : "?dt=" + Text::PercentEncode(dt)));
}

}  // namespace Match3Editor
