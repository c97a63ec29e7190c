/*
 * Logs in to the game server with the SDK session's id and key plus the device id, and keeps the
 * parsed reply as the operation's result. Start sends the request and OnResponse ends the
 * operation, with a failure for an error code or for a reply that cannot be parsed.
 */
#include "services/login/game_login_operation.h"

#include "core/kit/sdk_values/errors.h"
#include "core/kit/settings/applet.h"
#include "formats/messages/login.h"
#include "platform/base/errors.h"
#include "services/held_operation.h"
#include "services/login/protocols.h"

namespace Supports {

M3LoginData::M3LoginData(std::string_view bin) {
  const auto reply = Formats::Deserialize<gen::fbs::LoginRespT>(bin);
  Openid = reply->Openid;
  Uid = reply->Uid;
  TimeStamp = reply->TimeStamp;
  Session = reply->Session;
  Iq = reply->Iq;
}

// Turns the constructor's exception into a false answer. Null bytes are parsed as an empty string,
// and `data` is null after a failure.
bool M3LoginData::TryParse(const std::optional<std::string>& bin, std::shared_ptr<M3LoginData>& data) {
  try {
    data = std::make_shared<M3LoginData>(bin.value_or(""));
  } catch (const Engine::FormatError&) {
    data = nullptr;
  }
  return data != nullptr;
}

std::shared_ptr<M3LoginData> GameLoginOperation::LoginData() const { return ResultOf<M3LoginData>(*this); }

void GameLoginOperation::Start() {
  OperationBase::Start();
  if (!session_) return SetFailure(-1, "kq session is null");
  Protocols::SendRequest(Protocols::NewLoginTolvane(session_->Qvid.value_or(""), session_->SessionKey.value_or(""),
                                                    Match3::Applet::DeviceId()),
                         Engine::Bind<&GameLoginOperation::OnResponse>(this));
}

void GameLoginOperation::OnResponse(int32_t code, const M3AheadResp* reply) {
  // The reply may be missing only with an error code; past this line it is dereferenced.
  if (code != 0) return SetFailure(code, reply ? reply->Msg : std::nullopt);
  std::shared_ptr<M3LoginData> data;
  M3LoginData::TryParse(reply->Data, data) ? SetSuccess(Engine::ToValue(data))
                                           : SetFailure(Errors::Get().M3ParseSessionError);
}

}  // namespace Supports
