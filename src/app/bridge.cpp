/*
 * Offers scripts the platform's services: paths, touch and rectangle tests, canvas layers, calls
 * into Java, the keyboard's size and quitting. What must outlast a call, namely the debugging
 * cheat, the activity name and the quit mark, sits in one BridgeState taken from the World. The
 * Java queries that scripts read values from catch an Error and give a fallback, while
 * AndroidCallStatic lets it through.
 */
#include "app/bridge.h"

#include "core/kit/logging/lumo_log.h"
#include "core/lua/lua_notifications.h"
#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/input/input.h"
#include "platform/input/touch_screen.h"
#include "platform/render/layer_mask.h"
#include "platform/render/screen.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"
#include "platform/ui/canvas.h"
#include "platform/ui/screen_projection.h"
#include "platform/vendor/java/java_bridge.h"
#include "script_api/scene/debugging_cheat.h"
#include "services/writable_root.h"

namespace LumoKit {
namespace {

using namespace Engine;

struct BridgeState {
  std::shared_ptr<Match3::DebuggingCheat> debugging_cheat;
  std::optional<std::string> activity_name;
  // Set by the first delayed quit and not cleared here, so later requests do nothing.
  bool shutting = false;
};

BridgeState& State() { return World::Get<BridgeState>(); }

// Hiding is only a change of layer, so the canvases stay active. Objects inactive in the hierarchy
// keep the layer they have.
void MoveCanvases(SceneObject& root, std::string_view layer_name) {
  const int32_t layer = LayerMask::NameToLayer(layer_name);
  for (const Ref<Canvas> canvas : root.GetComponentsInChildren<Canvas>()) {
    if (canvas->GetObject().ActiveInHierarchy()) canvas->GetObject().SetLayer(layer);
  }
}

int32_t MeasureKeyboard() {
  const auto player = Deref(JavaBridge::Class("engine.Player")->Field("currentActivity")).Field("player");
  const auto view = Deref(player).Field("view");
  const auto soft_input = player->Field("softInput");
  if (!view || !soft_input) return 0;
  // The visible frame leaves out the input field's own view as well as the keyboard, so its height
  // is added separately. A screen of 2000 with a frame of 1200 and a field of 100 gives 900.
  const auto input_height = Deref(soft_input->Field("inputView")).Call<int32_t>("getHeight");
  const auto frame = std::make_shared<JavaObject>("android.graphics.Rect");
  // Java fills `frame` during this call, so its height may be read only afterwards.
  view->Call("getWindowVisibleDisplayFrame", {ToValue(frame)});
  return Screen::Height() + input_height - frame->Call<int32_t>("height");
}

// In the next frame, when the script that asked has returned.
Task<> UnloadAndQuit(Ref<Scene> scene) {
  co_await NextFrame();
  SceneManager::UnloadScene(scene);
  Application::Quit();
}

}  // namespace

std::string Bridge::TemporaryRoot() { return JoinPaths({Device::HomeDirectory(), "temp"}); }
std::string Bridge::HotPatchRoot() { return JoinPaths({Device::HomeDirectory(), "assets"}); }
std::string Bridge::WritableRoot() { return Supports::WritableRoot(); }

// A part that begins with a slash discards what came before it: "a", "/b", "c" gives "/b/c".
std::string Bridge::JoinPaths(const std::vector<std::string>& paths) {
  std::string joined;
  for (const std::string& part : paths)
    joined = joined.empty() || part.starts_with('/') ? part : Paths::Combine(joined, part);
  return Paths::Absolute(joined);
}

bool Bridge::TouchUp() {
  if (!TouchScreen::IsSupported()) return Input::GetMouseButtonUp(0);
  // Only the first touch counts; lifting a second finger is not seen.
  return Input::TouchCount() > 0 && Input::GetTouch(0).Phase == TouchPhase::Ended;
}

bool Bridge::Overlaps(RectTransform& first, RectTransform& second) {
  const auto box = [](const RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    // Corners 0 and 2 are taken as opposite ones. Depth is ignored, and a rotated rectangle is
    // judged by the upright box between those two.
    return Rect::FromMinMax(corners[0].XY(), corners[2].XY());
  };
  return box(first).Overlaps(box(second));
}

Vector2 Bridge::ScreenPointToLocalPointInRectangle(RectTransform& rect, Vector2 screen_point, Ref<Camera> camera) {
  // A point that cannot be projected gives (0, 0), which a caller cannot tell from a hit on the
  // rectangle's origin.
  return ScreenProjection(camera).ToLocal(rect, screen_point).value_or(Vector2());
}

Vector3 Bridge::ScreenPointToWorldPointInRectangle(RectTransform& rect, Vector2 screen_point, Ref<Camera> camera) {
  const auto local = ScreenProjection(camera).ToLocal(rect, screen_point);
  return local ? rect.TransformPoint(ToVector3(*local)) : Vector3();
}

void Bridge::HideCanvas(SceneObject& root) { MoveCanvases(root, "Ignore"); }
void Bridge::ShowCanvas(SceneObject& root) { MoveCanvases(root, "UI"); }

std::shared_ptr<Match3::DebuggingCheat> Bridge::DebuggingCheat() { return State().debugging_cheat; }

void Bridge::SetDebuggingCheat(std::shared_ptr<Match3::DebuggingCheat> cheat) {
  State().debugging_cheat = std::move(cheat);
}

std::shared_ptr<Match3::DebuggingCheat> Bridge::SetupDebuggingCheat(std::shared_ptr<Table> table) {
  // The former cheat is disposed of before its successor is built, so the two are never live
  // together. SetDebuggingCheat only swaps the pointer.
  if (const auto former = DebuggingCheat()) former->Dispose();
  return State().debugging_cheat = std::make_shared<Match3::DebuggingCheat>(std::move(table));
}

void Bridge::ClearLuaReferences() {
  LuaNotifications::ClearNotifyToLua();
  // The slot is emptied before Dispose runs, so code reached from there finds no cheat.
  if (const auto former = std::move(State().debugging_cheat)) former->Dispose();
}

std::string Bridge::AndroidActivityName() {
  // For the identifier "a.b" the default is "a.b.Match3Activity".
  return State().activity_name ? *State().activity_name : Application::Identifier() + ".Match3Activity";
}

void Bridge::SetAndroidActivityName(std::string name) { State().activity_name = std::move(name); }

void Bridge::AndroidCallStatic(const std::string& class_name, std::string_view method_name,
                               const std::optional<std::vector<Value>>& args) {
  JavaBridge::Class(class_name)->Call(method_name, args.value_or(std::vector<Value>()));
}

bool Bridge::ShowPrivacyDialog(const std::vector<Value>& texts) {
  try {
    AndroidCallStatic(AndroidActivityName(), "ShowPrivacyDialog", texts);
    // True means that the Java call returned, not that the player agreed to anything.
    return true;
  } catch (const Error& error) {
    LumoLog::WarningFormat("ShowPrivacyDialog failed: {0}", error);
    return false;
  }
}

int32_t Bridge::Keyboard_height() {
  try {
    return MeasureKeyboard();
  } catch (const Error&) {
    // A failed measurement looks the same as a closed keyboard, and Keyboard_area then gives an
    // empty rectangle.
    return 0;
  }
}

Rect Bridge::Keyboard_area() {
  const int32_t height = Keyboard_height();
  return height > 0 ? Rect{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(height)} : Rect();
}

double Bridge::GetBootMonotonicSeconds() {
  try {
    // The clock counts milliseconds since boot, sleep included. The cast comes before the division
    // to keep the fraction: 123456 gives 123.456.
    return static_cast<double>(JavaBridge::Class("android.os.SystemClock")->Call<int64_t>("elapsedRealtime")) / 1000;
  } catch (const Error& error) {
    LumoLog::WarningFormat("GetBootMonotonicSeconds fallback to app monotonic: {0}", error);
    // This clock has another zero point, so its values must not be compared with those since boot.
    return Clock::RealSeconds();
  }
}

bool Bridge::IsDelayedQuitEnabled() { return Device::Facts().memory_megabytes < 4096; }

void Bridge::QuitApplication() {
  // Devices with 4096 megabytes or more quit at once; those below go through the scene unload
  // first.
  if (!IsDelayedQuitEnabled()) return Application::Quit();
  if (std::exchange(State().shutting, true)) return;
  // Must be read before the next line makes the empty scene the active one, or that scene would be
  // unloaded instead.
  const Ref<Scene> playing = SceneManager::ActiveScene();
  SceneManager::SetActiveScene(*SceneManager::CreateScene("quit"));
  UnloadAndQuit(playing);
}

std::optional<std::string_view> Bridge::TruncateString(std::optional<std::string_view> text, int32_t count) {
  // Comes before the count is checked, so a missing or empty text passes even with a negative
  // count. The result is a view, so the caller's text must outlive it.
  if (!text || text->empty()) return text;
  if (count < 0) throw OutOfRangeError(Format("A text cannot be cut to {0} characters", count));
  return Text::Left(*text, static_cast<size_t>(count));
}

}  // namespace LumoKit
