/*
 * Keeps a progress from 0 to 1 along a spline and places the target from it. PrepareObjects and
 * StartFollow share Begin and differ in the state they pass, and only STATE_STARTED lets Update
 * move on. At the end the target is placed once more, exactly on the last point, and the state
 * becomes STATE_FINISHED.
 */
#include "farm/farmers/pelk_spline_follower.h"

#include "platform/motion/spline.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

namespace Match3::Mainland {

using namespace Engine;

void PelkSplineFollower::PrepareObjects(Ref<SceneObject> spline_object, Ref<Transform> target) {
  Begin(spline_object, target, STATE_NONE);
}

bool PelkSplineFollower::StartFollow(Ref<SceneObject> spline_object, float new_speed, Ref<Transform> target) {
  if (!Begin(spline_object, target ? target : GetTransform(), STATE_STARTED)) return false;
  if (new_speed > 0) speed = new_speed;
  return true;
}

bool PelkSplineFollower::Begin(Ref<SceneObject> spline_object, Ref<Transform> target, int32_t state) {
  const auto spline = spline_object ? spline_object->GetComponent<SplineContainer>() : nullptr;
  if (!spline) return false;
  spline_ = spline;
  spline_length_ = spline->Length();
  target_ = target;
  progress_ = 0;
  state_ = state;
  Place();
  return true;
}

void PelkSplineFollower::Update() {
  if (state_ != STATE_STARTED) return;
  // At speed 2 on a length of 10, a frame of 0.1 seconds adds 0.02.
  progress_ += speed * Time::DeltaTime() / spline_length_;
  // The length is tested too, since 0 divided by 0 gives NaN, which is never above 1.
  if (progress_ > 1 || spline_length_ <= 0) {
    progress_ = 1;
    Stop();
  }
  Place();
}

void PelkSplineFollower::Place() const {
  if (!spline_ || !target_) return;
  const PathPoint point = spline_->Evaluate(progress_);
  if (changeForward) target_->SetEulerAngles({0, point.tangent.XY().Normalized().x > 0 ? 0.0f : 180.0f, 0});
  target_->SetPosition(point.position);
}

}  // namespace Match3::Mainland
