// Collects what any thread logs while it lives, and keeps it off standard output.
#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/log.h"

namespace Testing {

class LogCapture {
 public:
  LogCapture();
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;
  // Also puts the log's filter back as it found it.
  ~LogCapture();

  std::vector<std::string> Lines() const;
  std::vector<std::string> Lines(Engine::LogType type) const;
  std::vector<std::string> Warnings() const { return Lines(Engine::LogType::Warning); }
  // Errors, failed assertions and exceptions.
  std::vector<std::string> Errors() const;
  // Whether any line has this text in it.
  bool Contains(std::string_view text) const;
  void Clear();

 private:
  struct Line {
    Engine::LogType type;
    std::string text;
  };

  std::vector<std::string> Select(const std::function<bool(const Line&)>& wanted) const;

  mutable std::mutex mutex_;
  std::vector<Line> lines_;
  Engine::LogType former_filter_ = Engine::Log::Filter();
  bool was_enabled_ = Engine::Log::Enabled();
  bool was_printing_ = Engine::Log::SetPrinting(false);
  Engine::Log::HookId hook_;
};

}  // namespace Testing
