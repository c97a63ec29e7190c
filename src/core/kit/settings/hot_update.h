// The places of the hot update, and its switch.
#pragma once

#include <string>
#include <string_view>

namespace AssetUpdate {

class HotUpdate {
 public:
  // These are the application's own, as Match3::Config gives them. The directories end in "/".
  static std::string Platform();
  static std::string StreamingDirectory();
  static std::string PersistentDirectory();
  // Written and deleted by the debug console. No check depends on it.
  static std::string HookFilepath() { return PersistentDirectory() + "assets/hot_update.json"; }

  // Whether the periodic checks, and those on a return to online, run.
  static bool Enabled();
  static void SetEnabled(bool enabled);

  static void Log(std::string_view message);
};

}  // namespace AssetUpdate
