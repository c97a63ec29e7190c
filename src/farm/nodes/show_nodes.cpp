/*
 * Shows or hides one object by playing an animator once. Init holds the target, acquires an
 * animator, activates the target and hangs it into the instance. Vary waits for the state to
 * finish, and Free puts the target back before the instance returns to the pool. Holding,
 * activating and reparenting can each run scripts that end the node, so Init checks again after
 * them. An emptied _animator is the sign that Free has run.
 */
#include "farm/nodes/show_nodes.h"

#include "animation/timeline/tl_leaves.h"
#include "farm/map/pelk_area.h"
#include "farm/nodes/holds.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/base/text.h"
#include "platform/motion/clips/animator.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

// At this speed a clip of 2 seconds passes in 2 milliseconds.
constexpr float kSkipSpeed = 1000;

std::vector<Ref<SpriteRenderer>> SpritesOf(Ref<SceneObject> target) {
  return target ? target->GetComponentsInChildren<SpriteRenderer>() : std::vector<Ref<SpriteRenderer>>();
}

void SetMaskInteraction(const std::vector<Ref<SpriteRenderer>>& sprites, SpriteMaskInteraction interaction) {
  for (const Ref<SpriteRenderer> sprite : sprites) {
    if (sprite) sprite->MaskInteraction = interaction;
  }
}

// A step waits for an area that is off. What is hidden within a shown area, as by Restore, may never come back.
bool IsHiddenWithinArea(const SceneObject& object) {
  if (object.ActiveInHierarchy()) return false;
  const auto area = object.GetComponentInParent<PelkArea>(true);
  return area && area->GetObject().ActiveInHierarchy();
}

}  // namespace

AnimatorNode::AnimatorNode(Ref<Object> target) : _target(Timeline::AsSceneObject(target)) {
  if (!_target) TlLifeNode::Stop();
}

bool AnimatorNode::HoldTarget() {
  Hold(_target, weak_from_this());
  return _target && !IsOver();
}

// Free empties _animator, so this test also notices a node that was ended during the activation.
bool AnimatorNode::ActivateTarget() {
  _target->SetActive(true);
  return _target && _animator;
}

// Without a skip the animator freezes where it is. After a skip it must stay enabled a little
// longer to reach the clip's end, so switching it off is left to PelkDisableAnimator.
void AnimatorNode::StopAnimator() {
  if (!_animator) return;
  if (!IsSkip()) return _animator->SetEnabled(false);
  _animator->Speed = kSkipSpeed;
  PelkDisableAnimator::Schedule(*_animator);
}

void AnimatorNode::Vary(float) {
  if (!_target || !_animator || !_animator->Controller() || IsHiddenWithinArea(_animator->GetObject())) return Stop();
  // Normalized time 1 is one full pass, so a looping state ends here too.
  if (_animator->GetCurrentAnimatorStateInfo().NormalizedTime >= 1) Stop();
}

bool TemplateNode::Acquire() {
  // Comes first, so that an earlier holder has put the target back before its place is saved.
  if (!HoldTarget()) return false;
  const Ref<Animator> animator = _factory->AcquireAnimator(_templateName);
  if (!animator) throw NotImplementedError("NOT FOUND animation of " + _templateName + " for");
  // Off until the target hangs in it, so that the clip does not start without it.
  animator->SetEnabled(false);
  if (animator->GetTransform().ChildCount() == 0) {
    // _animator is not set yet, so Free would not return this instance.
    _factory->ReleaseAnimator(_templateName, animator);
    throw InvalidOperationError(Format("The template '{0}' has no child to hang its target on", _templateName));
  }
  _animator = animator;
  _hangTf = animator->GetTransform().GetChild(0);
  return true;
}

void TemplateNode::Release() {
  const Ref<Animator> animator = std::exchange(_animator, nullptr);
  if (!animator) return;
  _factory ? _factory->ReleaseAnimator(_templateName, animator) : Destroy(animator->GetObject());
}

void PelkAnimShowObject::Init() {
  if (!Acquire() || !ActivateTarget()) return;
  _tr.emplace(_target->GetTransform(), _animator->GetTransform(), _hangTf, kHungName).Replace();
  if (!_animator) return;
  // Clips find what they move by name, so binding has to wait until the target hangs there as
  // "obj".
  _animator->Rebind();
  // A skip may have left a pooled animator at kSkipSpeed.
  _animator->Speed = 1;
  _animator->SetEnabled(true);
}

