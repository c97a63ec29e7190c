// Settings kept as one JSON object in a file, or a view of an object nested in those.
//
// A file that cannot be read never stops the start: the settings begin empty, and a malformed file is set aside with
// ".broken" added to its name, so that the next Save does not destroy it.
#pragma once

#include <memory>

#include "core/kit/settings/changable_configuration.h"
#include "platform/base/json_fwd.h"

namespace LumoKit {

class LocalJson final : public IChangableConfiguration {
 public:
  // Loads the file at once.
  explicit LocalJson(std::string json_path);
  // The object under `key`, made when it is absent. It has no file: Load does nothing, and Save writes the root's.
  LocalJson(std::shared_ptr<LocalJson> parent, std::string key);
  ~LocalJson() override;

  bool GetBool(std::string_view key, bool default_value) const override;
  void SetBool(std::string_view key, bool value) override;
  int32_t GetInt(std::string_view key, int32_t default_value) const override;
  void SetInt(std::string_view key, int32_t value) override;
  float GetFloat(std::string_view key, float default_value) const override;
  void SetFloat(std::string_view key, float value) override;
  OptionalText GetString(std::string_view key, OptionalText default_value) const override;
  void SetString(std::string_view key, OptionalText value) override;
  bool HasKey(std::string_view key) const override;
  void Load() override;
  void Save() override;

 private:
  // Looked up on each use, since loading the root replaces all that is in it.
  Engine::Json& Content() const;
  // Null when the key is absent or null.
  const Engine::Json* FindScalar(std::string_view key) const;

  std::shared_ptr<LocalJson> parent_;
  std::string key_;
  std::string path_;
  std::unique_ptr<Engine::Json> root_;
};

}  // namespace LumoKit
