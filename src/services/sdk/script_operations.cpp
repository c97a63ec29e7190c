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

// One row of the tables below. It is used as a template argument, which is why its texts are
// arrays: a pointer to a string literal is not allowed there. Each array also holds the closing
// zero, so a name can have 47 characters, `required` 23 and `native` 31. A longer literal does not
// compile.
struct Operation {
  char name[48];
  char required[24] = "";  // The names of the first arguments, if they must not be empty.
  char native[32] = "";    // If it differs from `name`.
  // Send writes a debug line with the name before the native call.
  bool logged = false;
};

// Null, and nothing is sent, when a required argument is missing.
Json Send(const SdkFacade& facade, const Operation& operation, const Json& arguments) {
  // Names and arguments are paired by position: "platformId message" checks arguments 0 and 1.
  // Required texts must therefore come first in the signature, and `required` must not list more
  // names than there are arguments, or at() throws. The name itself is only handed to RequireText,
  // to say which text is meant.
  size_t index = 0;
  for (const std::string& name : Text::Split(operation.required, " ", Text::Empties::Drop)) {
    if (!SdkFacade::RequireText(FromNative<SdkText>(arguments.at(index++)), name)) return nullptr;
  }
  // Logged after the check, so that a call turned down for an empty text does not appear as one
  // that was made.
  if (operation.logged) SdkLog(KQLogLevel::Debug, Format("[{0}].", std::string_view(operation.name)));
  // An empty `native` starts with the closing zero, which counts as false, and then the script's
  // name is used.
  return facade.Forward(*operation.native ? operation.native : operation.name, arguments);
}

// Only declared: the specialization below takes the signature apart, and a type that is not a
// function's does not compile.
template <Operation kOperation, class Signature>
struct Forwarder;

// For bool(S permission_name), R is bool and Args is a single S. Each pair of operation and
// signature gets a Call of its own, so a plain function pointer is enough to carry the operation,
// and nothing has to be looked up by name when a script calls.
template <Operation kOperation, class R, class... Args>
struct Forwarder<kOperation, R(Args...)> {
  static R Call(SdkFacade& facade, const Args&... arguments) {
    // Every operation below with a `required` list returns void, so a call that Send turned down
    // never has to yield a value.
    return FromNative<R>(Send(facade, kOperation, NativeArguments(arguments...)));
  }
};

// Adds methods to the script type of F, one table row at a time. Scripts see `name` even where the
// SDK is called with `native`. One name may come back with another signature: both rows then reach
// the same native operation, with different arguments.
template <class F>
class Operations {
 public:
  explicit Operations(TypeRegistry& types) : builder_(types.Extend<F>()) {}

  // Any number of operations with one signature, whose parameters are named for the script reference.
  template <class Signature, Operation... kOperations>
  Operations& Add() {
    (builder_.template Method<&Forwarder<kOperations, Signature>::Call>(kOperations.name), ...);
    // Lets the next Add follow in the same statement, so a whole table hangs on one temporary
    // object.
    return *this;
  }

 private:
  ClassBuilder<F> builder_;
};

using S = SdkText;
using Op = Operation;

// Runs at compile time, so its result can stand in a template argument list beside a plain Op. It
// saves writing out the two empty texts that come before the flag: Logged({"FetchClientIP"})
// equals Op{"FetchClientIP", "", "", true}.
consteval Operation Logged(Operation operation) {
  operation.logged = true;
  return operation;
}

// clang-format off

