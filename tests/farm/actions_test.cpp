/*
 * Checks what each step action does to a target `T` and its children `A` and `B`, whether the
 * action is played, skipped, replayed, applied or undone. The tests work mostly through Lua:
 * `Play` builds a one-step node, keeps it in the global `node`, and `Run` lets time pass. While a
 * step plays, a template borrows the target or its children and renames them `obj`, so many checks
 * ask whether they come back with their old parent, scale, mask and active state. Other tests
 * cover fades, material overrides, waiting, stopping and clouds on a canvas.
 */
#include "farm/nodes/cloud_nodes.h"
#include "farm/pelk_facade.h"
#include "platform/render/mesh_renderer.h"
#include "platform/scene/application.h"
#include "platform/ui/graphics/image.h"
#include "tests/farm/farm_fixture.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using testing::HasSubstr;
using Testing::IsAt;

class ActionsTest : public FarmTest {
 protected:
  // The controller has to be registered before the farm is loaded, because `T` refers to it by the
  // name `own`.
  ActionsTest() {
    // `grow` scales A from 0 to 1 in half a second and `wave` has no clip. `rest` and `rise` lead
    // into each other, so a step that plays one of them must end before the animator moves on.
    AddContent("own.controller.json", R"({ "States": [
      { "Name": "grow", "Clip": { "Curves": [ { "Path": "A", "Property": "LocalScale.x", "Keys": [[0, 0], [0.5, 1]] } ] } },
      { "Name": "wave" },
      { "Name": "rest", "Transitions": [ { "To": "rise", "ExitTime": 1 } ] },
      { "Name": "rise", "Transitions": [ { "To": "rest", "ExitTime": 1 } ], "Clip": {
          "Loop": true, "Curves": [ { "Path": "A", "Property": "LocalScale.x", "Keys": [[0, 0], [1, 1]] } ] } } ] })");
    // `A` stands at (2, 1) + (1, 0) = (3, 1) in the world. `After` follows `T` so that a target
    // put back at the end of the list would get a wrong sibling index.
    LoadFarm(R"(
      { "name": "T", "Transform": { "LocalPosition": [2, 1] }, "PelkClouds": { "clouds": ["A"] }, "PelkFarmer": {},
        "Animator": { "Controller": "own", "Enabled": false }, "MeshRenderer": {},
        "PelkRendererFade": { "spriteRenderers": ["A"], "meshRenderers": ["."] },
        "children": [ { "name": "A", "Transform": { "LocalPosition": [1, 0] }, "SpriteRenderer": {} },
                      { "name": "B", "SpriteRenderer": {} } ] },
      { "name": "After" })");
  }

  // A digit each for the target and its two children: 1 is active.
  void SetFlags(std::string_view flags) {
    // Each digit sets the object's own switch, so "010" keeps A on beneath a hidden target. The
    // string needs a digit for each entry of `objects`.
    for (size_t i = 0; i < objects.size(); ++i) At(objects[i])->SetActive(flags[i] == '1');
  }
  std::string Flags() const {
    std::string flags;
    for (const char* path : objects) flags += IsOn(path) ? '1' : '0';
    return flags;
  }
  void Play(std::string_view action, std::string_view arg = "") {
    // Doubled braces come out of `Format` as single ones. `steps` and `node` are Lua globals on
    // purpose: later calls skip, stop or rebuild them.
    RunLua(Format("steps = {{ step('T', '{0}', '{1}') }}; node = mainland:BuildStep(steps, false)", action, arg));
  }
  // Fills a new block on each call, so call it again after a change instead of keeping the result.
  static MaterialPropertyBlock Overrides() {
    MaterialPropertyBlock block;
    The<MeshRenderer>("T").GetPropertyBlock(block);
    return block;
  }

  const std::array<const char*, 3> objects{"T", "T/A", "T/B"};
};

