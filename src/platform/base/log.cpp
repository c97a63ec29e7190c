/*
 * Filters log lines, prints them and hands them to the hooks. Log::Write applies the filter and
 * passes on to LogUnfiltered, which heeds only the enabled switch. One process-wide LogState holds
 * the settings as atomics and the hooks under a mutex.
 */
#include "platform/base/log.h"

#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>

#include "platform/base/errors.h"
#include "platform/base/ordered_map.h"
#include "platform/base/unfiltered_log.h"

namespace Engine {
namespace {

struct LogState {
  std::atomic<LogType> filter = LogType::Log;
  std::atomic<bool> enabled = true;
  std::atomic<bool> printing = true;
  std::recursive_mutex mutex;  // Guards the rest; held while hooks run.
  OrderedMap<Log::HookId, std::shared_ptr<Log::Hook>> hooks;
  Log::HookId last_id = 0;
  bool in_hook = false;
};

// Never destroyed: destructors of other statics may still log.
LogState& State() {
  static auto& state = *new LogState;
  return state;
}

void Print(LogType type, std::string_view message) {
  std::string line = type == LogType::Log ? "" : "[" + EnumName(type) + "] ";
  line.append(message).append("\n");
  std::fwrite(line.data(), 1, line.size(), stdout);
  std::fflush(stdout);
}

}  // namespace

void Log::Exception(const std::exception_ptr& error) { Write(LogType::Exception, DescribeError(error)); }

void Log::Write(LogType type, std::string_view message) {
  if (IsAllowed(type)) LogUnfiltered(type, message);
}

void LogUnfiltered(LogType type, std::string_view message) {
  if (!Log::Enabled()) return;
  LogState& state = State();
  const std::lock_guard lock(state.mutex);
  if (state.printing) Print(type, message);
  // Only the thread that is running a hook can get here with the flag set. Its line has been
  // printed; going on would call the hooks without end.
  if (state.in_hook) return;
  // Hooks may come and go while these run, so the loop walks a copy of the ids and looks each one
  // up again.
  const std::vector<Log::HookId> ids = state.hooks.Keys();
  state.in_hook = true;
  for (const Log::HookId id : ids) {
    if (const auto hook = state.hooks.GetOr(id)) CatchAndLog([&] { (*hook)(type, message); });
  }
  state.in_hook = false;
}

LogType Log::Filter() { return State().filter; }
void Log::SetFilter(LogType mildest) { State().filter = mildest; }
bool Log::Enabled() { return State().enabled; }
void Log::SetEnabled(bool enabled) { State().enabled = enabled; }

bool Log::IsAllowed(LogType type) {
  if (!Enabled()) return false;
  // Graver types have lower values: under Warning, Error and Assert pass and Log does not.
  // Exception has the highest value, hence its own test.
  return type == LogType::Exception || type <= Filter();
}

Log::HookId Log::AddHook(Hook hook) {
  LogState& state = State();
  const std::lock_guard lock(state.mutex);
  state.hooks.Add(++state.last_id, std::make_shared<Hook>(std::move(hook)));
  return state.last_id;
}

void Log::RemoveHook(HookId id) {
  // Waits for hooks running on another thread, so none is called after this returns.
  const std::lock_guard lock(State().mutex);
  State().hooks.erase(id);
}

bool Log::SetPrinting(bool printing) { return State().printing.exchange(printing); }

}  // namespace Engine
