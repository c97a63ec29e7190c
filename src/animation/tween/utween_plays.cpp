// UTween's plays of designer parameters.

#include <algorithm>

#include "animation/tween/flight_rules.h"
#include "animation/tween/tween_params.h"
#include "animation/tween/utween.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/rect_transform.h"

namespace Match3::Animation {
namespace {

using namespace Engine;
using PlayType = TweenHelper::PlayType;

// What a script asks of a play, beside the designer's parameters.
struct Request {
  Ref<Transform> mover;
  // An end point for the curved flights and move2Target; MoveAnchorPosY takes only its y.
  Vector3 target;
  // Multiplies the x of the control offsets: 1 keeps them, -1 mirrors them.
  float rotate;
  // Only the curved flights look at this; the other play types fix their own space.
  bool local;
  float target_scale;
  // (0, 0) stands for no mark, and the flight's start is used instead.
  Vector2 mark;
};

// Turns the designer's control offsets into absolute control points. With the mover at (2, 1, 0),
// an offset of (1, 3, 0) and rotate -1, the plain flight gets the control (1, 4, 0). The positions
// are read now, so a delayed flight keeps the controls worked out at the call.
BezierFlight FlightOf(const TweenParamsCollection& params, const Request& request) {
  const Vector3 target = request.target, world = request.mover->Position();
  const Vector3 start = request.local ? request.mover->LocalPosition() : world;
  const auto through = [&](Vector3 near_start, Vector3 near_end) {
    return BezierFlight{target, near_start, near_end, request.local};
  };
  const auto through_one = [&](Vector3 control) { return through(control, control); };
  // The plain flights measure from the world position even for a local path.
  const auto beside = [&](Vector3 offset) { return world + offset * Vector3{request.rotate, 1, 1}; };
  switch (params.mPlayType) {
    case PlayType::BezierForDecorateArea:
      return through_one(
          DecorateAreaControl(request.mark == Vector2{} ? start.XY() : request.mark, target, params.mCtrlStartOffset));
    case PlayType::BezierForSpawner: return through_one(SpawnerControl(start, target, params.mCtrlTargetOffset));
    case PlayType::BezierForWinStreak: return std::apply(through, WinStreakControls(start, target));
    case PlayType::Bezier2Ctrl: return through(beside(params.mCtrlStartOffset), beside(params.mCtrl2StartOffset));
    // Play sends only curved types here, so this is the plain Bezier.
    default: return through_one(beside(params.mCtrlStartOffset));
  }
}

// Pops to the requested scale in the second half of the delay. The forced delay stays in the component.
void PopThenScale(const UTweenBackend& backend, TweenParamsCollection& params, const Request& request) {
  // Written as a negation so that a NaN delay is replaced too.
  if (!(params.mDelay > 0)) params.mDelay = 0.1f;
  // With a delay of 0.4 the pop waits 0.2 and lasts 0.2, ending just as the second scale begins.
  const float half = params.mDelay * 0.5f;
  backend.ScaleVector(request.mover, Vector3::One() * request.target_scale, {half, half});
  // The settings are fetched afresh because the line above may have changed the delay; the copy
  // that Play took is older.
  backend.ScaleVector(request.mover, Vector3::One() * params.mScale, params.Settings());
}

// False for a play type that plays nothing.
bool Play(const UTweenBackend& backend, TweenParamsCollection& params, const Request& request) {
  // The meaning of mTargetPos depends on the type: an offset from the present position for Move
  // and LocalMove, the final scale for ScaleVector, and degrees for LocalRotate.
  const Ref<Transform> mover = request.mover;
  const TweenSettings settings = params.Settings();
  switch (params.mPlayType) {
    using enum PlayType;
    case Bezier:
    case BezierForDecorateArea:
    case BezierForWinStreak:
    case BezierForSpawner:
    case Bezier2Ctrl: backend.PathBezier(mover, FlightOf(params, request), settings); break;
    case Move: backend.Move(mover, mover->Position() + params.mTargetPos, settings); break;
    case LocalMove: backend.LocalMove(mover, mover->LocalPosition() + params.mTargetPos, settings); break;
    case move2Target: backend.Move(mover, request.target, settings); break;
    case ScaleVector: backend.ScaleVector(mover, params.mTargetPos, settings); break;
    case Scale: backend.ScaleVector(mover, Vector3::One() * params.mScale, settings); break;
    case ScaleX: backend.ScaleAxis(mover, 0, params.mScale, settings); break;
    case ScaleY: backend.ScaleAxis(mover, 1, params.mScale, settings); break;
    case Scale2Param: PopThenScale(backend, params, request); break;
    case LocalRotate: backend.Rotate(mover, params.mTargetPos, true, settings); break;
    case ShakePosition: backend.ShakePosition(mover, params.Shake(), settings); break;
    case MoveAnchorPosY:
      // Only a RectTransform has an anchored position; for another mover nothing starts, yet the
      // play still counts.
      if (const auto box = mover.As<RectTransform>()) backend.MoveAnchorPosY(box, request.target.y, settings);
      break;
    default: return false;
  }
  return true;
}

// The seconds until the longest of the plays ends. `play` says whether it played its component.
template <class PlayOne>
float PlayAll(Ref<Transform> mover, Ref<SceneObject> params, PlayOne play) {
  if (!mover || !params) return 0;
  float longest = 0;
  for (const Ref<TweenParamsCollection> one : params->GetComponents<TweenParamsCollection>()) {
    // The plays start together, so the longest one counts, not the sum: 0.3 after a delay of 0.2
    // beside a plain 0.4 gives 0.5. The settings are read after the play, which may have raised
    // the delay.
    if (play(*one)) longest = std::max(longest, one->Settings().TotalDuration());
  }
  return longest;
}

}  // namespace

float UTween::StartTweenByParamsCollection(Ref<Transform> mover, Ref<SceneObject> params, float tx, float ty, float tz,
                                           int32_t rotate, bool is_local, float target_scale, float mx, float my) {
  const Request request{mover, {tx, ty, tz}, static_cast<float>(rotate), is_local, target_scale, {mx, my}};
  return PlayAll(mover, params, [&](TweenParamsCollection& one) { return Play(Backend(), one, request); });
}

float UTween::MoveInvaildSwap(Ref<Transform> mover, Ref<SceneObject> params, float oy, float ox, float x_scale) {
  return PlayAll(mover, params, [&](const TweenParamsCollection& one) {
    if (one.mPlayType == PlayType::LocalMove) {
      // Only the y of mTargetPos is used, as the distance along the swap: from (1, 2) with ox 1,
      // oy 0 and a distance of 0.2 the end is (1.2, 2).
      const Vector2 end = mover->LocalPosition().XY() + Vector2{ox, oy} * one.mTargetPos.y;
      Backend().LocalMove(mover, ToVector3(end), one.Settings());
      return true;
    }
    if (one.mPlayType != PlayType::ScaleX && one.mPlayType != PlayType::ScaleY) return false;
    // The squash is authored for a vertical swap; a horizontal one exchanges the axes.
    const bool on_x = (one.mPlayType == PlayType::ScaleX) == (ox == 0);
    // For ox 0 a ScaleX component works on x; for ox 1 it works on y, and ScaleY on x. `x_scale`
    // multiplies whichever end lands on the x axis.
    Backend().ScaleAxis(mover, on_x ? 0 : 1, on_x ? one.mScale * x_scale : one.mScale, one.Settings());
    return true;
  });
}

float UTween::PathSettleCoin(Ref<Transform> mover, Ref<SceneObject> params, float tx, float ty, Callback call) {
  const Ref<TweenParamsCollection> first = mover && params ? params->GetComponent<TweenParamsCollection>() : nullptr;
  // Without a component the callback never runs, and the 0 is all the caller learns.
  if (!first) return 0;
  TweenSettings settings = first->Settings();
  settings.call = std::move(call);
  const Vector3 control = mover->Position() + first->mCtrlStartOffset;
  // A world flight that ends at z 0, with one control point serving as both.
  Backend().PathBezier(mover, {{tx, ty, 0}, control, control}, settings);
  return settings.TotalDuration();
}

}  // namespace Match3::Animation
