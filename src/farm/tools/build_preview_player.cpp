/*
 * Replays area builds as nested coroutines: PlayPasses repeats whole passes, PlayAreas goes
 * through the areas, PlayArea cuts out the range of tasks, and PlayTogether builds their timeline
 * nodes and waits for them. The nodes in play are also kept in tracked_, because ending the
 * coroutines does not stop them; StopPreview does both. PlayRange lists the areas before it starts
 * a pass.
 */
#include "farm/tools/build_preview_player.h"

#include <algorithm>

#include "core/kit/logging/lumo_log.h"
#include "farm/map/mainland.h"
#include "farm/map/pelk_area.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"

namespace Match3::Mainland {

using namespace Engine;
using LumoKit::LumoLog;
using Timeline::TlNode;
using Timeline::TlNodePtr;

void PelkAreaBuildPreviewPlayer::Start() {
  if (playOnStart) PlayAll();
}

void PelkAreaBuildPreviewPlayer::RefreshAreas() {
  areas_.clear();
  if (!mainland) mainland = GetComponentInParent<Mainland>(true);
  if (!mainland) return;
  for (const auto& child : mainland->GetObject().Children()) {
    const auto area = child->GetComponent<PelkArea>();
    if (area && child->ActiveInHierarchy() && (!area->rooms || area->rooms->empty())) areas_.push_back(area);
  }
}

void PelkAreaBuildPreviewPlayer::RestoreAreas() const {
  // Goes through a copy, so a refresh of areas_ during a Restore cannot upset the loop.
  for (const Ref<PelkArea> area : std::vector(areas_)) {
    if (area) area->Restore();
  }
}

void PelkAreaBuildPreviewPlayer::PlayRange(int32_t from_index, int32_t to_index) {
  RefreshAreas();
  if (!mainland) return LumoLog::Error("ovk/mainland/> PelkAreaBuildPreviewPlayer missing Mainland reference");
  if (areas_.empty()) {
    return LumoLog::Warning("ovk/mainland/> PelkAreaBuildPreviewPlayer found no visible first-level PelkArea");
  }
  // Comes after the checks, so a call that fails them leaves a running preview alone.
  StopPreview();
  main_ = StartCoroutine(PlayPasses(from_index, to_index));
}

void PelkAreaBuildPreviewPlayer::StopPreview() {
  StopAllCoroutines();
  // The list is emptied before the first Stop, so code that runs during a Stop finds no old nodes
  // in it.
  for (const TlNodePtr& node : std::exchange(tracked_, {})) node->Stop();
}

void PelkAreaBuildPreviewPlayer::ResetPreview() {
  StopPreview();
  RefreshAreas();
  RestoreAreas();
}

Task<> PelkAreaBuildPreviewPlayer::PlayPasses(int32_t from_index, int32_t to_index) {
  do {
    const int32_t first_frame = Time::FrameCount();
    if (restoreOnPlay) RestoreAreas();
    if (startDelay > 0) co_await Seconds(startDelay);
    if (areas_.empty()) break;
    co_await PlayAreas(from_index, to_index);
    // A pass with nothing to wait for would loop within one frame.
    if (loopPlayback && Time::FrameCount() == first_frame) co_await NextFrame();
  } while (loopPlayback && IsActiveAndEnabled());
}

Task<> PelkAreaBuildPreviewPlayer::PlayAreas(int32_t from_index, int32_t to_index) {
  std::vector<TaskHandle> side_by_side;
  for (const Ref<PelkArea> area : std::vector(areas_)) {
    if (parallelArea) {
      side_by_side.push_back(StartCoroutine(PlayArea(area, from_index, to_index)));
    } else {
      co_await PlayArea(area, from_index, to_index);
    }
  }
  // When the areas play in turn, the list is empty and the condition holds from the start.
  co_await Until([&] { return std::ranges::all_of(side_by_side, &TaskHandle::IsDone); });
}

Task<> PelkAreaBuildPreviewPlayer::PlayArea(Ref<PelkArea> area, int32_t from_index, int32_t to_index) {
  if (!area || area->Count() == 0) co_return;
  const int32_t highest = area->Count() - 1;
  const int32_t first = std::clamp(from_index, 0, highest);
  // The end is never below the start. With five tasks, 2 to 9 plays 2 to 4, 3 to 1 plays just 3,
  // and 3 to -1 plays 3 and 4.
  const int32_t last = to_index < 0 ? highest : std::clamp(to_index, first, highest);
  std::vector<TaskPtr> tasks(area->tasks->begin() + first, area->tasks->begin() + last + 1);
  // Null entries go only after the cut, so they still count in the indexes.
  std::erase(tasks, nullptr);
  if (parallelTask) co_return co_await PlayTogether(tasks);
  for (size_t i = 0; i < tasks.size(); ++i) {
    if (i > 0 && intervalBetweenTasks > 0) co_await Seconds(intervalBetweenTasks);
    co_await PlayTogether({tasks[i]});
  }
}

Task<> PelkAreaBuildPreviewPlayer::PlayTogether(std::vector<TaskPtr> tasks) {
  std::vector<TlNodePtr> nodes;
  for (const TaskPtr& task : tasks) {
    // A task without a node is not waited for, but its steps are still applied below.
    if (const TlNodePtr node = mainland->BuildStep(task->build, playBuildEndParticle)) {
      nodes.push_back(node);
      tracked_.push_back(node);
    }
  }
  co_await Until([&] { return std::ranges::all_of(nodes, &TlNode::IsOver); });
  // With parallel areas this also drops finished nodes of the other areas, whose own waits use
  // their local lists.
  std::erase_if(tracked_, std::mem_fn(&TlNode::IsOver));
  if (!applyIdleAfterEachBuild) co_return;
  for (const TaskPtr& task : tasks) PelkAnimFactory::ApplySteps(task->build);
}

}  // namespace Match3::Mainland
