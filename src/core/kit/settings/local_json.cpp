#include "core/kit/settings/local_json.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/base/checked.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"

using namespace Engine;

namespace LumoKit {
namespace {

[[noreturn]] void ThrowNotA(std::string_view key, std::string_view expected) {
  throw FormatError(Format("The local setting \"{0}\" is not {1}", key, expected));
}

template <class T>
T Require(std::optional<T> converted, std::string_view key, std::string_view expected) {
  if (!converted) ThrowNotA(key, expected);
  return *converted;
}

std::string TextOf(const Json& scalar) {
  if (scalar.is_boolean()) return ToText(scalar.get<bool>());
  return scalar.is_string() ? scalar.get<std::string>() : DumpJson(scalar);
}

Json ReadSettings(const std::string& path) {
  try {
    if (!Files::Exists(path)) return Json::object();
    if (auto parsed = TryParseJson(Files::ReadText(path)); parsed && parsed->is_object()) return std::move(*parsed);
    Files::Move(path, path + ".broken");
    LumoLog::WarningFormat("{0} is not a JSON object, and was set aside as {0}.broken", path);
  } catch (const IoError& error) {
    LumoLog::Warning("The local settings start empty: " + error.Message());
  }
  return Json::object();
}

}  // namespace

LocalJson::LocalJson(std::string json_path)
    : path_(std::move(json_path)), root_(std::make_unique<Json>(ReadSettings(path_))) {}

LocalJson::LocalJson(std::shared_ptr<LocalJson> parent, std::string key)
    : parent_(std::move(parent)), key_(std::move(key)) {
  if (!parent_) ThrowNullReference("the parent settings");
  // Reading and saving recurse, and a deeper file could not be read again.
  int depth = 1;
  for (const LocalJson* above = parent_.get(); above; above = above->parent_.get()) ++depth;
  if (depth > kMaxJsonDepth) throw ArgumentError(Format("Settings cannot be nested more than {0} deep", kMaxJsonDepth));
}

LocalJson::~LocalJson() = default;

Json& LocalJson::Content() const {
  if (root_) return *root_;
  Json& nested = parent_->Content()[key_];
  if (nested.is_null()) nested = Json::object();
  if (!nested.is_object()) ThrowNotA(key_, "an object");
  return nested;
}

const Json* LocalJson::FindScalar(std::string_view key) const {
  const Json* value = FindMember(Content(), key);
  if (value && value->is_structured()) ThrowNotA(key, "a single value");
  return value;
}

bool LocalJson::GetBool(std::string_view key, bool default_value) const {
  const Json* value = FindScalar(key);
  if (!value) return default_value;
  return value->is_number() ? *value != 0 : Require(TryParseBool(TextOf(*value)), key, "a boolean");
}

int32_t LocalJson::GetInt(std::string_view key, int32_t default_value) const {
  const Json* value = FindScalar(key);
  if (!value) return default_value;
  if (value->is_number()) return Narrow<int32_t>(ToInt<int64_t>(RoundHalfToEven(value->get<double>())));
  return Require(TryParse<int32_t>(TextOf(*value)), key, "an integer");
}

float LocalJson::GetFloat(std::string_view key, float default_value) const {
  const Json* value = FindScalar(key);
  return value ? Require(TryParse<float>(TextOf(*value)), key, "a number") : default_value;
}

LocalJson::OptionalText LocalJson::GetString(std::string_view key, OptionalText default_value) const {
  if (const Json* value = FindScalar(key)) return TextOf(*value);
  return HasKey(key) ? std::nullopt : default_value;
}

void LocalJson::SetBool(std::string_view key, bool value) { Content()[std::string(key)] = value; }
void LocalJson::SetInt(std::string_view key, int32_t value) { Content()[std::string(key)] = value; }
void LocalJson::SetFloat(std::string_view key, float value) { Content()[std::string(key)] = JsonFloat(value); }

void LocalJson::SetString(std::string_view key, OptionalText value) {
  Content()[std::string(key)] = value ? Json(*value) : Json();
}

bool LocalJson::HasKey(std::string_view key) const { return Content().contains(std::string(key)); }

void LocalJson::Load() {
  if (root_) *root_ = ReadSettings(path_);
}

void LocalJson::Save() { root_ ? Files::Write(path_, DumpJson(*root_, 2)) : parent_->Save(); }

}  // namespace LumoKit
