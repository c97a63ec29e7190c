/*
 * Checks that Lua tables attached to scene objects through the bridges receive the engine's
 * callbacks: life cycle, physics contacts, gestures, timed and skeleton events. The scripts report
 * through the fixture's note function, and Notes() hands over and clears what was gathered, so an
 * expectation covers what happened since the last call. Events are raised by stepping the scene or
 * by simulated keys, clicks and fingers.
 */
#include "core/lua/bridges/mono_bridge.h"
#include "core/lua/lua_notifications.h"
#include "platform/scene/application.h"
#include "tests/core/lua/lua_fixture.h"

namespace LumoKit::Bridges {
namespace {

using namespace Engine;
using namespace Testing;
using namespace testing;

class LuaBridges : public LuaFixture {
 protected:
  // Runs after the fixture's constructor, which defines note. noting makes a script with one
  // method for each name in the text. A method notes its name only if it was called with the
  // script as self, and otherwise notes false, so a wrong receiver shows up in the expected text.
  LuaBridges() {
    Run(R"(
      Bridges = LumoKit.Bridges
      function noting(names)
        local script = {}
        for name in names:gmatch("%S+") do
          script[name] = function(self, ...) note(self == script and name, ...) end
        end
        return script
      end)");
  }
};

TEST_F(LuaBridges, ATableLivesLikeAComponent) {
  Run(R"(Bridges.MonoBridge.Attach(SceneObject("Thing"), noting [[OnCreate Start FixedUpdate Update LateUpdate OnEnable
    OnDisable OnDestroy OnApplicationQuit OnApplicationPause OnApplicationFocus OnEscapeKeyDown]]))");
  Keyboard::Hit(KeyCode::Escape);
  Step(0.03f);
  // OnEnable is missing although the script has it: attaching to an object that is already active
  // does not call it.
  EXPECT_EQ(Notes(), "OnCreate Start FixedUpdate OnEscapeKeyDown Update LateUpdate");

  const auto thing = Find("Thing");
  // This makes note itself the receiver of NotifyToLua messages, so "Footstep" arrives as a bare
  // text and not through the script's table.
  LuaNotifications::SetNotifyToLua(Run("return note").AsFunction());
  thing->SendMessage("NotifyToLua", "Footstep");
  Application::SetPaused(true);
  Application::SetFocused(false);
  Application::AnnounceQuit();
  thing->SetActive(false);
  thing->SetActive(true);
  // Destroying an active object disables it first, which gives the second OnDisable before
  // OnDestroy.
  DestroyImmediate(thing);
  EXPECT_EQ(Notes(),
            "Footstep OnApplicationPause:true OnApplicationFocus:false OnApplicationQuit OnDisable OnEnable OnDisable "
            "OnDestroy");
}

TEST_F(LuaBridges, ACallbackMayDetachOrDestroyItsOwnBridge) {
  // The first script detaches itself in Update and the second destroys its own object. Both then
  // collect garbage and must still reach their last statement, while the bridge has already let go
  // of them.
  Run(R"(
    for _, finish in ipairs {function(it) it:GetComponent(Bridges.MonoBridge):DetachLua() end, Engine.Object.DestroyImmediate} do
      local object, script = SceneObject("Thing"), noting "LateUpdate OnDestroy"
      function script:Update() finish(object) collectgarbage() note "on" end
      Bridges.MonoBridge.Attach(object, script)
    end)");
  StepFrames(2);
  DestroyImmediate(Find("Thing"));
  // The first "on" comes from the detached script, which hears no LateUpdate and no OnDestroy
  // afterwards. The second object's OnDestroy runs inside its Update, before that script's "on".
  EXPECT_EQ(Notes(), "on OnDestroy on");
}

