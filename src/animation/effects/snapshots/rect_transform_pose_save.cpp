/*
 * Stores and restores the layout of one rectangle as named poses, and can turn them into snapshots
 * for ObjectsStateSave. Each converted pose becomes a snapshot with a single state, whose entries
 * point into the snapshot's own vector lists.
 */
#include "animation/effects/snapshots/rect_transform_pose_save.h"

#include <algorithm>

#include "animation/effects/snapshots/objects_state_save.h"
#include "core/kit/logging/lumo_log.h"

namespace Match3 {
namespace {

using namespace Engine;

std::shared_ptr<Snapshot> SnapshotOf(const RectTransformPose& pose, RectTransform& box) {
  using enum EObjectProperty;
  // The numbers are places in the two lists filled below, so both must change together: the
  // pivot's 4 reads vector2List[4], and the scale's 1 reads vector3List[1].
  constexpr ObjectProperty kEntries[] = {
      {RectTransformAnchorMin, 0}, {RectTransformAnchorMax, 1}, {RectTransformAnchoredPosition, 2},
      {RectTransformSizeDelta, 3}, {RectTransformPivot, 4},     {RectTransformLocalEulerAngles, 0},
      {RectTransformLocalScale, 1}};
  const auto state = std::make_shared<ObjectState>(ObjectState{&box});
  for (const ObjectProperty entry : kEntries) state->properties.push_back(std::make_shared<ObjectProperty>(entry));

  const auto snapshot = std::make_shared<Snapshot>();
  snapshot->key = pose.name;
  snapshot->objectStates = {state};
  snapshot->vector2List = {pose.anchorMin, pose.anchorMax, pose.anchoredPosition, pose.sizeDelta, pose.pivot};
  snapshot->vector3List = {pose.euler, pose.scale};
  return snapshot;
}

}  // namespace

// The new pose is built in full before it is assigned, so the name survives while the other fields
// are replaced.
void RectTransformPose::Save(const RectTransform& box) {
  *this = {name,        box.AnchorMin(),        box.AnchorMax(), box.AnchoredPosition(), box.SizeDelta(),
           box.Pivot(), box.LocalEulerAngles(), box.LocalScale()};
}

void RectTransformPose::Load(RectTransform& box) const {
  box.SetShape({anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta});
  box.SetLocalEulerAngles(euler);
  box.SetLocalScale(scale);
}

void RectTransformPoseSave::LoadPose(std::string_view key) {
  // The first pose with the name wins, and null poses are passed over. Without a match the index
  // equals the size, say 3 for 3 poses, which the other overload ignores.
  const auto found = std::ranges::find_if(poses, [&](const auto& pose) { return pose && pose->name == key; });
  LoadPose(static_cast<int32_t>(found - poses.begin()));
}

void RectTransformPoseSave::LoadPose(int32_t index) {
  if (index >= 0 && index < std::ssize(poses)) Deref(poses[index], "the pose").Load(Box());
}

void RectTransformPoseSave::ConvertToObjectsStateSave() {
  const auto snapshots = MakeList<std::shared_ptr<Snapshot>>();
  for (const auto& pose : poses) snapshots->push_back(SnapshotOf(Deref(pose, "the pose"), Box()));
  // The list is complete before the component is fetched, so a failure in the loop leaves an
  // existing ObjectsStateSave as it was.
  GetObject().GetOrAddComponent<ObjectsStateSave>()->snapshots = snapshots;
  LumoKit::LumoLog::DebugFormat("Converted {0} poses to ObjectsStateSave snapshots", poses.size());
  // This comes last because the log line above still reads poses.
  DestroyImmediate(this);
}

}  // namespace Match3
