// Tells a group chat that a batch has been submitted. Nothing of it reaches the designer, and it is not tried again.
//
// The webhook's address is the first that is set of AI_ROBOT_FEISHU_WEBHOOK, FEISHU_BOT_WEBHOOK and the setting
// "secrets.chatBotWebhook"; the signing secret, of AI_ROBOT_FEISHU_SECRET, FEISHU_BOT_SECRET and
// "secrets.chatBotSecret". Neither is ever logged.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "editor/remote/ai/ai_records.h"

namespace Match3Editor {

class AiRobotFeishuNotifier {
 public:
  static void SendBatchSubmitted(std::string_view title, const AiBatchList& requests, int32_t task_total);
  // Signed unless `secret` is empty; for now, unless a time is given.
  static std::string BuildTextPayload(std::string_view text, std::string_view secret,
                                      std::optional<int64_t> unix_timestamp = {});
  static std::string BuildSign(std::string_view timestamp, std::string_view secret);
};

}  // namespace Match3Editor
