// The target of this build, and the system's report of its network.
#pragma once

#include <string_view>

#include "platform/base/device.h"

namespace LumoKit::Quasi {

enum class Platform : int32_t { Unknown, StandaloneWindows, StandaloneMac, IOS, Android };
LUMO_ENUM_NAMES(Platform, Unknown, StandaloneWindows, StandaloneMac, IOS, Android)

struct PlatformInfo {
  static constexpr bool IsEditor = false;
  static constexpr Quasi::Platform Platform = Quasi::Platform::Android;
  static constexpr std::string_view PlatformName = "Android";
};

class Reachability {
 public:
  static bool IsInternetConnected() { return !Is(Engine::NetworkReachability::NotReachable); }
  static bool IsWifiConnected() { return Is(Engine::NetworkReachability::ReachableViaLocalAreaNetwork); }
  static bool IsCellularConnected() { return Is(Engine::NetworkReachability::ReachableViaCarrierDataNetwork); }

 private:
  static bool Is(Engine::NetworkReachability kind) { return Engine::Device::Reachability() == kind; }
};

}  // namespace LumoKit::Quasi
