// Settings by key. A getter gives its default for an absent key, and, with a warning in the log, for a value that
// cannot be read as the type asked for. Changes stay in memory until Save.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace LumoKit {

class IChangableConfiguration {
 public:
  using OptionalText = std::optional<std::string>;

  virtual ~IChangableConfiguration() = default;

  virtual bool GetBool(std::string_view key, bool default_value) const = 0;
  virtual void SetBool(std::string_view key, bool value) = 0;
  virtual int32_t GetInt(std::string_view key, int32_t default_value) const = 0;
  virtual void SetInt(std::string_view key, int32_t value) = 0;
  virtual float GetFloat(std::string_view key, float default_value) const = 0;
  virtual void SetFloat(std::string_view key, float value) = 0;
  virtual OptionalText GetString(std::string_view key, OptionalText default_value) const = 0;
  virtual void SetString(std::string_view key, OptionalText value) = 0;
  virtual bool HasKey(std::string_view key) const = 0;
  virtual void Load() = 0;
  virtual void Save() = 0;
};

}  // namespace LumoKit
