// The crash reporter's log: what the program was doing before it went wrong. Each line is in the file when the call
// returns, so it survives a crash. What cannot be written, on a full disk say, is lost with a warning. Safe on any
// thread, a log hook included.
#pragma once

#include <string>
#include <string_view>

namespace Engine {

class CrashLog {
 public:
  // Marks the beginning of a run, with the machine that it runs on.
  static void Start(std::string_view application_id);
  static void Add(std::string_view message);
  // Names the player to whom the lines from here on belong.
  static void SetUserId(std::string_view user_id);

  // "crash/crash.log" in the home directory.
  static std::string Path();
};

}  // namespace Engine
