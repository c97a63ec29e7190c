// The host's own options in the debug console: the hot update, a soft restart, the trigger and the A/B experiments.
#pragma once

#include <string>

#include "platform/base/delegate.h"

namespace Match3 {

class DebugOptions {
 public:
  static constexpr std::string_view HotUpdateHookContent =
      R"({"applicationVersion" : "0.8.6", "assetVersion": "10000"})";

  // Gives them to the console, for good, once the first scene has loaded. A second call replaces the first.
  static void Install(Engine::Action<> developer_soft_restart);

  // Whether the hook file exists. The setter raises IoError.
  static bool HotUpdateHook();
  static void SetHotUpdateHook(bool hooked);
  static void TestingHotUpdate();

  static void RefreshPlatformConfigExperiment();
  static std::string PlatformConfigExperimentVariants();
  // A paragraph for each experiment, or else what is wrong with the text.
  static std::string FormatExperimentVariantsFromPlatformConfig(std::string_view json);
  static std::string KeepOnlyChinese(std::string_view text);
};

}  // namespace Match3
