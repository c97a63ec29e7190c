/*
 * Puts a LocalBackend behind the NativeSdk interface: the constructor fills its table of
 * operations, and calls and the listener are handed straight to it.
 */
#include "platform/vendor/sdk/local_sdk.h"

#include "platform/base/digest.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/vendor/sdk/local_backend.h"

namespace Engine {

LocalSdk::LocalSdk() : backend_(std::make_unique<LocalBackend>()) {
  AddCoreModules(*backend_);
  AddAccountModule(*backend_);
  AddUtilitiesModule(*backend_);
  AddContentModules(*backend_);
}

// Defined here, where LocalBackend is a complete type, as the unique_ptr needs in order to delete
// it.
LocalSdk::~LocalSdk() = default;

void LocalSdk::SetListener(Listener listener) { backend_->listener = std::move(listener); }

Json LocalSdk::Call(SdkModule module, std::string_view operation, const Json& arguments) {
  return backend_->Call(module, operation, arguments);
}

std::string LocalSdk::PlayerIdOf(std::string_view session_key) {
  // 60 bits and never 0: the chat service needs a positive 64-bit number.
  return ToText(TryParseHex(Text::ToHex(Sha256(session_key)).substr(0, 15)).value_or(0) + 1);
}

}  // namespace Engine
