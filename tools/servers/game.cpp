#include "tools/servers/game.h"

#include "formats/messages/login.h"
#include "formats/messages/request.h"
#include "formats/messages/response.h"
#include "platform/base/clock.h"
#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/vendor/sdk/local_sdk.h"
#include "tools/servers/chat.h"

namespace Servers {

using namespace Engine;
using namespace gen::fbs;

namespace {

Reply Send(ResponseT response) {
  response.Ts = Clock::UnixSeconds();
  return {200, response.SerializeToBinary(), {{"Content-Type", "application/octet-stream"}}};
}

Reply Success(const Bytes& payload) {
  ResponseT response;
  response.Success = true;
  response.Data = Formats::ToByteList(payload);
  return Send(response);
}

Reply Failure(int16_t code, std::string message) {
  ResponseT response;
  response.Code = code;
  response.Msg = std::move(message);
  return Send(response);
}

}  // namespace

Game::Game(LocalServers& servers, Chat& chat) : servers_(servers), chat_(chat), development_(servers.GetHost("tool")) {
  // Not one of the servers' secrets, since those are handed to the clients.
  const std::string key_file = servers.DataPath("game/session_key");
  if (!Files::Exists(key_file)) Files::Write(key_file, SecureRandomBytes(32), {.owner_only = true});
  session_key_ = Files::Read(key_file);

  const Handler receive = [this](const Request& request) { return Receive(request); };
  servers.GetHost("game").Post("/api/request", receive);
  development_.Post("/ovk/request", receive);
}

void Game::RefuseLogin(int16_t code) {
  const auto lock = servers_.Lock();
  refusals_.push_back(code);
}

Reply Game::Receive(const Request& request) {
  const auto envelope = Formats::Deserialize<RequestT>(request.body);
  if (envelope->Action == "/login/tolvane") return LogIn(*envelope);
  if (envelope->Action == "/rtm/token") return GiveChatToken(*envelope);
  return Failure(kUnknownRoute, "unknown route");
}

Reply Game::LogIn(const RequestT& request) {
  if (!refusals_.empty()) {
    const int16_t code = refusals_.front();
    refusals_.pop_front();
    return Failure(code, "login refused");
  }
  if (!request.Qvsession || request.Qvid != LocalSdk::PlayerIdOf(*request.Qvsession)) {
    return Failure(kBadSdkSession, "the session is not this player's");
  }
  LoginRespT login;
  login.Openid = login.Uid = request.Qvid;
  login.TimeStamp = Clock::UnixSeconds();
  login.Session = SessionOf(*request.Qvid);
  return Success(Formats::Serialize(login));
}

Reply Game::GiveChatToken(const RequestT& request) {
  const std::string player = request.Qvid.value_or("");
  if (!SecretsEqual(request.Session.value_or(""), SessionOf(player))) return Failure(kBadGameSession, "not logged in");
  RtmRespT token;
  token.Id = Parse<uint64_t>(player);
  token.Token = chat_.TokenFor(Parse<int64_t>(player), request.Force);
  return Success(Formats::Serialize(token));
}

std::string Game::SessionOf(std::string_view player) const { return Text::ToHex(HmacSha256(session_key_, player)); }

}  // namespace Servers
