// What the editor's CSV reports share.
#pragma once

#include <string_view>

namespace Match3Editor {

// The byte order mark, without which spreadsheets do not take the file for UTF-8.
inline constexpr std::string_view kCsvStart = "\xEF\xBB\xBF";

}  // namespace Match3Editor
