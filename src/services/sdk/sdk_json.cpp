/*
 * Turns the SDK's records into JSON objects for the native side, with the field names as keys.
 * Each text goes through the optional overload of ToNative, so an absent text is written as null
 * and its key stays in the object.
 */
#include "services/sdk/sdk_json.h"

#include "platform/base/format.h"

namespace brisvanegame {

using namespace Engine;

Json ToNative(const GameUserData& data) {
  return {{"zoneName", ToNative(data.zoneName)},
          {"balance", ToNative(data.balance)},
          {"partyName", ToNative(data.partyName)},
          {"currencyName", ToNative(data.currencyName)},
          {"exchangeRate", data.exchangeRate}};
}

Json ToNative(const ShowPictureBean& bean) {
  return {{"path", ToNative(bean.path)},
          {"maximumMagnification", bean.maximumMagnification},
          {"doubleClickMagnification", bean.doubleClickMagnification}};
}

Json ToNative(const CompressedPictureBean& bean) {
  return {{"path", ToNative(bean.path)},
          {"destPath", ToNative(bean.destPath)},
          {"compressionMode", bean.compressionMode},
          {"compressSizeProportion", bean.compressSizeProportion},
          {"compressMemorySize", bean.compressMemorySize}};
}

// The double braces make an object with one key. A single pair of braces would make an array of
// two texts.
Json ToNative(const AuthorizeVipMallUserBean& bean) { return {{"userId", ToNative(bean.userId)}}; }

// Unlike the records above, this gives finished text rather than a Json value. The status passes
// through ToText, so it is written as text and not as the enumerator's number.
std::string UMPInitializationInfo::ToJsonString() const {
  return DumpJson({{"isGdprRegion", isGdprRegion}, {"umpDisplayStatus", ToText(umpDisplayStatus)}});
}

}  // namespace brisvanegame
