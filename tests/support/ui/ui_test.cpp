/*
 * Turns object paths into screen points and screen points into injected mouse and keyboard input.
 * An action looks up its object, checks that a pointer would really reach it, injects the input
 * and steps a frame so that the interface reacts. Press and release are stepped separately, so
 * each is seen in a frame of its own.
 */
#include "tests/support/ui/ui_test.h"

#include <algorithm>

#include "platform/base/text.h"
#include "platform/scene/scene_manager.h"
#include "platform/ui/canvas.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/scroll_rect.h"
#include "platform/ui/events/event_system.h"
#include "platform/ui/screen_projection.h"
#include "platform/ui/ui_types.h"

namespace Testing {

using namespace Engine;

namespace {

constexpr int kDragSteps = 10;
constexpr float kRestSeconds = 0.1f;

// Compares from the last name upwards, passing over ancestors that do not match. For
// "Dialog/Title", a Title inside Panel inside Dialog matches: Panel is skipped, Dialog brings left
// from 1 to 0. A Title with no Dialog above it ends with left at 1 and fails.
bool Matches(const SceneObject& object, std::span<const std::string> names) {
  if (object.Name() != names.back()) return false;
  size_t left = names.size() - 1;
  for (const SceneObject* above = object.Parent(); above && left > 0; above = above->Parent()) {
    if (above->Name() == names[left - 1]) --left;
  }
  return left == 0;
}

Ref<SceneObject> TryNamed(std::string_view path) {
  const std::vector<std::string> names = Text::Split(path, "/");
  for (const Ref<SceneObject> object : SceneManager::AllObjects(false)) {
    if (Matches(*object, names)) return object;
  }
  return nullptr;
}

Vector2 Reach(SceneObject& object, Vector2 fraction) {
  // Layout changes made since the last frame must be applied first, or the rectangle would be out
  // of date.
  Canvas::ForceUpdateCanvases();
  RectTransform& box = RectTransform::Of(object);
  const Rect rect = ScreenProjection::Of(box).ToScreen(box, box.Rect());
  const Vector2 point = rect.Min() + rect.Size() * fraction;
  const Ref<SceneObject> hit = EventSystem::Current().Raycast(point).Target;
  // A hit on a descendant counts too, since a button's label may lie over the button itself.
  if (!hit || !hit->GetTransform().IsChildOf(box)) {
    throw InvalidOperationError(Format("The pointer cannot reach '{0}': at {1} it hits {2}", object.Path(), point,
                                       hit ? hit->Path() : "nothing"));
  }
  return point;
}

}  // namespace

UiTest::UiTest(std::initializer_list<TypeRegistry::Registration> types) : SceneTest({RegisterUiTypes}) {
  for (const auto registration : types) Types().Include(registration);
}

void UiTest::LoadCanvas(std::string_view objects) {
  LoadSceneText(R"({ "objects": [{ "name": "Canvas", "Canvas": {}, "GraphicRaycaster": {}, "children": [)" +
                std::string(objects) + "] }] }");
  Step();
}

Ref<SceneObject> UiTest::Named(std::string_view path) {
  if (const auto object = TryNamed(path)) return object;
  throw ArgumentError(Format("There is no active object '{0}'", path));
}

// Looks up without throwing, so a test can also ask about what should be absent.
bool UiTest::IsShown(std::string_view path) { return static_cast<bool>(TryNamed(path)); }

std::string UiTest::TextOf(std::string_view path) { return Named(path)->GetComponentInChildren<TextGraphic>()->Text(); }

Rect UiTest::RectOf(std::string_view path) {
  RectTransform& box = Get<RectTransform>(path);
  return ScreenProjection::Of(box).ToScreen(box, box.Rect());
}

Vector2 UiTest::PointOn(std::string_view path, Vector2 fraction) { return Reach(*Named(path), fraction); }

void UiTest::Hover(std::string_view path) {
  Mouse::MoveTo(PointOn(path));
  Step();
}

void UiTest::ClickAt(Vector2 point, int32_t button) {
  Mouse::Press(point, button);
  Step();
  Mouse::Release(point, button);
  Step();
}

void UiTest::DragFrom(Vector2 point, Vector2 by) {
  Mouse::Press(point);
  Step();
  for (int step = 1; step <= kDragSteps; ++step) {
    // Every position is worked out from the start, so rounding does not add up. With a drag of 50
    // pixels the steps end at 5, 10 and so on up to 50.
    Mouse::MoveTo(point + by * static_cast<float>(step) / kDragSteps);
    Step();
  }
  // The pointer stays still for this long, so the movement just before it does not count as speed
  // at release.
  Step(kRestSeconds);
  Mouse::Release(point + by);
  Step();
}

void UiTest::Wheel(std::string_view path, float notches) {
  Mouse::Scroll(PointOn(path), notches);
  Step();
}

void UiTest::Type(std::string_view path, const std::string& text) {
  Click(path);
  Keyboard::Hit(KeyCode::A, {KeyCode::LeftControl});
  // The old text is selected at this point. Typing replaces it, but typing an empty string would
  // leave it there, so that case needs a key that deletes.
  text.empty() ? Keyboard::Hit(KeyCode::Backspace) : Keyboard::Type(text);
  Step();
}

void UiTest::Hit(KeyCode key, std::initializer_list<KeyCode> modifiers) {
  Keyboard::Hit(key, modifiers);
  Step();
}

void UiTest::Choose(std::string_view path, std::string_view option) {
  Click(path);
  const std::vector<std::string>& options = Get<Dropdown>(path).Options();
  const auto index = std::ranges::find(options, option) - options.begin();
  Ref<SceneObject> item;
  Named(path)->Walk(false, [&](SceneObject& object) {
    // Asking for a Selectable leaves out a plain label that has the same name as the option.
    if (object.Name() == option && object.GetComponent<Selectable>()) item = object;
    return true;
  });
  if (!item) throw ArgumentError(Format("'{0}' shows no option '{1}'", path, option));
  if (const auto scroll = item->GetComponentInParent<ScrollRect>()) {
    // Position 1 is the top of the list and 0 the bottom. With five options, the one at index 1
    // gives 1 - 0.25 = 0.75, and the last gives 0.
    scroll->SetVerticalNormalizedPosition(1 - Mathf::InverseLerp(0, options.size() - 1, index));
  }
  // Aims at the item that was found, not at its name, which another object on the screen may
  // share.
  ClickAt(Reach(*item, {0.5f, 0.5f}));
}

}  // namespace Testing
