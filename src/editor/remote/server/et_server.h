// The editor's client of the level-tool server ("hosts.tool"), of the AI job service ("aiJobs.address") and of the
// files that the latter links to. Main thread only.
//
// A task here never fails: whatever goes wrong, a missing setting included, is its ServerReply. The calls that give
// something else than a reply give nothing on any failure. Every envelope is verified before it is read.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "editor/model/state/level_records.h"
#include "editor/remote/server/edit_web_request.h"
#include "platform/base/delegate.h"

namespace gen::fbs {
struct LevelDataT;
struct LevelDataListT;
struct LevelConfigDataListT;
}  // namespace gen::fbs

namespace Match3Editor {

class ETServer {
 public:
  class LevelUploadObject;
  using Reply = Engine::Task<ServerReply>;

  enum class Api { Level, Config };
  struct GetAuthTokenBody {
    std::string name;
    std::string token;
  };
  struct ContentRange {
    int64_t start = 0, end = 0, total = 0;
  };

  static constexpr std::string_view kTokenHeader = "X-Token";

  // The transport

  // An action carries its own query. The payload is the reply's body as it came. With an empty `token` the editor
  // account's is sent.
  static Reply Post(Api api, std::string action, std::optional<Engine::Bytes> body = {}, std::string token = {});
  // Posts a record and reads the envelope that both APIs answer a save with; see ServerReply::version.
  static Reply Save(Api api, std::string action, Engine::Bytes record, std::string token = {});
  // That of the AuthProxy, or of its file where no editor is open. Empty when nobody is signed in.
  static std::string GetAuthToken();
  // The body of a request that carries this record.
  static Engine::Bytes BufferOf(const gen::fbs::LevelDataT& record);

  // The level API

  // These two give the bytes of a LevelDataList. `ids` are separated by commas.
  static Reply GetList(bool with_meta);
  static Reply GetSelectedLevels(std::string_view ids);
  // Gives the bytes of a LevelData.
  static Reply GetLevel(int32_t level_id);
  static Reply SetComment(int32_t level_id, std::string comment);
  static Reply SetLevel(const LevelUploadObject& upload, std::string author);
  // These two give the reply's body as it came, unless it is an envelope that refuses.
  static Reply SetGamePicAsync(int32_t level_id, std::string game_b64);
  static Engine::Task<> SetGamePic(int32_t level_id, std::string game_b64,
                                   Engine::Action<int32_t, const Engine::Bytes&> callback);

  // A record without its level.
  static RemoteLevelInfo InfoOf(const gen::fbs::LevelDataT& record);
  // Makes a fetched LevelData the local copy, and sends "LevelSyncDone". A version that is not the newest counts as
  // changed here. Bytes that hold no level, or another than was asked for, are a FormatError and change nothing.
  static RemoteLevelInfo TakeLevel(int32_t asked_id, std::string_view record_bytes);

  // These two are tasks as well, and stall nothing: their names are given.

  // Fetches one stored version and takes it as above.
  static Engine::Task<std::optional<RemoteLevelInfo>> GetLevelSync(int32_t level_id, int32_t version);
  // Exchanges a sign-in code, which no log line shows. What the answer lacks stays empty.
  static Engine::Task<std::optional<GetAuthTokenBody>> GetAuthTokenSync(std::string code);

  // Blocking calls, which stall the frame for a minute at most

  static std::shared_ptr<gen::fbs::LevelDataListT> GetLevelListSync(bool with_meta);
  static std::shared_ptr<gen::fbs::LevelDataListT> GetLevelSetSyncT(std::string_view collection_name);
  // The same with the list as a parameter, which a failure leaves empty.
  static bool GetLevelSetSync(std::string_view collection_name, gen::fbs::LevelDataListT& list);
  static std::shared_ptr<gen::fbs::LevelConfigDataListT> GetLevelConfigSetSync(std::string_view collection_name);
  static std::vector<std::string> GetLevelSetNameListSync();
  static std::vector<std::string> GetLevelConfigSetNameListSync();

  // Object storage. A put is false when there is no such service, or no such file.

  static std::string OssKeyOf(int32_t level_id, int32_t version);
  static Engine::Task<bool> OssPut(std::string key, Engine::Bytes content);
  static Engine::Task<bool> OssPutLevel(int32_t level_id, int32_t version, std::string file_path);
  static Engine::Task<bool> OssPutLevel(std::string key, std::string file_path);

  // The AI job service, which gets no token. The payloads are JSON; see ai/ai_records.h.

  static Reply AiRobotPlayLevel(std::string json);
  static Reply AiRobotGetProgress(std::string_view job_id);
  static Reply AiRobotGetResults(std::string_view job_id);
  // `dt` is the day on which the job was submitted, if that is known.
  static Reply AiRobotGetResultDetail(std::string_view job_id, std::string_view dt = {});

  // Downloads

  // Fetches an http or https address in ranges, trying each four times. `save_path`, which is also the payload, is
  // replaced only by the whole file. Two downloads must not have the same destination at once.
  static Reply DownloadFileToLocal(std::string url, std::string save_path);
  static std::optional<ContentRange> TryParseContentRange(std::string_view text);

 private:
  static std::string UrlOf(Api api, std::string_view action);
  static Reply Call(std::string action, std::optional<Engine::Bytes> body = {});
  static std::optional<Engine::Bytes> CallSync(Api api, const std::string& action);
  static std::vector<std::string> NameListSync(Api api);
  static Reply HttpGetAIJson(std::string action, std::string json = {}, std::string method = "GET");
};

}  // namespace Match3Editor
