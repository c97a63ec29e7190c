/*
 * Checks tweens by stepping time in known amounts and comparing the values they write with numbers
 * worked out by hand. The fixture's tweens act on one Transform, whose x is read after each step,
 * while callbacks append words to a shared list that shows which ran and in what order. Tests that
 * need scripts run Lua against the same engine, and one builds its tweens from scene text. The
 * easing functions are checked on their own, without a scene.
 */
#include <cmath>

#include "platform/motion/tween/designer_tween.h"
#include "platform/scene/time.h"
#include "tests/platform/motion/motion_test.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsAt;

class TweenTest : public Testing::MotionTest {
 protected:
  // Linear easing keeps the expected values simple: x moves by equal amounts in equal times. The
  // start is wherever the mover stands when the tween begins.
  Tween MoveRight(float x, float seconds) { return a.LocalMove(mover, {x, 0, 0}, seconds).SetEase(Ease::Linear); }
  float X() const { return mover->LocalPosition().x; }
  std::vector<float> Trace(int frames, float seconds) {
    std::vector<float> trace;
    for (; frames > 0; --frames) {
      Step(seconds);
      trace.push_back(X());
    }
    return trace;
  }
  Action<> Note(std::string text) {
    return [this, text] { notes.push_back(text); };
  }

  TweenEngine& a = TweenEngine::A();
  Ref<Transform> mover = NewTransform();
  std::vector<std::string> notes;
};

TEST(EaseTest, MatchesTheClosedForms) {
  // In, Out and InOut at 0.3, worked out by hand for each family in the order of the enumeration.
  const float expected[] = {0.108993f,  0.453990f, 0.206107f,  0.09f,     0.51f,     0.18f,      0.027f,   0.657f,
                            0.108f,     0.0081f,   0.7599f,    0.0648f,   0.00243f,  0.83193f,   0.03888f, 0.0078125f,
                            0.875f,     0.03125f,  0.046061f,  0.714143f, 0.1f,      -0.003906f, 0.875f,   -0.015625f,
                            -0.080200f, 0.907132f, -0.014514f, 0.069375f, 0.680625f, 0.045f};
  // The cast relies on the order of the enumeration: values 2 to 31 are ten families of In, Out
  // and InOut. For instance 3, 4 and 5 in the table are 0.3 * 0.3 = 0.09, 1 - 0.7 * 0.7 = 0.51 and
  // 2 * 0.09 = 0.18.
  for (int i = 0; i < 30; ++i) {
    const auto ease = static_cast<Ease>(i + 2);
    EXPECT_NEAR(EvaluateEase(ease, 0.3f), expected[i], 1e-5) << EnumName(ease);
    // Each InOut curve is symmetric about its middle, so its value at 0.7 follows from the one at
    // 0.3.
    if (i % 3 == 2) EXPECT_NEAR(EvaluateEase(ease, 0.7f), 1 - expected[i], 1e-5) << EnumName(ease);
  }
  EXPECT_NEAR(EvaluateEase(Ease::Flash, 0.4f), 0.8f, 1e-5);
}

TEST_F(TweenTest, ReadsItsStartAfterTheDelayAndEasesOutByDefault) {
  a.LocalMove(mover, {10, 0, 0}, 1).SetDelay(0.5f).OnComplete(Note("done"));
  Step(0.25f);
  // The mover is shifted during the delay, so the tween must start from 2 and not from 0. The
  // delay ends with the second frame of the trace, and the third gives 2 + 8 * (1 - 0.875 * 0.875)
  // = 3.875.
  mover->SetLocalPosition({2, 0, 0});
  EXPECT_THAT(Trace(5, 0.125f), ElementsAre(2, 2, 3.875f, 5.5f, 6.875f));
  Step(1);
  EXPECT_EQ(X(), 10);
  EXPECT_THAT(notes, ElementsAre("done"));
  EXPECT_EQ(a.ActiveCount(), 0);
}

TEST_F(TweenTest, LoopsCompleteOnceAfterTheLast) {
  // Steps of 0.75 fall at 0.75, 1.5 and 2.25 seconds. At 1.5 the second loop is half done: Restart
  // and Yoyo are at 2, from opposite sides, and Incremental is at 4 + 2 = 6. The third step
  // overshoots and must land on the end value.
  const std::pair<LoopType, std::vector<float>> cases[] = {
      {LoopType::Restart, {3, 2, 4}}, {LoopType::Yoyo, {3, 2, 0}}, {LoopType::Incremental, {3, 6, 8}}};
  for (const auto& [type, trace] : cases) {
    mover->SetLocalPosition({});
    MoveRight(4, 1).SetLoops(2, type).OnComplete(Note("done"));
    EXPECT_EQ(Trace(3, 0.75f), trace) << EnumName(type);
  }
  EXPECT_EQ(notes.size(), 3u);
}

