/*
 * Runs the display both headless and in a real window on a virtual desktop, and compares what was
 * drawn and what input arrived. The fixture sets up one camera and a sprite with red above green,
 * so a pixel either side of the middle tells whether the picture is the right way up. Window tests
 * act on the desktop from outside and then run frames until the effect is seen, because events
 * arrive in their own time.
 */
#include "platform/input/display.h"

#include "platform/input/input.h"
#include "platform/input/input_types.h"
#include "platform/render/camera.h"
#include "platform/render/frame_stats.h"
#include "platform/render/gl/gl_context.h"
#include "platform/render/screen.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/application.h"
#include "tests/support/display/pixels.h"
#include "tests/support/display/virtual_display.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using namespace Testing;

class DisplayTest : public SceneTest {
 protected:
  DisplayTest() : SceneTest({RegisterInputTypes}) {
    Make<Camera>()->GetTransform().SetPosition({0, 0, -10});
    Make<SpriteRenderer>()->Sprite = SpriteOf({"RR", "GG"});
  }
};

TEST_F(DisplayTest, HeadlessFramesLeaveTheDriverAloneUntilAScreenshot) {
  // Drops any context left by earlier tests, so that Exists() below speaks only for the frames run
  // here.
  GlContext::Abandon();
  Display display({.width = 200, .height = 100, .headless = true});
  display.RunFrame();
  EXPECT_FALSE(GlContext::Exists());

  Display::SaveScreenshot(home.Path("shot.png"));
  const auto shot = Texture2D::Decode(home.Read("shot.png"));
  EXPECT_EQ(shot->Width(), 200);
  // Texture rows count from the bottom: 55 of 100 is just above the middle and so red.
  EXPECT_THAT(shot->GetPixel32(100, 55), IsColor(Color::Red()));
  EXPECT_THAT(shot->GetPixel32(100, 45), IsColor(Color::Green()));
}

TEST_F(DisplayTest, TheWindowDrawsResizesAndDeliversRealInput) {
  // The pictures then have to move from the off-screen context to the window's.
  const Screenshot before;
  // Declared before the display so that the desktop is there when the window opens and is
  // destroyed after it.
  const VirtualDisplay desk(400, 300);
  Display display({.title = "Test", .width = 400, .height = 300});
  std::string typed;
  // Gives up after 1000 frames instead of hanging. Typed text is gathered in each frame, since one
  // wait may spread it over several.
  const auto run_until = [&](const std::function<bool()>& done) {
    for (int frame = 0; frame < 1000; ++frame) {
      display.RunFrame();
      typed += Input::InputString();
      if (done()) return true;
    }
    return false;
  };
  display.RunFrame();
  EXPECT_EQ(FrameStats::Counts().Batches, 1);
  // Desktop rows count from the top, so here the red half has the smaller y.
  EXPECT_TRUE(run_until([&] { return desk.PixelAt(200, 140) == Color32::From(Color::Red()); }));
  EXPECT_THAT(desk.PixelAt(200, 160), IsColor(Color::Green()));

  desk.Do({"mousemove", "30", "20", "mousedown", "3"});
  ASSERT_TRUE(run_until([] { return Input::GetMouseButtonDown(1); }));
  // The position is the centre of the pixel with y turned upwards: 30 + 0.5, and 300 - 20 - 0.5 =
  // 279.5. The desktop's button 3 is button 1 here.
  EXPECT_EQ(Input::MousePosition(), (Vector3{30.5f, 279.5f, 0}));
  desk.Do({"mouseup", "3", "click", "4"});
  EXPECT_TRUE(run_until([] { return Input::MouseScrollDelta().y > 0; }));
  desk.Do({"key", "F5"});
  EXPECT_TRUE(run_until([] { return Input::GetKeyDown(KeyCode::F5); }));
  Input::StartTextEntry({10, 10, 1, 20});
  desk.Do({"key", "ctrl+1", "ctrl+KP_Add", "type", "Hi 5"});
  // The text has been gathered since the first frame, so this also proves that F5 and the two ctrl
  // combinations typed nothing.
  EXPECT_TRUE(run_until([&] { return typed == "Hi 5"; })) << typed;

  Clipboard::SetText("café");
  EXPECT_EQ(Clipboard::Text(), "café");
  desk.Do({"search", "--name", "^Test$", "windowsize", "320", "200"});
  EXPECT_TRUE(run_until([] { return Screen::Size() == Vector2{320, 200}; }));

  // The desktop takes the focus during a drag: the window hears neither of the release nor of the next press.
  for (const bool quick : {true, false}) {
    desk.Do({"search", "--name", "^Test$", "windowfocus", "mousemove", "30", "20", "mousedown", "1"});
    ASSERT_TRUE(run_until([] { return Input::GetMouseButton(0) && Application::IsFocused(); }));
    desk.Do({"mousemove", "390", "290", "search", "--maxdepth", "0", "", "windowfocus"});
    ASSERT_TRUE(run_until([] { return !Application::IsFocused(); }));
    desk.Do({"mouseup", "1"});
    EXPECT_TRUE(run_until([] { return Input::GetMouseButtonUp(0); }));
    desk.Do({"mousemove", "30", "20", quick ? "click" : "mousedown", "1"});
    EXPECT_TRUE(run_until([] { return Input::GetMouseButtonDown(0); }));
    // A quick click has already been let go in the frame that reports it down, while a plain press
    // is still held.
    EXPECT_NE(Input::GetMouseButton(0), quick);
  }
}

}  // namespace
}  // namespace Engine