// Runs each action from the flags in `before` along every route and compares the flags it leaves.
// Playing and applying may differ: GroupCrops turns 010 into 111 when played, but into 110 when
// applied, as B is not switched on then.
TEST_F(ActionsTest, EveryActionLeavesItsEndStateWhetherPlayedSkippedAppliedOrUndone) {
  struct Case {
    const char *action, *arg, *before, *played, *applied;
    const char* undone;  // From the applied state.
  };
  // ParalHideArg shows how the columns can part: from 010 a play ends at 100, with T on and both
  // children off. Applying gives 000, and undoing that gives 011, with the children on again and T
  // off.
  const Case cases[] = {
      {"None", "", "010", "010", "010", "010"},
      {"Hide", "", "110", "010", "010", "110"},
      {"Show", "", "010", "110", "110", "010"},
      {"Popup", "", "010", "110", "110", "010"},
      {"Build", "", "010", "110", "110", "010"},
      {"GroupCrops", "", "010", "111", "110", "010"},
      {"GroupPopup", "", "010", "111", "110", "010"},
      {"Ground3", "", "010", "110", "110", "010"},
      {"Ground4", "", "010", "110", "110", "010"},
      {"Ground5", "", "010", "110", "110", "010"},
      {"Magnify", "", "010", "110", "110", "010"},
      {"ParalCloud", "", "100", "000", "000", "110"},
      {"PropertyModify", "brightness:[1,2,0.2]", "010", "010", "010", "010"},
      {"ParalPopup100", "", "010", "111", "111", "000"},
      {"ParalMagnify100", "", "010", "111", "111", "000"},
      {"AloneArg", "pelk_build", "010", "110", "110", "010"},
      {"AloneHideArg", "pelk_vanish", "110", "010", "010", "110"},
      {"ParalArg", "pelk_build", "010", "111", "111", "000"},
      {"ParalHideArg", "pelk_vanish", "010", "100", "000", "011"},
      {"AloneObjectArg", "pelk_build", "010", "110", "110", "010"},
      {"ParalObjectArg", "pelk_build", "010", "111", "110", "010"},
      {"ItsAnimator", "grow", "010", "110", "110", "010"},
      {"PlayAnimation", "wave", "010", "110", "110", "010"},
      {"FadeIn", "0.2", "010", "110", "110", "010"},
      {"FadeOut", "0.2", "010", "110", "110", "010"},
      {"ShowPathOnce", "", "010", "110", "010", "010"},
      {"ApplyPath", "", "010", "110", "110", "010"},
      {"DogActiveState", "", "010", "010", "010", "010"},
  };
  // The node must be over and the flags right at once. The further 0.3 s gives anything still
  // running the chance to spoil the place, scale or mask checked after it. A failed ASSERT leaves
  // just this lambda, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
  const auto expect_played = [this](const Case& c) {
    EXPECT_TRUE(Holds("node.IsOver"));
    ASSERT_EQ(Flags(), c.played);
    Run(0.3f);
    EXPECT_EQ(PlaceOf("T").GetSiblingIndex(), 1);
    EXPECT_EQ(PlaceOf("T").ChildCount(), 2);
    EXPECT_EQ(PlaceOf("T/B").GetSiblingIndex(), 1);
    EXPECT_THAT(PlaceOf("T/A").Position(), IsAt(3, 1));
    EXPECT_THAT(PlaceOf("T/A").LossyScale(), IsAt(1, 1, 1));
    EXPECT_EQ(The<SpriteRenderer>("T/A").MaskInteraction, SpriteMaskInteraction::None);
  };
  for (const Case& c : cases) {
    // Played to its end, skipped before its first step, and skipped under way.
    for (const float skip_after : {2.0f, 0.0f, 0.1f}) {
      SCOPED_TRACE(Format("{0}, skipped after {1}", c.action, skip_after));
      SetFlags(c.before);
      Play(c.action, c.arg);
      Run(skip_after);
      // After 2 s the step has ended by itself and needs no skip. Otherwise a step of zero length
      // follows the skip, so the end state has to be reached without time passing.
      if (skip_after < 2) RunLua("node:Skip(); node:Step(0)");
      ASSERT_NO_FATAL_FAILURE(expect_played(c));
    }
    // Builds the same steps again while the first node is at its start or under way. Both nodes
    // have to end, and the target must return to its own parent and not to a template of the first
    // play.
    for (const float again_after : {0.0f, 0.1f, 0.25f}) {
      SCOPED_TRACE(Format("{0}, played again after {1}", c.action, again_after));
      SetFlags(c.before);
      Play(c.action, c.arg);
      Run(again_after);
      // Lua evaluates the whole right side before it assigns, so `first` gets the old node and
      // `node` the new one.
      RunLua("first, node = node, mainland:BuildStep(steps, false)");
      Run(3);
      EXPECT_TRUE(Holds("first.IsOver"));
      ASSERT_NO_FATAL_FAILURE(expect_played(c));
    }
    // Applying and undoing act at once, which is why no time passes before the flags are read. The
    // undo starts from the flags that applying left.
    SetFlags(c.before);
    RunLua(Format("applied = step('T', '{0}', '{1}'); Farm.PelkAnimFactory.ApplyStep(applied)", c.action, c.arg));
    EXPECT_EQ(Flags(), c.applied) << c.action;
    RunLua("Farm.PelkAnimFactory.ReverseStep(applied)");
    EXPECT_EQ(Flags(), c.undone) << c.action;
  }
}

