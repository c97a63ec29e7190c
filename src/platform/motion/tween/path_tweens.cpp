// The tweens that take a transform through several points.

#include "platform/base/random.h"
#include "platform/motion/bezier_path.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/motion/tween/tween_state.h"
#include "platform/scene/transform.h"

namespace Engine {
namespace {

constexpr int32_t kMostJolts = 10'000;

class PathTween final : public TweenState {
 public:
  PathTween(Transform& mover, std::vector<Vector3> points, float duration, PathType type, bool local)
      : TweenState(duration), mover_(mover), points_(std::move(points)), type_(type), local_(local) {
    // Begin reads the points in threes without a bound check of its own, so an incomplete curve
    // must be refused here.
    if (type == PathType::CubicBezier && points_.size() % 3 != 0) {
      throw ArgumentError("A cubic path needs three points for each curve");
    }
  }

 private:
  void Begin() override {
    if (!mover_) return;
    // Read when the tween begins, not when it is made, so the path starts where the object is
    // after the delay.
    path_ = BezierPath(local_ ? mover_->LocalPosition() : mover_->Position());
    if (type_ == PathType::CubicBezier) {
      // The end point is listed first in each group of three, but CurveTo takes it last.
      for (size_t i = 0; i < points_.size(); i += 3) path_.CurveTo(points_[i + 1], points_[i + 2], points_[i]);
    } else {
      for (const Vector3 point : points_) path_.LineTo(point);
    }
  }

  void Apply(float progress) override {
    if (!mover_) return Abandon();
    const Vector3 position = path_.Evaluate(progress).position;
    local_ ? mover_->SetLocalPosition(position) : mover_->SetPosition(position);
  }

  Ref<Transform> mover_;
  std::vector<Vector3> points_;
  PathType type_;
  bool local_;
  BezierPath path_;
};

// Passes through a fixed list of offsets from the local position read at the start. As the last
// offset is zero, the object ends where it began.
class ShakeTween final : public TweenState {
 public:
  ShakeTween(Transform& mover, float duration, std::vector<Vector3> offsets)
      : TweenState(duration), mover_(mover), offsets_(std::move(offsets)) {}

 private:
  void Begin() override {
    if (mover_) origin_ = mover_->LocalPosition();
  }

  void Apply(float progress) override {
    if (!mover_) return Abandon();
    const auto jolts = static_cast<int32_t>(offsets_.size()) - 1;
    const float place = Mathf::Clamp01(progress) * static_cast<float>(jolts);
    // At progress 1 the place equals the number of jolts, and the next offset would lie beyond the
    // list. With 4 jolts the clamp gives jolt 3 with 1 as the way along it, which is the last
    // offset.
    const int32_t jolt = Mathf::Clamp(Mathf::FloorToInt(place), 0, jolts - 1);
    const float along = EvaluateEase(Ease::OutQuad, place - static_cast<float>(jolt));
    mover_->SetLocalPosition(origin_ + Vector3::Lerp(offsets_[jolt], offsets_[jolt + 1], along));
  }

  Ref<Transform> mover_;
  std::vector<Vector3> offsets_;  // The first and the last are zero.
  Vector3 origin_;
};

}  // namespace

Tween TweenEngine::Path(Ref<Transform> target, std::vector<Vector3> points, float duration, PathType type, bool local) {
  return Start(std::make_unique<PathTween>(*target, std::move(points), duration, type, local), target);
}

Tween TweenEngine::Shake(Ref<Transform> target, float duration, Vector3 strength, float vibrato, float randomness,
                         bool fade_out) {
  Random& random = Random::Shared();
  // A vibrato of 10 over 0.5 seconds gives 5 jolts and 6 offsets. At least 2 are needed for one
  // offset between the zero ends; the upper bound limits the size of the list.
  const int32_t jolts = Mathf::Clamp(Mathf::FloorToInt(vibrato * duration), 2, kMostJolts);
  std::vector<Vector3> offsets(jolts + 1);
  float angle = random.Range(0.0f, 360.0f);
  // Skips the first and the last entry, which must stay zero.
  for (int32_t i = 1; i < jolts; ++i) {
    // Half a turn plus a random part sends each jolt roughly back across the origin.
    angle += 180 + random.Range(-randomness, randomness);
    Vector3 direction = Quaternion::Euler(0, 0, angle) * Vector3::Right();
    direction.z = random.Range(-1.0f, 1.0f);
    // The first jolt has full power and later ones fall evenly: with 5 jolts the powers are 1,
    // 0.8, 0.6 and 0.4.
    const float power = fade_out ? 1 - static_cast<float>(i - 1) / static_cast<float>(jolts) : 1;
    offsets[i] = direction * strength * power;
  }
  // Linear keeps the jolts equally long, where the engine's default ease would bunch them; each
  // jolt has its own ease in Apply.
  return Start(std::make_unique<ShakeTween>(*target, duration, std::move(offsets)), target).SetEase(Ease::Linear);
}

}  // namespace Engine
