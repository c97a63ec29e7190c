// The record behind "cache_remote_config.json": the last platform configuration, and the parameters to ask with. A file
// that cannot be read or written is a diagnostic, never an error: the record goes on in memory.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Supports {

class RemoteConfigState {
 public:
  using OptionalText = std::optional<std::string>;

  RemoteConfigState() { Load(); }

  const OptionalText& AppVersion() const { return app_version_; }
  const OptionalText& PlatformConfigData() const { return data_; }
  const OptionalText& PlatformConfigMd5() const { return hash_; }
  // Unix seconds; 0 for a text from an earlier launch.
  int64_t PlatformConfigTime() const { return time_; }

  // Stores and saves a text that differs from the one in force. The same text keeps its time.
  void UpdatePlatformConfig(const std::string& text);
  // Stores and saves them with the device's facts added. False when they equal what is stored, those facts included.
  bool UpdateParameters(const OptionalText& parameters);
  // For anything but a JSON object, the result has only the application's version.
  static std::string InjectParameters(std::string_view text);

  OptionalText UserId;
  OptionalText Parameters;

 private:
  void Reset();
  void Load();
  void Save();

  OptionalText app_version_;
  OptionalText data_;
  OptionalText hash_;
  int64_t time_ = 0;
  bool save_failure_reported_ = false;
};

}  // namespace Supports
