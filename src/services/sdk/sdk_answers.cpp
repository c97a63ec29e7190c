/*
 * Turns the native SDK's callbacks, which arrive as a module, a name and a JSON array, into typed
 * answers. One table lists the known callbacks, each with a reader function for every parameter.
 * SdkAnswer::Read finds the entry and runs its readers over the array, keeping the values by
 * position, and EventName makes a script event's name from the same entry. The table is built on
 * first use and then shared. A callback that is not in it is an error, while missing arguments are
 * not.
 */
#include "services/sdk/sdk_answers.h"

#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/list.h"
#include "platform/base/ordered_map.h"
#include "platform/base/text.h"
#include "services/sdk/sdk_values.h"

namespace brisvanegame {

using namespace Engine;

namespace {

SdkText TextOf(const Json& record, std::string_view name) { return OptionalMember<std::string>(record, name); }
int64_t NumberOf(const Json& record, std::string_view name) {
  // An absent number becomes 0, and can then no longer be told from a 0 that was sent.
  return OptionalMember<int64_t>(record, name).value_or(0);
}
template <class E>
E EnumOf(const Json& record, std::string_view name) {
  // The number is not compared with the enumeration's names, so a value without a name comes
  // through as it is. An absent one gives the enumerator of value 0, if there is one.
  return static_cast<E>(OptionalMember<int32_t>(record, name).value_or(0));
}

// The Fill overloads set a record by position, so their values must stand in the order in which
// the record takes them. Two neighbouring texts in the wrong order would still compile.
void Fill(const Json& json, KQError& error) {
  error = {NumberOf(json, KQError::ErrorCodeTag),    TextOf(json, KQError::ExtraTag),
           NumberOf(json, KQError::UniErrorCodeTag), TextOf(json, KQError::UniMsgTag),
           TextOf(json, KQError::UniContextTag),     TextOf(json, KQError::UniCauseTag)};
}

void Fill(const Json& json, KQSession& session) {
  session = {EnumOf<KQAccountType>(json, "AccountType"),
             TextOf(json, "Qvid"),
             TextOf(json, "SessionKey"),
             TextOf(json, "Email"),
             TextOf(json, "Mobile"),
             TextOf(json, "SnsPlatform"),
             TextOf(json, "SnsId"),
             TextOf(json, "SnsAccessToken"),
             TextOf(json, "SnsName"),
             NumberOf(json, "ExpireOn")};
}

void Fill(const Json& json, KQSocialInfo& info) {
  info = {EnumOf<KQAccountType>(json, "AccountType"), TextOf(json, "SnsId"), TextOf(json, "SnsName")};
}

void Fill(const Json& json, KQSocialUser& user) {
  user = {TextOf(json, "Uid"),    TextOf(json, "Pic"),   TextOf(json, "Name"),
          TextOf(json, "Gender"), TextOf(json, "Email"), TextOf(json, "AccessToken")};
}

// Name comes before Pic here, but after it in KQSocialUser.
void Fill(const Json& json, KQFBFriend& one) {
  one = {TextOf(json, "Id"), TextOf(json, "Name"), TextOf(json, "Pic"), TextOf(json, "Gender")};
}

void Fill(const Json& json, UMPInitializationInfo& info) {
  info = {OptionalMember<bool>(json, "isGdprRegion").value_or(false),
          EnumOf<KQUMPDisplayStatus>(json, "umpDisplayStatus")};
}

// The type of the record picks the Fill overload. A new kind of record needs only its own Fill to
// work with Record and Records.
template <class T>
std::shared_ptr<T> ReadRecord(const Json& json) {
  const auto record = std::make_shared<T>();
  Fill(json, *record);
  return record;
}

// Has the same shape as Plain and Dictionary, JSON in and a Value out, so each of them can stand
// as a reader in the table.
template <class T>
Value Record(const Json& json) {
  return ToValue(ReadRecord<T>(json));
}

// Keeps the order of the entries. An empty array gives an empty list, not an empty value.
template <class T>
Value Records(const Json& json) {
  const auto list = MakeList<std::shared_ptr<T>>();
  for (const Json& entry : json) list->push_back(ReadRecord<T>(entry));
  return ToValue(list);
}

// A text, a flag, or a number, which an enumeration is too.
Value Plain(const Json& json) {
  if (json.is_string()) return json.get<std::string>();
  if (json.is_boolean()) return json.get<bool>();
  // Asked before is_number, which is true for integers too: 3 stays a whole number, and 3.5 goes
  // on to become a double.
  if (json.is_number_integer()) return json.get<int64_t>();
  if (json.is_number()) return json.get<double>();
  // Arrays and objects end here. Null does not, since both Read and Dictionary deal with it before
  // they call a reader.
  throw FormatError(Format("The SDK gave {0} for a plain value", json.type_name()));
}

// A key whose value is null is kept with an empty value: {"a": true, "b": null} gives two entries.
// The other values must be plain, so a nested object throws.
Value Dictionary(const Json& json) {
  const auto entries = std::make_shared<OrderedMap<std::string, Value>>();
  for (const auto& [key, value] : json.items())
    entries->insert_or_assign(key, value.is_null() ? Value() : Plain(value));
  return ToValue(entries);
}

// Each entry has the module, the callback's name and one reader per argument. The name must match
// the native spelling letter for letter, small first letters included. The order of the readers is
// the order of positions in the answer: OnReceiveSmartHelpMessage has its count at 0 and its error
// at 1, which is where KQSmartHelp reads them. An entry with {} drops whatever arguments are sent.
std::vector<SdkCallback> ListCallbacks() {
  using enum SdkModule;
  // Short names for function pointers. They can share one `auto` because all four have the same
  // type.
  constexpr auto error = Record<KQError>, session = Record<KQSession>, friends = Records<KQFBFriend>, plain = Plain;
  return {
      {Core, "OnSdkInstallSuccess", {plain}},
      {Core, "OnSdkInstallError", {error}},

      {Utilities, "OnRequestIDFATrackingAuthorization", {plain}},
      {Utilities, "OnRequestPermissionResult", {Dictionary}},
      {Utilities, "clipPhotoPathSuccess", {plain}},
      {Utilities, "clipPhotoPathFailed", {error}},
      {Utilities, "compressedPictureResult", {error, plain, plain}},
      {Utilities, "showPictureCallback", {error}},
      {Utilities, "openGalleryCallback", {error, plain}},
      {Utilities, "OnQueryDeviceLevelSuccess", {plain}},
      {Utilities, "OnQueryDeviceLevelFail", {}},
      {Utilities, "OnFetchCountryCodeResult", {plain}},
      {Utilities, "OnRequestIosCameraAuthorizationResult", {plain}},

      {Account, "OnLoginSuccess", {session}},
      {Account, "OnLoginError", {error}},
      {Account, "OnResetPasswordSuccess", {plain}},
      {Account, "OnResetPasswordError", {error}},
      {Account, "OnLogout", {}},
      {Account, "OnBindAccountSuccess", {session}},
      {Account, "OnBindAccountError", {error}},
      {Account, "OnBindOrLoginWithAgainConfirm", {plain}},
      {Account, "OnBindOrLoginSuccess", {plain, session}},
      {Account, "OnBindOrLoginError", {error}},
      {Account, "OnCloseUserCenter", {}},
      {Account, "OnGetBindInfoSuccess", {plain, Records<KQSocialInfo>, plain}},
      {Account, "OnGetBindInfoError", {error}},
      {Account, "OnResetMobilePasswordSuccess", {plain}},
      {Account, "OnResetMobilePasswordError", {error}},
      {Account, "OnSendSmsCodeSuccess", {}},
      {Account, "OnSendSmsCodeError", {error}},
      {Account, "OnCountryCallingCodeSuccess", {plain}},
      {Account, "OnCountryCallingCodeError", {error}},
      {Account, "OnSwitchPGSAccountStatus", {plain, plain, plain, plain, plain}},
      {Account, "OnOpenUserCenterErrorWithDeletedUser", {error, plain}},
      {Account, "OnUserCenterOpenFailed", {}},
      {Account, "OnNeedVIPMAllAuthorization", {}},
      {Account, "OnAuthorizeVipMallUserCallback", {error}},
      {Account, "OnAccountInfo", {error, plain}},
      {Account, "OnEmailVerificationCode", {error}},
      {Account, "OnVerifySocialBinding", {error}},

      {Social, "OnFacebookAskPermissionSuccess", {plain}},
      {Social, "OnFacebookAskPermissionFail", {plain, error}},
      {Social, "OnGetUserDataSuccess", {Record<KQSocialUser>}},
      {Social, "OnGetUserDataError", {error}},
      {Social, "OnGetGameFriendsSuccess", {friends}},
      {Social, "OnGetGameFriendsError", {error}},
      {Social, "OnGetFacebookGetGameFriendsQvid", {plain}},
      {Social, "OnGetFacebookGetGameFriendsQvidError", {error}},
      {Social, "OnGetGameInvitableFriendsSuccess", {friends}},
      {Social, "OnGetGameInvitableFriendsError", {error}},
      {Social, "OnSendGameRequestSuccess", {plain}},
      {Social, "OnSendGameRequestError", {error}},
      {Social, "OnShareSuccess", {plain}},
      {Social, "OnShareError", {error}},
      {Social, "OnOpenGraphStoryShareSuccess", {plain}},
      {Social, "OnOpenGraphStoryShareError", {error}},
      {Social, "onGetPayloadSuccess", {plain}},
      {Social, "onGetPayloadFailed", {error}},

      {Survey, "OnSurveySubmitSuccess", {plain}},
      {Survey, "OnSurveySubmitFail", {error}},
      {AppRate, "OnAppRateClickFeedback", {plain}},
      {AppRate, "OnAppRateClickRate", {plain}},
      {AppRate, "OnAppRateClickClose", {plain}},

      {Consent, "OnUMPInitialize", {error, Record<UMPInitializationInfo>}},
      {Consent, "OnDisplayUMPForm", {error}},
      {Consent, "OnLoadAndPresentUMPFormIfRequired", {error}},

      {Push, "OnReceiveNotificationMessage", {plain, plain, plain}},
      {Push, "OnPushNotificationClickBack", {plain}},
      {Push, "OnNotificationAuthorizationStatus", {plain}},
      {Push, "OnGetNotificationAuthorizationStatus", {plain}},
      {Push, "OnSdkPushRegisterReadyMessage", {plain, plain}},

      {HelpDesk, "qvDidReceiveUnreadMessagesCount", {plain}},
      {SmartHelp, "OnShowSmartHelpView", {error}},
      {SmartHelp, "OnCloseSmartHelpView", {error}},
      {SmartHelp, "OnReceiveSmartHelpMessage", {plain, error}},

      {RemoteConfig, "OnFetchConfig", {error}},
      {RemoteConfig, "OnActivateConfig", {error}},
      {RemoteConfig, "OnFetchAndActivateConfig", {error}},
      {Advertising, "OnInstall", {error}},
      {Advertising, "OnAdLoaded", {error, plain}},
      {Advertising, "OnAdRewarded", {plain}},
      {Advertising, "OnAdClosed", {error, plain}},
  };
}

// In the order of SdkModule.
constexpr std::string_view kFacadeNames[] = {
    "KQSdk",    "KQAccount", "KQUMP",          "KQPush",   "KQHelpshift", "KQSmartHelp",    "KQFacebook",
    "KQSurvey", "KQAppRate", "KQThinkingGame", "KQAdjust", "KQSdkUtils",  "KQRemoteConfig", "KQAdvertising"};

}  // namespace

std::string SdkCallback::EventName() const {
  // Only the help desk's event keeps its small first letter.
  const char initial = module == SdkModule::HelpDesk ? name.front() : Text::AsciiUpper(name.front());
  // The utilities' clipPhotoPathSuccess becomes KQSdkUtils_ClipPhotoPathSuccess, while the help
  // desk's keeps its letter in KQHelpshift_qvDidReceiveUnreadMessagesCount. Two callbacks of one
  // module that differ only in the case of their first letter would end up with one event name.
  return Format("{0}_{1}{2}", kFacadeNames[static_cast<size_t>(module)], initial, name.substr(1));
}

std::span<const SdkCallback> SdkCallbacks() {
  // The list is never destroyed, so spans handed out earlier stay valid while other static objects
  // are torn down at exit.
  [[clang::no_destroy]] static const std::vector<SdkCallback> callbacks = ListCallbacks();
  return callbacks;
}

SdkAnswer SdkAnswer::Read(SdkModule module, std::string_view callback, const Json& arguments) {
  for (const SdkCallback& known : SdkCallbacks()) {
    // The module counts as well as the name, so two modules may use the same callback name.
    if (known.module != module || known.name != callback) continue;
    // Every parameter has its slot from the start, as an empty value, so a position in the table
    // exists even if the SDK sent less.
    SdkAnswer answer{known, std::vector<Value>(known.parameters.size())};
    // For OnAdLoaded, with two readers, a single argument leaves the second slot empty, and a
    // third argument is ignored.
    for (size_t i = 0; i < std::min(known.parameters.size(), arguments.size()); ++i) {
      // Null leaves the slot empty instead of reaching a reader. The Deliver methods count on this
      // where they read an optional and supply a default.
      if (!arguments.at(i).is_null()) answer.arguments[i] = known.parameters[i](arguments[i]);
    }
    return answer;
  }
  // A new native callback has to be added to the table before its answers can be read.
  throw FormatError(Format("The SDK answered with the unknown callback {0}.{1}", module, callback));
}

}  // namespace brisvanegame
