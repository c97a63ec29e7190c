/*
 * Turns PNG and JPEG bytes into RGBA pictures and back through the stb libraries. Files store the
 * top row first and Picture the bottom row first, so decoding and both encoders pass their pixels
 * through FlipRows. Bad input to DecodePicture gives an empty result, while a failed encoding
 * throws.
 */
#include "platform/render/picture_file.h"

#include <algorithm>
#include <limits>
#include <memory>

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include "platform/base/errors.h"

namespace Engine {
namespace {

constexpr int kChannels = 4;

std::vector<uint8_t> FlipRows(const uint8_t* rgba, int32_t width, int32_t height) {
  const size_t row = static_cast<size_t>(width) * kChannels;
  std::vector<uint8_t> flipped;
  flipped.reserve(row * height);
  // The test comes before the decrement, so the unsigned y stops at 0 without wrapping into the
  // loop body.
  for (size_t y = height; y-- > 0;) flipped.insert(flipped.end(), rgba + y * row, rgba + (y + 1) * row);
  return flipped;
}

void AppendTo(void* file, void* data, int size) {
  static_cast<std::string*>(file)->append(static_cast<char*>(data), size);
}

}  // namespace

std::optional<Picture> DecodePicture(std::string_view bytes, int32_t max_size) {
  // The decoder knows other formats too, some of them so lax that any bytes would pass.
  if (!bytes.starts_with("\x89PNG") && !bytes.starts_with("\xFF\xD8")) return std::nullopt;
  if (bytes.size() > static_cast<size_t>(std::numeric_limits<int>::max())) return std::nullopt;
  const auto* data = reinterpret_cast<const stbi_uc*>(bytes.data());
  const int size = static_cast<int>(bytes.size());
  int width = 0, height = 0, channels = 0;
  // This reads only the header, so an oversized picture is refused before its pixels are
  // allocated.
  if (!stbi_info_from_memory(data, size, &width, &height, &channels)) return std::nullopt;
  if (std::min(width, height) < 1 || std::max(width, height) > max_size) return std::nullopt;
  // Asking for kChannels makes the decoder expand grey or RGB files to RGBA; `channels` still
  // receives the file's own count.
  const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
      stbi_load_from_memory(data, size, &width, &height, &channels, kChannels), stbi_image_free);
  if (!pixels) return std::nullopt;
  return Picture{width, height, FlipRows(pixels.get(), width, height)};
}

std::string EncodePng(const Picture& picture) {
  std::string file;
  const auto rows = FlipRows(picture.rgba.data(), picture.width, picture.height);
  if (!stbi_write_png_to_func(AppendTo, &file, picture.width, picture.height, kChannels, rows.data(), 0)) {
    throw InvalidOperationError("Cannot encode the picture as PNG");
  }
  return file;
}

std::string EncodeJpeg(const Picture& picture, int32_t quality) {
  std::string file;
  const auto rows = FlipRows(picture.rgba.data(), picture.width, picture.height);
  // The JPEG writer ignores alpha. It takes a quality of 0 as its default, which the clamp to 1
  // prevents.
  if (!stbi_write_jpg_to_func(AppendTo, &file, picture.width, picture.height, kChannels, rows.data(),
                              std::clamp(quality, 1, 100))) {
    throw InvalidOperationError("Cannot encode the picture as JPEG");
  }
  return file;
}

}  // namespace Engine
