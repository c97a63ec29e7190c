// A developer's scene that plays the buildings of an area's skeleton. A building "1a" has the animations "1a_chuxian",
// in which it appears, and "1a_idle"; its number is its group, and each group gets a button.
#pragma once

#include <string>
#include <vector>

#include "platform/scene/component.h"
#include "platform/scene/task.h"

namespace Engine {
class RectTransform;
class TrackEntry;
class UiSkeleton;
}  // namespace Engine

namespace Testings {

class AreaBuildingButtons;

struct AreaBuilding {
  int32_t Index = 0;
  std::string Prefix;

  std::string AnimationNameOfAppear() const { return Prefix + "_chuxian"; }
  std::string AnimationNameOfIdle() const { return Prefix + "_idle"; }
};

struct AreaBuildingGroup {
  int32_t Index = 0;
  std::vector<AreaBuilding> Buildings;
};

// Starts a building on a new track. It is done when the building has appeared; its idle animation then loops on.
class AreaBuildingAnimation {
 public:
  AreaBuildingAnimation(Engine::UiSkeleton& animation, const AreaBuilding& building);
  bool IsDone() const;

 private:
  std::shared_ptr<Engine::TrackEntry> _trackEntry;
};

// The same for all buildings of a group at once.
class AreaBuildingGroupAnimation {
 public:
  AreaBuildingGroupAnimation(Engine::UiSkeleton& animation, const AreaBuildingGroup& group);
  bool IsDone() const;

 private:
  std::vector<AreaBuildingAnimation> buildings_;
};

class AreaBuildingTesting : public Engine::Component {
 public:
  // The first skeleton below it is played, and the others are disabled.
  Engine::Ref<Engine::RectTransform> root;
  Engine::Ref<AreaBuildingButtons> buttons;

  static std::vector<std::string> GetAllSkeletonAnimationNames(const Engine::UiSkeleton& animation);
  // In the order in which their numbers first occur.
  static std::vector<AreaBuildingGroup> GetAllSkeletonAnimationGroups(const Engine::UiSkeleton& animation);

  // Plays the group with that number. One that does not exist is an error line.
  void OnItemClick(int32_t index);
  // Plays the next group in the list.
  void OnPlayButtonClick() { StartCoroutine(Play3(_index++)); }
  void OnAllButtonClick();
  void OnResetButtonClick();

 protected:
  void Start() override;

 private:
  Engine::Task<> Play3(size_t position);

  size_t _index = 0;
  Engine::Ref<Engine::UiSkeleton> _main;
  std::vector<AreaBuildingGroup> _buildingGroups;
};

}  // namespace Testings
