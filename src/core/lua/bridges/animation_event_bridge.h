// Gathers the events of clips, skeletons and timers into one event with a name, for the scripts to listen to.
#pragma once

#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/scene/component.h"

namespace Engine {
class TrackEntry;
class UiSkeleton;
struct SkeletonEvent;
}  // namespace Engine

namespace LumoKit::Bridges {

class AnimationEventBridge final : public Engine::Component {
 public:
  // A target for the events of clips.
  void OnAnimationEvent(std::string name) { onEvent.Invoke(std::move(name)); }
  void OnSkeletonEvent(const std::shared_ptr<Engine::TrackEntry>& entry, const Engine::SkeletonEvent& event);

  // The skeletons that are listed when the bridge is created are listened to from then on.
  std::vector<Engine::Ref<Engine::UiSkeleton>> guiSkeletonList;
  Engine::Event<std::string /*name*/> onEvent;

 private:
  void OnCreate() override;
};

struct AnimationEventItem {
  std::string EventName;
  float Time = 0;  // Scaled seconds after the enabling.
  bool IsTriggered = false;
};

// Raises each item once after every enabling, through the AnimationEventBridge of its object.
class TweenAnimationEventBridge final : public Engine::Component {
 public:
  Engine::Ref<AnimationEventBridge> EventBridge() const { return event_bridge_; }
  float Timer() const { return timer_; }
  // A target for the callbacks of tweens and clips.
  void OnBridgeEvent(std::string name) { event_bridge_->OnAnimationEvent(std::move(name)); }

  std::vector<std::shared_ptr<AnimationEventItem>> EventItems;

 private:
  void OnCreate() override;
  void OnEnable() override;
  void Update() override;

  Engine::Ref<AnimationEventBridge> event_bridge_;
  float timer_ = 0;
};

}  // namespace LumoKit::Bridges
