// The key-value store: small values that outlive the process, in a file that only its owner can read.
// Changes stay in memory until Save. A value read as another type than it was stored with gives the fallback.
// Programs that share the file keep each other's values, and see them from their next Save on.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "platform/base/ordered_map.h"
#include "platform/base/stored_json.h"

namespace Engine {

class Preferences {
 public:
  // The store in the home directory.
  Preferences();
  // A damaged file is set aside with a warning, and the store starts empty.
  explicit Preferences(std::string path);

  int32_t GetInt(std::string_view key, int32_t fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetString(std::string_view key, std::string_view fallback = {}) const;
  bool HasKey(std::string_view key) const { return values_.contains(key); }

  void SetInt(std::string_view key, int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  // Any bytes will do.
  void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
  void DeleteKey(std::string_view key);
  void DeleteAll();

  // Writes the file if anything has changed. Raises IoError.
  void Save();

 private:
  using Value = std::variant<int32_t, float, std::string>;
  using Values = OrderedMap<std::string, Value>;

  static Values Read(const Json& document);
  static Json Write(const Values& values);
  void Set(std::string_view key, Value value);

  StoredJson file_;
  Values values_;
  bool changed_ = false;
};

}  // namespace Engine
