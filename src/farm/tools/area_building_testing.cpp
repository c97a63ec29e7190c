/*
 * Plays a skeleton's buildings in numbered groups, to see how they appear. Start keeps one
 * skeleton, sorts its animations into _buildingGroups and gives their numbers to the buttons. Each
 * way of playing starts Play3 with a position in that list, and Play3 waits on an animation object
 * that gives each building its own track.
 */
#include "farm/tools/area_building_testing.h"

#include <algorithm>

#include "farm/tools/area_building_buttons.h"
#include "platform/base/numbers.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/waits.h"
#include "platform/ui/rect_transform.h"

namespace Testings {

using namespace Engine;

AreaBuildingAnimation::AreaBuildingAnimation(UiSkeleton& animation, const AreaBuilding& building) {
  SkeletonState& state = animation.State();
  // The count is the first index past the tracks in use: with tracks 0 and 1 taken, the building
  // gets 2 and disturbs neither.
  const int32_t track = state.TrackCount();
  _trackEntry = state.SetAnimation(track, building.AnimationNameOfAppear(), false);
  // Queued behind the appearing animation on the same track. _trackEntry stays with the first one,
  // because a looping animation would be no sign of the end.
  state.AddAnimation(track, building.AnimationNameOfIdle(), true);
}

bool AreaBuildingAnimation::IsDone() const { return _trackEntry->IsComplete(); }

AreaBuildingGroupAnimation::AreaBuildingGroupAnimation(UiSkeleton& animation, const AreaBuildingGroup& group) {
  animation.GetObject().SetActive(true);
  for (const AreaBuilding& building : group.Buildings) buildings_.emplace_back(animation, building);
}

bool AreaBuildingGroupAnimation::IsDone() const {
  return std::ranges::all_of(buildings_, &AreaBuildingAnimation::IsDone);
}

std::vector<std::string> AreaBuildingTesting::GetAllSkeletonAnimationNames(const UiSkeleton& animation) {
  return Deref(animation.Data(), "the skeleton's data").AnimationNames();
}

std::vector<AreaBuildingGroup> AreaBuildingTesting::GetAllSkeletonAnimationGroups(const UiSkeleton& animation) {
  const Regex prefix(R"((\d+)([a-z]*))");
  std::vector<AreaBuildingGroup> groups;
  for (const std::string& name : GetAllSkeletonAnimationNames(animation)) {
    // A building has two animations, and only the appearing one is counted, so that it is listed
    // once. "1a_chuxian" gives the number 1 and the prefix "1a".
    const auto match = Text::Contains(name, "chuxian") ? prefix.Match(name) : std::nullopt;
    if (!match) continue;
    const auto index = Parse<int32_t>(match->Group(1));
    auto group = std::ranges::find(groups, index, &AreaBuildingGroup::Index);
    // The insertion may move the vector's elements, so the iterator is taken anew from its result.
    if (group == groups.end()) group = groups.insert(group, AreaBuildingGroup{index});
    group->Buildings.push_back({index, match->Value()});
  }
  return groups;
}

void AreaBuildingTesting::Start() {
  const auto skeletons = root->GetComponentsInChildren<UiSkeleton>();
  if (skeletons.empty()) throw InvalidOperationError(Format("There is no active skeleton below '{0}'", root->Name()));
  for (const Ref<UiSkeleton> skeleton : skeletons) skeleton->SetEnabled(false);
  _main = skeletons.front();
  _main->SetEnabled(true);
  _buildingGroups = GetAllSkeletonAnimationGroups(*_main);

  std::vector<int32_t> numbers;
  for (const AreaBuildingGroup& group : _buildingGroups) numbers.push_back(group.Index);
  buttons->SyncView(numbers);
  buttons->SetCallback(Bind<&AreaBuildingTesting::OnItemClick>(this));
}

void AreaBuildingTesting::OnItemClick(int32_t index) {
  // For an unknown number the position equals the number of groups, which Play3 passes on to At.
  const auto group = std::ranges::find(_buildingGroups, index, &AreaBuildingGroup::Index);
  StartCoroutine(Play3(group - _buildingGroups.begin()));
}

void AreaBuildingTesting::OnAllButtonClick() {
  // Nothing waits between the starts, so the groups play side by side.
  for (size_t position = 0; position < _buildingGroups.size(); ++position) StartCoroutine(Play3(position));
}

// Leaves _index alone, so the play button goes on with the next group and not with the first.
void AreaBuildingTesting::OnResetButtonClick() {
  StopAllCoroutines();
  _main->State().ClearTracks();
}

Task<> AreaBuildingTesting::Play3(size_t position) {
  co_await std::make_shared<AreaBuildingGroupAnimation>(*_main, At(_buildingGroups, position));
}

}  // namespace Testings
