/*
 * Runs a complete gallery scene as an application would, with a scripted list of 60000 rows. It
 * checks the layout and colours at two window sizes, that an idle screen costs no rebuilds or
 * allocations, and that input from a virtual desktop gets through to the controls. Each test opens
 * the scene through the fixture first and lets it settle.
 */
#include "platform/base/format.h"
#include "platform/input/display.h"
#include "platform/scene/scene_manager.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/text/gui.h"
#include "tests/platform/ui/ui_fixture.h"
#include "tests/support/allocation_counter.h"
#include "tests/support/display/pixels.h"
#include "tests/support/display/virtual_display.h"

namespace Engine {
namespace {

using namespace Testing;

class GalleryTest : public ToolkitTest {
 protected:
  void Open() {
    LoadSceneText(Resources::Library().Read("gallery.scene.json"));
    // Indices start at 0, so the first row reads "Level 1"; in Lua the addition is done before the
    // joining.
    RunLua(R"(
      Engine.SceneObject.Find("List"):GetComponent(Engine.RecyclingList):Initialize(60000, function(list, index)
        local row = list:NewItem("Row")
        row:GetComponentInChildren(Engine.RichText).Text = "Level " .. index + 1
        return row
      end))");
    StepFrames(2);
  }
};

// The pictures are left in the build folder's screenshots/, to be looked at.
TEST_F(GalleryTest, FitsTheWindowAtTwoSizes) {
  Open();
  for (const auto& [width, height] : {std::pair(1280, 720), std::pair(1700, 1200)}) {
    Screen::SetResolution(width, height);
    Step();
    Click(width == 1280 ? "Colour" : "Notes");
    Hit(KeyCode::A, {KeyCode::LeftControl});
    // A label lasts for a single frame, so it has to be issued after the last step and right
    // before the picture is taken.
    Gui::Label(Format("{0} x {1}", width, height), GuiStyle::Box());
    const Screenshot shot;
    shot.Save(Format("gallery-{0}", width));
    // The margin of 16 grows with the width alone: 16 at 1280 and 21.25 at 1700.
    EXPECT_NEAR(RectOf("Scrolling").XMax(), width - 16 * width / 1280.0f, 0.1f);
    // Samples a tenth of the width in from the button's left edge rather than at its centre.
    EXPECT_THAT(shot.At(RectOf("Save").Center() - Vector2{RectOf("Save").width * 0.4f, 0}),
                IsColor(*Color::TryParseHtml("#2f6fde")));
    EXPECT_GT(shot.Count(*Color::TryParseHtml("#ffd54a"), RectOf("Texts")), 300);
    Hit(KeyCode::Escape);
  }
}

TEST_F(GalleryTest, AnUnchangedFrameRebuildsAndAllocatesNothing) {
  Open();
  Hover("Save");
  // Hovering starts a transition, so these frames let it end before the baseline is read.
  StepFrames(20);
  const CanvasUpdates& updates = CanvasUpdates::Shared();
  const int64_t rebuilt = updates.RebuiltGraphics() + updates.RebuiltLayouts();
  // Counts from its construction on, so it is created after everything the test itself sets up.
  const AllocationCounter allocations;
  StepFrames(5);
  EXPECT_EQ(allocations.Count(), 0);
  EXPECT_EQ(updates.RebuiltGraphics() + updates.RebuiltLayouts(), rebuilt);
}

TEST_F(GalleryTest, ARealMouseAndKeyboardWorkTheWindow) {
  // The desktop is declared before the window, so it is also destroyed after it.
  const VirtualDisplay desk(1280, 720);
  Display display({.title = "Gallery", .width = 1280, .height = 720});
  Open();
  // Real input arrives some frames later, so conditions are polled, with 1000 frames as the bound
  // that turns a hang into a failure.
  const auto run_until = [&](const std::function<bool()>& done) {
    for (int frame = 0; frame < 1000 && !done(); ++frame) display.RunFrame();
    return done();
  };
  // The desktop counts y from the top and the UI from the bottom, so y = 100 is sent as 620.
  const auto move_to = [&](Vector2 point) {
    desk.Do(
        {"mousemove", std::to_string(Mathf::RoundToInt(point.x)), std::to_string(720 - Mathf::RoundToInt(point.y))});
  };
  display.RunFrame();

  int clicks = 0;
  Get<Button>("Save").OnClick.Add([&] { ++clicks; });
  move_to(PointOn("Save"));
  desk.Do({"click", "1"});
  EXPECT_TRUE(run_until([&] { return clicks == 1; }));

  const Vector2 start = PointOn("View");
  move_to(start);
  desk.Do({"mousedown", "1"});
  move_to(start + Vector2{0, 20});
  // The drag must be under way before the next move. Content then follows from the point 20 up, so
  // moving on to 120 shifts it by exactly 100.
  ASSERT_TRUE(run_until([] { return Get<ScrollRect>("View").IsDragging(); }));
  move_to(start + Vector2{0, 120});
  EXPECT_TRUE(run_until([] { return Get<ScrollRect>("View").Content->AnchoredPosition().y == 100; }));
  desk.Do({"mouseup", "1"});

  move_to(PointOn("Title"));
  desk.Do({"click", "1"});
  // Keys sent before the field has focus would be lost, so the test stops here if it never gets
  // it.
  ASSERT_TRUE(run_until([] { return Get<InputField>("Title").IsFocused(); }));
  desk.Do({"type", "Farm 12"});
  desk.Do({"key", "BackSpace", "Return"});
  EXPECT_TRUE(run_until([] { return !Get<InputField>("Title").IsFocused(); }));
  EXPECT_EQ(Get<InputField>("Title").Text(), "Farm 1");
}

}  // namespace
}  // namespace Engine
