/*
 * Asks the native utilities module for device facts and permissions, and carries the facades' log
 * lines to it. Results of Forward are converted on the spot, and some are replaced by a fallback
 * when they are of no use. SdkLog and DeviceCountry work on the shared instance, so their callers
 * need not fetch it.
 */
#include "services/sdk/kq_sdk_utils.h"

#include "platform/base/device.h"
#include "platform/base/text.h"
#include "platform/render/graphics_device.h"
#include "platform/render/screen.h"
#include "services/sdk/kq_settings.h"
#include "services/sdk/sdk_json.h"

namespace brisvanegame {

using namespace Engine;

std::string KQSdkUtils::GetCountry() const { return FromNative<std::string>(Forward("GetCountry", NativeArguments())); }

KQNetworkType KQSdkUtils::GetNetworkType() const {
  const auto type = FromNative<KQNetworkType>(Forward("GetNetworkType", NativeArguments()));
  // A number outside the range from None to WWAN5G is reported as Unknown, so callers need not
  // handle values below or above it.
  const bool known = type >= KQNetworkType::KQNetworkTypeNone && type <= KQNetworkType::KQNetworkTypeWWAN5G;
  return known ? type : KQNetworkType::KQNetworkTypeUnknown;
}

void KQSdkUtils::RequestIDFATrackingAuthorization() { Forward("RequestIDFATrackingAuthorization", NativeArguments()); }

bool KQSdkUtils::CheckSelfPermission(const SdkText& permission) const {
  return FromNative<bool>(Forward("CheckSelfPermission", NativeArguments(permission)));
}

void KQSdkUtils::RequestPermissions(const SdkText& permission) {
  Forward("RequestPermissions", NativeArguments(permission));
}

bool KQSdkUtils::ShouldShowRequestPermissionRationale(const SdkText& permission) const {
  return FromNative<bool>(Forward("ShouldShowRequestPermissionRationale", NativeArguments(permission)));
}

SdkText KQSdkUtils::GetStringResource(const SdkText& key) const {
  // A key that RequireText turns down gives an empty text, and the native side is not asked.
  return RequireText(key, "key") ? FromNative<SdkText>(Forward("GetStringResource", NativeArguments(key))) : "";
}

void KQSdkUtils::QueryDeviceLevel(const SdkText& game_name) {
  // OpenGL ES does not tell the size of the graphics memory.
  const Json graphics = {
      {"name", GraphicsDevice::Name()}, {"vendor", GraphicsDevice::Vendor()}, {"version", GraphicsDevice::Version()}};
  // Gathered anew on each call, so the screen size is that of the moment.
  const Json facts = {{"model", Device::Facts().model},
                      {"screenWidth", Screen::Width()},
                      {"screenHeight", Screen::Height()},
                      {"operatingSystem", Device::Facts().operating_system},
                      {"graphics", graphics}};
  Forward("QueryDeviceLevel", NativeArguments(game_name, facts));
}

void KQSdkUtils::Log(KQLogLevel level, std::string_view tag, std::string_view message) const {
  // Environment() is true in production, so of the four combinations only production with
  // debugEnable off drops the line.
  if (debugEnable || !KQSettings::Environment()) Forward("Log", NativeArguments(level, tag, message));
}

void SdkLog(KQLogLevel level, std::string_view message) { KQSdkUtils::Instance().Log(level, "kq", message); }

std::string DeviceCountry() {
  std::string country = KQSdkUtils::Instance().GetCountry();
  // With the locale "pt_BR" the part after "_" is "BR". The cut to two letters drops what may
  // follow the region, as in "en_US.UTF-8". If nothing is left, the next line falls back to "US".
  if (country.empty()) country = Text::Left(Text::SplitOnce(Device::Facts().locale, "_").second, 2);
  return country.empty() ? "US" : country;
}

}  // namespace brisvanegame
