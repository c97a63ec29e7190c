/*
 * Calls the script-facing setters from Lua and compares their effects on transforms, tiles,
 * animators, particles, text, masks and sprites. The snippets reach the setters through two
 * globals, UPerf and Proxy, which the fixture binds before a test body runs. Tests that need scene
 * objects build them first and look them up by name inside the script. Results come back as notes,
 * as values read from the engine's objects, as pixels of a screenshot, or as a count of
 * allocations.
 */
#include "platform/render/texture.h"
#include "platform/ui/events/event_system.h"
#include "tests/script_api/script_api_fixture.h"
#include "tests/support/allocation_counter.h"
#include "tests/support/display/pixels.h"

namespace {

using namespace Engine;
using namespace Testing;
using testing::HasSubstr;

struct Setters : ScriptApiTest {
  // The assignment has no `local`, so both names stay visible to the chunks that later Run calls
  // execute.
  Setters() { Run("UPerf, Proxy = Match3.UPerf, Match3.Lua.Proxy.EngineProxy"); }

  // Puts the controller and the tile into the content before loading the scene, since the scene
  // refers to them by the names walk and grass.
  void LoadProps() {
    AddContent("walk.controller.json", R"({
      "Parameters": [["a rather long name for a flag", "Bool"], ["pace", "Int"]],
      "States": [{ "Name": "idle", "Clip": { "Curves": [] } }] })");
    AddContent("grass.tile.json", R"({ "Sprite": "ui/controls#circle" })");
    // Both particle systems have PlayOnEnable off, so one that is found playing was started by the
    // script. Prop has no ParticleSystem of its own, just these two children.
    LoadSceneText(R"({ "objects": [
      { "name": "Eye", "tag": "MainCamera", "Camera": {} },
      { "name": "Prop", "SortingGroup": {}, "SpriteRenderer": {}, "Animator": { "Controller": "walk" },
        "Tilemap": { "Cells": [{ "Position": [5, 3, 0], "Tile": "grass" }] },
        "children": [{ "name": "Spark", "ParticleSystem": { "PlayOnEnable": false } },
                     { "name": "Smoke", "ParticleSystem": { "PlayOnEnable": false } }] } ] })");
    // The order of these two calls matters: the tests pass 0 for the long flag name and 1 for
    // pace, and expect 2 to be out of range.
    Run(R"(UPerf.CacheAnimationKey("a rather long name for a flag") UPerf.CacheAnimationKey("pace"))");
  }
};

// The transform is set to 7 throughout before a setter runs, which separates three outcomes. A
// value that is passed arrives, a missing axis of a named component falls back to 0, or to 1 for
// scale, and a component that the setter does not name keeps its 7. SetLocalPosAndScale with 1, 2,
// 3, 4 gives position (1, 2, 0), rotation (7, 7, 7) and scale (3, 4, 1). The UPerf and the Proxy
// spelling of a row must agree.
TEST_F(Setters, CombinedSettersResetTheAxesThatTheyDoNotTake) {
  Run(R"(
    local t = Engine.SceneObject("t").Transform
    for _, case in ipairs({
      { "SetLocalPosAndLocalRotate", "Tf_lpXY_lr", { 1, 2, 10, 20, 30 }, { 1, 2, 0 }, { 10, 20, 30 }, { 7, 7, 7 } },
      { "SetLocalPosAndRotateZAndScaleX", "Tf_lpXY_lrZ_lsX", { 1, 2, 30, 4 }, { 1, 2, 0 }, { 0, 0, 30 }, { 4, 1, 1 } },
      { "SetLocalPosAndScale", "Tf_lpXY_lsXY", { 1, 2, 3, 4 }, { 1, 2, 0 }, { 7, 7, 7 }, { 3, 4, 1 } },
      { "SetRotateZAndLocalScale", "Tf_lrZ_lsXY", { 30, 3, 4 }, { 7, 7, 7 }, { 0, 0, 30 }, { 3, 4, 1 } },
      { "SetRotateAndLocalScale", "Tf_lr_lsXY", { 10, 20, 30, 3, 4 }, { 7, 7, 7 }, { 10, 20, 30 }, { 3, 4, 1 } },
    }) do
      for _, set in ipairs({ UPerf[case[1]], Proxy[case[2]] }) do
        UPerf.SetLocalPosition(t, 7, 7, 7) UPerf.SetLocalRotate(t, 7, 7, 7) UPerf.SetScale(t, 7, 7, 7)
        set(t, table.unpack(case[3]))
        near(t.LocalPosition, table.unpack(case[4]))
        near(t.LocalEulerAngles, table.unpack(case[5]))
        near(t.LocalScale, table.unpack(case[6]))
      end
    end
    UPerf.SetLookForward(t, 1, 1, 0, 1)
    near(t.Up, -1, 0, 0))");
}

