// The bet multiplier button, which answers the press and not the click: an input, a controller that tells the scripts,
// and a feedback animation. The input and the animation take the controller of their own object unless given another.
#pragma once

#include "platform/base/event.h"
#include "platform/motion/tween/tween.h"
#include "platform/ui/events/event_handlers.h"
#include "platform/ui/rect_transform.h"

namespace LumoKit::UI {

class BetMultiplierController : public Engine::Component {
 public:
  // Raises the two below, in that order.
  void NotifyClick();

  Engine::Event<> OnClicked;
  Engine::Action<> OnMultiplierClicked;

 protected:
  void OnDestroy() override;
};

class BetMultiplierInput : public Engine::Component, public Engine::PointerDownHandler {
 public:
  void OnPointerDown(const Engine::PointerEvent& event) override;

  Engine::Ref<BetMultiplierController> m_Controller;

 protected:
  void OnCreate() override;
};

enum class BetMultiplierAnimType : int32_t { UpDown, ZoomOut };
LUMO_ENUM_NAMES(BetMultiplierAnimType, UpDown, ZoomOut)

// Dips or shrinks its target and brings it back, in unscaled time.
class BetMultiplierAnim : public Engine::Component {
 public:
  void PlayAnimation();
  // Puts the target back where it was at creation. A zoom keeps the scale that it has reached.
  void StopAnimation();

  Engine::Ref<Engine::RectTransform> m_Target;  // By default its own object.
  BetMultiplierAnimType m_AnimType = BetMultiplierAnimType::UpDown;
  float m_ZoomOutScale = 0.9f;
  float m_MoveDown = 20;
  // The two halves of either animation.
  float m_MoveDownDuration = 0.05f;
  float m_MoveUpDuration = 0.05f;
  Engine::Ease m_MoveDownEase = Engine::Ease::OutQuad;
  Engine::Ease m_MoveUpEase = Engine::Ease::OutQuad;
  Engine::Ref<BetMultiplierController> m_Controller;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { StopAnimation(); }

 private:
  void TweenTo(float depth, float scale, float seconds, Engine::Ease ease);
  void Return() { TweenTo(0, 1, m_MoveUpDuration, m_MoveUpEase); }

  Engine::Tween m_Tween;
  Engine::Ref<Engine::RectTransform> m_RectTarget;
  Engine::Vector2 m_OriginalPosition;
};

}  // namespace LumoKit::UI
