// The login to the game server, with the session of the SDK's account.
#pragma once

#include "core/kit/operations/operation_base.h"
#include "core/kit/sdk_values/kq_session.h"

namespace Supports {

struct M3AheadResp;

struct M3LoginData {
  M3LoginData() = default;
  // Raises FormatError for bytes that are no login reply.
  explicit M3LoginData(std::string_view bin);
  static bool TryParse(const std::optional<std::string>& bin, std::shared_ptr<M3LoginData>& data);

  std::optional<std::string> Openid;  // The game's player id, and the chat service's user id.
  std::optional<std::string> Uid;
  uint64_t TimeStamp = 0;
  std::optional<std::string> Session;
  uint32_t Iq = 0;
};

// Fails with the code that Protocols reports, or with Errors::M3ParseSessionError.
class GameLoginOperation final : public OperationBase {
 public:
  explicit GameLoginOperation(std::shared_ptr<brisvanegame::KQSession> session) : session_(std::move(session)) {}

  std::shared_ptr<M3LoginData> LoginData() const;
  void Start() override;

 private:
  void OnResponse(int32_t code, const M3AheadResp* reply);

  std::shared_ptr<brisvanegame::KQSession> session_;
};

}  // namespace Supports
