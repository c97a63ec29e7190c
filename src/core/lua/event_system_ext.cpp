/*
 * Answers polls about the pointer from the current input, and about the selection from the current
 * event system. Tap detection alone keeps state between calls: one start point, held in the World.
 * The name and object tests begin at the selected object, and the forms that accept children climb
 * from it through its parents.
 */
#include "core/lua/event_system_ext.h"

#include "core/kit/utilities/optimize_lua_gc.h"
#include "platform/input/input.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"
#include "platform/ui/events/event_system.h"

using namespace Engine;
using Match3::OptimizeLuaGC;

namespace LumoKit {
namespace {

struct TapDetector {
  // Where the watched press began; nothing once it has strayed or ended.
  std::optional<Vector2> start;
};

bool PrimaryTouchIs(TouchPhase phase) { return Input::TouchCount() > 0 && Input::GetTouch(0).Phase == phase; }

template <class Match>
bool SelectedOrAbove(Match match) {
  // With nothing selected the loop does not run and the answer is false.
  for (const SceneObject* object = EventSystemExt::CurrentSelectedGameObject().Get(); object;
       object = object->Parent()) {
    if (match(*object)) return true;
  }
  return false;
}

}  // namespace

bool EventSystemExt::TouchDown() { return Input::GetMouseButtonDown(0) || PrimaryTouchIs(TouchPhase::Began); }
bool EventSystemExt::TouchUp() { return Input::GetMouseButtonUp(0) || PrimaryTouchIs(TouchPhase::Ended); }

Vector2 EventSystemExt::CurrentInputPos() {
  if (Input::TouchCount() > 0) return Input::GetTouch(0).Position;
  return {Input::MousePosition().x, Input::MousePosition().y};
}

bool EventSystemExt::IsTap() {
  std::optional<Vector2>& start = World::Get<TapDetector>().start;
  // A press restarts the watch, replacing a start whose release was not seen.
  if (TouchDown()) {
    start = CurrentInputPos();
    return false;
  }
  // Squares are compared, so the limit is 12 * 12 = 144: a move of (8, 8) gives 128 and stays a
  // tap, one of (9, 8) gives 145 and ends it. Coming back later does not restore the start.
  if (start && (CurrentInputPos() - *start).SqrMagnitude() > kTapMoveThresholdPx * kTapMoveThresholdPx) start.reset();
  // The exchange runs only on a release, and it empties the start so that one press yields at most
  // one tap.
  return TouchUp() && std::exchange(start, std::nullopt).has_value();
}

Ref<SceneObject> EventSystemExt::CurrentSelectedGameObject() { return EventSystem::Current().CurrentSelectedObject(); }

bool EventSystemExt::IsTouchOnName(std::optional<std::string_view> name) {
  const Ref<SceneObject> selected = CurrentSelectedGameObject();
  return selected && selected->Name() == name;
}

bool EventSystemExt::IsTouchOnNameOrItsChildren(std::optional<std::string_view> name) {
  return SelectedOrAbove([&](const SceneObject& object) { return object.Name() == name; });
}

bool EventSystemExt::IsTouchOnObject(Ref<SceneObject> object) {
  // The null test comes first, or a null argument would match when nothing is selected.
  return object && object == CurrentSelectedGameObject();
}

bool EventSystemExt::IsTouchOnObjectOrItsChildren(Ref<SceneObject> object) {
  return SelectedOrAbove([&](const SceneObject& candidate) { return object == &candidate; });
}

bool EventSystemExt::IsTouchOnName_NoGC(int32_t text_index) {
  return IsTouchOnName(OptimizeLuaGC::GetString(text_index));
}

bool EventSystemExt::IsTouchOnNameOrItsChildren_NoGC(int32_t text_index) {
  return IsTouchOnNameOrItsChildren(OptimizeLuaGC::GetString(text_index));
}

}  // namespace LumoKit