void PelkAnimShowObject::Free() {
  StopAnimator();
  // The target has to leave the instance before Release, or it would go to the pool or be
  // destroyed with it.
  if (_tr) _tr->Recover();
  Release();
}

void PelkAnimShowOne::Init() {
  PelkAnimShowObject::Init();
  const auto properties = _animator ? _animator->GetComponent<PelkAnimProperties>() : nullptr;
  // Remembered so that Free resets the sprites only if this node changed them. It stays false when
  // the base Init ended early, as _animator is then empty.
  masked_ = properties && properties->ShouldChangeSpriteMaskInteraction();
  if (masked_) SetMaskInteraction(SpritesOf(_target), properties->spriteMaskInteraction);
}

void PelkAnimShowOne::Free() {
  PelkAnimShowObject::Free();
  if (masked_) SetMaskInteraction(SpritesOf(_target), SpriteMaskInteraction::None);
}

void PelkAnimHideOne::Free() {
  PelkAnimShowObject::Free();
  // Last, because the base has by now put the object back in its place.
  if (_target) _target->SetActive(false);
}

PelkAnimMask::PelkAnimMask(Ref<Object> target, Ref<PelkAnimFactory> factory, std::string template_name)
    : TemplateNode(target, factory, std::move(template_name)), _spriteRenderers(SpritesOf(_target)) {}

void PelkAnimMask::Init() {
  if (!Acquire() || !ActivateTarget()) return;
  SetMaskInteraction(_spriteRenderers, SpriteMaskInteraction::VisibleInsideMask);
  TransformHandler& handler = _th.emplace(_target->GetTransform());
  handler.SaveLocal().SaveParent().SaveSiblingIndex();
  // The instance takes the target's local place, and the hanging point and the target both go to
  // their parent's origin. A target at (3, 2) thus gives an instance at (3, 2) with the target at
  // zero inside it, and nothing moves on screen. The place must be saved before this.
  handler.SetDefault(_hangTf).ApplyTo(_animator->GetTransform()).SetParent(_hangTf, true).SetDefault(nullptr);
  if (_animator) _animator->SetEnabled(true);
}

void PelkAnimMask::Free() {
  if (_animator) _animator->SetEnabled(false);
  SetMaskInteraction(std::exchange(_spriteRenderers, {}), SpriteMaskInteraction::None);
  // Leaves the hanging point at rest for the instance's next user. An empty handle would mean the
  // target here, hence the test.
  if (_th && _hangTf) _th->SetDefault(_hangTf);
  if (_th) _th->Recover();
  Release();
}

PelkAnimShowOneAnimator::PelkAnimShowOneAnimator(Ref<Object> target, std::string_view args) : AnimatorNode(target) {
  for (std::string& part : Text::Split(args, ";")) {
    // Any part that contains "keep" counts as the flag, so "idle;keep" plays idle and keeps the
    // animator on. Of several other parts the last one wins.
    if (Text::Contains(part, "keep")) {
      _keep = true;
    } else {
      _defaultStateName = std::move(part);
    }
  }
}

void PelkAnimShowOneAnimator::Init() {
  if (!HoldTarget()) return;
  const Ref<Animator> animator = _target->GetComponent<Animator>();
  const AnimatorController& controller =
      Deref(animator ? animator->Controller() : nullptr, "the animator of " + _target->Name());
  if (!_defaultStateName) _defaultStateName = At(controller.AnimationClips(), 0)->Name();
  _animator = animator;
  // A switch-off still pending from an earlier skip would otherwise stop this play.
  PelkDisableAnimator::Cancel(*animator);
  animator->Speed = 1;
  animator->KeepsState = true;
  animator->SetEnabled(true);
  if (ActivateTarget()) animator->Play(*_defaultStateName, 0, 0.0f);
}

void PelkAnimShowOneAnimator::Free() {
  // Looked up again because Init may not have run: a node stopped before its first step still
  // switches the target's animator off, unless it is to keep it.
  _animator = _target ? _target->GetComponent<Animator>() : nullptr;
  if (!_keep) {
    StopAnimator();
  } else if (_animator) {
    _animator->Speed = 1;
  }
  _animator = nullptr;
}

}  // namespace Match3::Mainland
