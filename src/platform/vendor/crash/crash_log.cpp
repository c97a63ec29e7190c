#include "platform/vendor/crash/crash_log.h"

#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/vendor/journal.h"

namespace Engine {
namespace {

// Further lines of an entry are indented, so that none of them can pass for an entry of its own.
void Write(std::string_view kind, std::string_view text) {
  const std::string time = Clock::UtcNow().ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'");
  try {
    AppendToJournal(CrashLog::Path(), Format("{0} {1} {2}", time, kind, Text::Replace(text, "\n", "\n\t")));
  } catch (const IoError& error) {
    Log::Warning(error.Message());
  }
}

}  // namespace

void CrashLog::Start(std::string_view application_id) {
  Write("start", Format("{0} on {1}, {2}", application_id, Device::Facts().model, Device::Facts().operating_system));
}

void CrashLog::Add(std::string_view message) { Write("log", message); }

void CrashLog::SetUserId(std::string_view user_id) { Write("user", user_id); }

std::string CrashLog::Path() { return Paths::Combine(Device::HomeDirectory(), "crash/crash.log"); }

}  // namespace Engine
