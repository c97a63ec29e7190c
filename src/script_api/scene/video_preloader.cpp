/*
 * Opens videos ahead of time and starts them on a display as soon as their first frame is there.
 * One persistent object holds the players: singles are kept by file, and one sequence has an intro
 * followed by a loop. A play call stores the request and attaches the display; it starts playback
 * itself if the first frame is ready, otherwise the player's event does so later. Stopping rewinds
 * and keeps the media open, except for the sequence's loop, while Close gives the media up until
 * the next Open.
 */
#include "script_api/scene/video_preloader.h"

#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

using namespace Engine;

namespace Match3 {
namespace {

constexpr int32_t kMaxResolution = 720;

struct Singleton {
  Ref<VideoPreloader> instance;
};

Ref<VideoPreloader>& Existing() { return World::Get<Singleton>().instance; }

void Attach(Ref<VideoDisplay> display, Ref<VideoPlayer> player) {
  if (!display) return;
  display->Player = player;
  display->GetObject().SetActive(true);
}

// A display that has gone on to another video keeps that one.
void Detach(Ref<VideoDisplay> display, Ref<VideoPlayer> player) {
  if (display && display->Player == player) Attach(display, nullptr);
}

// Tells a display that is gone from one that was never set: both read as null, but only the first
// has a handle.
bool WasDestroyed(const Ref<VideoDisplay>& display) { return display.GetHandle().IsSet() && !display; }

void LogError(std::string_view which, VideoError error) {
  Log::Error(Format("[VideoPreloader] {0}video preload error: {1}", which, error));
}

}  // namespace

void VideoPreloader::Video::Open(Name name, bool loop) {
  file = name;
  player->Loop = loop;
  player->OpenMedia(file);
  preload_started = true;
  first_frame_ready = false;
}

void VideoPreloader::Video::Close() {
  if (player) player->CloseMedia();
  preload_started = first_frame_ready = false;
}

VideoPreloader& VideoPreloader::Instance() {
  if (!Existing()) {
    const auto object = SceneObject::Create(std::string(PlayerObjectName));
    object->MakePersistent();
    Existing() = object->AddComponent<VideoPreloader>();
  }
  return *Existing();
}

void VideoPreloader::EnsurePlayer(Video& video, Handler handler) {
  if (video.player) return;
  video.player = GetObject().AddComponent<VideoPlayer>();
  video.player->MaxResolution = kMaxResolution;
  // The handler refers to the video itself, so an entry of singles_ must keep its address as long
  // as its player lives.
  video.player->Events.Add(Guarded(this, [&video, handler](Ref<VideoPlayer>, VideoEvent event, VideoError error) {
    if (event == VideoEvent::FirstFrameReady) video.first_frame_ready = true;
    // Closed before the handler runs, so that the next preload opens the file again instead of
    // counting it as started.
    if (event == VideoEvent::Error) video.Close();
    handler(event, error);
  }));
}

void VideoPreloader::PrepareForOverwrite(Name file) {
  VideoPreloader* self = Existing().Get();
  if (!self) return;
  if (const auto found = self->singles_.find(file); found != self->singles_.end()) {
    self->StopSingle(found->second);
    found->second.Close();
  }
  if (file == self->sequence_.intro.file || file == self->sequence_.loop.file) self->sequence_.Close();
}

void VideoPreloader::Release() {
  if (const auto self = std::exchange(Existing(), nullptr)) DestroyImmediate(self->GetObject());
}

// A loop has no end of its own, so it ends with its display.
void VideoPreloader::Update() {
  for (auto& [file, single] : singles_) {
    // A single without a loop plays on when its display is gone, so that completed can still be
    // called at its end.
    if (WasDestroyed(single.display) && single.player && single.player->Loop) StopSingle(single);
  }
  if (WasDestroyed(sequence_.display)) sequence_.Stop();
}

void VideoPreloader::OnDestroy() {
  for (auto& [file, single] : singles_) {
    single.Stop();
    single.Close();
  }
  sequence_.Close();
}

// Single videos

VideoPreloader::Single& VideoPreloader::PreloadSingle(Name file, bool loop) {
  Single& single = singles_[file];
  EnsurePlayer(single, [this, &single](VideoEvent event, VideoError error) { OnSingleEvent(single, event, error); });
  if (single.preload_started) {
    if (single.player->Loop == loop) return single;
    StopSingle(single);
  }
  single.play_requested = false;
  single.Open(file, loop);
  return single;
}

void VideoPreloader::PlaySingle(Display display, Name file, bool loop, Action<> started, Action<bool> completed) {
  Single& single = PreloadSingle(file, loop);
  single.play_requested = true;
  single.started = std::move(started);
  single.completed = std::move(completed);
  current_ = &single;
  // The old display is let go before the new one is attached; the other way round, a display used
  // twice in a row would lose its player.
  Detach(std::exchange(single.display, display), single.player);
  Attach(display, single.player);
  if (single.first_frame_ready) single.ShowAndPlay();
}

void VideoPreloader::Single::ShowAndPlay() {
  player->Play();
  if (display) display->GetObject().SetActive(true);
  // Emptied before the call, so that it runs at most once for a request and the callback may
  // itself ask for another video.
  if (const auto callback = std::exchange(started, nullptr)) callback();
}

// The callbacks are dropped without a call, so a stopped video does not report completion.
// first_frame_ready is kept, so a later PlaySingle in the same loop mode can start at once.
void VideoPreloader::Single::Stop() {
  play_requested = false;
  started = nullptr;
  completed = nullptr;
  if (player) player->Rewind();
  Detach(std::exchange(display, nullptr), player);
}

void VideoPreloader::StopSingle(Single& single) {
  if (current_ == &single) current_ = nullptr;
  single.Stop();
}

void VideoPreloader::Stop() {
  if (Existing() && Existing()->current_) Existing()->StopSingle(*Existing()->current_);
}

void VideoPreloader::Stop(Name file) {
  if (Existing() && Existing()->singles_.contains(file)) Existing()->StopSingle(Existing()->singles_.at(file));
}

void VideoPreloader::OnSingleEvent(Single& single, VideoEvent event, VideoError error) {
  if (event == VideoEvent::FirstFrameReady) {
    if (single.play_requested) single.ShowAndPlay();
    return;
  }
  if (event == VideoEvent::Error) LogError("", error);
  // Every event but the first frame ends the request; FinishedPlaying reports true, an error
  // false.
  if (const auto callback = std::exchange(single.completed, nullptr)) callback(event == VideoEvent::FinishedPlaying);
}

// The sequence

void VideoPreloader::PreloadSequence(Name intro, Name loop) {
  VideoPreloader& self = Instance();
  Sequence& sequence = self.sequence_;
  // After an error the names are still there but preload_started is false, so the same pair is
  // opened again.
  if (sequence.intro.preload_started && sequence.intro.file == intro && sequence.loop.file == loop) return;
  sequence.Close();
  self.EnsurePlayer(sequence.intro, Bind<&VideoPreloader::OnIntroEvent>(&self));
  sequence.loop.file = loop;
  sequence.intro.Open(intro, false);
}

void VideoPreloader::PlaySequenceOn(Display display, Name intro, Name loop) {
  PreloadSequence(intro, loop);
  Sequence& sequence = Instance().sequence_;
  // Has to come before the next lines, since it clears the display and the request.
  sequence.Stop();
  sequence.display = display;
  sequence.play_requested = true;
  Attach(display, sequence.intro.player);
  if (sequence.intro.first_frame_ready) sequence.PlayIntro();
}

void VideoPreloader::StopSequence() {
  if (Existing()) Existing()->sequence_.Stop();
}

void VideoPreloader::Sequence::PlayIntro() {
  intro.player->Rewind();
  intro.player->Play();
  Attach(display, intro.player);
}

void VideoPreloader::Sequence::Stop() {
  play_requested = false;
  if (intro.player) intro.player->Rewind();
  // Closing resets preload_started, without which OnIntroEvent would not open the loop on the next
  // run; its file name stays.
  loop.Close();
  const Display former = std::exchange(display, nullptr);
  Detach(former, intro.player);
  Detach(former, loop.player);
}

void VideoPreloader::Sequence::Close() {
  intro.Close();
  intro.file.clear();
  loop.file.clear();
  Stop();
}

void VideoPreloader::OnIntroEvent(VideoEvent event, VideoError error) {
  if (event == VideoEvent::Error) return LogError("sequence intro ", error);
  if (!sequence_.play_requested) return;
  if (event == VideoEvent::FirstFrameReady) return sequence_.PlayIntro();
  // The first event that is neither an error nor the first frame opens the loop; later ones find
  // it started. The intro stays on the display until the loop reports.
  if (!sequence_.display || sequence_.loop.preload_started) return;
  EnsurePlayer(sequence_.loop, Bind<&VideoPreloader::OnLoopEvent>(this));
  sequence_.loop.Open(sequence_.loop.file, true);
}

void VideoPreloader::OnLoopEvent(VideoEvent event, VideoError error) {
  if (event == VideoEvent::Error) return LogError("sequence loop ", error);
  if (!sequence_.play_requested || !sequence_.display) return;
  sequence_.loop.player->Play();
  Attach(sequence_.display, sequence_.loop.player);
}

}  // namespace Match3
