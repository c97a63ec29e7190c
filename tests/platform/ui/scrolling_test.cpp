/*
 * Drives a scroll view and a recycling list with simulated mouse, wheel and touch input, then
 * checks how far the content moved and which rows have views. Both fixtures load the same frame
 * template, whose viewport is 200 high. The content's y grows as it scrolls towards its end, while
 * the normalized position runs from 1 at the top to 0 at the bottom. A list asks its callback or
 * data source for a view when a row comes into sight and reuses views of rows that have left, so
 * several tests count the views made as well as the rows shown.
 */
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/layout/content_size_fitter.h"
#include "platform/ui/layout/linear_layout_group.h"
#include "tests/platform/ui/ui_fixture.h"

namespace Engine {
namespace {

using namespace Testing;
using testing::ElementsAre;

// A viewport 200 high, from y = 200 to 400.
class ScrollViewTest : public ToolkitTest {
 protected:
  ScrollViewTest() {
    LoadCanvas(R"({ "name": "View", "template": "ui/scroll_frame", "RectTransform": { "SizeDelta": [240, 204] },
                    "overrides": { "#Content": { "RectTransform": { "SizeDelta": [0, 1000] } } } })");
    view = Get<ScrollRect>("View");
  }

  float Scrolled() const { return view->Content->AnchoredPosition().y; }

  Ref<ScrollRect> view;
};

TEST_F(ScrollViewTest, DragWheelAndScrollbarMoveTheContentWithinItsEnds) {
  Vector2 announced;
  view->OnValueChanged.Add([&](Vector2 position) { announced = position; });
  Drag("View", {30, 100});
  // The first 10 of a drag only start it, so 100 moves the content by 90. The sideways 30 is
  // ignored.
  EXPECT_EQ(view->Content->AnchoredPosition(), (Vector2{0, 90}));
  Wheel("View", -2);
  // A wheel notch is worth 48: 90 + 2 * 48 = 186.
  EXPECT_FLOAT_EQ(Scrolled(), 186);
  Wheel("View", 50);
  EXPECT_FLOAT_EQ(Scrolled(), 0);
  Drag("Handle", {0, -80});
  // The handle is 200 / 1000 of the bar, or 40 of 200, which leaves 160 to travel. Moving it 80 is
  // half of that, and half of the content's 800 of travel is 400.
  EXPECT_NEAR(Scrolled(), 400, 0.01f);
  EXPECT_NEAR(announced.y, 0.5f, 1e-4f);

  // Content shorter than the viewport has nowhere to scroll, so the old offset must be dropped and
  // the bar hidden.
  view->Content->SetSizeDelta({0, 150});
  Step();
  EXPECT_NEAR(Scrolled(), 0, 0.01f);
  EXPECT_FALSE(IsShown("Scrollbar"));
}

TEST_F(ScrollViewTest, AFlingCoastsAndAnElasticEndSpringsBack) {
  view->MovementType = MovementType::Elastic;
  // The pointer moves 10 in each frame so that the view can measure a speed to coast with when it
  // is let go.
  Mouse::Press({400, 210});
  for (float y = 220; y <= 320; y += 10) {
    Mouse::MoveTo({400, y});
    Step();
  }
  Mouse::Release({400, 320});
  StepFrames(80, 0.05f);
  // The drag itself accounts for only about 100, so the rest is coasting.
  EXPECT_GT(Scrolled(), 250);
  // The speed must reach exactly zero, not just fade towards it.
  EXPECT_EQ(view->Velocity, Vector2{});

  view->SetVerticalNormalizedPosition(1);
  Drag("View", {0, -110});
  // Past the end the content follows the pointer only in part: without the elastic resistance this
  // drag would give -100.
  EXPECT_THAT(Scrolled(), testing::AllOf(testing::Lt(-20), testing::Gt(-60)));
  StepFrames(60);
  EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, OneFingerDragsAtATimeUntilTheViewIsSwitchedOff) {
  // The second finger goes down while the first is still held, and takes over the drag.
  for (const int32_t finger : {1, 2}) {
    Finger::Press(finger, {400, 220});
    Step();
    Finger::MoveTo(finger, {400, 260});
    Step();
  }
  const float scrolled = Scrolled();
  Finger::MoveTo(1, {400, 390});
  Step();
  EXPECT_EQ(Scrolled(), scrolled);
  // Lifting the finger that lost the drag must not end the other's.
  Finger::Release(1, {400, 390});
  Finger::MoveTo(2, {400, 270});
  Step();
  EXPECT_EQ(Scrolled(), scrolled + 10);

  // Switching the view off ends the drag for good, so the finger that is still down has no hold on
  // it afterwards.
  view->GetObject().SetActive(false);
  view->GetObject().SetActive(true);
  Finger::MoveTo(2, {400, 390});
  Step();
  EXPECT_EQ(Scrolled(), scrolled + 10);
}

class RecyclingListTest : public ToolkitTest {
 protected:
  RecyclingListTest() {
    LoadCanvas(R"({ "name": "List", "template": "ui/scroll_frame", "RectTransform": { "SizeDelta": [240, 204] },
                    "RecyclingList": { "Templates": ["Row"] },
                    "children": [{ "name": "Row", "RectTransform": { "SizeDelta": [100, 40] }, "Image": {} }] })");
    list = Get<RecyclingList>("List");
    // Counts only views that are newly made, not those that are reused.
    list->CellInstantiated.Add([this](RecyclingList&, CellView&) { ++made; });
  }

