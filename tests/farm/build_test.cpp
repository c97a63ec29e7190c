/*
 * Builds whole areas of a farm and follows them through play, skip, stop, destruction and preview.
 * An area holds tasks with `initial` and `build` steps; `Build` plays those on the facade's
 * timeline, while `Restore`, `Stay` and `Complete` set the objects directly. `Run` moves time on
 * and `sounds` counts the closing sounds. Animation templates come from a pool and carry the
 * target while they play, so the tests keep asking whether the barn is back in its place. Others
 * call the factory and the pool from Lua.
 */
#include "farm/pelk_facade.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_manager.h"
#include "tests/farm/farm_fixture.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsAt;

class BuildTest : public FarmTest {
 protected:
  BuildTest() {
    // Barn starts hidden, off the origin and scaled by 3, so that a mistake in putting it back
    // shows. The cloud list has a null entry that has to be tolerated, and the last task is empty.
    LoadFarm(R"(
      { "name": "Area",
        "PelkArea": { "initial": [ ["Well", "Hide"] ], "tasks": [
          { "initial": [ ["Ruin", "Show"], ["Barn", "Hide"], ["Well", "Show"] ],
            "build": [ ["Ruin", "Hide"], ["Barn", "Popup"], ["../My#Clouds1", "ParalCloud"] ] },
          { "build": [ ["Well", "Show"], ["Ruin", "Show"] ] }, {} ] },
        "children": [
          { "name": "Ruin" },
          { "name": "Barn", "active": false, "Transform": { "LocalPosition": [2, 1], "LocalScale": [3, 3, 1] },
            "SpriteRenderer": { "Size": [3, 4], "DrawMode": "Sliced" }, "PelkAnimProperties": { "flashySprites": ["."] } },
          { "name": "Well", "children": [ { "name": "#Clouds" } ] } ] },
      { "name": "My#Clouds1", "PelkClouds": { "center": [1, 0], "color": "#808080", "clouds": ["Far", null, "Centre"] },
        "children": [ { "name": "Far", "Transform": { "LocalPosition": [1, 2] }, "SpriteRenderer": {} },
                      { "name": "Centre", "Transform": { "LocalPosition": [1, 0] }, "SpriteRenderer": {} } ] })");
    // `steps` is the area's own list and not a copy, so a test that edits an entry changes what
    // the area builds.
    RunLua("area = get('Area', Farm.PelkArea); steps = area.tasks[0].build");
  }

  // Index 1 lies between Ruin and Well. Checking the parent alone would miss a barn that was put
  // back at the end.
  void ExpectBarnInItsPlace() {
    EXPECT_EQ(barn()->Path(), "Farm/Area/Barn");
    EXPECT_EQ(barn()->GetTransform().GetSiblingIndex(), 1);
    EXPECT_THAT(barn()->GetTransform().LocalPosition(), IsAt(2, 1));
    EXPECT_THAT(barn()->GetTransform().LocalScale(), IsAt(3, 3, 1));
  }
  // Looks the barn up by its path, which does not lead to it while a template holds it. Keep the
  // reference from before the build if you need it during one.
  static Ref<SceneObject> barn() { return At("Area/Barn"); }
  static bool IsIdle() { return PelkFacade::Instance()->Timeline()->IsEmpty(); }
};

