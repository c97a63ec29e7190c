// The running application as the scene sees it: its start, whether it is paused or has the focus, and its end.
#pragma once

#include <string>
#include <string_view>

#include "platform/base/delegate.h"
#include "platform/base/event.h"

namespace Engine {

class Component;

// In the order in which they come.
enum class StartMoment {
  SubsystemRegistration,
  AfterAssembliesLoaded,
  BeforeSplashScreen,
  BeforeSceneLoad,
  AfterSceneLoad
};

class Application {
 public:
  static void OnStart(StartMoment moment, Action<> hook);
  // Runs the start hooks, with the first scene loaded before the last of them. A hook's error is logged.
  static void Start(std::string_view first_scene);

  // From "application.json" among the built-in resources. A missing file or member is an error for whoever asks.
  static std::string Name();
  static std::string Identifier();
  static std::string Version();

  // False while a tool shows content without playing it.
  static bool IsPlaying();
  static void SetPlaying(bool playing);

  // The setters are for whoever owns the window. They tell the components when the state changes.
  static bool IsPaused();
  static void SetPaused(bool paused);
  static bool IsFocused();
  static void SetFocused(bool focused);

  // Frames per second; 0 or less leaves the pace to the display.
  static int32_t TargetFrameRate();
  static void SetTargetFrameRate(int32_t rate);

  // Asks the program to end after this frame.
  static void Quit(int32_t exit_code = 0);
  static bool QuitRequested();
  static int32_t ExitCode();
  // For the window's close button. It quits, unless the handler answers that it sees to that itself.
  static void CloseWindow();
  static void SetCloseHandler(Delegate<bool()> handler);
  // For the program, after its last frame: saves the preferences, raises Quitting and tells the components.
  static void AnnounceQuit();
  static Event<>& Quitting();

 private:
  template <class Tell>
  static void TellComponents(Tell tell);
};

}  // namespace Engine
