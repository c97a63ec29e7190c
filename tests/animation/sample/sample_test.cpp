/*
 * Plays the animation sample from its Lua script and checks where the moving objects come to rest.
 * The script is opened on a canvas and a world object, runs by itself for a number of frames, and
 * is then sent back through its buttons. Positions are read from the objects under World/stage.
 */
#include "animation/tween/tween_types.h"
#include "farm/farm_types.h"
#include "platform/render/screen.h"
#include "platform/scene/content.h"
#include "tests/support/display/injected_input.h"
#include "tests/support/display/pixels.h"
#include "tests/support/scene/near.h"
#include "tests/support/scene/scene_test.h"

namespace {

using namespace Engine;
using Testing::IsAt;

class AnimationSampleTest : public Testing::SceneTest {
 protected:
  AnimationSampleTest()
      : SceneTest({Match3::Animation::RegisterAnimationTweenTypes, Match3::Mainland::RegisterFarmTypes}) {}

  // The control's position on the canvas serves directly as the mouse position. The two frames let
  // the click arrive before the next one.
  void Press(const std::string& control) {
    Testing::Mouse::Click(Find("Canvas/Controls/" + control)->GetTransform().Position().XY());
    StepFrames(2);
  }
  static Vector3 PlaceOf(const std::string& path) {
    return Find("World/stage/" + path)->GetTransform().LocalPosition();
  }
};

TEST_F(AnimationSampleTest, PlaysEverythingThereAndItsButtonsPlayItBack) {
  Screen::SetResolution(1280, 720);
  LoadSceneText(R"({ "objects": [ { "name": "World" }, { "name": "Canvas", "template": "ui/canvas" },
    { "Transform": { "LocalPosition": [0, 0, -10] }, "Camera": { "BackgroundColor": "#dcebf7" } } ] })");
  RunLua("sample = (function() " + Resources::Library().Read("lua/Samples/animation.lua") + " end)()");
  RunLua(R"(sample.Open {
    ui = Engine.SceneObject.Find("Canvas").Transform, world = Engine.SceneObject.Find("World").Transform,
    load = function(location, parent) return Engine.Object.Instantiate(Engine.Resources.Load(location), parent) end })");
  // Long enough to catch the timeline's tile in mid-air, while the later checks look at final
  // places.
  StepFrames(50);
  Testing::Screenshot().Save("animation_sample");
  EXPECT_GT(PlaceOf("Timeline/Tile").y, 0.5f);
  StepFrames(180);
  EXPECT_THAT(PlaceOf("Bezier/Tile"), IsAt(1, 0));
  // The last argument is the tolerance, wider for the plane and the rocket than for the tile.
  EXPECT_THAT(PlaceOf("Board/Plane"), IsAt(7, 1, 0, 0.1f));
  EXPECT_THAT(PlaceOf("Board/Rocket"), IsAt(14, 0.6f, 0, 0.15f));

  // Backend comes first, so the animations started after it play on the backend that is checked
  // below.
  for (const char* control : {"Backend", "Bezier", "Swap", "Group", "Pop", "Timeline", "Plane", "Rocket"})
    Press(control);
  StepFrames(230);
  EXPECT_EQ(RunLua("return Match3.Animation.UTween.TweenBackend"), Value(0));
  // The tile has gone back from x = 1 to -1, the plane from 7 to 1 and the rocket from 14 to 9.
  EXPECT_THAT(PlaceOf("Bezier/Tile"), IsAt(-1, 0));
  EXPECT_THAT(PlaceOf("Swap/Tile"), IsAt(0, 0));
  EXPECT_THAT(PlaceOf("Board/Plane"), IsAt(1, 1, 0, 0.1f));
  EXPECT_THAT(PlaceOf("Board/Rocket"), IsAt(9, 0.6f, 0, 0.15f));
}

}  // namespace
