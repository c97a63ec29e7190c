/*
 * Checks a loaded figure once and turns its names into indices, so that posing it needs no search
 * by name. The constructor rules out repeated bone and animation names, then finds each bone's
 * parent and each slot's bone, and last resolves the curves and events of each animation. A name
 * that cannot be found throws, so no half-resolved figure is left.
 */
#include "platform/motion/skeleton/skeleton_data.h"

#include <algorithm>

#include "platform/base/format.h"
#include "platform/reflect/json_reader.h"

namespace Engine {
namespace {

template <class Named>
size_t IndexOf(const std::vector<Named>& items, std::string_view name, std::string_view kind) {
  const auto found = std::ranges::find(items, name, &Named::Name);
  if (found == items.end()) throw FormatError(Format("there is no {0} '{1}'", kind, name));
  return found - items.begin();
}

template <class Named>
void CheckUnique(const std::vector<Named>& items, std::string_view kind) {
  // IndexOf gives the first match, so an item that finds another index than its own has an earlier
  // namesake. With a, b, a the third finds 0 instead of 2.
  for (size_t i = 0; i < items.size(); ++i) {
    if (IndexOf(items, items[i].Name, kind) != i) throw FormatError(Format("two {0}s are '{1}'", kind, items[i].Name));
  }
}

}  // namespace

SkeletonData::SkeletonData(std::vector<Bone> bones, std::vector<Slot> slots, std::vector<SkeletonClip> animations)
    : bones_(std::move(bones)), slots_(std::move(slots)), animations_(std::move(animations)) {
  CheckUnique(bones_, "bone");
  CheckUnique(animations_, "animation");
  for (const Bone& bone : bones_) {
    // The list of parents grows with each bone, so its size is the index of this one.
    // Skeleton::Quads relies on the order checked here.
    const size_t own = parents_.size(), parent = bone.Parent.empty() ? own : IndexOf(bones_, bone.Parent, "bone");
    if (!bone.Parent.empty() && parent >= own) throw FormatError(Format("'{0}' must follow its parent", bone.Name));
    parents_.push_back(parent);
  }
  for (const Slot& slot : slots_) slot_bones_.push_back(IndexOf(bones_, slot.Bone, "bone"));
  for (SkeletonClip& animation : animations_) ReadAt(animation.Name, [&] { Resolve(animation); });
}

void SkeletonData::Resolve(SkeletonClip& animation) const {
  for (SkeletonCurve& curve : animation.Curves) {
    // A number outside the enum would index past the tables in NumberOf.
    if (curve.Property < SkeletonProperty::X || curve.Property > SkeletonProperty::Alpha || curve.Keys.Length() == 0) {
      throw FormatError(Format("the curve of '{0}' needs a property and keys", curve.Target));
    }
    curve.index = curve.OfBone() ? IndexOf(bones_, curve.Target, "bone") : IndexOf(slots_, curve.Target, "slot");
    curve.Keys.Reshape(curve.Shape);
    animation.Duration = std::max(animation.Duration, curve.Keys.EndTime());
  }
  // Playhead::Advance expects this order, and back() below is then the latest. Events at the same
  // time keep the file's order.
  std::ranges::stable_sort(animation.Events, {}, &SkeletonEvent::Time);
  if (!animation.Events.empty()) animation.Duration = std::max(animation.Duration, animation.Events.back().Time);
}

std::vector<std::string> SkeletonData::AnimationNames() const {
  std::vector<std::string> names;
  for (const SkeletonClip& animation : animations_) names.push_back(animation.Name);
  return names;
}

const SkeletonClip* SkeletonData::FindAnimation(std::string_view name) const {
  const auto found = std::ranges::find(animations_, name, &SkeletonClip::Name);
  return found != animations_.end() ? &*found : nullptr;
}

}  // namespace Engine
