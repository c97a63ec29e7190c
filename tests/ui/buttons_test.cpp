/*
 * Drives the button components with simulated mouse, keys and frames, and checks what their
 * listeners hear and how the buttons look. The Buttons fixture presses and releases at one point
 * and steps a frame after each; the fixtures derived from it load a canvas and register listeners
 * first. Listeners write to a shared record, and Heard returns what was added since it was last
 * asked, so each expectation covers only the actions after the previous one.
 */
#include "platform/motion/clips/animator.h"
#include "platform/scene/time.h"
#include "platform/ui/canvas_group.h"
#include "tests/ui/kit_test.h"
#include "ui/buttons/button_eh.h"
#include "ui/buttons/button_handler.h"
#include "ui/buttons/button_long_or_click.h"

namespace Testing {
namespace {

using namespace Engine;
using namespace LumoKit::UI;
using testing::ElementsAre;
using testing::HasSubstr;

class Buttons : public KitTest {
 protected:
  // An object without a position of its own lies under this point, so Press meets the B of each
  // canvas.
  static constexpr Vector2 kMiddle{400, 300};

  // The step lets the press take effect before the test goes on, so one frame has already passed
  // when Press returns.
  void Press() {
    Mouse::Press(kMiddle);
    Step();
  }
  void Release(Vector2 at = kMiddle) {
    Mouse::Release(at);
    Step();
  }
};

TEST_F(Buttons, AClickCarriesThePointerAndASubmitDoesNot) {
  LoadCanvas(R"({ "name": "B", "Image": {}, "LumoKit.UI.Button": { "buttonType": "reward" } })");
  RunLua(R"(button = get("B", UI.Button)
            button.onClick:AddListener(function(pointer) hear(pointer and pointer.Position.x) end))");
  // Four actions leave three entries: the click with 1 as its second argument is not heard, the
  // plain one gives 400.0, and both submits give nil, even the one that is passed event data.
  Click("B", 1);
  Click("B");
  Hit(KeyCode::Return);
  RunLua("button:OnSubmit(Engine.PointerEventData())");
  EXPECT_EQ(Heard(), "400.0 nil nil");

  RunLua("hear(button.buttonType); button.buttonType = UI.ButtonType.bubble; hear(button.buttonType)");
  RunLua("button.Interactable = false");
  // Adds nothing to the record, as the button is not interactable: "2 5" are the two button types
  // alone.
  Click("B");
  EXPECT_EQ(Heard(), "2 5");
  EXPECT_THAT(LuaErrorOf("button.Interactable = true; button.onClick = nil; button:OnSubmit()"), HasSubstr("onClick"));
  RunLua("button.onClick = UI.Button.ButtonClickedEvent(); listen(button, 'onClick')");
  Click("B");
  EXPECT_EQ(Heard(), "onClick");
}

TEST_F(Buttons, AListenerMayDestroyTheButton) {
  LoadCanvas(
      R"({ "name": "Window", "RectTransform": {}, "children": [{ "name": "B", "Image": {}, "LumoKit.UI.Button": {} }] })");
  auto& button = Get<LumoKit::UI::Button>("B");
  // The button is destroyed along with its parent while its own event is still calling, so nothing
  // after that call may rely on the button.
  button.onClick->Add([](PointerEvent) { DestroyImmediate(Named("Window")); });
  button.Select();
  Hit(KeyCode::Return);
  EXPECT_FALSE(SceneObject::Find("Window"));
}

TEST_F(Buttons, TheAnimationTransitionPlaysOnTheOverrideWhileThatLives) {
  AddContent("states.controller.json", R"({ "States": [{ "Name": "Normal" }, { "Name": "Pressed" }] })");
  LoadCanvas(R"({ "name": "Other", "Animator": { "Controller": "states" } },
                { "name": "B", "Image": {}, "Animator": { "Controller": "states" },
                  "LumoKit.UI.Button": { "Transition": "Animation", "overrideAnimator": "../Other" } })");
  const auto pressed = [](std::string_view name) {
    return Get<Animator>(name).GetCurrentAnimatorStateInfo().IsName("Pressed");
  };
  Press();
  EXPECT_TRUE(pressed("Other"));
  EXPECT_FALSE(pressed("B"));
  Release();
  // With the override gone the button has to fall back to its own animator. The release before
  // this makes the next press a new one.
  DestroyImmediate(Named("Other"));
  Press();
  EXPECT_TRUE(pressed("B"));
}

TEST_F(Buttons, TheOtherButtonsPlayTheirStatesOnTheirOwnAnimator) {
  AddContent("states.controller.json", R"({ "States": [{ "Name": "Normal" }, { "Name": "Pressed" }] })");
  for (const std::string button :
       {R"("ButtonEh": { "transition": "Animation" })", R"("Button": { "Transition": "Animation" })"}) {
    // The button of the previous round must be gone, or the lookup of "B" could find that one.
    DestroyImmediate(SceneObject::Find("Canvas"));
    LoadCanvas(R"({ "name": "B", "Image": {}, "Animator": { "Controller": "states" }, )" + button + "}");
    Press();
    EXPECT_TRUE(Get<Animator>("B").GetCurrentAnimatorStateInfo().IsName("Pressed")) << button;
    Release();
  }
}

class LongPress : public Buttons {
 protected:
  LongPress() {
    LoadCanvas(R"({ "name": "B", "Image": {}, "ButtonLongOrClick": { "durationThreshold": 0.5 } })");
    RunLua(R"(button = get("B", UI.ButtonLongOrClick)
              listen(button, "onPointerDown", "onPointerUp", "onPointerExit", "onClick", "onLongPress"))");
  }
};

TEST_F(LongPress, TakesThePlaceOfTheClickAndOfALaterSubmit) {
  Press();
  // Still short of the threshold of 0.5 seconds, which the 60 frames after this exceed.
  StepFrames(28);
  EXPECT_EQ(Heard(), "onPointerDown");
  StepFrames(60);
  Release();
  // The submit after a long press is swallowed, as is the click of the release. The next press
  // clears this, so the click below is heard in full.
  Hit(KeyCode::Return);
  EXPECT_EQ(Heard(), "onLongPress onPointerUp");
  Click("B");
  EXPECT_EQ(Heard(), "onPointerDown onPointerUp onClick");
}

TEST_F(LongPress, DoesNotComeOnceNothingIsHeld) {
  Press();
  // Leaving the button ends the wait for a long press. The release outside is still reported, but
  // it makes no click.
  Mouse::MoveTo({10, 10});
  StepFrames(60);
  Release({10, 10});
  EXPECT_EQ(Heard(), "onPointerDown onPointerExit onPointerUp");

  Press();
  // Takes away the press while the mouse is down. Neither the release nor the frames after the
  // button is interactable again may bring up anything from it; disabling the component, below,
  // does the same.
  RunLua("button.Interactable = false");
  Release();
  RunLua("button.Interactable = true");
  StepFrames(60);
  EXPECT_EQ(Heard(), "onPointerDown");

  Press();
  RunLua("button.Enabled = false");
  Release();
  RunLua("button.Enabled = true");
  StepFrames(60);
  EXPECT_EQ(Heard(), "onPointerDown");
}

// The button's onClick calls StartClick on the ButtonHandler beside it, which decides whether the
// clicks are told as single or double.
class DoubleClick : public Buttons {
 protected:
  DoubleClick() {
    LoadCanvas(R"({ "name": "B", "Image": {}, "ButtonHandler": {},
                    "LumoKit.UI.Button": { "onClick": [{ "target": ".:ButtonHandler", "call": "StartClick" }] } })");
    RunLua(R"(listen(get("B", UI.ButtonHandler), "onClick", "onDoubleClick"))");
  }
};

TEST_F(DoubleClick, IsToldFromTwoSingleOnes) {
  Click("B");
  Click("B");
  // Long enough for a single click that was still pending to show up, so the record proves that
  // the pair gave nothing but onDoubleClick.
  StepFrames(30);
  EXPECT_EQ(Heard(), "onDoubleClick");
  Click("B");
  // A single click is held back until a second one can no longer follow, so nothing is heard at
  // first. The 15 frames below are enough for that.
  EXPECT_EQ(Heard(), "");
  StepFrames(15);
  Click("B");
  StepFrames(15);
  EXPECT_EQ(Heard(), "onClick onClick");
}

TEST_F(DoubleClick, StillWorksAfterADeactivationOrAFailingListener) {
  const Ref<SceneObject> object = Named("B");
  Click("B");
  // Drops the click that is still pending. Without this it would pair with the first click of the
  // loop, yet three clicks in all give just two entries.
  object->SetActive(false);
  object->SetActive(true);
  // Throws on each call, after the listener that records. The second round is again told as a
  // single click, so the failure must leave nothing pending.
  Get<ButtonHandler>("B").onClick->Add([](PointerEvent) { throw Error("listener"); });
  for (int i = 0; i < 2; ++i) {
    Click("B");
    StepFrames(15);
  }
  EXPECT_EQ(Heard(), "onClick onClick");
  EXPECT_EQ(TakeErrors().size(), 2u);
}

// The fade takes no time, so a tint can be read right after a change. The group listens for Drag
// and would add to the record if the button let a drag through.
class EventButton : public Buttons {
 protected:
  EventButton() {
    LoadCanvas(R"({ "name": "Group", "CanvasGroup": {}, "EventTrigger": {}, "children": [
      { "name": "B", "Image": {}, "ButtonEh": { "_pointerHolding": true,
        "colors": { "NormalColor": "#00ff00", "PressedColor": "#ff0000", "DisabledColor": "#0000ff", "FadeDuration": 0 } } }] })");
    RunLua(R"(button = get("B", UI.ButtonEh)
              listen(get("Group", Engine.EventTrigger), "Drag")
              button.buttonEvent:AddListener(function(pointer, type) hear(type .. (pointer and "p" or "")) end))");
  }

  static Color Tint() { return Get<Graphic>("B").Renderer().Tint; }
};

