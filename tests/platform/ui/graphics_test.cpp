/*
 * Draws small canvases and compares the pixels with pictures written as letters. The fixture sets
 * a 60 by 40 screen, so reading one letter for every 10 pixels gives four rows of six, with a dot
 * where nothing is drawn. The tests cover image types, masks, canvas sorting and cameras, colour
 * fades, mesh effects and immediate labels. Where the cost matters, they also count rebuilds or
 * effect runs.
 */
#include "platform/render/camera.h"
#include "platform/scene/time.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/mesh_effect.h"
#include "platform/ui/graphics/raw_image.h"
#include "platform/ui/text/gui.h"
#include "tests/platform/ui/ui_fixture.h"
#include "tests/support/display/pixels.h"

namespace Engine {
namespace {

using namespace Testing;
using testing::ElementsAre;

class GraphicsTest : public ToolkitTest {
 protected:
  GraphicsTest() { Screen::SetResolution(60, 40); }
};

TEST_F(GraphicsTest, AnImageCoversItsRectangleInFourWays) {
  LoadCanvas(
      R"({ "name": "Image", "RectTransform": { "Stretch": [0, 0, 0, 0] }, "Image": { "PixelsPerUnitMultiplier": 10 } })");
  auto& image = Get<Image>("Image");
  const auto shown = [] { return Screenshot().Letters(10); };
  image.SetSprite(SpriteOf({"RGGR", "BWYB", "RGGR"}, {1, 1, 1, 1}));
  image.SetType(ImageType::Sliced);
  // The border of one texel keeps its size, one letter here, while the middle "WY" stretches to
  // "WWYY" and its single row to two.
  EXPECT_THAT(shown(), ElementsAre("RGGGGR", "BWWYYB", "BWWYYB", "RGGGGR"));
  image.SetType(ImageType::Tiled);
  // Tiling repeats the middle instead, so the same space reads "WYWY".
  EXPECT_THAT(shown(), ElementsAre("RGGGGR", "BWYWYB", "BWYWYB", "RGGGGR"));
  image.SetFillCenter(false);
  EXPECT_THAT(shown(), ElementsAre("RGGGGR", "B....B", "B....B", "RGGGGR"));

  image.SetSprite(SpriteOf({"RG", "BW"}));
  image.SetType(ImageType::Filled);
  image.SetFillAmount(0.75f);
  // Three quarters of a turn clockwise from the bottom edge leaves out the lower right quarter.
  EXPECT_THAT(shown(), ElementsAre("RRRGGG", "RRRGGG", "BBB...", "BBB..."));
  image.SetFillClockwise(false);
  // Origin 2 is the top edge. Turning the other way from there leaves out the upper right quarter.
  image.SetFillOrigin(2);
  EXPECT_THAT(shown(), ElementsAre("RRR...", "RRR...", "BBBWWW", "BBBWWW"));
  image.SetFillMethod(FillMethod::Vertical);
  // For a vertical fill origin 1 is the top, so 0.75 of four rows leaves only the lowest row
  // empty.
  image.SetFillOrigin(1);
  EXPECT_THAT(shown(), ElementsAre("RRRGGG", "RRRGGG", "BBBWWW", "......"));
  image.SetType(ImageType::Simple);
  image.SetPreserveAspect(true);
  // A square sprite on a 60 by 40 area keeps its shape at 40 by 40, with 10 free on either side.
  EXPECT_THAT(shown(), ElementsAre(".RRGG.", ".RRGG.", ".BBWW.", ".BBWW."));
}

TEST_F(GraphicsTest, MasksNestAndEndWithTheirObject) {
  LoadCanvas(R"({ "RectTransform": { "Stretch": [10, 0, 0, 0] }, "RectMask": {}, "children": [
      { "name": "Shape", "RectTransform": { "Stretch": [-10, 0, 0, 0] }, "Image": {}, "Mask": { "ShowMaskGraphic": false }, "children": [
        { "Image": { "Color": "red" } },
        { "RectTransform": { "Stretch": [0, 30, 0, 0] }, "Image": { "Color": "blue", "Maskable": false } }] }] },
    { "RectTransform": { "Stretch": [50, 0, 0, 30] }, "Image": { "Color": "#00ff00" } })");
  Get<Image>("Shape").SetSprite(SpriteOf({"W W", "WW "}));
  // Each sprite texel covers 20 by 20 pixels, and red shows where it is filled and x is at least
  // 10. The blue strip is not maskable, so it ignores both masks. The green corner lies outside
  // the shape and still shows, because it comes after the masked object and not under it.
  EXPECT_THAT(Screenshot().Letters(10), ElementsAre("BBBBBB", ".R..RR", ".RRR..", ".RRR.G"));
}

