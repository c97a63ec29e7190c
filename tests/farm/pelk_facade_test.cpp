/*
 * Sends screen clicks through the facade and checks what they set off in the scene: objects that
 * are switched, particles that stop and an animation that plays once. Both clickable objects lie
 * at the same spot, so one click can reach the two of them. The animation runs on the facade's own
 * timeline, which is checked for leftovers.
 */
#include "farm/pelk_facade.h"

#include "farm/farm_types.h"
#include "platform/base/format.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/render/screen.h"
#include "tests/support/scene/scene_test.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

class PelkFacadeTest : public Testing::SceneTest {
 protected:
  PelkFacadeTest() : SceneTest({RegisterFarmTypes}) {
    // With 100 pixels for 10 world units, pixel 50 is the camera's x = 7, where both colliders
    // are, and pixel 90 is x = 11, which misses them.
    Screen::SetResolution(100, 100);
    LoadSceneText(R"({ "objects": [
      { "name": "Camera", "tag": "SceneCamera", "Transform": { "LocalPosition": [7, 0, -10] },
        "Camera": { "OrthographicSize": 5 } },
      { "name": "Well", "Transform": { "LocalPosition": [7, 0] }, "BoxCollider2D": {},
        "Animator": { "Enabled": false }, "PelkPlayRootAnimator": { "animator": ".", "animName": "splash" } },
      { "name": "Lamp", "Transform": { "LocalPosition": [7, 0] }, "BoxCollider2D": {},
        "PelkClickActive": { "objects": [null, "Light"], "particleSystems": ["Smoke"] },
        "children": [ { "name": "Light" }, { "name": "Smoke", "ParticleSystem": {} } ] } ] })");
    const AnimatorLayer layer{.States = {{"rest"}, {"splash"}}};
    animator = Find("Well")->GetComponent<Animator>();
    animator->SetController(std::make_shared<AnimatorController>(std::vector<AnimatorParameter>(), std::vector{layer}));
  }

  void Click(int x) {
    RunLua(Format("Match3.Mainland.PelkFacade.Instance:RaycastClickable(Engine.Vector2({0}, 50))", x));
  }

  Ref<Animator> animator;
};

// The null entry in the lamp's list must not keep "Light" after it from being switched off.
TEST_F(PelkFacadeTest, AClickReachesEveryClickableUnderThePoint) {
  Click(90);
  EXPECT_TRUE(Find("Lamp/Light")->ActiveSelf());
  Click(50);
  Step();
  EXPECT_FALSE(Find("Lamp/Light")->ActiveSelf());
  EXPECT_FALSE(Find("Lamp/Smoke")->GetComponent<ParticleSystem>()->IsEmitting());
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo().IsName("splash"));

  // The container raycast finds nothing until a camera carries the tag "MainCamera"; the ordinary
  // clicks above worked with "SceneCamera".
  EXPECT_FALSE(PelkFacade::Instance()->RaycastContainerClickable({50, 50}));
  Find("Camera")->SetTag("MainCamera");
  EXPECT_TRUE(PelkFacade::Instance()->RaycastContainerClickable({50, 50}));
}

// The second click comes at 0.75 s, yet the play is over and the animator disabled at 1.25 s, so
// the time still counts from the first click.
TEST_F(PelkFacadeTest, AClickDuringThePlayIsIgnoredAndDestructionStopsIt) {
  Click(50);
  StepFrames(3, 0.25f);
  Click(50);
  StepFrames(2, 0.25f);
  EXPECT_FALSE(animator->Enabled());
  EXPECT_TRUE(Timeline::TlSystem::DefaultSystem()->IsEmpty());

  Click(50);
  Step();
  EXPECT_FALSE(PelkFacade::Instance()->Timeline()->IsEmpty());
  // The object is destroyed in mid-play, and its entry must leave the timeline by the next frame.
  DestroyImmediate(Find("Well"));
  Step();
  EXPECT_TRUE(PelkFacade::Instance()->Timeline()->IsEmpty());
}

}  // namespace
}  // namespace Match3::Mainland