// In the record 0 is the press, 1 a hold and 3 the release, with "p" where a pointer came along.
TEST_F(EventButton, TellsOfPressHoldAndReleaseAndKeepsTheDrag) {
  Press();
  // The pointer leaves the button while held down: the tint stays pressed and holding goes on, and
  // no Drag reaches the group.
  Mouse::MoveTo({700, 300});
  StepFrames(1, 0.1f);
  EXPECT_EQ(Tint(), Color::Red());
  EXPECT_EQ(Heard(), "0p");
  // The first 0.1 seconds brought no hold, but each of these two steps brings one.
  StepFrames(2, 0.1f);
  Release({700, 300});
  EXPECT_EQ(Heard(), "1 1 3p");
  EXPECT_EQ(Tint(), Color::Green());
  EXPECT_TRUE(log.Contains("ui/button/> Holding"));
  Press();
  Release();
  EXPECT_EQ(Heard(), "0p 3p") << "each press is timed anew";
}

TEST_F(EventButton, AGroupThatIgnoresItsParentsIsNotOffWithThem) {
  // The group on the button itself shuts out the parent group, so switching that one off must not
  // block the press.
  Named("B")->AddComponent<CanvasGroup>()->SetIgnoreParentGroups(true);
  Get<CanvasGroup>("Group").SetInteractable(false);
  Press();
  EXPECT_EQ(Heard(), "0p");
}

