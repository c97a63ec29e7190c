// Skeletons, skins, splines and particles.

#include "platform/motion/particles/particle_system.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/motion/spline.h"
#include "platform/render/screen.h"
#include "tests/platform/motion/motion_test.h"
#include "tests/support/display/pixels.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsAt;

// The hub goes from 0 to 90 degrees in the one second of turn, with creak at 0.5, and carries the
// sail from its right to above it. In the two seconds of idle the sail fades from 1 to 0. The
// tests below work out their times, angles and pixels from these numbers.
class FiguresTest : public Testing::MotionTest {
 protected:
  FiguresTest() {
    AddContent("mill.skeleton.json", R"({
      "Bones": [ ["hub"], { "Name": "sail", "Parent": "hub", "X": 1 } ],
      "Slots": [ ["hub", "hub"], { "Name": "sail", "Bone": "sail", "Color": "#FF0000" } ],
      "Animations": [
        { "Name": "turn", "Curves": [ ["hub", "Rotation", [[0, 0], [1, 90]], "Linear"] ], "Events": [ [0.5, "creak"] ] },
        { "Name": "idle", "Curves": [ ["sail", "Alpha", [[0, 1], [2, 0]], "Linear"] ] } ] })");
  }

  // Three by three units of ten pixels, round the origin.
  void AddCamera() {
    // OrthographicSize is half the height of the view, so 2 * 1.5 = 3 units fill the 30 pixels.
    Screen::SetResolution(30, 30);
    LoadSceneText(R"({ "objects": [ { "name": "Camera", "Transform": { "LocalPosition": [0, 0, -10] },
      "Camera": { "OrthographicSize": 1.5, "BackgroundColor": "#000000" } } ] })");
  }
};

TEST_F(FiguresTest, ASkeletonPlaysItsQueueAndTellsScripts) {
  LoadSceneText(R"({ "objects": [ { "name": "Mill", "WorldSkeleton": { "Data": "mill" } } ] })");
  RunLua(R"(
    mill, log = Engine.SceneObject.Find("Mill"):GetComponent(Engine.WorldSkeleton), ""
    mill.State.OnEvent:AddListener(function(_, event) log = log .. event.Name .. " " end)
    mill.State.OnComplete:AddListener(function(entry) log = log .. entry.AnimationName .. " " end)
    first = mill.State:SetAnimation(2, "turn", false)
    mill.State:AddAnimation(2, "idle", true))");
  // Tracks count up to the highest index in use, so one animation on track 2 makes 3.
  Step(0.75f);
  EXPECT_EQ(RunLua("return not first.IsComplete and mill.State.TrackCount"), Value(3));
  // The first of the six frames ends turn and the other five play idle. At 5 seconds idle has
  // passed its ends at 2 and 4, hence two entries in the log, and is halfway through its third
  // round, at alpha 0.5.
  StepFrames(6, 1);
  EXPECT_EQ(RunLua("return first.IsComplete and log"), Value("creak turn idle idle "));
  EXPECT_NEAR(RunLua("return mill.Skeleton:FindSlot('sail').Color.a").AsNumber(), 0.5, 1e-5);
  EXPECT_THAT(LuaErrorOf("mill.State:SetAnimation(0, 'fly', true)"), HasSubstr("no animation 'fly'"));

  // The next frame takes idle to its end at 6 seconds, where the listener drops the tracks and the
  // data from inside the event. The player must survive that and the frame after it.
  RunLua("mill.State.OnComplete:AddListener(function() mill.State:ClearTracks() mill.Data = nil end)");
  StepFrames(2, 1);
  EXPECT_EQ(RunLua("return mill.State.TrackCount"), Value(0));
}

