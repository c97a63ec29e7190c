// Plays one of a list of named clips at a time, without a controller. A clip that does not loop leaves its last frame.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/motion/clips/animation_clip.h"
#include "platform/motion/clips/clip_player.h"
#include "platform/motion/playhead.h"

namespace Engine {

class Pose;

// One clip of an Animation, under the name by which it is played.
class AnimationState {
 public:
  AnimationState(std::string name, std::shared_ptr<AnimationClip> clip);

  const std::string& Name() const { return name_; }
  const std::shared_ptr<AnimationClip>& Clip() const { return clip_; }
  float Length() const { return clip_->Length(); }
  float Time() const { return static_cast<float>(playhead_.Time()); }
  void SetTime(float seconds) { playhead_ = Playhead(seconds); }
  float NormalizedTime() const { return Length() > 0 ? Time() / Length() : 0; }
  void SetNormalizedTime(float time) { SetTime(time * Length()); }

  // Negative plays backwards, from wherever the time was set.
  float Speed = 1;

 private:
  friend class Animation;

  std::string name_;
  std::shared_ptr<AnimationClip> clip_;
  Playhead playhead_;
};

class Animation : public ClipPlayer {
 public:
  using StateList = std::vector<std::shared_ptr<AnimationState>>;

  // What Play takes when it is given no name; it joins the list by itself.
  std::shared_ptr<AnimationClip> Clip;
  // Plays that one whenever the component is enabled.
  bool PlayAutomatically = true;

  // Takes the place of the clip that has this name.
  void AddClip(std::shared_ptr<AnimationClip> clip, std::string name);
  void RemoveClip(std::string_view name);
  // Both are null when there is none.
  std::shared_ptr<AnimationClip> GetClip(std::string_view name) const;
  std::shared_ptr<AnimationState> GetState(std::string_view name) const;
  const StateList& States() const { return states_; }
  // Each under its own name.
  std::vector<std::shared_ptr<AnimationClip>> Clips() const;
  void SetClips(const std::vector<std::shared_ptr<AnimationClip>>& clips);

  // Stops any other; one that is playing goes on. False, with a warning, when there is no such clip.
  bool Play(std::string_view name = {});
  // Also takes the time back to 0.
  void Stop();
  // That clip, or any for the empty name.
  bool IsPlaying(std::string_view name = {}) const;
  // Writes the playing clip's values now.
  void Sample();

 protected:
  void OnCreate() override { DefaultState(); }
  void OnEnable() override;
  void OnDisable() override { Stop(); }

 private:
  std::shared_ptr<AnimationState> DefaultState();
  void Animate(float delta) override;

  StateList states_;
  std::shared_ptr<AnimationState> playing_;
  std::shared_ptr<Pose> pose_;
};

}  // namespace Engine
