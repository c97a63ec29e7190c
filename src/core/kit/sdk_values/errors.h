// The failures of the start-up flow itself. The codes are negative, unlike the SDK's own, and that of Ok is not 0.
#pragma once

#include "core/kit/sdk_values/kq_error.h"

namespace Supports::Errors {

inline constexpr int32_t OkCode = -100;
inline constexpr int32_t UnknownCode = -100;
inline constexpr int32_t M3ParseSessionErrorCode = -1001;
inline constexpr int32_t M3RtmTokenOutdatedCode = -1011;
inline constexpr int32_t RtmLoginExceptionCode = -9090;

// Each call gives a new value, since scripts may change the errors that they are handed.
inline auto Ok() { return brisvanegame::KQError::E(OkCode, "ok"); }
inline auto UnknownError() { return brisvanegame::KQError::E(UnknownCode, "unknown_error"); }
inline auto M3ParseSessionError() {
  return brisvanegame::KQError::E(M3ParseSessionErrorCode, "m3_parse_session_error");
}
inline auto M3RtmTokenNotReady() { return brisvanegame::KQError::E(-1010, "m3_rtm_token_not_ready"); }
inline auto M3RtmTokenOutdated() { return brisvanegame::KQError::E(M3RtmTokenOutdatedCode, "m3_rtm_token_outdated"); }
inline auto QvAccountNotReady() { return brisvanegame::KQError::E(-2000, "qv_account_not_ready"); }
inline auto RtmUidNotNumerical() { return brisvanegame::KQError::E(-9000, "rtm_uid_not_numerical"); }
inline auto RtmTokenIsNull() { return brisvanegame::KQError::E(-9001, "rtm_token_is_null"); }
inline auto RtmCreateClientFail() { return brisvanegame::KQError::E(-9011, "rtm_create_client_fail"); }
inline auto RtmLoginError() { return brisvanegame::KQError::E(-9012, "rtm_login_error"); }
inline auto RtmLoginFailure() { return brisvanegame::KQError::E(-9021, "rtm_login_failure"); }

}  // namespace Supports::Errors
