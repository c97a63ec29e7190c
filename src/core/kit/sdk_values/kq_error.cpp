/*
 * Creates shared error values and writes one as a JSON object under the header's tag constants.
 * Both numeric codes are written even when they are 0.
 */
#include "core/kit/sdk_values/kq_error.h"

#include "platform/base/json.h"
#include "platform/base/text.h"

using namespace Engine;

namespace brisvanegame {

std::shared_ptr<KQError> KQError::E(int64_t error_code, std::optional<std::string> extra) {
  const auto error = std::make_shared<KQError>();
  error->ErrorCode = error_code;
  error->extra = std::move(extra);
  return error;
}

std::string KQError::ToJsonString() const {
  Json json;
  // Leaves a key out when its text has nothing to say: E(-1010, "m3_rtm_token_not_ready") gives
  // errorCode, extra and uniCode 0, and no other key.
  const auto add_text = [&](std::string_view tag, const std::optional<std::string>& text) {
    if (!Text::IsNullOrEmpty(text)) json[std::string(tag)] = *text;
  };
  json[std::string(ErrorCodeTag)] = ErrorCode;
  add_text(ExtraTag, extra);
  json[std::string(UniErrorCodeTag)] = uniErrorCode;
  add_text(UniMsgTag, uniMsg);
  add_text(UniContextTag, uniContext);
  add_text(UniCauseTag, uniCause);
  return DumpJson(json);
}

}  // namespace brisvanegame
