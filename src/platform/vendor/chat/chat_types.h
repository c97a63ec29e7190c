// Describes the chat client and its messages to scripts.
#pragma once

namespace Engine {

class TypeRegistry;

void RegisterChatTypes(TypeRegistry& types);

}  // namespace Engine
