// A character of the farm. Several areas may hold versions of the same one: shortly after one is enabled, only the
// newest of the active ones stays.
#pragma once

#include <string>

#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace Engine {
class Animator;
}

namespace Match3::Mainland {

class PelkFarmer : public Engine::Component {
 public:
  // Turned to face the way it walks.
  Engine::Ref<Engine::Transform> body;
  // Shared by the versions of one character. Without a type, or with the index 0, it does not look for the others.
  std::string npcType;
  int32_t npcIndex = 0;

  // The first on or below the object, active or not.
  Engine::Ref<Engine::Animator> Animator();

  void SetAnimation(std::string name);
  // The empty name means the one that was set last. Both are false without an animator, and in another state.
  bool IsAnimationPlaying(std::string_view name);
  bool IsAnimationOver(std::string_view name);

 protected:
  void OnEnable() override;

 private:
  // Absent unless that state is the current one.
  std::optional<float> NormalizedTimeOf(std::string_view name);
  Engine::Task<> KeepNewestVersionSoon();
  void KeepNewestVersion();

  Engine::Ref<Engine::Animator> animator_;
  std::string animation_name_;
};

}  // namespace Match3::Mainland