  void Fill(int32_t count) {
    list->Initialize(count, [](RecyclingList& owner, int32_t) { return owner.NewItem("Row"); });
  }
  Rect RowRect(int32_t index) const { return list->ShownItem(index)->Box().WorldRect(); }

  Ref<RecyclingList> list;
  int made = 0;
};

TEST_F(RecyclingListTest, OnlyTheRowsInSightHaveViews) {
  Fill(60000);
  // Rows are 40 high, so five fill the viewport exactly, and a sixth that merely touches the edge
  // gets no view.
  EXPECT_EQ(list->ShownCount(), 5);
  Wheel("List", -1);
  EXPECT_FALSE(list->ShownItem(0));
  // Row 6 starts with its bottom at 400 - 7 * 40 = 120, and a notch lifts it by 48.
  EXPECT_THAT(RowRect(6), IsRect(282, 168, 224, 40));
  list->JumpTo(41234, 30);
  // The second argument is the gap left above the row: its top is at 400 - 30 = 370.
  EXPECT_THAT(RowRect(41234), IsRect(282, 330, 224, 40));
  Drag("Handle", {0, -500});
  // Even after 60000 rows, 2.4 million units down, the last row must sit exactly on the viewport's
  // lower edge.
  EXPECT_THAT(RowRect(59999), IsRect(282, 200, 224, 40));

  // A new count keeps the scroll position as far as the new length allows, unlike Initialize()
  // below, which goes back to the start.
  list->SetItemCount(70000);
  EXPECT_TRUE(list->ShownItem(59999));
  list->SetItemCount(2);
  EXPECT_THAT(RowRect(0), IsRect(282, 360, 224, 40));
  EXPECT_EQ(list->ShownCount(), 2);
  // At most six rows are in sight at once, so six views serve all of the jumps above.
  EXPECT_EQ(made, 6);

  Fill(100);
  list->JumpTo(50);
  Fill(90);
  EXPECT_TRUE(list->ShownItem(0)) << "new data begin at their start";
}

TEST_F(RecyclingListTest, WithoutAContentIsOneErrorThatNamesTheList) {
  const auto bare = Named("Canvas")->AddComponent<RecyclingList>();
  EXPECT_THAT([&] { bare->Initialize(3, {}); },
              testing::ThrowsMessage<InvalidOperationError>(testing::HasSubstr("The list 'Canvas' shows nothing")));
  // The list stays in the scene after the exception, so it has to get through further frames
  // without its setup.
  StepFrames(2);
}

TEST_F(RecyclingListTest, ATemplateThatHoldsTheContentIsAnError) {
  // Rows are placed inside the content, so a template that contains the content cannot be cloned
  // as a row. The content itself counts as containing it.
  EXPECT_THAT([&] { list->GetCellView(&list->Scroll().Content->GetObject()); },
              testing::ThrowsMessage<InvalidOperationError>(testing::HasSubstr("holds its Content")));
}

