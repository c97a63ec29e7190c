/*
 * Names the device's language in one English word, with ICU's help.
 */
#include "platform/base/language.h"

#include <unicode/locid.h>

#include "platform/base/device.h"
#include "platform/base/text.h"

namespace Engine {

std::string SystemLanguage() {
  icu::Locale locale = icu::Locale::createCanonical(Device::Facts().locale.c_str());
  UErrorCode status = U_ZERO_ERROR;
  // Fills in the script that a locale leaves out: zh-TW becomes zh-Hant-TW.
  locale.addLikelySubtags(status);
  const std::string_view code = locale.getLanguage();
  if (code == "zh") return std::string_view(locale.getScript()) == "Hant" ? "ChineseTraditional" : "ChineseSimplified";
  icu::UnicodeString display_name;
  std::string name;
  locale.getDisplayLanguage(icu::Locale::getEnglish(), display_name).toUTF8String(name);
  // ICU gives the code back when it knows no name. "Norwegian Bokmål" is cut to "Norwegian".
  return name.empty() || name == code ? "Unknown" : std::string(Text::SplitOnce(name, " ").first);
}

}  // namespace Engine
