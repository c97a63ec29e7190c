/*
 * Runs the two animations of the candy cane, each as a coroutine whose handle is kept so that it
 * can be stopped. The tail indent moves a distance towards its target and rebuilds the geometry at
 * every step. Collecting moves, scales and fades the whole object, for which the transform and the
 * dynamic material values are enough.
 */
#include "animation/effects/candy_cane/candy_cane_path.h"
#include "platform/base/numbers.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"

namespace Match3::Effects::CandyCane {
namespace {

using namespace Engine;
using Mathf::Abs;
using Mathf::Max;

// Without a curve, or with one that has no keys, progress is even.
float EvaluateCurve(const CandyCanePath::Curve& curve, float progress) {
  return curve && curve->Length() > 0 ? curve->Evaluate(progress) : progress;
}

}  // namespace

void CandyCanePath::StepTailIndent(int32_t units, bool animate) {
  // Added as doubles, since the sum of two large integers could overflow. Fewer than one unit
  // counts as one.
  SetTailIndentSteps(ToInt(static_cast<double>(tailIndentSteps) + std::max(units, 1)), animate);
}

void CandyCanePath::SetTailIndentSteps(int32_t steps, bool animate) {
  tailIndentSteps = std::max(steps, 0);
  BeginTailIndent(tailIndentUnit * tailIndentSteps, animate);
}

void CandyCanePath::SetTailIndentDistance(float distance, bool animate) {
  // The step count is only rounded to fit: 3 units at 1.4 each are 2 steps, while the distance
  // stays 3.
  tailIndentSteps = tailIndentUnit > kTolerance ? Mathf::RoundToInt(Max(distance, 0) / tailIndentUnit) : 0;
  BeginTailIndent(distance, animate);
}

void CandyCanePath::BeginTailIndent(float distance, bool animate) {
  ResolvePath();
  // A lone end cap goes on into the head.
  const float largest = path_.length + (roundCapMode == RoundCapMode::End ? width / 2 : 0);
  tailIndentTargetDistance = Mathf::Min(Max(distance, 0), largest);
  // When nothing can or should be animated, the indent jumps to its target. The routine is stopped
  // first, or it would go on moving the distance.
  if (!animate || !IsActiveAndEnabled() || tailIndentDuration <= 0 || !Application::IsPlaying()) {
    indent_.Stop();
    tailIndentDistance = tailIndentTargetDistance;
    tailIndentFlowOffset = 0;
    RebuildCurrentGeometry();
  } else if (Abs(tailIndentTargetDistance - tailIndentDistance) > kTolerance && !indent_.IsRunning()) {
    // A routine that is already running is not started again: it reads the target anew at each
    // step and so follows a change.
    indent_ = StartCoroutine(TailIndentDriveRoutine());
  }
}

// The last unit goes at an even pace; before that, the further the faster.
Task<> CandyCanePath::TailIndentDriveRoutine() {
  const auto remaining = [this] { return Abs(tailIndentTargetDistance - tailIndentDistance); };
  while (remaining() > kTolerance) {
    // With a unit of 1.4 and a duration of 0.2, the speed is 21 at a distance of 4.2, and 7 over
    // the last unit.
    const float speed = Max(tailIndentUnit, remaining()) / Max(tailIndentDuration, kTolerance);
    const float next = Mathf::MoveTowards(tailIndentDistance, tailIndentTargetDistance, speed * Time::DeltaTime());
    if (tailIndentUnit > kTolerance) {
      // Shifts the texture in step with the tail: at 2 cycles per unit of 1.4, a move of 0.7 adds
      // one cycle.
      tailIndentFlowOffset += tailIndentTextureAdvanceCyclesPerUnit / tailIndentUnit * (next - tailIndentDistance);
    }
    tailIndentDistance = next;
    RebuildCurrentGeometry();
    co_await NextFrame();
  }
  tailIndentDistance = tailIndentTargetDistance;
  tailIndentFlowOffset = 0;
  RebuildCurrentGeometry();
}

void CandyCanePath::PlayCollectTo(Vector3 terminal, std::optional<float> duration) {
  collect_.Stop();
  collect_ = StartCoroutine(CollectRoutine(terminal, Max(duration.value_or(collectDuration), 0.01f)));
}

void CandyCanePath::PlayCollectToTerminal(Ref<Transform> terminal) {
  if (terminal) PlayCollectTo(terminal->Position(), std::nullopt);
}

Task<> CandyCanePath::CollectRoutine(Vector3 terminal, float duration) {
  ResolvePath();
  if (!path_.IsDrawable()) co_return;
  const Vector3 start = GetTransform().Position(), scale = GetTransform().LocalScale();
  // Chosen so that the last point of the path, not the object's origin, ends at the terminal once
  // scaled. If that point is 4 away and the end scale is 0.25, the object stops 1 short.
  const Vector3 goal = terminal - (GetTransform().TransformPoint(path_.points.back()) - start) * collectEndScale;
  const auto show = [&](float moved, float faded, float progress) {
    GetTransform().SetPosition(Vector3::LerpUnclamped(start, goal, moved));
    GetTransform().SetLocalScale(scale * Mathf::LerpUnclamped(1, collectEndScale, moved));
    fadeAlpha = 1 - Mathf::Clamp01(faded);
    clipStart = clipFromStartOnCollect ? Mathf::SmoothStep(0, 1, progress) : 0;
    ApplyMaterialDynamicRuntime();
  };

  if (!Application::IsPlaying()) co_return show(1, 1, 1);
  ResetVisibility();
  // Must follow ResetVisibility, which sets the multiplier back to 1.
  flowMultiplier = collectFlowMultiplier;
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += Time::DeltaTime();
    const float progress = Mathf::Clamp01(elapsed / duration);
    show(EvaluateCurve(collectMoveCurve, progress), EvaluateCurve(collectFadeCurve, progress), progress);
    co_await NextFrame();
  }
  // Ends exactly at the goal, whatever value the curves finish on.
  show(1, 1, 1);
  flowMultiplier = 1;
  if (hideOnCollectComplete) GetObject().SetActive(false);
}

void CandyCanePath::Update() {
  // Layers flow only during a collect.
  if (!collect_.IsRunning()) return;
  ForEachLayer([this](Layer& layer, int32_t) {
    if (layer.flow) layer.flowOffset += Time::DeltaTime() * layer.flowSpeed * flowMultiplier;
  });
}

}  // namespace Match3::Effects::CandyCane
