// What Unicode says about a text's directions and the places where it may be broken.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "platform/render/fonts/text_style.h"

namespace Engine {

// Fills in the embedding level of each character of a paragraph (odd: right to left) and returns the paragraph's own.
uint8_t ResolveLevels(std::u32string_view paragraph, TextDirection direction, std::span<uint8_t> levels);
// For each place on a line from the left, the index of the character that stands there.
std::vector<int32_t> VisualOrder(std::span<const uint8_t> levels);

// One mark for each character and one for the end: whether a line may begin there, or the caret may stop there.
std::vector<bool> LineBreaks(std::u32string_view text);
std::vector<bool> CaretStops(std::u32string_view text);

}  // namespace Engine
