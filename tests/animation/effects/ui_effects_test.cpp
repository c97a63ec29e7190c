/*
 * Checks the UI effects through what they hand to rendering: the vertices of an extruded arch, the
 * texture coordinates and materials of images with a second picture, and the line drawn around
 * hinted cells. Scenes are built from JSON, and the hint tests start and close their hint from
 * Lua.
 */
#include "platform/base/text.h"
#include "platform/motion/clips/animator.h"
#include "platform/render/line_renderer.h"
#include "tests/animation/effects/effects_test.h"
#include "tests/support/scene/near.h"

namespace Testing {
namespace {

using namespace Engine;

TEST_F(EffectsTest, AnArchIsBuiltForEachWholeSizeThatIsLargeEnough) {
  LoadCanvas(R"({ "name": "Arch", "RectTransform": { "SizeDelta": [320, 160] }, "Image": {}, "RoundExtrude": {} })");
  Graphic& arch = Get<Graphic>("Arch");
  // 103 columns of three vertices. Each of the 102 gaps between them holds two quads, or four
  // triangles, which gives the 408 below.
  ASSERT_EQ(VerticesOf("Arch").size(), 309u);
  EXPECT_EQ(arch.Renderer().GetLayer().mesh.Triangles().size(), 408u * 3);
  EXPECT_EQ(VerticesOf("Arch")[0].uv1, (Vector4{-160, -180, 2}));
  // Column 51 is the middle one of 0 to 102, so its x is 0.
  EXPECT_THAT(VerticesOf("Arch")[51 * 3 + 2].position, IsAt(0, -65));
  EXPECT_EQ(VerticesOf("Arch")[51 * 3 + 1].uv0, (Vector4{0.5f, 0.5f}));

  // New vertices take this colour, so a case that still shows white was not built again.
  arch.SetColor(Color::Red());
  const struct {
    Vector2 size;
    size_t vertices;
    Color color;
  } cases[] = {{{320.9f, 160.9f}, 309, Color::White()}, {{320, 248}, 315, Color::Red()},
               {{326, 160}, 312, Color::Red()},         {{319, 400}, 4, Color::Red()},
               {{400, 159}, 4, Color::Red()},           {{1e9f, 200}, 4, Color::Red()}};
  for (const auto& [size, vertices, color] : cases) {
    arch.Box().SetSizeDelta(size);
    Step();
    EXPECT_EQ(VerticesOf("Arch").size(), vertices) << size.ToString();
    EXPECT_EQ(VerticesOf("Arch")[0].color.ToColor(), color) << size.ToString();
  }
}

TEST_F(EffectsTest, ImagesFeedTheirSecondPictureToTheirOwnMaterial) {
  AddContent("sheet.png", Texture2D(4, 4).EncodeToPNG());
  AddContent("sheet.atlas.json", R"({ "Sprites": { "part": { "Rect": [1, 1, 1, 2] } } })");
  LoadCanvas(
      R"({ "name": "Layered", "LayeredImage": { "colorSprite": "sheet#part" } }, { "name": "Bare", "LayeredImage": { "Sprite": "sheet" } },
                { "name": "Flowing", "UfxFlowing": { "Effect": "sheet" } })");
  // Vertex 2 is the upper right corner. In the 4 by 4 sheet the part ends at pixel 1 + 1 across
  // and 1 + 2 up, so the first pair is 2 / 4 and 3 / 4; the second pair belongs to the other
  // picture.
  EXPECT_EQ(VerticesOf("Layered")[2].uv0, (Vector4{0.5f, 0.75f, 1, 1}));
  EXPECT_EQ(VerticesOf("Bare")[2].uv0, (Vector4{0, 0, 1, 1}));
  EXPECT_EQ(Get<Graphic>("Bare").MainTexture(), Texture2D::WhiteTexture());
  EXPECT_EQ(Get<Graphic>("Flowing").Material()->GetTexture("_SecoTex"), Get<Graphic>("Layered").MainTexture());
  // The effect's texture must go to a material of its own, or each graphic using the default one
  // would get it too.
  EXPECT_EQ(Material::Default()->GetTexture("_SecoTex"), nullptr);
}

class Hints : public EffectsTest {
 protected:
  Hints() {
    LoadSceneText(R"({ "objects": [{ "name": "Hint", "Animator": {}, "LineRenderer": {},
                                     "EliminateReminder": { "_lineRenderer": ["."], "_gridWdth": 2 } }] })");
    // Cells are written as pairs of digits, row first, so '11 12' means row 1 at columns 1 and 2.
    RunLua(R"(hint = get("Hint", Match3.EliminateReminder)
              function show(digits)
                local cells = {}
                for row, column in digits:gmatch('(%d)(%d)') do cells[#cells + 1] = Engine.Vector2(tonumber(row), tonumber(column)) end
                hint:StartPropmrtView(cells)
              end)");
  }

  // Joins the corners as x,y pairs, so that a wrong order or starting point fails too.
  static std::string Outline() {
    std::vector<std::string> points;
    for (const Vector3 point : Get<LineRenderer>("Hint").Positions)
      points.push_back(Format("{0},{1}", point.x, point.y));
    return Text::Join(" ", points);
  }
};

TEST_F(Hints, TraceTheOutlineFromTheirFirstCorner) {
  const struct {
    const char* cells;
    Vector3 position;
    const char* outline;
  } cases[] = {
      {"11 12 13", {6, -2}, "0.5,-0.5 0.5,0.5 -2.5,0.5 -2.5,-0.5"},
      {"00 10 11", {2, -2}, "0.5,-0.5 0.5,0.5 -0.5,0.5 -0.5,1.5 -1.5,1.5 -1.5,-0.5"},
      {"22 23 33 24", {8, -4}, "0.5,-0.5 0.5,0.5 -2.5,0.5 -2.5,-0.5 -1.5,-0.5 -1.5,-1.5 -0.5,-1.5 -0.5,-0.5"},
  };
  for (const auto& [cells, position, outline] : cases) {
    RunLua(Format("show '{0}'", cells));
    EXPECT_EQ(Outline(), outline);
    EXPECT_EQ(Named("Hint")->GetTransform().LocalPosition(), position);
  }
  RunLua("show '01 10 11 12 21'");
  // A plus of five cells has twelve corners, and points along a straight edge are not added.
  EXPECT_EQ(Get<LineRenderer>("Hint").PositionCount(), 12);
}

TEST_F(Hints, StayUntilTheyAreClosed) {
  const LineRenderer& line = Get<LineRenderer>("Hint");
  const Animator& animator = Get<Animator>("Hint");
  EXPECT_FALSE(line.Enabled() || animator.Enabled());
  // An empty or missing list neither closes nor changes the hint that is already showing.
  RunLua("show '00'; show ''; hint:StartPropmrtView(nil)");
  EXPECT_TRUE(line.Enabled() && line.Loop && animator.Enabled());
  EXPECT_EQ(line.PositionCount(), 4);
  RunLua("hint:ClosePropmrtView()");
  EXPECT_FALSE(line.Enabled() || animator.Enabled() || line.PositionCount() > 0);
}

}  // namespace
}  // namespace Testing
