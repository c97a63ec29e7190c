/*
 * Turns real time into decoded frames and matching sound, driven by Update. OpenMedia merely notes
 * the path; the next Update starts the open on another thread, later ones poll it, and the first
 * frame is shown whether or not Play was called. While playing, an Update adds the time since
 * clock_ to position_, decodes up to there, and starts the sound at that position once its samples
 * are ready.
 */
#include "platform/vendor/video/video_player.h"

#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/render/texture.h"
#include "platform/scene/time.h"
#include "platform/vendor/module.h"

namespace Engine {
namespace {

using Step = VideoDecoder::Step;

std::string FullPath(const std::string& path) { return Paths::Combine(Device::HomeDirectory(), path); }

// Null when it cannot be opened.
std::unique_ptr<VideoDecoder> OpenDecoder(const std::string& path, int32_t max_resolution) {
  std::unique_ptr<VideoDecoder> decoder;
  CatchAndLog([&] {
    const auto open = reinterpret_cast<decltype(&LumoOpenVideo)>(FindInModule("lumo-video", "LumoOpenVideo"));
    decoder.reset(open(path, max_resolution));
  });
  return decoder;
}

}  // namespace

void VideoPlayer::OpenMedia(std::string path) {
  CloseMedia();
  path_ = std::move(path);
}

void VideoPlayer::CloseMedia() {
  Pause();
  path_.reset();
  opening_.reset();
  decoder_.reset();
  texture_.reset();
  sound_.reset();
  stop_sound_.request_stop();
  position_ = 0;
  finished_ = rewind_failed_ = false;
}

void VideoPlayer::Play() {
  if (finished_) Rewind();
  playing_ = path_.has_value();
}

void VideoPlayer::Pause() {
  playing_ = false;
  StopClock();
}

void VideoPlayer::Rewind() {
  Pause();
  // At position 0 the first frame is already on show. A failure is kept for the next Update, since
  // Fail would raise an event from inside this call.
  if (decoder_ && position_ > 0) rewind_failed_ = !Restart();
}

void VideoPlayer::Update() {
  if (path_ && !decoder_) return Open();
  if (rewind_failed_) return Fail(VideoError::DecodeFailed);
  if (!playing_) return;
  const double now = Clock::RealSeconds(), longest = Time::MaximumDeltaTime();
  // The first Update of a play finds clock_ empty and counts 0 seconds. Later, with a limit of
  // 0.3, a gap of 2 seconds moves the position by 0.3.
  const double elapsed = now - std::exchange(clock_, now).value_or(now);
  // Catching up on a long stall would decode every frame of it, and so cause the next. The sound comes back instead.
  if (elapsed > longest) Silence();
  Advance(std::min(elapsed, longest));
  // Unless it has ended, or a listener has begun another play.
  if (clock_) FollowWithSound();
}

void VideoPlayer::Open() {
  if (!opening_) {
    // The work owns copies of what it needs, because the player may be closed before it ends.
    const auto open = [inside = Paths::StaysInside(*path_), path = FullPath(*path_), max = MaxResolution] {
      return inside ? OpenDecoder(path, max) : nullptr;
    };
    opening_ = Background::Start(open, true);
  }
  if (!opening_->IsDone()) return;
  decoder_ = std::move(opening_->Result());
  if (!decoder_) {
    Log::Warning(Format("There is no playable video '{0}'", FullPath(*path_)));
    return Fail(VideoError::LoadFailed);
  }
  texture_ = std::make_shared<Texture2D>(decoder_->Width(), decoder_->Height());
  if (decoder_->DecodeFrame() != Step::Frame || !ShowFrame()) return Fail(VideoError::DecodeFailed);
  // Must come before the event: a listener may close the player, and this needs path_.
  PrepareSound();
  Events.Invoke(this, VideoEvent::FirstFrameReady, VideoError::None);
}

// Only the last of the frames that are due is converted.
void VideoPlayer::Advance(double seconds) {
  position_ += seconds;
  if (position_ < decoder_->FrameEnd()) return;
  Step step = Step::Frame;
  while (step == Step::Frame && position_ >= decoder_->FrameEnd()) step = decoder_->DecodeFrame();
  if (step == Step::Failed || !ShowFrame()) return Fail(VideoError::DecodeFailed);
  if (step == Step::Frame) return;
  if (Loop) {
    // Carries the overshoot into the next round, and is read before Restart zeroes the position.
    // With an end at 10 and a first frame of 0.04, position 10.03 goes on at 0.03, and 10.2 at
    // 0.04.
    const double beyond = position_ - decoder_->FrameEnd();
    if (!Restart()) return Fail(VideoError::DecodeFailed);
    position_ = std::min(beyond, decoder_->FrameEnd());
    return;
  }
  Pause();
  finished_ = true;
  Events.Invoke(this, VideoEvent::FinishedPlaying, VideoError::None);
}

bool VideoPlayer::Restart() {
  Silence();
  position_ = 0;
  finished_ = false;
  return decoder_->Rewind() && decoder_->DecodeFrame() == Step::Frame && ShowFrame();
}

bool VideoPlayer::ShowFrame() {
  const auto pixels = decoder_->Convert();
  if (!pixels.empty()) texture_->Write({0, 0, texture_->Width(), texture_->Height()}, pixels);
  return !pixels.empty();
}

void VideoPlayer::PrepareSound() {
  if (sound_ || AudioMuted || !SoundOutput::Shared().Device()) return;
  const auto decode =
      reinterpret_cast<decltype(&LumoDecodeVideoSound)>(FindInModule("lumo-video", "LumoDecodeVideoSound"));
  // A stop request cannot be taken back, and CloseMedia may have made one, so each decode gets a
  // new source.
  stop_sound_ = std::stop_source();
  const auto work = [decode, path = FullPath(*path_), stop = stop_sound_.get_token()] {
    Bytes samples;
    CatchAndLog([&] { decode(path, stop, samples); });
    return std::make_shared<const Bytes>(std::move(samples));
  };
  sound_ = Background::Start(work, true);
}

void VideoPlayer::FollowWithSound() {
  if (AudioMuted) return Silence();
  PrepareSound();
  if (voice_ || !sound_ || !sound_->IsDone()) return;
  voice_ = SoundOutput::Shared().Play(sound_->Result(), false, 1, position_);
  // Starting the voice may take time that position_ does not include; counting from now keeps
  // picture and sound together.
  clock_ = Clock::RealSeconds();
}

void VideoPlayer::Silence() {
  if (voice_) SoundOutput::Shared().Stop(*std::exchange(voice_, std::nullopt));
}

// OnDisable leaves playing_ set, so the next Update after it resumes from the same position with 0
// seconds elapsed.
void VideoPlayer::StopClock() {
  clock_.reset();
  Silence();
}

void VideoPlayer::Fail(VideoError error) {
  // Closing first lets a listener open another file at once without losing it.
  CloseMedia();
  Events.Invoke(this, VideoEvent::Error, error);
}

}  // namespace Engine