TEST_F(TweenTest, OnlyUnscaledTweensRunWhileTimeStands) {
  Time::SetTimeScale(0);
  MoveRight(4, 1);
  a.Scale(mover, 3, 1).SetUnscaled();
  Step(1);
  EXPECT_EQ(X(), 0);
  EXPECT_THAT(mover->LocalScale(), IsAt(3, 3, 3));
}

TEST_F(TweenTest, AKillReachesOnlyItsOwnEngine) {
  MoveRight(4, 1).OnComplete(Note("a"));
  const Tween other = TweenEngine::B().Scale(mover, 2, 1).SetId("pop").OnComplete(Note("b"));
  EXPECT_EQ(a.KillId("pop"), 0);
  // True completes the tween before it dies, so x jumps to 4 and "a" is noted. The tween of the
  // other engine has the same target and must go on; its own kill does not complete it, so "b" is
  // never noted.
  EXPECT_EQ(a.KillTarget(mover, true), 1);
  EXPECT_EQ(X(), 4);
  EXPECT_TRUE(other.IsPlaying());
  EXPECT_EQ(TweenEngine::B().KillId("pop"), 1);
  Step(1);
  EXPECT_THAT(notes, ElementsAre("a"));
}

TEST_F(TweenTest, RewindsPausedAndRestartsFromTheSameValue) {
  // Without SetAutoKill(false) the finished tween would be gone and could not be rewound.
  const Tween tween = MoveRight(4, 1).SetDelay(0.5f).SetAutoKill(false);
  Step(2);
  EXPECT_TRUE(tween.IsComplete());
  tween.Rewind();
  EXPECT_THAT(Trace(1, 1), ElementsAre(0));
  tween.Restart();
  // A restart goes through the delay again, which takes up the first of these frames.
  EXPECT_THAT(Trace(3, 0.5f), ElementsAre(0, 2, 4));
  tween.PlayBackwards();
  EXPECT_THAT(Trace(3, 0.5f), ElementsAre(2, 0, 0));
  EXPECT_FALSE(tween.IsPlaying());
}

TEST_F(TweenTest, SequenceChainsJoinsNestsAndCallsInOrder) {
  const Sequence inner = a.NewSequence().AppendCallback(Note("inner")).Append(MoveRight(0, 1));
  // One round lasts 2.5 seconds: the move to 4 with the scale beside it, the interval from 1 to
  // 1.5, then inner, which moves back to 0. The ten frames cover two rounds. The frame from 1 to
  // 1.5 passes both gap and inner, and they must run by time although gap was added last.
  a.NewSequence()
      .Append(MoveRight(4, 1))
      .Join(a.Scale(mover, 2, 0.5f).OnComplete(Note("joined")))
      .AppendInterval(0.5f)
      .Append(inner)
      .InsertCallback(1.25f, Note("gap"))
      .SetLoops(2)
      .OnComplete(Note("done"));
  EXPECT_THAT(Trace(10, 0.5f), ElementsAre(2, 4, 4, 2, 0, 2, 4, 4, 2, 0));
  EXPECT_THAT(notes, ElementsAre("joined", "gap", "inner", "joined", "gap", "inner", "done"));
  EXPECT_EQ(a.ActiveCount(), 0);

  const Sequence loop = a.NewSequence();
  // The sequence to be appended already holds loop, so accepting it would close a circle.
  EXPECT_THROW(loop.Append(a.NewSequence().Append(loop)), InvalidOperationError);
  EXPECT_THAT(LuaErrorOf("local A = Engine.TweenEngine.A local s = A:NewSequence() "
                         "for _ = 1, 1000 do s = A:NewSequence():Append(s) end"),
              testing::HasSubstr("nested too deeply"));
}

TEST_F(TweenTest, PathsGoAtEvenSpeedAndShakesEndWhereTheyBegan) {
  // The path is 1 + 3 = 4 long, so half the time leads 2 along it, to (1, 1). Equal time for each
  // leg would give (1, 0).
  a.Path(mover, {{1, 0, 0}, {1, 3, 0}}, 1, PathType::Linear, true).SetEase(Ease::Linear);
  Step(0.5f);
  EXPECT_THAT(mover->LocalPosition(), IsAt(1, 1));
  Step(0.5f);
  // The points are the end and then the two controls. From (1, 3) the middle is ((1 + 3 + 15 + 5)
  // / 8, (3 + 21 + 21 + 3) / 8) = (3, 6).
  a.Path(mover, {{5, 3, 0}, {1, 7, 0}, {5, 7, 0}}, 1, PathType::CubicBezier, false).SetEase(Ease::Linear);
  Step(0.5f);
  EXPECT_THAT(mover->Position(), IsAt(3, 6));
  Step(0.5f);
  a.Shake(mover, 1, {2, 2, 0});
  Step(0.1f);
  EXPECT_NEAR(Vector3::Distance(mover->Position(), {5, 3, 0}), 2, 1e-3);
  Step(1);
  EXPECT_THAT(mover->Position(), IsAt(5, 3));
}

