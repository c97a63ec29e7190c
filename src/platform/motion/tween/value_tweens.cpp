// The tweens that take one value from a start to an end.

#include <functional>

#include "platform/motion/tween/tween_engine.h"
#include "platform/motion/tween/tween_state.h"
#include "platform/render/sprite_renderer.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphics/graphic.h"

namespace Engine {
namespace {

// Euler angles, each of which turns the shorter way.
struct Angles {
  Vector3 degrees;
};

template <class V>
V Blend(const V& start, const V& end, float progress) {
  return progress == 1 ? end : start + (end - start) * progress;
}

Quaternion Blend(Quaternion start, Quaternion end, float progress) {
  return progress == 1 ? end : Quaternion::SlerpUnclamped(start, end, progress);
}

Angles Blend(Angles start, Angles end, float progress) {
  for (int32_t axis = 0; axis < 3; ++axis) {
    start.degrees[axis] += Mathf::DeltaAngle(start.degrees[axis], end.degrees[axis]) * progress;
  }
  return start;
}

template <class Subject, class V, class Get, class Set>
class PropertyTween final : public TweenState {
 public:
  PropertyTween(Subject& subject, V end, float duration, Get get, Set set)
      : TweenState(duration), subject_(subject), end_(end), get_(get), set_(set) {}

 private:
  void Begin() override {
    if (subject_) start_ = get_(*subject_);
  }

  void Apply(float progress) override {
    Subject* subject = subject_.Get();
    subject ? set_(*subject, Blend(start_, end_, progress)) : Abandon();
  }

  Ref<Subject> subject_;
  V start_{};
  V end_;
  [[no_unique_address]] Get get_;
  [[no_unique_address]] Set set_;
};

template <class V>
class CallbackTween final : public TweenState {
 public:
  CallbackTween(V start, V end, float duration, Action<V> setter, Delegate<V()> getter = nullptr)
      : TweenState(duration), start_(start), end_(end), getter_(std::move(getter)), setter_(std::move(setter)) {
    if (!setter_) ThrowNullReference("a tween's setter");
  }

 private:
  void Begin() override {
    if (getter_) start_ = getter_();
  }

  void Apply(float progress) override { setter_(Blend(start_, end_, progress)); }

  void Release() override {
    getter_ = nullptr;
    setter_ = nullptr;
  }

