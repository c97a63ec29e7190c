/*
 * Drives farm characters through simulated time and checks where they stand, which way they face
 * and which animation state they are in. Characters move in three ways here: a controller walks
 * them along a spline, a follower takes them along one once, or a path of points leads them from
 * stop to stop. The tests share one scene, in which the path objects start inactive so that a test
 * decides when they take hold of the farmer. Expected positions follow from elapsed time, so
 * changing a stay time, a distance or a speed shifts the checks that come after it.
 */
#include "farm/farmers/pelk_farmer_controller.h"
#include "tests/farm/farm_fixture.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsAt;

class FarmersTest : public FarmTest {
 protected:
  FarmersTest() {
    // The last key of "hello" at 0.5 s gives that clip its length, which the click test relies on;
    // the constant value 1 leaves the body's scale alone.
    AddContent("person.controller.json", R"({ "States": [ { "Name": "idle" }, { "Name": "walk" }, { "Name": "idle01" },
      { "Name": "idle02" }, { "Name": "dig" },
      { "Name": "hello", "Clip": { "Curves": [ { "Property": "LocalScale.y", "Keys": [[0, 1], [0.5, 1]] } ] } } ] })");
    // The points lie at x = 1, 3 and 2, so visiting them in sequence differs from visiting them by
    // distance or from left to right.
    LoadFarm(R"(
      { "name": "Farmer", "PelkFarmer": { "body": "Body" }, "PelkFarmerController": {}, "PelkArea": {},
        "children": [ { "name": "Body", "Animator": { "Controller": "person" } } ] },
      { "name": "Line", "SplineContainer": { "Knots": [ [0, 0], [10, 0] ] } },
      { "name": "Round", "active": false,
        "PelkPath": { "Target": "../Farmer", "StartPoint": "P0", "StartPointStayTime": 1, "MoveType": "Sequence" },
        "children": [
          { "name": "P0", "Transform": { "LocalPosition": [1, 0] }, "PelkPathPoint": { "PointStayTime": 1 } },
          { "name": "P1", "Transform": { "LocalPosition": [3, 0] },
            "PelkPathPoint": { "PointStayTime": 1, "AnimationTriggers": ["Dig"] } },
          { "name": "P2", "Transform": { "LocalPosition": [2, 0] }, "PelkPathPoint": { "PointStayTime": 1 } } ] },
      { "name": "Other", "active": false, "PelkPath": { "StartPoint": "Q" },
        "children": [ { "name": "Q", "Transform": { "LocalPosition": [0, 7] }, "PelkPathPoint": {} } ] })");
    // Arrivals are appended to one string, so a check of it covers order and repeats as well as
    // which points were reached.
    RunLua(R"(
      controller, path, arrivals = get("Farmer", Farm.PelkFarmerController), get("Round", Farm.PelkPath), ""
      path.Area = get("Farmer", Farm.PelkArea)
      path.Area.OnArriveNewPoint:AddListener(function(point) arrivals = arrivals .. point.Name end))");
  }

  static Vector3 Position() { return PlaceOf("Farmer").Position(); }
  std::string Arrivals() { return std::string(RunLua("return arrivals").AsString()); }
};

// Without a path the walk is over at once and an error is logged. On the line, 2 units in the
// first second put the end of its 10 units at about 5 s. The farmer still rests at 6.8 s, and by
// 7.3 s it is walking again near x = 0, so it starts over instead of turning back.
TEST_F(FarmersTest, AFarmerWalksAnOpenSplineRestsAndStartsAgain) {
  RunLua("controller:StartWalkAround(); assert(controller.IsOver)");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ovk/area/> ")));
  RunLua("controller:SetFarmerPath(object('Line')); controller:StartWalkAround()");
  Run(1);
  EXPECT_THAT(Position(), IsAt(2, 0, 0, 0.01f));
  // The body is what turns to face the walk, not the farmer object that moves.
  EXPECT_THAT(PlaceOf("Farmer/Body").Forward(), IsAt(1, 0));
  EXPECT_EQ(StateOf("Farmer"), "walk");
  Run(5.8f);
  EXPECT_THAT(Position(), IsAt(10, 0, 0, 0.11f));
  EXPECT_EQ(StateOf("Farmer"), "idle01");
  Run(0.5f);
  EXPECT_LT(Position().x, 1);
  EXPECT_EQ(StateOf("Farmer"), "walk");
}

