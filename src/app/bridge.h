// The scripts' facade of the host. Most of what they find in it only forwards, and is joined up in bridge_types.cpp;
// this is the part with logic of its own. Main thread only.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/rect.h"
#include "platform/reflect/table.h"

namespace Engine {
class Camera;
class RectTransform;
class SceneObject;
}  // namespace Engine

namespace Match3 {
class DebuggingCheat;
}

namespace LumoKit {

class Bridge {
 public:
  // Absolute and normalised, with no final slash. None of the folders is made here.
  static std::string TemporaryRoot();
  static std::string HotPatchRoot();
  static std::string WritableRoot();
  static std::string ArchiveDirectory() { return JoinWritePath("archive"); }
  static std::string CacheDirectory() { return JoinWritePath("cache"); }
  // A rooted part discards those before it.
  static std::string JoinPaths(const std::vector<std::string>& paths);
  static std::string JoinWritePath(std::string path) { return JoinPaths({WritableRoot(), std::move(path)}); }

  // On a touch screen this ignores the mouse, unlike EventSystemExt.
  static bool TouchUp();
  // Touching along an edge is no overlap.
  static bool Overlaps(Engine::RectTransform& first, Engine::RectTransform& second);
  // Without a camera the rectangle is on an overlay. A rectangle seen edge-on gives zero.
  static Engine::Vector2 ScreenPointToLocalPointInRectangle(Engine::RectTransform& rect, Engine::Vector2 screen_point,
                                                            Engine::Ref<Engine::Camera> camera);
  static Engine::Vector3 ScreenPointToWorldPointInRectangle(Engine::RectTransform& rect, Engine::Vector2 screen_point,
                                                            Engine::Ref<Engine::Camera> camera);
  // Moves the objects of the active canvases at or below `root` to the layer "Ignore", or back to "UI".
  static void HideCanvas(Engine::SceneObject& root);
  static void ShowCanvas(Engine::SceneObject& root);

  // The scripts' options in the debug console. A new set disposes of the one before.
  static std::shared_ptr<Match3::DebuggingCheat> DebuggingCheat();
  static void SetDebuggingCheat(std::shared_ptr<Match3::DebuggingCheat> cheat);
  static std::shared_ptr<Match3::DebuggingCheat> SetupDebuggingCheat(std::shared_ptr<Engine::Table> table);
  // Forgets those and the notification callback.
  static void ClearLuaReferences();

  static std::string AndroidActivityName();
  static void SetAndroidActivityName(std::string name);
  static void AndroidCallStatic(const std::string& class_name, std::string_view method_name,
                                const std::optional<std::vector<Engine::Value>>& args);
  // False, with a warning, when the call fails.
  static bool ShowPrivacyDialog(const std::vector<Engine::Value>& texts);
  // In pixels; 0 when the activity does not tell.
  static int32_t Keyboard_height();
  static Engine::Rect Keyboard_area();
  // Deep sleep included. Falls back to the application's clock, with a warning.
  static double GetBootMonotonicSeconds();

  // On a device with little memory the active scene is unloaded first.
  static bool IsDelayedQuitEnabled();
  static void QuitApplication();

  // Counts characters.
  static std::optional<std::string_view> TruncateString(std::optional<std::string_view> text, int32_t count);
};

}  // namespace LumoKit
