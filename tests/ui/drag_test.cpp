/*
 * Plays mouse drags on loaded canvases and checks who receives them: one of two nested scroll
 * views, or a chain of forwarding handlers. DragBeginningWith is the gesture the tests share, and
 * it ends (40, 40) beyond the first move, so expected positions follow from its argument. The
 * scroll tests read the anchored positions of the contents and put them back before each new drag.
 * The forwarder tests read the words that Lua listeners have gathered, a list that Heard empties
 * between drags.
 */
#include "platform/ui/controls/scroll_rect.h"
#include "tests/ui/kit_test.h"
#include "ui/events/pointer_forwarders.h"

namespace Testing {
namespace {

using namespace Engine;

class Drags : public KitTest {
 protected:
  // The centre of the 800 by 600 screen that KitTest sets, where each press lands.
  static constexpr Vector2 kMiddle{400, 300};

  // A first move, reported pixel by pixel within one frame, and then one of (40, 40).
  void DragBeginningWith(Vector2 first) {
    // The press, the two moves and the release each get a frame of their own, so each is handled
    // before the next one comes.
    Mouse::Press(kMiddle);
    Step();
    Vector2 moved;
    for (const int32_t axis : {0, 1}) {
      // The x axis is walked to its end before y begins: {10, 3} passes (1, 0) to (10, 0) and then
      // (10, 1) to (10, 3). The steps are whole pixels, so a fraction in `first` would never be
      // met and the loop would not end. An axis with zero is skipped.
      while (moved[axis] != first[axis]) {
        moved[axis] += Mathf::Sign(first[axis]);
        Mouse::MoveTo(kMiddle + moved);
      }
    }
    Step();
    Mouse::MoveTo(kMiddle + first + Vector2{40, 40});
    Step();
    Mouse::Release(kMiddle + first + Vector2{40, 40});
    Step();
  }
};

// One drag may move just one of the two views, the outer sideways or the inner up and down. The
// whole first frame decides, not its first pixel: {3, 10} begins with three steps to the right and
// still scrolls the rows.
TEST_F(Drags, TheFirstMoveDecidesWhichOfTwoNestedViewsScrolls) {
  LoadCanvas(
      R"({ "name": "Outer", "ScrollRect": { "Content": "Pages", "Vertical": false, "Inertia": false }, "children": [
    { "name": "Pages", "RectTransform": { "SizeDelta": [2000, 2000] }, "children": [
      { "name": "Inner", "NestedDragScrollRect": { "Content": "Rows", "Horizontal": false, "Inertia": false }, "children": [
        { "name": "Rows", "RectTransform": { "SizeDelta": [2000, 2000] }, "Image": {} }] }] }] })");
  const auto drag = [&](Vector2 first) {
    for (const char* content : {"Pages", "Rows"}) Get<RectTransform>(content).SetAnchoredPosition({});
    DragBeginningWith(first);
    return std::pair(Get<RectTransform>("Pages").AnchoredPosition(), Get<RectTransform>("Rows").AnchoredPosition());
  };
  // The drag starts once the pointer is 10 away, and the rest of the way counts. {100, 3} ends at
  // x = 140, so 130 remain; {-10, 3} starts at -10 and ends at 30, so 40. {8, 8} is 10 away at (8,
  // 6) and ends at y = 48, which leaves 42, and its tie goes to the inner view.
  const struct {
    Vector2 first;
    Vector2 scrolled;  // All that follows the drag's threshold, within the first frame too.
  } cases[] = {{{10, 3}, {40, 0}}, {{3, 10}, {0, 40}}, {{-10, 3}, {40, 0}}, {{8, 8}, {0, 42}}, {{100, 3}, {130, 0}}};
  for (const auto& [first, scrolled] : cases) {
    EXPECT_EQ(drag(first), std::pair(Vector2{scrolled.x, 0}, Vector2{0, scrolled.y})) << first.ToString();
  }

  // A row of pictures on a page that scrolls up and down.
  for (const char* view : {"Outer", "Inner"}) {
    // Each view has exactly one direction switched on, so the swap hands each view the other's
    // direction, and the same gestures must now move the other content.
    auto& scroll = Get<ScrollRect>(view);
    std::swap(scroll.Horizontal, scroll.Vertical);
  }
  EXPECT_EQ(drag({3, 10}), std::pair(Vector2{0, 40}, Vector2{}));
  EXPECT_EQ(drag({10, 3}), std::pair(Vector2{}, Vector2{40, 0}));
}

