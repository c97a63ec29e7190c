/*
 * Fits authored animation curves to new end points. Each remap call finds its entry by key, makes
 * the run-time copy if there is none yet, writes the changed curves through a Rewriter and
 * registers the copy with the Animation component. Curves are read from `cachedCurves` and written
 * to `runtimeClip`, so repeated remaps do not build on each other. Every lookup first normalises
 * the whole list, so a lookup can change keys.
 */
#include "animation/tween/anim_remapper.h"

#include <algorithm>
#include <set>

#include "platform/base/format.h"
#include "platform/base/text.h"
#include "platform/ui/rect_transform.h"

namespace Match3::Animation {
namespace {

using namespace Engine;

// Rewrites the axes of one vector property on an entry's run-time copy.
struct Rewriter {
  void Axis(int32_t axis, float from, float to) const {
    const AnimationCurve* authored = Cached(axis);
    if (authored && authored->Length() > 0) Write(axis, RemapAxis(*authored, from, to));
  }

  // When the pair cannot be remapped as a path, for instance because an open path ends where it
  // began, each axis is fitted alone.
  void Plane(Vector2 start, Vector2 end, AnimRemapper::Mode mode) const {
    const std::optional<CurvePair> remapped = Remapped(start, end, mode.value_or(entry.remapMode2D));
    for (const int32_t axis : {0, 1}) {
      remapped ? Write(axis, axis == 0 ? remapped->x : remapped->y) : Axis(axis, start[axis], end[axis]);
    }
  }

  // Nothing when the two axes cannot be treated as one path.
  std::optional<CurvePair> Remapped(Vector2 start, Vector2 end, PositionRemapMode2D mode) const {
    const AnimationCurve *x = Cached(0), *y = Cached(1);
    // One empty curve is accepted, as the other still supplies key times.
    if (!x || !y || x->Length() + y->Length() == 0) return std::nullopt;
    if (mode != PositionRemapMode2D::Jump2D) return RemapOpenPath({*x, *y}, start, end, entry.arcPolicy2D);
    const JumpLanding landing{entry.jumpLandingKeyIndex, entry.jumpLandingNormalizedTime};
    return RemapJump({*x, *y}, start, end, entry.jumpSplitYEnabled ? std::optional(landing) : std::nullopt);
  }

  // With `property` "m_LocalPosition", axis 2 gives "m_LocalPosition.z". A cached name must match
  // this exactly, or the axis is left as it is.
  std::string NameOf(int32_t axis) const { return property + '.' + "xyz"[axis]; }

  const AnimationCurve* Cached(int32_t axis) const {
    const auto found = std::ranges::find_if(entry.cachedCurves, [&](const AnimCurveEntry& cached) {
      return cached.path == path && cached.propertyName == NameOf(axis);
    });
    return found != entry.cachedCurves.end() ? &found->curve : nullptr;
  }

  void Write(int32_t axis, AnimationCurve curve) const {
    entry.runtimeClip->SetCurve(path, type, NameOf(axis), std::move(curve));
  }