  V start_;
  V end_;
  Delegate<V()> getter_;
  Action<V> setter_;
};

// A method as a function without state, which the compiler can see through.
template <auto Method>
constexpr auto kCall = [](auto& self, auto... arguments) { return std::invoke(Method, self, arguments...); };

}  // namespace

template <class Subject, class V, class Get, class Set>
Tween TweenEngine::Drive(Ref<Subject> subject, V end, float duration, Get get, Set set) {
  return Start(std::make_unique<PropertyTween<Subject, V, Get, Set>>(*subject, end, duration, get, set), subject);
}

template <class Subject, class Get, class Set>
Tween TweenEngine::DriveAxis(Ref<Subject> subject, int32_t axis, float end, float duration, Get get, Set set) {
  CheckIndex(axis, sizeof(get(*subject)) / sizeof(float));
  const auto write = [=](Subject& self, float value) {
    auto whole = get(self);
    whole[axis] = value;
    set(self, whole);
  };
  return Drive(subject, end, duration, [=](Subject& self) { return get(self)[axis]; }, write);
}

Tween TweenEngine::Move(Ref<Transform> target, Vector3 end, float duration) {
  return Drive(target, end, duration, kCall<&Transform::Position>, kCall<&Transform::SetPosition>);
}

Tween TweenEngine::LocalMove(Ref<Transform> target, Vector3 end, float duration) {
  return Drive(target, end, duration, kCall<&Transform::LocalPosition>, kCall<&Transform::SetLocalPosition>);
}

Tween TweenEngine::Scale(Ref<Transform> target, Vector3 end, float duration) {
  return Drive(target, end, duration, kCall<&Transform::LocalScale>, kCall<&Transform::SetLocalScale>);
}

Tween TweenEngine::Scale(Ref<Transform> target, float end, float duration) {
  return Scale(target, Vector3{end, end, end}, duration);
}

Tween TweenEngine::AnchoredMove(Ref<RectTransform> target, Vector2 end, float duration) {
  return Drive(target, end, duration, kCall<&RectTransform::AnchoredPosition>,
               kCall<&RectTransform::SetAnchoredPosition>);
}

Tween TweenEngine::MoveAxis(Ref<Transform> target, int32_t axis, float end, float duration) {
  return DriveAxis(target, axis, end, duration, kCall<&Transform::Position>, kCall<&Transform::SetPosition>);
}

Tween TweenEngine::LocalMoveAxis(Ref<Transform> target, int32_t axis, float end, float duration) {
  return DriveAxis(target, axis, end, duration, kCall<&Transform::LocalPosition>, kCall<&Transform::SetLocalPosition>);
}

Tween TweenEngine::ScaleAxis(Ref<Transform> target, int32_t axis, float end, float duration) {
  return DriveAxis(target, axis, end, duration, kCall<&Transform::LocalScale>, kCall<&Transform::SetLocalScale>);
}

Tween TweenEngine::AnchoredMoveAxis(Ref<RectTransform> target, int32_t axis, float end, float duration) {
  return DriveAxis(target, axis, end, duration, kCall<&RectTransform::AnchoredPosition>,
                   kCall<&RectTransform::SetAnchoredPosition>);
}

Tween TweenEngine::Rotate(Ref<Transform> target, Vector3 end, float duration) {
  return Drive(
      target, Angles{end}, duration, [](Transform& self) { return Angles{self.EulerAngles()}; },
      [](Transform& self, Angles angles) { self.SetEulerAngles(angles.degrees); });
}

Tween TweenEngine::LocalRotate(Ref<Transform> target, Vector3 end, float duration) {
  return Drive(
      target, Angles{end}, duration, [](Transform& self) { return Angles{self.LocalEulerAngles()}; },
      [](Transform& self, Angles angles) { self.SetLocalEulerAngles(angles.degrees); });
}

Tween TweenEngine::Rotate(Ref<Transform> target, Quaternion end, float duration) {
  return Drive(target, end, duration, kCall<&Transform::Rotation>, kCall<&Transform::SetRotation>);
}

Tween TweenEngine::LocalRotate(Ref<Transform> target, Quaternion end, float duration) {
  return Drive(target, end, duration, kCall<&Transform::LocalRotation>, kCall<&Transform::SetLocalRotation>);
}

Tween TweenEngine::Fade(Ref<CanvasGroup> target, float alpha, float duration) {
  return Drive(target, alpha, duration, kCall<&CanvasGroup::Alpha>, kCall<&CanvasGroup::SetAlpha>);
}

Tween TweenEngine::Fade(Ref<Graphic> target, float alpha, float duration) {
  return Drive(
      target, alpha, duration, [](Graphic& self) { return self.Color().a; },
      [](Graphic& self, float value) { self.SetColor(self.Color().WithAlpha(value)); });
}

Tween TweenEngine::Fade(Ref<SpriteRenderer> target, float alpha, float duration) {
  return Drive(
      target, alpha, duration, [](SpriteRenderer& self) { return self.Color.a; },
      [](SpriteRenderer& self, float value) { self.Color.a = value; });
}

Tween TweenEngine::Tint(Ref<Graphic> target, Color end, float duration) {
  return Drive(target, end, duration, kCall<&Graphic::Color>, kCall<&Graphic::SetColor>);
}

Tween TweenEngine::Tint(Ref<SpriteRenderer> target, Color end, float duration) {
  return Drive(target, end, duration, kCall<&SpriteRenderer::Color>,
               [](SpriteRenderer& self, Color color) { self.Color = color; });
}

Tween TweenEngine::To(Delegate<float()> getter, Action<float> setter, float end, float duration) {
  if (!getter) ThrowNullReference("a tween's getter");
  return Start(std::make_unique<CallbackTween<float>>(0.0f, end, duration, std::move(setter), std::move(getter)));
}

Tween TweenEngine::Between(float start, float end, float duration, Action<float> setter) {
  return Start(std::make_unique<CallbackTween<float>>(start, end, duration, std::move(setter)));
}

Tween TweenEngine::Between(Vector3 start, Vector3 end, float duration, Action<Vector3> setter) {
  return Start(std::make_unique<CallbackTween<Vector3>>(start, end, duration, std::move(setter)));
}

Tween TweenEngine::Between(Color start, Color end, float duration, Action<Color> setter) {
  return Start(std::make_unique<CallbackTween<Color>>(start, end, duration, std::move(setter)));
}

}  // namespace Engine
