// A part of the farm that the player restores task by task. It keeps no progress: the scripts do, and call Restore,
// Stay or Build to match it.
#pragma once

#include "farm/map/area_records.h"
#include "platform/base/event.h"

namespace Match3::Mainland {

class PelkCrop;
class PelkPathPoint;

class PelkArea : public Engine::Component {
 public:
  // Where the farm camera looks, and at which scale.
  Engine::Vector2 anchor;
  float viewScale = 0.5f;
  std::shared_ptr<PelkAreaInteriorInfo> areaInteriorInfo = std::make_shared<PelkAreaInteriorInfo>();
  // Gives the area's own unbuilt look.
  StepList initial;
  Engine::List<TaskPtr> tasks;
  Engine::List<Engine::Ref<PelkRoom>> rooms;
  Engine::List<Engine::Ref<Engine::SceneObject>> interiors;
  Engine::Event<Engine::Ref<PelkPathPoint>> OnArriveNewPoint;
  Engine::Event<Engine::Ref<PelkCrop>> OnHarvestCrop;

  int32_t Count() const { return tasks ? static_cast<int32_t>(tasks->size()) : 0; }

  // The whole area, at once.
  void Restore();
  void Complete();
  // One task: played, or at once. Both go through the Mainland above, and ignore an index that has no task.
  void Build(int32_t index) { Send("BuildStep", index); }
  void Stay(int32_t index) { Send("BuildInit", index); }

 private:
  void Send(std::string_view message, int32_t index);
};

class PelkCrop : public Engine::Component {
 public:
  // For the scripts.
  std::string cropIcon;
  float fromScale = 0.6f;
  float toScale = 1;
  // Set by the scripts.
  Engine::Ref<PelkArea> Area;

  // Tells the area and forgets it, so each assignment of Area gives one harvest.
  void Harvest();
};

// For a button or an animation event.
class PelkCropTrigger : public Engine::Component {
 public:
  // The first active crop on or below the object.
  void Harvest();
};

}  // namespace Match3::Mainland
