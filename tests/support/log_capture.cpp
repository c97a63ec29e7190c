/*
 * Hooks into the log and copies each line into a list. A mutex guards the list, since lines can
 * arrive from other threads while a test reads. The queries go through Select and return copies.
 */
#include "tests/support/log_capture.h"

#include "platform/base/text.h"

namespace Testing {

using Engine::Log;
using Engine::LogType;

// The hook is the last member to be initialised, so the mutex and the list exist before the first
// line can arrive.
LogCapture::LogCapture()
    : hook_(Log::AddHook([this](LogType type, std::string_view text) {
        const std::lock_guard lock(mutex_);
        lines_.push_back({type, std::string(text)});
      })) {}

// The hook goes first, because it writes into this object. Then the settings noted at construction
// are put back.
LogCapture::~LogCapture() {
  Log::RemoveHook(hook_);
  Log::SetPrinting(was_printing_);
  Log::SetEnabled(was_enabled_);
  Log::SetFilter(former_filter_);
}

std::vector<std::string> LogCapture::Lines() const {
  return Select([](const Line&) { return true; });
}

std::vector<std::string> LogCapture::Lines(LogType type) const {
  return Select([&](const Line& line) { return line.type == type; });
}

std::vector<std::string> LogCapture::Errors() const {
  return Select([](const Line& line) { return line.type != LogType::Log && line.type != LogType::Warning; });
}

bool LogCapture::Contains(std::string_view text) const {
  return !Select([&](const Line& line) { return Engine::Text::Contains(line.text, text); }).empty();
}

void LogCapture::Clear() {
  const std::lock_guard lock(mutex_);
  lines_.clear();
}

// The predicate runs with the mutex held, so it must not log or call back into this object.
std::vector<std::string> LogCapture::Select(const std::function<bool(const Line&)>& wanted) const {
  const std::lock_guard lock(mutex_);
  std::vector<std::string> texts;
  for (const Line& line : lines_) {
    if (wanted(line)) texts.push_back(line.text);
  }
  return texts;
}

}  // namespace Testing
