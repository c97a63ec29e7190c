#include "services/login/protocols.h"

#include "core/kit/logging/lumo_log.h"
#include "core/kit/registry/service_interfaces.h"
#include "core/kit/settings/applet.h"
#include "formats/messages/login.h"
#include "formats/messages/request.h"
#include "formats/messages/response_accessors.h"
#include "platform/base/errors.h"

namespace Supports {

using namespace Engine;

namespace {

constexpr uint16_t kApiVersion = 2;
constexpr int32_t kNoReply = -1;

std::optional<std::string> UnlessEmpty(std::string_view text) {
  return text.empty() ? std::nullopt : std::optional<std::string>(text);
}

void Report(int32_t code, const Bytes& body, const Protocols::Callback& callback) {
  if (code != 0) return callback(code, nullptr);
  M3AheadResp reply;
  try {
    reply.Read(body);
  } catch (const FormatError&) {
    return callback(kNoReply, nullptr);
  }
  callback(reply.Success ? 0 : reply.Code, &reply);
}

}  // namespace

void M3AheadResp::Read(std::string_view bin) {
  const auto reply = gen::fbs::Response::GetRootAsResponse(bin);
  *this = {reply.Success(), reply.Code(), reply.Msg(),      reply.GetDataArray(),
           reply.Parser(),  reply.Ts(),   reply.ReqParser()};
}

Bytes Protocols::NewRequest(std::string_view query, std::string_view qvid, std::string_view qvss,
                            std::string_view session, const std::optional<Bytes>& data, bool force) {
  gen::fbs::RequestT request;
  request.Qvid = UnlessEmpty(qvid);
  request.Qvsession = UnlessEmpty(qvss);
  request.Action = query;
  request.ApiVersion = kApiVersion;
  request.Session = UnlessEmpty(session);
  if (data) request.Data = Formats::ToByteList(*data);
  request.Force = force;
  return request.SerializeToBinary();
}

Bytes Protocols::NewLoginTolvane(std::string_view qvid, std::string_view qvss, std::string_view device_id) {
  gen::fbs::LoginReqT login;
  login.DeviceId = UnlessEmpty(device_id);
  return NewRequest("/login/tolvane", qvid, qvss, {}, Formats::Serialize(login), false);
}

Bytes Protocols::NewFetchRtmToken(std::string_view uid, std::string_view session, bool force) {
  return NewRequest("/rtm/token", uid, {}, session, std::nullopt, force);
}

void Protocols::SendRequest(const Bytes& pack, Callback callback) {
  const LumoKit::HttpResult on_result = [callback](int32_t code, const Bytes& body) {
    if (callback) Report(code, body, callback);
  };
  std::string url;
  try {
    url = Match3::Applet::GameServer();
  } catch (const Error& error) {
    LumoKit::LumoLog::Warning(error.Message());
    return on_result(kNoReply, {});
  }
  LumoKit::Services::Require<LumoKit::IHttpService>().HttpPost(url, pack, on_result);
}

}  // namespace Supports
