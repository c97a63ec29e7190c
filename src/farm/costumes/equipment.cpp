/*
 * Shows and hides a character's tools as its animator changes state. PelkAnimatorUseEquipment
 * passes a state's enter and exit on to the PelkRoleEquipments beside the animator, and does
 * nothing if there is none.
 */
#include "farm/costumes/equipment.h"

#include <algorithm>

#include "platform/motion/clips/animator.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

void PelkRoleEquipments::OnAnimatorStateEnter(const AnimatorStateInfo& state) {
  // One tool may be listed for several states.
  std::vector<Ref<SceneObject>> used;
  for (const auto& use : animationUses) {
    if (use && state.IsName(use->stateName)) used.push_back(use->equipment);
  }
  ShowOnly(used);
}

void PelkRoleEquipments::ShowOnly(const std::vector<Ref<SceneObject>>& shown) const {
  for (const auto& use : std::vector(animationUses)) {
    // The test goes by tool, not by entry. If a tool is listed for states A and B, then on
    // entering A both entries find it in `shown`, so the entry for B does not hide it again.
    if (use && use->equipment) use->equipment->SetActive(std::ranges::count(shown, use->equipment) > 0);
  }
}

void PelkAnimatorUseEquipment::OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int32_t) {
  if (const auto role = animator.GetComponent<PelkRoleEquipments>()) role->OnAnimatorStateEnter(state);
}

void PelkAnimatorUseEquipment::OnStateExit(Animator& animator, const AnimatorStateInfo& state, int32_t) {
  if (const auto role = animator.GetComponent<PelkRoleEquipments>()) role->OnAnimatorStateExit(state);
}

}  // namespace Match3::Mainland
