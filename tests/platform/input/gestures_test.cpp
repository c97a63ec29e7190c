/*
 * Feeds fingers and mouse clicks into the input system and checks which gesture events each frame
 * raises, and in what order. The fixture subscribes to each member of GestureType and writes the
 * names into one string, which Frame() hands over and clears. The latest gesture of each type is
 * kept as well, for tests that look at its figures. Helpers land, move and lift a pair of fingers,
 * so expectations show only what is particular to a test.
 */
#include "platform/input/gestures.h"

#include <map>

#include "platform/input/input_types.h"
#include "platform/render/physics/collider_2d.h"
#include "platform/scene/time.h"
#include "tests/support/display/injected_input.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using namespace Testing;

constexpr Vector2 kCentre{640, 360};

class GestureTest : public SceneTest {
 protected:
  GestureTest() : SceneTest({RegisterInputTypes}) {
    Make<Camera>();
    for (const EnumNames::Member& member : NamesOf(GestureType{}).Members()) {
      Gestures::On(static_cast<GestureType>(member.value)).Add([this, member](std::shared_ptr<Gesture> gesture) {
        heard_.append(heard_.empty() ? "" : " ").append(member.name);
        // The handler can be called with a null gesture, so only the name is sure to be recorded.
        if (gesture) last[gesture->Type] = *gesture;
      });
    }
    // Takes the one-time ready event out of the way, so that no test has to expect it.
    EXPECT_EQ(Frame(), "GestureIsReady");
  }

  // The events of one frame.
  std::string Frame(float seconds = kFrame) {
    Step(seconds);
    return std::exchange(heard_, "");
  }

  // Lands 100 pixels apart. The second finger cancels what the first had begun before the pair
  // starts.
  void LandPair() {
    Finger::Press(0, kCentre - Vector2{50, 0});
    Finger::Press(1, kCentre + Vector2{50, 0});
    EXPECT_EQ(Frame(), "TouchStart TouchStart Cancel TouchStart2Fingers");
  }

  // Without the events that come in every frame for what is down.
  std::string MovePair(Vector2 middle, Vector2 half) {
    Finger::MoveTo(0, middle - half);
    Finger::MoveTo(1, middle + half);
    // Cuts by length and does not look at what it cuts, so it suits only frames in which both
    // fingers stay down. What is left begins with a space.
    return Frame().substr(std::string_view("TouchDown TouchDown TouchDown2Fingers").size());
  }

  // The positions should be those of the last MovePair, or the lift is a movement too.
  std::string LiftPair(Vector2 middle = kCentre, Vector2 half = {50, 0}) {
    Finger::Release(0, middle - half);
    Finger::Release(1, middle + half);
    return Frame();
  }

  std::map<GestureType, Gesture> last;

 private:
  std::string heard_;
};

TEST_F(GestureTest, EveryTapIsSimpleAndAQuickSecondOneIsAlsoDouble) {
  // The second tap is double, being soon after the first and 10 pixels away. The third is not,
  // because a double tap uses up both of its taps. The fourth comes too late and the fifth lands
  // 190 pixels away.
  const struct {
    float pause;
    Vector2 position;
    bool is_double;
  } taps[] = {{0, {100, 100}, false},
              {0.2f, {110, 100}, true},
              {0.1f, {110, 100}, false},
              {0.5f, {110, 100}, false},
              {0.1f, {300, 100}, false}};
  for (const auto& [pause, position, is_double] : taps) {
    Frame(pause);
    Mouse::Click(position);
    EXPECT_EQ(Frame(), is_double ? "TouchStart SimpleTap DoubleTap TouchUp" : "TouchStart SimpleTap TouchUp");
  }
  // The other mouse button makes no gestures.
  Mouse::Click(kCentre, 1);
  EXPECT_EQ(Frame(), "");
}

TEST_F(GestureTest, ASlowFrameMakesNoLongTap) {
  // The two-second frame below then counts as a third of a second, too short for a long tap.
  // Without the cap, a stall would turn a tap into a hold.
  Time::SetMaximumDeltaTime(1.0f / 3);
  Finger::Press(0, kCentre);
  Frame();
  Finger::Release(0, kCentre);
  EXPECT_EQ(Frame(2), "TouchDown SimpleTap TouchUp");
}

TEST_F(GestureTest, ALongTapToleratesJitterAndMayTurnIntoASwipe) {
  Finger::Press(0, {100, 100});
  EXPECT_EQ(Frame(), "TouchStart");
  Finger::MoveTo(0, {110, 100});
  // The 10 pixels of jitter start no swipe, and 0.7 seconds is not yet long enough.
  EXPECT_EQ(Frame(0.7f), "TouchDown");
  EXPECT_EQ(Frame(0.2f), "TouchDown LongTapStart");
  EXPECT_EQ(Frame(), "TouchDown LongTap");
  Finger::MoveTo(0, {70, 140});
  EXPECT_EQ(Frame(), "TouchDown LongTapEnd SwipeStart");
  Finger::Release(0, {70, 140});
  EXPECT_EQ(Frame(), "TouchDown Swipe SwipeEnd TouchUp");
  EXPECT_EQ(last[GestureType::SwipeEnd].Swipe, SwipeDirection::UpLeft);
  // Measured from where the finger landed: 30 left and 40 up make 50. From the jittered position
  // it would be about 57.
  EXPECT_EQ(last[GestureType::SwipeEnd].SwipeLength, 50);
}

