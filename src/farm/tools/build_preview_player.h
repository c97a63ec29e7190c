// For designers: replays the builds of the farm's areas, task by task, without the game's scripts. It plays the active
// direct children of the Mainland that are areas without rooms.
#pragma once

#include "animation/timeline/tl_node.h"
#include "farm/map/area_records.h"
#include "platform/scene/task.h"

namespace Match3::Mainland {

class Mainland;

class PelkAreaBuildPreviewPlayer : public Engine::Component {
 public:
  // Left empty, the nearest one on or above the object.
  Engine::Ref<Mainland> mainland;
  bool playOnStart = false;
  // Before each pass.
  bool restoreOnPlay = true;
  // Applies a task's steps at once after they have played.
  bool applyIdleAfterEachBuild = true;
  bool loopPlayback = false;
  bool parallelArea = false;
  bool parallelTask = false;
  bool playBuildEndParticle = true;
  // In seconds: before each pass, and between tasks that play in turn.
  float startDelay = 0.5f;
  float intervalBetweenTasks = 0.15f;
  int32_t startTaskIndex = 0;
  int32_t endTaskIndex = -1;

  bool IsPlaying() const { return main_.IsRunning(); }
  int32_t VisibleAreaCount() const { return static_cast<int32_t>(areas_.size()); }

  void PlayAll() { PlayRange(0, -1); }
  void PlayConfiguredRange() { PlayRange(startTaskIndex, endTaskIndex); }
  // Both ends count, and are kept within each area's tasks. A negative end is the last task.
  void PlayRange(int32_t from_index, int32_t to_index);
  // Stops the builds too, and restores nothing.
  void StopPreview();
  // Stops, and restores every area.
  void ResetPreview();
  // Finds the root, unless one is set, and lists its areas anew.
  void RefreshAreas();

  // For a tool that has put the settings back to their defaults, or changed them. Settings from a scene file or a clone
  // are validated when the component is created.
  void Reset() { RefreshAreas(); }
  void OnValidate() { RefreshAreas(); }

 protected:
  void OnCreate() override { OnValidate(); }
  void Start() override;
  void OnDisable() override { StopPreview(); }

 private:
  Engine::Task<> PlayPasses(int32_t from_index, int32_t to_index);
  Engine::Task<> PlayAreas(int32_t from_index, int32_t to_index);
  Engine::Task<> PlayArea(Engine::Ref<PelkArea> area, int32_t from_index, int32_t to_index);
  Engine::Task<> PlayTogether(std::vector<TaskPtr> tasks);
  void RestoreAreas() const;

  std::vector<Engine::Ref<PelkArea>> areas_;
  Engine::TaskHandle main_;
  std::vector<Timeline::TlNodePtr> tracked_;
};

}  // namespace Match3::Mainland
