#include "ui/buttons/bet_multiplier.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/motion/tween/tween_engine.h"

namespace LumoKit::UI {

using namespace Engine;

void BetMultiplierController::NotifyClick() {
  OnClicked.Invoke();
  if (OnMultiplierClicked) OnMultiplierClicked();
}

void BetMultiplierController::OnDestroy() {
  OnClicked.Clear();
  OnMultiplierClicked = nullptr;
}

void BetMultiplierInput::OnCreate() {
  if (!m_Controller) m_Controller = GetComponent<BetMultiplierController>();
}

void BetMultiplierInput::OnPointerDown(const PointerEvent& event) {
  if (!Deref(event, "the pointer event").IsPrimary()) return;
  if (!m_Controller) return LumoLog::Warning("[BetMultiplierInput] No controller found");
  m_Controller->NotifyClick();
}

void BetMultiplierAnim::PlayAnimation() {
  if (!m_RectTarget) return;
  StopAnimation();
  TweenTo(m_MoveDown, m_ZoomOutScale, m_MoveDownDuration, m_MoveDownEase);
  m_Tween.OnComplete(Bind<&BetMultiplierAnim::Return>(this));
}

void BetMultiplierAnim::TweenTo(float depth, float scale, float seconds, Ease ease) {
  TweenEngine& tweens = TweenEngine::A();
  m_Tween = m_AnimType == BetMultiplierAnimType::ZoomOut
                ? tweens.Scale(m_RectTarget, scale, seconds)
                : tweens.AnchoredMoveAxis(m_RectTarget, 1, m_OriginalPosition.y - depth, seconds);
  m_Tween.SetEase(ease).SetUnscaled();
}

void BetMultiplierAnim::StopAnimation() {
  std::exchange(m_Tween, {}).Kill();
  if (m_RectTarget) m_RectTarget->SetAnchoredPosition(m_OriginalPosition);
}

void BetMultiplierAnim::OnCreate() {
  if (!m_Controller) m_Controller = GetComponent<BetMultiplierController>();
  m_RectTarget = m_Target ? m_Target : GetComponent<RectTransform>();
  if (m_RectTarget) m_OriginalPosition = m_RectTarget->AnchoredPosition();
}

void BetMultiplierAnim::OnEnable() {
  if (m_Controller) m_Controller->OnClicked.Add(Bind<&BetMultiplierAnim::PlayAnimation>(this));
}

void BetMultiplierAnim::OnDisable() {
  if (m_Controller) m_Controller->OnClicked.Remove(Bind<&BetMultiplierAnim::PlayAnimation>(this));
  StopAnimation();
}

}  // namespace LumoKit::UI
