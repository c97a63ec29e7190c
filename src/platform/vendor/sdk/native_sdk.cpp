/*
 * Keeps the SDK with the world and shares its ownership with callers; after null is set, the next
 * call to Current makes a new LocalSdk.
 */
#include "platform/vendor/sdk/native_sdk.h"

#include "platform/scene/world.h"
#include "platform/vendor/sdk/local_sdk.h"

namespace Engine {
namespace {

struct CurrentSdk {
  std::shared_ptr<NativeSdk> sdk;
};

}  // namespace

std::shared_ptr<NativeSdk> NativeSdk::Current() {
  auto& sdk = World::Get<CurrentSdk>().sdk;
  if (!sdk) sdk = std::make_shared<LocalSdk>();
  return sdk;
}

void NativeSdk::SetCurrent(std::shared_ptr<NativeSdk> sdk) { World::Get<CurrentSdk>().sdk = std::move(sdk); }

}  // namespace Engine