TEST_F(GraphicsTest, CanvasesSortAndGroupsFade) {
  LoadCanvas(R"({ "name": "Group", "CanvasGroup": {}, "children": [
      { "name": "Top", "RectTransform": { "SizeDelta": [20, 20] }, "Canvas": { "OverrideSorting": true, "SortingOrder": 1 }, "Image": { "Color": "red" } }] },
    { "Image": { "Color": "blue" } })");
  // Top comes earlier in the tree than the blue image and wins only through its sorting order.
  EXPECT_THAT(Screenshot().At({30, 20}), IsColor(Color::Red()));
  RunLua(R"(Engine.SceneObject.Find("Group"):GetComponent(Engine.CanvasGroup).Alpha = 0.5)");
  // The group's alpha reaches into the nested canvas, so half of the blue behind it shows through.
  EXPECT_THAT(Screenshot().At({30, 20}), IsColor({0.5f, 0, 0.5f, 1}, 70));
  Get<Canvas>("Top").OverrideSorting = false;
  // Without its own order Top falls back to its place in the tree, below the later blue image.
  EXPECT_THAT(Screenshot().At({30, 20}), IsColor(Color::Blue()));
  Get<Canvas>("Canvas").SetEnabled(false);
  EXPECT_THAT(Screenshot().At({30, 20}), IsColor(Color::Black()));
}

TEST_F(GraphicsTest, ACameraCanvasFillsItsCamerasViewAndTakesThePointer) {
  LoadCanvas(
      R"({ "name": "Corner", "RectTransform": { "Anchor": "UpperLeft", "SizeDelta": [20, 10] }, "Image": { "Color": "red" } })");
  const Ref<Camera> camera = Make<Camera>();
  camera->GetTransform().SetPosition({7, -3, -10});
  Get<Canvas>("Canvas").SetRenderMode(RenderMode::ScreenSpaceCamera);
  Get<Canvas>("Canvas").SetWorldCamera(camera);
  EXPECT_THAT(Screenshot().Letters(10), ElementsAre("RR....", "......", "......", "......"));
  // The camera is off the origin, but the corner must still map to the screen: a 20 by 10 box at
  // the upper left has its centre at (10, 35).
  EXPECT_LT(Vector2::Distance(PointOn("Corner"), {10, 35}), 0.01f);
}

TEST_F(GraphicsTest, AWorldCanvasShowsARawImageAndSwapsAButtonsSprite) {
  LoadSceneText(R"({ "objects": [
    { "name": "Eye", "Transform": { "LocalPosition": [0, 0, -10] }, "Camera": { "OrthographicSize": 2 } },
    { "RectTransform": { "LocalPosition": [1, 1], "LocalScale": [0.1, 0.1, 1], "SizeDelta": [40, 20] },
      "Canvas": { "RenderMode": "WorldSpace", "WorldCamera": "/Eye" }, "GraphicRaycaster": {}, "children": [
        { "name": "Raw", "RectTransform": { "Stretch": [0, 0, 20, 0] }, "RawImage": { "UvRect": [0.5, 0, 0.5, 1] } },
        { "name": "Go", "RectTransform": { "Stretch": [30, 0, 0, 0] }, "Image": {},
          "Button": { "Transition": "SpriteSwap", "TargetGraphic": "." } }] }] })");
  Get<RawImage>("Raw").SetTexture(PictureOf({"WWRG", "WWBY"}));
  Get<Button>("Go").SetSprites({.PressedSprite = SpriteOf({"R"})});
  // Four world units over 40 pixels make 10 pixels a unit, so the canvas of 4 by 2 units centred
  // at (1, 1) fills the upper two rows from the third column. The UV rectangle picks the right
  // half of the picture.
  EXPECT_THAT(Screenshot().Letters(10), ElementsAre("..RG.W", "..BY.W", "......", "......"));
  Mouse::Press({55, 30});
  Step();
  EXPECT_THAT(Screenshot().Letters(10), ElementsAre("..RG.R", "..BY.R", "......", "......"));
}

