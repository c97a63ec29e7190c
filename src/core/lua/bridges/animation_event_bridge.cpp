/*
 * Passes skeleton events and timed items on to the AnimationEventBridge's one event. The timer
 * restarts and the items are armed at each enabling; Update then raises those that are due, in
 * list order and not by time.
 */
#include "core/lua/bridges/animation_event_bridge.h"

#include "platform/base/checked.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

using namespace Engine;

namespace LumoKit::Bridges {

void AnimationEventBridge::OnCreate() {
  for (const Ref<UiSkeleton>& skeleton : guiSkeletonList) {
    skeleton->State().OnEvent.Add(Bind<&AnimationEventBridge::OnSkeletonEvent>(this));
  }
}

void AnimationEventBridge::OnSkeletonEvent(const std::shared_ptr<TrackEntry>& /*entry*/, const SkeletonEvent& event) {
  OnAnimationEvent(event.Name);
}

void TweenAnimationEventBridge::OnCreate() { event_bridge_ = GetComponent<AnimationEventBridge>(); }

void TweenAnimationEventBridge::OnEnable() {
  timer_ = 0;
  for (const auto& item : EventItems) Deref(item, "an event item").IsTriggered = false;
}

void TweenAnimationEventBridge::Update() {
  timer_ += Time::DeltaTime();
  // A listener may change the list, or enable this anew, which arms the items again.
  for (size_t i = 0; i < EventItems.size(); ++i) {
    AnimationEventItem& item = Deref(EventItems[i], "an event item");
    // With frames of 0.1 seconds, an item at 0.25 is raised in the third.
    if (item.IsTriggered || item.Time > timer_) continue;
    // Marked before the call: a listener that enables this anew arms the item again, and marking
    // it afterwards would undo that.
    item.IsTriggered = true;
    OnBridgeEvent(item.EventName);
  }
}

}  // namespace LumoKit::Bridges
