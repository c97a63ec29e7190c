/*
 * Carries the settings of the first scene over into SceneEntryValues and starts the game from them
 * once. The camera in those shared values serves as the mark that a scene has been taken on, and
 * both components test it. ErrorHook runs beside this and copies serious log messages to the same
 * values and to the crash log.
 */
#include "app/scene_entry.h"

#include <thread>

#include "app/game_entry.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/scene_entry_values.h"
#include "platform/base/log.h"
#include "platform/render/shader.h"
#include "platform/scene/main_thread.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/world.h"
#include "platform/vendor/crash/crash_log.h"

namespace Match3 {
namespace {

using namespace Engine;

void RecordError(const std::string& text) {
  SceneEntryValues::Get().LastError = text;
  CrashLog::Add(text);
}

// Its members are set up in the order of their declaration, so the hook must stay last: a message
// may arrive as soon as it is added, and OnMessage needs the thread's id and the poster.
class ErrorHook {
 public:
  ~ErrorHook() { Log::RemoveHook(hook_); }

 private:
  // Any thread may log. A script's error has its traceback in the message; the host keeps none.
  void OnMessage(LogType type, std::string_view message) const {
    if (type != LogType::Exception && type != LogType::Assert) return;
    const std::string text = std::string(message) + "\n";
    if (std::this_thread::get_id() == main_thread_id_) return RecordError(text);
    // The text is captured by value, because the message is only a view and this runs later.
    main_thread_.Post([text] { RecordError(text); });
  }

  const std::thread::id main_thread_id_ = std::this_thread::get_id();
  const MainThread main_thread_;
  const Log::HookId hook_ = Log::AddHook([this](LogType type, std::string_view message) { OnMessage(type, message); });
};

}  // namespace

void SceneEntry::ConfigureLogSystem() { World::Get<ErrorHook>(); }

void SceneEntry::OnCreate() {
  SceneEntryValues& values = SceneEntryValues::Get();
  if (values.GameCamera) return;
  values.GameCamera = gameCamera;
  values.SceneCamera = sceneCamera;
  // The cameras are already replaced here, while the settings below keep the values of the first
  // launch.
  if (GameEntry::Exists()) return GameEntry::TakeSceneParts();
  ConfigureLogSystem();
  values.FromEditor = fromEditor;
  values.LuaStartMethod = luaStartMethod;
  // LooseFiles is always turned into Host; another mode is kept unless both the SDK and the game
  // are set to production.
  const bool must_host = AssetPlayMode == PlayMode::LooseFiles || (Applet::SdkProduction() && Applet::GameProduction());
  values.AssetPlayMode = must_host ? PlayMode::Host : AssetPlayMode;
  if (eg_SVC) eg_SVC->WarmUp();
  SceneObject::Create("GameEntry")->AddComponent<GameEntry>();
}

void FirstSceneOnly::OnCreate() {
  if (SceneEntryValues::Get().GameCamera) DestroyImmediate(GetObject());
}

}  // namespace Match3
