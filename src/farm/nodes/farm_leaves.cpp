/*
 * Timeline leaves that act once and are then over: one gives a farmer an animation, the other
 * starts a fade that runs on by itself.
 */
#include "farm/nodes/farm_leaves.h"

#include "animation/timeline/tl_leaves.h"
#include "farm/farmers/pelk_farmer.h"
#include "farm/materials/fades.h"
#include "platform/base/numbers.h"
#include "platform/scene/scene_object.h"

namespace Timeline {

using namespace Engine;
using Match3::Mainland::PelkFarmer;
using Match3::Mainland::PelkRendererFade;

TlPlayAnimation::TlPlayAnimation(std::string animation, Ref<Object> target)
    : _target(AsSceneObject(target)), _animation(std::move(animation)) {}

void TlPlayAnimation::Stop() {
  if (IsOver()) return;
  TlNode::Stop();
  if (_target) _target->SetActive(true);
  // The object is activated first, because this search passes over inactive objects.
  const auto farmer = _target ? _target->GetComponentInChildren<PelkFarmer>() : nullptr;
  if (farmer) farmer->SetAnimation(_animation);
}

TlFade::TlFade(std::string arg, Ref<Object> target, float from, float to)
    : _target(AsSceneObject(target)), _arg(std::move(arg)), from_(from), to_(to) {}

void TlFade::Step(float) {
  if (IsOver()) return;
  // The node ends before the fade begins, so the timeline does not wait for it. The object becomes
  // active even if the duration is no number.
  Stop();
  const auto fade = _target ? _target->GetComponentInChildren<PelkRendererFade>(true) : nullptr;
  const auto duration = TryParse<float>(_arg);
  if (!fade || !duration) return;
  // StartFade changes nothing before its first update, so the start value is set now.
  fade->SetFade(from_);
  fade->StartFade(from_, to_, *duration, nullptr);
}

void TlFade::Stop() {
  if (IsOver()) return;
  TlNode::Stop();
  if (_target) _target->SetActive(true);
}

}  // namespace Timeline
