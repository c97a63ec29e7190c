/*
 * Previews a tween that is set up around marker objects, and copies that setup into a record. Show
 * resets the player to the start marker in position, scale or rotation, then makes one call on
 * backend A, chosen by the play type, with timing and ease from Settings. InitData measures the
 * markers and copies the parameters. Separately, one shared object remembers marker positions
 * until RefreshPositon puts them back.
 */
#include "animation/tween/tween_params.h"

#include "platform/scene/world.h"
#include "platform/ui/rect_transform.h"

namespace Match3 {

using namespace Engine;

Animation::TweenSettings TweenParams::Settings() const {
  Animation::TweenSettings settings{mDuration, mDelay, mEase};
  // With mCustomize on, the curve is never null: an empty one takes the place of a missing one.
  // With it off, mCurve is ignored even if it is set.
  if (mCustomize) settings.curve = mCurve ? mCurve : std::make_shared<AnimationCurve>();
  return settings;
}

// Returning the player lets the reset stand as an argument of a backend call; it is done before
// that call begins.
TweenHelper::Marker TweenHelper::PlayerAtStartPosition() const {
  mPlayer->SetPosition(mStart->Position());
  return mPlayer;
}

TweenHelper::Marker TweenHelper::PlayerAtStartScale() const {
  mPlayer->SetLocalScale(mStart->LocalScale());
  return mPlayer;
}

// mCtrl gives the first control point and near_end the second; the play types with a single
// control marker pass mCtrl for both.
void TweenHelper::PlayBezier(Marker near_end) const {
  const Marker player = PlayerAtStartPosition();
  Animation::UTweenBackendA().PathBezier(player, {mTarget->Position(), mCtrl->Position(), near_end->Position()},
                                         Settings());
}

void TweenHelper::Show() {
  const Animation::UTweenBackend& backend = Animation::UTweenBackendA();
  const Animation::TweenSettings settings = Settings();
  switch (mPlayType) {
    using enum PlayType;
    case Bezier:
    case BezierForDecorateArea:
    case BezierForWinStreak:
    case BezierForSpawner: return PlayBezier(mCtrl);
    case Bezier2Ctrl: return PlayBezier(mCtrl2);
    case Move: return backend.Move(PlayerAtStartPosition(), mStart->Position() + mTargetPos, settings);
    case LocalMove: return backend.LocalMove(PlayerAtStartPosition(), mStart->Position() + mTargetPos, settings);
    case move2Target: return backend.Move(PlayerAtStartPosition(), mTarget->Position(), settings);
    case ShakePosition: return backend.ShakePosition(PlayerAtStartPosition(), Shake(), settings);
    case MoveAnchorPosY:
      return backend.MoveAnchorPosY(PlayerAtStartPosition().As<RectTransform>(),
                                    mTarget.As<RectTransform>()->AnchoredPosition().y, settings);
    case ScaleVector: return backend.ScaleVector(PlayerAtStartScale(), mTargetPos, settings);
    case Scale:
    // An mScale of 1.5 becomes the vector (1.5, 1.5, 1.5).
    case Scale2Param: return backend.ScaleVector(PlayerAtStartScale(), Vector3::One() * mScale, settings);
    case ScaleX: return backend.ScaleAxis(PlayerAtStartScale(), 0, mScale, settings);
    case ScaleY: return backend.ScaleAxis(PlayerAtStartScale(), 1, mScale, settings);
    case LocalRotate:
      // Only the rotation is reset; position and scale stay as an earlier preview left them.
      mPlayer->SetLocalRotation(mStart->LocalRotation());
      return backend.Rotate(mPlayer, mTargetPos, true, settings);
    case None: return;
  }
}

TweenHelper::Remembered& TweenHelper::Shared() { return World::Get<Remembered>(); }

// The member pointer lets the setters share this one test. It compares exactly, whereas
// RefreshPositon also skips positions that are merely close to zero.
void TweenHelper::Remember(Vector3 Remembered::* place, Vector3 position) {
  if (position != Vector3{}) Shared().*place = position;
}

void TweenHelper::RefreshPositon() {
  Remembered& shared = Shared();
  // The flag is set before any work is done, so a first call made while the markers are still
  // absent uses up the only restore.
  if (std::exchange(shared.setted, true)) return;
  const auto is_set = [](Vector3 position) { return !Vector3::Approximately(position, {}); };
  for (const auto& [marker, position] : {std::pair{shared._player, shared._PlayerPos},
                                         {shared._ctrl, shared._CtrlPos},
                                         {shared._ctrl2, shared._Ctrl2Pos},
                                         {shared._target, shared._TargetPos}}) {
    if (marker && is_set(position)) marker->SetPosition(position);
  }
  if (shared._start && shared._ctrl && is_set(shared._CtrlStartOffetPos)) {
    // The offset is control minus start, so a control at (5, 3, 0) with an offset of (2, 3, 0)
    // puts the start at (3, 0, 0).
    shared._start->SetPosition(shared._CtrlPos - shared._CtrlStartOffetPos);
  }
}

void TweenParamsCollection::InitData(const TweenHelper& target) {
  const auto record = [&](TweenHelper::Marker control, Vector3& position, Vector3& from_start, Vector3& from_target) {
    // This test comes before the start and target markers are used, so without a control marker
    // nothing is read or changed.
    if (!control) return;
    position = control->Position();
    from_start = position - target.mStart->Position();
    from_target = position - target.mTarget->Position();
  };
  if (target.mTarget) mTarget = target.mTarget->Position();
  record(target.mCtrl, mCtrl, mCtrlStartOffset, mCtrlTargetOffset);
  record(target.mCtrl2, mCtrl2, mCtrl2StartOffset, mCtrl2TargetOffset);
  if (target.mPlayer) mPlayer = target.mPlayer->Position();
  // Assigning through the base copies just the fields of TweenParams and leaves the positions
  // recorded above alone.
  TweenParams::operator=(target);
  mPlayType = target.mPlayType;
}

}  // namespace Match3
