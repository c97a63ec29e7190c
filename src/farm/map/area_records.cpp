/*
 * Finds the name of a task's interior and shows the pointing finger of a harvest task while its
 * path plays.
 */
#include "farm/map/area_records.h"

#include "platform/motion/tween/designer_tween.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

std::string PelkInteriorTask::GetTargetInteriorName() const {
  // With neither a name nor an object the result is empty, which IsInteriorTask reads as no
  // interior.
  return targetInteriorName.empty() && targetInterior ? targetInterior->Name() : targetInteriorName;
}

void PelkHarvestTask::PlayHarvestAnimation() const {
  const Ref<SceneObject> finger = fingerObj;
  if (finger) finger->SetActive(true);
  const auto path = finger ? finger->GetComponent<TweenPath>() : nullptr;
  if (!path) return;
  path->Play();
  path->GetTween().OnComplete(Guarded(finger, [finger] { finger->SetActive(false); }));
}

}  // namespace Match3::Mainland
