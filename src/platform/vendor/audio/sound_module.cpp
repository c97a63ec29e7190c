// The module lumo-sound: SDL2_mixer, which brings a dozen codec libraries with it.

#include <algorithm>
#include <array>
#include <climits>

#include <SDL.h>
#include <SDL_mixer.h>

#include "platform/vendor/audio/sound_device.h"

namespace Engine {
namespace {

constexpr int kBufferFrames = 1024;

class MixerDevice final : public SoundDevice {
 public:
  ~MixerDevice() override {
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  std::optional<std::string> Decode(std::string_view file) override {
    if (file.size() > INT_MAX) return std::nullopt;
    Mix_Chunk* chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
    if (!chunk) return std::nullopt;
    std::string samples(reinterpret_cast<const char*>(chunk->abuf), chunk->alen);
    Mix_FreeChunk(chunk);
    return samples;
  }

  void Play(int32_t channel, std::string_view samples, bool loop, float volume) override {
    Stop(channel);
    Mix_Chunk& chunk = chunks_.at(channel);
    chunk = {.allocated = 0,
             .abuf = reinterpret_cast<Uint8*>(const_cast<char*>(samples.data())),
             .alen = static_cast<Uint32>(samples.size()),
             .volume = MIX_MAX_VOLUME};
    SetVolume(channel, volume);
    Mix_PlayChannel(channel, &chunk, loop ? -1 : 0);
  }

  void SetVolume(int32_t channel, float volume) override {
    Mix_Volume(channel, volume > 0 ? static_cast<int>(std::min(volume, 1.0f) * MIX_MAX_VOLUME) : 0);
  }

  void Stop(int32_t channel) override { Mix_HaltChannel(channel); }
  bool IsPlaying(int32_t channel) override { return Mix_Playing(channel) != 0; }
  void SetPaused(bool paused) override { paused ? Mix_Pause(-1) : Mix_Resume(-1); }

 private:
  std::array<Mix_Chunk, kChannels> chunks_{};
};

}  // namespace

SoundDevice* LumoOpenSoundDevice(std::string& error) {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
    error = SDL_GetError();
    return nullptr;
  }
  // No change of format is allowed, so SDL converts to whatever the card wants.
  if (Mix_OpenAudioDevice(SoundDevice::kSampleRate, AUDIO_S16SYS, 2, kBufferFrames, nullptr, 0) != 0) {
    error = Mix_GetError();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return nullptr;
  }
  Mix_AllocateChannels(SoundDevice::kChannels);
  return new MixerDevice;
}

}  // namespace Engine
