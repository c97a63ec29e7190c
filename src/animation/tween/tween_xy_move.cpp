/*
 * Moves x and y with two separate tweens, so that each axis can ease in its own way, and lets a
 * group start, stop and query such moves together with designer tweens of the same id. SetTo and
 * SetLocalTo each fill both the local and the world target, and Play reads the one for its space.
 * A group collects its components anew at each play, and its playing and active queries go through
 * the lists from that play.
 */
#include "animation/tween/tween_xy_move.h"

#include <algorithm>

#include "animation/tween/find_by_id.h"

namespace Match3::Animation {

using namespace Engine;

void TweenXYMove::Play(bool local) {
  Transform& mover = GetTransform();
  isLocalTween = local;
  // Taken before the tweens start to write, and in the same space as the move: local or world.
  originalPosition = local ? mover.LocalPosition() : mover.Position();
  const auto start = [&](int32_t axis, Ease ease, const std::shared_ptr<AnimationCurve>& curve) {
    const Tween tween = local ? TweenEngine::A().LocalMoveAxis(mover, axis, to[axis], duration)
                              : TweenEngine::A().MoveAxis(mover, axis, worldTo[axis], duration);
    // Under this component, so that killing the transform's tweens leaves them alone.
    tween.SetTarget(this);
    return ease == Ease::Custom ? tween.SetCurve(curve) : tween.SetEase(ease);
  };
  tweenX = start(0, easeX, curveX);
  tweenY = start(1, easeY, curveY);
}

void TweenXYMove::PlayTweenTo(Vector2 position) {
  SetTo(position);
  PlayTween();
}

void TweenXYMove::SetTo(Vector2 world_to) {
  const Ref<Transform> parent = GetTransform().Parent();
  worldTo = world_to;
  // With the parent at (10, 0), a world target of (13, 4) gives a local one of (3, 4).
  to = world_to - (parent ? *parent : GetTransform()).Position().XY();
}

void TweenXYMove::SetLocalTo(Vector2 local_to) {
  to = local_to;
  // Adds the local displacement to the world position: from local (1, 0) and world (11, 0), a
  // local target of (3, 4) gives (13, 4).
  worldTo = GetTransform().Position().XY() + (local_to - GetTransform().LocalPosition().XY());
}

// The curves are shared and not cloned, so an edit to one shows in both components.
void TweenXYMove::ApplyTo(TweenXYMove& target) const {
  target.duration = duration;
  target.to = to;
  target.worldTo = worldTo;
  target.easeX = easeX;
  target.curveX = curveX;
  target.easeY = easeY;
  target.curveY = curveY;
}

void TweenXYMove::RwindTween() {
  if (tweenX) tweenX->Rewind();
  if (tweenY) tweenY->Rewind();
}

// An axis without a tween answers no, so after StopTween both queries are false even while the old
// tweens run on.
bool TweenXYMove::EitherTween(bool (Tween::*question)() const) const {
  return (tweenX && (*tweenX.*question)()) || (tweenY && (*tweenY.*question)());
}

Ref<TweenXYMove> TweenXYMove::GetXYMoveWithId(std::string_view id) { return FindById(*this, &TweenXYMove::ID, id); }

void TweenGroup::PlayMembers(StartMove start) {
  tweenMoves = GetComponents<TweenXYMove>();
  for (const Ref<TweenXYMove> move : tweenMoves) {
    if (move->ID == groupID) (*move.*start)();
  }
  tweenAnimations = GetComponents<TweenAnimation>();
  for (const Ref<TweenAnimation> animation : tweenAnimations) {
    // Designer tweens restart the same way for a world and a local play; start matters to the
    // moves alone.
    if (animation->Id == groupID) animation->Restart();
  }
}

void TweenGroup::PlayGroups(std::string_view id, StartMove start) {
  for (const Ref<TweenGroup> group : GetComponents<TweenGroup>()) {
    if (group->groupID == id) group->PlayMembers(start);
  }
}

Ref<TweenGroup> TweenGroup::GetGroupWithId(std::string_view id) { return FindById(*this, &TweenGroup::groupID, id); }

void TweenGroup::StopTween() {
  // The moves are looked up afresh, so one added since the last play is covered too.
  for (const Ref<TweenXYMove> move : GetComponents<TweenXYMove>()) {
    if (move->ID == groupID) move->StopTween();
  }
  if (!tweenAnimations.empty()) TweenEngine::A().KillId(groupID);
}

bool TweenGroup::AnyMember(bool (Tween::*question)() const) const {
  const auto of_move = [&](Ref<TweenXYMove> move) {
    // A component may be gone since the last play, hence the null test. The id is compared again
    // because the lists hold non-members as well.
    return move && move->ID == groupID && move->EitherTween(question);
  };
  const auto of_animation = [&](Ref<TweenAnimation> animation) {
    return animation && animation->Id == groupID && (animation->GetTween().*question)();
  };
  return std::ranges::any_of(tweenMoves, of_move) || std::ranges::any_of(tweenAnimations, of_animation);
}

}  // namespace Match3::Animation