TEST_F(LuaBridges, ABridgeThatOutlivesItsEnvironmentFallsSilent) {
  Run("local object = SceneObject('Thing') Bridges.MonoBridge.Attach(object, noting 'OnEnable') "
      "object:SetActive(false)");
  // The object was switched off beforehand, so that switching it on now calls a script whose
  // environment is gone.
  LuaInitializer::DisposeAndReset();
  Find("Thing")->SetActive(true);
  EXPECT_THAT(TakeErrors(), ElementsAre());
}

TEST_F(LuaBridges, OnlyContactsWithTaggedObjectsAreForwarded) {
  LoadSceneText(R"({"objects": [
    {"name": "Ball", "Rigidbody2D": {}, "CircleCollider2D": {}, "Physic2dBridge": {}},
    {"name": "Mist", "BoxCollider2D": {"IsTrigger": true}},
    {"name": "Coin", "tag": "Prize", "BoxCollider2D": {"IsTrigger": true}},
    {"name": "Floor", "tag": "Ground", "Transform": {"LocalPosition": [0, -1.2]}, "BoxCollider2D": {}}]})");
  Run(R"(Bridges.Physic2dBridge.Attach(SceneObject.Find("Ball"), {
    OnTriggerEnter2D = function(_, other, tag) note(other.Name, tag) end,
    OnCollisionEnter2D = function(_, collision, tag) note(collision.SceneObject.Name, tag) end}))");
  StepFrames(30);
  // The ball also starts inside Mist, which has no tag and so is not reported.
  EXPECT_EQ(Notes(), "Coin:Prize Floor:Ground");
  Run("Bridges.Physic2dBridge.Detach(SceneObject.Find('Mist'), nil)");
  // Detach accepts an object without a bridge, but Attach needs a Physic2dBridge that is already
  // on the object. MonoBridge.Attach has no such need, as it takes fresh objects above.
  EXPECT_THROW(Run("Bridges.Physic2dBridge.Attach(SceneObject.Find('Mist'), {})"), ScriptError);
}

TEST_F(LuaBridges, GesturesArriveWithWorldCoordinates) {
  LoadSceneText(R"({"objects": [{"name": "Eye", "tag": "MainCamera", "Camera": {"OrthographicSize": 3.6}}]})");
  Run(R"(
    local script = noting "OnCreate OnGestureIsReady OnDestroy"
    function script:OnSimpleTap(gesture, x, y) note(gesture.TouchCount, ("%.1f,%.1f"):format(x, y)) end
    Bridges.GestureBridge.Attach(SceneObject("Board"), script))");
  ClickAt({740, 160});
  // An orthographic size of 3.6 shows 7.2 units on 720 pixels, so 100 pixels make a unit. From the
  // centre at (640, 360), the click at (740, 160) is 1.0 to the right and 2.0 down.
  EXPECT_EQ(Notes(), "OnCreate OnGestureIsReady 1:1.0,-2.0");
  // A script that comes after gestures are ready is still told so, and just once over two frames.
  Run("Bridges.GestureBridge.Attach(SceneObject('Late'), noting 'OnGestureIsReady')");
  StepFrames(2);
  EXPECT_EQ(Notes(), "OnGestureIsReady");

  DestroyImmediate(Find("Eye"));
  ClickAt({10, 10});
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("main camera")));
  // After DetachLua neither the click nor the destruction reaches the script, although it has an
  // OnDestroy.
  Run("SceneObject.Find('Board'):GetComponent(Bridges.GestureBridge):DetachLua()");
  ClickAt({600, 600});
  DestroyImmediate(Find("Board"));
  EXPECT_EQ(Notes(), "");
}

