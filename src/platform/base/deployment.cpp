/*
 * Keeps the settings as one immutable JSON document behind a shared pointer, which Load and
 * Override swap under a mutex. Typed getters go through Find, which walks the dotted key under the
 * same mutex. Hosts are checked each time they are asked for and not when the file is loaded, so a
 * bad one shows itself only on use.
 */
#include "platform/base/deployment.h"

#include <mutex>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

std::mutex settings_mutex;
std::shared_ptr<const Json> settings;

std::shared_ptr<const Json> ParseSettings(std::string_view text, std::string_view source) {
  auto parsed = std::make_shared<const Json>(ParseJson(text, source));
  if (!parsed->is_object()) throw FormatError(Format("{0}: the settings must be a JSON object", source));
  return parsed;
}

// Gives back the former document, which Override keeps for its destructor. Callers parse before
// they call this, so text that fails to parse changes nothing.
std::shared_ptr<const Json> Install(std::shared_ptr<const Json> next) {
  const std::lock_guard lock(settings_mutex);
  return std::exchange(settings, std::move(next));
}

// For "hosts.game" the loop steps into "hosts" and the last step, "game", is read as a T. With no
// settings installed `parent` is null from the start and the result is empty.
template <class T>
std::optional<T> Find(std::string_view key) {
  // Held until the value has been read, because `parent` points into a document that an Install on
  // another thread could release. The mutex is not recursive, so nothing called from here may look
  // up a setting.
  const std::lock_guard lock(settings_mutex);
  const std::vector<std::string> steps = Text::Split(key, ".");
  const Json* parent = settings.get();
  for (size_t step = 0; parent && step + 1 < steps.size(); ++step) parent = FindMember(*parent, steps[step]);
  try {
    return parent ? OptionalMember<T>(*parent, steps.back()) : std::nullopt;
  } catch (const FormatError&) {
    throw FormatError(Format("the deployment setting \"{0}\" has the wrong type", key));
  }
}

std::string CheckedOrigin(std::string_view name, std::string_view value) {
  static const Regex origin(R"((https?)://(\[[0-9a-fA-F:]+\]|[^\s/:@?#\\]+)(:\d+)?(/[^\s?#]*)?)");
  static const Regex loopback(R"(localhost|127(\.\d+){3}|\[::1\])");
  const auto match = origin.MatchWhole(value);
  if (!match) {
    throw FormatError(
        Format("the deployment setting \"hosts.{0}\" is not an origin such as https://example.org", name));
  }
  if (match->Group(1) == "http" && Deployment::Production() && !loopback.MatchWhole(match->Group(2))) {
    throw FormatError(Format("the deployment setting \"hosts.{0}\" must use https in production", name));
  }
  return std::string(Text::TrimEnd(value, "/"));
}

}  // namespace

void Deployment::Load(std::string_view path) { Install(ParseSettings(Files::Read(path), path)); }

std::string Deployment::Host(std::string_view name) { return CheckedOrigin(name, String(Format("hosts.{0}", name))); }

std::optional<std::string> Deployment::TryHost(std::string_view name) {
  const auto value = TryString(Format("hosts.{0}", name));
  if (!value) return std::nullopt;
  return CheckedOrigin(name, *value);
}

std::string Deployment::Secret(std::string_view name) { return String(Format("secrets.{0}", name)); }

std::string Deployment::String(std::string_view key) {
  auto value = TryString(key);
  if (!value) throw MissingKeyError(Format("the deployment setting \"{0}\" is missing", key));
  return *std::move(value);
}

std::optional<std::string> Deployment::TryString(std::string_view key) {
  const auto value = Find<std::string>(key);
  return Text::IsNullOrEmpty(value) ? std::nullopt : value;
}

std::optional<int64_t> Deployment::TryInteger(std::string_view key) { return Find<int64_t>(key); }
bool Deployment::Flag(std::string_view key, bool fallback) { return Find<bool>(key).value_or(fallback); }

// Overrides that overlap must end in the reverse order of their making, since each puts back what
// it found. Settings loaded in the meantime are dropped.
Deployment::Override::Override(std::string_view json) : former_(Install(ParseSettings(json, "settings"))) {}
Deployment::Override::~Override() { Install(std::move(former_)); }

}  // namespace Engine
