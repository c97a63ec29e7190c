#include "platform/scene/application.h"

#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/scene/content.h"
#include "platform/scene/preference_store.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

struct ApplicationState {
  std::vector<std::pair<StartMoment, Action<>>> start_hooks;
  Event<> quitting;
  std::optional<int32_t> exit_code;
  Delegate<bool()> close_handler;
  int32_t target_frame_rate = -1;
  bool playing = true;
  bool paused = false;
  bool focused = true;
};

ApplicationState& State() { return World::Get<ApplicationState>(); }

struct Identity {
  static constexpr std::string_view kFile = "application.json";
  const Json record = ParseJson(Resources::Library().Read(kFile), kFile);
};

std::string Identify(std::string_view member) {
  return RequiredMember<std::string>(World::Get<Identity>().record, member);
}

void RunHooks(StartMoment moment) {
  for (size_t i = 0; i < State().start_hooks.size(); ++i) {
    if (State().start_hooks[i].first == moment) CatchAndLog(State().start_hooks[i].second);
  }
}

}  // namespace

template <class Tell>
void Application::TellComponents(Tell tell) {
  for (const Ref<Component> component : FindObjectsOfType<Component>()) {
    if (component && component->created_) CatchAndLog([&] { tell(*component); });
  }
}

void Application::OnStart(StartMoment moment, Action<> hook) {
  State().start_hooks.emplace_back(moment, std::move(hook));
}

void Application::Start(std::string_view first_scene) {
  using enum StartMoment;
  const std::string path = SceneManager::LocateScene(Resources::Library(), first_scene);
  for (const auto moment : {SubsystemRegistration, AfterAssembliesLoaded, BeforeSplashScreen, BeforeSceneLoad}) {
    RunHooks(moment);
  }
  SceneManager::LoadScene(path);
  RunHooks(AfterSceneLoad);
}

std::string Application::Name() { return Identify("name"); }
std::string Application::Identifier() { return Identify("identifier"); }
std::string Application::Version() { return Identify("version"); }

bool Application::IsPlaying() { return State().playing; }
void Application::SetPlaying(bool playing) { State().playing = playing; }

bool Application::IsPaused() { return State().paused; }

void Application::SetPaused(bool paused) {
  if (std::exchange(State().paused, paused) == paused) return;
  TellComponents([paused](Component& component) { component.OnApplicationPause(paused); });
}

bool Application::IsFocused() { return State().focused; }

void Application::SetFocused(bool focused) {
  if (std::exchange(State().focused, focused) == focused) return;
  TellComponents([focused](Component& component) { component.OnApplicationFocus(focused); });
}

int32_t Application::TargetFrameRate() { return State().target_frame_rate; }
void Application::SetTargetFrameRate(int32_t rate) { State().target_frame_rate = rate; }

void Application::Quit(int32_t exit_code) { State().exit_code = exit_code; }
bool Application::QuitRequested() { return State().exit_code.has_value(); }
int32_t Application::ExitCode() { return State().exit_code.value_or(0); }

void Application::SetCloseHandler(Delegate<bool()> handler) { State().close_handler = std::move(handler); }

void Application::CloseWindow() {
  bool handled = false;
  if (State().close_handler) CatchAndLog([&] { handled = State().close_handler(); });
  if (!handled) Quit();
}

void Application::AnnounceQuit() {
  // The world's end saves them too, but a script or a slow disk may hold it up until the program is ended by force.
  CatchAndLog([] { SharedPreferences().Save(); });
  CatchAndLog([] { Quitting().Invoke(); });
  TellComponents([](Component& component) { component.OnApplicationQuit(); });
}

Event<>& Application::Quitting() { return State().quitting; }

}  // namespace Engine