void AddAccountOperations(TypeRegistry& types) {
  // Parameter names are no part of a C++ type: void(S email, S password) and void(S email, S code)
  // are one and the same. What reaches the native side is the order of the arguments, so that
  // order must stay as it is. In the row of VerifyLoginAccountSocialBindingPGS, the empty second
  // text holds the place of `required`, so that the third becomes the native name.
  Operations<KQAccount>(types)
      .Add<bool(), Op{"CanSilentSignIn"}, Op{"IsSigninAppleAvailable"}>()
      .Add<void(), Op{"Login"}, Op{"LoginWithPGSPrior"}, Op{"CreateNewExpressAccount"}, Op{"ShowUserCenter"},
           Op{"BindAccount"}, Op{"GetBindInfo"}, Op{"ShowClearLoginStatusAllDevices"}, Op{"RequestCountryCallingCode"},
           Op{"GetAccountInfo"}, Op{"VerifyLoginAccountSocialBindingPGS", "", "VerifyLoginAccountSocialBinding"}>()
      .Add<void(KQAccountType type), Op{"BindAccount"}, Op{"BindOrLoginWithAgainConfirmLogin"}>()
      .Add<void(bool login), Op{"AgainConfirmLogin"}, Op{"EmailAgainConfirmLogin"}>()
      .Add<void(S email), Op{"ResetPassword"}>()
      .Add<void(S email, S password), Op{"RegisterWithEmail"}, Op{"LoginWithEmail"}, Op{"BindWithEmail"}>()
      .Add<void(S email, S code), Op{"BindWithEmailCode"}, Op{"LoginWithEmailCode"}, Op{"BindOrLoginWithEmailCode"},
           Op{"BindOrLoginWithAgainConfirmLoginEmailCode"}>()
      .Add<void(S mobile, S csc, S password), Op{"LoginWithMobile"}>()
      .Add<void(S mobile, S csc, S type), Op{"SendSmsWithMobile"}>()
      .Add<void(S mobile, S csc, S token, S password), Op{"BindWithMobile"}, Op{"RegisterWithMobile"},
           Op{"ResetPasswordMobile"}>()
      .Add<void(S email, int32_t code_length), Op{"RequestBindEmailVerificationCode"},
           Op{"RequestLoginEmailVerificationCode"}, Op{"RequestBindOrLoginEmailVerificationCode"}>()
      .Add<void(AuthorizeVipMallUserBean user_bean), Op{"AuthorizeVipMallUser"}>();
}

// These join the methods that KQSdkUtils has in C++. Two names here are easily confused:
// RequestThermalHeadroomStatus takes a headroom and gives a state, while requestThermalHeadroom
// takes a number of seconds and gives a headroom.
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
      .Add<uint64_t(bool inside), Op{"GetFreeDiskSpaceBytes"}>()
      .Add<KQIDFAAuthorizationStatus(), Op{"GetIDFATrackingAuthorization"}>()
      .Add<KQIosCameraAuthorizationStatus(), Op{"GetIosCameraAuthorizationStatus"}>()
      .Add<KQThermalState(), Logged({"getCurrentThermalStatus"})>()
      .Add<KQThermalState(float headroom), Logged({"RequestThermalHeadroomStatus"})>()
      .Add<float(int32_t forecast_seconds), Logged({"requestThermalHeadroom"})>()
      .Add<bool(S schema_or_package_name), Op{"IsAppInstalled"}>()
      .Add<S(S key), Logged({"getMetaData"})>()
      .Add<void(), Logged({"addThermalStateChangeObserver"}), Op{"RequestIosCameraAuthorization"}, Op{"launchPick"},
           Op{"launchCamera"}, Op{"openGallery"}, Op{"OpenSystemSettingsHome"}, Op{"OpenSystemSettingsStorage"},
           Op{"OpenSystemSettingsApp"}, Op{"hideBottomUIMenu"}, Op{"ExitGame"}, Logged({"FetchCountryCode"}),
           Logged({"FetchRegionInfo"})>()
      .Add<void(double brightness), Op{"SetBrightness"}>()
      .Add<void(int32_t timeout), Logged({"SetLaunchRequestTimeout"}), Logged({"SetPassportRequestTimeout"})>()
      .Add<void(int32_t aspect_x, int32_t aspect_y, int32_t output_x, int32_t output_y), Op{"setCropParam"}>()
      .Add<void(S url), Op{"ShowWebView"}>()
      .Add<void(S app_id), Logged({"GotoApplicationStore"})>()
      .Add<void(S key, S value), Logged({"setConfigParams"})>()
      .Add<void(CompressedPictureBean bean), Op{"compressedPicture"}>()
      .Add<void(ShowPictureBean bean), Op{"showPicture"}>();
}

