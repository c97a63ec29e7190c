// The module lumo-sound: SDL2_mixer and libsndfile, which bring a dozen codec libraries with them.

#include <algorithm>
#include <array>
#include <climits>
#include <cstring>
#include <memory>
#include <vector>

#include <SDL.h>
#include <SDL_mixer.h>
#include <sndfile.h>

#include "platform/vendor/audio/sound_device.h"

namespace Engine {
namespace {

constexpr int kBufferFrames = 1024;

// A file in memory, as libsndfile reads one.
struct MemoryFile {
  static MemoryFile& Of(void* self) { return *static_cast<MemoryFile*>(self); }

  static sf_count_t Length(void* self) { return std::ssize(Of(self).bytes); }
  static sf_count_t Position(void* self) { return Of(self).position; }
  static sf_count_t Seek(sf_count_t offset, int origin, void* self) {
    const sf_count_t from = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? Position(self) : Length(self);
    // The file itself may state any offset.
    return Of(self).position = from + std::clamp(offset, -from, Length(self) - from);
  }
  static sf_count_t Read(void* to, sf_count_t count, void* self) {
    const std::string_view piece = Of(self).bytes.substr(Position(self), count);
    std::memcpy(to, piece.data(), piece.size());
    Of(self).position += std::ssize(piece);
    return std::ssize(piece);
  }

  std::string_view bytes;
  sf_count_t position = 0;
};

class MixerDevice final : public SoundDevice {
 public:
  ~MixerDevice() override {
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  // The mixer could decode too, but it would keep the device locked meanwhile: no sound would play, and whoever starts
  // or stops one would wait.
  std::optional<std::string> Decode(std::string_view file) override {
    MemoryFile source{file};
    SF_VIRTUAL_IO access{&MemoryFile::Length, &MemoryFile::Seek, &MemoryFile::Read, nullptr, &MemoryFile::Position};
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, decltype(&sf_close)> sound(sf_open_virtual(&access, SFM_READ, &info, &source),
                                                              &sf_close);
    SDL_AudioCVT converter;
    if (!sound || SDL_BuildAudioCVT(&converter, AUDIO_F32SYS, static_cast<Uint8>(info.channels), info.samplerate,
                                    AUDIO_S16SYS, 2, kSampleRate) < 0) {
      return std::nullopt;
    }

    constexpr sf_count_t kFrames = 4096;
    std::vector<float> samples;
    // Growing takes longer than decoding. A damaged file may state any length, which counts for nothing else.
    constexpr sf_count_t kHour = 3600 * sf_count_t{kSampleRate};
    if (info.frames > 0 && info.frames < kHour) samples.reserve((info.frames + kFrames) * info.channels);
    size_t size = 0;
    do {
      samples.resize(size + kFrames * info.channels);
      size += sf_readf_float(sound.get(), &samples[size], kFrames) * info.channels;
    } while (size == samples.size());
    if (size * sizeof(float) * converter.len_mult > INT_MAX) return std::nullopt;
    // It is converted in place, and may need more room on the way.
    samples.resize(size * converter.len_mult);
    converter.buf = reinterpret_cast<Uint8*>(samples.data());
    converter.len = static_cast<int>(size * sizeof(float));
    if (SDL_ConvertAudio(&converter) < 0) return std::nullopt;
    return std::string(reinterpret_cast<const char*>(converter.buf), converter.len_cvt);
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
