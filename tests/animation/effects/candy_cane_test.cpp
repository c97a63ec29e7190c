/*
 * Checks the ribbon mesh, material values, layers and collect animation of CandyCanePath by
 * driving it from Lua and reading the results in C++. The fixture loads one object and defines a
 * Lua helper that lays cells; a test sets a path in points or cells, and the accessors read the
 * Body layer's mesh and material back. The C++ member and the Lua global named cane have to point
 * at the same object, so a test that switches to another object sets both.
 */
#include "animation/effects/candy_cane/candy_cane_path.h"
#include "platform/base/format.h"
#include "platform/scene/application.h"
#include "tests/animation/effects/effects_test.h"
#include "tests/support/display/pixels.h"
#include "tests/support/scene/near.h"

namespace Testing {
namespace {

using namespace Engine;
using namespace Match3::Effects::CandyCane;
using testing::ElementsAre;

class CandyCane : public EffectsTest {
 protected:
  // A carpet of cells two units wide, whose steps take half a second.
  CandyCane() {
    LoadSceneText(R"({ "objects": [{ "name": "Cane", "CandyCanePath": {} }] })");
    cane = Get<CandyCanePath>("Cane");
    // Offsets are row first: a column step moves two units along +x and a row step two units along
    // -y, with cell (5, 5) at the local origin. The start direction from (5, 4) to (5, 5) makes
    // the ribbon enter from the left.
    RunLua(R"(cane, V = get("Cane", Match3.Effects.CandyCane.CandyCanePath), Engine.Vector3
              cane:ConfigureCarpetSpawnerRuntime(nil, nil, 2, 0.5, 0, 0)
              function lay(...)
                cane:BeginRuntimeCellPath()
                cane:SetRuntimeStartGridDirection(5, 4, 5, 5)
                for _, cell in ipairs{...} do cane:AddRuntimeGridPoint(5, 5, 5 + cell[1], 5 + cell[2]) end
                cane:EndRuntimeCellPath()
              end)");
  }

  // Looked up afresh on each call, because tests replace cane and change its layers and meshes.
  Layer& Body() { return *cane->Layers()->at(cane->FindLayerIndex("Body")); }
  std::span<const Vertex> Vertices() { return Body().mesh->VertexData(); }
  // With a round end this is the foremost point of the cap, one unit past the point where the
  // ribbon ends. The mesh must have vertices, since back() of an empty span is undefined.
  Vector3 Tip() { return Vertices().back().position; }
  float Shown(PropertyId property) { return Body().material->GetFloat(property); }

  // Triangles that turn the other way count negative, so a fold shows.
  std::pair<float, float> AreaAndFoldedArea() {
    float area = 0, folded = 0;
    const std::vector<int32_t>& triangles = Body().mesh->Triangles();
    for (size_t i = 0; i < triangles.size(); i += 3) {
      const auto corner = [&](size_t k) { return Vertices()[triangles[i + k]].position.XY(); };
      // Half the cross product of two edges is the triangle's signed area, so a backward triangle
      // goes to folded instead of cancelling out a good one.
      const float part = Vector2::Cross(corner(1) - corner(0), corner(2) - corner(0)) / 2;
      (part > 0 ? area : folded) += Mathf::Abs(part);
    }
    return {area, folded};
  }