void AddContentOperations(TypeRegistry& types) {
  // Only the rows with a second text check their arguments. LogEvent needs its event name in both
  // forms, but its parameters may be empty. shareMultipleLink passes empty texts on.
  Operations<KQFacebook>(types)
      .Add<bool(), Op{"IsNeedLimitedLogin"}>()
      .Add<bool(S permission_name), Op{"HasPermission"}>()
      .Add<void(), Op{"GetUserData"}, Op{"GetGameFriends"}, Op{"GetQvUsersByFBFriends"}, Op{"GetGameInvitableFriends"},
           Op{"getPayload"}>()
      .Add<void(S permission_name), Op{"AskPermission"}>()
      .Add<void(S message), Op{"SendGameRequest", "message"}>()
      .Add<void(S url), Op{"ShareLink", "url"}>()
      .Add<void(S image_path), Op{"ShareImage", "imagePath"}>()
      .Add<void(S event_name), Op{"LogEvent", "eventName"}>()
      .Add<void(S platform_id, S message), Op{"SendGameRequestWithPlatformId", "platformId message"}>()
      .Add<void(S event_name, S parameters), Op{"LogEvent", "eventName"}>()
      .Add<void(int32_t type, S image_path, S title, S content), Op{"shareMultipleLink"}>();
  // An empty tags text is turned down in Send and does not reach the native side.
  Operations<KQHelpshift>(types)
      .Add<void(), Op{"ShowConversation"}, Op{"ShowFAQs"}, Op{"ShowAndroidWebChatFAQs"},
           Op{"RequestAndroidWebChatUnreadMessagesCount"}>()
      .Add<void(S tags_json), Op{"SetCustomTags", "tagsJson"}>();
  Operations<KQSmartHelp>(types).Add<bool(bool is_gradual_rollout), Op{"SetGradualRolloutTag"}>();
  // Scripts call inAppReviewStore, and the SDK receives inAppReview.
  Operations<KQAppRate>(types)
      .Add<void(), Op{"showAppRate"}, Op{"gotoAppStore"}, Op{"inAppReviewStore", "", "inAppReview"}>()
      .Add<void(S theme), Op{"setTheme"}>();
  Operations<KQSurvey>(types).Add<void(S collector_hash, S params_json), Op{"showSurvey"}>();
  Operations<KQRemoteConfig>(types)
      .Add<void(), Op{"FetchConfig"}, Op{"ActivateConfig"}, Op{"FetchAndActivateConfig"}>()
      .Add<void(S template_name), Op{"SetConfigTemplate"}>()
      .Add<S(KQRemoteConfig::KQConfigSourceType type), Op{"GetAllConfigParams"}>()
      .Add<S(S key), Op{"GetConfigParam"}>();
}

void AddAdvertisingOperations(TypeRegistry& types) {
  using Network = KQAdvertising::KQAdvertisingType;
  using Duty = KQAdvertising::KQAdvertisingDuty;
  // Where a network is given it comes first, then the duty if there is one, then the ad unit.
  // UseOpenAd has no network and starts with its flag. None of these rows checks for an empty ad
  // unit.
  Operations<KQAdvertising>(types)
      .Add<void(), Op{"Install"}, Op{"ShowMaxDebuggerTool"}>()
      .Add<bool(Network type), Op{"IsModuleInstalled"}, Op{"IsShouldShowConsentRevocation"}>()
      .Add<void(Network type), Op{"ShowConsentRevocation"}>()
      .Add<void(Network type, S ad_unit_id), Op{"LoadRewardAd"}, Op{"ShowRewardAd"}>()
      .Add<void(Network type, Duty duty, S ad_unit_id), Op{"LoadAd"}, Op{"ShowAd"}, Op{"ShowPreAd"}>()
      .Add<bool(Network type, Duty duty, S ad_unit_id), Op{"HasAdLoaded"}, Op{"HasPreAdLoaded"}>()
      .Add<void(Network type, Duty duty, S ad_unit_id, int32_t buffer_size), Op{"PreLoadAd"}>()
      .Add<void(bool is_open, S ad_unit_id), Op{"UseOpenAd"}>();
}

// clang-format on

}  // namespace

// Fills the registry with the core's operations and then those of the four groups. No class gets
// its operations from two places here, so a new one belongs in the table of its class.
void RegisterScriptOperations(TypeRegistry& types) {
  Operations<KQSdk>(types)
      .Add<bool(), Op{"IsSdkInstalled"}>()
      .Add<int32_t(), Op{"GetCnChannelId"}>()
      .Add<void(), Op{"endGameServer"}, Op{"LogUserLogout"}>()
      .Add<void(bool debuggable), Op{"SetDebug"}>()
      .Add<void(S uid), Op{"LogUserLogin", "uid"}, Op{"LogNewUser", "uid"}>()
      .Add<void(GameUserData user_data), Op{"SetGameUserData"}>();
  AddAccountOperations(types);
  AddUtilitiesOperations(types);
  AddContentOperations(types);
  AddAdvertisingOperations(types);
}

}  // namespace brisvanegame
