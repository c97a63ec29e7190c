// The errors that reach an edge of the host while the editor is on the screen. They end a click or a task with only a
// line in the log, which a designer does not see.
#pragma once

#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/log.h"

namespace Match3Editor {

class ErrorWatch {
 public:
  ErrorWatch();
  ErrorWatch(const ErrorWatch&) = delete;
  ErrorWatch& operator=(const ErrorWatch&) = delete;
  ~ErrorWatch();

  // The designer reads this text for that long.
  void NoteShown(std::string_view text, float seconds);
  // The message of the first error since the last call, unless the designer is reading it already.
  std::optional<std::string> TakeUnsaid();

 private:
  std::string shown_;
  float shown_until_ = 0;
  std::mutex mutex_;  // For `logged_`: any thread may log.
  std::optional<std::string> logged_;
  Engine::Log::HookId hook_;
};

}  // namespace Match3Editor
