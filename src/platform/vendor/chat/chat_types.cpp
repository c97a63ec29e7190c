/*
 * Registers the chat types under the names that scripts use, tying each name to a C++ member at
 * compile time.
 */
#include "platform/vendor/chat/chat_types.h"

#include "platform/reflect/describe.h"
#include "platform/vendor/chat/chat_client.h"

namespace Engine {

void RegisterChatTypes(TypeRegistry& types) {
  types.Enum<ChatStatus>("Engine.ChatStatus");
  // Status is a method in C++ but a property to scripts, so each read asks the client for its
  // present state.
  types.Class<ChatClient>("Engine.ChatClient").Property<&ChatClient::Status>("Status");
  types.Class<ChatTranslation>("Engine.ChatTranslation")
      .Field<&ChatTranslation::source_language>("SourceLanguage")
      .Field<&ChatTranslation::target_language>("TargetLanguage")
      .Field<&ChatTranslation::source_text>("SourceText")
      .Field<&ChatTranslation::target_text>("TargetText");
  // The strings are what scripts depend on, and they need not follow the members: modified_ms
  // appears as ModifiedTime. A member can be renamed freely, whereas a changed string breaks the
  // scripts that use it.
  types.Class<ChatMessage>("Engine.ChatMessage")
      .Field<&ChatMessage::from_uid>("FromUid")
      .Field<&ChatMessage::to_id>("ToId")
      .Field<&ChatMessage::message_id>("MessageId")
      .Field<&ChatMessage::message_type>("MessageType")
      .Field<&ChatMessage::text>("Text")
      .Field<&ChatMessage::binary>("Binary")
      .Field<&ChatMessage::attributes>("Attributes")
      .Field<&ChatMessage::modified_ms>("ModifiedTime")
      .Field<&ChatMessage::translation>("Translation")
      .Field<&ChatMessage::cursor_id>("CursorId");
}

}  // namespace Engine
