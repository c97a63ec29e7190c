/*
 * Polls local positions once per frame, without tweens or any state kept between frames, and acts
 * only on the first child. Neither component switches that child on again.
 */
#include "animation/tween/small_movers.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

namespace Match3 {
namespace {

using namespace Engine;

constexpr float kArrivalDistance = 0.01f;

void HideFirstChild(const Transform& transform) { transform.GetChild(0)->GetObject().SetActive(false); }

}  // namespace

void TranslateTo::Update() {
  Transform& mover = GetTransform();
  // Within 0.01 units the rest of the way is covered by a snap, which removes the leftover error.
  if (Vector3::Distance(mover.LocalPosition(), TargetPosition) <= kArrivalDistance) {
    mover.SetLocalPosition(TargetPosition);
    HideFirstChild(mover);
  } else {
    mover.SetLocalPosition(Vector3::MoveTowards(mover.LocalPosition(), TargetPosition, Speed * Time::DeltaTime()));
  }
}

void ActiveRange::Update() {
  const Vector3 at = GetTransform().LocalPosition();
  if (XLeft != 0) LumoKit::LumoLog::ErrorFormat("ActiveRange Update XLeft={0} {1}", XLeft, at.x);
  if (XRight != 0) LumoKit::LumoLog::ErrorFormat("ActiveRange Update XRight={0} {1}", XRight, at.x);
  // With XLeft = -5 and XRight = 0, an x of -6 is beside, but an x of 100 is not.
  const bool beside = (XLeft != 0 && at.x < XLeft) || (XRight != 0 && at.x > XRight);
  const bool beyond = (YTop != 0 && at.y > YTop) || (YBottom != 0 && at.y < YBottom);
  if (beside || beyond) HideFirstChild(GetTransform());
}

}  // namespace Match3