// At 0.25 s templates are playing the children. The step must still find the real ones: 100 means
// that they stay off after the play has handed them back.
TEST_F(ActionsTest, AStepAppliedDuringAPlaySwitchesTheChildrenAndNotTheirTemplates) {
  Play("ParalObjectArg", "pelk_build");
  Run(0.25f);
  RunLua("Farm.PelkAnimFactory.ApplyStep(step('T', 'ParalHideArg'))");
  Run(2);
  EXPECT_TRUE(Holds("node.IsOver"));
  EXPECT_EQ(Flags(), "100");
}

TEST_F(ActionsTest, AStepWaitsForItsAreaButNotForATargetThatIsHiddenAgain) {
  const Ref<SceneObject> area = Find("Farm");
  // Puts an area on the farm's root, so that switching the root off hides the area around the
  // target.
  RunLua("root.SceneObject:AddComponent(Farm.PelkArea)");
  for (const char* action : {"GroupCrops", "GroupPopup", "ParalPopup100", "ItsAnimator"}) {
    SCOPED_TRACE(action);
    Play(action, "grow");
    Run(0.15f);
    area->SetActive(false);
    // 20 steps of 0.1 make 2 s, the time in which the first test sees every action end. The node
    // must still be waiting, since its area is off.
    RunLua("for _ = 1, 20 do node:Step(0.1) end");
    EXPECT_FALSE(Holds("node.IsOver"));
    area->SetActive(true);
    RunLua("Farm.PelkAnimFactory.ApplyStep(step('T', 'Hide'))");
    Run(1);
    EXPECT_TRUE(Holds("node.IsOver"));
    // T is hidden and both children are on. The flags are not reset between actions, so the next
    // one starts from this state.
    ASSERT_EQ(Flags(), "011");
  }
}

// Counts the frames until B is renamed `obj`, the sign that its template has taken it. A frame
// lasts 1/32 s, which a float holds exactly: 4 frames are 0.125 s and 14 are 0.4375 s. The cap of
// 50 frames ends the loop if B does not start.
TEST_F(ActionsTest, PartsStartTogetherInTurnOrStaggered) {
  const Ref<SceneObject> a = At("T/A"), b = At("T/B");
  for (const auto& [action, b_starts] : {std::pair("GroupCrops", 1), {"ParalPopup100", 4}, {"GroupPopup", 14}}) {
    Play(action);
    int frames = 0;
    for (; b->Name() != "obj" && frames < 50; ++frames) Step(0.03125f);
    EXPECT_NEAR(frames, b_starts, b_starts > 10 ? 2 : 0) << action;
    // In the two quick cases A is still in its template when B starts. In GroupPopup, where the
    // parts take turns, A has already been given back.
    EXPECT_EQ(a->Name() == "obj", b_starts < 10) << action;
    Run(2);
  }
}

