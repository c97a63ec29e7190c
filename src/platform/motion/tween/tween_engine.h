// Starts tweens and steps them in the Animation phase. The world has two engines, A and B; a kill by target or by id
// reaches only the tweens of the one that is asked.
//
// A tween of a property reads its start value when its delay is over, and dies with the object that has the property.
// A missing object is a NullReferenceError. Angles are in degrees, durations in seconds.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/base/color.h"
#include "platform/base/quaternion.h"
#include "platform/motion/tween/tween.h"

namespace Engine {

class CanvasGroup;
class Graphic;
class RectTransform;
class SpriteRenderer;
class Transform;

// A cubic path lists three points for each curve: its end, the control near its start, and the control near its end.
enum class PathType : int32_t { Linear, CubicBezier };
LUMO_ENUM_NAMES(PathType, Linear, CubicBezier)

class TweenEngine {
 public:
  static TweenEngine& A();
  static TweenEngine& B();

  TweenEngine(const TweenEngine&) = delete;
  TweenEngine& operator=(const TweenEngine&) = delete;

  Tween Move(Ref<Transform> target, Vector3 end, float duration);
  Tween LocalMove(Ref<Transform> target, Vector3 end, float duration);
  Tween Scale(Ref<Transform> target, Vector3 end, float duration);
  Tween Scale(Ref<Transform> target, float end, float duration);
  Tween AnchoredMove(Ref<RectTransform> target, Vector2 end, float duration);
  // One axis (0 is x); the others stay free for other tweens.
  Tween MoveAxis(Ref<Transform> target, int32_t axis, float end, float duration);
  Tween LocalMoveAxis(Ref<Transform> target, int32_t axis, float end, float duration);
  Tween ScaleAxis(Ref<Transform> target, int32_t axis, float end, float duration);
  Tween AnchoredMoveAxis(Ref<RectTransform> target, int32_t axis, float end, float duration);
  // Euler angles each turn the shorter way; a quaternion is reached along the shortest arc.
  Tween Rotate(Ref<Transform> target, Vector3 end, float duration);
  Tween LocalRotate(Ref<Transform> target, Vector3 end, float duration);
  Tween Rotate(Ref<Transform> target, Quaternion end, float duration);
  Tween LocalRotate(Ref<Transform> target, Quaternion end, float duration);

  Tween Fade(Ref<CanvasGroup> target, float alpha, float duration);
  Tween Fade(Ref<Graphic> target, float alpha, float duration);
  Tween Fade(Ref<SpriteRenderer> target, float alpha, float duration);
  Tween Tint(Ref<Graphic> target, Color end, float duration);
  Tween Tint(Ref<SpriteRenderer> target, Color end, float duration);

  // From where the object is, through the points, at even speed before the ease.
  Tween Path(Ref<Transform> target, std::vector<Vector3> points, float duration, PathType type, bool local);
  // Jolts the local position `vibrato` times a second and ends where it began. Each jolt goes opposite to the last,
  // give or take `randomness` degrees.
  Tween Shake(Ref<Transform> target, float duration, Vector3 strength, float vibrato = 10, float randomness = 90,
              bool fade_out = true);

  // These have no target until they are given one.
  Tween To(Delegate<float()> getter, Action<float /*value*/> setter, float end, float duration);
  Tween Between(float start, float end, float duration, Action<float /*value*/> setter);
  Tween Between(Vector3 start, Vector3 end, float duration, Action<Vector3> setter);
  Tween Between(Color start, Color end, float duration, Action<Color> setter);
  Sequence NewSequence();

  // Each gives the number of tweens that it reached. Those that their callbacks start are left alone.
  int32_t KillTarget(Ref<Object> target, bool complete = false);
  int32_t KillId(std::string_view id, bool complete = false);
  int32_t KillAll(bool complete = false);
  // Those that were started at a script's call.
  int32_t KillScripted(bool complete = false);

  int32_t ActiveCount() const { return static_cast<int32_t>(tweens_.size() - dead_); }
  // Room for that many at once; the engine grows beyond it when it must.
  void Reserve(size_t tweens, size_t sequences);

  Ease DefaultEase = Ease::OutQuad;
  // Switches off the warning of all tweens that ask for it.
  bool WarnOnDestroyedTarget = true;

 protected:
  TweenEngine();
  ~TweenEngine();

 private:
  friend class Tween;
  friend class TweenState;

  Tween Start(std::unique_ptr<TweenState> tween, Ref<Object> target = nullptr);
  template <class Subject, class V, class Get, class Set>
  Tween Drive(Ref<Subject> subject, V end, float duration, Get get, Set set);
  template <class Subject, class Get, class Set>
  Tween DriveAxis(Ref<Subject> subject, int32_t axis, float end, float duration, Get get, Set set);
  template <class Matches>
  int32_t KillWhere(bool complete, Matches matches);
  EaseFunction FormulaOrDefault(Ease ease) const;
  void Update();

  std::vector<std::unique_ptr<TweenState>> tweens_;  // In order of creation.
  size_t dead_ = 0;                                  // Of those; freed at the end of the next update.
};

}  // namespace Engine
