/*
 * Plays a farmer's animations and thins out the versions of one character. SetAnimation notes the
 * name it fades to, and the two queries hold that name against the animator's current state.
 * Separately, OnEnable starts a short wait, after which KeepNewestVersion compares npcIndex among
 * the active farmers of the same npcType and switches off the older ones, itself included.
 */
#include "farm/farmers/pelk_farmer.h"

#include <algorithm>

#include "farm/map/pelk_area.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/motion/clips/animator.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/waits.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

constexpr float kCrossFade = 0.1f;
constexpr float kVersionCheckDelay = 0.15f;

std::vector<Ref<PelkFarmer>> ActiveFarmersInAreas(const SceneObject& root, std::string_view type) {
  std::vector<Ref<PelkFarmer>> found;
  // Only farmers below a PelkArea count, and the searches pass over inactive objects, so a hidden
  // newer version does not displace a visible older one.
  for (const Ref<PelkArea> area : root.GetComponentsInChildren<PelkArea>()) {
    for (const Ref<PelkFarmer> farmer : area->GetComponentsInChildren<PelkFarmer>()) {
      if (farmer->npcType == type) found.push_back(farmer);
    }
  }
  return found;
}

}  // namespace

Ref<Animator> PelkFarmer::Animator() {
  if (!animator_) animator_ = GetComponentInChildren<Engine::Animator>(true);
  return animator_;
}

void PelkFarmer::SetAnimation(std::string name) {
  animation_name_ = std::move(name);
  if (!Animator()) return;
  // A farm that is hidden for a while goes on where it was: whoever waits for the animation's end still sees it.
  animator_->KeepsState = true;
  animator_->CrossFade(animation_name_, kCrossFade);
}

std::optional<float> PelkFarmer::NormalizedTimeOf(std::string_view name) {
  if (!Animator()) return std::nullopt;
  const AnimatorStateInfo state = animator_->GetCurrentAnimatorStateInfo();
  return state.IsName(name.empty() ? animation_name_ : name) ? std::optional(state.NormalizedTime) : std::nullopt;
}

// Without a time the fallback 1 makes this false, and the fallback 0 does the same for
// IsAnimationOver, so neither is simply the opposite of the other. At 0.4 this one is true, at 1
// the other.
bool PelkFarmer::IsAnimationPlaying(std::string_view name) { return NormalizedTimeOf(name).value_or(1) < 1; }

bool PelkFarmer::IsAnimationOver(std::string_view name) { return NormalizedTimeOf(name).value_or(0) >= 1; }

void PelkFarmer::OnEnable() {
  if (!npcType.empty() && npcIndex != 0) KeepNewestVersionSoon();
}

Task<> PelkFarmer::KeepNewestVersionSoon() {
  co_await Seconds(kVersionCheckDelay);
  // Checked again, because the object may have been switched off or lost its type during the wait.
  if (GetObject().ActiveInHierarchy() && !npcType.empty()) KeepNewestVersion();
}

void PelkFarmer::KeepNewestVersion() {
  // Farmers stand in a group of an area, and the areas side by side.
  const Ref<Transform> root = GetTransform().Find("../../..");
  // With fewer than three parents there is nothing to compare with, and the farmer stays. Past
  // this line "../.." must exist too, so the next one needs no check.
  if (!root) return;
  const std::string area = GetTransform().Find("../..")->Name();
  const auto versions = ActiveFarmersInAreas(root->GetObject(), npcType);

  // With 1, 2 and 3 active, 1 and 2 each switch themselves off when their check comes, and 3
  // switches off those that are left. Both comparisons are strict, so farmers with equal indexes
  // leave each other alone.
  if (std::ranges::any_of(versions, [&](Ref<PelkFarmer> other) { return other->npcIndex > npcIndex; })) {
    Log::Info(Format("PelkFarmer {0} find latest npc {1}", Name(), area));
    Log::Info(Format("PelkFarmer {0} notLatestNpc set active false {1}", Name(), area));
    return GetObject().SetActive(false);
  }
  for (const Ref<PelkFarmer> other : versions) {
    // Switching one off may run scripts that affect the rest, so each is looked at afresh.
    if (!other || !other->GetObject().ActiveInHierarchy() || other->npcIndex >= npcIndex) continue;
    Log::Info(Format("PelkFarmer {0} npcIndex < npcIndex set active false {1} {2}", Name(), npcType, area));
    other->GetObject().SetActive(false);
  }
}

}  // namespace Match3::Mainland
