// Turns the events of animation clips, and those of the listed skeletons, into one event with the name.
#pragma once

#include "platform/motion/skeleton/skeleton_player.h"

namespace Match3::Lua::Proxy {

class AnimationEventProxy : public Engine::Component {
 public:
  void OnAnimationEvent(const std::string& name) { onEvent.Invoke(name); }
  void OnSkeletonEvent(Engine::TrackEntry::Pointer /*entry*/, const Engine::SkeletonEvent& event) {
    onEvent.Invoke(event.Name);
  }

  std::vector<Engine::Ref<Engine::UiSkeleton>> guiSkeletonList;
  Engine::Event<std::string /*name*/> onEvent;

 protected:
  void OnCreate() override {
    for (const auto skeleton : guiSkeletonList) {
      skeleton->State().OnEvent.Add(Engine::Bind<&AnimationEventProxy::OnSkeletonEvent>(this));
    }
  }
};

}  // namespace Match3::Lua::Proxy