TEST_F(EventButton, RemembersAPressThatCameWhileAGroupForbadeIt) {
  RunLua("get('Group', Engine.CanvasGroup).Interactable = false");
  Press();
  EXPECT_EQ(Tint(), Color::Blue());
  // The mouse is still down, so the button turns to its pressed colour at once. The press itself
  // is not reported afterwards, which is why only the release is heard.
  RunLua("get('Group', Engine.CanvasGroup).Interactable = true");
  EXPECT_EQ(Tint(), Color::Red());
  Release();
  EXPECT_EQ(Heard(), "3p");

  RunLua("button.Enabled = false");
  EXPECT_EQ(Tint(), Color::White());
  // The transition is None before the button stops being interactable, so the tint stays at the
  // normal green instead of turning to the disabled blue.
  RunLua("button.Enabled = true; button.transition = UI.ButtonEh.Transition.None; button.interactable = false");
  EXPECT_EQ(Tint(), Color::Green());
}

TEST_F(Buttons, AGroupReportsTheButtonsThatWereActiveAndFolds) {
  LoadCanvas(
      R"({ "name": "Menu", "template": "ui/button", "ButtonGroup": { "isOn": false, "isToggle": true, "container": "../Items" } },
    { "name": "Items", "template": "ui/row", "RectTransform": { "AnchoredPosition": [0, -100], "SizeDelta": [400, 30] }, "children": [
      { "name": "One", "template": "ui/button", "ComponentIdentity": { "numerical": [7], "textual": ["seven"] } },
      { "name": "Two", "template": "ui/button" },
      { "name": "Late", "template": "ui/button", "active": false }] })");
  RunLua(R"(get("Menu", UI.ButtonGroup).onClick:AddListener(function(object, identity)
              hear(object.Name); hear(identity and identity.ID .. identity.Key .. identity.Num1 .. tostring(identity.Text2))
            end))");
  // The group starts folded because isOn is false; the click on Menu unfolds the container so that
  // its buttons can be clicked.
  EXPECT_FALSE(IsShown("Items"));
  Click("Menu");
  // Late was inactive when the group took up its buttons, so its click is not reported even now.
  Find("Canvas/Items/Late")->SetActive(true);
  Step();
  for (const char* name : {"One", "Two", "Late"}) Click(name);
  // For One the identity gives ID 7, Key "seven", 0 for the absent number and nil for the absent
  // text. Two has no ComponentIdentity, so its identity is nil.
  EXPECT_EQ(Heard(), "One 7seven0nil Two nil");
  EXPECT_THAT(LuaErrorOf("get('One', UI.ComponentIdentity):Num(-1)"), HasSubstr("-1"));
}

