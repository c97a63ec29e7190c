/*
 * Pulls and pushes a level's curves through ETServer's configuration API and reports each outcome
 * as a ServerReply. A pull posts its action, opens the envelope that comes back and hands on the
 * bytes inside. A push takes curves and version from LvCfgListData, saves them on the server as
 * one record, and then copies the same bytes to object storage. LvCfgListData is only read here,
 * so the new version in the reply is not yet noted there when a push ends.
 */
#include "editor/remote/progress/lv_cfg_net_work.h"

#include "core/kit/registry/service_interfaces.h"
#include "core/kit/settings/scene_entry_values.h"
#include "editor/remote/amazon_s3.h"
#include "editor/remote/progress/cfg_auth.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "editor/remote/progress/lv_cfg_list_data.h"
#include "formats/level/server.h"
#include "platform/base/clock.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;
using namespace gen::fbs;

namespace {

ServerReply Failure(std::string text) { return {ServerReply::kUnreadable, std::move(text)}; }

// Launch errors are only logged, so the registry is asked a second time to learn whether the
// service is there now.
bool HasOssService() {
  if (!LumoKit::Services::Retrieve<LumoKit::IOssService>()) CatchAndLog(AmazonS3::Launch);
  return LumoKit::Services::Retrieve<LumoKit::IOssService>() != nullptr;
}

// Gives `saved` back unchanged on success, so that the caller of the push still gets the server's
// version.
Task<ServerReply> CopyToStorage(std::string key, Bytes file, ServerReply saved) {
  if (!HasOssService()) {
    const std::string text = "OSS service is not available.";
    Log::Error(text);
    co_return Failure(text);
  }
  const bool stored = co_await ETServer::OssPut(key, std::move(file));
  Log::Info(Format("OSS-Upload {0} {1}", key, stored));
  co_return stored ? saved : Failure("OSS-Upload failed: " + key);
}

Task<ServerReply> Push(std::string level_id) {
  try {
    const std::optional<Bytes> file = LvCfgListData::Instance().GetLevelDataBytes(level_id);
    if (!file) co_return Failure("Level data not found: " + level_id);
    const LevelConfigDataT record{.Id = Parse<uint32_t>(level_id),
                                  .Version = LvCfgListData::Instance().GetVersion(level_id),
                                  .SaveTime = static_cast<uint64_t>(Clock::UtcNow().UnixSeconds()),
                                  .Comment = std::string(LvCfgNetWork::kPushComment),
                                  .Data = Formats::ToByteList(*file),
                                  .Author = CfgAuth::Instance().AuthName()};
    const ServerReply saved = co_await ETServer::Save(ETServer::Api::Config, "save_fb", Formats::Serialize(record),
                                                      CfgAuth::Instance().AuthToken());
    if (!saved.Ok()) co_return saved;
    // The key has the version the server has just given, not the one sent in the record: level 12
    // saved as version 7 ends in "12_v7".
    const std::string key =
        Format("{0}/{1}_v{2}", Match3::SceneEntryValues::OssLevelConfigPrefix, level_id, saved.version);
    co_return co_await CopyToStorage(key, *file, saved);
  } catch (const Error&) {
    co_return ServerReply::OfCurrentError();
  }
}

}  // namespace

LvCfgNetWork::Reply LvCfgNetWork::PullLevel(const std::string& level_id) {
  return HttpGetProto("get_fb?id=" + Text::PercentEncode(level_id) + "&");
}

LvCfgNetWork::Reply LvCfgNetWork::HttpGetProto(std::string action) {
  CfgNotification::Send(CfgConst::WaitingShow);
  const ServerReply reply = co_await ETServer::Post(ETServer::Api::Config, action, {}, CfgAuth::Instance().AuthToken());
  // Hidden before the reply is looked at, so that none of the returns below leaves the overlay on.
  CfgNotification::Send(CfgConst::WaitingHide);
  if (!reply.Ok()) co_return reply;
  try {
    const auto envelope = Formats::Deserialize<LevelConfigRespT>(reply.payload);
    // A request that went through can still be refused: the envelope has its own code. The reply
    // then carries that code and the raw envelope bytes, which are no readable text.
    if (envelope->Code != 0) {
      Log::Error(
          Format("logical fail: action={0}, code={1}, text={2}", action, envelope->Code, Text::ToHex(reply.payload)));
      co_return ServerReply{envelope->Code, reply.payload};
    }
    const std::string_view data = Formats::ViewOf(envelope->Data);
    Log::Info(Format("logical succ: action={0}, size={1}", action, data.size()));
    // A copy, because `data` points into the envelope, which ends with this function.
    co_return ServerReply{0, Bytes(data)};
  } catch (const Error&) {
    co_return ServerReply::OfCurrentError();
  }
}

LvCfgNetWork::Reply LvCfgNetWork::PushLevel(std::string level_id, bool ignore_waiting) {
  if (!ignore_waiting) CfgNotification::Send(CfgConst::WaitingShow);
  // Push turns an Error into a reply, so the line that hides the overlay is reached then too.
  const ServerReply reply = co_await Push(std::move(level_id));
  if (!ignore_waiting) CfgNotification::Send(CfgConst::WaitingHide);
  co_return reply;
}

std::vector<LvCfgNetWork::Reply> LvCfgNetWork::PushAllLevel(const std::vector<std::string>& level_ids) {
  std::vector<Reply> pushes;
  // The replies keep the order of `level_ids`, so they can be matched by index.
  for (const std::string& level_id : level_ids) pushes.push_back(PushLevel(level_id, false));
  return pushes;
}

}  // namespace Match3Editor