  const ClipRemapEntry& entry;
  const std::string& path;
  const Type& type;
  std::string property;
};

void CacheCurves(ClipRemapEntry& entry) {
  for (const auto& [property, curve] : entry.baseClip->Tracks()) {
    // The prefix makes these names match those that NameOf builds.
    entry.cachedCurves.push_back({property.path, "m_" + property.Name(), curve});
  }
}

}  // namespace

void AnimRemapper::OnCreate() {
  if (!animationRef) animationRef = GetComponent<Engine::Animation>();
  EnsureEntriesInitialized();
}

void AnimRemapper::EnsureEntriesInitialized() {
  std::set<std::string> taken;
  for (ClipRemapEntry& entry : entries) {
    entry.jumpLandingKeyIndex = std::max(entry.jumpLandingKeyIndex, -1);
    entry.jumpLandingNormalizedTime = Mathf::Clamp01(entry.jumpLandingNormalizedTime);
    if (entry.baseClip && entry.cachedCurves.empty()) CacheCurves(entry);
    if (Text::Trim(entry.key).empty()) {
      const bool named = entry.baseClip && !entry.baseClip->Name().empty();
      // `taken` holds one key per earlier entry, so a nameless third entry becomes "clip_3".
      entry.key = named ? entry.baseClip->Name() : Format("clip_{0}", taken.size() + 1);
    }
    // Suffixes are added to the wanted key, not to the last attempt: three entries keyed "Hop" end
    // up as "Hop", "Hop_1" and "Hop_2".
    const std::string wanted = entry.key;
    for (int32_t n = 1; !taken.insert(entry.key).second; ++n) entry.key = Format("{0}_{1}", wanted, n);
  }
}

ClipRemapEntry* AnimRemapper::FindEntry(Key key) {
  // The key may be a view of an entry's own, which normalising rewrites.
  const std::string wanted(key);
  EnsureEntriesInitialized();
  // With no entries, begin equals end and the result is null. The pointer goes into the vector, so
  // it lasts only until `entries` is resized.
  const auto found = wanted.empty() ? entries.begin() : std::ranges::find(entries, wanted, &ClipRemapEntry::key);
  return found != entries.end() ? &*found : nullptr;
}

ClipRemapEntry* AnimRemapper::PreparedEntry(Key key) {
  ClipRemapEntry* entry = FindEntry(key);
  if (!entry || !entry->baseClip) return nullptr;
  if (!entry->runtimeClip) entry->runtimeClip = entry->baseClip->Copy();
  // Set on each call, since the key may have changed after the copy was made.
  entry->runtimeClip->SetName(entry->key);
  return entry;
}

void AnimRemapper::Register(const ClipRemapEntry& entry) {
  if (!animationRef) return;
  animationRef->Stop();
  animationRef->AddClip(entry.runtimeClip, entry.key);
}

void AnimRemapper::RemapAnchoredPositionByKey(Key key, Path path, Vector2 start, Vector2 end, Mode mode) {
  const ClipRemapEntry* entry = PreparedEntry(key);
  if (!entry) return;
  Rewriter{*entry, path, ClassType<RectTransform>(), "m_AnchoredPosition"}.Plane(start, end, mode);
  Register(*entry);
}

void AnimRemapper::RemapLocalPositionByKey(Key key, Path path, Vector3 start, Vector3 end, Mode mode) {
  const ClipRemapEntry* entry = PreparedEntry(key);
  if (!entry) return;
  const Rewriter position{*entry, path, ClassType<Transform>(), "m_LocalPosition"};
  position.Plane(start.XY(), end.XY(), mode);
  // Depth is fitted on its own in either mode.
  position.Axis(2, start.z, end.z);
  Register(*entry);
}

void AnimRemapper::RemapLocalScaleByKey(Key key, Path path, Vector3 start, Vector3 end) {
  const ClipRemapEntry* entry = PreparedEntry(key);
  if (!entry) return;
  const Rewriter scale{*entry, path, ClassType<Transform>(), "m_LocalScale"};
  for (const int32_t axis : {0, 1, 2}) scale.Axis(axis, start[axis], end[axis]);
  Register(*entry);
}

std::string AnimRemapper::GetAnimationName(Key key) {
  const ClipRemapEntry* entry = FindEntry(key);
  return entry ? entry->key : "";
}

std::shared_ptr<AnimationClip> AnimRemapper::GetBaseClip(Key key) {
  const ClipRemapEntry* entry = FindEntry(key);
  return entry ? entry->baseClip : nullptr;
}

// Makes the copy when needed but does not put it on the component; a remap does that.
std::shared_ptr<AnimationClip> AnimRemapper::GetRuntimeClip(Key key) {
  const ClipRemapEntry* entry = PreparedEntry(key);
  return entry ? entry->runtimeClip : nullptr;
}

void AnimRemapper::ReleaseRuntimeClip(ClipRemapEntry& entry) {
  // The entry lets go of its copy even if there is no component, and PreparedEntry makes a fresh
  // one when next asked.
  const std::shared_ptr<AnimationClip> copy = std::exchange(entry.runtimeClip, nullptr);
  if (!copy || !animationRef) return;
  animationRef->Stop();
  if (animationRef->GetClip(entry.key) == copy) return animationRef->RemoveClip(entry.key);
  // The key may have been edited since the copy was registered, so the copy is searched for by
  // identity and removed under the name it has there.
  const auto state = std::ranges::find(animationRef->States(), copy, &AnimationState::Clip);
  if (state != animationRef->States().end()) animationRef->RemoveClip((*state)->Name());
}

void AnimRemapper::ReleaseAllRuntimeClips() {
  for (ClipRemapEntry& entry : entries) ReleaseRuntimeClip(entry);
}

}  // namespace Match3::Animation
