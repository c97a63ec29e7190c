// Plays a video file into a texture, in real time, and its sound track on the sound device. It holds one decoded frame,
// and the whole sound track, which joins in once another thread has decoded it. Events come from Update, never from
// inside a call; a listener may do anything.
#pragma once

#include "platform/base/enum_names.h"
#include "platform/base/event.h"
#include "platform/scene/background.h"
#include "platform/scene/component.h"
#include "platform/vendor/audio/sound_output.h"
#include "platform/vendor/video/video_decoder.h"

namespace Engine {

class Texture2D;

// A looping video never finishes. After an error the player is closed.
enum class VideoEvent { FirstFrameReady, FinishedPlaying, Error };
LUMO_ENUM_NAMES(VideoEvent, FirstFrameReady, FinishedPlaying, Error)

enum class VideoError { None, LoadFailed, DecodeFailed };
LUMO_ENUM_NAMES(VideoError, None, LoadFailed, DecodeFailed)

class VideoPlayer : public Component {
 public:
  // A path below the writable directory. Another thread opens the file, and then an Update shows the first frame.
  void OpenMedia(std::string path);
  void CloseMedia();

  // A video that has finished starts again.
  void Play();
  void Pause();
  // Back to the first frame, paused.
  void Rewind();
  bool IsPlaying() const { return playing_; }
  double Position() const { return position_; }

  // Null while there is no frame.
  const std::shared_ptr<Texture2D>& Texture() const { return texture_; }

  bool Loop = false;
  bool AudioMuted = false;
  // Larger videos are scaled down to this many pixels on their shorter side.
  int32_t MaxResolution = 1080;
  Event<Ref<VideoPlayer>, VideoEvent, VideoError> Events;

 protected:
  void OnDisable() override { StopClock(); }
  void OnDestroy() override { CloseMedia(); }

 private:
  void Update() override;
  void Open();
  void Advance(double seconds);
  bool Restart();
  bool ShowFrame();
  // Begins to decode it, unless it is muted or there is no device.
  void PrepareSound();
  void FollowWithSound();
  void Silence();
  void StopClock();
  void Fail(VideoError error);

  std::optional<std::string> path_;  // None while it is closed.
  std::shared_ptr<BackgroundWork<std::unique_ptr<VideoDecoder>>> opening_;
  std::unique_ptr<VideoDecoder> decoder_;
  std::shared_ptr<Texture2D> texture_;
  std::shared_ptr<BackgroundWork<Samples>> sound_;  // Null until it is first wanted.
  std::stop_source stop_sound_;
  std::optional<Voice> voice_;
  double position_ = 0;
  // The real time for which the position holds. None until the first Update of a play: opening is not playing.
  std::optional<double> clock_;
  bool playing_ = false;
  bool finished_ = false;
  bool rewind_failed_ = false;
};

}  // namespace Engine