// A closed spline has no end to rest at, so the pause comes after a stretch of walking, accepted
// here between 5.9 and 9.1 s.
TEST_F(FarmersTest, OnAClosedSplineItOnlyPausesForOneIdleAnimation) {
  RunLua(R"(
    local spline = get("Line", Engine.SplineContainer)
    spline.Closed, controller.walkSpeed = true, 5
    controller:SetFarmerPath(spline)
    controller:StartWalkAround())");
  float walked = 0;
  // The limit of 20 s makes a farmer that never pauses fail the check below instead of looping
  // forever.
  for (; StateOf("Farmer") == "walk" && walked < 20; walked += kTick) Step(kTick);
  EXPECT_NEAR(walked, 7.5f, 1.6f);
  const Vector3 resting = Position();
  Run(0.9f);
  EXPECT_EQ(Position(), resting);
  Run(0.2f);
  EXPECT_EQ(StateOf("Farmer"), "walk");
  // Staying within 1 unit of the resting place shows that the walk continues from there and does
  // not go back to the start of the spline.
  EXPECT_LT(Vector3::Distance(Position(), resting), 1);
}

// The farm is hidden half a second into the rest and shown again 2 s later. The farmer must still
// be idle 0.3 s after that and walking by 0.7 s, so hiding may neither end the rest at once nor
// leave it stuck.
TEST_F(FarmersTest, AFarmerThatWasHiddenAtRestWalksOn) {
  RunLua("controller:SetFarmerPath(object('Line')); controller:StartWalkAround()");
  The<PelkFarmerController>("Farmer").walkSpeed = 0.1f;
  for (int tick = 0; StateOf("Farmer") == "walk" && tick < 250; ++tick) Step(kTick);
  Run(0.5f);
  Find("Farm")->SetActive(false);
  Run(2);
  Find("Farm")->SetActive(true);
  Run(0.3f);
  EXPECT_THAT(StateOf("Farmer"), testing::StartsWith("idle0"));
  Run(0.4f);
  EXPECT_EQ(StateOf("Farmer"), "walk");
}

// No script starts this walk: the component does it after loading. The farmer has no Animator and
// still covers 2 units in the first second.
TEST_F(FarmersTest, TheTestComponentSendsItsFarmerOffWithTheScene) {
  LoadSceneText(R"({ "objects": [ { "name": "Trial", "SplineContainer": { "Knots": [ [0, 0], [0, 10] ] },
    "TestFarmerController": { "farmerController": "Walker", "splineContainer": "." },
    "children": [ { "name": "Walker", "PelkFarmer": {}, "PelkFarmerController": {} } ] } ] })");
  Run(1);
  EXPECT_THAT(Find("Trial/Walker")->GetTransform().Position(), IsAt(0, 2, 0, 0.01f));
}

// Turned by 180 degrees, the spline ends at x = -10 in the world, so the follower has to apply the
// spline's transform. At speed 5 it is halfway after 1 s and done after 2 s. The refused call for
// "Pools", which has no spline, must not disturb the run in progress.
TEST_F(FarmersTest, AFollowerGoesOnceToTheEnd) {
  RunLua(R"(
    follower = object("Farmer"):AddComponent(Farm.PelkSplineFollower)
    follower.speed, follower.changeForward = 5, true
    get("Line", Engine.SplineContainer).Transform.LocalEulerAngles = Engine.Vector3(0, 0, 180)
    assert(follower:StartFollow(object("Line"), 0, nil))
    assert(not follower:StartFollow(object("Pools"), 9, nil)))");
  Run(1);
  EXPECT_THAT(Position(), IsAt(-5, 0, 0, 0.01f));
  EXPECT_THAT(PlaceOf("Farmer").Right(), IsAt(-1, 0));
  Run(1.5f);
  EXPECT_THAT(Position(), IsAt(-10, 0));
  EXPECT_TRUE(Holds("follower.Finished"));
}

