/*
 * Keeps the world's chat library, which is made when first asked for unless one was set before.
 */
#include "platform/vendor/chat/chat_client.h"

#include "platform/scene/world.h"
#include "platform/vendor/chat/line_chat_library.h"

namespace Engine {
namespace {

struct CurrentLibrary {
  // Others may share the library, so merely letting go of it might not stop it.
  ~CurrentLibrary() {
    if (library) library->Stop();
  }

  std::shared_ptr<ChatLibrary> library;
};

}  // namespace

std::shared_ptr<ChatLibrary> ChatLibrary::Current() {
  auto& library = World::Get<CurrentLibrary>().library;
  if (!library) library = std::make_shared<LineChatLibrary>();
  return library;
}

void ChatLibrary::SetCurrent(std::shared_ptr<ChatLibrary> library) {
  World::Get<CurrentLibrary>().library = std::move(library);
}

}  // namespace Engine
