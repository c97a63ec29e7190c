/*
 * Checks images and mesh effects by the vertices they leave in their renderer. The fixture
 * registers a sheet of 200 by 100 with two sprites, which the canvases then name as "sheet#frame"
 * and "sheet#tile". A test loads its canvas, changes settings from Lua or C++, lets a Step rebuild
 * the mesh and reads the vertices again. Expected texture coordinates follow from the sprites'
 * places on the sheet.
 */
#include "platform/base/format.h"
#include "platform/render/draw_list.h"
#include "tests/support/display/pixels.h"
#include "tests/support/scene/near.h"
#include "tests/ui/kit_test.h"
#include "ui/graphics/image_ex.h"
#include "ui/graphics/mesh_effects.h"
#include "ui/graphics/ui_utils.h"

namespace Testing {
namespace {

using namespace Engine;
using namespace LumoKit::UI;
using testing::ElementsAre;
using testing::FloatEq;
using testing::Pointwise;

class KitGraphics : public KitTest {
 protected:
  // The sheet has to be there before a canvas asks for its sprites. The frame fills the left half
  // with a border of 10; the tile is 30 by 30 in the right half.
  KitGraphics() {
    AddContent("sheet.png", Texture2D(200, 100).EncodeToPNG());
    AddContent("sheet.atlas.json", R"({ "Sprites": { "frame": { "Rect": [0, 0, 100, 100], "Border": [10, 10, 10, 10] },
                                                     "tile": { "Rect": [100, 20, 30, 30] } } })");
  }

  // Each position and texture coordinate along x, once.
  static std::vector<std::pair<float, float>> ColumnsOf(std::string_view path) {
    // The map sorts the columns by x and merges the vertices that share one. Multiplying by the
    // sheet's width of 200 turns u into pixels, so that 0.05 reads as 10.
    std::map<float, float> columns;
    for (const Vertex& vertex : VerticesOf(path)) columns[vertex.position.x] = Mathf::Round(vertex.uv0.x * 200);
    return {columns.begin(), columns.end()};
  }
};

