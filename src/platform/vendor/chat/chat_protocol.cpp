/*
 * Turns chat messages into JSON and back, and frames into lines and back. A receiver adds bytes to
 * a LineReader as they come and calls Next until it gives nothing. ToJson and MessageFrom must use
 * the same member names.
 */
#include "platform/vendor/chat/chat_protocol.h"

#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/text.h"

namespace Engine::ChatProtocol {

Json ToJson(const ChatMessage& message) {
  const ChatTranslation& translation = message.translation;
  return {{"from", message.from_uid},
          {"to", message.to_id},
          {"message", message.message_id},
          {"type", message.message_type},
          {"text", message.text},
          {"binary", Text::ToBase64(message.binary)},
          {"attributes", message.attributes},
          {"time", message.modified_ms},
          {"cursor", message.cursor_id},
          {"sourceLanguage", translation.source_language},
          {"targetLanguage", translation.target_language},
          {"sourceText", translation.source_text},
          {"targetText", translation.target_text}};
}

// Members that are missing become 0 or empty text.
ChatMessage MessageFrom(const Json& json) {
  const auto number = [&](std::string_view name) { return OptionalMember<int64_t>(json, name).value_or(0); };
  const auto text = [&](std::string_view name) { return OptionalMember<std::string>(json, name).value_or(""); };
  // Checked before the cast below, which would turn a type of 286 into 30, an ordinary chat
  // message.
  if (!std::in_range<uint8_t>(number("type"))) throw FormatError("A message type has 8 bits");
  return {.from_uid = number("from"),
          .to_id = number("to"),
          .message_id = number("message"),
          .message_type = static_cast<uint8_t>(number("type")),
          .text = text("text"),
          .binary = Text::FromBase64(text("binary")),
          .attributes = text("attributes"),
          .modified_ms = number("time"),
          .translation = {text("sourceLanguage"), text("targetLanguage"), text("sourceText"), text("targetText")},
          .cursor_id = number("cursor")};
}

// The dumped JSON must hold no raw line break, since LineReader ends the frame at the first one.
std::string ToLine(const Json& frame) { return DumpJson(frame) + "\n"; }

std::optional<Json> LineReader::Next() {
  const size_t end = pending_.find('\n');
  // Without a line break `end` is the largest size_t, so the minimum is all that is pending: an
  // unfinished line is limited too.
  if (std::min(end, pending_.size()) > kMaxLineBytes) throw FormatError("A chat frame is too long");
  if (end == std::string::npos) return std::nullopt;
  std::optional<Json> frame = TryParseJson(std::string_view(pending_).substr(0, end));
  // Taken out before the check, so that a bad line is not read twice.
  pending_.erase(0, end + 1);
  // The parser's own message would quote the line, which may hold a token.
  if (!frame || !frame->is_object()) throw FormatError("A chat frame is no JSON object");
  return frame;
}

}  // namespace Engine::ChatProtocol
