// Blends clips and writes the result to the objects below a root.
//
// A curve's object is looked up by its path once, when the clip is first used: one that arrives later needs a new Pose.
// One that has been destroyed, or has left the root, is no longer written to.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "platform/motion/clips/animation_clip.h"

namespace Engine {

class SceneObject;

class Pose {
 public:
  // With `restores`, a property that is no longer animated goes back to the value it had before its first clip.
  Pose(Ref<SceneObject> root, bool restores) : root_(root), restores_(restores) {}

  // What the weights leave short of 1 is made up of the layers below, or else of those earlier values.
  void Add(const std::shared_ptr<AnimationClip>& clip, float time, float weight);
  // The clips that are added from now on lie over those so far.
  void NextLayer();
  // Setters may run scripts: the caller keeps the Pose alive.
  void Write();

 private:
  // One number.
  struct Channel {
    void EndLayer();

    const Field* part;
    float rest;
    float sum = 0;  // These two are of the present layer.
    float weight = 0;
    std::optional<float> blended;  // Of the layers that have ended, if any of them animates it.
    bool was_written = false;
  };
  // One field, which is written once however many of its parts are animated.
  struct Target {
    Ref<SceneObject> object;
    Value owner;
    const Field* field;
    // For Euler angles, which do not read back as they were written: the value that the parts go into.
    Value kept;
    std::deque<Channel> channels;
  };
  struct BoundClip {
    std::weak_ptr<AnimationClip> clip;
    uint32_t version;
    std::vector<Channel*> channels;  // For each track; null when its object is missing.
  };

  const BoundClip& Bound(const std::shared_ptr<AnimationClip>& clip);
  Channel* Bind(const AnimatedProperty& property);
  void Write(Target& target);

  Ref<SceneObject> root_;
  bool restores_;
  std::deque<Target> targets_;
  std::vector<BoundClip> clips_;
};

}  // namespace Engine
