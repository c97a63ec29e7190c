// A message may quote a server's reply, which can be of any length, and every character that is set costs time and
// memory. So the editor's toasts and dialogs show only so much.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/text.h"

namespace Match3Editor {

// In characters.
inline constexpr size_t kLongestToast = 400;
inline constexpr size_t kLongestQuestion = 8000;
// As many rows as editor/theme/toasts has room for. A further toast takes the place of the oldest.
inline constexpr int32_t kMostToasts = 12;

// The first `most` characters, and an ellipsis if there are more.
inline std::string Abridged(std::string_view text, size_t most) {
  const std::string_view kept = Engine::Text::Left(text, most);
  return std::string(kept) + (kept.size() < text.size() ? "…" : "");
}

}  // namespace Match3Editor
