// Plays a designer's list of tweens and timed events as one sequence of engine B. All begin together, each after its
// own delay. The default clips make a small pop.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "animation/tween/ease_mapper.h"
#include "platform/base/list.h"
#include "platform/motion/animation_curve.h"
#include "platform/motion/tween/tween.h"
#include "platform/scene/transform.h"

namespace Engine {
class Animator;
}

namespace Match3::Animation {

enum class AnimProperty : int32_t { Scale, AnchoredPosition, LocalPosition, Rotation, Alpha, QuadraticBezier };
LUMO_ENUM_NAMES(AnimProperty, Scale, AnchoredPosition, LocalPosition, Rotation, Alpha, QuadraticBezier)

// Relative multiplies the current scale or alpha, and adds to anything else.
enum class ClipMode : int32_t { Absolute, Relative, CurrentToAbsolute };
LUMO_ENUM_NAMES(ClipMode, Absolute, Relative, CurrentToAbsolute)

struct AnimClip {
  bool HasCustomCurve() const { return ease == BackendBEase::Custom && customCurve && customCurve->Length() > 0; }
  // The start and the end, given the value at the time of the play.
  std::pair<Engine::Vector3, Engine::Vector3> ResolveVectors(Engine::Vector3 current) const;
  std::pair<float, float> ResolveFloats(float current) const;
  Engine::Vector3 ResolveBezierControlPoint(Engine::Vector3 current, bool randomize) const;

  AnimProperty property = AnimProperty::Scale;
  ClipMode mode = ClipMode::Absolute;
  float delay = 0;
  float duration = 0;
  BackendBEase ease = BackendBEase::Default;
  std::shared_ptr<Engine::AnimationCurve> customCurve;
  Engine::Vector3 startVector;
  Engine::Vector3 endVector;
  float startFloat = 0;
  float endFloat = 0;
  Engine::Vector3 controlPoint;
  // The full width of its spread on each axis.
  Engine::Vector3 controlPointRandomRange;
};

enum class AnimEventType : int32_t { SetActive, AnimatorPlay };
LUMO_ENUM_NAMES(AnimEventType, SetActive, AnimatorPlay)

struct AnimEvent {
  float delay = 0;
  AnimEventType type = AnimEventType::SetActive;
  Engine::Ref<Engine::SceneObject> target;
  bool activate = false;
  Engine::Ref<Engine::Animator> animator;
  std::string stateName;
};

class TweenClipAnimator : public Engine::Component {
 public:
  TweenClipAnimator();

  // Without one, the component's own transform.
  Engine::Ref<Engine::Transform> target;
  Engine::List<AnimClip> clips;
  Engine::List<AnimEvent> events;
  std::string ID;

  Engine::Ref<Engine::Transform> ResolvedTarget() const { return target ? target : GetTransform(); }
  // Stops the play before it. A clip that does not fit the target is left out, with a warning.
  void Play();
  void StopTween() { sequence_.Kill(); }
  bool isPlaying() const { return sequence_.IsActive(); }
  float TotalDuration() const;
  Engine::Ref<TweenClipAnimator> GetWithId(std::string_view id);

 protected:
  void OnDisable() override { StopTween(); }

 private:
  Engine::Sequence sequence_;
};

}  // namespace Match3::Animation
