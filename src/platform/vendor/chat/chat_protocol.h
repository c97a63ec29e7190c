// The line protocol, shared by the client and the service: a JSON object on each line, over TCP or TLS.
//
// A request is {"id", "op", ...} and its reply {"id", "error", ...}. The first request must be the login.
//
//   op         request                                                  reply
//   login      project, uid, token
//   ping
//   language   language
//   send       group (boolean), to, type, text, attributes              message
//   history    group, newestFirst, count, begin, end, cursor, types     cursor, begin, end, messages
//   unread     groups, begin, types                                     counts: [[group, count], ...]
//   count      group                                                    members, online
//
// A line with no id is a push: {"push": "user" or "group", "message"}, {"push": "kickout"}, or
// {"push": "kickoutRoom", "room"}.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/json_fwd.h"
#include "platform/vendor/chat/chat_client.h"

namespace Engine::ChatProtocol {

inline constexpr size_t kMaxLineBytes = 4 << 20;
// Of a message's text and attributes together. A full page of the largest messages still fits on a line.
inline constexpr size_t kMaxMessageBytes = 4096;
inline constexpr int32_t kMaxHistoryCount = 100;

Json ToJson(const ChatMessage& message);
// Raises FormatError.
ChatMessage MessageFrom(const Json& json);
std::string ToLine(const Json& frame);

// Cuts what arrives into frames.
class LineReader {
 public:
  void Add(std::string_view bytes) { pending_ += bytes; }
  // Nothing until a whole line is there. Raises FormatError for one that is too long or no JSON object.
  std::optional<Json> Next();

 private:
  std::string pending_;
};

}  // namespace Engine::ChatProtocol