// A part that waits for its turn is switched off meanwhile. Stopping the node at 0.1 s, before B
// has begun, must switch B on again.
TEST_F(ActionsTest, AGroupThatIsStoppedHidesNothingForGood) {
  for (const char* action : {"GroupPopup", "ParalPopup100"}) {
    Play(action);
    Run(0.1f);
    EXPECT_FALSE(IsOn("T/B")) << action;
    RunLua("node:Stop()");
    EXPECT_EQ(Flags(), "111") << action;
  }
}

// T itself is taken into the ground template as `obj` and its children go along. B was off before
// the step, so its mask interaction stays as it was.
TEST_F(ActionsTest, AGroundStepMasksTheSpritesThatWereSwitchedOn) {
  const Ref<SpriteRenderer> a = The<SpriteRenderer>("T/A"), b = The<SpriteRenderer>("T/B");
  SetFlags("010");
  Play("Ground4");
  Run(0.2f);
  EXPECT_EQ(a->GetObject().Path(), "Farm/pelk_ground_4/root/obj/A");
  EXPECT_EQ(a->MaskInteraction, SpriteMaskInteraction::VisibleInsideMask);
  EXPECT_EQ(b->MaskInteraction, SpriteMaskInteraction::None);
}

TEST_F(ActionsTest, ATemplateLendsItsMaskInteractionWhileItPlays) {
  // The instance is released after the change so that the next play draws it from the pool with
  // the new property. While it was still held, a play would get a different instance.
  RunLua(R"(local instance = factory:AcquireAnimator("pelk_build")
    instance.SceneObject:AddComponent(Farm.PelkAnimProperties).spriteMaskInteraction = "VisibleOutsideMask"
    factory:ReleaseAnimator("pelk_build", instance))");
  const Ref<SpriteRenderer> sprite = The<SpriteRenderer>("T/A");
  // AloneArg passes the template's mask interaction on to the sprite and AloneObjectArg does not.
  // Both must leave None behind.
  for (const auto& [action, lent] : {std::pair("AloneArg", true), {"AloneObjectArg", false}}) {
    Play(action, "pelk_build");
    Run(0.1f);
    EXPECT_EQ(sprite->MaskInteraction == SpriteMaskInteraction::VisibleOutsideMask, lent) << action;
    Run(2);
    EXPECT_EQ(sprite->MaskInteraction, SpriteMaskInteraction::None) << action;
  }
}

TEST_F(ActionsTest, AnOwnAnimatorRunsOnOnlyWithKeep) {
  Animator& animator = The<Animator>("T");
  // No state is named here, so the animator plays `grow`, its first one. 0.7 s is past the clip's
  // half second: the node is over, yet the animator stays enabled.
  Play("ItsAnimator", "keep");
  Run(0.7f);
  RunLua("assert(node.IsOver)");
  EXPECT_TRUE(animator.Enabled());
  EXPECT_EQ(StateOf("T"), "grow");

  // Skipping a build must not speed up a step that is over.
  RunLua("node = mainland:BuildStep { step('T', 'ItsAnimator', 'wave;keep') }");
  Run(1.1f);
  RunLua("node:Skip()");
  EXPECT_EQ(animator.Speed, 1);
  // Hiding and showing the target must bring it back in `wave`, not in the first state `grow`.
  At("T")->SetActive(false);
  At("T")->SetActive(true);
  EXPECT_EQ(StateOf("T"), "wave");

  // A play right after a skipped one also has to end normally. Without `keep` the animator is then
  // disabled, as it was when loaded.
  Play("ItsAnimator", "grow");
  RunLua("node:Skip()");
  Play("ItsAnimator", "grow");
  Run(0.7f);
  EXPECT_TRUE(Holds("node.IsOver"));
  EXPECT_FALSE(animator.Enabled());

  // Hidden before the skipped clip reaches its end.
  Play("ItsAnimator", "grow");
  Run(0.1f);
  RunLua("node:Skip()");
  At("T")->SetActive(false);
  Run(0.3f);
  // At 0.1 s the clip is still between its keys 0 and 1. Hiding the target must not freeze A
  // there, so the last key's value is expected.
  EXPECT_EQ(PlaceOf("T/A").LocalScale().x, 1);
}