TEST_F(LuaBridges, DragsAndPinchesArriveToo) {
  LoadSceneText(R"({"objects": [{"name": "Eye", "tag": "MainCamera", "Camera": {"OrthographicSize": 3.6}},
                                {"name": "Tile", "BoxCollider2D": {}}]})");
  Run(R"(
    local script = {}
    function script:OnDragEnd(gesture, x) note(gesture.PickedObject.Name, ("%.1f"):format(x)) end
    function script:OnPinchOut(gesture, x) note(gesture.TouchCount, ("%.1f"):format(x)) end
    Bridges.GestureBridge.Attach(SceneObject("Board"), script))");
  // The drag starts on the tile in the middle of the screen and ends 100 pixels to the right, at x
  // = 1.0. PickedObject is the tile where the press began.
  Finger::Press(0, {640, 360});
  Step();
  Finger::MoveTo(0, {740, 360});
  Step();
  Finger::Release(0, {740, 360});
  Step();
  EXPECT_EQ(Notes(), "Tile:1.0");

  Finger::Press(0, {200, 100});
  Finger::Press(1, {280, 100});
  Step();
  Finger::MoveTo(0, {150, 100});
  Finger::MoveTo(1, {330, 100});
  Step();
  // The fingers move apart from 80 to 180 pixels around a midpoint that stays at x = 240, and (240
  // - 640) / 100 = -4.0.
  EXPECT_EQ(Notes(), "2:-4.0");
}

TEST_F(LuaBridges, TimedEventsFireOnceForEachEnablingAndClonesHaveTheirOwn) {
  LoadSceneText(R"({"objects": [{"name": "Fx", "AnimationEventBridge": {},
                                 "TweenAnimationEventBridge": {"EventItems": [["late", 0.5], ["early", 0.2]]}}]})");
  const auto fx = Find("Fx");
  Run("SceneObject.Find('Fx'):GetComponent(Bridges.AnimationEventBridge).onEvent:AddListener(note)");
  Step(0.1f);
  // The listener was added at run time to the original's event. The clone has an event of its own
  // without it, so its firings leave no note.
  Instantiate(fx);
  StepFrames(3, 0.3f);
  fx->SetActive(false);
  fx->SetActive(true);
  Step(1);
  // In small steps 0.2 is passed before 0.5, giving "early late". After the object is enabled
  // again, one step of a second passes both times at once, and they fire in the order of the list,
  // "late early".
  EXPECT_EQ(Notes(), "early late late early");
}

TEST_F(LuaBridges, ASkeletonsEventsArriveByName) {
  AddContent("mill.skeleton.json",
             R"({"Bones": [["hub"]], "Animations": [{"Name": "turn", "Events": [[0.5, "creak"]]}]})");
  LoadCanvas(R"({"name": "Mill", "AnimationEventBridge": {"guiSkeletonList": ["Sails"]},
                 "children": [{"name": "Sails", "UiSkeleton": {"Data": "mill", "StartingAnimation": "turn"}}]})");
  Run("SceneObject.Find('Mill'):GetComponent(Bridges.AnimationEventBridge).onEvent:AddListener(note)");
  // Three steps of 0.3 seconds reach 0.9, past the event at 0.5.
  StepFrames(3, 0.3f);
  EXPECT_EQ(Notes(), "creak");
}

TEST_F(LuaBridges, ScriptsReadTheReferencesOfATemplatesCopy) {
  LoadSceneText(
      R"({"objects": [{"name": "View", "children": [{"name": "Item", "LuaComponentBinder": {}, "InspectorLog": {"text": "hi"}}],
    "LuaComponentBinder": {"metaName": "Shop", "compList": ["Item:InspectorLog"], "itemList": ["Item"]}}]})");
  // The parent comparison is true only if the copy's list points at the copy's own Item and not at
  // the template's. Fields that the scene leaves out, such as i18nNames, read as nil.
  Run(R"(
    local copy = Engine.Object.Instantiate(SceneObject.Find("View"))
    local binder = copy:GetComponent(LumoKit.LuaExt.LuaComponentBinder)
    note(binder.metaName, binder.compList[0].text, binder.itemList[0].Transform.Parent == copy.Transform, binder.i18nNames))");
  EXPECT_EQ(Notes(), "Shop:hi:true:nil");
}

}  // namespace
}  // namespace LumoKit::Bridges
