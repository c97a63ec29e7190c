// A move whose x and y each have an ease of their own, and a group that starts moves and designer tweens by id.
// All run on engine A.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/motion/tween/designer_tween.h"

namespace Match3::Animation {

class TweenXYMove : public Engine::Component {
 public:
  std::string ID;
  float duration = 1;
  // The targets of the local and of the world move.
  Engine::Vector2 to;
  Engine::Vector2 worldTo;
  Engine::Ease easeX = Engine::Ease::OutQuad;
  Engine::Ease easeY = Engine::Ease::OutQuad;
  // Each is used when its ease is Custom.
  std::shared_ptr<Engine::AnimationCurve> curveX;
  std::shared_ptr<Engine::AnimationCurve> curveY;

  // Of the last start; none before the first and after StopTween. A new start does not stop the tweens before it.
  std::optional<Engine::Tween> tweenX;
  std::optional<Engine::Tween> tweenY;
  bool isLocalTween = false;
  Engine::Vector3 originalPosition;

  void PlayLocalTween() { Play(true); }
  void PlayTween() { Play(false); }
  void PlayTweenTo(Engine::Vector2 position);
  // Both set the two targets. They allow for the parent's position only, not for its rotation or scale.
  void SetTo(Engine::Vector2 world_to);
  void SetLocalTo(Engine::Vector2 local_to);
  // Copies the settings, without the id.
  void ApplyTo(TweenXYMove& target) const;

  void RwindTween();
  // Only forgets the tweens: they run on to their end.
  void StopTween() { tweenX = tweenY = std::nullopt; }
  Engine::Ref<TweenXYMove> GetXYMoveWithId(std::string_view id);
  bool isPlaying() const { return EitherTween(&Engine::Tween::IsPlaying); }
  bool isActive() const { return EitherTween(&Engine::Tween::IsActive); }
  bool EitherTween(bool (Engine::Tween::*question)() const) const;

 private:
  void Play(bool local);
};

// Its members are the moves and designer tweens on its object that have its id.
class TweenGroup : public Engine::Component {
 public:
  std::string groupID;
  // All that the object had at the last play, members or not.
  std::vector<Engine::Ref<TweenXYMove>> tweenMoves;
  std::vector<Engine::Ref<Engine::TweenAnimation>> tweenAnimations;

  void Play() { PlayMembers(&TweenXYMove::PlayTween); }
  void LocalPlay() { PlayMembers(&TweenXYMove::PlayLocalTween); }
  // Every group on the object that has this id.
  void PlayWithGroupId(std::string_view id) { PlayGroups(id, &TweenXYMove::PlayTween); }
  void LocalPlayWithGroupId(std::string_view id) { PlayGroups(id, &TweenXYMove::PlayLocalTween); }
  Engine::Ref<TweenGroup> GetGroupWithId(std::string_view id);
  // If it has seen designer tweens, this kills every tween of engine A with the group's id, on any object.
  void StopTween();
  bool isPlaying() const { return AnyMember(&Engine::Tween::IsPlaying); }
  bool isActive() const { return AnyMember(&Engine::Tween::IsActive); }

 private:
  using StartMove = void (TweenXYMove::*)();

  void PlayMembers(StartMove start);
  void PlayGroups(std::string_view id, StartMove start);
  bool AnyMember(bool (Engine::Tween::*question)() const) const;
};

}  // namespace Match3::Animation