TEST_F(BuildTest, ABuildPlaysItsStepsInTurnAndReusesItsTemplate) {
  const Ref<SceneObject> target = barn();
  RunLua("area:Build(0)");
  Run(0.2f);
  EXPECT_FALSE(IsOn("Area/Ruin"));
  EXPECT_EQ(target->Path(), "Farm/Area/pelk_popup/hook/obj");
  // The template's squash multiplies the barn's own scale of 3, and its position stays the same,
  // so it is seen to bounce where it stands.
  EXPECT_THAT(target->GetTransform().LossyScale(), IsAt(3 * 0.85f, 3 * 1.3f, 1));
  EXPECT_THAT(target->GetTransform().Position(), IsAt(2, 1));
  const Ref<SceneObject> instance = At("Area/pelk_popup");

  Run(0.8f);
  ExpectBarnInItsPlace();
  EXPECT_GT(PlaceOf("My#Clouds1/Far").LocalPosition().y, 4);
  EXPECT_LT(The<SpriteRenderer>("My#Clouds1/Far").Color.a, 0.9f);
  // This cloud lies exactly on the `center` of the group, so it has no direction to drift in and
  // stays where it is.
  EXPECT_THAT(PlaceOf("My#Clouds1/Centre").LocalPosition(), IsAt(1, 0));
  EXPECT_EQ(sounds, 0);

  Run(0.7f);
  EXPECT_FALSE(IsOn("My#Clouds1"));
  EXPECT_THAT(PlaceOf("My#Clouds1/Far").LocalPosition(), IsAt(1, 2));
  EXPECT_EQ(The<SpriteRenderer>("My#Clouds1/Far").Color, Color::White());
  // Four for each unit of the diagonal, which is 5 at a scale of 3.
  EXPECT_EQ(The<ParticleSystem>("Area/Barn/fx_building_appear").ParticleCount(), 60);
  Run(1);
  EXPECT_EQ(sounds, 1);
  EXPECT_TRUE(IsIdle());

  RunLua("area:Restore(); area:Build(0)");
  Run(0.1f);
  // Building again must take the released template from the pool and not make a second one.
  EXPECT_EQ(At("Area/pelk_popup"), instance);
}

// After the skip the barn and the clouds are at their end at once, but the node stays open for its
// particles: it is not over at 0.5 s and is over at 1 s.
TEST_F(BuildTest, ASkipEndsTheStepsButLetsTheParticlesPlay) {
  RunLua("node = mainland:BuildStep(steps); node:Skip()");
  ExpectBarnInItsPlace();
  EXPECT_FALSE(IsOn("My#Clouds1"));
  Run(0.5f);
  EXPECT_FALSE(Holds("node.IsOver"));
  Run(0.5f);
  EXPECT_TRUE(Holds("node.IsOver"));
  EXPECT_EQ(sounds, 1);
  // The template goes back to the pool disabled and at normal speed, or its next user would
  // inherit the changes.
  EXPECT_FALSE(The<Animator>("Pools/pelk_popup").Enabled());
  EXPECT_EQ(The<Animator>("Pools/pelk_popup").Speed, 1);
}

TEST_F(BuildTest, NineSpritesShareHalfTheParticlesAndAHiddenTargetGetsNone) {
  const Ref<Transform> well = PlaceOf("Area/Well");
  // Seven stones here and one more in each round make 8 and then 9 sprites. At nine the count for
  // each drops from 10 to 5.
  for (int i = 0; i < 7; ++i) Make<SpriteRenderer>("Stone", well);
  for (const int expected : {10, 5}) {
    Make<SpriteRenderer>("Stone", well);
    RunLua("mainland:BuildStep { step('Area/Well', 'Show') }");
    Run(0.1f);
    EXPECT_EQ(well->GetComponentInChildren<ParticleSystem>()->ParticleCount(), expected);
    Run(1);
  }
  // The hidden target has no particles to wait for, so a single frame ends the node. The sound
  // still counts: two from the loop and this one make 3.
  RunLua("object('Area/Well'):SetActive(false); node = mainland:BuildStep { step('Area/Well', 'Show') }");
  Step();
  EXPECT_TRUE(Holds("node.IsOver"));
  EXPECT_EQ(sounds, 3);
}

// The second build may get the template that the skipped one has just released. It must run at its
// own pace, so it is still going at 0.3 s and over by 0.6 s.
TEST_F(BuildTest, ABuildRightAfterASkipIsNotCutShort) {
  RunLua("mainland:BuildStep(steps, false):Skip(); node = mainland:BuildStep({ step('Area/Barn', 'Popup') }, false)");
  Run(0.3f);
  EXPECT_FALSE(Holds("node.IsOver"));
  Run(0.3f);
  EXPECT_TRUE(Holds("node.IsOver"));
  ExpectBarnInItsPlace();
  EXPECT_EQ(sounds, 0);
}

