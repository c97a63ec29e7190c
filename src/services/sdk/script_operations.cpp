// The operations of the platform SDK that only scripts call. Each checks its arguments' types, hands them to the native
// operation unchanged, and gives back its result.

#include "platform/base/text.h"
#include "platform/reflect/describe.h"
#include "services/sdk/kq_account.h"
#include "services/sdk/kq_help.h"
#include "services/sdk/kq_script_modules.h"
#include "services/sdk/kq_sdk.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/sdk_json.h"
#include "services/sdk/sdk_types.h"

namespace brisvanegame {

using namespace Engine;

namespace {

struct Operation {
  char name[48];
  char required[24] = "";  // The names of the first arguments, if they must not be empty.
  char native[32] = "";    // If it differs from `name`.
  bool logged = false;
};

// Null, and nothing is sent, when a required argument is missing.
Json Send(const SdkFacade& facade, const Operation& operation, const Json& arguments) {
  size_t index = 0;
  for (const std::string& name : Text::Split(operation.required, " ", Text::Empties::Drop)) {
    if (!SdkFacade::RequireText(FromNative<SdkText>(arguments.at(index++)), name)) return nullptr;
  }
  if (operation.logged) SdkLog(KQLogLevel::Debug, Format("[{0}].", std::string_view(operation.name)));
  return facade.Forward(*operation.native ? operation.native : operation.name, arguments);
}

template <Operation kOperation, class Signature>
struct Forwarder;

template <Operation kOperation, class R, class... Args>
struct Forwarder<kOperation, R(Args...)> {
  static R Call(SdkFacade& facade, const Args&... arguments) {
    return FromNative<R>(Send(facade, kOperation, NativeArguments(arguments...)));
  }
};

template <class F>
class Operations {
 public:
  explicit Operations(TypeRegistry& types) : builder_(types.Extend<F>()) {}

  // Any number of operations with one signature.
  template <class Signature, Operation... kOperations>
  Operations& Add() {
    (builder_.template Method<&Forwarder<kOperations, Signature>::Call>(kOperations.name), ...);
    return *this;
  }

