/*
 * Keeps a list of named states, of which playing_ is the one that runs. Play picks a state and
 * makes a pose for the object; each Animate then advances the state's playhead, writes the values
 * through Sample, stops a clip that has ended and sends the events it passed. Adding, removing and
 * replacing clips go through Stop where the playing state is affected, so playing_ is either null
 * or in the list.
 */
#include "platform/motion/clips/animation.h"

#include <algorithm>

#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/motion/clips/pose.h"
#include "platform/scene/scene_object.h"

namespace Engine {

AnimationState::AnimationState(std::string name, std::shared_ptr<AnimationClip> clip)
    : name_(std::move(name)), clip_(std::move(clip)) {
  if (!clip_) ThrowNullReference("the clip");
}

void Animation::AddClip(std::shared_ptr<AnimationClip> clip, std::string name) {
  auto state = std::make_shared<AnimationState>(std::move(name), std::move(clip));
  // The state is built first, so a null clip throws before the old one is lost. The name has been
  // moved from by now, hence the state's own.
  RemoveClip(state->Name());
  states_.push_back(std::move(state));
}

void Animation::RemoveClip(std::string_view name) {
  const std::shared_ptr<AnimationState> state = GetState(name);
  // For an unknown name both may be null; Stop and the erase then do nothing.
  if (state == playing_) Stop();
  std::erase(states_, state);
}

std::shared_ptr<AnimationClip> Animation::GetClip(std::string_view name) const {
  const std::shared_ptr<AnimationState> state = GetState(name);
  return state ? state->Clip() : nullptr;
}

std::shared_ptr<AnimationState> Animation::GetState(std::string_view name) const {
  const auto found = std::ranges::find(states_, name, &AnimationState::Name);
  return found != states_.end() ? *found : nullptr;
}

std::vector<std::shared_ptr<AnimationClip>> Animation::Clips() const {
  std::vector<std::shared_ptr<AnimationClip>> clips;
  for (const auto& state : states_) clips.push_back(state->Clip());
  return clips;
}

void Animation::SetClips(const std::vector<std::shared_ptr<AnimationClip>>& clips) {
  Stop();
  states_.clear();
  for (const auto& clip : clips) AddClip(clip, Deref(clip, "a clip").Name());
}

std::shared_ptr<AnimationState> Animation::DefaultState() {
  if (!Clip) return nullptr;
  // Found by the clip, not by its name, so a clip that was added under another name is not added
  // twice.
  const auto found = std::ranges::find(states_, Clip, &AnimationState::Clip);
  if (found != states_.end()) return *found;
  AddClip(Clip, Clip->Name());
  return states_.back();
}

bool Animation::Play(std::string_view name) {
  const std::shared_ptr<AnimationState> state = name.empty() ? DefaultState() : GetState(name);
  if (!state) {
    Log::Warning(Format("The animation of '{0}' has no clip '{1}'", Name(), name));
  } else if (state != playing_) {
    // Rewinds the previous state only. The new one starts at the time it has, so for playing
    // backwards its time can be set to the end before Play.
    Stop();
    playing_ = state;
    pose_ = std::make_shared<Pose>(GetObject(), false);
  }
  return state != nullptr;
}

void Animation::Stop() {
  if (const auto stopped = std::exchange(playing_, nullptr)) stopped->SetTime(0);
}

bool Animation::IsPlaying(std::string_view name) const {
  return playing_ && (name.empty() || playing_->Name() == name);
}

void Animation::Sample() {
  if (!playing_) return;
  // Keeps the pose alive should writing a value lead to Play, which replaces pose_.
  const std::shared_ptr<Pose> pose = pose_;
  pose->Add(playing_->Clip(), playing_->playhead_.ShownTime(playing_->Length(), playing_->Clip()->Loop), 1);
  pose->Write();
}

void Animation::OnEnable() {
  ClipPlayer::OnEnable();
  if (PlayAutomatically && Clip && !playing_) Play();
}

void Animation::Animate(float delta) {
  // A copy, since what runs below may stop this state or remove it from the list.
  const std::shared_ptr<AnimationState> state = playing_;
  if (!state) return;
  const AnimationClip& clip = *state->Clip();
  const auto events = state->playhead_.Advance(delta * state->Speed, clip.Length(), clip.Loop, clip.Events());
  // Playing backwards ends at 0, forwards at the clip's length. Decided before Stop takes the time
  // back to 0.
  const bool ended = !clip.Loop && (state->Speed < 0 ? state->Time() <= 0 : state->Time() >= clip.Length());
  // Must come before Stop, which leaves nothing to sample; so the last frame stays on the object.
  Sample();
  // Before the events, so that one on the last frame can play the clip again.
  if (ended && state == playing_) Stop();
  Send(events);
}

}  // namespace Engine
