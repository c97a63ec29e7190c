/*
 * Plays the tween components on a scene object and checks its transform, alpha and children at
 * chosen moments. Members are written as JSON for NewMover, Lua or C++ starts them, and Step moves
 * the time on by hand, so that a place follows from duration and ease. The mover's parent lies at
 * (10, 0): a world x is 10 more than a local one, which decides many of the expected places.
 */
#include "animation/tween/anim_remapper.h"
#include "tests/animation/tween/tween_fixture.h"

namespace Match3::Animation {
namespace {

using namespace Engine;
using Testing::IsAt;

class ComponentsTest : public Testing::TweenFixture {
 protected:
  // Over an arc from (0, 0) to (4, 0) that is 2 high at half time.
  Ref<AnimRemapper> NewRemapper(const std::string& entries) {
    AddContent("arc.clip.json", R"({ "Curves": [
      { "Property": "LocalPosition.x", "Shape": "Linear", "Keys": [[0, 0], [1, 4]] },
      { "Property": "LocalPosition.y", "Keys": [[0, 0], [0.5, 2], [1, 0]] },
      { "Property": "LocalScale.x", "Shape": "Linear", "Keys": [[0, 1], [1, 2]] } ] })");
    NewMover(R"("Animation": {}, "AnimRemapper": { "entries": )" + entries + "}");
    return mover->GetComponent<AnimRemapper>();
  }

  Vector3 MiddleOf(Ref<AnimRemapper> remapper) {
    remapper->animationRef->Play(remapper->GetAnimationName());
    Step(0.5f);
    return mover->LocalPosition();
  }
};

TEST_F(ComponentsTest, ARemappedArcKeepsItsShape) {
  // The arc is 4 long and 2 high, so a path of 8 doubles its height to 4. Going left,
  // PreferWorldUp still bends up, while FollowPathDirection turns the whole arc round and bends
  // down.
  const struct {
    std::string settings;
    // A jump keeps the height of 2 and adds it to the straight way: 3 + 2 at the middle. With the
    // landing at key 1, the half-time key, the whole rise of 6 is done by then: 6 + 2.
    Vector3 end, middle;
  } cases[] = {
      {R"("arcPolicy2D": "PreferWorldUp")", {-8, 0}, {-4, 4}},
      {R"("arcPolicy2D": "FollowPathDirection")", {-8, 0}, {-4, -4}},
      {R"("remapMode2D": "OpenPath2D")", {}, {}},
      {R"("remapMode2D": "Jump2D")", {-8, 6}, {-4, 5}},
      {R"("remapMode2D": "Jump2D", "jumpSplitYEnabled": true, "jumpLandingKeyIndex": 1)", {-8, 6}, {-4, 8}},
  };
  for (const auto& [settings, end, middle] : cases) {
    SCOPED_TRACE(settings);
    const Ref<AnimRemapper> remapper = NewRemapper(R"([ { "baseClip": "arc", )" + settings + "} ]");
    // The second remap must begin from the base curves again, as the expected places follow from
    // its own ends alone.
    remapper->RemapLocalPosition({1, 1, 0}, {9, 9, 0});
    remapper->RemapLocalPosition({}, end);
    EXPECT_THAT(MiddleOf(remapper), Testing::IsWithin(1e-3f, middle));
    Step(1);
    EXPECT_THAT(mover->LocalPosition(), Testing::IsWithin(1e-3f, end));
  }
}

TEST_F(ComponentsTest, AnAnchoredRemapRewritesTheCopyOnly) {
  NewMover(R"("RectTransform": {}, "Animation": {}, "AnimRemapper": { "entries": [ { "baseClip": { "Curves": [
    { "Type": "RectTransform", "Property": "AnchoredPosition.x", "Shape": "Linear", "Keys": [[0, 0], [1, 4]] } ] } } ] })");
  const Ref<AnimRemapper> remapper = mover->GetComponent<AnimRemapper>();
  // Half way from 10 to 30 is 20. The base curve still ends at 4, and no track is added for the y
  // that does not change.
  remapper->RemapAnchoredPosition({10, 0}, {30, 0});
  EXPECT_THAT(MiddleOf(remapper), IsAt(20, 0));
  EXPECT_EQ(remapper->GetRuntimeClip()->Tracks().size(), 1u);
  EXPECT_EQ(remapper->GetBaseClip()->Tracks()[0].curve.Evaluate(1), 4);
}

TEST_F(ComponentsTest, RemapperNamesItsEntriesAndReleasesItsCopies) {
  const Ref<AnimRemapper> remapper = NewRemapper(R"([ { "baseClip": "arc" }, { "key": "arc" }, { "key": " " } ])");
  // The second entry's key is taken by the first, which is named after its clip, and becomes
  // arc_1. The blank one is named by its place, clip_3.
  EXPECT_EQ(remapper->entries[1].key + remapper->entries[2].key, "arc_1clip_3");
  // An entry without a clip has nothing to copy, so no state may appear.
  remapper->RemapLocalScaleByKey("arc_1", {}, {});
  EXPECT_TRUE(remapper->animationRef->States().empty());
  remapper->RemapLocalScale({2, 0, 0}, {6, 0, 0});
  EXPECT_THAT(MiddleOf(remapper), IsAt(2, 2));
  EXPECT_THAT(mover->LocalScale(), IsAt(4, 1, 1));
  DestroyImmediate(remapper);
  EXPECT_TRUE(mover->GetComponent<Engine::Animation>()->States().empty());
}

