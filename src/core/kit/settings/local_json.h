// Settings kept as one JSON object in a file, or a view of an object nested in those.
//
// Neither a damaged file nor a value of the wrong kind stops the start. The file is set aside and the settings begin
// empty; the value reads as the default, with a warning.
#pragma once

#include <memory>

#include "core/kit/settings/changable_configuration.h"
#include "platform/base/stored_json.h"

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
  // The default, too, for a value that `convert` refuses.
  template <class T>
  T Get(std::string_view key, T default_value, T (*convert)(const Engine::Json& scalar)) const;

  std::shared_ptr<LocalJson> parent_;
  std::string key_;
  std::unique_ptr<Engine::StoredJson> file_;
  std::unique_ptr<Engine::Json> root_;
};

}  // namespace LumoKit