TEST_F(KitGraphics, AnImagePicksItsPresets) {
  LoadCanvas(
      R"({ "name": "I", "ImageEx": { "sprites": ["sheet#frame", "sheet#tile"], "pixelsPerUnitMultipliers": [2] } })");
  // Indices out of range go to the nearest preset: 3 picks the second of two sprites and -1 the
  // sole multiplier. The image has no colours at all, so SelectColor must simply do no harm.
  RunLua(
      "local image = get('I', UI.ImageEx); image:SelectSprite(3); image:SelectColor(0); "
      "image:SelectPixelsPerUnitMultiplier(-1)");
  EXPECT_EQ(Get<ImageEx>("I").Sprite()->Name(), "tile");
  EXPECT_EQ(Get<ImageEx>("I").PixelsPerUnitMultiplier(), 2);
}

TEST_F(KitGraphics, AGradientColoursByPositionAndFollowsItsSettings) {
  LoadCanvas(R"({ "name": "I", "Image": { "Color": "#000000" }, "GradientImageEffect": {} })");
  // The vertices run from the lower left corner to the upper left, the upper right and the lower
  // right. The image itself is black, so a gradient that multiplied instead of replacing would
  // show black throughout.
  const auto colors = [] {
    std::vector<Color> found;
    for (const Vertex& vertex : VerticesOf("I")) found.push_back(vertex.color.ToColor());
    return found;
  };
  EXPECT_THAT(colors(), ElementsAre(Color::Blue(), Color::Red(), Color::Green(), Color::White()));
  RunLua("get('I', UI.GradientImageEffect).rightBottom = Engine.Color(1, 1, 0, 1)");
  Step();
  EXPECT_EQ(colors().back(), Color::Yellow());
  // With no width, left and right coincide, and the left colours must win without a division by
  // zero.
  Get<RectTransform>("I").SetSizeDelta({0, 100});
  Step();
  EXPECT_THAT(colors(), ElementsAre(Color::Blue(), Color::Red(), Color::Red(), Color::Blue()));
}

TEST_F(KitGraphics, APatternRepeatsTheSpriteOrKeepsTheImageWhenItsGridHasNoEnd) {
  LoadCanvas(R"({ "name": "I", "Image": { "Sprite": "sheet#tile" },
                  "RepeatedShadingEffect": { "oddOffset": 10, "angle": 90, "scale": 0.5 } })");
  ASSERT_EQ(VerticesOf("I").size(), 25u * 4);
  // The tile is drawn at half size, so its upper right corner lies (7.5, 7.5) from its centre, and
  // a quarter turn counterclockwise takes it to (-7.5, 7.5). Its texture coordinate is still that
  // corner's: (100 + 30) / 200 = 0.65, and (100 - 20) / 100 = 0.8, as the sheet's rectangles count
  // from the top.
  const Vertex& top_right_of_sixth = VerticesOf("I")[5 * 4];
  EXPECT_THAT(top_right_of_sixth.position, IsAt(-30 - 7.5f, -70 + 7.5f));
  EXPECT_EQ(top_right_of_sixth.uv0, (Vector4{0.65f, 0.8f}));

  // Tiles are 30 plus the space apart. These spaces make that distance zero, negative, 0.001, not
  // a number or infinite; at 0.001 a box of 100 would need some ten thousand million tiles. The
  // image keeps its single quad instead.
  for (const char* space : {"-30, 0", "0, -31", "-29.999, -29.999", "0, 0/0", "1/0, 0"}) {
    RunLua(Format("get('I', UI.RepeatedShadingEffect).space = Engine.Vector2({0})", space));
    Step();
    EXPECT_EQ(VerticesOf("I").size(), 4u) << space;
  }
}

// On the sheet the tile runs from 0.5 to 0.65, yet the second set of coordinates must span 0 to 1,
// so that a sweep doesn't depend on where the sprite was packed.
TEST_F(KitGraphics, ALightSweepMapsAnAtlasSpriteFromZeroToOneEvenWhenDisabled) {
  LoadCanvas(R"({ "name": "I", "Image": { "Sprite": "sheet#tile" }, "LightSweep": { "Enabled": false } })");
  EXPECT_EQ(VerticesOf("I")[0].uv1, (Vector4{0, 0}));
  EXPECT_EQ(VerticesOf("I")[2].uv1, (Vector4{1, 1}));
}

TEST(UiUtils, ParseCutsTheSliceLinesToASpan) {
  const float positions[] = {0, 10, 90, 100}, coordinates[] = {0, 0.1f, 0.9f, 1};
  // Lines strictly inside the span are kept and its two ends are added. A cut between lines is
  // interpolated: 50 is halfway from 10 to 90, so it gets 0.5. Ends given in reverse are swapped,
  // ends outside take the nearest coordinate, and an empty span still gives two lines.
  const struct {
    float l, r;
    std::vector<float> positions, coordinates;
  } cases[] = {{0, 50, {0, 10, 50}, {0, 0.1f, 0.5f}},
               {50, 0, {0, 10, 50}, {0, 0.1f, 0.5f}},
               {-20, 120, {-20, 0, 10, 90, 100, 120}, {0, 0, 0.1f, 0.9f, 1, 1}},
               {10, 10, {10, 10}, {0.1f, 0.1f}},
               {200, 300, {200, 300}, {1, 1}}};
  for (const auto& expected : cases) {
    const UiUtils::SliceLines cut = UiUtils::Parse(positions, coordinates, expected.l, expected.r);
    EXPECT_EQ(cut.positions, expected.positions);
    EXPECT_THAT(cut.coordinates, Pointwise(FloatEq(), expected.coordinates));
  }
  // With no lines there is nothing to interpolate, and an infinite end has no place between them.
  EXPECT_THROW(UiUtils::Parse({}, {}, 0, 1), ArgumentError);
  EXPECT_THROW(UiUtils::Parse(positions, coordinates, 0, Mathf::kInfinity), ArgumentError);
  EXPECT_EQ(UiUtils::CalcRect({200, 100}, {0.5f, 0.5f}, {0, 0}, {1, 1}, {10, 10}, {-10, -10}),
            (Rect{-80, -30, 180, 80}));
}

TEST_F(KitGraphics, SlicedImagesShowTheirPartOfALargerFrame) {
  LoadCanvas(
      R"({ "name": "Frame", "RectTransform": { "SizeDelta": [180, 100] }, "Image": { "Sprite": "sheet#frame" }, "children": [
    { "name": "Left", "RectTransform": { "AnchorMin": [0, 0], "AnchorMax": [0.5, 1], "SizeDelta": [0, 0] },
      "TruncatedSliced9": { "Sprite": "sheet#frame", "Type": "Sliced" } },
    { "name": "Right", "RectTransform": { "AnchorMin": [0.5, 0], "AnchorMax": [1, 1], "SizeDelta": [0, 0] },
      "PartialSliced9": { "target": "..", "alphaSprite": "sheet#tile" } }] })");
  using Column = std::pair<float, float>;
  // Each half is 90 wide, from -45 to 45. The frame's middle stretches from 10 to 90 on the sheet,
  // so the cut at its centre falls on 50. The left part keeps just the left border, the right part
  // just the right one.
  EXPECT_THAT(ColumnsOf("Left"), ElementsAre(Column{-45, 0}, Column{-35, 10}, Column{45, 50}));
  EXPECT_THAT(ColumnsOf("Right"), ElementsAre(Column{-45, 50}, Column{35, 90}, Column{45, 100}));
  // Two columns and three rows make six quads. The last one ends in the upper right corner, where
  // the alpha sprite's own coordinates reach 1.
  EXPECT_EQ(VerticesOf("Right")[5 * 4 + 2].uv1, (Vector4{1, 1}));
  // Built before the window pops in.
  Get<RectTransform>("Frame").SetLocalScale({});
  // Forces a rebuild while the frame's scale is zero, when a place in the world can't be turned
  // back into a local one. The columns must come out as before.
  Get<Graphic>("Right").SetVerticesDirty();
  Step();
  EXPECT_THAT(ColumnsOf("Right"), ElementsAre(Column{-45, 50}, Column{35, 90}, Column{45, 100}));
  EXPECT_EQ(Get<Graphic>("Right").MainTexture(), Texture2D::WhiteTexture());
  DrawList drawn;
  // The alpha texture is looked for in a drawn batch because it travels with the paint's
  // overrides.
  Get<Graphic>("Right").Renderer().Draw(drawn, Matrix4::Identity(), 1);
  EXPECT_TRUE(Deref(drawn.Batches()[0].paint.overrides).GetTexture("_AlphaTex"));
}

