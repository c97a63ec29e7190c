// Opens videos ahead of time, so that they appear on a display without a gap: single videos, each with a player of its
// own, and one sequence of an intro and a loop. File names are paths below the writable directory. A file is never
// opened inside the call that asks for it. Main thread only.
#pragma once

#include <map>

#include "platform/vendor/video/video_display.h"

namespace Match3 {

class VideoPreloader : public Engine::Component {
 public:
  using Display = Engine::Ref<Engine::VideoDisplay>;
  using Name = const std::string&;

  static constexpr std::string_view PlayerObjectName = "VideoPreloader";

  static void Preload(Name file) { Instance().PreloadSingle(file, false); }
  static void PreloadLoop(Name file) { Instance().PreloadSingle(file, true); }
  static void PlayOn(Display display, Name file) { Instance().PlaySingle(display, file, false, {}, {}); }
  static void PlayLoopOn(Display display, Name file) { Instance().PlaySingle(display, file, true, {}, {}); }
  // Each callback runs at most once, and never after a later request or a stop. The second gets false for an error.
  static void PlayOnWithCallback(Display display, Name file, Engine::Action<> started,
                                 Engine::Action<bool /*ok*/> completed) {
    Instance().PlaySingle(display, file, false, std::move(started), std::move(completed));
  }
  // Of the video that was last asked to play, or of that file. It stays open, at its first frame.
  static void Stop();
  static void Stop(Name file);

  // The loop is opened only when the intro has finished, so that one of them decodes at a time.
  static void PreloadSequence(Name intro, Name loop);
  static void PlaySequenceOn(Display display, Name intro, Name loop);
  // The intro stays open.
  static void StopSequence();

  // Closes every player of that file, so that it can be replaced.
  static void PrepareForOverwrite(Name file);
  static void Release();

 protected:
  void Update() override;
  void OnDestroy() override;

 private:
  // One file on one player. Closing the player also cancels an open that has not happened yet.
  struct Video {
    void Open(Name name, bool loop);
    void Close();

    Engine::Ref<Engine::VideoPlayer> player;
    std::string file;
    bool preload_started = false;
    bool first_frame_ready = false;
  };
  struct Single : Video {
    void ShowAndPlay();
    void Stop();

    Display display;
    bool play_requested = false;
    Engine::Action<> started;
    Engine::Action<bool> completed;
  };
  struct Sequence {
    void PlayIntro();
    void Stop();
    void Close();

    Video intro;
    Video loop;
    Display display;
    bool play_requested = false;
  };
  using Handler = Engine::Action<Engine::VideoEvent, Engine::VideoError>;

  static VideoPreloader& Instance();
  void EnsurePlayer(Video& video, Handler handler);
  Single& PreloadSingle(Name file, bool loop);
  void PlaySingle(Display display, Name file, bool loop, Engine::Action<> started, Engine::Action<bool> completed);
  void StopSingle(Single& single);
  void OnSingleEvent(Single& single, Engine::VideoEvent event, Engine::VideoError error);
  void OnIntroEvent(Engine::VideoEvent event, Engine::VideoError error);
  void OnLoopEvent(Engine::VideoEvent event, Engine::VideoError error);

  std::map<std::string, Single> singles_;  // Entries are never removed.
  Single* current_ = nullptr;
  Sequence sequence_;
};

}  // namespace Match3
