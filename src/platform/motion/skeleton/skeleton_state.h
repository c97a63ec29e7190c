// What a skeleton plays: numbered tracks, each with a current animation and a queue. A higher track's values replace a
// lower one's. Listeners run after the step, when the pose is complete, and may change any track.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/event.h"
#include "platform/motion/playhead.h"
#include "platform/motion/skeleton/skeleton.h"

namespace Engine {

// One play of one animation.
class TrackEntry {
 public:
  using Pointer = std::shared_ptr<TrackEntry>;

  TrackEntry(int32_t track, std::shared_ptr<const SkeletonClip> animation, bool loop, float delay)
      : Loop(loop), track_(track), animation_(std::move(animation)), delay_(delay) {}

  int32_t TrackIndex() const { return track_; }
  const std::string& AnimationName() const { return animation_->Name; }
  float Duration() const { return animation_->Duration; }
  float TrackTime() const { return static_cast<float>(playhead_.Time()); }
  void SetTrackTime(float seconds) { playhead_ = Playhead(seconds); }
  // It has played to its end at least once.
  bool IsComplete() const { return laps_ > 0; }

  bool Loop;
  float TimeScale = 1;
  // At the end of each loop.
  Event<Pointer> OnComplete;

 private:
  friend class SkeletonState;

  int32_t track_;
  std::shared_ptr<const SkeletonClip> animation_;
  float delay_;
  Playhead playhead_;
  double laps_ = 0;
};

class SkeletonState {
 public:
  static constexpr int32_t kMostTracks = 4096;

  Event<TrackEntry::Pointer> OnComplete;
  Event<TrackEntry::Pointer, const SkeletonEvent&> OnEvent;

  // Replaces what the track plays and has queued. An unknown name is an ArgumentError.
  TrackEntry::Pointer SetAnimation(int32_t track, std::string_view name, bool loop);
  // Plays when the one before it has run for `delay` seconds, or, with no delay, at its next end.
  TrackEntry::Pointer AddAnimation(int32_t track, std::string_view name, bool loop, float delay = 0);
  // Null when the track is empty.
  TrackEntry::Pointer GetCurrent(int32_t track) const;
  // One more than the highest track used since they were all cleared.
  int32_t TrackCount() const { return static_cast<int32_t>(tracks_.size()); }
  // Both leave the pose as it is.
  void ClearTrack(int32_t track);
  void ClearTracks() { tracks_.clear(); }

  // Null when there is none.
  const std::shared_ptr<Skeleton>& GetSkeleton() const { return skeleton_; }
  // Clears the tracks and keeps the listeners.
  void SetSkeleton(std::shared_ptr<Skeleton> skeleton);
  void Update(float delta);

 private:
  // The current entry, then the queue.
  using Track = std::deque<TrackEntry::Pointer>;
  // Of a completion when it has no event.
  struct Notice {
    TrackEntry::Pointer entry;
    std::optional<SkeletonEvent> event;
  };

  TrackEntry::Pointer NewEntry(int32_t track, std::string_view name, bool loop, float delay);
  void Advance(Track& track, float delta, std::vector<Notice>& notices);

  std::shared_ptr<Skeleton> skeleton_;
  std::deque<Track> tracks_;
};

}  // namespace Engine