TEST_F(KitGraphics, APartOfTheCanvassFrameFollowsItsWindow) {
  LoadCanvas(R"({ "name": "Still", "PartialSliced9": { "mainSprite": "sheet#frame" } },
                { "name": "Window", "RectTransform": { "LocalScale": [0, 0, 0] }, "children": [
                  { "name": "Part", "PartialSliced9": { "mainSprite": "sheet#frame" } }] })");
  // Nothing here marks the part itself as changed. It has to notice its window's scale, and the
  // last step must replace what was built at half size.
  for (const float scale : {0.5f, 1.0f}) {
    Get<RectTransform>("Window").SetLocalScale(Vector3::One() * scale);
    Step();
  }
  EXPECT_EQ(ColumnsOf("Part"), ColumnsOf("Still"));
}

TEST_F(KitGraphics, SlicedImagesOutsideTheirSurroundingsDrawNothingOrFail) {
  LoadSceneText(R"({ "objects": [{ "name": "Plain", "children": [
    { "name": "Partial", "PartialSliced9": {} }, { "name": "Box", "RectTransform": {} }] }] })");
  // No canvas is above this object, so the rebuild is called by hand.
  Get<Graphic>("Partial").Rebuild();
  EXPECT_TRUE(VerticesOf("Partial").empty());
  // The box's parent has no RectTransform, so there is no rectangle to measure it against.
  EXPECT_THROW(UiUtils::CalcRect(Get<RectTransform>("Box")), InvalidCastError);
}

}  // namespace
}  // namespace Testing