// Both states have a transition at their end. After 1.2 s the animator would have left a state of
// 1 s, so the step has to hold it there.
TEST_F(ActionsTest, AStepEndsWithItsStateWhateverTheAnimatorDoesNext) {
  for (const char* state : {"rest", "rise"}) {
    Play("ItsAnimator", state);
    Run(1.2f);
    EXPECT_TRUE(Holds("node.IsOver")) << state;
    EXPECT_EQ(StateOf("T"), state);
  }
  EXPECT_EQ(PlaceOf("T/A").LocalScale().x, 1) << "a loop must not show its start again";

  Play("ItsAnimator", "rest");
  Run(0.1f);
  // With the controller gone the state cannot finish any more. The step has to end instead of
  // waiting for it.
  The<Animator>("T").SetController(nullptr);
  Run(0.1f);
  EXPECT_TRUE(Holds("node.IsOver"));
}

// The three numbers are the start, the end and the time. Skipping or applying sets the second,
// undoing sets the first: `brightness:[3,4,1]` gives 4 when applied and 3 when undone. Overrides
// of other properties have to survive each change.
TEST_F(ActionsTest, PropertyTextsChangeTheMaterialBesideOtherOverrides) {
  Play("PropertyModify", "saturation : [ 0, 1 , 0.5 ] brightness:[0,9,0]");
  Run(0.3f);
  EXPECT_NEAR(Overrides().GetFloat("_Saturation"), 0.5f, 1e-4f);
  RunLua("node:Skip(); modifier = factory.PropertyModifier; modifier:Apply(object('T'), 'matcolor:[1,.5,2]')");
  EXPECT_EQ(Overrides().GetFloat("_Saturation"), 1);
  EXPECT_EQ(Overrides().GetColor("_Color"), (Color{0.5f, 0.5f, 0.5f, 1}));
  EXPECT_FALSE(Overrides().Find("_Brightness"));
  RunLua("Farm.PelkAnimFactory.ReverseStep(step('T', 'PropertyModify', 'brightness:[3,4,1]'))");
  EXPECT_EQ(Overrides().GetFloat("_Brightness"), 3);

  // Names are matched by case, a negative start is refused, and the target needs a mesh renderer,
  // which A lacks. These return nil, whereas a malformed number raises an error that quotes it.
  EXPECT_FALSE(Holds("modifier:Create(object('T'), 'MatColor:[1,0,1]') ~= nil"));
  EXPECT_FALSE(Holds("modifier:Create(object('T'), 'matcolor:[-1,0,1]') ~= nil"));
  EXPECT_FALSE(Holds("modifier:Create(object('T/A'), 'matcolor:[1,0,1]') ~= nil"));
  EXPECT_THAT(LuaErrorOf("modifier:Apply(object('T'), 'saturation:[1.2.3,0,1]')"), HasSubstr("1.2.3"));

  // Outside play mode the modifier writes to the shared material itself. The copy keeps the
  // default material unchanged.
  The<MeshRenderer>("T").SetSharedMaterial(Material::Default()->Copy());
  Application::SetPlaying(false);
  RunLua("modifier:Apply(object('T'), 'brightness:[3,4,1]')");
  EXPECT_EQ(The<MeshRenderer>("T").SharedMaterial()->GetFloat("_Brightness"), 4);
}

