/*
 * Checks which object receives each pointer or key event, in what order, and when none should.
 * Listeners on named objects append lines such as "A down" to a shared log, or count button
 * clicks. Reading the log runs a frame first and then empties it, so each expectation covers only
 * what happened since the previous reading. The tests cover taps, drags, gestures, hit order,
 * disabled groups, covered controls and listeners that fail or destroy their own object.
 */
#include "platform/input/gestures.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/events/event_system.h"
#include "platform/ui/events/event_trigger.h"
#include "tests/platform/ui/ui_fixture.h"

namespace Engine {
namespace {

using namespace Testing;
using testing::ElementsAre;

class EventsTest : public ToolkitTest {
 protected:
  // Adds one listener for each of eight event kinds. Each keeps its own copy of the finished line,
  // since name and kind are gone by the time an event fires.
  void Record(const std::string& name) {
    EventTrigger& trigger = *Named(name)->AddComponent<EventTrigger>();
    const std::pair<Event<PointerEvent>*, const char*> kinds[] = {
        {&trigger.PointerEnter, "enter"}, {&trigger.PointerExit, "exit"},   {&trigger.PointerDown, "down"},
        {&trigger.PointerUp, "up"},       {&trigger.PointerClick, "click"}, {&trigger.BeginDrag, "begin"},
        {&trigger.Drag, "drag"},          {&trigger.EndDrag, "end"}};
    for (const auto& [event, kind] : kinds) {
      event->Add([this, line = name + " " + kind](PointerEvent) { seen.push_back(line); });
    }
  }

  // The step must come before the exchange, because input queued by the test is only handled when
  // a frame runs.
  std::vector<std::string> Seen() {
    Step();
    return std::exchange(seen, {});
  }

  void CountClicks(std::string_view name) {
    Get<Button>(name).OnClick.Add([this] { ++clicks; });
  }

