// The small flights and pops that designers tune in a scene. TweenHelper is their workbench, with marker objects and a
// preview; TweenParamsCollection is the record of it that UTween's plays read at run time.
#pragma once

#include <memory>

#include "animation/tween/utween_backend.h"
#include "platform/motion/animation_curve.h"
#include "platform/scene/component.h"

namespace Match3 {

// What the workbench and the record have in common.
struct TweenParams {
  Animation::TweenSettings Settings() const;
  Animation::ShakeSettings Shake() const { return {mTargetPos, mCount, mRandomness, mFadeOut}; }

  float mDuration = 0;
  // The ease is mCurve instead of mEase.
  bool mCustomize = false;
  Engine::Ease mEase = Engine::Ease::Unset;
  std::shared_ptr<Engine::AnimationCurve> mCurve;
  // By play type: an offset, a scale, Euler angles, a shake's strength, or (its y) the distance of a bounce.
  Engine::Vector3 mTargetPos;
  float mDelay = 0;
  float mScale = 0;
  // Of a shake. Backend B reads the count only.
  int32_t mCount = 0;
  float mRandomness = 0;
  bool mFadeOut = false;
};

class TweenHelper : public Engine::Component, public TweenParams {
 public:
  using Marker = Engine::Ref<Engine::Transform>;

  enum class PlayType : int32_t {
    None = 1,
    Bezier,
    Move,
    ScaleVector,
    Scale,
    BezierForDecorateArea,
    LocalMove,
    LocalRotate,
    ScaleX,
    ScaleY,
    BezierForWinStreak,
    move2Target,
    Scale2Param,
    ShakePosition,
    BezierForSpawner,
    MoveAnchorPosY,
    Bezier2Ctrl,
  };

  // Shared by all helpers: the markers of the designers' tooling, and where they were last left.
  struct Remembered {
    Marker _player, _ctrl, _ctrl2, _target, _start;
    Engine::Vector3 _PlayerPos, _CtrlPos, _Ctrl2Pos, _TargetPos, _CtrlStartOffetPos;
    bool setted = false;
  };

  TweenHelper() : TweenParams{.mEase = Engine::Ease::Linear, .mCount = 1, .mRandomness = 90, .mFadeOut = true} {}

  Marker mTarget, mCtrl, mCtrl2, mStart, mPlayer;
  PlayType mPlayType = PlayType::Bezier;

  // Puts the player back to the start marker and plays the tween on backend A. A missing marker is a
  // NullReferenceError.
  void Show();

  static Remembered& Shared();
  // A position of exactly zero is ignored.
  void SetPlayerPos(Engine::Vector3 position) { Remember(&Remembered::_PlayerPos, position); }
  void SetCtrlPos(Engine::Vector3 position) { Remember(&Remembered::_CtrlPos, position); }
  void SetCtrl2Pos(Engine::Vector3 position) { Remember(&Remembered::_Ctrl2Pos, position); }
  void SetTargetPosPos(Engine::Vector3 position) { Remember(&Remembered::_TargetPos, position); }
  void SetCtrlStartOffsetPosPos(Engine::Vector3 position) { Remember(&Remembered::_CtrlStartOffetPos, position); }
  // Puts the shared markers back to the remembered positions, the first time only.
  void RefreshPositon();

 private:
  static void Remember(Engine::Vector3 Remembered::* place, Engine::Vector3 position);
  Marker PlayerAtStartPosition() const;
  Marker PlayerAtStartScale() const;
  void PlayBezier(Marker near_end) const;
};
LUMO_ENUM_NAMES(TweenHelper::PlayType, None, Bezier, Move, ScaleVector, Scale, BezierForDecorateArea, LocalMove,
                LocalRotate, ScaleX, ScaleY, BezierForWinStreak, move2Target, Scale2Param, ShakePosition,
                BezierForSpawner, MoveAnchorPosY, Bezier2Ctrl)

class TweenParamsCollection : public Engine::Component, public TweenParams {
 public:
  // World positions of the markers when they were recorded; no play reads them.
  Engine::Vector3 mTarget, mCtrl, mPlayer, mCtrl2;
  // Each control point, seen from the start marker and from the target marker.
  Engine::Vector3 mCtrlStartOffset, mCtrlTargetOffset, mCtrl2StartOffset, mCtrl2TargetOffset;
  // Any number: one that is no member plays nothing.
  TweenHelper::PlayType mPlayType{};

  // The fields of absent markers keep their values. A control marker needs the start and the target markers.
  void InitData(const TweenHelper& target);
};

}  // namespace Match3
