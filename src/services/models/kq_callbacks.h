// The delegate of the SDK's utilities, account, social, survey and rating modules. Each callback becomes the named
// event of SdkCallback::EventName, with the same arguments.
#pragma once

#include "platform/base/list.h"
#include "services/sdk/sdk_answers.h"

namespace Supports {

class KQCallbacks final : public brisvanegame::ISdkDelegate, public std::enable_shared_from_this<KQCallbacks> {
 public:
  // Takes the place of any earlier delegate of those modules.
  void RegisterCallbacks();
  // It stays their delegate, and raises nothing.
  void UnregisterCallbacks() { callbacks_active_ = false; }
  void Notify(std::string name, Engine::List<Engine::Value> args) const;

  void OnAnswer(const brisvanegame::SdkAnswer& answer) override;

 private:
  bool callbacks_active_ = false;
};

}  // namespace Supports
