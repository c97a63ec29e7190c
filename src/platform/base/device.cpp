/*
 * Describes the machine from Linux's /proc, /sys and /etc files, the environment and a few system
 * calls. What is set in Settings() comes before what the system reports. The facts are read once
 * for the whole process, reachability is kept briefly for each thread, and the memory figures are
 * read afresh at each call. Text sources that are missing come back as empty strings, which
 * FirstFilled passes over in favour of the next choice.
 */
#include "platform/base/device.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include "platform/base/checked.h"
#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

// The choices are all worked out before the call, so a later file is read even when an earlier one
// is filled.
std::string FirstFilled(std::initializer_list<std::string> choices) {
  for (const std::string& choice : choices) {
    if (!choice.empty()) return choice;
  }
  return {};
}

std::string Variable(const char* name) {
  const char* value = std::getenv(name);
  // A std::string must not be made from a null pointer, so an unset variable becomes an empty one.
  return value ? value : "";
}

// Empty when the system has no such file or keeps it from us.
std::string SystemFile(std::string_view path) {
  try {
    return std::string(Text::Trim(Files::Read(path)));
  } catch (const IoError&) {
    return {};
  }
}

// The value of a line `key: value` or `key="value"`.
std::string SystemValue(std::string_view path, std::string_view key) {
  for (const std::string& line : Text::Lines(SystemFile(path))) {
    // The first line that begins with the key wins, so "model name" gives the first processor
    // listed.
    if (line.starts_with(key)) return std::string(Text::Trim(line.substr(key.size()), " \t:=\""));
  }
  return {};
}

// The files count in kB and the result is in bytes: "16384 kB" gives 16384 * 1024 = 16,777,216. A
// figure that is missing or unreadable gives 0.
int64_t MemoryFigure(std::string_view path, std::string_view key) {
  return TryParse<int64_t>(Text::TrimEnd(SystemValue(path, key), " kB")).value_or(0) * 1024;
}

DeviceFacts ReadFacts() {
  // Zeroed first, so that the names are empty strings if uname fails.
  utsname system{};
  uname(&system);
  // The device's id is derived from this, so where the file cannot be read, renaming the machine
  // changes the id.
  const std::string machine_id = FirstFilled({SystemFile("/etc/machine-id"), system.nodename});
  // In the order of precedence that POSIX gives them. "de_DE.UTF-8" is cut to "de_DE" below, while
  // "C" or nothing at all has no underscore and becomes "en_US".
  const std::string locale = FirstFilled({Variable("LC_ALL"), Variable("LC_MESSAGES"), Variable("LANG")});
  return {
      .unique_id = Text::ToHex(HmacSha256(machine_id, "Lumo Host device")).substr(0, 32),
      .name = system.nodename,
      .model = FirstFilled({SystemFile("/sys/class/dmi/id/product_name"), "PC"}),
      .operating_system = Format("{0} {1} {2} {3}bit", system.sysname, system.release,
                                 SystemValue("/etc/os-release", "PRETTY_NAME"), sizeof(void*) * 8),
      .processor = FirstFilled({SystemValue("/proc/cpuinfo", "model name"), system.machine}),
      .locale = Text::Contains(locale, "_") ? locale.substr(0, locale.find_first_of(".@")) : "en_US",
      .processor_count = static_cast<int32_t>(sysconf(_SC_NPROCESSORS_ONLN)),
      .memory_megabytes = static_cast<int32_t>(MemoryFigure("/proc/meminfo", "MemTotal") >> 20),
  };
}

NetworkReachability ReadReachability() {
  ifaddrs* interfaces = nullptr;
  // A sandbox may hide the interfaces; only a request can tell then.
  if (getifaddrs(&interfaces) != 0) return NetworkReachability::ReachableViaLocalAreaNetwork;
  const ScopeExit release([&] { freeifaddrs(interfaces); });
  for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next) {
    if ((entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK)) {
      return NetworkReachability::ReachableViaLocalAreaNetwork;
    }
  }
  return NetworkReachability::NotReachable;
}

}  // namespace

// The environment is read at the first call only; later changes to it have no effect.
DeviceSettings& Device::Settings() {
  static DeviceSettings settings{
      .home_directory = Paths::Combine(
          FirstFilled({Variable("XDG_DATA_HOME"), Paths::Combine(Variable("HOME"), ".local/share")}), "lumo"),
      .content_directory = Paths::Combine(ExecutableDirectory(), "content"),
  };
  return settings;
}

bool Device::IsEditor() {
  using enum RuntimePlatform;
  return Platform() == OSXEditor || Platform() == WindowsEditor || Platform() == LinuxEditor;
}

bool Device::IsMobile() {
  return Platform() == RuntimePlatform::Android || Platform() == RuntimePlatform::IPhonePlayer;
}

std::string Device::HomeDirectory() { return Paths::Absolute(Settings().home_directory); }
std::string Device::ContentDirectory() { return Paths::Absolute(Settings().content_directory); }
std::string Device::ExecutableDirectory() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }

const DeviceFacts& Device::Facts() {
  // This reference points into the settings, so it must not be kept beyond an Override that set
  // the facts.
  if (Settings().facts) return *Settings().facts;
  static const DeviceFacts facts = ReadFacts();
  return facts;
}

NetworkReachability Device::Reachability() {
  if (Settings().reachability) return *Settings().reachability;
  // It is asked for in every frame, and listing the interfaces is a round trip to the kernel.
  using Steady = std::chrono::steady_clock;
  // Starts at the clock's epoch, so a thread's first call reads the interfaces. After that its
  // answer may be up to 250 ms old. A value in the settings is returned before this point and so
  // takes effect at once.
  thread_local Steady::time_point stale_at;
  thread_local NetworkReachability last;
  if (Steady::now() >= stale_at) {
    last = ReadReachability();
    stale_at = Steady::now() + std::chrono::milliseconds(250);
  }
  return last;
}

int64_t Device::FreeStorageBytes() {
  return Settings().free_storage_bytes ? *Settings().free_storage_bytes : Files::FreeSpace(HomeDirectory());
}

int64_t Device::AvailableMemoryBytes() { return MemoryFigure("/proc/meminfo", "MemAvailable"); }
int64_t Device::ProcessMemoryBytes() { return MemoryFigure("/proc/self/status", "VmRSS"); }

}  // namespace Engine
