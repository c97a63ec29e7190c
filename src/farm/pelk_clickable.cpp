/*
 * Gives farm objects their answer to a click. The base takes a timeline scope from PelkFacade on
 * creation and disposes it on destruction, so what a subclass runs there ends with the object. One
 * subclass toggles lists of things on the spot; the other runs a short sequence in the scope and
 * treats a non-empty scope as busy.
 */
#include "farm/pelk_clickable.h"

#include "animation/timeline/tl_container.h"
#include "animation/timeline/tl_leaves.h"
#include "core/kit/logging/lumo_log.h"
#include "farm/pelk_facade.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;
using namespace Timeline;

void PelkClickableBase::OnClick() { LumoKit::LumoLog::Debug("ovk/mainland/> PelkClickableBase OnClick " + Name()); }

void PelkClickableBase::OnCreate() { Scope = PelkFacade::Instance()->CreateScope(); }

void PelkClickableBase::OnDestroy() {
  if (Scope) Scope->Dispose();
}

void PelkClickActive::OnClick() {
  // Over copies: switching runs scripts, which may change the lists.
  for (const Ref<SceneObject> object : std::vector(objects)) {
    if (object) object->SetActive(!object->ActiveSelf());
  }
  for (const Ref<Component> component : std::vector(components)) {
    if (component) component->SetEnabled(!component->Enabled());
  }
  for (const Ref<ParticleSystem> system : particleSystems) {
    if (system) system->IsEmitting() ? system->Stop() : system->Play();
  }
}

void PelkPlayRootAnimator::OnClick() {
  if (!Deref(Scope, "the scope").IsEmpty()) return;
  const auto play = std::make_shared<TlSequence>();
  // The order matters: put first, the disabling node would switch the animator off before its
  // state had played.
  play->Add(std::make_shared<TlAnimatorPlay>(animator, animName, true))
      .Add(std::make_shared<TlEnable>(false, animator));
  Scope->RunTimeline(play);
}

}  // namespace Match3::Mainland