TEST_F(Setters, OdditiesThatScriptsRelyOn) {
  LoadProps();
  // SetTileColor takes the row before the column: the tile sits at (5, 3), yet the call passes 3,
  // 5. The noted green channel is 0 once that tile has turned red.
  Run(R"(
    local map, animator = find("Prop", Engine.Tilemap), find("Prop", Engine.Animator)
    UPerf.SetTileColor(map, 3, 5, 1, 0, 0, 1)
    note(map:GetColor(Engine.Vector3Int(5, 3, 0)).g)
    for _, value in ipairs({ 1, 2 }) do
      UPerf.PlayBoolAnimation(animator, 0, value)
      note(animator:GetBool("a rather long name for a flag"))
    end
    Proxy.Particle_Play(find("Prop"), false)
    note(Proxy.Particle_isPlaying(find("Prop")), Proxy.Particle_isPlaying(find("Spark")), Proxy.Particle_isPlaying(find("Smoke")))
    local gone = Engine.SceneObject("gone")
    note(UPerf.ObjIsNull(gone), UPerf.SkeletonIsNull(nil), UPerf.SkeletonIsNull(map))
    Engine.Object.DestroyImmediate(gone)
    note(UPerf.ObjIsNull(gone), UPerf.ObjIsNull(nil))
    note(UPerf.World2Screen(0, 5)))");
  // PlayBoolAnimation turns 1 into true and 2 into false. Playing Prop starts Spark and Smoke,
  // while Prop itself reports false. The null checks answer -1 for a live object and 1 for a
  // destroyed one or nil, but SkeletonIsNull answers -1 even for nil.
  EXPECT_EQ(Notes(), "0.0 true false false:true:true -1:-1:-1 1:1 640.0:720.0");
  EXPECT_THAT(Run("return errorOf(UPerf.PlayIntAnimation, find('Prop', Engine.Animator), 2, 1)").ToString(),
              HasSubstr("OutOfRange"));
  EXPECT_THAT(Run("return errorOf(UPerf.SetScale, nil, 1, 1, 1)").ToString(), HasSubstr("SetScale"));
}

TEST_F(Setters, NoSetterAndNoInternedCallAllocates) {
  LoadProps();
  LoadCanvas(R"({ "name": "Box", "Image": {}, "RectMask": {}, "LayoutElement": {} })");
  // Lookups, LoadBank and interning happen once, outside the returned function, so their
  // allocations are not part of what is counted. The long flag and parameter names exceed the
  // inline buffer of the common std::string implementations, so copying one would show up in the
  // count.
  const auto calls = Run(R"(
    local prop, spark, box = find("Prop"), find("Spark"), find("Box").Transform
    local t, map, animator = prop.Transform, find("Prop", Engine.Tilemap), find("Prop", Engine.Animator)
    local image, sprite, mask = find("Box", Engine.Image), find("Prop", Engine.SpriteRenderer), find("Box", Engine.RectMask)
    local Audio, intern = LumoKit.AudioExt, Match3.OptimizeLuaGC.CacheString
    Audio.LoadBank("Sample")
    local tap, group, wood, volume = intern("Play_Tap"), intern("Material"), intern("Wood"), intern("a long parameter's name")
    return function(n)
      UPerf.SetPosition(t, n, 2, 3) UPerf.SetLocalPosition(t, n, 2, 3) UPerf.SetRotate(t, n, 2, 3) UPerf.SetScale(t, n, 2, 3)
      UPerf.SetOrderAndLocalPos(t, n, 1, 2, 3) UPerf.SetLocalPosAndRotateZAndScaleX(t, n, 2, 3, 4)
      UPerf.CopyTranformByTarget(spark, prop) UPerf.SetLookForward(t, 0, 0, n, 1)
      UPerf.SetSizeDelta(box, n, 2) UPerf.SetUIPos2DAndRotate(box, n, 2, 3, 4, 5) UPerf.RelAnchoredPosition(t, t, box)
      UPerf.SetImageColor(image, n, 0, 0, 1) UPerf.SetSpriteRendererColor(sprite, n, 0, 0, 1)
      UPerf.Screen2World(n, 2) UPerf.ScreenPointToWorldPointInRectangle(box, nil, n, 2) UPerf.ObjIsNull(prop)
      UPerf.PlayBoolAnimation(animator, 0, n) UPerf.PlayIntAnimation(animator, 1, n)
      UPerf.SetTileColor(map, 3, 5, n, 0, 0, 1) UPerf.SetTileMapMatrix(map, 5, 3, n, 0, 0, 0, 1)
      Proxy.RectMask2D_Padding(mask, n, 2, 3, 4) Proxy.Particle_Play(spark, true) Proxy.Particle_particleCount(spark)
      Audio.SetState_NoGC(group, wood) Audio.SetSwitch_NoGC(group, wood, prop)
      Audio.SetRTPCValue_NoGC(volume, n, prop) Audio.PostEvent_NoGC(tap, prop)
    end)")
                         .AsFunction();
  // Two calls beforehand let caches and buffers reach their size. The measured call then gets 3, a
  // value not seen before, so a setter cannot pass merely by skipping an unchanged value.
  for (int n : {1, 2}) CallFunction(*calls, n);
  const AllocationCounter allocations;
  CallFunction(*calls, 3);
  EXPECT_EQ(allocations.Count(), 0);
}