// For "ann", index 3 in area B hides both index 2 and the one without an index in area A, so
// versions are compared across areas. "Stray" has index 1 but no area above it, and stays; "Bob"
// is another type.
TEST_F(FarmersTest, OnlyTheNewestVersionOfACharacterStays) {
  LoadSceneText(R"({ "objects": [ { "name": "Map", "children": [
    { "name": "A", "PelkArea": {}, "children": [ { "name": "People", "children": [
      { "name": "Old", "PelkFarmer": { "npcType": "ann" } },
      { "name": "Bob", "PelkFarmer": { "npcType": "bob", "npcIndex": 1 } },
      { "name": "Two", "PelkFarmer": { "npcType": "ann", "npcIndex": 2 } } ] } ] },
    { "name": "B", "PelkArea": {}, "children": [ { "name": "People", "children": [
      { "name": "New", "PelkFarmer": { "npcType": "ann", "npcIndex": 3 } } ] } ] },
    { "name": "Stray", "PelkFarmer": { "npcType": "ann", "npcIndex": 1 } } ] } ] })");
  Run(0.25f);
  EXPECT_FALSE(IsShown("Old") || IsShown("Two"));
  EXPECT_TRUE(IsShown("New") && IsShown("Bob") && IsShown("Stray"));
}

// Starting at P0, the farmer waits 1 s and then covers 1 unit per second. It reaches P1 at 3 s, P2
// at 5 s, P0 at 7 s and P1 again at 10 s, with a stay of 1 s at each, so 10.7 s gives P1P2P0P1.
// Being placed on the start point is not an arrival.
TEST_F(FarmersTest, APathVisitsItsPointsInOrderAndStartsAgainWhenReEnabled) {
  At("Round")->SetActive(true);
  Run(2);
  EXPECT_THAT(Position(), IsAt(2, 0, 0, 0.11f));
  EXPECT_THAT(PlaceOf("Farmer/Body").Forward(), IsAt(1, 0));
  EXPECT_EQ(StateOf("Farmer"), "walk");
  Run(1.5f);
  EXPECT_EQ(StateOf("Farmer"), "dig");
  Run(7.2f);
  EXPECT_EQ(Arrivals(), "P1P2P0P1");

  // The stay at P1 would be over within these 3 s, so the custom animation has to hold the path
  // back.
  RunLua("path:PlayCustomAnim('Idle02')");
  Run(3);
  EXPECT_EQ(StateOf("Farmer"), "idle02");
  RunLua("path:StopCustomAnim(); path.Enabled = false; path.Enabled = true");
  Step();
  EXPECT_THAT(Position(), IsAt(1, 0));
}

// The kill comes 0.5 s into the walk to P1. That arrival is never raised; the path goes on to P2
// instead of waiting for a walk that cannot finish.
TEST_F(FarmersTest, APathGoesOnAfterItsWalkWasKilled) {
  At("Round")->SetActive(true);
  Run(1.5f);
  RunLua("Engine.TweenEngine.A:KillAll()");
  Run(1.5f);
  EXPECT_EQ(Arrivals(), "P2");
}

// After being switched off and on, the path puts the farmer back on P0 for its stay of 1 s. A
// leftover of the first walk would have moved it away from x = 1 by the time of the check.
TEST_F(FarmersTest, APathThatIsSwitchedOffInMidWalkDrivesNobody) {
  At("Round")->SetActive(true);
  Run(1.5f);
  At("Round")->SetActive(false);
  At("Round")->SetActive(true);
  Run(0.5f);
  EXPECT_THAT(Position(), IsAt(1, 0));
  Run(1);

  // Now the first path is switched off in mid-walk again, and another one takes the farmer to (0,
  // 7); nothing of the old walk may pull it back.
  At("Round")->SetActive(false);
  RunLua("get('Other', Farm.PelkPath).Target = object('Farmer'); object('Other'):SetActive(true)");
  Run(1);
  EXPECT_THAT(Position(), IsAt(0, 7));
}