TEST_F(FiguresTest, AClearedTrackLeavesItsPoseUntilThatIsReset) {
  LoadSceneText(
      R"({ "objects": [ { "name": "Mill", "WorldSkeleton": { "Data": "mill", "StartingAnimation": "turn" } } ] })");
  Step(0.5f);
  RunLua(R"(mill = Engine.SceneObject.Find("Mill"):GetComponent(Engine.WorldSkeleton)
            hub = mill.Skeleton:FindBone("hub") mill.State:ClearTrack(0))");
  // Half of turn is 45 degrees. Clearing the track stops the animation but leaves the bone where
  // it was.
  Step(0.25f);
  EXPECT_NEAR(RunLua("return hub.Rotation").AsNumber(), 45, 1e-3);
  EXPECT_EQ(RunLua("mill.Skeleton:SetToSetupPose() return hub.Rotation").AsNumber(), 0);
}

TEST_F(FiguresTest, BothKindsOfSkeletonAreDrawn) {
  AddCamera();
  LoadSceneText(R"({ "objects": [
    { "name": "World", "active": false, "WorldSkeleton": { "Data": "mill", "StartingAnimation": "turn" } },
    { "name": "Ui", "active": false, "Canvas": {}, "children": [
      { "name": "Mill", "UiSkeleton": { "Data": "mill", "StartingAnimation": "turn", "Scale": 10 } } ] } ] })");
  // Both start inactive and are shown one at a time, so a screenshot holds one skeleton. After a
  // second the sail stands above the hub, its white sprite tinted red by its slot. Scale 10 makes
  // a unit of the UI skeleton ten pixels, as the camera does for the other.
  for (const char* name : {"World", "Ui"}) {
    Find(name)->SetActive(true);
    Skeleton& skeleton = *Find(name)->GetComponentInChildren<SkeletonPlayer>()->GetSkeleton();
    skeleton.FindSlot("hub")->Sprite = Testing::SpriteOf({"G"});
    skeleton.FindSlot("sail")->Sprite = Testing::SpriteOf({"W"});
    Step(1);
    EXPECT_THAT(Testing::Screenshot().Letters(10), ElementsAre(".R.", ".G.", "...")) << name;
    // A clear slot hides its own sprite alone, and the hub bone still carries the sail.
    skeleton.FindSlot("hub")->Color = Color::Clear();
    Step();
    EXPECT_THAT(Testing::Screenshot().Letters(10), ElementsAre(".R.", "...", "...")) << name;
    Find(name)->SetActive(false);
  }
}

TEST_F(FiguresTest, ASkinnedMeshIsDrawnWhereItsBoneTakesIt) {
  AddCamera();
  // The square lies round (1, 0) and its four vertices hang on bone 0, so Arm's turn of 90 degrees
  // takes its middle to (0, 1).
  AddContent("hand.skin.json", R"({ "Vertices": [[0.5, -0.5], [1.5, -0.5], [1.5, 0.5], [0.5, 0.5]],
    "Triangles": [0, 1, 2, 2, 3, 0], "BindPoses": [{}], "BoneWeights": [ [[0]], [[0]], [[0]], [[0]] ] })");
  LoadSceneText(R"({ "objects": [ { "name": "Hand", "SkinnedMeshRenderer": { "SharedMesh": "hand", "Bones": ["Arm"] },
    "children": [ { "name": "Arm", "Transform": { "LocalEulerAngles": [0, 0, 90] } } ] } ] })");
  EXPECT_THAT(Testing::Screenshot().Letters(10), ElementsAre(".W.", "...", "..."));
}

