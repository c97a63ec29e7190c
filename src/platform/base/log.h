// The process's log. Lines go to standard output and to every hook. Safe on any thread.
#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <string_view>

#include "platform/base/enum_names.h"

namespace Engine {

// From the gravest to the mildest, but for Exception, which no filter holds back.
enum class LogType { Error, Assert, Warning, Log, Exception };
LUMO_ENUM_NAMES(LogType, Error, Assert, Warning, Log, Exception)

class Log {
 public:
  using Hook = std::function<void(LogType type, std::string_view message)>;
  using HookId = uint64_t;

  static void Info(std::string_view message) { Write(LogType::Log, message); }
  static void Warning(std::string_view message) { Write(LogType::Warning, message); }
  static void Error(std::string_view message) { Write(LogType::Error, message); }
  static void Assert(std::string_view message) { Write(LogType::Assert, message); }
  static void Exception(const std::exception_ptr& error);
  static void Write(LogType type, std::string_view message);

  // The mildest type that is still logged; at first, LogType::Log.
  static LogType Filter();
  static void SetFilter(LogType mildest);
  static bool Enabled();
  static void SetEnabled(bool enabled);
  static bool IsAllowed(LogType type);

  // A hook runs on the thread that logs, one line at a time, and never after its removal has returned. What a hook
  // itself logs or raises reaches standard output only.
  static HookId AddHook(Hook hook);
  static void RemoveHook(HookId id);

  // Whether lines go to standard output. Returns the former setting.
  static bool SetPrinting(bool printing);
};

// For the edges, where an error must not go further. False when `action` raised one.
template <class Action>
bool CatchAndLog(Action&& action) {
  try {
    std::forward<Action>(action)();
    return true;
  } catch (...) {
    Log::Exception(std::current_exception());
    return false;
  }
}

}  // namespace Engine
