/*
 * Plays queues of animations on one skeleton. SetAnimation and AddAnimation put entries on a
 * track, and Update moves each track's front entry on, then writes the poses from the lowest track
 * up, and last calls the listeners. Advance only collects notices, so no listener can change the
 * tracks while they are being walked.
 */
#include "platform/motion/skeleton/skeleton_state.h"

#include "platform/base/format.h"
#include "platform/base/log.h"

namespace Engine {

void SkeletonState::SetSkeleton(std::shared_ptr<Skeleton> skeleton) {
  skeleton_ = std::move(skeleton);
  ClearTracks();
}

TrackEntry::Pointer SkeletonState::NewEntry(int32_t track, std::string_view name, bool loop, float delay) {
  const std::shared_ptr<SkeletonData>& data = Deref(skeleton_, "the skeleton").Data();
  const SkeletonClip* animation = data->FindAnimation(name);
  if (!animation) throw ArgumentError(Format("The skeleton '{0}' has no animation '{1}'", data->Name(), name));
  tracks_.resize(std::max(tracks_.size(), CheckIndex(track, kMostTracks) + 1));
  // The pointer shares ownership of the data, so an entry that a caller keeps stays usable after
  // the skeleton is replaced.
  return std::make_shared<TrackEntry>(track, std::shared_ptr<const SkeletonClip>(data, animation), loop, delay);
}

TrackEntry::Pointer SkeletonState::SetAnimation(int32_t track, std::string_view name, bool loop) {
  // Made first, so that an unknown name throws before the current animation is touched.
  const TrackEntry::Pointer entry = NewEntry(track, name, loop, 0);
  if (const TrackEntry::Pointer replaced = GetCurrent(track)) skeleton_->Undo(*replaced->animation_);
  tracks_[track] = {entry};
  // At once, so that the frame in which a listener changes the animation does not show the setup pose.
  skeleton_->Apply(*entry->animation_, 0);
  return entry;
}

TrackEntry::Pointer SkeletonState::AddAnimation(int32_t track, std::string_view name, bool loop, float delay) {
  // On an empty track the entry is current at once and its delay is not waited for, since Advance
  // reads only the delay of the second entry.
  const TrackEntry::Pointer entry = NewEntry(track, name, loop, delay);
  tracks_[track].push_back(entry);
  return entry;
}

TrackEntry::Pointer SkeletonState::GetCurrent(int32_t track) const {
  return track >= 0 && track < TrackCount() && !tracks_[track].empty() ? tracks_[track].front() : nullptr;
}

void SkeletonState::ClearTrack(int32_t track) {
  if (GetCurrent(track)) tracks_[track].clear();
}

void SkeletonState::Advance(Track& track, float delta, std::vector<Notice>& notices) {
  const TrackEntry::Pointer entry = track.front();
  const SkeletonClip& animation = *entry->animation_;
  for (SkeletonEvent& event :
       entry->playhead_.Advance(delta * entry->TimeScale, animation.Duration, entry->Loop, animation.Events)) {
    notices.push_back({entry, std::move(event)});
  }
  // With a duration of 2 and a time of 5, a loop has 2 laps and a single play 1. An animation of
  // no length counts as played once.
  const double played = animation.Duration > 0 ? std::floor(entry->playhead_.Time() / animation.Duration) : 1;
  const double laps = entry->Loop ? played : std::min(played, 1.0);
  // Several laps in one step give one notice. Setting the time back lowers the count, so the end
  // can be reported again.
  const bool lap_ended = laps > std::exchange(entry->laps_, laps);
  if (lap_ended) notices.push_back({entry});

  if (track.size() < 2) return;
  const float delay = track[1]->delay_;
  // Lets an entry that is queued after a single play has ended start without waiting for another
  // end.
  const bool rests = entry->IsComplete() && (!entry->Loop || animation.Duration == 0);
  if (delay > 0 ? entry->TrackTime() >= delay : lap_ended || rests) {
    // Values that the next animation has no curves for would otherwise stay as this one left them.
    // The next entry starts from 0 and is not given the time left over.
    skeleton_->Undo(animation);
    track.pop_front();
  }
}

void SkeletonState::Update(float delta) {
  std::vector<Notice> notices;
  for (Track& track : tracks_) {
    if (!track.empty()) Advance(track, delta, notices);
  }
  // Waits until all tracks have advanced, because an Undo there may reset a value that another
  // track also animates.
  for (const Track& track : tracks_) {
    if (track.empty()) continue;
    const TrackEntry& entry = *track.front();
    skeleton_->Apply(*entry.animation_, entry.playhead_.ShownTime(entry.Duration(), entry.Loop));
  }
  // Each notice holds its entry, which therefore outlives a listener that clears or replaces the
  // track.
  for (const auto& [entry, event] : notices) {
    if (event) {
      CatchAndLog([&] { OnEvent.Invoke(entry, *event); });
    } else {
      CatchAndLog([&] { entry->OnComplete.Invoke(entry); });
      CatchAndLog([&] { OnComplete.Invoke(entry); });
    }
  }
}

}  // namespace Engine