TEST_F(Buttons, AGroupNeedsChildrenButNoButtonOfItsOwn) {
  // Menu names no container, so its own children are its buttons. Empty has none and logs an
  // error.
  LoadCanvas(R"({ "name": "Empty", "ButtonGroup": {} },
                { "name": "Menu", "ButtonGroup": {}, "children": [{ "name": "Only", "template": "ui/button" }] })");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("err/> ButtonGroup, child transform is 0")));
  RunLua("listen(get('Menu', UI.ButtonGroup), 'onClick')");
  Click("Only");
  EXPECT_EQ(Heard(), "onClick");
}

TEST_F(Buttons, TheBetButtonDipsOnThePressEvenWhileTheGameIsPaused) {
  LoadCanvas(
      R"({ "name": "B", "Image": {}, "BetMultiplierController": {}, "BetMultiplierInput": {}, "BetMultiplierAnim": {} })");
  RunLua("get('B', UI.BetMultiplierController).OnMultiplierClicked = function() hear('bet') end");
  const RectTransform& box = Get<RectTransform>("B");
  // With the time scale at 0 the dip still has to run, so it must follow unscaled time.
  Time::SetTimeScale(0);
  Mouse::Press(kMiddle);
  // Steps by hand instead of through Press, since the expected depth of 20 belongs to exactly 0.05
  // seconds. The bet is already heard here, before any release.
  Step(0.05f);
  EXPECT_EQ(Heard(), "bet");
  EXPECT_NEAR(box.AnchoredPosition().y, -20, 0.01);
  StepFrames(2, 0.05f);
  EXPECT_EQ(box.AnchoredPosition().y, 0);

  Release();
  Press();
  EXPECT_LT(box.AnchoredPosition().y, 0);
  // Switched off in the middle of a dip, the animation must put the box back to 0 rather than
  // leave it lowered.
  RunLua("get('B', UI.BetMultiplierAnim).Enabled = false");
  Step();
  EXPECT_EQ(box.AnchoredPosition().y, 0);
}

}  // namespace
}  // namespace Testing
