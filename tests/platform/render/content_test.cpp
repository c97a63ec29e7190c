/*
 * Writes content files as text or encoded pictures, loads them through scenes, Resources and
 * Shader, and checks either the picture they produce or the error they raise. Each test adds its
 * files before anything asks for them by name, without the extension. A picture can have side
 * files next to it that set its import options or cut it into an atlas, whose sprites are
 * addressed as sheet#name. The last test builds renderers from Lua and reads the same screen.
 */
#include "platform/scene/content.h"

#include "platform/render/layer_mask.h"
#include "platform/render/mesh_renderer.h"
#include "tests/platform/render/drawing_fixture.h"

namespace Engine {
namespace {

using namespace Testing;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;
using DrawingContent = DrawingFixture;

TEST_F(DrawingContent, ASceneShowsPicturesAtlasesTilesAndMaterials) {
  AddContent("layers.json", R"({"Layers": ["Default", "Scene"], "SortingLayers": ["Ground", "Default"]})");
  AddContent("flag.png", PictureOf({"RG"})->EncodeToPNG());
  AddContent("flag.picture.json", R"({"FilterMode": "Point", "PixelsPerUnit": 1, "Pivot": [0, 0]})");
  AddContent("sheet.png", PictureOf({"YW", "CM"})->EncodeToPNG());
  AddContent("sheet.picture.json", R"({"FilterMode": "Point"})");
  AddContent("sheet.atlas.json", R"({"PixelsPerUnit": 1, "Sprites": {
    "white": {"Rect": [1, 0, 1, 1]}, "trimmed": {"Rect": [0, 1, 1, 1], "Padding": [1, 0, 0, 1]}}})");
  AddContent("floor.tile.json", R"({"Sprite": "sheet#white"})");
  AddContent("blue.material.json", R"({"Shader": "Sprites/Default", "Properties": {"_Color": [0, 0, 1, 1]}})");
  // The flag's pivot is its lower left corner, so it fills columns 3 and 4. The tiles lie in
  // columns 4 and 5, but their layer Ground comes before Default, so the flag's G hides the first
  // and only the second shows blue. The atlas counts y from the top, making the trimmed sprite C;
  // its padding adds an empty unit on the left and on top, which puts C in the lower right of a 2
  // by 2 area.
  LoadSceneText(R"({"objects": [
    {"SpriteRenderer": {"Sprite": "flag"}},
    {"Transform": {"LocalPosition": [-2, -1, 0]}, "SpriteRenderer": {"Sprite": "sheet#trimmed"}},
    {"TilemapRenderer": {"SortingLayerName": "Ground", "SharedMaterial": "blue"},
     "Tilemap": {"Cells": [{"Position": [1, 0, 0], "Tile": "floor"}, {"Position": [2, 0, 0], "Tile": "floor"}]}}]})");
  EXPECT_EQ(Seen(), (Rows{"......", "...RGB", "......", ".C...."}));
  // Scene is the second layer, bit 1, hence 2. An unknown name adds no bit.
  EXPECT_EQ(LayerMask::GetMask({"Scene", "Nowhere"}), 2);
}

TEST_F(DrawingContent, AShaderReadsItsPropertiesAndFurtherChannels) {
  // step() tells whether a_position is in the mesh's own space: there x runs from 0 to 2 and the
  // result is 1, while in world space the mesh at -3 would lose its red.
  AddContent("shaders/Test/Mix.shader", R"(shader Test/Mix
    float _Red 1  // a comment
    texture _Second
    vertex
    void main() { PassThrough(); v_uv2.x = step(0.0, a_position.x); }
    fragment
    void main() { o_color = vec4(_Red * v_uv2.x, v_uv1.y, texture(_Second, v_uv0.xy).b, 1.0); })");
  AddContent("quad.mesh.json",
             R"({"Vertices": [[0, 0, 0], [2, 0, 0], [2, 1, 0], [0, 1, 0]], "Triangles": [0, 1, 2, 2, 3, 0]})");
  const auto material = std::make_shared<Material>(Shader::Find("Test/Mix"));
  const auto mesh = Resources::Load<Mesh>("quad");
  for (float x : {-3.0f, 1.0f}) {
    const auto renderer = Make<MeshRenderer>();
    renderer->GetObject().AddComponent<MeshFilter>()->SharedMesh = mesh;
    renderer->SetSharedMaterial(material);
    renderer->GetTransform().SetPosition({x, 0, 0});
  }
  // With nothing set, red comes from the default of 1, green from a missing UV channel that reads
  // 0, and blue from an unset texture that reads 1, which makes magenta.
  EXPECT_EQ(Seen()[1], "MM..MM");
  // Both renderers share the mesh and the material, so one change reaches both: red drops to 0,
  // the new channel gives green 1, and the red picture has no blue.
  mesh->SetUVs(1, std::vector<Vector2>(4, {0, 1}));
  material->SetFloat("_Red", 0);
  material->SetTexture("_Second", PictureOf({"R"}));
  EXPECT_EQ(Seen()[1], "GG..GG");
  EXPECT_EQ(Shader::Find("Test/Missing"), nullptr);
}

