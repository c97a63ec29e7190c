/*
 * Chooses by the name of the clicked object, remaps the clip's anchored positions to new end
 * points or takes the base clip as it is, and plays the result on the remapper's animation. Other
 * names do nothing.
 */
#include "script_api/scene/test_anim_remapper.h"

#include "animation/tween/anim_remapper.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/motion/clips/animation.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/rect_transform.h"

using namespace Engine;

namespace Match3 {
namespace {

constexpr std::string_view kArcKey = "ui_fly_arc";

}  // namespace

void TestAnimRemapper::OnGroupClick(SceneObject& clicked) {
  if (clicked.Name() == "random") {
    const int32_t distance = Random::Shared().Range(200, 1000);
    Log::Info(Format("/> TestAnimRemapper, random: {0}", distance));
    // The same distance on both axes, so the target lies on the diagonal.
    FlyFromOrigin(static_cast<float>(distance), static_cast<float>(distance));
  } else if (clicked.Name() == "target") {
    const Vector2 end = flyEnd->AnchoredPosition();
    Log::Info(Format("/> TestAnimRemapper, point: {0}", end));
    FlyFromOrigin(end.x, end.y);
  } else if (clicked.Name() == "basic_arc") {
    // Under a name of its own: the base clip's may be the key, under which the remapped copy plays.
    const std::string name = std::string(kArcKey) + " (base)";
    flyAnimRemap->animationRef->AddClip(flyAnimRemap->GetBaseClip(kArcKey), name);
    flyAnimRemap->animationRef->Play(name);
  } else if (clicked.Name() == "basic_arc_target") {
    // Both ends are read at the click, so moving either object changes the next flight; the copy
    // is then played by the name the remapper gives for the key.
    flyAnimRemap->RemapAnchoredPositionByKey(kArcKey, flyBegin->AnchoredPosition(), flyEnd->AnchoredPosition());
    flyAnimRemap->animationRef->Play(flyAnimRemap->GetAnimationName(kArcKey));
  }
}

void TestAnimRemapper::FlyFromOrigin(float x, float y) {
  flyAnimRemap->RemapAnchoredPosition(Vector2::Zero(), Vector2{x, y});
  flyAnimRemap->animationRef->Play(flyAnimRemap->GetAnimationName());
}

}  // namespace Match3