TEST_F(FarmersTest, AWalkEndsWhenItsPathIsDestroyedOrAnotherTakesTheCharacter) {
  At("Round")->SetActive(true);
  // This one has no controller to tell who drives it.
  RunLua(R"(
    cat, copy = object("Line"), Engine.Object.Instantiate(object("Round"), root)
    copy:GetComponent(Farm.PelkPath).Target, get("Other", Farm.PelkPath).Target = cat, cat)");
  Run(1.5f);
  // The copy lets go of its character in mid-walk before the other path takes it, while the
  // original is destroyed in mid-walk. The farmer then has to stand still and change to "idle"
  // instead of walking on the spot.
  RunLua("copy:SetActive(false); object('Other'):SetActive(true); Engine.Object.DestroyImmediate(object('Round'))");
  const Vector3 stopped = Position();
  Run(0.5f);
  EXPECT_THAT(PlaceOf("Line").Position(), IsAt(0, 7));
  EXPECT_EQ(Position(), stopped);
  EXPECT_EQ(StateOf("Farmer"), "idle");
}

// The clicks stop the farmer between P0 and P1. Both reach OnClickAction, but P1 is announced
// once, and its "dig" follows the greeting of 0.5 s although the farmer never got there.
TEST_F(FarmersTest, AClickInMidWalkRaisesOneArrivalAndGreets) {
  RunLua("clicks = 0; controller.OnClickAction = function() clicks = clicks + 1 end");
  At("Round")->SetActive(true);
  Run(2);
  RunLua("controller:OnClick(); controller:OnClick(); assert(clicks == 2 and path.IsPlayingHello)");
  const Vector3 stopped = Position();
  EXPECT_EQ(StateOf("Farmer"), "hello");
  EXPECT_THAT(PlaceOf("Farmer/Body").Forward(), IsAt(0, 0, -1));
  Run(0.6f);
  EXPECT_EQ(StateOf("Farmer"), "dig");
  RunLua("controller:OnClick()");
  Run(1.4f);
  EXPECT_EQ(Arrivals(), "P1");
  EXPECT_EQ(Position(), stopped);

  At("Round")->SetActive(false);
  // On a spline walk a click does not interrupt the walking animation.
  RunLua("controller:SetFarmerPath(object('Line')); controller:StartWalkAround(); controller:OnClick()");
  EXPECT_EQ(StateOf("Farmer"), "walk");
}

// An unknown name is logged and the path carries on, so the farmer still reaches P1 after 3 s. The
// switch there moves it to the other path, which has no target of its own, and turns the first one
// off.
TEST_F(FarmersTest, ASwitchHandsTheCharacterToAnotherPathAndACircleOfThemEnds) {
  RunLua(
      "get('Round/P0', Farm.PelkPathPoint).AnimationTriggers = { 'switch:Nowhere' }; object('Round'):SetActive(true)");
  Step();
  EXPECT_TRUE(log.Contains("未找到名为Nowhere的PelkPath"));
  RunLua("get('Round/P1', Farm.PelkPathPoint).AnimationTriggers = { 'switch:Other' }");
  Run(3.5f);
  EXPECT_THAT(Position(), IsAt(0, 7));
  EXPECT_FALSE(IsOn("Round"));

  // The farmer is taken, so the first path does not start.
  At("Round")->SetActive(true);
  Run(0.2f);
  EXPECT_THAT(Position(), IsAt(0, 7));

  // Each path now hands the farmer straight to the other. The run has to return and leave exactly
  // one of the two active.
  RunLua(R"(
    get("Round/P0", Farm.PelkPathPoint).AnimationTriggers = { "switch:Other" }
    get("Other/Q", Farm.PelkPathPoint).AnimationTriggers = { "switch:Round" })");
  Run(3);
  EXPECT_NE(IsOn("Round"), IsOn("Other"));
}

// P1 lies 3 units away. P2 would need another stay of 1 s and 1 unit of walking after it, so 4.5 s
// leaves room for one arrival.
TEST_F(FarmersTest, APathWithoutAStartPointWandersFromWhereTheCharacterStands) {
  RunLua("path.StartPoint = nil; object('Round'):SetActive(true)");
  Run(4.5f);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("StartPoint is not set")));
  EXPECT_EQ(Arrivals(), "P1");
}

}  // namespace
}  // namespace Match3::Mainland
