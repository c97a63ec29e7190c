// What a scene says about areas and their tasks. Apart from the steps, the host only keeps it for the scripts.
#pragma once

#include <string>

#include "farm/steps/pelk_build_step.h"
#include "platform/base/vector.h"
#include "platform/scene/component.h"

namespace Match3::Mainland {

class PelkArea;

struct PelkBuildingTask {
  bool isBuildingTask = false;
  std::string buildingMaskPath = "Groups/Area/jianzao";
  float buildingMaskScale = 1;
  Engine::Vector2 buildingMaskOffset;
  int32_t orderInLayer = 0;
};

struct PelkExploreTask {
  bool isExploreTask = false;
  int32_t roomIndex = 0;
};

struct PelkInteriorTask {
  Engine::Ref<Engine::SceneObject> targetInterior;
  std::string targetInteriorName;
  int32_t taskIndex = 0;

  // The name that is given, or else the object's.
  std::string GetTargetInteriorName() const;
  bool IsInteriorTask() const { return !GetTargetInteriorName().empty(); }
};

struct PelkHarvestTask {
  bool isHarvestTask = false;
  Engine::Ref<Engine::SceneObject> rootObj;
  // A pointing finger with a TweenPath.
  Engine::Ref<Engine::SceneObject> fingerObj;
  std::string flyIcon;

  // Shows the finger until its path is complete; for good when it has none.
  void PlayHarvestAnimation() const;
};

struct PelkBuildTask {
  // Where the farm camera looks, and at which scale.
  Engine::Vector2 anchor;
  float viewScale = 0;
  std::shared_ptr<PelkBuildingTask> buildingTask = std::make_shared<PelkBuildingTask>();
  std::shared_ptr<PelkExploreTask> exploreTask;
  std::shared_ptr<PelkInteriorTask> interiorTask;
  std::shared_ptr<PelkHarvestTask> harvestTask;
  // Gives the unbuilt look.
  StepList initial;
  StepList build;
  StepList loop;
};

using TaskPtr = std::shared_ptr<PelkBuildTask>;

struct PelkAreaInteriorInfo {
  Engine::Ref<PelkArea> outsideArea;
  int32_t outsideRoomIndex = 0;
  std::string insideTag;
  std::string nextAreaInsideTag;
  std::string interiorReturnKey;
  Engine::Vector2 interiorReturnAnchor;
};

class PelkRoom : public Engine::Component {
 public:
  Engine::Ref<Engine::SceneObject> interiorLand;
  std::string reviewEntryKey;
  Engine::Vector2 reviewEntryAnchor;
};

struct PelkAreaInfo {
  std::string name;
  std::shared_ptr<PelkAreaInteriorInfo> areaInteriorInfo;
  float viewScale = 0;
  Engine::Vector3 offset;
  Engine::Vector3 angle;
  Engine::Vector3 scale;
  Engine::Vector3 anchor;
};

// The shape of Mainland::areaInfoJson.
struct MainlandPO {
  Engine::List<std::shared_ptr<PelkAreaInfo>> areaInfo;
};

}  // namespace Match3::Mainland