TEST_F(GestureTest, MovingFromAColliderIsADragWhichASecondFingerCancels) {
  const Ref<SceneObject> piece = Make<BoxCollider2D>()->GetObject();
  Finger::Press(0, kCentre);
  Frame();
  Finger::MoveTo(0, kCentre + Vector2{100, 0});
  EXPECT_EQ(Frame(), "TouchDown DragStart");
  Finger::MoveTo(0, kCentre + Vector2{130, 0});
  EXPECT_EQ(Frame(), "TouchDown Drag");
  EXPECT_EQ(last[GestureType::Drag].PickedObject, piece);
  // The movement since the last frame, 130 - 100, not since the press.
  EXPECT_EQ(last[GestureType::Drag].DeltaPosition, (Vector2{30, 0}));
  Finger::Press(1, {10, 10});
  // The drag is closed with its own end event before the pair takes over, so listeners are not
  // left in the middle of one.
  EXPECT_EQ(Frame(), "TouchStart DragEnd Cancel TouchStart2Fingers TouchDown");
  Finger::Press(2, {20, 20});
  EXPECT_EQ(Frame(), "TouchStart Cancel2Fingers TouchDown TouchDown");
}

TEST_F(GestureTest, APairTapsAndHoldsWithoutItsFingersTapping) {
  LandPair();
  EXPECT_EQ(LiftPair(), "TouchDown TouchDown2Fingers SimpleTap2Fingers TouchUp2Fingers TouchUp TouchDown TouchUp");
  LandPair();
  EXPECT_THAT(LiftPair(), testing::HasSubstr("DoubleTap2Fingers"));
  LandPair();
  EXPECT_THAT(Frame(1), testing::EndsWith("LongTapStart2Fingers"));
  // A pair held long enough ends as a long tap, and its lift is no tap.
  EXPECT_THAT(LiftPair(), testing::HasSubstr("LongTap2Fingers LongTapEnd2Fingers TouchUp2Fingers"));
}

TEST_F(GestureTest, APairPinchesTwistsAndSwipes) {
  LandPair();
  // The spread goes from 100 to 110, too little to count as a pinch.
  EXPECT_EQ(MovePair(kCentre, {55, 0}), "");
  EXPECT_EQ(MovePair(kCentre, {80, 0}), " Pinch PinchOut");
  // The spread is now 160. The first pinch reports the whole change since landing, including the
  // 10 held back before.
  EXPECT_EQ(last[GestureType::Pinch].DeltaPinch, 60);
  // Once a pinch is under way, a change of only 10 pixels is reported.
  EXPECT_EQ(MovePair(kCentre, {75, 0}), " Pinch PinchIn");
  // A quarter turn at the same spread of 150, so there is no pinch in this frame.
  EXPECT_EQ(MovePair(kCentre, {0, 75}), " Twist");
  EXPECT_FLOAT_EQ(last[GestureType::Twist].TwistAngle, 90);
  EXPECT_EQ(last[GestureType::Twist].TouchCount, 2);
  Gestures::SetEnableTwist(false);
  // The pair also turns back by a quarter here, which stays silent with twisting off, while the
  // moved middle starts a swipe.
  EXPECT_EQ(MovePair({100, 100}, {75, 0}), " SwipeStart2Fingers");
  EXPECT_THAT(LiftPair({100, 100}, {75, 0}),
              testing::HasSubstr("Swipe2Fingers PinchEnd TwistEnd SwipeEnd2Fingers TouchUp2Fingers"));
}

TEST_F(GestureTest, APairOnOneColliderDragsUnlessPairsAreOff) {
  // Large enough to lie under both fingers, which makes moving the pair a drag instead of a swipe.
  Make<BoxCollider2D>()->Size = {4, 4};
  LandPair();
  EXPECT_EQ(MovePair({100, 100}, {50, 0}), " DragStart2Fingers");
  EXPECT_THAT(LiftPair({100, 100}), testing::HasSubstr("Drag2Fingers DragEnd2Fingers"));
  Gestures::SetEnable2FingersGesture(false);
  Finger::Press(0, kCentre);
  Finger::Press(1, kCentre);
  // With pairs off, the second finger no longer cancels the first.
  EXPECT_EQ(Frame(), "TouchStart TouchStart");
}

TEST_F(GestureTest, TheUiKeepsItsFingersUnlessCompatibilityIsOff) {
  const Ref<SceneObject> button = SceneObject::Create();
  // The probe answers with the button for any position, so every touch is over the UI.
  Gestures::SetUIProbe([button](Vector2) { return button; });
  Mouse::Press(kCentre);
  EXPECT_EQ(Frame(), "OverUIElement");
  Mouse::Release(kCentre);
  EXPECT_EQ(Frame(), "OverUIElement UIElementTouchUp");
  Gestures::SetUICompatibility(false);
  Mouse::Click(kCentre);
  EXPECT_EQ(Frame(), "TouchStart SimpleTap TouchUp");
  // With compatibility off, the UI no longer swallows the touch but is still named in the gesture.
  EXPECT_EQ(last[GestureType::SimpleTap].PickedUIElement, button);
}

}  // namespace
}  // namespace Engine
