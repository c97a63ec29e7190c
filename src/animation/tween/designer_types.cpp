/*
 * Describes the tween and remap types to the reflection registry under fixed names.
 * RegisterDesignerTypes runs four helpers, one for each group of types, and each chains fields,
 * properties and methods onto its classes. No tween runs here: the code only hands over member
 * pointers and small adapter functions. The names are plain strings that the compiler does not
 * compare with the members, so renaming a member leaves its registered name as it was.
 */
#include "animation/tween/anim_remapper.h"
#include "animation/tween/tween_clip_animator.h"
#include "animation/tween/tween_params.h"
#include "animation/tween/tween_types.h"
#include "animation/tween/tween_xy_move.h"
#include "platform/motion/clips/animator.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"

namespace Match3::Animation {
namespace {

using namespace Engine;

// These two overloads reduce either kind of point to x and y. Flattened picks one by its argument
// type, so a further kind of point needs another overload here.
Vector2 Flat(Vector3 point) { return point.XY(); }
Vector2 Flat(const Transform& point) { return point.Position().XY(); }

// The same method for a 3-vector or a transform.
template <auto Method, class Point>
void Flattened(TweenXYMove& move, const Point& point) {
  (move.*Method)(Flat(point));
}

// The registry is given a function's address, so the member pointer is a template argument and
// each marker gets a getter of its own. Shared is called on each read, not at registration.
template <auto Marker>
TweenHelper::Marker SharedMarker() {
  return TweenHelper::Shared().*Marker;
}

template <auto Marker>
void SetSharedMarker(TweenHelper::Marker marker) {
  TweenHelper::Shared().*Marker = marker;
}

void RegisterParams(TypeRegistry& types) {
  using Remembered = TweenHelper::Remembered;
  types.Enum<TweenHelper::PlayType>("Match3.TweenHelper.PlayType");
  // Described before the two components that name it as a base, TweenHelper and
  // TweenParamsCollection. Neither lists these fields again, so a field added to TweenParams is
  // registered here once.
  types.Class<TweenParams>("Match3.TweenParams")
      .Field<&TweenParams::mDuration>("mDuration")
      .Field<&TweenParams::mCustomize>("mCustomize")
      .Field<&TweenParams::mEase>("mEase")
      .Field<&TweenParams::mCurve>("mCurve")
      .Field<&TweenParams::mTargetPos>("mTargetPos")
      .Field<&TweenParams::mDelay>("mDelay")
      .Field<&TweenParams::mScale>("mScale")
      .Field<&TweenParams::mCount>("mCount")
      .Field<&TweenParams::mRandomness>("mRandomness")
      .Field<&TweenParams::mFadeOut>("mFadeOut");
  // The five static properties read and write the markers behind TweenHelper::Shared, not fields
  // of an instance. So `mTarget` belongs to one helper, while `_target` is common to them all.
  types.Class<TweenHelper, Component, TweenParams>("Match3.TweenHelper")
      .Field<&TweenHelper::mTarget>("mTarget")
      .Field<&TweenHelper::mCtrl>("mCtrl")
      .Field<&TweenHelper::mCtrl2>("mCtrl2")
      .Field<&TweenHelper::mStart>("mStart")
      .Field<&TweenHelper::mPlayer>("mPlayer")
      .Field<&TweenHelper::mPlayType>("mPlayType")
      .StaticProperty<&SharedMarker<&Remembered::_player>, &SetSharedMarker<&Remembered::_player>>("_player")
      .StaticProperty<&SharedMarker<&Remembered::_ctrl>, &SetSharedMarker<&Remembered::_ctrl>>("_ctrl")
      .StaticProperty<&SharedMarker<&Remembered::_ctrl2>, &SetSharedMarker<&Remembered::_ctrl2>>("_ctrl2")
      .StaticProperty<&SharedMarker<&Remembered::_target>, &SetSharedMarker<&Remembered::_target>>("_target")
      .StaticProperty<&SharedMarker<&Remembered::_start>, &SetSharedMarker<&Remembered::_start>>("_start")
      .Method<&TweenHelper::Show>("Show")
      .Method<&TweenHelper::SetPlayerPos>("SetPlayerPos")
      .Method<&TweenHelper::SetCtrlPos>("SetCtrlPos")
      .Method<&TweenHelper::SetCtrl2Pos>("SetCtrl2Pos")
      .Method<&TweenHelper::SetTargetPosPos>("SetTargetPosPos")
      .Method<&TweenHelper::SetCtrlStartOffsetPosPos>("SetCtrlStartOffsetPosPos")
      .Method<&TweenHelper::RefreshPositon>("RefreshPositon");
  types.Class<TweenParamsCollection, Component, TweenParams>("Match3.TweenParamsCollection")
      .Field<&TweenParamsCollection::mTarget>("mTarget")
      .Field<&TweenParamsCollection::mCtrl>("mCtrl")
      .Field<&TweenParamsCollection::mPlayer>("mPlayer")
      .Field<&TweenParamsCollection::mCtrl2>("mCtrl2")
      .Field<&TweenParamsCollection::mCtrlStartOffset>("mCtrlStartOffset")
      .Field<&TweenParamsCollection::mCtrlTargetOffset>("mCtrlTargetOffset")
      .Field<&TweenParamsCollection::mCtrl2StartOffset>("mCtrl2StartOffset")
      .Field<&TweenParamsCollection::mCtrl2TargetOffset>("mCtrl2TargetOffset")
      .Field<&TweenParamsCollection::mPlayType>("mPlayType")
      .Method<&TweenParamsCollection::InitData>("InitData");
}

void RegisterMoves(TypeRegistry& types) {
  // A Transient mark follows the field it applies to, so a field inserted between the two would
  // take the mark over. PlayTweenTo, SetTo and SetLocalTo are registered more than once under one
  // name: the member itself takes the flat point, and the Flattened versions a Vector3 or a
  // transform. A transform is read once, when the call is made, so the move is given a fixed point
  // and not the transform.
  types.Class<TweenXYMove, Component>("Match3.Animation.TweenXYMove")
      .Field<&TweenXYMove::ID>("ID")
      .Field<&TweenXYMove::duration>("duration")
      .Field<&TweenXYMove::to>("to")
      .Field<&TweenXYMove::worldTo>("worldTo")
      .Field<&TweenXYMove::easeX>("easeX")
      .Field<&TweenXYMove::easeY>("easeY")
      .Field<&TweenXYMove::curveX>("curveX")
      .Field<&TweenXYMove::curveY>("curveY")
      .Field<&TweenXYMove::tweenX>("tweenX")
      .Transient()
      .Field<&TweenXYMove::tweenY>("tweenY")
      .Transient()
      .Field<&TweenXYMove::isLocalTween>("isLocalTween")
      .Transient()
      .Field<&TweenXYMove::originalPosition>("originalPosition")
      .Transient()
      .Property<&TweenXYMove::isPlaying>("isPlaying")
      .Property<&TweenXYMove::isActive>("isActive")
      .Method<&TweenXYMove::PlayLocalTween>("PlayLocalTween")
      .Method<&TweenXYMove::PlayTween>("PlayTween")
      .Method<&TweenXYMove::PlayTweenTo>("PlayTweenTo")
      .Method<&Flattened<&TweenXYMove::PlayTweenTo, Transform>>("PlayTweenTo")
      .Method<&TweenXYMove::SetTo>("SetTo")
      .Method<&Flattened<&TweenXYMove::SetTo, Vector3>>("SetTo")
      .Method<&Flattened<&TweenXYMove::SetTo, Transform>>("SetTo")
      .Method<&TweenXYMove::SetLocalTo>("SetLocalTo")
      .Method<&Flattened<&TweenXYMove::SetLocalTo, Vector3>>("SetLocalTo")
      .Method<&TweenXYMove::ApplyTo>("ApplyTo")
      .Method<&TweenXYMove::RwindTween>("RwindTween")
      .Method<&TweenXYMove::StopTween>("StopTween")
      .Method<&TweenXYMove::GetXYMoveWithId>("GetXYMoveWithId");
  // Both lists carry the Transient mark, which leaves `groupID` as the one unmarked field.
  types.Class<TweenGroup, Component>("Match3.Animation.TweenGroup")
      .Field<&TweenGroup::groupID>("groupID")
      .Field<&TweenGroup::tweenMoves>("tweenMoves")
      .Transient()
      .Field<&TweenGroup::tweenAnimations>("tweenAnimations")
      .Transient()
      .Property<&TweenGroup::isPlaying>("isPlaying")
      .Property<&TweenGroup::isActive>("isActive")
      .Method<&TweenGroup::Play>("Play")
      .Method<&TweenGroup::LocalPlay>("LocalPlay")
      .Method<&TweenGroup::PlayWithGroupId>("PlayWithGroupId")
      .Method<&TweenGroup::LocalPlayWithGroupId>("LocalPlayWithGroupId")
      .Method<&TweenGroup::GetGroupWithId>("GetGroupWithId")
      .Method<&TweenGroup::StopTween>("StopTween");
}

void RegisterClipAnimator(TypeRegistry& types) {
  types.Enum<BackendBEase>("Match3.Animation.BackendBEase");
  types.Enum<AnimProperty>("Match3.Animation.AnimProperty");
  types.Enum<ClipMode>("Match3.Animation.ClipMode");
  types.Enum<AnimEventType>("Match3.Animation.AnimEventType");
  // AnimClip and AnimEvent are registered without a base and offer their default constructor
  // through the empty argument list; the components in these helpers register none.
  types.Class<AnimClip>("Match3.Animation.AnimClip")
      .Constructor<>()
      .Field<&AnimClip::property>("property")
      .Field<&AnimClip::mode>("mode")
      .Field<&AnimClip::delay>("delay")
      .Field<&AnimClip::duration>("duration")
      .Field<&AnimClip::ease>("ease")
      .Field<&AnimClip::customCurve>("customCurve")
      .Field<&AnimClip::startVector>("startVector")
      .Field<&AnimClip::endVector>("endVector")
      .Field<&AnimClip::startFloat>("startFloat")
      .Field<&AnimClip::endFloat>("endFloat")
      .Field<&AnimClip::controlPoint>("controlPoint")
      .Field<&AnimClip::controlPointRandomRange>("controlPointRandomRange");
  types.Class<AnimEvent>("Match3.Animation.AnimEvent")
      .Constructor<>()
      .Field<&AnimEvent::delay>("delay")
      .Field<&AnimEvent::type>("type")
      .Field<&AnimEvent::target>("target")
      .Field<&AnimEvent::activate>("activate")
      .Field<&AnimEvent::animator>("animator")
      .Field<&AnimEvent::stateName>("stateName");
  types.Class<TweenClipAnimator, Component>("Match3.Animation.TweenClipAnimator")
      .Field<&TweenClipAnimator::target>("target")
      .Field<&TweenClipAnimator::clips>("clips")
      .Field<&TweenClipAnimator::events>("events")
      .Field<&TweenClipAnimator::ID>("ID")
      .Property<&TweenClipAnimator::ResolvedTarget>("ResolvedTarget")
      .Property<&TweenClipAnimator::isPlaying>("isPlaying")
      .Property<&TweenClipAnimator::TotalDuration>("TotalDuration")
      .Method<&TweenClipAnimator::Play>("Play")
      .Method<&TweenClipAnimator::StopTween>("StopTween")
      .Method<&TweenClipAnimator::GetWithId>("GetWithId");
}

// For scene files: the host's own components drive these two.
void RegisterHostComponents(TypeRegistry& types) {
  // Only the type's name is given for these two enums; the names of their values stand in the
  // LUMO_ENUM_NAMES list beside each enum.
  types.Enum<PositionRemapMode2D>("Match3.Animation.PositionRemapMode2D");
  types.Enum<ArcPolicy2D>("Match3.Animation.ArcPolicy2D");
  // `propertyName` has to be spelled as the remapper builds it, with prefix and axis, such as
  // "m_AnchoredPosition.y"; a curve with another name or path is passed over.
  types.Class<AnimCurveEntry>("Match3.Animation.AnimCurveEntry")
      .Constructor<>()
      .Field<&AnimCurveEntry::path>("path")
      .Field<&AnimCurveEntry::propertyName>("propertyName")
      .Field<&AnimCurveEntry::curve>("curve");
  // `runtimeClip` is left out, because AnimRemapper makes it from `baseClip` on demand and lets go
  // of it on destruction. `cachedCurves` is listed, so a scene can supply the curves itself; when
  // it does, the base clip's tracks are not read for them.
  types.Class<ClipRemapEntry>("Match3.Animation.ClipRemapEntry")
      .Constructor<>()
      .Field<&ClipRemapEntry::key>("key")
      .Field<&ClipRemapEntry::baseClip>("baseClip")
      .Field<&ClipRemapEntry::remapMode2D>("remapMode2D")
      .Field<&ClipRemapEntry::arcPolicy2D>("arcPolicy2D")
      .Field<&ClipRemapEntry::jumpSplitYEnabled>("jumpSplitYEnabled")
      .Field<&ClipRemapEntry::jumpLandingKeyIndex>("jumpLandingKeyIndex")
      .Field<&ClipRemapEntry::jumpLandingNormalizedTime>("jumpLandingNormalizedTime")
      .Field<&ClipRemapEntry::cachedCurves>("cachedCurves");
  // The remap and release methods are not registered, so they have no name in the registry and are
  // reached from C++ alone.
  types.Class<AnimRemapper, Component>("Match3.Animation.AnimRemapper")
      .Field<&AnimRemapper::animationRef>("animationRef")
      .HostOnly()
      .Field<&AnimRemapper::entries>("entries")
      .HostOnly();
}

}  // namespace

// The one function here that other code can link to, as the helpers are in an unnamed namespace. A
// new group of types therefore needs its own call in this list.
void RegisterDesignerTypes(TypeRegistry& types) {
  RegisterParams(types);
  RegisterMoves(types);
  RegisterClipAnimator(types);
  RegisterHostComponents(types);
}

}  // namespace Match3::Animation
