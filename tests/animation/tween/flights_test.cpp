/*
 * Flies the moving helpers in hand-made time steps and checks their durations, the places they
 * pass and their callbacks. Lua starts a flight and Step drives it; the Lua counter that done
 * raises tells how often a flight reported its end. The planes share the parameters set in
 * NewPlane, and the expected numbers follow from them, so a change there shifts the tests that use
 * it.
 */
#include "tests/animation/tween/tween_fixture.h"

namespace Match3::Animation {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsAt;

class FlightsTest : public Testing::TweenFixture {
 protected:
  // It takes two seconds for a distance of 8 or more, and bends by half the distance at the middle.
  void NewPlane() {
    NewMover(R"("PlaneFlyHelper": {})");
    RunLua(R"(plane = o:GetComponent(Match3.Animation.PlaneFlyHelper)
              plane:SetFlyParams(0.5, 0.5, 2, 0.1, 3, 8, 2, 0.8, done))");
  }
};

TEST_F(FlightsTest, APlaneStopsJustShortAndCallsBackOnce) {
  NewPlane();
  // The time is 2 seconds for 8 units, but not under 0.8. A later PlaneFly takes the place of the
  // earlier one, whose callback is lost.
  EXPECT_FLOAT_EQ(Number("plane:PlaneFly(0, 0)"), 0.8f);
  EXPECT_EQ(Number("plane:PlaneFly(4, 0)"), 1);
  EXPECT_EQ(Number("plane:PlaneFly(8, 0)"), 2);
  // The replay takes its time steps from the list, from index 1 counted from zero: 1 second is
  // half the flight, and 0.98 more makes 99 percent, where it ends at 8 * 0.99 = 7.92.
  RunLua("plane:SetReplayDtAndIndex({ 9, 1, 0.98 }, 1)");
  Step();
  EXPECT_THAT(mover->LocalPosition(), IsAt(4, 2));
  StepFrames(4);
  EXPECT_THAT(mover->LocalPosition(), IsAt(7.92f, 0.0792f));
  EXPECT_EQ(Number("calls"), 1);
  EXPECT_THAT(LuaErrorOf("plane:SetReplayDtAndIndex({}, -1)"), HasSubstr("negative"));
}

TEST_F(FlightsTest, APlaneBendsTheOtherWayAtTheBoardsEdge) {
  NewPlane();
  mover->SetLocalPosition({0, 16, 0});
  RunLua("plane:PlaneFly(8, 16)");
  Step(1);
  EXPECT_THAT(mover->LocalPosition(), IsAt(4, 14));
}

TEST_F(FlightsTest, ACruiseSlowsDownThenTurns) {
  NewPlane();
  RunLua("plane:PlaneFly(8, 0)");
  StepFrames(4, 0.25f);
  // From 0.5 to 0.1 curves a second, at (0.5 + 2.5) squared.
  EXPECT_NEAR(Number("plane:PlaneCruise(0, 8, function() calls = calls + 10 end)"), 2 + 0.4 / 9, 1e-4);
  // The slowing lasts 0.4 / 9 seconds, and until then the plane keeps to its old curve, away from
  // the new target.
  Step(0.02f);
  EXPECT_GT(mover->LocalPosition().x, 4);
  StepFrames(110, 0.02f);
  EXPECT_THAT(mover->LocalPosition(), IsAt(0, 8, 0, 0.25f));
  EXPECT_EQ(Number("calls"), 10);
}

TEST_F(FlightsTest, AFollowEndsAtTheLastPlaceOfItsTargetAndMayDestroyThePlane) {
  NewPlane();
  EXPECT_EQ(Number(R"((function()
    prey = Engine.SceneObject("Prey")
    return plane:PlaneCruiseFollow(prey.Transform, function() at = t.LocalPosition Engine.Object.DestroyImmediate(o) end)
  end)())"),
            0.5);
  RunLua("prey.Transform.LocalPosition = Engine.Vector3(3, 5)");
  Step(0.25f);
  // The target goes away in mid flight, so its last place (3, 5) has to be remembered.
  RunLua("Engine.Object.DestroyImmediate(prey)");
  StepFrames(2, 0.25f);
  EXPECT_EQ(Number("at.x * at.y"), 15);
}

TEST_F(FlightsTest, ARocketTurnsEverHarderAndArrives) {
  NewMover(R"("FireworkFly": {}, "children": [ { "name": "Body", "children": [
    { "name": "Picture" }, { "name": "Ground", "children": [ { "name": "Shadow" } ] } ] } ])");
  RunLua(R"(rocket = o:GetComponent(Match3.FireworkFly)
            rocket:SetParames(20, 0, 20, 0.3, 15, 0.41, 1, 3, 8, 10, 20, 10, 5, 0.2, done)
            rocket:StartFly())");
  Step(0.41f);
  // 20 degrees a second over 0.3 of the 0.41 seconds makes 6; the next 0.04 seconds add 9.6.
  EXPECT_NEAR(mover->EulerAngles().z, 360 - 20 * 0.3, 0.01);
  EXPECT_THAT(mover->Position() - mover->Find("Body/Ground/Shadow")->Position(), IsAt(0, 0.04f));
  Step(0.04f);
  EXPECT_NEAR(mover->EulerAngles().z, 354 - 3.3 - 6.3, 0.01);
  Step(5);
  EXPECT_THAT(mover->LocalPosition(), IsAt(20, 0, 0, 0.2f));
  EXPECT_EQ(Number("calls"), 1);

  // With the default values its steps are longer than its reach.
  RunLua(R"(calls = 0
            t.LocalPosition = Engine.Vector3()
            rocket:SetParames(10, 0, 20, 0.3, 15, 0.4, 5, 3, 8, 30, 20, 30, 5, 0.1, done)
            rocket:StartFly())");
  // The rocket must still land on the target and call back once, not circle round it.
  Step(7);
  EXPECT_THAT(mover->LocalPosition(), IsAt(10, 0));
  EXPECT_EQ(Number("calls"), 1);

  NewMover(R"("FireworkFly": {})");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("The rocket 'Mover' has no shadow")));
}

TEST_F(FlightsTest, SmallMoversHideTheirFirstChild) {
  NewMover(R"("TranslateTo": { "TargetPosition": [0, 3], "Speed": 2 }, "children": [ { "name": "Picture" } ])");
  // Two steps at speed 2 could go 4, but the mover stops at 3. The child is hidden by the next
  // frame.
  StepFrames(2, 1);
  EXPECT_THAT(mover->LocalPosition(), IsAt(0, 3));
  Step();
  EXPECT_FALSE(Find("Parent/Mover/Picture")->ActiveSelf());

  NewMover(R"("ActiveRange": { "YTop": 2, "XLeft": -1 }, "children": [ { "name": "Picture" } ])");
  Step();
  EXPECT_TRUE(Find("Parent/Mover/Picture")->ActiveSelf());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ActiveRange Update XLeft=-1 0")));
  mover->SetLocalPosition({0, 3, 0});
  Step();
  EXPECT_FALSE(Find("Parent/Mover/Picture")->ActiveSelf());
  TakeErrors();
}

}  // namespace
}  // namespace Match3::Animation
