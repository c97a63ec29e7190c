// The world's sound device and its channels. The device is opened when it is first asked for; without one all is
// silent.
#pragma once

#include <array>
#include <memory>

#include "platform/base/bytes.h"
#include "platform/vendor/audio/sound_device.h"

namespace Engine {

using Samples = std::shared_ptr<const Bytes>;

// One play on one channel. It is safe to use after the channel has gone to another sound.
struct Voice {
  int32_t channel = 0;
  uint32_t serial = 0;  // 0: nothing was played.
};

class SoundOutput {
 public:
  SoundOutput();
  static SoundOutput& Shared();

  // Null makes the world silent, and no device is ever opened: what a headless run asks for.
  void SetDevice(std::unique_ptr<SoundDevice> device);
  const std::shared_ptr<SoundDevice>& Device();

  // Nothing plays when every channel is busy.
  Voice Play(Samples samples, bool loop, float volume, double from_seconds = 0);
  bool IsPlaying(Voice voice) const { return Owns(voice) && device_->IsPlaying(voice.channel); }
  void SetVolume(Voice voice, float volume);
  void Stop(Voice voice);

 private:
  struct Channel {
    Samples samples;
    uint32_t serial = 0;
  };

  bool Owns(Voice voice) const { return voice.serial != 0 && channels_[voice.channel].serial == voice.serial; }
  void Step();

  std::array<Channel, SoundDevice::kChannels> channels_;
  std::shared_ptr<SoundDevice> device_;  // After the channels, so that it stops before their samples go.
  uint32_t last_serial_ = 0;
  bool device_chosen_ = false;
  bool paused_ = false;
};

}  // namespace Engine