TEST_F(BuildTest, StoppingPutsTheTargetBackAndEndsTheStepsThatNeverBegan) {
  // The area's list counts from 0, so these are the barn's Popup and the clouds. At 0.1 s the
  // Popup alone has begun, yet the two steps behind it must also reach their end states when the
  // mainland is destroyed.
  RunLua("mainland:BuildStep({ steps[1], steps[2], step('Area/Well', 'AloneHideArg', 'pelk_vanish') })");
  Run(0.1f);
  RunLua("mainland:OnDestroy()");
  ExpectBarnInItsPlace();
  EXPECT_FALSE(IsOn("My#Clouds1"));
  EXPECT_FALSE(IsOn("Area/Well"));
}

// Six victims at three moments give 18 builds, each on a fresh copy of the farm. The original
// stays switched off meanwhile, so that the search by name finds the copy.
TEST_F(BuildTest, DestroyingAnythingInMidBuildIsHarmless) {
  const Ref<SceneObject> original = Find("Farm");
  original->SetActive(false);
  for (const char* victim : {"Area/Barn", "Area", "My#Clouds1/Far", "My#Clouds1", "Pools", "."}) {
    for (const float when : {0.1f, 0.8f, 1.8f}) {
      SCOPED_TRACE(Format("{0} at {1}", victim, when));
      const Ref<SceneObject> farm = Instantiate(original);
      // The victim is looked up before the build begins, since the barn's path changes once a
      // template holds it. For "." it is the farm itself, which is then already gone at the last
      // destroy.
      const Ref<SceneObject> doomed = farm->GetTransform().Find(victim)->GetObject();
      farm->SetActive(true);
      RunLua("Engine.SceneObject.Find('Farm'):GetComponentInChildren(Farm.PelkArea):Build(0)");
      Run(when);
      DestroyImmediate(doomed);
      // Three seconds is more than an undisturbed build takes, so a timeline that is not empty by
      // now is stuck.
      Run(3);
      EXPECT_TRUE(IsIdle());
      DestroyImmediate(farm);
    }
  }
  original->SetActive(true);
  RunLua("area:Build(0)");
  Run(0.1f);
  SceneManager::UnloadScene(original->GetScene());
  Step();
  EXPECT_TRUE(IsIdle());
}

TEST_F(BuildTest, AnAreaAppliesItsStepsInOrderAndIgnoresUnknownTasks) {
  RunLua("area:Restore()");
  EXPECT_FALSE(IsOn("Area/Well"));
  // Tasks -1 and 3 do not exist and task 2 is empty, so none of these calls may start anything.
  // `Stay(0)` then sets the end of task 0 directly: Barn on, Ruin off.
  RunLua("area:Build(-1); area:Build(3); area:Build(2); area:Stay(2); area:Stay(0)");
  EXPECT_TRUE(IsIdle());
  EXPECT_TRUE(IsOn("Area/Barn"));
  EXPECT_FALSE(IsOn("Area/Ruin"));
  RunLua("area:Complete()");
  EXPECT_TRUE(IsOn("Area/Well") && IsOn("Area/Ruin"));
  // Steps are undone from last to first. Undoing Hide switches the well on and undoing Show
  // switches it off again; the other order would leave it on.
  RunLua("Farm.PelkAnimFactory.ReverseSteps { step('Area/Well', 'Show'), step('Area/Well', 'Hide') }");
  EXPECT_FALSE(IsOn("Area/Well"));

  Application::SetPlaying(false);
  // Outside play mode a build applies its steps at once, so there is no node to return and nothing
  // on the timeline.
  RunLua("area:Restore(); area:Build(0); assert(mainland:BuildStep(area.tasks[1].build) == nil)");
  EXPECT_TRUE(IsOn("Area/Barn") && IsOn("Area/Well") && IsIdle());
  Application::SetPlaying(true);
  // Cut off from its parent, the area finds nobody to play its build and logs an error.
  RunLua("area.Transform:SetParent(nil); area:Build(0)");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no receiver")));
}

