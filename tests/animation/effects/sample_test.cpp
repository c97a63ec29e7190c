/*
 * Runs the effects sample as a player would: it loads the Lua script, opens it on a canvas and a
 * world object, clicks its buttons by name and steps frames between them, saving pictures on the
 * way.
 */
#include "platform/scene/content.h"
#include "tests/animation/effects/effects_test.h"
#include "tests/support/display/pixels.h"

namespace Testing {
namespace {

using namespace Engine;

TEST_F(EffectsTest, TheSampleScreenShortensCollectsAndLaysItsCarpet) {
  Screen::SetResolution(1280, 720);
  LoadSceneText(R"({ "objects": [ { "name": "World" }, { "name": "Room", "template": "ui/canvas" },
    { "Transform": { "LocalPosition": [0, 0, -10] }, "Camera": { "BackgroundColor": "#dcebf7" } } ] })");
  // Wrapping the script in a function that is called at once keeps the table it returns.
  RunLua("sample = (function() " + Resources::Library().Read("lua/Samples/effects.lua") + " end)()");
  RunLua(R"(Assets = { AssetApi = Engine.Resources }
    sample.Open { ui = get("Room", Engine.Transform), world = get("World", Engine.Transform),
      load = function(location, parent) return Engine.Object.Instantiate(Engine.Resources.Load(location), parent) end })");
  Step();
  for (const char* control : {"Shorten", "Unlocked", "NextHint"}) Click(control);
  StepFrames(8);
  Screenshot().Save("effects_sample_shortening");
  EXPECT_EQ(RectOf("Plate").width, 150);

  Click("Collect");
  StepFrames(24);
  Screenshot().Save("effects_sample_collecting");
  // The collect needs these further frames to end, and only then is the ribbon hidden.
  StepFrames(45);
  EXPECT_FALSE(IsShown("Carpet/Ribbon"));
  Click("Lay");
  EXPECT_TRUE(IsShown("Carpet/Ribbon"));
}

}  // namespace
}  // namespace Testing