// The rows are 300 high in a view of 100, so they can rest at most (300 - 100) / 2 = 100 up. The
// drag pulls them further, and the item stops passing events on before the view has heard of the
// end.
TEST_F(Drags, AViewSpringsBackThoughTheEndOfARoutedDragNeverReachesIt) {
  LoadCanvas(R"({ "name": "View", "ScrollRect": { "Content": "Rows", "Horizontal": false }, "children": [
    { "name": "Rows", "RectTransform": { "SizeDelta": [100, 300] }, "children": [
      { "name": "Item", "Image": {}, "DragEventHandler": { "routeToParent": true } }] }] })");
  const Ref item = Get<LumoKit::UI::Events::DragEventHandler>("Item");
  RectTransform& rows = Get<RectTransform>("Rows");
  using Code = LumoKit::UI::Events::PointerForwarder::Code;
  const struct {
    const char* loss;
    Code when;
    // Runs inside the item's own event, before that event is passed to its ancestors. A loss at
    // kDragEnded therefore keeps the end itself from reaching the view.
    std::function<void()> lose;
  } cases[] = {{"blocked", Code::kDragged, [&] { item->blockToParent = true; }},
               {"recycled", Code::kDragged, [&] { item->GetObject().SetActive(false); }},
               {"moved", Code::kDragEnded, [&] { item->GetTransform().SetParent(Named("Canvas")->GetTransform()); }},
               {"destroyed", Code::kDragEnded, [&] { DestroyImmediate(item->GetObject()); }}};
  for (const auto& [loss, when, lose] : cases) {
    SCOPED_TRACE(loss);
    // Undoes what the case before did to the item. A destroyed item can't be brought back, so that
    // case has to stay the last.
    rows.SetAnchoredPosition({});
    item->GetObject().SetActive(true);
    item->GetTransform().SetParent(rows);
    item->GetTransform().SetLocalPosition({});
    item->blockToParent = false;
    // The listener of the round before holds a reference to a `lost` that no longer exists.
    item->onEvent->Clear();
    bool lost = false;
    item->onEvent->Add([&](int32_t code, PointerEvent) {
      const bool past_the_end = rows.AnchoredPosition().y > 110;
      // The exchange lets the loss happen once, though further events of the same kind may follow.
      if (code == when && past_the_end && !std::exchange(lost, true)) lose();
    });
    DragBeginningWith({0, 200});
    // Guards the check below: a drag that never passed 110 would prove nothing about springing
    // back.
    EXPECT_TRUE(lost);
    StepFrames(60);
    EXPECT_NEAR(rows.AnchoredPosition().y, 100, 0.01f);
  }
}

// Three nested objects that each write down what reaches them: the item its codes, the middle one
// event names, and the top one codes with "top" in front. The order of the words is thus the order
// of delivery.
class Forwarders : public Drags {
 protected:
  Forwarders() {
    LoadCanvas(R"({ "name": "Top", "TouchEventHandler": {}, "children": [
      { "name": "Middle", "EventTrigger": {}, "children": [{ "name": "Item", "Image": {}, "DragEventHandler": {} }] }] })");
    RunLua(R"(item = get("Item", UI.Events.DragEventHandler)
              item.onEvent:AddListener(hear)
              listen(get("Middle", Engine.EventTrigger), "PotentialDrag", "BeginDrag", "EndDrag")
              get("Top", UI.Events.TouchEventHandler).onEvent:AddListener(function(code) hear("top" .. code) end))");
  }
};

TEST_F(Forwarders, ReportCodesAndRouteToEveryAncestorUnlessBlocked) {
  RunLua("item.routeToParent = true");
  DragBeginningWith({20, 0});
  // The item speaks before its ancestors, and the nearer ancestor before the farther one. There
  // are two 5s because the gesture moves in two frames.
  EXPECT_EQ(Heard(), "2 PotentialDrag 13 BeginDrag top13 5 top5 5 top5 3 14 EndDrag top14");
  EXPECT_TRUE(log.Contains("DragEventHandler.OnBeginDrag pid=-1 path=MiddleItem, block=False route=True"));
  // Routing is still on here, so this shows that blocking wins over it.
  RunLua("item.blockToParent = true");
  DragBeginningWith({20, 0});
  EXPECT_EQ(Heard(), "2 PotentialDrag 13 5 5 3 14");
}

TEST_F(Forwarders, SurviveLosingTheirAncestorsOrHavingNone) {
  RunLua("item.routeToParent = true");
  // Added after the script's listener, so "top13" is still heard. Destroying the top takes the
  // item with it while the item is in the middle of routing, and the rest of the gesture must stay
  // silent.
  Get<LumoKit::UI::Events::TouchEventHandler>("Top").onEvent->Add(
      [](int32_t, PointerEvent) { DestroyImmediate(Named("Top")); });
  DragBeginningWith({20, 0});
  EXPECT_EQ(Heard(), "2 PotentialDrag 13 BeginDrag top13");

  // Called directly on an object without a parent, so the search for ancestors starts with nothing
  // to find.
  Make<LumoKit::UI::Events::DragEventHandler>("Root")->OnEndDrag(std::make_shared<PointerEventData>());
  EXPECT_TRUE(log.Contains("OnEndDrag pid=-1 path=Root, route=False"));
}

}  // namespace
}  // namespace Testing
