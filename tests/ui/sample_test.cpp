/*
 * Runs the Lua widget sample on a larger screen, plays clicks and a drag on its controls, and then
 * checks the texts and one width that result. The resolution is set before the canvas loads, since
 * the room stretches over the screen.
 */
#include "platform/scene/content.h"
#include "tests/support/display/pixels.h"
#include "tests/ui/kit_test.h"

namespace Testing {
namespace {

using namespace Engine;

TEST_F(KitTest, TheSampleScreenAnswersItsControls) {
  Screen::SetResolution(1280, 656);
  LoadCanvas(R"({ "name": "Room", "RectTransform": { "Stretch": [0, 0, 0, 0] }, "Image": { "Color": "#dcebf7" } })");
  // The wrapping function keeps the script's locals to itself and turns what it returns into the
  // global `sample`.
  RunLua("sample = (function() " + Resources::Library().Read("lua/Samples/widgets.lua") + " end)()");
  RunLua(R"(sample.Open { ui = get("Room", Engine.RectTransform),
    load = function(location, parent) return Engine.Object.Instantiate(Engine.Resources.Load(location), parent) end })");
  Step();
  for (const char* control : {"Plain", "Hold", "Team", "Bet", "Next", "Next"}) Click(control);
  Drag("Coin", {40, 0});
  // Three seconds in coarse steps, so that whatever the input set in motion can settle before the
  // picture and the checks.
  StepFrames(12, 0.25f);
  Screenshot().Save("widgets_sample");
  EXPECT_THAT(TextOf("Lines"), testing::StartsWith("ButtonEh: Released\nButtonGroup: 2, team\n"));
  EXPECT_EQ(TextOf("Bet"), "Bet x2");
  EXPECT_EQ(TextOf("Face"), "Extreme");
  EXPECT_EQ(RectOf("Pill").width, 264);
}

}  // namespace
}  // namespace Testing
