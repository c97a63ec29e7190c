/*
 * Keeps the last platform configuration and the request parameters in memory and mirrors them to a
 * JSON file. Construction loads the file over a set of defaults; after that, both update methods
 * change the fields and write the whole record again. Parameters pass through InjectParameters at
 * load and at update, so the application's version in them is that of this run. UserId and
 * Parameters are public, and a direct change reaches the file only with the next Save.
 */
#include "services/models/remote_config_state.h"

#include "core/kit/logging/lumo_log.h"
#include "core/kit/quasi/crypto_utility.h"
#include "core/kit/settings/applet.h"
#include "platform/base/clock.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/scene/application.h"
#include "platform/scene/preference_store.h"
#include "services/support.h"
#include "services/writable_root.h"

namespace Supports {

using namespace Engine;

namespace {

// 1 May 2026, UTC: stands for the registration of those who played before it was recorded.
constexpr int64_t kReturningPlayerRegistration = 1'777'593'600;

std::string CachePath() { return Paths::Combine(WritableRoot(), "cache_remote_config.json"); }

std::string RegistrationTime() {
  const bool is_new = !SharedPreferences().HasKey("dc_start_lv");
  const int64_t time = is_new ? Clock::UnixSeconds() : kReturningPlayerRegistration;
  LumoKit::LumoLog::DebugFormat("LaunchLog ovk/rtconf/> register_ts={0} isNewUser={1}", time, is_new);
  return ToText(time);
}

}  // namespace

void RemoteConfigState::UpdatePlatformConfig(const std::string& text) {
  // The hash alone would not do: it takes every character outside ASCII for the same one.
  const OptionalText hash = LumoKit::Quasi::CryptoUtility::MD5String(text);
  if (hash == hash_ && text == data_) return;
  data_ = text;
  hash_ = hash;
  time_ = Clock::UnixSeconds();
  Save();
}

bool RemoteConfigState::UpdateParameters(const OptionalText& parameters) {
  if (parameters == Parameters) return false;
  Parameters = InjectParameters(parameters.value_or(""));
  Save();
  return true;
}

std::string RemoteConfigState::InjectParameters(std::string_view text) {
  Json parameters = TryParseJson(text).value_or(nullptr);
  // Text that does not parse ends here too, as null. Doubled braces are literal ones in Format, so
  // version 1.2 gives {"app_version": "1.2"}.
  if (!parameters.is_object()) return Format(R"({{"app_version": {0}}})", DumpJson(Application::Version()));
  parameters["app_version"] = Application::Version();
  parameters["os"] = Match3::Applet::Platform();
  parameters["os_version"] = Device::Facts().operating_system;
  parameters["device_model"] = Device::Facts().model;
  parameters["device_name"] = Device::Facts().name;
  // A time already there is kept. After Load it is the one an earlier launch saved, whereas
  // RegistrationTime would give a new player the present time again.
  if (!parameters.contains("register_ts")) parameters["register_ts"] = RegistrationTime();
  return DumpJson(parameters);
}

void RemoteConfigState::Reset() {
  app_version_ = Application::Version();
  UserId = data_ = hash_ = std::nullopt;
  Parameters = InjectParameters("{}");
  time_ = 0;
}

void RemoteConfigState::Load() {
  Reset();
  try {
    if (!Files::Exists(CachePath())) return;
    const Json stored = ParseJson(Files::ReadText(CachePath()), CachePath());
    if (!stored.is_object()) throw FormatError(CachePath() + " holds no JSON object");
    // Save writes a missing field as empty text, so empty text is skipped here and the value from
    // Reset stands.
    const auto read = [&](std::string_view name, OptionalText& field) {
      if (OptionalText text = OptionalMember<std::string>(stored, name); text && !text->empty()) field = text;
    };
    read("appVer", app_version_);
    read("userId", UserId);
    read("parameters", Parameters);
    read("pltcData", data_);
    read("pltcHash", hash_);
    // Reset filled Parameters, and read puts in only text that is not empty, so there is a value
    // to dereference.
    Parameters = InjectParameters(*Parameters);
  } catch (const Error&) {
    // An error part way can leave some fields from the file and others not, so the whole record
    // goes back to the defaults.
    Reset();
    Support::ReportDiagnostic("platform-cache-load", "Using default config", std::current_exception());
  }
}

void RemoteConfigState::Save() {
  try {
    Files::Write(CachePath(), DumpJson({{"appVer", app_version_.value_or("")},
                                        {"userId", UserId.value_or("")},
                                        {"parameters", Parameters.value_or("")},
                                        {"pltcData", data_.value_or("")},
                                        {"pltcHash", hash_.value_or("")},
                                        {"pltcTime", time_}}));
    save_failure_reported_ = false;
  } catch (const Error&) {
    // One diagnostic for each run of failures: of fail, fail, success, fail, the first and the
    // last are reported.
    if (std::exchange(save_failure_reported_, true)) return;
    Support::ReportDiagnostic("platform-cache-save", "Using in-memory config", std::current_exception());
  }
}

}  // namespace Supports
