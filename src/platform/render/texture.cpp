/*
 * Keeps the pixels of a Texture2D in memory, reads and edits them, and notes which area the
 * graphics driver has yet to receive. Edits by SetPixel, SetPixels and ReadPixels go through
 * Write, which checks the area, copies rows and calls MarkChanged; Reinitialize and LoadImage
 * replace the whole picture instead. Single pixels are read through GetPixel32, which applies the
 * wrap mode and widens Alpha8 to white with that alpha.
 */
#include "platform/render/texture.h"

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/render/compositor.h"
#include "platform/render/picture_file.h"
#include "platform/render/screen.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

struct ActiveTarget {
  std::shared_ptr<RenderTexture> texture;
};

// The second modulo is for negative positions, whose remainder is negative in C++: when repeating
// with size 4, -1 stays -1, becomes 3 once the size is added, and remains 3. Clamping gives 0.
int32_t Wrap(int32_t position, int32_t size, TextureWrapMode mode) {
  return mode == TextureWrapMode::Clamp ? std::clamp(position, 0, size - 1) : (position % size + size) % size;
}

// Safe for any float, and far enough from the limits to add two results.
int32_t FloorToPixel(float position) { return std::clamp(Mathf::FloorToInt(position), -(1 << 24), 1 << 24); }

Picture PictureOf(const Texture2D& texture) {
  Picture picture{texture.Width(), texture.Height()};
  if (texture.Format() != TextureFormat::Alpha8) {
    picture.rgba.assign(texture.RawData().begin(), texture.RawData().end());
  } else {
    for (uint8_t alpha : texture.RawData()) picture.rgba.insert(picture.rgba.end(), {255, 255, 255, alpha});
  }
  return picture;
}

}  // namespace

// Rectangles that do not meet give a negative side, which IsEmpty reports: x from 0 to 4 against x
// from 6 to 8 gives a width of 4 - 6 = -2.
PixelRect PixelRect::Intersection(const PixelRect& other) const {
  const int32_t left = std::max(x, other.x), bottom = std::max(y, other.y);
  return {left, bottom, std::min(x + width, other.x + other.width) - left,
          std::min(y + height, other.y + other.height) - bottom};
}

void Texture::SetSize(int32_t width, int32_t height) {
  // Checked before anything is assigned, so a refused size leaves the old one in place.
  if (std::min(width, height) < 1 || std::max(width, height) > kMaxSize) {
    throw ArgumentError(Format("A texture cannot be {0}x{1}: its sides run from 1 to {2}", width, height, kMaxSize));
  }
  width_ = width;
  height_ = height;
  gpu_.reset();
}

Texture2D::Texture2D(int32_t width, int32_t height, TextureFormat format) : Texture(width, height), format_(format) {
  Reinitialize(width, height);
}

std::shared_ptr<Texture2D> Texture2D::Decode(std::string_view bytes) {
  auto texture = std::make_shared<Texture2D>(1, 1);
  if (!texture->LoadImage(bytes)) throw FormatError("not a readable PNG or JPEG picture");
  return texture;
}

// Made on first use and shared by everyone who asks, so callers must not write to it.
const std::shared_ptr<Texture2D>& Texture2D::WhiteTexture() {
  struct White {
    White() { texture->SetPixel(0, 0, {1, 1, 1, 1}); }
    std::shared_ptr<Texture2D> texture = std::make_shared<Texture2D>(1, 1);
  };
  return World::Get<White>().texture;
}

void Texture2D::Reinitialize(int32_t width, int32_t height) {
  SetSize(width, height);
  pixels_.assign(static_cast<size_t>(width) * height * BytesPerPixel(), 0);
  MarkChanged({0, 0, width, height});
}

bool Texture2D::LoadImage(std::string_view bytes) {
  // Decoding comes first, so that a failure leaves the texture untouched. The format becomes
  // RGBA32 whatever it was, to fit the decoded bytes.
  std::optional<Picture> picture = DecodePicture(bytes, kMaxSize);
  if (!picture) return false;
  SetSize(picture->width, picture->height);
  format_ = TextureFormat::RGBA32;
  pixels_ = std::move(picture->rgba);
  return true;
}

// Grows changed_ to the smallest rectangle around both areas: 2x2 at (0, 0) and 1x1 at (5, 5) make
// 6x6 at (0, 0). For RGB24 it also sets the alpha bytes back to 255, so it must run after the
// pixels are written.
void Texture2D::MarkChanged(PixelRect area) {
  if (format_ == TextureFormat::RGB24) {
    for (int32_t y = area.y; y < area.y + area.height; ++y) {
      for (int32_t x = area.x; x < area.x + area.width; ++x) pixels_[OffsetOf(x, y) + 3] = 255;
    }
  }
  // An empty rectangle is replaced, or its corner would be drawn into the union.
  if (changed_.IsEmpty()) changed_ = area;
  const int32_t left = std::min(changed_.x, area.x), bottom = std::min(changed_.y, area.y);
  changed_ = {left, bottom, std::max(changed_.x + changed_.width, area.x + area.width) - left,
              std::max(changed_.y + changed_.height, area.y + area.height) - bottom};
}

