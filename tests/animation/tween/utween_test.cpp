/*
 * Runs the tween operations through Lua and compares the places they pass and reach, mostly once
 * for each of the two backends. The backend is a setting of UTween as a whole, so BothBackendsTest
 * sets it before a test starts a tween. Where the backends differ, OnB chooses the expected
 * number. The tests at the end cover the switch between backends, the designer's preview helper
 * and the plain arithmetic of control points.
 */
#include "animation/tween/utween.h"

#include "animation/tween/flight_rules.h"
#include "animation/tween/tween_params.h"
#include "platform/base/format.h"
#include "platform/reflect/convert.h"
#include "tests/animation/tween/tween_fixture.h"

namespace Match3::Animation {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsAt;
using Testing::IsWithin;

using UTweenTest = Testing::TweenFixture;

class BothBackendsTest : public Testing::TweenFixture, public testing::WithParamInterface<int> {
 protected:
  BothBackendsTest() { UTween::SetTweenBackend(GetParam()); }

  bool OnB() const { return GetParam() == 1; }
  Vector3 Read(const std::string& expression) { return FromValue<Vector3>(RunLua("return " + expression)); }
};

INSTANTIATE_TEST_SUITE_P(, BothBackendsTest, testing::Values(0, 1),
                         [](const auto& info) { return info.param == 1 ? "B" : "A"; });

TEST_P(BothBackendsTest, OperationsPassTheirMiddleAndReachTheirEnd) {
  const std::string local = "t.LocalPosition", scale = "t.LocalScale", value = "Engine.Vector3(v, 0)",
                    alpha = "Engine.Vector3(s.Color.r, s.Color.a)";
  // Each takes a second. The default ease has made three quarters of the way by half time.
  const struct {
    // Operations that take no callback run done() in the row itself, so that one expected count of
    // calls fits the whole table.
    std::string call, watched;
    // The places are local, so a Move to world x 14 ends at 4. After a delay of 0.25, a third of
    // the 0.75 seconds is over by half time: 4 / 3. Two loops go there and back by default; with
    // type 2 they add up, 1 to 2 to 3. PathBezier passes at three quarters of its control's
    // height, like a cubic curve with both controls in one place. PlaneFly does so on B, but
    // passes at half the height on A, like a quadratic one.
    Vector3 middle, end;
  } cases[] = {
      {"Move(t, 14, 8, 0, 1, done)", local, {3, 6}, {4, 8}},
      {"LocalMove(t, 4, 0, 0, 0.75, done, 0.25, Linear)", local, {4.0f / 3}, {4}},
      {"LocalMoveWithLoop(t, 4, 0, 0, 0.5, done, -1, nil, 2)", local, {4}, {}},
      {"Scale(t, 5, 1, done)", scale, {4, 4, 4}, {5, 5, 5}},
      {"Scale(t, 3, 5, 1, 1, done, 0, Linear)", scale, {2, 3, 1}, {3, 5, 1}},
      {"ScaleWithLoop(t, 2, 0.5, done, 0, Linear, 2, 2)", scale, {2, 2, 2}, {3, 3, 3}},
      {"Rotate(t, 0, 0, 280, 1, true, done, 0, Linear)", "t.LocalEulerAngles", {0, 0, 320}, {0, 0, 280}},
      {"Rotate(t, 0, 0, 90, 1, false, done, 0, Linear)", "t.EulerAngles", {0, 0, 45}, {0, 0, 90}},
      {"Value(2, 10, 1, function(x) v = x end, done)", value, {8}, {10}},
      {"Value(function() return 4 end, function(x) v = x end, 8, 1, done, 0, Linear)", value, {6}, {8}},
      {"SettleStep2Booster(o, 10, 4, 14, 4, 1) done()", local, {3, 4}, {4, 4}},
      {"FadeSprite(s, 0, 1, 0, done)", alpha, {0, 0.25f}, {0, 0}},
      {"FadeAllChildSprite(t.Parent, 1, 1, Linear, 0, true, 0.5) done()", alpha, {1, 0.75f}, {1, 1}},
      {"PathBezier(t, 4, 0, 0, 2, 2, 0, 1, true, 0, Linear, done)", local, {2, 1.5f}, {4}},
      {"PlaneFly(t, 8, 0, 1, 0.5, 0.5, 10) done()", local, {4, OnB() ? 3.0f : 2.0f}, {8}},
      {"Value(0, 8, 1, function(x) v = x end, done, 0, Linear, Engine.AnimationCurve.Linear(0, 0.5, 1, 1))",
       value,
       {OnB() ? 6.0f : 4.0f},
       {8}},
  };
  for (const auto& [call, watched, middle, end] : cases) {
    SCOPED_TRACE(call);
    NewMover(R"("SpriteRenderer": { "Color": "#0000FF" })");
    RunLua("s = o:GetComponent(Engine.SpriteRenderer); UTween." + call);
    StepFrames(2, 0.25f);
    // For the Value row with a curve, B follows the curve, 0.75 * 8 = 6, while A goes evenly and
    // is at 4.
    EXPECT_THAT(Read(watched), IsWithin(1e-3f, middle));
    StepFrames(2, 0.25f);
    EXPECT_THAT(Read(watched), IsWithin(1e-3f, end));
    EXPECT_EQ(Number("calls"), 1);
  }
}

TEST_P(BothBackendsTest, DesignerPlaysEndWhereTheirTypeSays) {
  const std::string local = "t.LocalPosition", scale = "t.LocalScale";
  const std::string play = "StartTweenByParamsCollection(t, o, 14, 2)";
  const struct {
    std::string type, call, watched;
    // mTargetPos is not a world place even for Move, or the mover would end at x -10.
    // MoveInvaildSwap turns the effect by its direction: (0, -1) makes the way up a way to the
    // left, and (0, 1) lets ScaleX stretch y. The factor 3 shows in the sideways swap alone, 2 * 3
    // = 6.
    Vector3 end;
  } cases[] = {
      {"Bezier", play, local, {4, 2}},
      {"Bezier2Ctrl", "StartTweenByParamsCollection(t, o, 14, 2, 0, -1, true)", local, {14, 2}},
      {"BezierForWinStreak", play, local, {4, 2}},
      {"Move", play, local, {0, 3, 40}},
      {"LocalMove", play, local, {0, 3, 40}},
      {"move2Target", play, local, {4, 2}},
      {"ScaleVector", play, scale, {0, 3, 40}},
      {"Scale", play, scale, {2, 2, 2}},
      {"ScaleY", play, scale, {1, 2, 1}},
      {"LocalRotate", play, "t.LocalEulerAngles", {0, 3, 40}},
      {"ShakePosition", play, local, {}},
      {"MoveAnchorPosY", play, local, {0, 2}},
      {"LocalMove", "MoveInvaildSwap(t, o, 0, -1)", local, {-3, 0}},
      {"ScaleX", "MoveInvaildSwap(t, o, 0, 1, 3)", scale, {1, 2, 1}},
      {"ScaleX", "MoveInvaildSwap(t, o, 1, 0, 3)", scale, {6, 1, 1}},
      {"None", "PathSettleCoin(t, o, 14, 2, done)", local, {4, 2}},
  };
  for (const auto& [type, call, watched, end] : cases) {
    SCOPED_TRACE(type + " " + call);
    NewMover(Format(R"("RectTransform": {{}}, "TweenParamsCollection": {{ "mPlayType": "{0}", "mDuration": 1,
      "mDelay": 0.25, "mScale": 2, "mTargetPos": [0, 3, 40], "mCtrlStartOffset": [1, 1] }},
      "TweenParamsCollection#2": {{ "mPlayType": 99, "mDuration": 9 }})",
                    type));
    // 0.25 of delay and 1 of play. The 9 seconds of the second collection, whose play type is 99,
    // do not count.
    EXPECT_EQ(Number("UTween." + call), 1.25);
    StepFrames(5, 0.25f);
    EXPECT_THAT(Read(watched), IsWithin(1e-3f, end));
  }
  EXPECT_EQ(Number("UTween.StartTweenByParamsCollection(nil, o)"), 0);
  NewMover(R"("TweenParamsCollection": { "mPlayType": "LocalMove", "mDuration": 2 },
    "TweenParamsCollection#2": { "mPlayType": "ScaleX", "mDuration": 1 })");
  EXPECT_EQ(Number("UTween.StartTweenByParamsCollection(t, o)"), 2) << "when the longest ends";
}

