/*
 * Builds small canvases from JSON, lets layout settle and compares the resulting rectangles with
 * numbers worked out by hand. Rectangles are x, y, width and height with y pointing up, on a
 * screen of 800 by 600, so a top edge at the screen's top has y = 600. Some tests then change a
 * property through C++ or Lua. Such a change shows in a rectangle after Step() or after a forced
 * rebuild, so the order of change, step and check matters.
 */
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/layout/grid_layout_group.h"
#include "platform/ui/layout/layout_rebuilder.h"
#include "platform/ui/text/rich_text.h"
#include "tests/platform/ui/ui_fixture.h"

namespace Engine {
namespace {

using namespace Testing;
using LayoutTest = ToolkitTest;

TEST_F(LayoutTest, RectanglesFollowTheirParentsAndSurviveCloning) {
  LoadCanvas(R"({ "name": "Panel", "RectTransform": { "Stretch": [10, 20, 30, 40] }, "children": [
    { "name": "Close", "RectTransform": { "Anchor": "UpperRight", "AnchoredPosition": [-5, -5], "SizeDelta": [20, 10] } }] })");
  // Stretch holds the left, bottom, right and top margins: 800 - 10 - 30 = 760 wide and 600 - 20 -
  // 40 = 540 high.
  EXPECT_THAT(RectOf("Panel"), IsRect(10, 20, 760, 540));
  // The anchor also sets the pivot, so the upper right corner lies 5 inside the panel's corner
  // (770, 560), at (765, 555).
  EXPECT_THAT(RectOf("Close"), IsRect(745, 545, 20, 10));

  // The copy has to keep its margins and anchors rather than its computed rectangle, or the new
  // resolution would leave it where it was.
  Instantiate(Named("Panel"), Named("Canvas")->GetTransform())->SetName("Copy");
  Screen::SetResolution(400, 300);
  Step();
  EXPECT_THAT(RectOf("Copy/Close"), IsRect(345, 245, 20, 10));

  // Position places the pivot, here the upper right corner, at (100, 100). Lowering OffsetMin by
  // 10 then moves only the left edge, from 80 to 70.
  RunLua(R"(local close = Engine.SceneObject.Find("Panel/Close").Transform
            close.Position = Engine.Vector3(100, 100, 0)
            close.OffsetMin = close.OffsetMin - Engine.Vector2(10, 0))");
  EXPECT_THAT(RectOf("Panel/Close"), IsRect(70, 90, 30, 10));
  // Measured from the panel's upper right corner, now (370, 260): 100 - 370 = -270 and 100 - 260 =
  // -160.
  EXPECT_EQ(Get<RectTransform>("Panel/Close").AnchoredPosition(), (Vector2{-270, -160}));
}

TEST_F(LayoutTest, TheScalerMatchesTheReferenceResolution) {
  LoadCanvas("");
  // The width ratio is 800 / 400 = 2 and the height ratio 600 / 1200 = 0.5. A match of 0.5 blends
  // them geometrically to 1, where a plain mean would give 1.25. Expand takes the smaller ratio
  // and Shrink the larger. The settings pile up on one scaler, so the match values must come
  // before the modes that replace them.
  const std::pair<const char*, float> cases[] = {{"MatchWidthOrHeight = 0", 2},
                                                 {"MatchWidthOrHeight = 1", 0.5f},
                                                 {"MatchWidthOrHeight = 0.5", 1},
                                                 {"ScreenMatchMode = 'Expand'", 0.5f},
                                                 {"ScreenMatchMode = 'Shrink'", 2}};
  // The scaler is a Lua global because the loop below sets it from separate chunks.
  RunLua(R"(scaler = Engine.SceneObject.Find("Canvas"):AddComponent(Engine.CanvasScaler)
            scaler.ScaleMode = Engine.ScaleMode.ScaleWithScreenSize
            scaler.ReferenceResolution = Engine.Vector2(400, 1200))");
  for (const auto& [setting, scale] : cases) {
    RunLua(std::string("scaler.") + setting);
    Step();
    EXPECT_NEAR(Get<RectTransform>("Canvas").Size().x, 800 / scale, 0.01f) << setting;
    // The canvas's own units change with the scale, but in the world it still covers the screen.
    EXPECT_THAT(RectOf("Canvas"), IsRect(0, 0, 800, 600));
  }
}

TEST_F(LayoutTest, ARowGivesMinimumThenPreferredThenFlexibleSizes) {
  LoadCanvas(R"({ "name": "Row", "RectTransform": { "Anchor": "LowerLeft", "SizeDelta": [430, 50] },
    "HorizontalLayoutGroup": { "Padding": [10, 10, 5, 5], "Spacing": 10, "ChildAlignment": "MiddleLeft" }, "children": [
      { "name": "A", "LayoutElement": { "MinWidth": 50, "PreferredWidth": 150, "PreferredHeight": 20, "FlexibleWidth": 1 } },
      { "name": "Free", "LayoutElement": { "IgnoreLayout": true } },
      { "name": "B", "LayoutElement": { "MinWidth": 50, "FlexibleWidth": 3, "FlexibleHeight": 1 } }] })");
  // Padding and one gap leave 430 - 20 - 10 = 400. The preferred widths, 150 and B's minimum of
  // 50, take 200, and the other 200 is shared 1 to 3, so both end at 200.
  EXPECT_THAT(RectOf("A"), IsRect(10, 15, 200, 20));
  EXPECT_THAT(RectOf("B"), IsRect(220, 5, 200, 40));
  // An ignored child keeps its default 100 by 100 box round the row's centre (215, 25), and takes
  // neither room nor a gap.
  EXPECT_THAT(RectOf("Free"), IsRect(165, -25, 100, 100));

  Get<RectTransform>("Row").SetSizeDelta({180, 50});
  Step();
  // Now 150 is left, between the minimum total of 100 and the preferred 200. Each child goes half
  // the way from minimum to preferred, so A gets 100 and B stays at 50.
  EXPECT_THAT(RectOf("A"), IsRect(10, 15, 100, 20));
  Named("B")->GetTransform().SetAsFirstSibling();
  Step();
  EXPECT_THAT(RectOf("B"), IsRect(10, 5, 50, 40));
  Named("B")->SetActive(false);
  // No frame passes here, so the rebuild itself must notice that B is gone. A then takes all of
  // 180 - 20 = 160.
  LayoutRebuilder::ForceRebuildLayoutImmediate(Get<RectTransform>("Row"));
  EXPECT_THAT(RectOf("A"), IsRect(10, 15, 160, 20));
}

