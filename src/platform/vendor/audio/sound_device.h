// What the audio engine needs of a sound card. The module lumo-sound provides it; tests bring their own.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// Samples are interleaved stereo, 16 bits signed, in the machine's byte order.
class SoundDevice {
 public:
  static constexpr int32_t kChannels = 32;
  static constexpr int32_t kSampleRate = 44100;
  static constexpr int32_t kBytesPerFrame = 4;

  virtual ~SoundDevice() = default;

  // The samples of a WAV, Ogg, MP3 or FLAC file; nothing for a damaged one. Any thread may call it, and no other call
  // waits for it.
  virtual std::optional<std::string> Decode(std::string_view file) = 0;
  // The samples must stay where they are until the channel is stopped.
  virtual void Play(int32_t channel, std::string_view samples, bool loop, float volume) = 0;
  virtual void SetVolume(int32_t channel, float volume) = 0;
  virtual void Stop(int32_t channel) = 0;
  virtual bool IsPlaying(int32_t channel) = 0;
  virtual void SetPaused(bool paused) = 0;
};

// The caller owns the device. Null, with the reason, when there is none.
extern "C" SoundDevice* LumoOpenSoundDevice(std::string& error);

}  // namespace Engine
