// The failures of the start-up flow itself. The codes are negative, unlike the SDK's own, and that of Ok is not 0.
#pragma once

#include "core/kit/sdk_values/kq_error.h"
#include "platform/scene/world.h"

namespace Supports {

struct Errors {
  using Error = std::shared_ptr<brisvanegame::KQError>;

  static constexpr int32_t OkCode = -100;
  static constexpr int32_t UnknownCode = -100;
  static constexpr int32_t M3ParseSessionErrorCode = -1001;
  static constexpr int32_t M3RtmTokenOutdatedCode = -1011;
  static constexpr int32_t RtmLoginExceptionCode = -9090;

  // The world's one set, so that scripts can compare them.
  static const Errors& Get() { return Engine::World::Get<Errors>(); }

  const Error Ok = brisvanegame::KQError::E(OkCode, "ok");
  const Error UnknownError = brisvanegame::KQError::E(UnknownCode, "unknown_error");
  const Error M3ParseSessionError = brisvanegame::KQError::E(M3ParseSessionErrorCode, "m3_parse_session_error");
  const Error M3RtmTokenNotReady = brisvanegame::KQError::E(-1010, "m3_rtm_token_not_ready");
  const Error M3RtmTokenOutdated = brisvanegame::KQError::E(M3RtmTokenOutdatedCode, "m3_rtm_token_outdated");
  const Error QvAccountNotReady = brisvanegame::KQError::E(-2000, "qv_account_not_ready");
  const Error RtmUidNotNumerical = brisvanegame::KQError::E(-9000, "rtm_uid_not_numerical");
  const Error RtmTokenIsNull = brisvanegame::KQError::E(-9001, "rtm_token_is_null");
  const Error RtmCreateClientFail = brisvanegame::KQError::E(-9011, "rtm_create_client_fail");
  const Error RtmLoginError = brisvanegame::KQError::E(-9012, "rtm_login_error");
  const Error RtmLoginFailure = brisvanegame::KQError::E(-9021, "rtm_login_failure");
};

}  // namespace Supports
