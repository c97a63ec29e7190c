/*
 * Starts loads early and holds their handles. Single and batch requests both go through
 * FindOrStart, whose list owns one handle for each address and type. Batches live in a second list
 * and are reached from the load callbacks by weak pointers, so Release can drop them.
 */
#include "assets/asset_preload.h"

#include <algorithm>

#include "platform/base/checked.h"
#include "platform/packages/asset_manager.h"

namespace Assets {

using namespace Engine;

AssetPreload::Handle AssetPreload::FindOrStart(const Request& request) {
  const auto known = std::ranges::find(preload_list_, request, &Node::request);
  if (known != preload_list_.end()) return known->handle;
  const Handle handle = AssetManager::DefaultPackage().LoadAssetAsync(request.address, Deref(request.type, "the type"));
  // Added after the load has started, so a call that throws leaves no entry behind.
  preload_list_.push_back({request, handle});
  return handle;
}

AssetPreload::Handle AssetPreload::LoadAsync(const Request& request, Action<Handle> callback) {
  const Handle handle = FindOrStart(request);
  if (!callback) return handle;
  handle->OnCompleted([callback](auto load) { callback(std::static_pointer_cast<AssetHandle>(load)); });
  return handle;
}

void AssetPreload::LoadBatchAsync(const std::vector<Request>& requests, Action<const std::vector<Handle>&> callback) {
  const auto batch = std::make_shared<BatchNode>();
  batch->callback = std::move(callback);
  for (const Request& request : requests) batch->handles.push_back(FindOrStart(request));
  std::erase_if(batch_nodes_, [](const auto& other) { return !other->IsPending(); });
  batch_nodes_.push_back(batch);

  // A finished load calls back at once, so the handles must all be in the batch first; otherwise
  // the first could count 1 of 1 and report too early. A request given twice counts twice: A, B, A
  // makes two loads but waits for a count of 3.
  for (const Handle& handle : batch->handles) {
    handle->OnCompleted([pending = std::weak_ptr(batch)](auto) {
      // Holds the batch while its callback runs, even if that callback calls Release.
      const auto batch = pending.lock();
      if (!batch || ++batch->loaded_count < batch->handles.size()) return;
      if (const auto report = std::exchange(batch->callback, nullptr)) report(batch->handles);
    });
  }
}

void AssetPreload::Release() {
  batch_nodes_.clear();
  for (const Node& node : std::exchange(preload_list_, {})) node.handle->Release();
}

}  // namespace Assets