TEST_F(TweenTest, RotatesTheShorterWay) {
  mover->SetLocalEulerAngles({0, 0, 10});
  // From 10 to 330 the shorter way is 40 degrees back, and half of it ends at -10, which reads as
  // 350.
  a.LocalRotate(mover, Vector3{0, 0, 330}, 1).SetEase(Ease::Linear);
  Step(0.5f);
  EXPECT_THAT(mover->LocalEulerAngles(), IsAt(0, 0, 350));
}

TEST_F(TweenTest, CallbacksMayDoAnythingAndHandlesOutliveTheirTweens) {
  // Callbacks here kill their own tween, destroy another's target, throw, and kill all tweens from
  // within a sequence. The orphan must not report completion, and the killed sequence must not
  // reach its second callback. The tween made after KillAll at 0.5 seconds must live on: the four
  // frames left take it to 7.
  RunLua(R"(
    local A, doomed = Engine.TweenEngine.A, Engine.SceneObject("Doomed")
    log = {}
    orphan = A:Scale(doomed.Transform, 2, 5):OnComplete(function() log[#log + 1] = "orphan" end)
    own = A:Between(0, 1, 5, function() own:Kill(true) Engine.Object.DestroyImmediate(doomed) end)
    A:Between(0, 1, 5, function() error("broken setter") end)
    sequence = A:NewSequence():SetId("all"):AppendInterval(0.5):AppendCallback(function()
      A:KillAll()
      A:Between(0, 7, 1, function(value) log[1] = value end):SetEase(Engine.Ease.Linear)
    end):AppendCallback(function() log[2] = "after the kill" end))");
  StepFrames(6, 0.25f);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken setter")));
  EXPECT_EQ(RunLua("return #log == 1 and log[1]"), Value(7.0));
  // Calls on the handle of a dead tween do nothing, and the chain still returns a handle.
  EXPECT_EQ(RunLua("return orphan:SetDelay(1):Play():IsActive() or own:IsActive() or sequence:IsActive()"),
            Value(false));
}

TEST_F(TweenTest, KillingLetsGoOfCallbacksAtOnce) {
  const auto held = std::make_shared<int>();
  // Three callbacks hold copies of the pointer. No step follows the kill, so a release put off
  // until the next update would leave the count above 1.
  a.NewSequence().Append(a.Between(0, 1, 1, [held](float) {})).AppendCallback([held] {}).OnComplete([held] {});
  a.KillAll();
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(TweenTest, DesignerTweensComeFromSceneFiles) {
  LoadSceneText(R"({ "objects": [ { "name": "Finger", "Transform": { "LocalPosition": [1, 0] },
    "TweenPath": { "Waypoints": [[2, 0]], "Relative": true, "Ease": "Custom", "Curve": [[0, 0, 2, 2], [0.5, 1, 2, 2]],
                   "AutoPlay": false, "OnComplete": [ { "target": ".", "call": "SetActive", "with": false } ] },
    "TweenAnimation": { "Kind": "Scale", "EndValue": [2, 2, 2] } } ] })");
  mover = Find("Finger")->GetTransform();
  Step(1);
  EXPECT_THAT(mover->LocalScale(), IsAt(2, 2, 2));
  // The path waits for Play because AutoPlay is false. The curve climbs with slope 2, so at 0.25
  // it stands at 0.5, and x is 1 + 0.5 * 2 = 2.
  mover->GetComponent<TweenPath>()->Play();
  Step(0.25f);
  EXPECT_NEAR(X(), 2, 1e-4);
  Step(1);
  EXPECT_FALSE(mover->GetObject().ActiveSelf());
}

TEST_F(TweenTest, CallbacksTellOfTheStartEachStepAndAForcedEnd) {
  RunLua(R"(
    sprite, heard = Engine.SceneObject():AddComponent(Engine.SpriteRenderer), ""
    local function say(word) return function() heard = heard .. word end end
    tint = Engine.TweenEngine.A:Tint(sprite, Engine.Color(0, 1, 1, 1), 1):SetEase("Linear"):SetDelay(0.3)
    tint:OnStart(say "start "):OnUpdate(say "step "):OnComplete(say "end"))");
  // The first frame ends within the delay and calls nothing. The second and third reach 0.2 and
  // 0.45 seconds, so red has gone from 1 to 0.55. Complete then adds a last step before the end.
  StepFrames(3, 0.25f);
  EXPECT_NEAR(RunLua("return tint:Elapsed()").AsNumber(), 0.45, 1e-5);
  EXPECT_NEAR(RunLua("return sprite.Color.r").AsNumber(), 0.55, 1e-5);
  EXPECT_EQ(RunLua("tint:Complete() return sprite.Color.r == 0 and heard"), Value("start step step step end"));
}

}  // namespace
}  // namespace Engine