TEST_F(GraphicsTest, ACrossFadeTintsInRealTimeWithoutARebuild) {
  LoadCanvas(R"({ "name": "Image", "Image": { "Color": "#ffff00" } })");
  const int64_t rebuilt = CanvasUpdates::Shared().RebuiltGraphics();
  Time::SetTimeScale(0);
  Get<Image>("Image").CrossFadeColor(Color::Black(), 5, true, true);
  // Replaces the fade to black that has just begun; the two do not blend.
  Get<Image>("Image").CrossFadeColor(Color::Cyan(), 0.2f, true, true);
  Step(0.1f);
  // Halfway from white to cyan the tint is (0.5, 1, 1), and multiplied by the yellow image this
  // gives (0.5, 1, 0). Game time stands still, so the fade must run on real time.
  EXPECT_THAT(Screenshot().At({30, 20}), IsColor({0.5f, 1, 0, 1}));
  StepFrames(3, 0.1f);
  EXPECT_THAT(Screenshot().At({30, 20}), IsColor(Color::Green()));
  // Fading only changes the renderer's tint, so no mesh is built again.
  EXPECT_EQ(CanvasUpdates::Shared().RebuiltGraphics(), rebuilt);

  Get<Image>("Image").CrossFadeColor(Color::White(), 0.2f, true, true);
  Step(0.1f);
  const Ref<SceneObject> image = Named("Image");
  // Hiding the object in mid-fade jumps to the target colour, so it comes back in plain yellow and
  // not half faded.
  image->SetActive(false);
  image->SetActive(true);
  EXPECT_THAT(Screenshot().At({30, 20}), IsColor({1, 1, 0, 1})) << "hidden in the middle";
}

// A probe effect that scales and then shifts x, so the result depends on the order of two such
// effects, and that counts how often it is run.
struct Stretcher : MeshEffect {
  void ModifyMesh(MeshBuilder& mesh) override {
    for (Vertex& vertex : mesh.Vertices()) vertex.position.x = vertex.position.x * factor + 1;
    ++runs;
  }
  float factor = 1;
  int runs = 0;
};

TEST_F(GraphicsTest, EffectsRunInOrderAndOnlyWhenTheMeshIsDirty) {
  LoadCanvas(R"({ "name": "Image", "Image": {} })");
  const Ref<Stretcher> first = Named("Image")->AddComponent<Stretcher>();
  const Ref<Stretcher> second = Named("Image")->AddComponent<Stretcher>();
  second->factor = 2;
  Step();
  auto& image = Get<Image>("Image");
  // The right edge of the 100 wide image starts at 50 and ends at 103. In the opposite order it
  // would be 102.
  EXPECT_EQ(image.Renderer().GetLayer().mesh.At(2).position.x, (50 + 1) * 2 + 1);
  // Neither a new material nor a new position changes the mesh, so the effects must not run again.
  image.SetMaterial(Material::Default()->Copy());
  image.Box().SetAnchoredPosition({5, 5});
  Step();
  EXPECT_EQ(first->runs, 1);
  EXPECT_EQ(image.Renderer().GetLayer().material, image.Material());

  // It ran on while it was disabled.
  second->SetEnabled(false);
  Step();
  DestroyImmediate(second);
  Step();
  EXPECT_EQ(image.Renderer().GetLayer().mesh.At(2).position.x, 50 + 1);
}

TEST_F(GraphicsTest, ALabelLastsForOneFrame) {
  // Needs no canvas: the label is drawn straight to the screen for the current frame.
  Gui::Label("■", {.FontSize = 20, .TextColor = Color::Red(), .Background = Color::Blue()});
  const Screenshot shot;
  // Heights count from the bottom, so (1, 38) is close to the upper left corner, inside the
  // label's background.
  EXPECT_THAT(shot.At({1, 38}), IsColor(Color::Blue()));
  EXPECT_GT(shot.Count(Color::Red()), 50);
  Step();
  // After the next frame all 2400 pixels are black again, since nobody repeated the call.
  EXPECT_EQ(Screenshot().Count(Color::Black()), 60 * 40);
}

}  // namespace
}  // namespace Engine