TEST_F(Setters, TextIsShortenedByWholeCharacters) {
  LoadCanvas(R"({ "name": "Name", "template": "ui/label" })");
  // Sets the six-character text afresh for the given width and returns what the label then holds,
  // so one width does not affect the next.
  const auto shortened = [&](float width) {
    Call("UPerf.SetValidTextExString", Run("return find('Name', Engine.RichText)"), "农场农场农场", width);
    return TextOf("Name");
  };
  // Each character is 15 units wide, and the dots about 12.
  EXPECT_EQ(shortened(91), "农场农场农场");
  // Three characters and the dots take about 45 + 12 = 57 of the 62 units, and a fourth character
  // would need 72.
  EXPECT_EQ(shortened(62), "农场农...");
  // The dots remain even where they do not fit themselves.
  EXPECT_EQ(shortened(1), "...");
}

TEST_F(Setters, MaskPaddingCutsAndSoftnessFades) {
  LoadCanvas(
      R"({ "name": "Mask", "RectMask": {}, "children": [{ "name": "Fill", "Image": { "Color": "#ff0000" } }] })");
  // The left padding of 30 moves the mask's edge inwards. The negative horizontal softness must
  // act like none, and the call with nil must pass without an error.
  Run(R"(Proxy.RectMask2D_Padding(find("Mask", Engine.RectMask), 30, 0, 0, 0)
         Proxy.RectMask2D_Softness(find("Mask", Engine.RectMask), -4, 20)
         Proxy.RectMask2D_Softness(nil, 1, 1))");
  Step();
  const Vector2 corner = RectOf("Mask").Min();
  const Screenshot shot;
  EXPECT_THAT(shot.At(corner + Vector2{25, 50}), IsColor(Color::Black()));
  EXPECT_THAT(shot.At(corner + Vector2{32, 50}), IsColor(Color::Red()));
  // Ten units above the bottom edge is halfway through the vertical softness of 20, so red has
  // about half of its 255.
  EXPECT_NEAR(shot.At(corner + Vector2{60, 10}).r, 128, 15);
  // The padded strip takes no pointer hits either, so input agrees with what is drawn.
  EXPECT_FALSE(EventSystem::Current().Raycast(corner + Vector2{25, 50}).Target);
}

TEST_F(Setters, SpriteFromFileLogsOnlyWhatCannotBeRead) {
  const auto load = Run("return Proxy.SpriteFromFile").AsFunction();
  const Value sprite = CallFunction<Value>(*load, home.Write("a.png", Texture2D(6, 4).EncodeToPNG()));
  // The pivot is in pixels and sits at the centre of the 6 by 4 image.
  EXPECT_EQ(FromValue<std::shared_ptr<Sprite>>(sprite)->Pivot(), (Vector2{3, 2}));
  EXPECT_TRUE(CallFunction<Value>(*load, home.Write("b.png", "garbage")).IsNil());
  EXPECT_TRUE(CallFunction<Value>(*load, home.Path("missing.png")).IsNil());
  // Exactly one error is expected: the unreadable garbage gives nil silently, and the absent file
  // gives nil with a log line.
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("missing.png")));
}

}  // namespace