TEST_F(ComponentsTest, AGroupPlaysItsOwnMembersAndOnlyForgetsItsMoves) {
  NewMover(R"("TweenGroup": { "groupID": "a" }, "TweenXYMove": { "ID": "b", "to": [99, 99] },
    "TweenXYMove#2": { "ID": "a", "easeX": "Linear", "easeY": "InQuad" },
    "TweenAnimation": { "Id": "a", "Kind": "Scale", "EndValue": [5, 5, 5], "AutoPlay": false })");
  // SetTo takes a world place: (14, 4) is (4, 4) for the mover. At half time Linear gives 2, and
  // InQuad a quarter of 4.
  RunLua(R"(
    o:GetComponent(Match3.Animation.TweenXYMove):GetXYMoveWithId("a"):SetTo(Engine.Vector3(14, 4))
    group = o:GetComponent(Match3.Animation.TweenGroup)
    group:LocalPlayWithGroupId("a"))");
  Step(0.5f);
  EXPECT_THAT(mover->LocalPosition(), IsAt(2, 1));
  RunLua("assert(group.isPlaying) group:StopTween() assert(not group.isActive)");
  // The group lets go of the move, which still reaches its end, but halts the scale at three
  // quarters of the way from 1 to 5.
  Step(0.5f);
  EXPECT_THAT(mover->LocalPosition(), IsAt(4, 4));
  EXPECT_THAT(mover->LocalScale(), IsAt(4, 4, 4));
}

TEST_F(ComponentsTest, AMoveHandsOnItsSettingsFliesToAnObjectAndRewinds) {
  NewMover(R"("TweenXYMove": { "duration": 2, "easeX": "Linear", "easeY": "Custom", "curveY": [[0, 1], [1, 1]] },
    "TweenXYMove#2": { "ID": "b" }, "children": [ { "name": "Goal", "Transform": { "LocalPosition": [4, 6] } } ])");
  RunLua(R"(
    local first = o:GetComponent(Match3.Animation.TweenXYMove)
    move = first:GetXYMoveWithId("b")
    assert(move.tweenX == nil and move.tweenY == nil)
    first:ApplyTo(move)
    move:PlayTweenTo(t:Find("Goal")))");
  // A quarter of the 2 seconds takes x from 10 to 11 of 14. The custom curve is 1 from the start,
  // so y is at its end at once.
  Step(0.5f);
  EXPECT_THAT(mover->Position(), IsAt(11, 6));
  RunLua("move:RwindTween() assert(move.isActive and not move.isPlaying)");
  Step(0.5f);
  EXPECT_EQ(mover->Position().x, 10);
  RunLua("assert(move.tweenX and move.tweenY) move:StopTween() assert(move.tweenX == nil) move:RwindTween()");
}

TEST_F(ComponentsTest, ClipAnimatorPlaysClipsAndEventsTogether) {
  NewMover(R"("RectTransform": { "AnchoredPosition": [1, 1] }, "TweenClipAnimator": { "ID": "pop" },
    "TweenClipAnimator#2": { "ID": "hop", "events": [ { "delay": 1.5, "target": "Spark" } ], "clips": [
      { "property": "Alpha", "duration": 1 },
      { "property": "QuadraticBezier", "mode": "Relative", "duration": 1, "ease": "Linear", "endVector": [4, 0],
        "controlPoint": [2, 2] } ] }, "children": [ { "name": "Spark" } ])");
  RunLua("pop = o:GetComponent(Match3.Animation.TweenClipAnimator); hop = pop:GetWithId('hop'); pop:Play() hop:Play()");
  EXPECT_FLOAT_EQ(Number("pop.TotalDuration + hop.TotalDuration"), 2.1f);
  Step(0.35f);
  EXPECT_THAT(mover->LocalScale(), IsAt(1.25f, 1.25f, 1.25f));
  // The end and the control are offsets from (1, 1), so the curve runs by (3, 3) to (5, 1) and its
  // middle is at (3, 2).
  Step(0.15f);
  EXPECT_THAT(mover->LocalPosition(), IsAt(3, 2));
  Step(1);
  EXPECT_THAT(mover->LocalScale(), IsAt(1, 1, 1));
  EXPECT_FALSE(Find("Parent/Mover/Spark")->ActiveSelf());
  RunLua("assert(not hop.isPlaying) hop:Play() assert(hop.isPlaying) o:SetActive(false) assert(not hop.isPlaying)");
  RunLua("assert(pop.events == nil) pop.clips = nil pop:Play() assert(not pop.isPlaying and pop.TotalDuration == 0)");
}

TEST_F(ComponentsTest, ClipAnimatorFadesAGroupFromItsAlphaAndWakesAnAnimator) {
  AddContent("two.controller.json", R"({ "States": [ ["rest"], ["shine"] ] })");
  NewMover(
      R"("CanvasGroup": { "Alpha": 0.5 }, "Animator": { "Controller": "two", "Enabled": false }, "TweenClipAnimator": {
    "clips": [ { "property": "Alpha", "mode": "Relative", "duration": 1, "ease": "Linear", "startFloat": 1 } ],
    "events": [ { "delay": 0.25, "type": "AnimatorPlay", "animator": ".", "stateName": "shine" } ] })");
  RunLua("o:GetComponent(Match3.Animation.TweenClipAnimator):Play(); animator = o:GetComponent(Engine.Animator)");
  // Half way from the group's own 0.5 to 0 is 0.25; from startFloat it would be 0.5.
  Step(0.5f);
  EXPECT_EQ(Number("o:GetComponent(Engine.CanvasGroup).Alpha"), 0.25);
  RunLua("assert(animator.Enabled and animator:GetCurrentAnimatorStateInfo():IsName('shine'))");
}

}  // namespace
}  // namespace Match3::Animation
