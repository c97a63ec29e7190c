#include "tools/servers/chat_group.h"

#include <algorithm>

#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "platform/vendor/chat/chat_protocol.h"

namespace Servers {

using namespace Engine;

namespace {

bool Matches(const ChatMessage& message, const ChatHistoryQuery& query) {
  const int64_t cursor = query.last_cursor_id;
  if (cursor != 0 && (query.newest_first ? message.cursor_id >= cursor : message.cursor_id <= cursor)) return false;
  if (message.modified_ms < query.begin_ms || (query.end_ms != 0 && message.modified_ms > query.end_ms)) return false;
  return query.types.empty() || std::ranges::count(query.types, message.message_type) != 0;
}

}  // namespace

ChatGroup::ChatGroup(std::string file) : file_(std::move(file)) {
  const std::string text = Files::TryRead(file_).value_or("");
  // A line that was cut short is lost, but must not take the next one with it.
  if (!text.empty() && !text.ends_with('\n')) Files::Append(file_, "\n");
  for (const std::string& line : Text::Lines(text)) {
    const std::optional<Json> entry = TryParseJson(line);
    if (!entry) continue;
    if (const auto member = OptionalMember<int64_t>(*entry, "join")) {
      members_.insert(*member);
    } else {
      messages_.push_back(ChatProtocol::MessageFrom(*entry));
    }
  }
}

void ChatGroup::Join(int64_t uid) {
  if (members_.contains(uid)) return;
  Files::Append(file_, ChatProtocol::ToLine({{"join", uid}}));
  members_.insert(uid);
}

void ChatGroup::Add(ChatMessage message) {
  message.cursor_id = messages_.empty() ? 1 : messages_.back().cursor_id + 1;
  Files::Append(file_, ChatProtocol::ToLine(ChatProtocol::ToJson(message)));
  messages_.push_back(std::move(message));
}

ChatHistory ChatGroup::History(const ChatHistoryQuery& query) const {
  const size_t count =
      query.count > 0 ? std::min(query.count, ChatProtocol::kMaxHistoryCount) : ChatProtocol::kMaxHistoryCount;
  ChatHistory history{query.last_cursor_id, query.begin_ms, query.end_ms};
  for (size_t i = 0; i < messages_.size() && history.messages.size() < count; ++i) {
    const ChatMessage& message = messages_[query.newest_first ? messages_.size() - 1 - i : i];
    if (!Matches(message, query)) continue;
    history.messages.push_back(message);
    history.last_cursor_id = message.cursor_id;
  }
  return history;
}

int32_t ChatGroup::Unread(int64_t uid, const ChatHistoryQuery& query) const {
  const auto unread = [&](const ChatMessage& message) { return message.from_uid != uid && Matches(message, query); };
  return static_cast<int32_t>(std::ranges::count_if(messages_, unread));
}

}  // namespace Servers