TEST_F(ActionsTest, AFadeRunsOnAfterItsStep) {
  const Color& color = The<SpriteRenderer>("T/A").Color;
  // Written with a comma, the time leaves the sprite opaque after a full second.
  Play("FadeOut", "0,5");
  Run(1);
  EXPECT_EQ(color.a, 1);
  Play("FadeIn", "0.5");
  Run(0.25f);
  // The node is over while the alpha is still on its way, so waiting for the node does not mean
  // waiting for the fade. The mesh's `_Fade` follows the same value.
  EXPECT_TRUE(Holds("node.IsOver"));
  EXPECT_NEAR(color.a, 0.75f, 0.01f);
  EXPECT_EQ(Overrides().GetFloat("_Fade"), color.a);
  // `Reset` drops the first fade without calling back, and `StopFade(true)` jumps to the second
  // one's end and calls back once. The sum is therefore 10, where 11 would mean that the dropped
  // fade had reported too.
  RunLua(R"(
    local fade, calls = get("T", Farm.PelkRendererFade), 0
    fade:StartFade(1, 0, 5, function() calls = calls + 1 end)
    fade:Reset()
    fade:StartFade(1, 0.25, 5, function() calls = calls + 10 end)
    fade:StopFade(true)
    assert(calls == 10))");
  EXPECT_EQ(color, (Color{1, 1, 1, 0.25f}));
}

TEST_F(ActionsTest, FadesTakeTheRenderersThatAScriptHasFound) {
  // The list that the engine returns counts from 0, so `sprites[0]` is A. It is removed before
  // `Fade` is set and gets no override.
  RunLua(R"(
    local sprites = root:GetComponentsInChildren(Engine.SpriteRenderer)
    fade = get("T", Farm.PelkRendererFade)
    fade.spriteRenderers = sprites
    local modifier = Farm.RendererMaterialModifier()
    modifier:AddRange(sprites)
    modifier:Remove(sprites[0])
    modifier.Fade = 0.25)");
  MaterialPropertyBlock removed, kept;
  The<SpriteRenderer>("T/A").GetPropertyBlock(removed, 0);
  The<SpriteRenderer>("T/B").GetPropertyBlock(kept, 0);
  EXPECT_FALSE(removed.Find("_Fade"));
  EXPECT_EQ(kept.GetFloat("_Fade"), 0.25f);
  EXPECT_THAT(LuaErrorOf("fade.spriteRenderers = root:GetComponentsInChildren(Engine.Renderer)"),
              HasSubstr("MeshRenderer"));
  // The refused assignment, whose list held T's mesh renderer, must leave the earlier two sprites
  // in place.
  EXPECT_TRUE(Holds("fade.spriteRenderers.Count == 2"));
}

TEST_F(ActionsTest, CloudsOnACanvasDisperseFurther) {
  LoadCanvas(R"({ "name": "Group", "RectTransform": {}, "PelkClouds": { "clouds": ["Cloud"] },
    "children": [ { "name": "Cloud", "RectTransform": { "AnchoredPosition": [10, 0] }, "Image": {} } ] })");
  const Ref<Transform> cloud = Named("Cloud")->GetTransform();
  // Hands the animation straight to the facade's timeline, without a step or a node.
  PelkFacade::Instance()->AddTimeline(std::make_shared<PelkAnimCloudsDisperseUI>(Named("Group"), false));
  Run(0.95f);
  // The cloud travels 200 units from x = 10 and is nearly transparent by then. Once it is over,
  // the cloud is back at 10 but hidden, ready for another use.
  EXPECT_THAT(cloud->LocalPosition(), IsAt(210, 0, 0, 1));
  EXPECT_LT(cloud->GetComponent<Image>()->Color().a, 0.1f);
  Run(0.1f);
  EXPECT_THAT(cloud->LocalPosition(), IsAt(10, 0));
  EXPECT_FALSE(cloud->GetObject().ActiveInHierarchy());
}

}  // namespace
}  // namespace Match3::Mainland