void Texture2D::Write(PixelRect area, std::span<const uint8_t> bytes) {
  if (area.IsEmpty()) return;
  // Comparing the width with the room that is left, instead of adding it to x, cannot overflow.
  if (area.x < 0 || area.y < 0 || area.width > Width() - area.x || area.height > Height() - area.y) {
    throw ArgumentError("The area to write lies outside the texture");
  }
  const size_t row = static_cast<size_t>(area.width) * BytesPerPixel();
  if (bytes.size() != row * area.height) throw ArgumentError("The bytes do not fill the area to write");
  for (int32_t y = 0; y < area.height; ++y) std::copy_n(&bytes[y * row], row, &pixels_[OffsetOf(area.x, area.y + y)]);
  MarkChanged(area);
}

void Texture2D::ReadPixels(Rect source, int32_t x, int32_t y) {
  if (x < 0 || y < 0 || x >= Width() || y >= Height()) throw ArgumentError("The destination lies outside the texture");
  const std::shared_ptr<RenderTexture> target = RenderTexture::Active();
  const PixelRect whole{0, 0, target ? target->Width() : Screen::Width(), target ? target->Height() : Screen::Height()};
  // The size is cut to what fits into this texture from (x, y), and then to the source. Where the
  // second cut moves the lower left corner, the destination moves with it: a source x of -3 with
  // width 10 reads 7 pixels from 0 and writes them at x + 3.
  const PixelRect wanted{FloorToPixel(source.x), FloorToPixel(source.y),
                         std::min(FloorToPixel(source.width), Width() - x),
                         std::min(FloorToPixel(source.height), Height() - y)};
  const PixelRect area = wanted.Intersection(whole);
  if (area.IsEmpty()) return;

  std::vector<uint8_t> pixels = Compositor::Get().Read(target.get(), area);
  if (format_ == TextureFormat::Alpha8) {
    // Packs the fourth byte of each pixel to the front in place, which works because the write
    // position stays behind the read position.
    for (size_t i = 0; i < pixels.size() / 4; ++i) pixels[i] = pixels[i * 4 + 3];
    pixels.resize(pixels.size() / 4);
  }
  Write({x + area.x - wanted.x, y + area.y - wanted.y, area.width, area.height}, pixels);
}

Color32 Texture2D::GetPixel32(int32_t x, int32_t y) const {
  const uint8_t* pixel = &pixels_[OffsetOf(Wrap(x, Width(), WrapMode()), Wrap(y, Height(), WrapMode()))];
  if (format_ == TextureFormat::Alpha8) return {255, 255, 255, *pixel};
  return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

Color Texture2D::GetPixel(int32_t x, int32_t y) const { return GetPixel32(x, y).ToColor(); }

Color Texture2D::GetPixelBilinear(float u, float v) const {
  // Pixel centres lie at halves: with a width of 4, u = 0.5 gives 1.5, an equal mix of pixels 1
  // and 2.
  const float across = u * static_cast<float>(Width()) - 0.5f, up = v * static_cast<float>(Height()) - 0.5f;
  const int32_t x = FloorToPixel(across), y = FloorToPixel(up);
  const auto row = [&](int32_t at) {
    return Color::Lerp(GetPixel(x, at), GetPixel(x + 1, at), across - std::floor(across));
  };
  return Color::Lerp(row(y), row(y + 1), up - std::floor(up));
}

void Texture2D::SetPixel(int32_t x, int32_t y, Color color) {
  if (x < 0 || y < 0 || x >= Width() || y >= Height()) return;
  const Color32 bytes = Color32::From(color);
  const uint8_t rgba[] = {bytes.r, bytes.g, bytes.b, bytes.a};
  // All four bytes, or for Alpha8 the last one alone, which is the alpha.
  Write({x, y, 1, 1}, std::span(rgba).last(BytesPerPixel()));
}

std::vector<Color> Texture2D::GetPixels() const {
  std::vector<Color> colors;
  colors.reserve(pixels_.size() / BytesPerPixel());
  for (int32_t y = 0; y < Height(); ++y) {
    for (int32_t x = 0; x < Width(); ++x) colors.push_back(GetPixel(x, y));
  }
  return colors;
}

void Texture2D::SetPixels(const std::vector<Color>& colors) {
  if (colors.size() != pixels_.size() / BytesPerPixel()) throw ArgumentError("There must be one colour for each pixel");
  for (int32_t i = 0; const Color& color : colors) {
    // Row by row from the bottom, as GetPixels returns them: with a width of 4, index 6 is pixel
    // (2, 1).
    SetPixel(i % Width(), i / Width(), color);
    ++i;
  }
}

std::string Texture2D::EncodeToPNG() const { return EncodePng(PictureOf(*this)); }

std::string Texture2D::EncodeToJPG(int32_t quality) const { return EncodeJpeg(PictureOf(*this), quality); }

std::shared_ptr<RenderTexture> RenderTexture::Active() { return World::Get<ActiveTarget>().texture; }

void RenderTexture::SetActive(std::shared_ptr<RenderTexture> texture) {
  World::Get<ActiveTarget>().texture = std::move(texture);
}

}  // namespace Engine