TEST_F(BuildTest, CloudsFadeAndAreResetWhenTheirStepIsUndone) {
  RunLua(R"(
    assert(mainland.clouds.Count == 1)
    fade = mainland:AddAnim(mainland.CloudComponents[0]:CreateFadeTo(Engine.Color(1, 0, 0, 0.5), 1)))");
  Run(1.1f);
  EXPECT_TRUE(Holds("fade.IsOver"));
  // The fade takes just the alpha of the colour it is given: the red tint is ignored and 0.5 is
  // kept.
  EXPECT_EQ(The<SpriteRenderer>("My#Clouds1/Far").Color, (Color{1, 1, 1, 0.5f}));

  // Moved away on purpose, so that the undo has something to put back.
  PlaceOf("My#Clouds1/Centre").SetLocalPosition({9, 9});
  RunLua("local step = mainland:CreateCloudStep(mainland.clouds[0]); mainland:BuildInit { step }; undo = step");
  EXPECT_FALSE(IsOn("My#Clouds1"));
  RunLua("Farm.PelkAnimFactory.ReverseStep(undo)");
  EXPECT_TRUE(IsOn("My#Clouds1"));
  EXPECT_THAT(PlaceOf("My#Clouds1/Centre").LocalPosition(), IsAt(1, 0));
  // The undo also gives the clouds the group's own colour, #808080: 128 / 255 is about 0.5.
  EXPECT_NEAR(The<SpriteRenderer>("My#Clouds1/Far").Color.r, 0.5f, 0.01f);
}

TEST_F(BuildTest, APoolGivesItsOldestLivingInstance) {
  // Released in the order c, b, a, the pool would hand out c first. As c has been destroyed it is
  // passed over, and b is next. The template's placeholder object must be off, and an unknown
  // particle name gives nil.
  RunLua(R"(
    local function acquire() return factory:AcquireAnimator("pelk_build") end
    local a, b, c = acquire(), acquire(), acquire()
    assert(a ~= b and not a.Transform:Find('hook/obj(original)').SceneObject.ActiveSelf)
    for _, animator in ipairs { c, b, a } do factory:ReleaseAnimator("pelk_build", animator) end
    Engine.Object.DestroyImmediate(c.SceneObject)
    assert(acquire() == b)
    assert(factory:AcquireParticle("none") == nil))");
}

TEST_F(BuildTest, BadStepsAreErrorsThatMoveNothing) {
  // `area` is a component and not a scene object, so each of these actions must refuse it before
  // touching anything.
  for (const char* action : {"Hide", "Popup", "Ground3", "GroupCrops", "ParalPopup100", "ParalCloud", "FadeIn"}) {
    EXPECT_THAT(LuaErrorOf(Format("factory:CreateAnim(area, '{0}', nil)", action)), HasSubstr("no scene object"))
        << action;
  }
  EXPECT_THAT(LuaErrorOf("factory:CreateAnim(object('Area'), 'ItsAnimator', nil)"), HasSubstr("argument"));
  EXPECT_NE(LuaErrorOf("factory:CreateAnim(object('Area'), 'ParalCloud', nil)"), "");
  // An unknown template is noticed at the first step and not at creation. `node` is assigned
  // before the error is raised, so the check below can step it again and find it over.
  EXPECT_THAT(LuaErrorOf("node = factory:CreateAnim(object('Area/Barn'), 'AloneArg', 'x'); node:Step(0)"),
              HasSubstr("NOT FOUND animation of x for"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ovk/mainalnd/> AcquireAnimator: x not found")));
  RunLua("node:Step(0); assert(node.IsOver)");
  ExpectBarnInItsPlace();
}

TEST_F(BuildTest, ABuildWithAMissingTemplateEndsAndHoldsUpNoPreview) {
  // The barn's step is changed before the preview starts. The missing template costs two logged
  // errors, but the preview must still come to its end.
  RunLua(R"(
    steps[1].action, steps[1].arg = "AloneArg", "x"
    preview = object("Area"):AddComponent(Farm.PelkAreaBuildPreviewPlayer)
    preview:PlayAll())");
  Run(3);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("x not found"), HasSubstr("NOT FOUND animation of x")));
  EXPECT_FALSE(Holds("preview.IsPlaying"));
  EXPECT_TRUE(IsOn("Area/Well"));
}