TEST_F(RecyclingListTest, ASourceGivesEachCellItsSize) {
  struct Growing : ListDataSource {
    int32_t GetNumberOfCells(RecyclingList&) override { return 9; }
    float GetCellViewSize(RecyclingList&, int32_t index) override { return 10.0f * (index + 1); }
    Ref<CellView> GetCellView(RecyclingList& owner, int32_t index, int32_t) override {
      // A cell whose view fails must still keep its room, and must not be asked for again in each
      // frame.
      if (index == 1) throw ArgumentError("no such level");
      return owner.NewItem("Row");
    }
  };
  list->Horizontal = true;
  list->Spacing = 5;
  list->SetDataSource(std::make_shared<Growing>());
  StepFrames(3);
  // Cells 0 and 1 are 10 and 20 wide with a gap of 5 after each, so cell 2 starts at 282 + 10 + 5
  // + 20 + 5 = 322.
  EXPECT_THAT(RowRect(2), IsRect(322, 200, 30, 200));
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("no such level")));
  list->SetDataSource(nullptr);
  Step();
  EXPECT_EQ(list->ShownCount(), 0);
}

TEST_F(RecyclingListTest, ScriptsHearEveryCallbackAndCannotMisplaceACell) {
  list->Loop = list->Snapping = true;
  // Each event's first call removes its name from the set, so what remains are the events that
  // never fired. The list and the set are globals because the assertion runs in a later chunk. The
  // last listener overwrites the indices of the cell it is given, so the list must not place rows
  // by them.
  RunLua(R"(list, silent = Engine.SceneObject.Find("List"):GetComponent(Engine.RecyclingList), {}
    for name in ("DragBegan Dragging DragEnded DragExited CellVisibilityChanged CellWillRecycle CellInstantiated " ..
                 "CellReused Scrolled Snapped ScrollingChanged TweeningChanged"):gmatch("%S+") do
      silent[name] = true
      list[name]:AddListener(function() silent[name] = nil end)
    end
    list.CellVisibilityChanged:AddListener(function(cell) cell.DataIndex, cell.CellIndex = 1 << 30, 1 << 30 end)
    list:Initialize(3, function() return list:NewItem("Row") end))");
  Drag("List", {0, 150});
  StepFrames(60, 0.1f);
  // The assertion's message is the name of an event still in the set.
  RunLua("assert(next(silent) == nil, next(silent))");
  std::vector<float> bottoms;
  for (const Ref<Transform> row : list->Scroll().Content->Children()) {
    // Idle views can remain under the content, switched off, and do not count.
    if (row->GetObject().ActiveInHierarchy()) bottoms.push_back(RectTransform::Of(row->GetObject()).WorldRect().y);
  }
  // Three items are only 120 high, so the loop repeats them until five rows cover the viewport
  // without gap or overlap.
  EXPECT_THAT(bottoms, testing::UnorderedElementsAre(200, 240, 280, 320, 360));
}

TEST_F(RecyclingListTest, ALoopingListHasNoEndsAndSnaps) {
  list->Loop = list->Snapping = true;
  Fill(10);
  std::vector<int32_t> snapped;
  list->Snapped.Add([&](RecyclingList&, int32_t index) { snapped.push_back(index); });
  for (int i = 0; i < 12; ++i) {
    Drag("List", {0, -100});
    StepFrames(15);
  }
  // Each drag goes 90 back, and settles two rows back.
  EXPECT_THAT(snapped, ElementsAre(8, 6, 4, 2, 0, 8, 6, 4, 2, 0, 8, 6));
  // Twelve drags go back 24 rows, which leaves 6 at the top, followed by 7, 8, 9 and 0.
  EXPECT_THAT(RowRect(6), IsRect(282, 360, 224, 40));
  EXPECT_THAT(RowRect(0), IsRect(282, 200, 224, 40));
}

TEST_F(RecyclingListTest, ALoopingListInAViewThatGrowsWithItComesToAnEnd) {
  list->Loop = true;
  SceneObject& view = list->Scroll().ViewRect().GetObject();
  // The view now takes its height from its content, so more rows make it taller and a taller view
  // asks for more rows. The list has to stop this circle by itself.
  view.AddComponent<VerticalLayoutGroup>()->SetChildControlHeight(false);
  view.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  Fill(10);
  StepFrames(8);
  const int enough = made;
  Step();
  EXPECT_EQ(made, enough);
}

}  // namespace
}  // namespace Engine
