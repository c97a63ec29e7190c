// Device facts, permissions and the SDK's own log.

#include "platform/base/clock.h"
#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/render/screen.h"
#include "platform/scene/application.h"
#include "platform/vendor/sdk/local_backend.h"

namespace Engine {
namespace {

using Call = const SdkCall&;

constexpr int kNoNetwork = 0, kWifi = 1, kMobileNetwork = 4;
constexpr int kTrackingDenied = 3;
constexpr int kCameraRestricted = 1;
constexpr int kThermalUnknown = 0;

// Of a locale such as "en_US".
std::string Language() { return std::string(Text::SplitOnce(Device::Facts().locale, "_").first); }
// Only the two characters after the underscore count, so an encoding that follows is dropped:
// "en_US.UTF-8" gives "US".
std::string Country() { return std::string(Text::Left(Text::SplitOnce(Device::Facts().locale, "_").second, 2)); }

int NetworkType() {
  if (Device::Reachability() == NetworkReachability::NotReachable) return kNoNetwork;
  // A connection that is not a local network counts as mobile.
  return Device::Reachability() == NetworkReachability::ReachableViaLocalAreaNetwork ? kWifi : kMobileNetwork;
}

// From 1, the weakest, to 3.
int DeviceLevel() {
  const DeviceFacts& facts = Device::Facts();
  // One shortage is enough: 16000 megabytes with 2 processors is still level 1. With 4 processors
  // or more, 4000 megabytes give 2, and 6000 or more give 3.
  if (facts.memory_megabytes < 3000 || facts.processor_count < 4) return 1;
  return facts.memory_megabytes < 6000 ? 2 : 3;
}

// A headroom of 1 is where a device begins to throttle severely.
int ThermalStateOf(Call call) {
  // The comparison is negated so that NaN is turned away too, along with zero, negative numbers
  // and arguments that are not numbers.
  if (!call[0].is_number() || !(call[0].get<double>() > 0)) return kThermalUnknown;
  int state = 1;
  // Each limit that is reached adds one to the state: 0.5 gives 1, 0.9 gives 2, 0.95 gives 3 and
  // 1.2 gives 4.
  for (const double limit : {0.85, 0.95, 1.0}) state += call[0].get<double>() >= limit;
  return state;
}

void WriteLog(Call call) {
  // 0 is an error, 1 a warning and any other number a plain message. An absent level reads as 0,
  // so it is logged as an error.
  const LogType type = call.Integer(0) == 0 ? LogType::Error : call.Integer(0) == 1 ? LogType::Warning : LogType::Log;
  // The second argument goes before the third: "Net" and "lost" make "Net/> lost".
  Log::Write(type, Format("{0}/> {1}", call.Text(1), call.Text(2)));
}

// The facts are read inside the handlers, at each call and not when the operations are declared,
// so a change of window size or network shows in the next answer. FetchCountryCode and
// FetchRegionInfo share one callback and give it the same country.
void AddDeviceFacts(LocalModule& utilities) {
  // The types of the results are part of the contract: memory and display sizes go out as text,
  // network type and free disk space as numbers. Memory is in megabytes; the shift by 20 turns
  // 3221225472 available bytes into "3072". The system's name and version are the two sides of the
  // first space, and a square screen counts as portrait.
  utilities.Query("GetTotalMemory", [](Call) { return ToText(Device::Facts().memory_megabytes); })
      .Query("GetAvailableMemory", [](Call) { return ToText(Device::AvailableMemoryBytes() >> 20); })
      .Query("GetDeviceName", [](Call) { return Device::Facts().name; })
      .Query("GetDeviceType", [](Call) { return Device::Facts().model; })
      .Query("GetOsName", [](Call) { return Text::SplitOnce(Device::Facts().operating_system, " ").first; })
      .Query("GetOsVersion", [](Call) { return Text::SplitOnce(Device::Facts().operating_system, " ").second; })
      .Query("GetLanguage", [](Call) { return Language(); })
      .Query("GetCountry", [](Call) { return Country(); })
      .Query("GetCurrentTimeZone", [](Call) { return Clock::Now().ToString("zzz"); })
      .Query("GetScreenSize", [](Call) { return Format("{0}x{1}", Screen::Width(), Screen::Height()); })
      .Query("GetScreenOrientation", [](Call) { return Screen::Width() > Screen::Height() ? "landscape" : "portrait"; })
      .Query("GetScreenDensity", [](Call) { return ToText(Screen::Dpi()); })
      .Query("GetDisplayWidth", [](Call) { return ToText(Screen::Width()); })
      .Query("GetDisplayHeight", [](Call) { return ToText(Screen::Height()); })
      .Query("GetNetworkType", [](Call) { return NetworkType(); })
      .Query("GetFreeDiskSpaceBytes", [](Call) { return Files::FreeSpace(Device::HomeDirectory()); })
      .Query("GetSeID", [](Call) { return Device::Facts().unique_id; })
      .Query("RequestThermalHeadroomStatus", ThermalStateOf)
      .Command("FetchCountryCode", [](Call c) { c.Answer("OnFetchCountryCodeResult", Country()); })
      .Command("FetchRegionInfo", [](Call c) { c.Answer("OnFetchCountryCodeResult", Country()); })
      .Command("QueryDeviceLevel",
               [](Call c) { c.Answer("OnQueryDeviceLevelSuccess", DumpJson({{"level", DeviceLevel()}})); });
}

// A desk has mains power, and no sensors, advertising identifiers, camera, gallery or store.
void AddMissingHardware(LocalModule& utilities) {
  // A state that can be both read and requested must give matching answers. Tracking is
  // kTrackingDenied by either way, and a request for the camera answers false, in line with the
  // restricted status that the query gives.
  utilities.Facts({"GetAcc", "GetSubChannelId", "GetIDFA", "GetIDFV", "GetGAID", "GetAndroidID", "FetchClientIP"}, "")
      .Facts({"HasIDFA", "IsAppInstalled"}, false)
      .Facts({"GetBatteryLevel"}, 1.0)
      .Facts({"GetBatteryStateCharging"}, true)
      .Facts({"GetPLayAudioType"}, 0)
      .Facts({"getCurrentThermalStatus"}, kThermalUnknown)
      .Facts({"requestThermalHeadroom"}, 0.0)
      .Facts({"GetIDFATrackingAuthorization"}, kTrackingDenied)
      .Facts({"GetIosCameraAuthorizationStatus"}, kCameraRestricted)
      .Command("RequestIDFATrackingAuthorization",
               [](Call c) { c.Answer("OnRequestIDFATrackingAuthorization", kTrackingDenied); })
      .Command("RequestIosCameraAuthorization",
               [](Call c) { c.Answer("OnRequestIosCameraAuthorizationResult", false); })
      .Unavailable({"launchPick", "launchCamera"}, "clipPhotoPathFailed")
      .Unavailable({"compressedPicture"}, "compressedPictureResult")
      .Unavailable({"showPicture"}, "showPictureCallback")
      .Unavailable({"openGallery"}, "openGalleryCallback")
      .Recorded({"addThermalStateChangeObserver", "setCropParam", "OpenSystemSettingsHome", "OpenSystemSettingsStorage",
                 "OpenSystemSettingsApp", "ShowWebView", "hideBottomUIMenu", "GotoApplicationStore",
                 "SetLaunchRequestTimeout", "SetPassportRequestTimeout", "SendBroadcastAction"});
}

// A permission is granted when its name is a member of the state's "permissions"; the value beside
// it is not looked at. A name that was never requested is therefore not granted.
void AddPermissions(LocalModule& utilities) {
  utilities
      .Query("CheckSelfPermission",
             [](Call c) { return c.backend.State().value("permissions", Json::object()).contains(c.Text(0)); })
      .Command("RequestPermissions",
               [](Call c) {
                 // Each request concerns one permission, the first argument, and is granted
                 // without asking anybody.
                 c.Answer("OnRequestPermissionResult", Json::object({{c.Text(0), true}}));
                 // Remember keeps the grant for this run even if it cannot be saved, so
                 // CheckSelfPermission does not contradict the answer just given.
                 c.backend.Remember([&](Json& state) { state["permissions"][c.Text(0)] = true; });
               })
      // It is due only after a refusal.
      .Facts({"ShouldShowRequestPermissionRationale"}, false);
}

// Brightness and parameters are kept in memory and are gone at the next run, while StoreValue
// writes to the state and lasts.
void AddSettings(LocalModule& utilities) {
  // The brightness is only noted and read back, and the screen itself is not changed. It reads as
  // 1.0 until something is set.
  utilities.Query("GetBrightness", [](Call c) { return c.backend.memory.value("brightness", Json(1.0)); })
      .Command("SetBrightness", [](Call c) { c.backend.memory["brightness"] = c[0]; })
      .Command("setConfigParams", [](Call c) { c.backend.memory["params"][c.Text(0)] = c.Text(1); })
      .Query("getMetaData",
             [](Call c) {
               // A parameter set in this run through setConfigParams wins over the deployment's
               // value, which is looked up under "sdk.metaData." and the name. With neither, the
               // result is empty.
               return OptionalMember<std::string>(c.backend.memory["params"], c.Text(0))
                   .value_or(Deployment::TryString("sdk.metaData." + c.Text(0)).value_or(""));
             })
      .Query("GetStringResource", [](Call c) { return Deployment::TryString("sdk.strings." + c.Text(0)).value_or(""); })
      .Command("StoreValue",
               [](Call c) { c.backend.Change([&](Json& state) { state["values"][c.Text(0)] = c.Text(1); }); });
}

}  // namespace

void AddUtilitiesModule(LocalBackend& backend) {
  // The groups below take this one object by reference and add their operations to the same
  // module.
  LocalModule utilities(backend, SdkModule::Utilities);
  AddDeviceFacts(utilities);
  AddMissingHardware(utilities);
  AddPermissions(utilities);
  AddSettings(utilities);
  utilities.Command("Log", WriteLog).Command("ExitGame", [](Call) { Application::Quit(); });
}

}  // namespace Engine
