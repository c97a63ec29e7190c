// The account session that the platform SDK delivers with a login or a bind.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/base/enum_names.h"

namespace brisvanegame {

// Carries an account session as plain data: the kind of account as a fixed number, and texts that
// may each be absent, so a reader has to test one before using it. The numbers are written out and
// skip 22 and 24, so a new kind needs its own explicit number, and a range check alone does not
// prove a number valid.
enum class KQAccountType : int32_t {
  QVAccountTypeUnknown = -1,
  QVAccountTypeExpress = 0,
  QVAccountTypeEmail = 1,
  QVAccountTypeFacebook = 2,
  QVAccountTypeVK = 3,
  QVAccountTypeWechat = 4,
  QVAccountTypeGooglePlus = 5,
  QVAccountTypeGameCenter = 6,
  QVAccountTypeNotSpecified = 7,
  QVAccountTypeMobile = 8,
  QVAccountTypeNaver = 9,
  QVAccountTypeGoogle = 10,
  QVAccountTypeCache = 11,
  QVAccountTypeApple = 12,
  QVAccountTypeTwitter = 13,
  QVAccountTypePlatform = 14,
  QVAccountTypeHuawei = 15,
  QVAccountTypeKqid = 16,
  QVAccountTypeGooglePgs = 17,
  QVAccountTypeQQ = 18,
  QVAccountTypeTapTap = 19,
  QVAccountTypeCnMedia = 20,
  QVAccountTypeDouyin = 21,
  QVAccountTypeAlipay = 23,
  QVAccountTypeEmailSocial = 25,
  QVAccountTypeKQSID = 26,
};
// Repeats the enumerators by hand, so one added above has to be added here as well. The
// registration of this enum with the type registry passes no names of its own.
LUMO_ENUM_NAMES(KQAccountType, QVAccountTypeUnknown, QVAccountTypeExpress, QVAccountTypeEmail, QVAccountTypeFacebook,
                QVAccountTypeVK, QVAccountTypeWechat, QVAccountTypeGooglePlus, QVAccountTypeGameCenter,
                QVAccountTypeNotSpecified, QVAccountTypeMobile, QVAccountTypeNaver, QVAccountTypeGoogle,
                QVAccountTypeCache, QVAccountTypeApple, QVAccountTypeTwitter, QVAccountTypePlatform,
                QVAccountTypeHuawei, QVAccountTypeKqid, QVAccountTypeGooglePgs, QVAccountTypeQQ, QVAccountTypeTapTap,
                QVAccountTypeCnMedia, QVAccountTypeDouyin, QVAccountTypeAlipay, QVAccountTypeEmailSocial,
                QVAccountTypeKQSID)

struct KQSession {
  // A default session is of type 0, Express, and not Unknown, which is -1. The type alone
  // therefore does not tell whether a session was ever filled in.
  KQAccountType AccountType = KQAccountType::QVAccountTypeExpress;
  std::optional<std::string> Qvid;  // The player's id.
  std::optional<std::string> SessionKey;
  std::optional<std::string> Email;
  std::optional<std::string> Mobile;
  std::optional<std::string> SnsPlatform;
  std::optional<std::string> SnsId;
  std::optional<std::string> SnsAccessToken;
  std::optional<std::string> SnsName;
  int64_t ExpireOn = 0;
};

}  // namespace brisvanegame
