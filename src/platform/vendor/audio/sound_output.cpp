/*
 * Gives each sound a free channel of the device and holds its samples for as long as the channel
 * plays them. Play returns a voice made of the channel and a serial, and later calls act on it
 * only while the channel still has that serial. Step runs in the world's input phase, passes the
 * application's pause on to the device and releases the samples of sounds that have ended.
 */
#include "platform/vendor/audio/sound_output.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/scene/application.h"
#include "platform/scene/world.h"
#include "platform/vendor/module.h"

namespace Engine {
namespace {

std::unique_ptr<SoundDevice> OpenDevice() {
  std::string reason;
  try {
    const auto open =
        reinterpret_cast<decltype(&LumoOpenSoundDevice)>(FindInModule("lumo-sound", "LumoOpenSoundDevice"));
    if (SoundDevice* device = open(reason)) return std::unique_ptr<SoundDevice>(device);
  } catch (const IoError& error) {
    reason = error.Message();
  }
  Log::Warning("There will be no sound: " + reason);
  return nullptr;
}

}  // namespace

SoundOutput::SoundOutput() {
  World::OnPhase(Phase::Input, [this] { Step(); });
}

SoundOutput& SoundOutput::Shared() { return World::Get<SoundOutput>(); }

void SoundOutput::SetDevice(std::unique_ptr<SoundDevice> device) {
  device_ = std::move(device);
  // Set for null as well, so that Device() does not try to open one again.
  device_chosen_ = true;
  channels_ = {};
}

const std::shared_ptr<SoundDevice>& SoundOutput::Device() {
  if (!device_chosen_) SetDevice(OpenDevice());
  return device_;
}

Voice SoundOutput::Play(Samples samples, bool loop, float volume, double from_seconds) {
  if (!samples || !Device()) return {};
  // Counted in whole frames, so left and right stay in place: 0.5 seconds are 22050 frames, or
  // 88200 bytes. The product has 64 bits and cannot overflow.
  const uint64_t skipped =
      uint64_t{ToInt<uint32_t>(from_seconds * SoundDevice::kSampleRate)} * SoundDevice::kBytesPerFrame;
  if (skipped >= samples->size()) return {};
  for (int32_t channel = 0; channel < SoundDevice::kChannels; ++channel) {
    if (device_->IsPlaying(channel)) continue;
    device_->Play(channel, std::string_view(*samples).substr(static_cast<size_t>(skipped)), loop, volume);
    // The device pauses only what plays at the time.
    if (paused_) device_->SetPaused(true);
    // The serial is raised before use, because 0 stands for a voice that never played.
    channels_[channel] = {std::move(samples), ++last_serial_};
    return {channel, last_serial_};
  }
  return {};
}

void SoundOutput::SetVolume(Voice voice, float volume) {
  // An owned voice implies a device, since SetDevice clears the channels whenever it changes.
  if (Owns(voice)) device_->SetVolume(voice.channel, volume);
}

void SoundOutput::Stop(Voice voice) {
  if (!Owns(voice)) return;
  device_->Stop(voice.channel);
  channels_[voice.channel] = {};
}

void SoundOutput::Step() {
  if (!device_) return;
  // The argument flips paused_ too, so the device is told only when the state changes.
  if (paused_ != Application::IsPaused()) device_->SetPaused(paused_ = !paused_);
  for (int32_t channel = 0; channel < SoundDevice::kChannels; ++channel) {
    if (channels_[channel].samples && !device_->IsPlaying(channel)) channels_[channel] = {};
  }
}

}  // namespace Engine
