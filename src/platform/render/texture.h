// Pictures. Rows run from the bottom up, in pixel coordinates as in UV coordinates.
//
// A Texture2D keeps its pixels in memory, so it is always readable, and sends what changed to the graphics driver when
// it is next drawn. A RenderTexture lives in the driver alone.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/color.h"
#include "platform/base/enum_names.h"
#include "platform/base/rect.h"
#include "platform/render/gpu_object.h"
#include "platform/scene/asset.h"

namespace Engine {

// Alpha8 has one byte a pixel and is sampled as white with that alpha. RGB24 is stored as RGBA32 but always opaque.
enum class TextureFormat { Alpha8, RGB24, RGBA32 };
LUMO_ENUM_NAMES(TextureFormat, Alpha8, RGB24, RGBA32)

enum class FilterMode { Point, Bilinear };
LUMO_ENUM_NAMES(FilterMode, Point, Bilinear)

enum class TextureWrapMode { Repeat, Clamp };
LUMO_ENUM_NAMES(TextureWrapMode, Repeat, Clamp)

struct PixelRect {
  int32_t x = 0;
  int32_t y = 0;
  int32_t width = 0;
  int32_t height = 0;

  bool IsEmpty() const { return width <= 0 || height <= 0; }
  PixelRect Intersection(const PixelRect& other) const;
  bool operator==(const PixelRect&) const = default;
};

class Texture : public Asset {
 public:
  static constexpr int32_t kMaxSize = 16384;

  int32_t Width() const { return width_; }
  int32_t Height() const { return height_; }
  FilterMode Filter() const { return filter_; }
  void SetFilter(FilterMode filter) { filter_ = filter; }
  TextureWrapMode WrapMode() const { return wrap_mode_; }
  void SetWrapMode(TextureWrapMode mode) { wrap_mode_ = mode; }

 protected:
  Texture(int32_t width, int32_t height) { SetSize(width, height); }
  // Refuses sides outside 1..kMaxSize, and drops the driver's copy.
  void SetSize(int32_t width, int32_t height);

  mutable std::unique_ptr<GpuObject> gpu_;
  // What the driver's copy lacks.
  mutable PixelRect changed_;

 private:
  friend class GlTexture;

  int32_t width_ = 0;
  int32_t height_ = 0;
  FilterMode filter_ = FilterMode::Bilinear;
  TextureWrapMode wrap_mode_ = TextureWrapMode::Clamp;
};

class Texture2D : public Texture {
 public:
  // All bytes start as zero, but for the alpha of RGB24.
  Texture2D(int32_t width, int32_t height, TextureFormat format = TextureFormat::RGBA32);
  // From a PNG or JPEG file; anything else is a FormatError.
  static std::shared_ptr<Texture2D> Decode(std::string_view bytes);
  static const std::shared_ptr<Texture2D>& WhiteTexture();

  TextureFormat Format() const { return format_; }
  int32_t BytesPerPixel() const { return format_ == TextureFormat::Alpha8 ? 1 : 4; }
  std::span<const uint8_t> RawData() const { return pixels_; }

  // Replaces `area` with tightly packed rows in the texture's format, bottom row first. Only that area is uploaded.
  void Write(PixelRect area, std::span<const uint8_t> bytes);
  // Changes the size and clears the picture.
  void Reinitialize(int32_t width, int32_t height);
  // Replaces size and pixels with those of a PNG or JPEG file. False, and unchanged, for anything else.
  bool LoadImage(std::string_view bytes);
  // Copies from RenderTexture::Active(), or when there is none from the screen as the scene now stands. What lies
  // outside either picture is left out.
  void ReadPixels(Rect source, int32_t x, int32_t y);

  // Coordinates outside the picture follow the wrap mode when reading, and are ignored when writing.
  Color32 GetPixel32(int32_t x, int32_t y) const;
  Color GetPixel(int32_t x, int32_t y) const;
  Color GetPixelBilinear(float u, float v) const;
  void SetPixel(int32_t x, int32_t y, Color color);
  std::vector<Color> GetPixels() const;
  void SetPixels(const std::vector<Color>& colors);

  std::string EncodeToPNG() const;
  std::string EncodeToJPG(int32_t quality = 75) const;

 private:
  size_t OffsetOf(int32_t x, int32_t y) const { return (static_cast<size_t>(y) * Width() + x) * BytesPerPixel(); }
  void MarkChanged(PixelRect area);

  TextureFormat format_;
  std::vector<uint8_t> pixels_;
};

// A camera's target. It has a stencil buffer, and starts out transparent.
class RenderTexture : public Texture {
 public:
  RenderTexture(int32_t width, int32_t height) : Texture(width, height) {}

  // The source of Texture2D::ReadPixels; null for the screen.
  static std::shared_ptr<RenderTexture> Active();
  static void SetActive(std::shared_ptr<RenderTexture> texture);

  bool IsCreated() const { return gpu_ != nullptr; }
  // Frees the pixels. The texture stays usable.
  void Release() { gpu_.reset(); }
};

}  // namespace Engine
