// Pointer callbacks for the scripts, with one component for each kind of event. Being event triggers, the listeners
// take every pointer event on their object, so a drag that starts there does not reach a scroll view above.
#pragma once

#include "platform/scene/scene_object.h"
#include "platform/ui/events/event_trigger.h"

namespace Match3 {

using PointerCallbacks = Engine::Event<Engine::Ref<Engine::SceneObject>, Engine::PointerEvent>;

// Scripts call the two templates AddClick, RemoveClick and so on.
class UIEventListener : public Engine::EventTrigger {
 public:
  using PointerEventDelegate = PointerCallbacks::Listener;

  template <class Listener>
  static void Add(Engine::SceneObject& object, const PointerEventDelegate& callback) {
    object.GetOrAddComponent<Listener>()->callbacks.Add(callback);
  }
  // The component stays.
  template <class Listener>
  static void Remove(Engine::SceneObject& object, const PointerEventDelegate& callback) {
    if (const auto listener = object.GetComponent<Listener>()) listener->callbacks.Remove(callback);
  }
};

// Scripts and scene files know `callbacks` as onClick, onDown and so on.
struct PointerListener : Engine::EventTrigger {
  PointerCallbacks callbacks;

 protected:
  void Forward(const Engine::PointerEvent& event) const { callbacks.Invoke(GetObject(), event); }
};

struct ClickListener final : PointerListener {
  void OnPointerClick(const Engine::PointerEvent& event) override {
    EventTrigger::OnPointerClick(event);
    Forward(event);
  }
};

struct DownListener final : PointerListener {
  void OnPointerDown(const Engine::PointerEvent& event) override { Forward(event); }
};

struct EnterListener final : PointerListener {
  void OnPointerEnter(const Engine::PointerEvent& event) override { Forward(event); }
};

struct ExitListener final : PointerListener {
  void OnPointerExit(const Engine::PointerEvent& event) override { Forward(event); }
};

struct UpListener final : PointerListener {
  void OnPointerUp(const Engine::PointerEvent& event) override { Forward(event); }
};

struct DragListener final : PointerListener {
  void OnDrag(const Engine::PointerEvent& event) override { Forward(event); }
};

}  // namespace Match3