 private:
  ClassBuilder<F> builder_;
};

using S = SdkText;
using Op = Operation;

consteval Operation Logged(Operation operation) {
  operation.logged = true;
  return operation;
}

// clang-format off

void AddAccountOperations(TypeRegistry& types) {
  Operations<KQAccount>(types)
      .Add<bool(), Op{"CanSilentSignIn"}, Op{"IsSigninAppleAvailable"}>()
      .Add<void(), Op{"Login"}, Op{"LoginWithPGSPrior"}, Op{"CreateNewExpressAccount"}, Op{"ShowUserCenter"},
           Op{"BindAccount"}, Op{"GetBindInfo"}, Op{"ShowClearLoginStatusAllDevices"}, Op{"RequestCountryCallingCode"},
           Op{"GetAccountInfo"}, Op{"VerifyLoginAccountSocialBindingPGS", "", "VerifyLoginAccountSocialBinding"}>()
      .Add<void(KQAccountType), Op{"BindAccount"}, Op{"BindOrLoginWithAgainConfirmLogin"}>()
      .Add<void(bool), Op{"AgainConfirmLogin"}, Op{"EmailAgainConfirmLogin"}>()
      .Add<void(S), Op{"ResetPassword"}>()
      .Add<void(S, S), Op{"RegisterWithEmail"}, Op{"LoginWithEmail"}, Op{"BindWithEmail"}, Op{"BindWithEmailCode"},
           Op{"LoginWithEmailCode"}, Op{"BindOrLoginWithEmailCode"}, Op{"BindOrLoginWithAgainConfirmLoginEmailCode"}>()
      .Add<void(S, S, S), Op{"LoginWithMobile"}, Op{"SendSmsWithMobile"}>()
      .Add<void(S, S, S, S), Op{"BindWithMobile"}, Op{"RegisterWithMobile"}, Op{"ResetPasswordMobile"}>()
      .Add<void(S, int32_t), Op{"RequestBindEmailVerificationCode"}, Op{"RequestLoginEmailVerificationCode"},
           Op{"RequestBindOrLoginEmailVerificationCode"}>()
      .Add<void(AuthorizeVipMallUserBean), Op{"AuthorizeVipMallUser"}>();
}

void AddUtilitiesOperations(TypeRegistry& types) {
  Operations<KQSdkUtils>(types)
      .Add<S(), Op{"GetTotalMemory"}, Op{"GetAvailableMemory"}, Op{"GetDeviceName"}, Op{"GetOsName"},
           Op{"GetOsVersion"}, Op{"GetLanguage"}, Op{"GetDeviceType"}, Op{"GetScreenSize"}, Op{"GetScreenOrientation"},
           Op{"GetScreenDensity"}, Op{"GetDisplayWidth"}, Op{"GetDisplayHeight"}, Op{"GetAcc"},
           Op{"GetCurrentTimeZone"}, Op{"GetSubChannelId"}, Op{"GetIDFA"}, Op{"GetIDFV"}, Op{"GetGAID"},
           Op{"GetAndroidID"}, Op{"GetSeID"}, Logged({"FetchClientIP"})>()
      .Add<double(), Op{"GetBrightness"}, Op{"GetBatteryLevel"}>()
      .Add<bool(), Op{"GetBatteryStateCharging"}, Op{"HasIDFA"}>()
      .Add<int32_t(), Op{"GetPLayAudioType"}>()
      .Add<uint64_t(bool), Op{"GetFreeDiskSpaceBytes"}>()
      .Add<KQIDFAAuthorizationStatus(), Op{"GetIDFATrackingAuthorization"}>()
      .Add<KQIosCameraAuthorizationStatus(), Op{"GetIosCameraAuthorizationStatus"}>()
      .Add<KQThermalState(), Logged({"getCurrentThermalStatus"})>()
      .Add<KQThermalState(float), Logged({"RequestThermalHeadroomStatus"})>()
      .Add<float(int32_t), Logged({"requestThermalHeadroom"})>()
      .Add<bool(S), Op{"IsAppInstalled"}>()
      .Add<S(S), Logged({"getMetaData"})>()
      .Add<void(), Logged({"addThermalStateChangeObserver"}), Op{"RequestIosCameraAuthorization"}, Op{"launchPick"},
           Op{"launchCamera"}, Op{"openGallery"}, Op{"OpenSystemSettingsHome"}, Op{"OpenSystemSettingsStorage"},
           Op{"OpenSystemSettingsApp"}, Op{"hideBottomUIMenu"}, Op{"ExitGame"}, Logged({"FetchCountryCode"}),
           Logged({"FetchRegionInfo"})>()
      .Add<void(double), Op{"SetBrightness"}>()
      .Add<void(int32_t), Logged({"SetLaunchRequestTimeout"}), Logged({"SetPassportRequestTimeout"})>()
      .Add<void(int32_t, int32_t, int32_t, int32_t), Op{"setCropParam"}>()
      .Add<void(S), Op{"ShowWebView"}, Logged({"GotoApplicationStore"})>()
      .Add<void(S, S), Logged({"setConfigParams"})>()
      .Add<void(CompressedPictureBean), Op{"compressedPicture"}>()
      .Add<void(ShowPictureBean), Op{"showPicture"}>();
}

void AddContentOperations(TypeRegistry& types) {
  Operations<KQFacebook>(types)
      .Add<bool(), Op{"IsNeedLimitedLogin"}>()
      .Add<bool(S), Op{"HasPermission"}>()
      .Add<void(), Op{"GetUserData"}, Op{"GetGameFriends"}, Op{"GetQvUsersByFBFriends"}, Op{"GetGameInvitableFriends"},
           Op{"getPayload"}>()
      .Add<void(S), Op{"AskPermission"}, Op{"SendGameRequest", "message"}, Op{"ShareLink", "url"},
           Op{"ShareImage", "imagePath"}, Op{"LogEvent", "eventName"}>()
      .Add<void(S, S), Op{"SendGameRequestWithPlatformId", "platformId message"}, Op{"LogEvent", "eventName"}>()
      .Add<void(int32_t, S, S, S), Op{"shareMultipleLink"}>();
  Operations<KQHelpshift>(types)
      .Add<void(), Op{"ShowConversation"}, Op{"ShowFAQs"}, Op{"ShowAndroidWebChatFAQs"},
           Op{"RequestAndroidWebChatUnreadMessagesCount"}>()
      .Add<void(S), Op{"SetCustomTags", "tagsJson"}>();
  Operations<KQSmartHelp>(types).Add<bool(bool), Op{"SetGradualRolloutTag"}>();
  Operations<KQAppRate>(types)
      .Add<void(), Op{"showAppRate"}, Op{"gotoAppStore"}, Op{"inAppReviewStore", "", "inAppReview"}>()
      .Add<void(S), Op{"setTheme"}>();
  Operations<KQSurvey>(types).Add<void(S, S), Op{"showSurvey"}>();
  Operations<KQRemoteConfig>(types)
      .Add<void(), Op{"FetchConfig"}, Op{"ActivateConfig"}, Op{"FetchAndActivateConfig"}>()
      .Add<void(S), Op{"SetConfigTemplate"}>()
      .Add<S(KQRemoteConfig::KQConfigSourceType), Op{"GetAllConfigParams"}>()
      .Add<S(S), Op{"GetConfigParam"}>();
}

void AddAdvertisingOperations(TypeRegistry& types) {
  using Network = KQAdvertising::KQAdvertisingType;
  using Duty = KQAdvertising::KQAdvertisingDuty;
  Operations<KQAdvertising>(types)
      .Add<void(), Op{"Install"}, Op{"ShowMaxDebuggerTool"}>()
      .Add<bool(Network), Op{"IsModuleInstalled"}, Op{"IsShouldShowConsentRevocation"}>()
      .Add<void(Network), Op{"ShowConsentRevocation"}>()
      .Add<void(Network, S), Op{"LoadRewardAd"}, Op{"ShowRewardAd"}>()
      .Add<void(Network, Duty, S), Op{"LoadAd"}, Op{"ShowAd"}, Op{"ShowPreAd"}>()
      .Add<bool(Network, Duty, S), Op{"HasAdLoaded"}, Op{"HasPreAdLoaded"}>()
      .Add<void(Network, Duty, S, int32_t), Op{"PreLoadAd"}>()
      .Add<void(bool, S), Op{"UseOpenAd"}>();
}

// clang-format on

}  // namespace

void RegisterScriptOperations(TypeRegistry& types) {
  Operations<KQSdk>(types)
      .Add<bool(), Op{"IsSdkInstalled"}>()
      .Add<int32_t(), Op{"GetCnChannelId"}>()
      .Add<void(), Op{"endGameServer"}, Op{"LogUserLogout"}>()
      .Add<void(bool), Op{"SetDebug"}>()
      .Add<void(S), Op{"LogUserLogin", "uid"}, Op{"LogNewUser", "uid"}>()
      .Add<void(GameUserData), Op{"SetGameUserData"}>();
  AddAccountOperations(types);
  AddUtilitiesOperations(types);
  AddContentOperations(types);
  AddAdvertisingOperations(types);
}

}  // namespace brisvanegame