TEST_P(BothBackendsTest, ScaleToParamPopsInsideTheDelayThatItForces) {
  NewMover(
      R"("TweenParamsCollection": { "mPlayType": "Scale2Param", "mDuration": 0.3, "mScale": 2, "mEase": "Linear" })");
  EXPECT_FLOAT_EQ(Number("UTween.StartTweenByParamsCollection(t, o)"), 0.4f);
  EXPECT_EQ(mover->GetComponent<TweenParamsCollection>()->mDelay, 0.1f);
  StepFrames(5, 0.05f);
  EXPECT_THAT(mover->LocalScale(), IsAt(1, 1, 1, 0.01f));
}

TEST_P(BothBackendsTest, ACallbackMayKillItsOwnTweenOrDestroyTheTarget) {
  NewMover();
  // The move's callback kills the rest at 0.25 seconds. A kill without a second argument completes
  // a tween, so the scale calls back long before its 9 seconds and destroys the object while the
  // first callback still runs.
  RunLua(R"(
    UTween.LocalMove(t, 4, 0, 0, 0.25, function() done() UTween.KillTweenOnTransform(t) end)
    UTween.Scale(t, 2, 9, function() done() Engine.Object.DestroyImmediate(o) end)
    UTween.PathBezier(t, 1, 1, 0, 0, 0, 0, 9, true))");
  StepFrames(2, 0.25f);
  EXPECT_EQ(Number("calls"), 2);
  EXPECT_FALSE(mover);
  RunLua("UTween.KillTweenOnTransform(t)");
  EXPECT_THAT(LuaErrorOf("UTween.Move(t, 0, 0, 0, 1)"), HasSubstr("destroyed"));
}

