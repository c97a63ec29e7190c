/*
 * Checks how sprites, masks, lines, trails, tilemaps and meshes turn into pixels, and in which
 * order they cover each other. Most tests set up a few renderers, read the screen, change one
 * property and read it again, so each step builds on the state left by the one before. FrameStats
 * shows how many batches the last frame took, and the closing test bypasses the screen and
 * collects a draw list directly from the Stage.
 */
#include "platform/render/line_renderer.h"
#include "platform/render/mesh_renderer.h"
#include "platform/render/sorting_group.h"
#include "platform/render/sprite_mask.h"
#include "platform/render/stage.h"
#include "platform/render/tilemap.h"
#include "tests/platform/render/drawing_fixture.h"
#include "tests/support/allocation_counter.h"

namespace Engine {
namespace {

using namespace Testing;
using Renderers = DrawingFixture;

TEST_F(Renderers, SpritesFollowTransformFlipAndTint) {
  const auto sprite = SpriteOf({"RG", "BW"});
  Show(sprite, {-2, 1, 0});
  Show(sprite, {0, 1, 0})->FlipX = true;
  Show(sprite, {2, 1, 0})->GetTransform().SetEulerAngles({0, 0, 90});
  // Tinting multiplies: red and green pass through yellow unchanged, blue turns black and white
  // turns yellow.
  Show(sprite, {-2, -1, 0})->Color = Color::Yellow();
  // A negative height turns the sprite upside down, and the double width spreads it over columns 2
  // to 5.
  Show(sprite, {1, -1, 0})->GetTransform().SetLocalScale({2, -1, 1});
  EXPECT_EQ(Seen(), (Rows{"RGGRGW", "BWWBRB", "RGBBWW", ".YRRGG"}));
  // Flips, turns and tints must not split the batch of sprites that share a picture.
  EXPECT_EQ(FrameStats::Counts().Batches, 1);
}

TEST_F(Renderers, SlicedSpritesStretchAndTiledOnesRepeatInsideTheBorder) {
  const auto frame = Show(SpriteOf({"WYYW", "CRGC", "WMMW"}, {1, 1, 1, 1}));
  // The border keeps its width of one unit, so the centre grows from 2 by 1 to 4 by 2.
  frame->SetSize({6, 4});
  frame->DrawMode = SpriteDrawMode::Sliced;
  EXPECT_EQ(Seen(), (Rows{"WYYYYW", "CRRGGC", "CRRGGC", "WMMMMW"}));
  frame->DrawMode = SpriteDrawMode::Tiled;
  // The centre is now 3 wide, so its RG repeats as RGR, cut off in the middle of the second copy.
  frame->SetSize({5, 4});
  frame->GetTransform().SetPosition({-0.5f, 0, 0});
  EXPECT_EQ(Seen(), (Rows{"WYYYW.", "CRGRC.", "CRGRC.", "WMMMW."}));
  EXPECT_EQ(frame->Bounds(), Bounds::FromMinMax({-3, -2, 0}, {2, 2, 0}));
}

TEST_F(Renderers, LayerBeatsOrderWhichBeatsQueueWhichBeatsDistance) {
  SortingLayer::Define({"Back", "Default", "Front"});
  const auto red = Square('R'), green = Square('G');
  // Everything else being equal, the square made later is on top.
  EXPECT_EQ(SeenAtOrigin(), 'G');
  // The camera is at z -10, so -1 is nearer to it than 0.
  red->GetTransform().SetPosition({0, 0, -1});
  EXPECT_EQ(SeenAtOrigin(), 'R');
  // From here on, each change gives the lower square a stronger criterion, which must overrule the
  // weaker ones still in place. Material() gives green a copy of its own, so red's queue stays as
  // it was.
  green->Material()->SetRenderQueue(3001);
  EXPECT_EQ(SeenAtOrigin(), 'G');
  red->SortingOrder = 1;
  EXPECT_EQ(SeenAtOrigin(), 'R');
  red->SetSortingLayerName("Back");
  EXPECT_EQ(SeenAtOrigin(), 'G');
  green->SetEnabled(false);
  EXPECT_EQ(SeenAtOrigin(), 'R');
  DestroyImmediate(red->GetObject());
  EXPECT_EQ(SeenAtOrigin(), '.');
}

TEST_F(Renderers, AGroupSortsAsOneThing) {
  const auto outer = Make<SortingGroup>(), inner = Make<SortingGroup>("Inner", outer->GetTransform());
  Square('R', {}, 100)->GetTransform().SetParent(inner->GetTransform());
  Square('G', {}, 5)->GetTransform().SetParent(outer->GetTransform());
  Square('B', {}, 2);
  // The outer group counts as order 0 here, so blue with 2 is above it whatever the orders inside.
  EXPECT_EQ(SeenAtOrigin(), 'B');
  outer->SortingOrder = 3;
  // Inside the outer group the inner one has order 0 against green's 5; red's 100 counts only
  // within the inner group.
  EXPECT_EQ(SeenAtOrigin(), 'G');
  // Without the inner group, red's 100 is compared with green's 5 directly.
  inner->SetEnabled(false);
  EXPECT_EQ(SeenAtOrigin(), 'R');
}

TEST_F(Renderers, MasksActByShapeRangeAndGroup) {
  const auto mask = Make<SpriteMask>();
  // The blank is transparent and leaves a hole at the mask's upper right, in column 3 of row 1.
  mask->Sprite = SpriteOf({"W ", "WW"});
  const auto wide = SpriteOf(Rows(2, "WWWW"));
  const auto inside = Show(wide, {}, 1), outside = Show(wide, {}, 2);
  inside->Color = Color::Red();
  inside->MaskInteraction = SpriteMaskInteraction::VisibleInsideMask;
  outside->Color = Color::Green();
  outside->MaskInteraction = SpriteMaskInteraction::VisibleOutsideMask;
  EXPECT_EQ(Seen(), (Rows{"......", ".GRGG.", ".GRRG.", "......"}));

  const Rows unmasked{"......", ".GGGG.", ".GGGG.", "......"};
  mask->IsCustomRangeActive = true;
  // Green's order 2 is beyond the front of the range, so it is drawn whole and covers red.
  mask->FrontSortingOrder = 1;
  EXPECT_EQ(Seen(), unmasked);

  mask->IsCustomRangeActive = false;
  // A mask in a group acts on that group alone, and neither sprite belongs to it yet.
  mask->GetObject().AddComponent<SortingGroup>();
  EXPECT_EQ(Seen(), unmasked);
  // Now green is cut by the mask, but red is still outside the group. With no mask to be inside
  // of, red stays hidden and the gap is black.
  outside->GetTransform().SetParent(mask->GetTransform());
  EXPECT_EQ(Seen(), (Rows{"......", ".G.GG.", ".G..G.", "......"}));
}

TEST_F(Renderers, OverridesAndOwnMaterialsLeaveTheSharedOneAlone) {
  const auto shared = Material::Default()->Copy();
  const auto white = SpriteOf({"WW", "WW"});
  const auto plain = Show(white, {-2, 0, 0}), overridden = Show(white), own = Show(white, {2, 0, 0});
  for (const auto& renderer : {plain, overridden, own}) renderer->SetSharedMaterial(shared);
  MaterialPropertyBlock block;
  block.SetColor("_Color", Color::Green());
  overridden->SetPropertyBlock(block);
  // The copy is made here, before the shared material turns red, so it keeps its own blue.
  own->Material()->SetMainColor(Color::Blue());
  shared->SetMainColor(Color::Red());
  EXPECT_EQ(Seen()[1], "RRGGBB");
  // Asking again must return the same copy, not make another.
  EXPECT_EQ(own->Material(), own->Material());
  // An empty block takes the override away, so the second sprite looks like the first again and
  // joins its batch.
  overridden->SetPropertyBlock({});
  EXPECT_EQ(Seen()[1], "RRRRBB");
  EXPECT_EQ(FrameStats::Counts().Batches, 2);
}

TEST_F(Renderers, SubMeshesTakeTheirOwnMaterialsAndOpaqueOnesHideWhatIsBehind) {
  const auto renderer = Make<MeshRenderer>();
  const auto mesh = renderer->GetObject().AddComponent<MeshFilter>()->Mesh();
  // The first triangle ends near x 0 and lies at z 0. The second spans the whole screen at z 1,
  // farther away, so it may show only to the right of the first.
  mesh->SetVertices({{-3, -9, 0}, {-3, 9, 0}, {0.1f, 0, 0}, {-9, -9, 1}, {-9, 9, 1}, {20, 0, 1}});
  mesh->SetSubMeshCount(2);
  mesh->SetTriangles({0, 1, 2}, 0);
  mesh->SetTriangles({3, 4, 5}, 1);
  const auto opaque = std::make_shared<Material>(Shader::Find("Unlit/Texture"));
  renderer->SetSharedMaterials({opaque, opaque});
  MaterialPropertyBlock block;
  block.SetColor("_Color", Color::Red());
  // The block applies to material slot 1 alone, although both slots hold the same material.
  renderer->SetPropertyBlock(block, 1);
  EXPECT_EQ(Seen()[1], "WWWRRR");

  // The mesh has 6 vertices, so index 6 is one too many; 3 vertices would leave triangles pointing
  // past the end; one UV does not match 6 vertices; and channel 4 is past the last.
  EXPECT_THROW(mesh->SetTriangles({0, 1, 6}), ArgumentError);
  EXPECT_THROW(mesh->SetVertices({{}, {}, {}}), ArgumentError);
  EXPECT_THROW(mesh->SetUVs(1, {{}}), ArgumentError);
  EXPECT_THROW(mesh->GetUVs(4), OutOfRangeError);
}

TEST_F(Renderers, ATranslucentLoopHasRoundCornersAndNeverOverlapsItself) {
  const auto line = Make<LineRenderer>();
  line->Positions = {{-2.5f, -1.5f, 0}, {2.5f, -1.5f, 0}, {2.5f, 1.5f, 0}, {-2.5f, 1.5f, 0}};
  line->Loop = true;
  EXPECT_EQ(Seen(), (Rows{"WWWWWW", "W....W", "W....W", "WWWWWW"}));
  // The outline is 6 by 4 units with a hole of 4 by 2, so 24 - 8 = 16 square units of 100 pixels.
  EXPECT_EQ(Screenshot().Count(Color::White()), 1600);

  line->NumCornerVertices = 10;
  line->StartColor = line->EndColor = {1, 1, 1, 0.5f};
  for (const char* turns : {"left", "right"}) {
    const Screenshot shot;
    // Any spot painted twice would be brighter than half white, so gray and black together must
    // account for every pixel.
    EXPECT_EQ(shot.Count(Color::Gray()) + shot.Count(Color::Black()), 60 * 40) << turns;
    // Each corner loses a square of 5 pixels less its quarter disc.
    EXPECT_NEAR(shot.Count(Color::Gray()), 1600 - (100 - 25 * Mathf::kPi), 4) << turns;
    // The second round follows the same outline the other way, so its corners turn right instead
    // of left.
    std::ranges::reverse(line->Positions);
  }

  // Loop is still set, but two points must come out as an open line with caps: a square of 20 by
  // 20 pixels and two half discs of radius 10, about 714 in all.
  line->Positions = {{-1, 0, 0}, {1, 0, 0}};
  line->WidthMultiplier = 2;
  line->NumCapVertices = 10;
  EXPECT_NEAR(Screenshot().Count(Color::Gray()), 400 + 100 * Mathf::kPi, 6);
}

TEST_F(Renderers, ATrailFollowsItsObjectAndFadesWithTime) {
  const auto trail = Make<TrailRenderer>();
  // After four steps of one second the points are 3, 2, 1 and 0 seconds old. The one at x -3 is
  // past 2.5, so the trail starts at -1.
  trail->Time = 2.5f;
  for (float x : {-3.0f, -1.0f, 1.0f, 3.0f}) {
    trail->GetTransform().SetPosition({x, 0.5f, 0});
    Step(1);
  }
  EXPECT_EQ(Seen(), (Rows{"......", "..WWWW", "......", "......"}));
  // With the object at rest, the newest point reaches an age of 3 seconds and nothing is left.
  StepFrames(3, 1);
  EXPECT_EQ(Seen()[1], "......");
}

TEST_F(Renderers, TilesKeepTheirOwnColourAndMatrix) {
  const auto map = Make<TilemapRenderer>()->GetComponent<Tilemap>();
  map->CellSize = {2, 2};
  map->GetTransform().SetPosition({-1, 0, 0});
  const auto tile = std::make_shared<Tile>();
  tile->Sprite = SpriteOf({"WR", "WW"});
  for (Vector3Int cell : {Vector3Int{-1, 0}, {0, 0}, {1, -1}}) map->SetTile(cell, tile);
  map->SetColor({0, 0}, Color::Yellow());
  // This cell holds no tile, so its colour must not show anywhere.
  map->SetColor({0, -1}, Color::Yellow());
  map->SetTransformMatrix({1, -1}, Matrix4::Scale({-1, 1, 1}));
  const Rows expected{"WRYR..", "WWYY..", "....RW", "....WW"};
  EXPECT_EQ(Seen(), expected);
  EXPECT_EQ(FrameStats::Counts().Batches, 1);
  // In the map's own space this is (-0.5, -0.5), or -0.25 of a cell, which has to round down to -1
  // and not towards 0.
  EXPECT_EQ(map->WorldToCell({-1.5f, -0.5f, 0}), (Vector3Int{-1, -1, 0}));

  // The copy needs cells, colours and matrices of its own to look the same once the original is
  // gone.
  Instantiate(map);
  DestroyImmediate(map->GetObject());
  EXPECT_EQ(Seen(), expected);
}

TEST_F(Renderers, CollectingASettledSceneAllocatesNothing) {
  const auto group = Make<SortingGroup>();
  Make<SpriteMask>()->Sprite = SpriteOf({"W"});
  Make<LineRenderer>()->Positions = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}};
  // Falling orders make the collection really sort instead of meeting a list already in order.
  for (int32_t i = 0; i < 20; ++i) Square('R', {}, -i)->GetTransform().SetParent(group->GetTransform());
  Square('G')->MaskInteraction = SpriteMaskInteraction::VisibleInsideMask;
  const View view{camera.Get(), camera->WorldToClipMatrix(), Screen::Size()};
  DrawList list;
  // The first pass may allocate while buffers grow; counting starts after it, so the second has to
  // manage with what is there.
  Stage::Get().Collect(view, list);
  const AllocationCounter allocations;
  Stage::Get().Collect(view, list);
  EXPECT_EQ(allocations.Count(), 0);
}

}  // namespace
}  // namespace Engine
