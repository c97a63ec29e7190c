/*
 * Reads and writes single values in one JSON tree that the root owns and its nested views share.
 * Getters go through Get, which finds the key in Content and hands the scalar to a converter;
 * setters write straight into Content. Changes stay in memory until Save, which climbs the parents
 * to the root's file.
 */
#include "core/kit/settings/local_json.h"

#include "platform/base/checked.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"

using namespace Engine;

namespace LumoKit {
namespace {

// Get turns this FormatError into a warning and the default, so a converter refuses a value by
// throwing.
template <class T>
T Require(std::optional<T> converted, std::string_view expected) {
  if (!converted) throw FormatError(Format("it is not {0}", expected));
  return *converted;
}

std::string TextOf(const Json& scalar) {
  if (scalar.is_boolean()) return ToText(scalar.get<bool>());
  return scalar.is_string() ? scalar.get<std::string>() : DumpJson(scalar);
}

bool BoolOf(const Json& scalar) {
  return scalar.is_number() ? scalar != 0 : Require(TryParseBool(TextOf(scalar)), "a boolean");
}

int32_t IntOf(const Json& scalar) {
  if (scalar.is_boolean()) return scalar.get<bool>();
  // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
  if (scalar.is_number()) return Narrow<int32_t>(ToInt<int64_t>(RoundHalfToEven(scalar.get<double>())));
  return Require(TryParse<int32_t>(TextOf(scalar)), "an integer");
}

float FloatOf(const Json& scalar) {
  // A number is written out and parsed back, so plain and quoted numbers take one path.
  return scalar.is_boolean() ? scalar.get<bool>() : Require(TryParse<float>(TextOf(scalar)), "a number");
}

}  // namespace

LocalJson::LocalJson(std::string json_path)
    : file_(std::make_unique<StoredJson>(std::move(json_path),
                                         StoredJson::Options{.indent = 2, .levels = kMaxJsonDepth})),
      root_(std::make_unique<Json>()) {
  Load();
}

LocalJson::LocalJson(std::shared_ptr<LocalJson> parent, std::string key)
    : parent_(std::move(parent)), key_(std::move(key)) {
  if (!parent_) ThrowNullReference("the parent settings");
  // Reading and saving recurse, and a deeper file could not be read again.
  int depth = 1;
  // Counts this object and its ancestors: 2 for a view directly under the root.
  for (const LocalJson* above = parent_.get(); above; above = above->parent_.get()) ++depth;
  if (depth > kMaxJsonDepth) throw ArgumentError(Format("Settings cannot be nested more than {0} deep", kMaxJsonDepth));
}

LocalJson::~LocalJson() = default;

Json& LocalJson::Content() const {
  if (root_) return *root_;
  // Indexing adds a null for an absent key, and the next line makes it an object. So even a getter
  // can leave an empty object behind, which Save then writes.
  Json& nested = parent_->Content()[key_];
  if (nested.is_null()) nested = Json::object();
  if (!nested.is_object()) throw FormatError(Format("\"{0}\" is not an object", key_));
  return nested;
}

template <class T>
T LocalJson::Get(std::string_view key, T default_value, T (*convert)(const Json& scalar)) const {
  try {
    // Inside the try, since Content throws when a view's key holds something other than an object.
    const Json& content = Content();
    const auto value = content.find(key);
    if (value == content.end()) return default_value;
    if (value->is_structured()) throw FormatError("it is not a single value");
    return convert(*value);
  } catch (const Error& error) {
    Log::Warning(Format("The local setting \"{0}\" is ignored: {1}", key, error));
    return default_value;
  }
}

bool LocalJson::GetBool(std::string_view key, bool default_value) const { return Get(key, default_value, BoolOf); }
int32_t LocalJson::GetInt(std::string_view key, int32_t default_value) const { return Get(key, default_value, IntOf); }
float LocalJson::GetFloat(std::string_view key, float default_value) const { return Get(key, default_value, FloatOf); }

LocalJson::OptionalText LocalJson::GetString(std::string_view key, OptionalText default_value) const {
  return Get<OptionalText>(key, std::move(default_value), [](const Json& scalar) {
    // A stored null is a value of its own: it reads as no text, not as the default.
    return scalar.is_null() ? std::nullopt : OptionalText(TextOf(scalar));
  });
}

void LocalJson::SetBool(std::string_view key, bool value) { Content()[std::string(key)] = value; }
void LocalJson::SetInt(std::string_view key, int32_t value) { Content()[std::string(key)] = value; }
void LocalJson::SetFloat(std::string_view key, float value) { Content()[std::string(key)] = JsonFloat(value); }

void LocalJson::SetString(std::string_view key, OptionalText value) {
  // No text becomes a null, so the key stays present.
  Content()[std::string(key)] = value ? Json(*value) : Json();
}

bool LocalJson::HasKey(std::string_view key) const { return Content().contains(std::string(key)); }

void LocalJson::Load() {
  if (!root_) return;
  *root_ = Json::object();
  // The root is emptied beforehand, so no old settings remain if the callback does not run.
  file_->Load([this](const Json& document) { *root_ = document; });
}

void LocalJson::Save() { root_ ? file_->Save(*root_) : parent_->Save(); }

}  // namespace LumoKit