TEST_F(BuildTest, ThePreviewPlaysItsRangeAndStopsWhenDisabled) {
  RunLua(R"(
    preview = object("Area"):AddComponent(Farm.PelkAreaBuildPreviewPlayer)
    assert(preview.mainland == mainland and preview.VisibleAreaCount == 1)
    preview.playBuildEndParticle = false
    preview:PlayRange(1, 0))");
  Run(0.4f);
  EXPECT_FALSE(IsOn("Area/Well"));
  Run(0.3f);
  EXPECT_TRUE(IsOn("Area/Well") && !IsOn("Area/Barn"));
  EXPECT_FALSE(Holds("preview.IsPlaying"));

  // The range is cut down to the tasks that exist. Played in parallel, task 1 has shown the well
  // while task 0 still has the barn in its template, and disabling the preview must give the barn
  // back.
  RunLua("preview.parallelArea, preview.parallelTask = true, true; preview:PlayRange(-3, 99)");
  Run(0.7f);
  EXPECT_TRUE(IsOn("Area/Well") && At("Area/pelk_popup"));
  RunLua("preview.Enabled = false");
  ExpectBarnInItsPlace();
  EXPECT_FALSE(Holds("preview.IsPlaying"));

  // The last task is empty, so a pass takes no time.
  RunLua("preview.Enabled, preview.loopPlayback, preview.startDelay = true, true, 0; preview:PlayRange(12, -1)");
  // Returning from this call is part of the check: looping over passes that take no time must not
  // spin within one frame.
  Run(0.2f);
  EXPECT_TRUE(Holds("preview.IsPlaying"));
  // With a room in it the area no longer counts as visible. `OnValidate` refreshes the count after
  // the field has been set from a script.
  RunLua("area.rooms = { object('Area/Well'):AddComponent(Farm.PelkRoom) }; preview:OnValidate()");
  EXPECT_TRUE(Holds("preview.VisibleAreaCount == 0"));
  RunLua("preview:PlayAll()");
  EXPECT_TRUE(log.Contains("found no visible first-level PelkArea"));
}

TEST_F(BuildTest, ACropReportsOnceAndTheFingerHidesAfterItsPath) {
  RunLua(R"(
    local count = 0
    area.OnHarvestCrop:AddListener(function(crop) count = count + 1; assert(crop.Name == "Well") end)
    object("Area/Well"):AddComponent(Farm.PelkCrop).Area = area
    local trigger = object("Area"):AddComponent(Farm.PelkCropTrigger)
    trigger:Harvest()
    trigger:Harvest()
    assert(count == 1))");
  // The path does not start by itself. Playing the harvest animation shows the finger and moves
  // it, and the finger is hidden again once the path is over.
  LoadSceneText(R"({ "objects": [ { "name": "Task",
    "PelkArea": { "tasks": [ { "harvestTask": { "fingerObj": "Finger" } } ] },
    "children": [ { "name": "Finger", "active": false, "TweenPath": { "Waypoints": [[1, 0]], "AutoPlay": false } } ] } ] })");
  RunLua("Engine.SceneObject.Find('Task'):GetComponent(Farm.PelkArea).tasks[0].harvestTask:PlayHarvestAnimation()");
  Run(0.5f);
  EXPECT_TRUE(Find("Task/Finger")->ActiveSelf());
  Run(0.6f);
  EXPECT_FALSE(Find("Task/Finger")->ActiveSelf());
}

}  // namespace
}  // namespace Match3::Mainland
