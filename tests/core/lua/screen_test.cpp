/*
 * Checks what needs a screen and a pointer: tap and hit queries, the loading view shown during a
 * soft restart, and the profiler's text. The shared canvas has one large button that notes its
 * clicks, so a case can tell whether a click got through. Input takes effect with a step, which is
 * why the queries follow one.
 */
#include "core/kit/utilities/optimize_lua_gc.h"
#include "core/lua/event_system_ext.h"
#include "core/lua/profiling_service.h"
#include "core/lua/soft_restart_loading_view.h"
#include "tests/core/lua/lua_fixture.h"
#include "tests/support/display/pixels.h"

namespace LumoKit {
namespace {

using namespace Engine;
using namespace Testing;
using namespace testing;

class OnScreen : public LuaFixture {
 protected:
  OnScreen() {
    LoadCanvas(R"({"name": "Panel", "RectTransform": {}, "children": [
      {"name": "Play", "RectTransform": {"SizeDelta": [900, 500]}, "Image": {}, "Button": {}, "children": [{"name": "Icon"}]}]})");
    Run("SceneObject.Find('Play'):GetComponent(Button).OnClick:AddListener(function() note 'click' end)");
  }
};

TEST_F(OnScreen, ATapIsAPressThatNeverStrays) {
  // Takes the x positions of one finger: the first is the press, the last the release and those
  // between are moves, one frame each. It needs at least two positions. The result has a letter
  // for each frame.
  const auto tap = [this](std::vector<float> path) {
    std::string reads;
    for (size_t i = 0; i < path.size(); ++i) {
      (i == 0 ? Finger::Press : i + 1 < path.size() ? Finger::MoveTo : Finger::Release)(0, {path[i], 5});
      Step();
      reads += EventSystemExt::IsTap() ? "T" : "-";
    }
    return reads;
  };
  EXPECT_EQ(tap({0, 5, 12}), "--T");
  // The finger comes back to where it started, but being 13 away once is enough to spoil the tap,
  // while 12 is still allowed.
  EXPECT_EQ(tap({0, 13, 0}), "---");
  Mouse::Click({5, 5});
  Step();
  EXPECT_FALSE(EventSystemExt::IsTap());
}

TEST_F(OnScreen, HitQueriesLookUpwardsFromTheSelectedObject) {
  EXPECT_FALSE(EventSystemExt::IsTouchOnObject(nullptr) || EventSystemExt::IsTouchOnNameOrItsChildren("Panel"));
  Click("Play");
  EXPECT_TRUE(EventSystemExt::IsTouchOnName("Play") && EventSystemExt::IsTouchOnObjectOrItsChildren(Named("Panel")));
  EXPECT_TRUE(EventSystemExt::IsTouchOnNameOrItsChildren_NoGC(Match3::OptimizeLuaGC::CacheString("Panel")));
  // The search goes from the selected button up to its parents, so the Icon below it does not
  // count. Without the children variant, Panel does not match either.
  EXPECT_FALSE(EventSystemExt::IsTouchOnObject(Named("Panel")) || EventSystemExt::IsTouchOnNameOrItsChildren("Icon") ||
               EventSystemExt::IsTouchOnName_NoGC(9));
}

TEST_F(OnScreen, TheLoadingViewSwallowsClicksEvenWhenItIsTransparent) {
  for (const bool launch_picture : {true, false}) {
    Match3::SoftRestartLoadingView view([=] { return launch_picture; });
    view.Show("first");
    view.ShowFailure("Unable to start the game. Please restart the app.");
    // The point lies on the Play button, so an empty note shows that the view has caught the
    // click.
    ClickAt({640, 360});
    EXPECT_EQ(Notes(), "");
    EXPECT_THAT(TextOf("SoftRestartLoading"), StartsWith("Unable"));
    const Screenshot shot;
    shot.Save("loading_view");
    // With the launch picture the view is see-through and the white button shows; without it the
    // view paints its own dark grey.
    EXPECT_THAT(shot.At({640, 200}), IsColor(launch_picture ? Color::White() : Color(0.14f, 0.14f, 0.14f, 1)));

    view.Hide();
    // Hiding a hidden view must do no harm.
    view.Hide();
    Step();
    Click("Play");
    EXPECT_EQ(Notes(), "click");
  }
}

TEST_F(OnScreen, TheProfilerAveragesFramesAndKeepsTheRangeOfTenSeconds) {
  ProfilingService::Launch();
  IProfilingService& profiler = Services::Require<IProfilingService>();
  Step(0.099f);
  EXPECT_EQ(profiler.StatsText(), "");
  EXPECT_TRUE(profiler.Toggle());
  // A second Launch keeps the running service: the reference stays in use and the profiler stays
  // switched on.
  ProfilingService::Launch();
  Step(0.01f);
  Step(0.03f);
  // The frame before the switch is not counted. Two frames in 0.04 seconds are 50 a second;
  // averaging 100 and 33.3 would give 66.7.
  EXPECT_THAT(profiler.StatsText(), StartsWith("FPS : 50.0 min:0.0 max:100.0\nSystem Memory: "));
  // 260 frames of 0.04 seconds last 10.4 seconds, so the earlier extremes have left the range.
  StepFrames(260, 0.04f);
  EXPECT_THAT(profiler.StatsText(), StartsWith("FPS : 25.0 min:25.0 max:25.0\n"));
  EXPECT_GT(profiler.GCMemory(), 0);
  Screenshot().Save("profiler");
  EXPECT_FALSE(profiler.Toggle());
}

}  // namespace
}  // namespace LumoKit
