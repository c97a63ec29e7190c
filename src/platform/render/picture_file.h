// PNG and JPEG files. In memory a picture is RGBA rows, bottom row first.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

struct Picture {
  int32_t width = 0;
  int32_t height = 0;
  std::vector<uint8_t> rgba;
};

// Nothing for a damaged file, another format, or a side over `max_size`.
std::optional<Picture> DecodePicture(std::string_view bytes, int32_t max_size);
std::string EncodePng(const Picture& picture);
// `quality` runs from 1 to 100.
std::string EncodeJpeg(const Picture& picture, int32_t quality);

}  // namespace Engine
