// The enumerations and records that the platform SDK takes and delivers, besides KQError and KQSession.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "core/kit/sdk_values/kq_error.h"
#include "core/kit/sdk_values/kq_session.h"

namespace brisvanegame {

using SdkText = std::optional<std::string>;
using SdkError = std::shared_ptr<KQError>;

// The SDK reports a success with no error, or with one of code 0.
inline bool IsFailure(const SdkError& error) { return error && error->ErrorCode != 0; }

// The enumerators carry no numbers, so they count from 0 in this order: NEED_SHOW_LOGIN_UI is 0
// and PCG_CONFLICT_SHOULD_LOGIN_CACHE is 3. A new one put in the middle would renumber those after
// it.
enum class KQSwitchAccountStatus {
  NEED_SHOW_LOGIN_UI,
  USER_CHOOSE_SWITCH_PGS,
  SHOULD_LOGIN_CACHE,
  PCG_CONFLICT_SHOULD_LOGIN_CACHE,
};
// Repeats the enumerators by name. A new enumerator has to be added to this list as well as to the
// enumeration, here and for those below.
LUMO_ENUM_NAMES(KQSwitchAccountStatus, NEED_SHOW_LOGIN_UI, USER_CHOOSE_SWITCH_PGS, SHOULD_LOGIN_CACHE,
                PCG_CONFLICT_SHOULD_LOGIN_CACHE)

enum class KQIDFAAuthorizationStatus { Unkown, NotDetermined, SystemLoweriOS14, Denied, Authorized };
// Unkown comes first and so is 0. FromNative turns a null result into T(), which makes a missing
// status Unkown and not one of the user's decisions.
LUMO_ENUM_NAMES(KQIDFAAuthorizationStatus, Unkown, NotDetermined, SystemLoweriOS14, Denied, Authorized)

enum class KQNotificationAuthorizationStatus { Unkown, NotDetermined, Denied, Authorized };
LUMO_ENUM_NAMES(KQNotificationAuthorizationStatus, Unkown, NotDetermined, Denied, Authorized)

enum class KQIosCameraAuthorizationStatus { NotDetermined, Restricted, Denied, Authorized };
// This one has no Unkown: its zero value, which FromNative gives for a null result, is
// NotDetermined.
LUMO_ENUM_NAMES(KQIosCameraAuthorizationStatus, NotDetermined, Restricted, Denied, Authorized)

enum class KQNetworkType {
  // The zero value, so a null result read with FromNative means no network here, and not
  // KQNetworkTypeUnknown.
  KQNetworkTypeNone,
  KQNetworkTypeWifi,
  KQNetworkTypeWWAN2G,
  KQNetworkTypeWWAN3G,
  KQNetworkTypeWWAN4G,
  KQNetworkTypeWWAN5G,
  // Numbered by hand, apart from the run that ends with KQNetworkTypeWWAN5G at 5. A type added
  // before this line would take 6 and leave 99 where it is.
  KQNetworkTypeUnknown = 99,
};
LUMO_ENUM_NAMES(KQNetworkType, KQNetworkTypeNone, KQNetworkTypeWifi, KQNetworkTypeWWAN2G, KQNetworkTypeWWAN3G,
                KQNetworkTypeWWAN4G, KQNetworkTypeWWAN5G, KQNetworkTypeUnknown)

enum class KQUserTraceType { USER_SET, USER_SETONCE, USER_ADD };
LUMO_ENUM_NAMES(KQUserTraceType, USER_SET, USER_SETONCE, USER_ADD)

enum class KQSmartHelpViewType { FAQ, Conversation };
LUMO_ENUM_NAMES(KQSmartHelpViewType, FAQ, Conversation)

enum class KQUMPDisplayStatus { Error, NotDisplayed, AlreadyDisplayed, ExpiredAndNeedsDisplay };
// Error is the zero value, so a status that was never filled in reads as an error and not as a
// form that was displayed.
LUMO_ENUM_NAMES(KQUMPDisplayStatus, Error, NotDisplayed, AlreadyDisplayed, ExpiredAndNeedsDisplay)

enum class KQLogLevel { Error, Warning, Debug };
LUMO_ENUM_NAMES(KQLogLevel, Error, Warning, Debug)

enum class KQThermalState { Unknown, None, Light, Moderate, Severe, Critical, Emergency, Shutdown };
LUMO_ENUM_NAMES(KQThermalState, Unknown, None, Light, Moderate, Severe, Critical, Emergency, Shutdown)

enum class KQLanguage {
  Arabic,
  Dutch,
  English,
  French,
  German,
  Indonesian,
  Italian,
  Japanese,
  Korean,
  Norwegian,
  Polish,
  Portuguese,
  Russian,
  SimplifiedChinese,
  Spanish,
  Swedish,
  Thai,
  TraditionalChinese,
  Turkish,
  Vietnamese,
  // Stands outside the alphabetical order. At the end it is 20 and Vietnamese stays 19; sorted in
  // after Korean, it would move Norwegian and all that follow up by one.
  Malay,
};
LUMO_ENUM_NAMES(KQLanguage, Arabic, Dutch, English, French, German, Indonesian, Italian, Japanese, Korean, Norwegian,
                Polish, Portuguese, Russian, SimplifiedChinese, Spanish, Swedish, Thai, TraditionalChinese, Turkish,
                Vietnamese, Malay)

struct KQSocialInfo {
  // Has a default because, unlike the texts, it cannot be absent: a record made with the empty
  // constructor already carries this type.
  KQAccountType AccountType = KQAccountType::QVAccountTypeExpress;
  SdkText SnsId, SnsName;
};

// Each text may be absent, which differs from being present but empty. Check before reading one.
struct KQSocialUser {
  SdkText Uid, Pic, Name, Gender, Email, AccessToken;
};

struct KQFBFriend {
  SdkText Id, Name, Pic, Gender;
};

// Until it is filled in, this says that the user is outside the GDPR region and that the status is
// Error.
struct UMPInitializationInfo {
  std::string ToJsonString() const;

  bool isGdprRegion = false;
  KQUMPDisplayStatus umpDisplayStatus = KQUMPDisplayStatus::Error;
};

// The balance is text while the rate is a whole number, so a fractional rate cannot be held here.
// An absent text reaches the native side as null, but an unset rate goes there as 0.
struct GameUserData {
  SdkText zoneName, balance, partyName, currencyName;
  int32_t exchangeRate = 0;
};

struct ShowPictureBean {
  SdkText path;
  int32_t maximumMagnification = 0;
  int32_t doubleClickMagnification = 0;
};

// The numbers start at 0 and the map starts empty, and ToNative passes them on as they are,
// without a check of their range.
struct CompressedPictureBean {
  SdkText path, destPath;
  int32_t compressionMode = 0;
  int32_t compressSizeProportion = 0;
  std::map<int32_t, int32_t> compressMemorySize;
};

struct AuthorizeVipMallUserBean {
  SdkText userId;
};

}  // namespace brisvanegame
