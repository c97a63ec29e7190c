#pragma once

#include <string>

namespace Engine {

// The English name of the device's language, as one word: "German", "ChineseSimplified", or "Unknown".
std::string SystemLanguage();

}  // namespace Engine
