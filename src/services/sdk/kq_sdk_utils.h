// The platform SDK's device utilities, and its log.
#pragma once

#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

class KQSdkUtils final : public Facade<KQSdkUtils, Engine::SdkModule::Utilities> {
 public:
  using IUtilDelegate = ISdkDelegate;

  std::shared_ptr<IUtilDelegate> UtilDelegate() const { return CurrentDelegate(); }
  void SetUtilDelegate(std::shared_ptr<IUtilDelegate> delegate) { KeepDelegate(std::move(delegate)); }

  // Two letters; it may be empty.
  std::string GetCountry() const;
  KQNetworkType GetNetworkType() const;
  // Answers OnRequestIDFATrackingAuthorization.
  void RequestIDFATrackingAuthorization();
  bool CheckSelfPermission(const SdkText& permission) const;
  // Answers OnRequestPermissionResult.
  void RequestPermissions(const SdkText& permission);
  bool ShouldShowRequestPermissionRationale(const SdkText& permission) const;
  SdkText GetStringResource(const SdkText& key) const;
  // Answers OnQueryDeviceLevelSuccess or OnQueryDeviceLevelFail.
  void QueryDeviceLevel(const SdkText& game_name);

  // Silent in the production environment, unless debugEnable is set.
  void Log(KQLogLevel level, std::string_view tag, std::string_view message) const;

  bool debugEnable = false;
};

// A line of the SDK's log with the facades' own tag.
void SdkLog(KQLogLevel level, std::string_view message);

// The SDK's country code, or else that of the device's region, or else "US".
std::string DeviceCountry();

}  // namespace brisvanegame
