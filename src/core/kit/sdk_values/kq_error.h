// The platform SDK's error value, which the host's own operations use too.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace brisvanegame {

struct KQError {
  static constexpr int32_t KQ_KQID_UNLOGIN_ERROR = 2700;
  static constexpr int32_t KQ_KQID_UNINITED_ERROR = 2701;
  static constexpr int32_t KQ_FAILED_TO_CREATE_WEB_REQUEST = 4001;

  static constexpr std::string_view ErrorCodeTag = "errorCode";
  static constexpr std::string_view ExtraTag = "extra";
  static constexpr std::string_view UniErrorCodeTag = "uniCode";
  static constexpr std::string_view UniMsgTag = "uniMsg";
  static constexpr std::string_view UniContextTag = "uniContext";
  static constexpr std::string_view UniCauseTag = "uniCause";

  static std::shared_ptr<KQError> E(int64_t error_code, std::optional<std::string> extra);

  // The code's low 32 bits.
  int32_t GetErrorCode() const { return static_cast<int32_t>(ErrorCode); }
  // On one line, without the texts that are absent or empty.
  std::string ToJsonString() const;

  int64_t ErrorCode = 0;  // 0 is no error.
  std::optional<std::string> extra;
  // The native SDK's unified error.
  int64_t uniErrorCode = 0;
  std::optional<std::string> uniMsg;
  std::optional<std::string> uniContext;
  std::optional<std::string> uniCause;
};

}  // namespace brisvanegame
