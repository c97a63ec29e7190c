#include "platform/packages/asset_handle.h"

namespace Engine {

std::vector<std::shared_ptr<Asset>> AssetHandle::SubAssets() const {
  return loaded_ ? loaded_->parts : std::vector<std::shared_ptr<Asset>>();
}

void AssetHandle::Release() {
  DropCallbacks();
  Fail("the handle was released");
  const auto loaded = std::exchange(loaded_, nullptr);
  if (loaded && --loaded->handles == 0) on_last_release_();
}

}  // namespace Engine