TEST_P(BothBackendsTest, OnlyBReadsAtTheCallAndAFlightsErrorIsLogged) {
  NewMover();
  RunLua(R"(
    v = 0
    UTween.Value(function() return v end, function(x) v = x end, 8, 1, nil, 0.5, Linear)
    UTween.PathBezier(t, 1, 1, 0, 0, 0, 0, 1, true, 0, Linear, function() error("too late") end)
    v = 4)");
  Step(1);
  // B took 0 as the start at the call and is half way to 8. A reads after the delay, when v is 4,
  // and is half way from there: 6.
  EXPECT_EQ(Number("v"), OnB() ? 4 : 6);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("too late")));
}

TEST_F(UTweenTest, ATweenBegunOnASurvivesAKillAfterTheSwitch) {
  NewMover();
  // A negative number selects A. The kill reaches just the tweens of the backend in use, and with
  // false it does not complete them: the scale stays 1 and its callback does not count.
  RunLua(R"(
    assert(UTween.TweenBackend == 1)
    UTween.SetTweenBackend(-1)
    UTween.LocalMove(t, 4, 0, 0, 1, done)
    UTween.TweenBackend = Match3.Animation.UTween.TweenBackendType.BackendB
    UTween.Scale(t, 2, 1, done)
    UTween.KillTweenOnTransform(t, false))");
  Step(1);
  EXPECT_THAT(mover->LocalPosition(), IsAt(4, 0));
  EXPECT_THAT(mover->LocalScale(), IsAt(1, 1, 1));
  EXPECT_EQ(Number("calls"), 1);
}

TEST_F(UTweenTest, ShortcutsChainOnEngineA) {
  NewMover();
  RunLua("Match3.Animation.TweenUtils.LocalMove(t, Engine.Vector3(4, 0), 1):SetEase(Linear):SetDelay(0.5)");
  Step(1);
  EXPECT_THAT(mover->LocalPosition(), IsAt(2, 0));
}

TEST_F(UTweenTest, AHelperIsPreviewedFromItsStartAndRecorded) {
  NewMover(R"("TweenParamsCollection": {},
    "TweenHelper": { "mPlayer": ".", "mStart": "/Parent", "mCtrl": "Ctrl", "mTarget": "Target", "mDuration": 1 },
    "children": [ { "name": "Ctrl", "Transform": { "LocalPosition": [2, 3] } },
                  { "name": "Target", "Transform": { "LocalPosition": [4, 0] } } ])");
  const Ref<TweenParamsCollection> record = mover->GetComponent<TweenParamsCollection>();
  record->InitData(*mover->GetComponent<TweenHelper>());
  EXPECT_THAT(record->mCtrlStartOffset, IsAt(2, 3));
  EXPECT_THAT(record->mCtrlTargetOffset, IsAt(-2, 3));
  EXPECT_EQ(record->mEase, Ease::Linear);
  // The control and target markers are children of the mover and go away with it. Show has to
  // bring the mover back to mStart before it reads them, or the curve would end elsewhere.
  mover->SetLocalPosition({50, 50, 0});
  mover->GetComponent<TweenHelper>()->Show();
  Step(0.5f);
  EXPECT_THAT(mover->LocalPosition(), IsAt(2, 2.25f));
}

