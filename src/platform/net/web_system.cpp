#include "platform/net/web_client.h"

namespace Engine {

const std::shared_ptr<WebClient>& WebClient::OfWorld() {
  static const auto client = std::make_shared<WebClient>();
  return client;
}

}  // namespace Engine