TEST_F(DrawingContent, FaultyGlslIsMagentaAndLoggedOnceWithFileAndLine) {
  AddContent("shaders/Bad.shader", "shader Bad\nfragment\nvoid main() {\n  o_color = nonsense;\n}");
  Square('W')->SetSharedMaterial(std::make_shared<Material>(Shader::Find("Bad")));
  EXPECT_EQ(SeenAtOrigin(), 'M');
  // The second frame must still be magenta without adding a second log entry.
  EXPECT_EQ(SeenAtOrigin(), 'M');
  EXPECT_THAT(TakeErrors(),
              ElementsAre(AllOf(HasSubstr("shaders/Bad.shader"), HasSubstr(":4("), HasSubstr("nonsense"))));
}

TEST_F(DrawingContent, ABadFileIsNamedInTheError) {
  // Cutting this in half gives a file that starts as a proper PNG but ends too early.
  const std::string png = PictureOf(Rows(8, "RGBWRGBW"))->EncodeToPNG();
  // The first letter of each file name is the resource name that gets loaded, so it has to be
  // unique in the table. The numbers are just out of bounds: a sprite 9 wide in a picture of 8, a
  // colour of 2 numbers, and index 1 in a mesh whose one vertex is 0.
  const struct {
    std::string file, bytes, complaint;
  } cases[] = {
      {"a.png", "not a picture", "not a readable"},
      {"b.png", png.substr(0, png.size() / 2), "not a readable"},
      {"c.picture.json", R"({"Boarder": 1})", "Boarder"},
      {"d.atlas.json", R"({"Sprites": {"big": {"Rect": [0, 0, 9, 1]}}})", "big"},
      {"e.shader", "shader E\nblend glossy\nfragment\n", "line 2: unknown word 'glossy'"},
      {"f.shader", "shader F\ncolor _Rim 1 1\nfragment\n", "takes 4 numbers"},
      {"g.shader", "shader G\n", "'fragment' is missing"},
      {"h.material.json", R"({"Shader": "Nowhere"})", "Nowhere"},
      {"i.material.json", R"({"Shader": "Sprites/Default", "Properties": {"_Gloss": 1}})", "_Gloss"},
      {"j.mesh.json", R"({"Vertices": [[0, 0, 0]], "Triangles": [0, 0, 1]})", "vertex 1"},
  };
  // The side files of c and d need a sound picture beside them, or the load would fail for another
  // reason.
  AddContent("c.png", png);
  AddContent("d.png", png);
  for (const auto& [file, bytes, complaint] : cases) {
    AddContent(file, bytes);
    EXPECT_THAT([&] { Resources::Load<Asset>(file.substr(0, 1)); },
                ThrowsMessage<FormatError>(AllOf(HasSubstr(file), HasSubstr(complaint))));
  }
}

TEST_F(DrawingContent, ScriptsBuildAndPaintRenderers) {
  // Pixel (x, 20) at depth 10 lies on the plane z 0: x 0, 20 and 50 become -3, -1 and 2, or
  // columns 0, 2 and 5. The third tile is green only if GetPropertyBlock really filled the copy.
  // Layers Default and UI are bits 0 and 5, 1 + 32 = 33.
  RunLua(R"(
    local texture = Engine.Texture2D(1, 1)
    texture:SetPixel(0, 0, Engine.Color(1, 1, 1, 1))
    local sprite = Engine.Sprite(texture, Engine.Rect(0, 0, 1, 1), Engine.Vector2(0, 0), 1)
    local function add(x)
      local object = Engine.SceneObject("tile")
      object.Transform.Position = Engine.Camera.Main:ScreenToWorldPoint(Engine.Vector3(x, 20, 10))
      local renderer = object:AddComponent(Engine.SpriteRenderer)
      renderer.Sprite = sprite
      return renderer
    end
    add(0).Material:SetColor("_Color", Engine.Color(1, 0, 0, 1))
    local block = Engine.MaterialPropertyBlock()
    block:SetColor(Engine.Shader.PropertyToID("_Color"), Engine.Color(0, 1, 0, 1))
    local second = add(20)
    second:SetPropertyBlock(block)
    local copy = Engine.MaterialPropertyBlock()
    second:GetPropertyBlock(copy)
    add(50):SetPropertyBlock(copy)
    assert(Engine.LayerMask.GetMask("Default", "UI") == 33))");
  EXPECT_EQ(Seen()[1], "R.G..G");
  // Pixels run from the bottom row up, so the third, blue, is at (0, 1). The Lua table passed in
  // starts at 1, but the returned array starts at 0, so its element 1 is green.
  RunLua(R"(local strip, Color = Engine.Texture2D(2, 2), Engine.Color
            strip:SetPixels({ Color.Red, Color.Green, Color.Blue, Color.White })
            assert(strip:GetPixel(0, 1) == Color.Blue and strip:GetPixels()[1] == Color.Green))");
  EXPECT_THAT(LuaErrorOf("Engine.Texture2D(0, 5)"), HasSubstr("0x5"));
  EXPECT_THAT(LuaErrorOf("Engine.MaterialPropertyBlock():SetFloat(-1, 0)"), HasSubstr("-1"));
}

}  // namespace
}  // namespace Engine
