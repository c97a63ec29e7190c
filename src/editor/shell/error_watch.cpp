/*
 * Remembers the first logged exception until it is asked for, and holds it back if the designer
 * has the same message on screen. The log hook fills logged_, and TakeUnsaid empties it.
 */
#include "editor/shell/error_watch.h"

#include "platform/base/text.h"
#include "platform/scene/time.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Without the error's type before it, and without a script's traceback below it.
std::string_view MessageOf(std::string_view log_line) {
  // "IoError: disk full" with a traceback below becomes "disk full"; a line with no ": " is kept
  // whole.
  const std::string_view first = Text::SplitOnce(log_line, "\n").first;
  const std::string_view message = Text::SplitOnce(first, ": ").second;
  return message.empty() ? first : message;
}

}  // namespace

ErrorWatch::ErrorWatch()
    : hook_(Log::AddHook([this](LogType type, std::string_view line) {
        if (type != LogType::Exception) return;
        const std::scoped_lock lock(mutex_);
        if (!logged_) logged_ = MessageOf(line);
      })) {}

ErrorWatch::~ErrorWatch() { Log::RemoveHook(hook_); }

void ErrorWatch::NoteShown(std::string_view text, float seconds) {
  shown_ = text;
  shown_until_ = Time::Now() + seconds;
}

std::optional<std::string> ErrorWatch::TakeUnsaid() {
  const std::scoped_lock lock(mutex_);
  std::optional<std::string> message = std::exchange(logged_, std::nullopt);
  // The error has been taken out by now, so one held back here isn't reported later either.
  if (message && Time::Now() < shown_until_ && Text::Contains(shown_, *message)) return std::nullopt;
  return message;
}

}  // namespace Match3Editor