  std::vector<std::string> seen;
  int clicks = 0;
};

TEST_F(EventsTest, ATapIsReleaseThenClickThenLeave) {
  LoadCanvas(R"({ "name": "A", "RectTransform": {}, "children": [{ "Image": {} }] })");
  Record("A");
  Finger::Press(3, {400, 300});
  Finger::MoveTo(3, {405, 300});
  Finger::Release(3, {405, 300});
  // All three finger actions are handled in one frame and still give the full sequence. The hit
  // lands on the child image and reaches A, which draws nothing, and a move of 5 is too short to
  // be a drag.
  EXPECT_THAT(Seen(), ElementsAre("A enter", "A down", "A up", "A click", "A exit"));
}

TEST_F(EventsTest, AFingerOnTheUiMakesNoGestureEvenWhenItClosesTheUi) {
  LoadCanvas(R"({ "name": "A", "Image": {} })");
  // Hiding A on the press leaves nothing under the finger at release, yet the touch still counts
  // as one on the UI: it reports a touch up for A and no tap.
  Named("A")->AddComponent<EventTrigger>()->PointerDown.Add([&](PointerEvent) { Named("A")->SetActive(false); });
  Gestures::On(GestureType::SimpleTap).Add([&](auto) { seen.push_back("tap"); });
  Gestures::On(GestureType::UIElementTouchUp).Add([&](auto touch) { seen.push_back(touch->PickedUIElement->Name()); });
  Step();
  ClickAt({400, 300});
  EXPECT_THAT(Seen(), ElementsAre("A"));
  ClickAt({400, 300});
  EXPECT_THAT(Seen(), ElementsAre("tap"));
}

TEST_F(EventsTest, ReleaseAndDragStayWithThePressedObject) {
  LoadCanvas(
      R"({ "name": "A", "Image": {} }, { "name": "B", "RectTransform": { "AnchoredPosition": [200, 0] }, "Image": {} })");
  Record("A");
  Record("B");
  Mouse::Press({400, 300});
  Mouse::MoveTo({600, 300});
  Mouse::Release({600, 300});
  // A keeps the release and the drag although the pointer is over B by then. There is no click,
  // because the release was not on A.
  EXPECT_THAT(Seen(), ElementsAre("A enter", "A down", "A exit", "B enter", "A begin", "A drag", "A up", "A end"));
  // The pointer rests while B moves away from under it, so the leave comes from testing the hit
  // again each frame.
  Get<RectTransform>("B").SetAnchoredPosition({0, 200});
  EXPECT_THAT(Seen(), ElementsAre("B exit"));
}

TEST_F(EventsTest, ADragOnAButtonGoesToTheObjectAboveAndIsNoClick) {
  LoadCanvas(R"({ "name": "A", "RectTransform": {}, "children": [{ "name": "Go", "template": "ui/button" }] })");
  Record("A");
  CountClicks("Go");
  // A move of 9 is still a click. The button takes the press, so A logs only the enter.
  Drag("Go", {9, 0});
  EXPECT_EQ(clicks, 1);
  EXPECT_THAT(Seen(), ElementsAre("A enter"));
  // A move of 30 becomes a drag, which cancels the click. The button handles no drags, so they go
  // up to A.
  Drag("Go", {30, 0});
  EXPECT_EQ(clicks, 1);
  EXPECT_THAT(Seen(), testing::IsSupersetOf({"A begin", "A end"}));
}

TEST_F(EventsTest, HitsRespectOrderMasksGroupsAndRotation) {
  LoadCanvas(
      R"({ "name": "Lifted", "Canvas": { "OverrideSorting": true, "SortingOrder": 1 }, "RectTransform": { "SizeDelta": [10, 10] }, "Image": {} },
    { "name": "Back", "RectTransform": { "Stretch": [0, 0, 0, 0] }, "Image": {} },
    { "RectMask": {}, "children": [{ "name": "Cut", "RectTransform": { "SizeDelta": [400, 20] }, "Image": {} }] },
    { "name": "Turned", "RectTransform": { "AnchoredPosition": [0, 200], "SizeDelta": [100, 10], "LocalEulerAngles": [0, 0, 45] }, "Image": {} },
    { "CanvasGroup": { "BlocksRaycasts": false }, "Image": {} },
    { "Image": { "RaycastTarget": false } })");
  // At 440 the wide image is inside its 100 wide mask, which ends at 450, and at 460 it is cut
  // off. The bar turned by 45 degrees is hit along its diagonal, but not at (430, 500), which it
  // would cover unturned. The last two images lie over the middle and are passed through.
  const std::pair<Vector2, const char*> cases[] = {
      {{400, 300}, "Lifted"}, {{440, 300}, "Cut"}, {{460, 300}, "Back"}, {{430, 530}, "Turned"}, {{430, 500}, "Back"}};
  for (const auto& [point, name] : cases) EXPECT_EQ(EventSystem::Current().Raycast(point).Target->Name(), name);
}

TEST_F(EventsTest, AButtonTakesPrimaryClicksAndSubmitsWhileInteractable) {
  LoadCanvas(R"({ "name": "Group", "CanvasGroup": {}, "children": [{ "name": "Go", "template": "ui/button" }] })");
  CountClicks("Go");
  Hover("Go");
  EXPECT_EQ(Get<Button>("Go").CurrentState(), SelectionState::Highlighted);
  // Button 1 is not the primary one, so this must not count as a click.
  Click("Go", 1);
  EXPECT_EQ(clicks, 0);
  Click("Go");
  // The click before it selected the button, which is why Return reaches it and makes the count 2.
  Hit(KeyCode::Return);
  EXPECT_EQ(clicks, 2);

  Get<CanvasGroup>("Group").SetInteractable(false);
  Click("Go");
  Hit(KeyCode::Return);
  // Gives the colour transition time to finish before the tint is compared.
  StepFrames(20);
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(Get<Image>("Go").Renderer().Tint, ColorBlock().DisabledColor);
  ClickAt({5, 5});
  EXPECT_FALSE(EventSystem::Current().CurrentSelectedObject());
}

TEST_F(EventsTest, WhatThePointerCannotReachTakesNoKeys) {
  LoadCanvas(R"({ "name": "Go", "template": "ui/button" },
    { "name": "Field", "template": "ui/input_field", "RectTransform": { "AnchoredPosition": [0, 100] } },
    { "name": "Badge", "RectTransform": { "SizeDelta": [40, 60] }, "Image": {} },
    { "name": "Cover", "RectTransform": { "Stretch": [0, 0, 0, 0] }, "Image": {} })");
  CountClicks("Go");
  const Ref<SceneObject> cover = Named("Cover");
  // The count carries over between the passes, so the covered one has to come first: 0, then 1.
  for (const bool covered : {true, false}) {
    cover->SetActive(covered);
    Get<Button>("Go").Select();
    Hit(KeyCode::Return);
    EXPECT_EQ(clicks, covered ? 0 : 1) << "a badge on its middle does not count";
  }

  // The loop above left the cover hidden, so the field can be reached here. It then ignores
  // Backspace while covered and obeys it once uncovered.
  Type("Field", "ab");
  for (const bool covered : {true, false}) {
    cover->SetActive(covered);
    Hit(KeyCode::Backspace);
    EXPECT_EQ(Get<InputField>("Field").Text(), covered ? "ab" : "a");
  }
}

TEST_F(EventsTest, ListenersMayFailOrDestroyTheirObject) {
  LoadCanvas(R"({ "name": "Go", "template": "ui/button", "EventTrigger": {} })");
  RunLua(R"(local go = Engine.SceneObject.Find("Go")
            go:GetComponent(Engine.EventTrigger).PointerDown:AddListener(function(event) error("at " .. event.Position.x) end)
            go:GetComponent(Engine.Button).OnClick:AddListener(function() go:SetActive(false) end))");
  // Destroys the whole canvas while the click is still being delivered. The listener holds the
  // canvas itself, so it needs no lookup by name at that moment.
  Get<Button>("Go").OnClick.Add([canvas = Named("Canvas")] { DestroyImmediate(canvas); });
  Click("Go");
  // The failing press listener is reported once and does not keep the click from going on.
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("at 400")));
  ClickAt({400, 300});
  EXPECT_FALSE(EventSystem::Current().IsPointerOverObject());
}

}  // namespace
}  // namespace Engine
