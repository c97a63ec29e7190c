// The border to the publisher's platform SDK. Only plain data crosses it, as it must when the other side is written in
// another language: a call and an answer are each a module, a name and a JSON array of arguments. Enumerations cross as
// numbers, records as objects, and an error as {"errorCode", "extra"} or null.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "platform/base/enum_names.h"
#include "platform/base/json_fwd.h"

namespace Engine {

enum class SdkModule {
  Core,
  Account,
  Consent,
  Push,
  HelpDesk,
  SmartHelp,
  Social,
  Survey,
  AppRate,
  Analytics,
  Attribution,
  Utilities,
  RemoteConfig,
  Advertising,
};
LUMO_ENUM_NAMES(SdkModule, Core, Account, Consent, Push, HelpDesk, SmartHelp, Social, Survey, AppRate, Analytics,
                Attribution, Utilities, RemoteConfig, Advertising)

class NativeSdk {
 public:
  // May be called on any thread, and in the middle of a call: it must do no more than queue the answer.
  using Listener = std::function<void(SdkModule module, std::string_view callback, const Json& arguments)>;

  virtual ~NativeSdk() = default;

  // Given once, before the first call.
  virtual void SetListener(Listener listener) = 0;
  // Main thread only. Gives the operation's result, or null. Raises MissingMethodError for an unknown operation.
  virtual Json Call(SdkModule module, std::string_view operation, const Json& arguments) = 0;

  // The world's SDK: a LocalSdk, unless another was set before its first use.
  static std::shared_ptr<NativeSdk> Current();
  static void SetCurrent(std::shared_ptr<NativeSdk> sdk);
};

}  // namespace Engine
