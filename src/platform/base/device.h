// The machine that the host runs on, and the host's places on it. The settings are changed on the main thread, before
// other threads read them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/base/enum_names.h"

namespace Engine {

enum class RuntimePlatform {
  OSXEditor,
  OSXPlayer,
  WindowsPlayer,
  WindowsEditor,
  IPhonePlayer,
  Android,
  LinuxPlayer,
  LinuxEditor,
  WebGLPlayer,
};
LUMO_ENUM_NAMES(RuntimePlatform, OSXEditor, OSXPlayer, WindowsPlayer, WindowsEditor, IPhonePlayer, Android, LinuxPlayer,
                LinuxEditor, WebGLPlayer)

enum class NetworkReachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };
LUMO_ENUM_NAMES(NetworkReachability, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)

struct DeviceFacts {
  std::string unique_id;  // 32 hexadecimal digits, from which the machine's own id cannot be worked out.
  std::string name;
  std::string model;
  std::string operating_system;
  std::string processor;
  std::string locale;  // Such as "en_US".
  int32_t processor_count = 0;
  int32_t memory_megabytes = 0;
};

struct DeviceSettings {
  RuntimePlatform platform = RuntimePlatform::LinuxPlayer;
  std::string home_directory;     // The one writable folder.
  std::string content_directory;  // The packed content that ships with the program.
  // When set, these stand in for what the system reports.
  std::optional<DeviceFacts> facts;
  std::optional<NetworkReachability> reachability;
  std::optional<int64_t> free_storage_bytes;
};

class Device {
 public:
  // At first the home is "lumo" in the user's data folder, and the content is "content" beside the program.
  static DeviceSettings& Settings();

  static RuntimePlatform Platform() { return Settings().platform; }
  static bool IsEditor();
  static bool IsMobile();
  // Absolute, with no final slash.
  static std::string HomeDirectory();
  static std::string ContentDirectory();
  static std::string ExecutableDirectory();

  static const DeviceFacts& Facts();
  // Any running network interface counts, loopback included: the servers may be on this machine.
  static NetworkReachability Reachability();
  // On the disk that holds the home directory.
  static int64_t FreeStorageBytes();
  static int64_t AvailableMemoryBytes();
  static int64_t ProcessMemoryBytes();

  // Puts the settings back as they were when it was made.
  class Override {
   public:
    Override() = default;
    Override(const Override&) = delete;
    Override& operator=(const Override&) = delete;
    ~Override() { Settings() = std::move(former_); }

    DeviceSettings* operator->() const { return &Settings(); }

   private:
    DeviceSettings former_ = Settings();
  };
};

}  // namespace Engine