  Ref<CandyCanePath> cane;
};

TEST_F(CandyCane, AStraightRibbonIsAQuadAndItsCaps) {
  RunLua("cane:SetLocalPath{ V(0, 0), V(5, 0) }");
  // Only the end is round at first: 4 vertices for the quad and 98 for the cap, or 49
  // cross-sections of two. The indices add up the same way, 6 + 48 * 2 * 3 = 294.
  EXPECT_EQ(Vertices().size(), 102u);
  EXPECT_EQ(Body().mesh->Triangles().size(), 294u);
  EXPECT_EQ(Vertices()[2].uv0, (Vector4{1, 1}));
  EXPECT_EQ(Vertices()[2].uv1, (Vector4{-1, -1}));
  EXPECT_THAT(Tip(), IsAt(6, 0));
  // The cap continues the body's texture scale: its tip is 6 units along a path of 5, so u is 6 /
  // 5 = 1.2.
  EXPECT_THAT(Vertices().back().uv0, IsWithin(1e-5f, Vector4{1.2f, 0.5f}));
  EXPECT_THAT(Vertices().back().uv1, IsWithin(1e-5f, Vector4{0.5f, 0.05f}));
  EXPECT_EQ(Shown("_Repeat"), 2.5f);

  RunLua("cane:SetRoundCaps(true, true)");
  // The 5 by 2 quad plus two half discs of radius 1.
  EXPECT_NEAR(AreaAndFoldedArea().first, 10 + Mathf::kPi, 0.01f);
  EXPECT_LT(AreaAndFoldedArea().second, 1e-4f);
  RunLua("cane:SetRoundCaps(false, false)");
  EXPECT_EQ(Vertices().size(), 4u);
}

TEST_F(CandyCane, CellsBecomeAPathThatFillsThem) {
  RunLua("lay({0, 0}, {0, 1}, {1, 1})");
  // The path starts half a cell before the first centre, at the cell's edge, but ends on the last
  // centre, because the round cap of radius 1 covers the remaining half cell.
  EXPECT_THAT(cane->LocalPath(), ElementsAre(IsAt(-1, 0), IsAt(0, 0), IsAt(2, 0), IsAt(2, -2)));
  RunLua("cane:SetTailBoardEdgeOffset(0.5); lay({0, 0}, {0, 1})");
  // The offset pulls the end back from the centre at x = 2 to 1.5.
  EXPECT_THAT(cane->LocalPath(), ElementsAre(IsAt(-1, 0), IsAt(0, 0), IsAt(1.5f, 0)));
  RunLua("cane:SetRoundCaps(false, false); lay({0, 0})");
  // Without a cap the path itself has to reach the cell's far edge, so it gains a last point one
  // unit past the centre.
  EXPECT_THAT(cane->LocalPath(), ElementsAre(IsAt(-1, 0), IsAt(0, 0), IsAt(1, 0)));

  RunLua("cane:BeginRuntimeCellPath(); cane:AddRuntimeCellPoint(0, 0); cane:EndRuntimeCellPath()");
  // One added cell without a start direction gives this L of three points, and with the caps still
  // off both ends are pushed out by half a cell, from (-2, 2) to (-2, 3) and from (2, -2) to (3,
  // -2).
  EXPECT_THAT(cane->LocalPath(), ElementsAre(IsAt(-2, 3), IsAt(-2, 2), IsAt(-2, -2), IsAt(2, -2), IsAt(3, -2)));
  RunLua("cane.Transform.Position = V(1, 1); cane:SetWorldPath{ V(1, 1), V(1, 4) }");
  EXPECT_THAT(cane->LocalPath(), ElementsAre(IsAt(0, 0), IsAt(0, 3)));
}

TEST_F(CandyCane, ACornerIsAQuarterDiscRoundItsInnerPoint) {
  for (const float side : {1.0f, -1.0f}) {
    RunLua(Format("cane:SetLocalPath{{ V(-4, 0), V(0, 0), V(0, {0}) }}", 4 * side));
    // The ribbon's half width is 1, so the inner edges meet at (-1, side). Each of the corner's
    // cross-sections puts one vertex there, which makes the turn a fan and keeps the inner side
    // from folding.
    EXPECT_GE(
        std::ranges::count_if(Vertices(), [&](const Vertex& v) { return Distance2D(v.position, {-1, side}) < 1e-4f; }),
        49);
    // Each arm keeps 3 of its 4 units, an area of 6. The quarter disc of radius 2 adds pi and the
    // single round cap pi / 2.
    EXPECT_NEAR(AreaAndFoldedArea().first, 6 + Mathf::kPi + 6 + Mathf::kPi / 2, 0.02f);
    EXPECT_LT(AreaAndFoldedArea().second, 1e-3f);
    // The centre line rounds the corner on a quarter circle of radius 1, so it is pi / 2 long
    // there instead of 1 + 1.
    EXPECT_NEAR(Body().pathLength, 6 + Mathf::kPi / 2, 0.001f);
  }
}

TEST_F(CandyCane, TheTailSwingsSmoothlyThroughACornerAndSinksIntoTheHead) {
  RunLua("cane:SetLocalPath{ V(-4, 0), V(0, 0), V(0, 4) }");
  Vector3 before = Tip();
  // Stops short of 9, the path's 8 units plus the cap's radius, so that there is still a last
  // vertex to read.
  for (float indent = 0; indent < 8.9f; indent += 0.02f) {
    cane->SetTailIndentDistance(indent, false);
    // The exchange hands out the previous tip while storing the new one. The tip may move further
    // than the indent's 0.02, as the cap swings round in the corner.
    ASSERT_LT(Distance2D(std::exchange(before, Tip()), Tip()), 0.15f) << indent;
  }
  RunLua("cane:SetTailIndentSteps(2, false)");
  // Two steps of 2 units leave 4 of the path's 8, so the end sits on the corner point, still
  // heading along +x, with the cap one unit ahead.
  EXPECT_THAT(Tip(), IsAt(1, 0));

  RunLua("cane:SetTailIndentDistance(8.5, false)");
  // The end is now half a unit behind the start. Only the part of the cap beyond x = -4 remains:
  // it is sqrt(1 - 0.25) = 0.866 high at the cut and reaches 1 - 0.5 past it.
  EXPECT_THAT(Vertices().front().position, IsAt(-4, 0.866f));
  EXPECT_THAT(Tip(), IsAt(-3.5f, 0));
  RunLua("cane:SetRoundCaps(true, true)");
  EXPECT_TRUE(Vertices().empty());
}

TEST_F(CandyCane, AnIndentTakesItsTimeAndTakesOverNewTargets) {
  RunLua("cane:SetLocalPath{ V(0, 0), V(10, 0) }; cane:StepTailIndent(-3)");
  StepFrames(2, 0.125f);
  // The count of -3 acts as one step of 2 units. After 0.25 of its 0.5 seconds the tip has gone
  // from 11 to 10.
  EXPECT_THAT(Tip(), IsAt(10, 0));
  EXPECT_NEAR(Shown("_FlowOffset"), 1, 1e-4f);
  RunLua("cane:StepTailIndent()");
  StepFrames(10, 0.125f);
  // The second step adds to the first one's target rather than to the place reached so far: 11 - 2
  // - 2 = 7.
  EXPECT_THAT(Tip(), IsAt(7, 0));
  EXPECT_EQ(Shown("_FlowOffset"), 0);
}

TEST_F(CandyCane, WildNumbersGiveAnEmptyOrAWholeRibbon) {
  RunLua("cane:SetLocalPath{ V(0, 0), V(10, 0) }");
  RunLua("cane:StepTailIndent(0x7fffffff, false); cane:StepTailIndent(0x7fffffff, false)");
  // Two huge counts neither overflow nor pile up: the distance stops at the length of 10 plus the
  // cap's radius of 1.
  EXPECT_EQ(cane->tailIndentDistance, 11);
  RunLua("cane:SetTailIndentDistance(1/0, false)");
  EXPECT_TRUE(Vertices().empty());
  // An indent that is not a number counts as none, so the tip is back at 10 + 1.
  RunLua("cane:SetTailIndentDistance(0/0, false)");
  EXPECT_THAT(Tip(), IsAt(11, 0));
  // Nothing is expected of the shape here. The call only has to get through points that are not
  // finite or repeat.
  RunLua(
      "cane:SetLocalPath{ V(0, 0), V(0/0, 1), V(1, 1), V(1, 1), V(1/0, 0), V(2, 2) }; cane:StepTailIndent(1, false)");
}

TEST_F(CandyCane, ACollectBringsTheTailToTheTerminalAndEndsFadedAndInactive) {
  RunLua("cane:SetLocalPath{ V(0, 0), V(10, 0) }; cane:PlayCollectTo(V(3, 4), 1)");
  StepFrames(2, 0.25f);
  EXPECT_THAT(cane->GetTransform().LocalScale(), IsAt(0.59f, 0.59f, 0.59f));
  EXPECT_EQ(Shown("_FadeAlpha"), 1);
  EXPECT_EQ(Shown("_ClipStart"), 0.5f);
  EXPECT_EQ(Shown("_FlowOffset"), 0.5f * 0.75f * 4);
  StepFrames(3, 0.25f);
  // The path's last point, not the cap's tip, lands on the target. The 1.25 seconds stepped so far
  // exceed the duration of 1.
  EXPECT_THAT(cane->GetTransform().TransformPoint({10, 0}), IsAt(3, 4));
  EXPECT_EQ(Shown("_FadeAlpha"), 0);
  EXPECT_FALSE(cane->GetObject().ActiveSelf());

  RunLua("cane:ResetVisibility()");
  EXPECT_EQ(Shown("_FadeAlpha"), 1);
  EXPECT_TRUE(cane->GetObject().ActiveSelf());
}

TEST_F(CandyCane, OutsidePlayIndentsAndCollectsShowTheirEndAtOnce) {
  Application::SetPlaying(false);
  RunLua("cane:SetLocalPath{ V(0, 0), V(10, 0) }; cane:StepTailIndent()");
  EXPECT_THAT(Tip(), IsAt(9, 0));
  RunLua("cane:PlayCollectToTerminal(Engine.SceneObject().Transform)");
  EXPECT_THAT(cane->GetTransform().TransformPoint({10, 0}), IsAt(0, 0));
  EXPECT_EQ(Shown("_FadeAlpha"), 0);
  // Unlike during play, the object stays active here, although it has faded out.
  EXPECT_TRUE(cane->GetObject().ActiveSelf());

  LoadSceneText(
      R"({ "objects": [{ "name": "Draft", "CandyCanePath": { "tailIndentUnit": 2, "tailIndentSteps": 1 } }] })");
  EXPECT_EQ(Get<CandyCanePath>("Draft").tailIndentDistance, 2);
}

TEST_F(CandyCane, LayersKeepTheirChildrenAndClonesGetTheirOwnMeshes) {
  // A layer child too many and one too few: the next rebuild has to remove the first and create
  // the second again, which leaves three.
  SceneObject::Create("CandyCaneLayer_7", cane->GetTransform());
  DestroyImmediate(Named("CandyCaneLayer_00_Shadow"));
  // Layers count from 0 in Lua too, so Layers[1] is the body. The cross range is given the wrong
  // way round and reaches the material in order, and layer 9 does not exist and is passed over.
  RunLua(R"(local body = cane.Layers[1]
            body.textureCrossMin, body.textureCrossMax = 0.75, 0.25
            cane:SetLayerTexture("Body", Engine.Texture2D(8, 4)); cane:SetLayerTexture(9, nil)
            cane:FitTextureLengthsToAspect(); cane:SetSortingOrder(10); cane:StepTailIndent(1, false))");
  EXPECT_EQ(cane->GetTransform().ChildCount(), 3);
  EXPECT_EQ(Get<MeshRenderer>("CandyCaneLayer_00_Shadow").SortingOrder, 9);
  EXPECT_EQ(Body().textureLengthInUnits, 1);
  EXPECT_EQ(Shown("_TextureCrossMin"), 0.25f);

  const Ref<CandyCanePath> clone = Instantiate(cane);
  clone->SetLocalPath(MakeList<Vector3>({{0, 0}, {1, 0}}));
  EXPECT_EQ(clone->GetTransform().ChildCount(), 3);
  EXPECT_EQ(clone->Layers()->at(1)->texture, Body().texture);
  // Different vertex counts show that the clone's new path did not write into a mesh shared with
  // the original.
  EXPECT_NE(clone->Layers()->at(1)->mesh->VertexCount(), Body().mesh->VertexCount());
}

TEST_F(CandyCane, TheRecommendedSettingsKeepOnlyTheShadowAndAPlainBody) {
  LoadSceneText(R"({ "objects": [{ "name": "Plain", "CandyCanePath": { "roundCapMode": "None" } }] })");
  cane = Get<CandyCanePath>("Plain");
  RunLua(R"(cane = get("Plain", Match3.Effects.CandyCane.CandyCanePath)
            cane:SetLayerAlpha("Spec", 7); assert(cane.Layers[2].alpha == 1)
            cane.Layers[1].proceduralStripe = true
            cane:ApplyRecommendedSettings(); assert(cane.Layers[2].alpha == 0))");
  EXPECT_NEAR(cane->Layers()->at(0)->material->MainColor().a, 0.55f * 0.55f, 1e-6f);
  EXPECT_EQ(Shown("_ProceduralStripe"), 0);
  EXPECT_TRUE(cane->RoundEnd());
}

TEST_F(CandyCane, TheShaderDrawsBodyCapAndShadowAndClipsFromTheStart) {
  LoadSceneText(
      R"({ "objects": [{ "Transform": { "LocalPosition": [0, 0, -10] }, "Camera": { "BackgroundColor": "#0000ff" } }] })");
  // The world origin is the middle of the screen at (400, 300), with 60 pixels to a unit.
  const auto at = [](float x, float y) { return Vector2{400, 300} + Vector2{x, y} * 60; };
  cane->SetLayerTexture(1, PictureOf({"R"}));
  cane->SetBodyCapRimTexture(PictureOf({"G"}));
  RunLua("cane:SetLocalPath{ V(-4, 0), V(4, 0) }");
  const Screenshot whole;
  EXPECT_THAT(whole.At(at(-3, 0)), IsColor(Color::Red()));
  EXPECT_THAT(whole.At(at(4.5f, 0)), IsColor(Color::Green()));
  // Inside the cap's bounding square but outside its disc: (0.9, 0.9) from the centre is 1.27
  // away, more than the radius of 1.
  EXPECT_THAT(whole.At(at(4.9f, 0.9f)), IsColor(Color::Blue()));

  cane->SetCapMaskTexture(PictureOf({" "}));
  cane->SetUseCapMask(true);
  // With an end scale of 1 and the path's own end as the target, the ribbon stays in place and
  // only the clipping changes the picture.
  cane->collectEndScale = 1;
  RunLua("cane:PlayCollectTo(V(4, 0), 1)");
  Step(0.5f);
  const Screenshot half;
  // Half of the way from -4 to 4 is clipped, so x = -1 shows the background and x = 1 still the
  // body.
  EXPECT_THAT(half.At(at(-1, 0)), IsColor(Color::Blue()));
  EXPECT_THAT(half.At(at(1, 0)), IsColor(Color::Red()));
  // The empty mask hides the cap's own colour, and what is left there is the shadow darkening the
  // blue background.
  EXPECT_THAT(half.At(at(4.3f, 0)), IsColor({0, 0, 1 - 0.606f, 1}));
}

}  // namespace
}  // namespace Testing
