/*
 * Checks how queued mouse, keyboard and touch events turn into the state that Input shows for a
 * frame. The injected events wait until Step() runs a frame, and the one-frame flags last only
 * until the next. Several events between two frames must therefore be merged without losing a
 * press, a movement or text.
 */
#include "platform/input/input_types.h"
#include "tests/support/display/injected_input.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using namespace Testing;

class InputTest : public SceneTest {
 protected:
  InputTest() : SceneTest({RegisterInputTypes}) {}
};

TEST_F(InputTest, AClickWithinOneFrameIsNotLost) {
  Mouse::Click({3, 4}, 1);
  EXPECT_FALSE(Input::GetMouseButtonDown(1));
  Step();
  // Press and release fell between two frames, so both flags are set together and the button does
  // not count as held.
  EXPECT_TRUE(Input::GetMouseButtonDown(1) && Input::GetMouseButtonUp(1) && !Input::GetMouseButton(1));
  EXPECT_EQ(Input::MousePosition(), (Vector3{3, 4, 0}));
  Step();
  EXPECT_FALSE(Input::GetMouseButtonDown(1) || Input::GetMouseButtonUp(1));
  EXPECT_THROW(Input::GetMouseButton(3), OutOfRangeError);
}

TEST_F(InputTest, ARepeatingKeyGoesDownOnceAndEventsRememberTheirModifiers) {
  Keyboard::Press(KeyCode::Escape);
  Step();
  EXPECT_TRUE(RunLua("return Engine.Input.GetKeyDown(Engine.KeyCode.Escape)").AsBool());
  // A second press with no release is how a held key repeats: it is an event, but the key does not
  // go down again.
  Keyboard::Press(KeyCode::Escape);
  Keyboard::Hit(KeyCode::C, {KeyCode::LeftControl});
  Step();
  EXPECT_TRUE(Input::GetKey(KeyCode::Escape) && !Input::GetKeyDown(KeyCode::Escape));
  // The repeated Escape, then control down, C down, C up and control up. Index 2 is thus C with
  // control held.
  ASSERT_EQ(Input::Events().size(), 5u);
  EXPECT_FALSE(Input::Events()[0].control);
  EXPECT_TRUE(Input::Events()[2].control);
}

TEST_F(InputTest, CommittedTextEndsTheComposition) {
  Keyboard::Compose("ni");
  // Two frames, to show that a composition lasts until it is changed or committed, unlike
  // InputString.
  StepFrames(2);
  EXPECT_EQ(Input::CompositionString(), "ni");
  Keyboard::Type("你");
  Step();
  EXPECT_EQ(Input::InputString(), "你");
  EXPECT_EQ(Input::CompositionString(), "");
}

TEST_F(InputTest, TouchesPassThroughTheirPhasesAndTheFirstIsTheMouse) {
  Finger::Press(4, {10, 10});
  Finger::Press(7, {50, 50});
  Step();
  // Touches are indexed by order of landing, not by finger number: index 1 is finger 7.
  EXPECT_EQ(Input::GetTouch(1).Phase, TouchPhase::Began);
  EXPECT_TRUE(Input::GetMouseButtonDown(0));
  Finger::MoveTo(4, {12, 10});
  Finger::MoveTo(4, {15, 10});
  Finger::Release(7, {50, 50});
  Step();
  // Both moves of the frame add up: 10 to 12 to 15.
  EXPECT_EQ(Input::GetTouch(0).DeltaPosition, (Vector2{5, 0}));
  // A lifted touch stays listed for the frame in which it ends.
  EXPECT_EQ(Input::GetTouch(1).Phase, TouchPhase::Ended);
  EXPECT_TRUE(Input::GetMouseButton(0));
  EXPECT_EQ(Input::MousePosition().x, 15);

  Input::SetMultiTouchEnabled(false);
  Finger::Press(7, {50, 50});
  Finger::MoveTo(7, {60, 50});
  Step();
  // Finger 4 is still down from before, so the new finger is ignored entirely and leaves no
  // events.
  EXPECT_EQ(Input::TouchCount(), 1);
  EXPECT_EQ(Input::GetTouch(0).Phase, TouchPhase::Stationary);
  EXPECT_TRUE(Input::Events().empty());
}

}  // namespace
}  // namespace Engine
