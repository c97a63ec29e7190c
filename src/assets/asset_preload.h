// Loads assets of the default package ahead of their use, and keeps them loaded until Release. Requests for the same
// address and type share one load.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/packages/asset_handle.h"

namespace Assets {

class AssetPreload {
 public:
  using Handle = std::shared_ptr<Engine::AssetHandle>;

  struct Request {
    std::string address;
    const Engine::Type* type;
    bool operator==(const Request&) const = default;
  };

  // Both call back at once for what has been loaded already. A failed load counts as complete.
  Handle LoadAsync(const Request& request, Engine::Action<Handle> callback);
  // Calls back once, with the handles in the order of the requests; never for an empty batch.
  void LoadBatchAsync(const std::vector<Request>& requests, Engine::Action<const std::vector<Handle>&> callback);
  // A batch that is still pending never calls back.
  void Release();

 private:
  struct Node {
    Request request;
    Handle handle;
  };

  struct BatchNode {
    std::vector<Handle> handles;
    Engine::Action<const std::vector<Handle>&> callback;
    size_t loaded_count = 0;
    bool IsPending() const { return handles.empty() || loaded_count < handles.size(); }
  };

  Handle FindOrStart(const Request& request);

  std::vector<Node> preload_list_;
  std::vector<std::shared_ptr<BatchNode>> batch_nodes_;
};

}  // namespace Assets
