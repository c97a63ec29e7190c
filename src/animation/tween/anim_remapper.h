// Replays an authored clip between any two places. A remap rewrites a run-time copy of the clip, always from the
// authored curves, and puts it on the Animation component, which stops; the caller then plays GetAnimationName.
//
// An empty key is the first entry, an empty path the animated root, and no mode the entry's own. An unknown key, or an
// entry without a clip, changes nothing.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "animation/tween/curve_remap.h"
#include "platform/motion/clips/animation.h"

namespace Match3::Animation {

enum class PositionRemapMode2D : int32_t { OpenPath2D, Jump2D };
LUMO_ENUM_NAMES(PositionRemapMode2D, OpenPath2D, Jump2D)

struct AnimCurveEntry {
  std::string path;
  // Such as "m_LocalPosition.x".
  std::string propertyName;
  Engine::AnimationCurve curve;
};

struct ClipRemapEntry {
  // The copy's name. A blank or repeated one is made unique.
  std::string key;
  std::shared_ptr<Engine::AnimationClip> baseClip;
  PositionRemapMode2D remapMode2D = PositionRemapMode2D::OpenPath2D;
  ArcPolicy2D arcPolicy2D = ArcPolicy2D::FollowPathDirection;
  bool jumpSplitYEnabled = false;
  int32_t jumpLandingKeyIndex = -1;
  float jumpLandingNormalizedTime = 0.8f;
  // Taken from the base clip when the scene gives none.
  std::vector<AnimCurveEntry> cachedCurves;
  std::shared_ptr<Engine::AnimationClip> runtimeClip;
};

class AnimRemapper : public Engine::Component {
 public:
  using Key = std::string_view;
  using Path = const std::string&;
  using Mode = std::optional<PositionRemapMode2D>;
  using Vector2 = Engine::Vector2;
  using Vector3 = Engine::Vector3;

  // Without one, that of this object.
  Engine::Ref<Engine::Animation> animationRef;
  std::vector<ClipRemapEntry> entries;

  void RemapAnchoredPositionByKey(Key key, Path path, Vector2 start, Vector2 end, Mode mode = {});
  void RemapLocalPositionByKey(Key key, Path path, Vector3 start, Vector3 end, Mode mode = {});
  void RemapLocalScaleByKey(Key key, Path path, Vector3 start, Vector3 end);

  void RemapAnchoredPositionByKey(Key key, Vector2 start, Vector2 end, Mode mode = {}) {
    RemapAnchoredPositionByKey(key, "", start, end, mode);
  }
  void RemapAnchoredPosition(Path path, Vector2 start, Vector2 end, Mode mode = {}) {
    RemapAnchoredPositionByKey("", path, start, end, mode);
  }
  void RemapAnchoredPosition(Vector2 start, Vector2 end, Mode mode = {}) {
    RemapAnchoredPosition("", start, end, mode);
  }
  void RemapLocalPositionByKey(Key key, Vector3 start, Vector3 end, Mode mode = {}) {
    RemapLocalPositionByKey(key, "", start, end, mode);
  }
  void RemapLocalPosition(Path path, Vector3 start, Vector3 end, Mode mode = {}) {
    RemapLocalPositionByKey("", path, start, end, mode);
  }
  void RemapLocalPosition(Vector3 start, Vector3 end, Mode mode = {}) { RemapLocalPosition("", start, end, mode); }
  void RemapLocalScaleByKey(Key key, Vector3 start, Vector3 end) { RemapLocalScaleByKey(key, "", start, end); }
  void RemapLocalScale(Path path, Vector3 start, Vector3 end) { RemapLocalScaleByKey("", path, start, end); }
  void RemapLocalScale(Vector3 start, Vector3 end) { RemapLocalScale("", start, end); }

  // Empty or null when there is no such entry.
  std::string GetAnimationName(Key key = {});
  std::shared_ptr<Engine::AnimationClip> GetBaseClip(Key key = {});
  std::shared_ptr<Engine::AnimationClip> GetRuntimeClip(Key key = {});

  void EnsureEntriesInitialized();
  void ReleaseRuntimeClip(ClipRemapEntry& entry);
  void ReleaseAllRuntimeClips();

 protected:
  void OnCreate() override;
  void OnDestroy() override { ReleaseAllRuntimeClips(); }

 private:
  ClipRemapEntry* FindEntry(Key key);
  // Null unless it has a run-time copy.
  ClipRemapEntry* PreparedEntry(Key key);
  void Register(const ClipRemapEntry& entry);
};

}  // namespace Match3::Animation
