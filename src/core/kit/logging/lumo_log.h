// The host's logger: the engine's log with "ovk/core/> " before each line. In a production build it is silent, and
// formats nothing. Callers begin their text with their own area tag. Safe on any thread.
#pragma once

#include <exception>
#include <string_view>

#include "platform/base/format.h"
#include "platform/base/log.h"

namespace LumoKit {

class LumoLog {
 public:
  static constexpr std::string_view kTag = "ovk/core/> ";

  static bool IsEnabled();

  static void Debug(std::string_view message) { Write(Engine::LogType::Log, message); }
  static void Warning(std::string_view message) { Write(Engine::LogType::Warning, message); }
  static void Error(std::string_view message) { Write(Engine::LogType::Error, message); }
  // An error line, not an exception line: the crash reporter does not see it.
  static void Exception(const std::exception_ptr& error);

  template <class... Args>
  static void DebugFormat(std::string_view format, const Args&... args) {
    if (IsEnabled()) Debug(Engine::Format(format, args...));
  }
  template <class... Args>
  static void WarningFormat(std::string_view format, const Args&... args) {
    if (IsEnabled()) Warning(Engine::Format(format, args...));
  }
  template <class... Args>
  static void ErrorFormat(std::string_view format, const Args&... args) {
    if (IsEnabled()) Error(Engine::Format(format, args...));
  }

  static void Write(Engine::LogType type, std::string_view message);
};

}  // namespace LumoKit
