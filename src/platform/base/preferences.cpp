// The file is a JSON object whose members look like "volume": {"float": "0.5"}. Numbers are kept as text and strings
// that are not UTF-8 in Base64, so that every value comes back exactly.
#include "platform/base/preferences.h"

#include "platform/base/device.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

// The overload chosen here fixes the tag under which a value is stored, and Read must know each of
// these tags.
Json Tagged(int32_t value) { return {{"int", ToText(value)}}; }
Json Tagged(float value) { return {{"float", ToText(value)}}; }
Json Tagged(const std::string& value) {
  if (Text::IsValidUtf8(value)) return {{"string", value}};
  return {{"bytes", Text::ToBase64(value)}};
}

}  // namespace

Preferences::Preferences() : Preferences(Paths::Combine(Device::HomeDirectory(), "preferences.json")) {}

Preferences::Preferences(std::string path)
    : file_(std::move(path),
            {.owner_only = true, .indent = 2, .form = [](const Json& document) { return Write(Read(document)); }}) {
  file_.Load([this](const Json& document) { values_ = Read(document); });
}

Preferences::Values Preferences::Read(const Json& document) {
  Values values;
  for (const auto& [escaped_key, tagged] : document.items()) {
    // The entry is made before its tag is looked at. Two escaped keys that decode to the same text
    // share one entry, and the later value wins.
    Value& value = values[Text::PercentDecode(escaped_key)];
    if (const auto whole = OptionalMember<std::string>(tagged, "int")) {
      // Parse raises an error for text that is no number or does not fit, which ends the whole
      // Read and not just this member.
      value = Parse<int32_t>(*whole);
    } else if (const auto real = OptionalMember<std::string>(tagged, "float")) {
      value = Parse<float>(*real);
    } else if (const auto bytes = OptionalMember<std::string>(tagged, "bytes")) {
      value = Text::FromBase64(*bytes);
    } else {
      value = RequiredMember<std::string>(tagged, "string");
    }
  }
  return values;
}

Json Preferences::Write(const Values& values) {
  Json document = Json::object();
  for (const auto& [key, value] : values) {
    // Read undoes this escaping with PercentDecode, so the two must change together. visit picks
    // the Tagged overload by the type held now.
    document[Text::PercentEncode(key, " :/")] = std::visit([](const auto& held) { return Tagged(held); }, value);
  }
  return document;
}

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) const {
  // get_if gives null both for a null pointer and for another held type, so a missing key and a
  // mismatched one end in the same fallback.
  const auto* value = std::get_if<int32_t>(values_.TryGet(key));
  return value ? *value : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
  const auto* value = std::get_if<float>(values_.TryGet(key));
  return value ? *value : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) const {
  const auto* value = std::get_if<std::string>(values_.TryGet(key));
  return value ? *value : std::string(fallback);
}

void Preferences::Set(std::string_view key, Value value) {
  // An equal value leaves `changed_` alone and spares a write. Variants compare by type first, so
  // the float 1 over the integer 1 does count as a change.
  if (const Value* former = values_.TryGet(key); former && *former == value) return;
  values_.insert_or_assign(key, std::move(value));
  changed_ = true;
}

// The |= keeps an earlier unsaved change marked when this key was not there.
void Preferences::DeleteKey(std::string_view key) { changed_ |= values_.erase(key) > 0; }

void Preferences::DeleteAll() {
  changed_ |= !values_.empty();
  values_.clear();
}

void Preferences::Save() {
  if (!changed_) return;
  Json document = Write(values_);
  // The callback replaces the values in memory with those of the merged document.
  file_.Save(document, [this](const Json& merged) { values_ = Read(merged); });
  // Reached only if Save did not throw; after a failure the changes stay marked, and the next call
  // tries again.
  changed_ = false;
}

}  // namespace Engine