TEST_F(FiguresTest, ASplineIsWalkedByDistanceInWorldSpace) {
  // A circle of radius 2, whose controls lie 0.5523 radii from the knots.
  LoadSceneText(R"({ "objects": [ { "name": "Ring", "Transform": { "LocalPosition": [10, 0] },
    "SplineContainer": { "Closed": true, "Knots": [
      { "Position": [2, 0], "TangentIn": [0, -1.1046], "TangentOut": [0, 1.1046] },
      { "Position": [0, 2], "TangentIn": [1.1046, 0], "TangentOut": [-1.1046, 0] },
      { "Position": [-2, 0], "TangentIn": [0, 1.1046], "TangentOut": [0, -1.1046] },
      { "Position": [0, -2], "TangentIn": [-1.1046, 0], "TangentOut": [1.1046, 0] } ] } },
    { "name": "Line", "SplineContainer": { "Knots": [[0, 0], [3, 0], [10, 0]] } } ] })");
  const Ref<SplineContainer> ring = Find("Ring")->GetComponent<SplineContainer>();
  EXPECT_NEAR(ring->Length(), 4 * Mathf::kPi, 0.01);
  // A twelfth of the circle is 30 degrees: the point is (10 + 2 cos 30, 2 sin 30), with the
  // object's position added, and the tangent is (-sin 30, cos 30).
  EXPECT_THAT(ring->Evaluate(1.0f / 12).position, IsAt(11.732f, 1, 0, 0.01f));
  EXPECT_THAT(ring->Evaluate(1.0f / 12).tangent, IsAt(-0.5f, 0.866f, 0, 0.01f));
  // Uneven knots tell distance from knot count: 0.7 of the length 10 is 7, while 0.7 of two equal
  // segments would give 3 + 0.4 * 7 = 5.8.
  EXPECT_THAT(Find("Line")->GetComponent<SplineContainer>()->Evaluate(0.7f).position, IsAt(7, 0, 0, 0.01f));
}

TEST_F(FiguresTest, ParticlesAreEmittedPausedAndPlayedOut) {
  LoadSceneText(R"({ "objects": [ { "name": "Dust",
    "ParticleSystem": { "Duration": 1, "Loop": false, "Rate": 4, "Bursts": [[0, 5]], "Lifetime": [2] } } ] })");
  const Ref<ParticleSystem> dust = Find("Dust")->GetComponent<ParticleSystem>();
  // The burst gives 5 particles and half a second at rate 4 gives 2 more. The pause must keep
  // these 7 through a step longer than their lifetime.
  Step(0.5f);
  dust->Pause();
  Step(5);
  EXPECT_EQ(dust->ParticleCount(), 7);
  dust->Play();
  // Emission ends at Duration, so 1.5 seconds of play give 5 + 4 = 9. The system counts as playing
  // until the last of them has died, 3 seconds in at the latest.
  Step(1);
  EXPECT_EQ(dust->ParticleCount(), 9);
  EXPECT_TRUE(dust->IsPlaying() && !dust->IsEmitting());
  Step(2);
  EXPECT_TRUE(dust->IsStopped());

  // Equal seeds can only give equal positions if Simulate starts afresh at each call instead of
  // going on from the last.
  const auto last_after = [&](uint32_t seed) {
    dust->RandomSeed = seed;
    dust->Simulate(0.6f);
    return dust->Particles().back().position;
  };
  EXPECT_EQ(last_after(1), last_after(1));
  EXPECT_NE(last_after(1), last_after(2));
  EXPECT_TRUE(dust->IsPaused());
}

TEST_F(FiguresTest, ParticlesCoverTheSpriteThatShapesThem) {
  AddCamera();
  LoadSceneText(R"({ "objects": [
    { "name": "Roof", "Transform": { "LocalPosition": [0, 1] }, "SpriteRenderer": { "Enabled": false } },
    { "name": "Dust", "ParticleSystem": { "Rate": 0, "Bursts": [[0, 900]], "Shape": "Sprite", "ShapeSprite": "/Roof",
                                          "Speed": [0], "Size": [0.4], "StartColor": "#FFFF00", "RandomSeed": 1 } } ] })");
  // The renderer is disabled, yet its sprite still shapes the emission. It has to be set before
  // the step in which the burst goes off.
  Find("Roof")->GetComponent<SpriteRenderer>()->Sprite = Testing::SpriteOf({"WWW"});
  Step();
  EXPECT_THAT(Testing::Screenshot().Letters(10), ElementsAre("YYY", "...", "..."));
}

}  // namespace
}  // namespace Engine
