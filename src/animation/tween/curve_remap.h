// Rewrites authored curves so that their motion runs between two other points and keeps its shape.
#pragma once

#include <optional>

#include "platform/base/vector.h"
#include "platform/motion/animation_curve.h"

namespace Match3::Animation {

// Which side an open path bulges to. PreferWorldUp mirrors one that runs leftward, so that it still bulges upward.
enum class ArcPolicy2D : int32_t { FollowPathDirection, PreferWorldUp };
LUMO_ENUM_NAMES(ArcPolicy2D, FollowPathDirection, PreferWorldUp)

// The moment from which a jump keeps its height above the ground instead of being re-based.
struct JumpLanding {
  // Of the vertical curve; past its keys means the last, and -1 none.
  int32_t key_index;
  // A fraction of the keys' span, for when there is no key.
  float normalized_time;
};

struct CurvePair {
  Engine::Vector2 Evaluate(float time) const { return {x.Evaluate(time), y.Evaluate(time)}; }

  Engine::AnimationCurve x;
  Engine::AnimationCurve y;
};

// Scales and shifts one axis. A curve whose ends are equal is only shifted.
Engine::AnimationCurve RemapAxis(const Engine::AnimationCurve& curve, float from, float to);

// These two give both curves a key at every key time of either. The pair must have a key.
// Turns and scales the path's chord onto the new one. Nothing when the path ends where it began.
std::optional<CurvePair> RemapOpenPath(const CurvePair& path, Engine::Vector2 start, Engine::Vector2 end,
                                       ArcPolicy2D policy);
// Scales x and re-bases y in time, so that the jump is as high as it was authored.
CurvePair RemapJump(const CurvePair& path, Engine::Vector2 start, Engine::Vector2 end,
                    std::optional<JumpLanding> landing);

}  // namespace Match3::Animation
