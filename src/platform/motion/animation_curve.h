// A value over time, given by keys. Between two keys it is the cubic that their tangents and weights describe; before
// the first and after the last it is constant. The keys are always in order of time.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/base/enum_names.h"

namespace Engine {

// Which of a key's weights count. One that does not count is a third.
enum class WeightedMode : int32_t { None, In, Out, Both };
LUMO_ENUM_NAMES(WeightedMode, None, In, Out, Both)

struct Keyframe {
  bool operator==(const Keyframe&) const = default;

  float Time = 0;
  float Value = 0;
  // Slopes, in value per second. An infinite one holds the earlier value until the next key.
  float InTangent = 0;
  float OutTangent = 0;
  // How far each tangent reaches, as a fraction of the time to the neighbouring key.
  float InWeight = 1.0f / 3;
  float OutWeight = 1.0f / 3;
  WeightedMode Weighted = WeightedMode::None;
};

// Tangents that follow from the keys, so that a file need not give them.
enum class CurveShape : int32_t { AsKeyed, Linear, Step };
LUMO_ENUM_NAMES(CurveShape, AsKeyed, Linear, Step)

class AnimationCurve {
 public:
  AnimationCurve() = default;
  explicit AnimationCurve(std::vector<Keyframe> keys) { SetKeys(std::move(keys)); }
  static AnimationCurve Linear(float start_time, float start_value, float end_time, float end_value);
  static AnimationCurve EaseInOut(float start_time, float start_value, float end_time, float end_value);

  // 0 without keys.
  float Evaluate(float time) const;

  const std::vector<Keyframe>& Keys() const { return keys_; }
  // A time that is not finite is an ArgumentError.
  void SetKeys(std::vector<Keyframe> keys);
  int32_t Length() const { return static_cast<int32_t>(keys_.size()); }
  float EndTime() const { return keys_.empty() ? 0 : keys_.back().Time; }
  // Both give the key's index. Adding gives -1, and changes nothing, when there is a key at that time.
  int32_t AddKey(const Keyframe& key);
  int32_t MoveKey(int32_t index, const Keyframe& key);
  void RemoveKey(int32_t index);
  void Reshape(CurveShape shape);

 private:
  std::vector<Keyframe> keys_;
};

}  // namespace Engine