TEST_F(UTweenTest, AScalePreviewBeginsAgainFromTheStartMarker) {
  NewMover(
      R"("TweenHelper": { "mPlayer": ".", "mStart": "/Parent", "mPlayType": "ScaleX", "mScale": 3, "mDuration": 1 })");
  for (int time = 0; time < 2; ++time) {
    // The first run leaves x at 3, so the second passes 2 at its middle only if Show sets the
    // scale back to 1.
    mover->GetComponent<TweenHelper>()->Show();
    Step(0.5f);
    EXPECT_THAT(mover->LocalScale(), IsAt(2, 1, 1));
    Step(1);
  }
}

TEST_F(UTweenTest, SharedMarkersGoBackToTheirRememberedPlacesOnce) {
  NewMover(R"("TweenHelper": {}, "children": [ { "name": "Start" } ])");
  // The zero vector does not replace the remembered (3, 4), and the second refresh does not apply
  // (9, 9). Start is a child of the control marker, so it has to be placed after it: (3, 4) - (2,
  // 3) = (1, 1).
  RunLua(R"(local helper, V = o:GetComponent(Match3.TweenHelper), Engine.Vector3
    Match3.TweenHelper._ctrl, Match3.TweenHelper._start = t, t:Find("Start")
    helper:SetCtrlPos(V(3, 4)) helper:SetCtrlPos(V()) helper:SetCtrlStartOffsetPosPos(V(2, 3)) helper:RefreshPositon()
    helper:SetCtrlPos(V(9, 9)) helper:RefreshPositon())");
  EXPECT_THAT(mover->Position(), IsAt(3, 4));
  EXPECT_THAT(mover->Find("Start")->Position(), IsAt(1, 1));
}

TEST(FlightRulesTest, PlaceTheirControlPoints) {
  // The control lies half way along and half the length to the side, upwards for both directions;
  // the factor -2 turns it over to 5 * -2. A way along z gets its midpoint.
  EXPECT_THAT(UTween::CalcCtrlPoint({}, {10, 0}, 0.5f, 0.5f), IsAt(5, 5));
  EXPECT_THAT(UTween::CalcCtrlPoint({10, 0}, {}, 0.5f, 0.5f), IsAt(5, 5));
  EXPECT_THAT(UTween::CalcCtrlPoint({}, {10, 0}, 0.5f, 0.5f, -2), IsAt(5, -10));
  EXPECT_THAT(UTween::CalcCtrlPoint({}, {0, 0, 4}, 0.5f, 0.5f), IsAt(0, 0, 2));
  EXPECT_THAT(UTween::CalcPathPoints({}, {2, 2}, {4, 0}, 2), ElementsAre(IsAt(2, 1), IsAt(4, 0)));
  EXPECT_THROW(UTween::CalcPathPoints({}, {}, {}, -1), OutOfRangeError);

  // DecorateAreaControl adds the offset to the start on the way up, and on the way down to the
  // target with x turned round: (4 - 1, -3 + 2). SpawnerControl does the reverse: (-1, 2) from the
  // start going down, (3 - 1, 2 + 2) going up.
  EXPECT_THAT(DecorateAreaControl({}, {4, 3}, {1, 2}), IsAt(1, 2));
  EXPECT_THAT(DecorateAreaControl({}, {4, -3}, {1, 2}), IsAt(3, -1));
  EXPECT_THAT(SpawnerControl({}, {3, -2}, {1, 2}), IsAt(-1, 2));
  EXPECT_THAT(SpawnerControl({}, {3, 2}, {1, 2}), IsAt(2, 4));
  EXPECT_THAT(SpawnerControl({}, {-3, 2}, {-1, 2}), IsAt(0, 4));
  EXPECT_THAT(WinStreakControls({}, {2, 5}), testing::Pair(IsAt(0, 5.4f), IsAt(0.6f, 8)));
  EXPECT_THAT(WinStreakControls({0, 5}, {0.5f, 0}), testing::Pair(IsAt(0.5f, 9), IsAt(0.5f, 5)));
}

}  // namespace
}  // namespace Match3::Animation