// The text's height depends on its width, so widths must be settled from the window down before
// heights are summed from the text up.
TEST_F(LayoutTest, WrappedTextGrowsNestedGroupsInOneRebuild) {
  LoadCanvas(R"({ "name": "Window", "RectTransform": { "Anchor": "UpperLeft", "SizeDelta": [100, 0] },
    "VerticalLayoutGroup": { "ChildForceExpandWidth": true }, "ContentSizeFitter": { "VerticalFit": "PreferredSize" }, "children": [
      { "VerticalLayoutGroup": {}, "children": [{ "name": "Text", "RichText": { "Text": "farm", "FontSize": 25 } }] },
      { "name": "Foot", "LayoutElement": { "MinHeight": 10 } }] })");
  // The default font's lines are 1.362 ems apart.
  EXPECT_THAT(RectOf("Window"), IsRect(0, 555, 100, 45));
  const int64_t before = CanvasUpdates::Shared().RebuiltLayouts();
  Get<RichText>("Text").SetText("farm farm farm");
  Step();
  // Three lines are 3 * 25 * 1.362 = 102.15 high, rounded up to 103, so the foot's top is at 600 -
  // 103 = 497.
  EXPECT_THAT(RectOf("Foot"), IsRect(0, 487, 100, 10));
  // The text, both groups and the fitter share one rebuild, counted once.
  EXPECT_EQ(CanvasUpdates::Shared().RebuiltLayouts(), before + 1);
}

TEST_F(LayoutTest, AGroupCountsOnTheSizeThatAChildGivesItself) {
  LoadCanvas(
      R"({ "RectTransform": { "Anchor": "UpperLeft" }, "VerticalLayoutGroup": { "ChildControlHeight": false }, "children": [
    { "LayoutElement": { "PreferredHeight": 30 }, "ContentSizeFitter": { "VerticalFit": "PreferredSize" } },
    { "name": "Next", "RectTransform": {} }] })");
  // The fitter must shrink the first child from its default 100 to 30 before the group reads its
  // height. A stale height would put the next child at 500.
  EXPECT_FLOAT_EQ(RectOf("Next").YMax(), 570);
}

TEST_F(LayoutTest, AGridFillsLinesFromItsStartCorner) {
  LoadCanvas(R"({ "name": "Grid", "RectTransform": { "Anchor": "UpperLeft", "SizeDelta": [170, 300] },
    "GridLayoutGroup": { "CellSize": [50, 20], "Spacing": [10, 5] }, "children": [
      { "RectTransform": {} }, { "RectTransform": {} }, { "RectTransform": {} }, { "name": "Last", "RectTransform": {} }] })");
  // Three cells and two gaps fill 170 exactly, so the fourth child starts a second line at 600 -
  // 20 - 5 - 20 = 555.
  EXPECT_THAT(RectOf("Last"), IsRect(0, 555, 50, 20));
  auto& grid = Get<GridLayoutGroup>("Grid");
  grid.SetStartCorner(GridCorner::LowerRight);
  Step();
  // The corner changes the filling order, not the block's place: its two lines stay at the top,
  // and the fourth cell is now the right end of the upper one.
  EXPECT_THAT(RectOf("Last"), IsRect(120, 580, 50, 20));
  grid.SetStartCorner(GridCorner::UpperLeft);
  grid.SetStartAxis(GridAxis::Vertical);
  grid.SetConstraint(GridConstraint::FixedRowCount);
  grid.SetChildAlignment(TextAnchor::UpperRight);
  Step();
  // The default row count gives two rows here, so the fourth child is second in the second column.
  // The block is 110 wide and aligned right, which puts that column at 170 - 50 = 120.
  EXPECT_THAT(RectOf("Last"), IsRect(120, 555, 50, 20));
}

TEST_F(LayoutTest, AFlowWrapsAndReportsItsHeight) {
  LoadCanvas(R"({ "name": "Flow", "RectTransform": { "Anchor": "UpperLeft", "SizeDelta": [110, 0] },
    "FlowLayoutGroup": { "Spacing": [10, 5] }, "ContentSizeFitter": { "VerticalFit": "PreferredSize" }, "children": [
      { "RectTransform": { "SizeDelta": [60, 20] } }, { "name": "B", "RectTransform": { "SizeDelta": [40, 30] } },
      { "name": "C", "LayoutElement": { "PreferredWidth": 15, "PreferredHeight": 10 } }] })");
  // 60 + 10 + 40 is exactly 110, which still counts as fitting.
  EXPECT_THAT(RectOf("B"), IsRect(70, 570, 40, 30));
  EXPECT_THAT(RectOf("C"), IsRect(0, 555, 15, 10));
  // The tallest child sets a line's height: 30 + 5 + 10 = 45.
  EXPECT_FLOAT_EQ(RectOf("Flow").height, 45);
}

}  // namespace
}  // namespace Engine
