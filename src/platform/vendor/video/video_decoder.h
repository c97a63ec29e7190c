// What a video player needs of a decoder. The module lumo-video provides it.
#pragma once

#include <cstdint>
#include <span>
#include <stop_token>
#include <string>

namespace Engine {

class VideoDecoder {
 public:
  enum class Step { Frame, End, Failed };

  virtual ~VideoDecoder() = default;

  // Of the pictures that Convert makes.
  virtual int32_t Width() const = 0;
  virtual int32_t Height() const = 0;

  virtual Step DecodeFrame() = 0;
  // The second at which the frame decoded last gives way to the next, counted from the first frame.
  virtual double FrameEnd() const = 0;
  // That frame as RGBA rows, bottom row first; empty when it cannot be converted. Valid until the next call.
  virtual std::span<const uint8_t> Convert() = 0;
  virtual bool Rewind() = 0;
};

// Opens a local file, to be scaled down until its shorter side is at most `max_short_side`. The caller owns the
// decoder. Null when the file holds no video that can be decoded.
extern "C" VideoDecoder* LumoOpenVideo(const std::string& path, int32_t max_short_side);

// Gives the whole sound track of a local file as a SoundDevice takes it; nothing when there is none. On any thread,
// which a stop sets free soon.
extern "C" void LumoDecodeVideoSound(const std::string& path, const std::stop_token& stop, std::string& samples);

}  // namespace Engine
