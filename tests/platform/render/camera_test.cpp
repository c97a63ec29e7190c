/*
 * Draws small scenes through one or more cameras and compares the pixels, mostly as rows of
 * letters, with expected pictures. The fixture supplies the screen and a first camera; a test then
 * places squares or changes camera settings, and a call to Seen or a new Screenshot shows the
 * effect. Overlay lets a test fill a draw list by hand in the view that has no camera, so clips,
 * stencils and textures can be tried in pixels. Rows are listed from the top, while pixel and
 * world y grow upwards.
 */
#include <functional>

#include "platform/render/draw_list.h"
#include "tests/platform/render/drawing_fixture.h"

namespace Engine {
namespace {

using namespace Testing;
using Cameras = DrawingFixture;

class Overlay final : public Drawable {
 public:
  explicit Overlay(std::function<void(DrawList&)> draw) : draw_(std::move(draw)) { SetShown(true); }

 private:
  std::optional<Placement> Place(const View& view) override {
    // A view with a camera gets no placement, so the callback draws just in the camera-less view.
    return view.camera ? std::nullopt : std::optional(Placement{});
  }
  void Draw(const View&, DrawList& list) override { draw_(list); }

  std::function<void(DrawList&)> draw_;
};

// The corners are left, bottom, right and top, not a width and height: {10, 10, 50, 40} is 40
// pixels wide and 30 high.
void Fill(DrawList& list, Vector4 corners, Color color) { list.AddQuad({}, corners, {}, {}, Color32::From(color)); }

TEST_F(Cameras, ConvertBetweenScreenAndWorldAsTheyDraw) {
  camera->GetTransform().SetPosition({10, 0, -10});
  camera->GetTransform().SetEulerAngles({0, 0, 90});
  camera->ViewportRect = {0.5f, 0, 0.5f, 1};
  const Vector3 world{9, 0.5f, 0};
  // Relative to the camera the point is (-1, 0.5, 10); undoing the quarter turn gives 0.5 right
  // and 1 up. The half-width viewport is centred on pixel (45, 20), so at 10 pixels a unit this is
  // (50, 30), with the depth 10 as z.
  EXPECT_LT(Vector3::Distance(camera->WorldToScreenPoint(world), {50, 30, 10}), 1e-3f);
  EXPECT_LT(Vector3::Distance(camera->ScreenToWorldPoint({50, 30, 10}), world), 1e-3f);
  Square('R', world);
  EXPECT_EQ(Seen(), (Rows{"....RR", "....RR", "......", "......"}));
}

TEST_F(Cameras, StackByDepthAndSeeOnlyTheirLayersAndRange) {
  camera->BackgroundColor = Color::Blue();
  camera->CullingMask = 1;
  const Ref<Camera> front = AddCamera();
  front->ClearFlags = CameraClearFlags::Depth;
  front->CullingMask = 1 << 5;
  front->Depth = 1;
  Square('R', {-1, 0, 0}, 9);
  Square('G')->GetObject().SetLayer(5);
  // This one stands behind the cameras, which are at z -10, and must not show.
  Square('W', {2, 0, -11});
  EXPECT_EQ(Seen()[1], "BRGGBB");
  // Now the front camera draws first and the other one's blue clear wipes out its green square.
  // Before, green covered red in spite of red's order 9, because camera depth outranks sorting
  // order.
  front->Depth = -1;
  EXPECT_EQ(Seen()[1], "BRRBBB");
  EXPECT_EQ(Camera::Main(), camera);
}

TEST_F(Cameras, OneThatCannotBeDrawnDoesNotCostTheOthersTheirPicture) {
  struct Refusal final : Drawable {
    Refusal() { SetShown(true); }
    std::optional<Placement> Place(const View& view) override {
      // Refuses just the view that renders into a texture, so the screen camera can still finish
      // its picture.
      if (view.camera && view.camera->TargetTexture) throw InvalidOperationError("refused");
      return std::nullopt;
    }
    void Draw(const View&, DrawList&) override {}
  } const refusal;
  Square('R');
  AddCamera()->TargetTexture = std::make_shared<RenderTexture>(8, 8);
  EXPECT_EQ(SeenAtOrigin(), 'R');
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("refused")));
}

TEST_F(Cameras, RenderIntoATextureThatCanBeReadAndEncoded) {
  // The target shows 4 units over 32 pixels, 8 a unit, so this square fills the upper half: rows
  // 16 to 31 across the full width of 16.
  Square('R', {0, 1, 0});
  const auto target = std::make_shared<RenderTexture>(16, 32);
  camera->TargetTexture = target;
  camera->Render();
  camera->TargetTexture = nullptr;
  RenderTexture::SetActive(target);
  Texture2D picture(16, 32);
  picture.ReadPixels({0, 0, 16, 32}, 0, 0);
  for (const std::string& file : {picture.EncodeToPNG(), picture.EncodeToJPG(95)}) {
    const auto decoded = Texture2D::Decode(file);
    // The tolerance of 8 leaves room for the loss in JPEG.
    EXPECT_THAT(decoded->GetPixel32(8, 28), IsColor(Color::Red(), 8));
    EXPECT_THAT(decoded->GetPixel32(8, 4), IsColor(Color::Black(), 8));
  }
}

TEST_F(Cameras, ReadingTheScreenLeavesOutWhatLiesBeyondIt) {
  Square('G', {-2, -1, 0});
  Texture2D picture(30, 30, TextureFormat::RGB24);
  // Screen pixel (0, 0) lands on (5, 5) of the picture. The 20 green pixels therefore fill 5 to
  // 24, and what lies off the screen leaves the picture as it was.
  picture.ReadPixels({-5, -5, 100, 100}, 0, 0);
  EXPECT_THAT(picture.GetPixel32(4, 4), IsColor(Color::Black()));
  EXPECT_THAT(picture.GetPixel32(5, 5), IsColor(Color::Green()));
  EXPECT_THAT(picture.GetPixel32(24, 24), IsColor(Color::Green()));
  // 25 / 30 falls on the border between texels 24 and 25, green and black, so the filter returns
  // an even mix.
  EXPECT_THAT(Color32::From(picture.GetPixelBilinear(25.0f / 30, 0.5f)), IsColor({0, 0.5f, 0, 1}));
}

TEST_F(Cameras, TheRenderScaleBlursOnlyCamerasThatAllowIt) {
  Square('W');
  RenderScale::ResizeBuffers(0.5f, 0.5f);
  EXPECT_EQ(Screenshot().Count(Color::White()), 20 * 20);
  camera->AllowDynamicResolution = true;
  // At half size the square is 10 pixels wide; enlarging it blends the outermost pixel on each
  // side with the background, leaving 18 of 20 pure white.
  EXPECT_EQ(Screenshot().Count(Color::White()), 18 * 18);
  EXPECT_EQ(Seen()[1], "..WW..");
}

TEST_F(Cameras, TheOverlayComesLastWithClipsAndNestedMasks) {
  Square('B', {-2, 1, 0}, 99);
  const Overlay overlay([](DrawList& list) {
    const auto shape = [&](Stencil stencil, Vector4 corners) {
      list.SetStencil(stencil);
      Fill(list, corners, Color::White());
    };
    shape(Stencil::EnterMask(0, true), {10, 10, 50, 40});
    // The inner mask is not drawn itself. It meets the outer one in x 30 to 50 and y 10 to 30,
    // which is where the red fill shows.
    shape(Stencil::EnterMask(1, false), {30, 0, 60, 30});
    list.SetStencil(Stencil::InsideMasks(2));
    Fill(list, {0, 0, 60, 40}, Color::Red());
    // Leaving takes the same corners as entering. The green fill can then cover the former inner
    // area too, up to the clip's edge at x 40.
    shape(Stencil::LeaveMask(1), {30, 0, 60, 30});
    list.SetStencil(Stencil::InsideMasks(1));
    list.SetClip(Rect{0, 0, 40, 20});
    Fill(list, {0, 0, 60, 40}, Color::Green());
  });
  EXPECT_EQ(Seen(), (Rows{"BWWWW.", "BWWRR.", ".GGGR.", "......"}));
}

TEST_F(Cameras, ASoftClipFadesTowardsItsEdges) {
  const Overlay overlay([](DrawList& list) {
    // The fade is 21 pixels wide because the centre of pixel 10 is at 10.5, exactly half of it.
    list.SetClip(Rect{0, 0, 60, 40}, {21, 0});
    Fill(list, {0, 0, 60, 40}, Color::White());
  });
  const Screenshot shot;
  EXPECT_THAT(shot.At({10, 0}), IsColor(Color::Gray()));
  EXPECT_THAT(shot.At({30, 0}), IsColor(Color::White()));
}

TEST_F(Cameras, ChangesToATextureReachTheNextFrame) {
  const auto glyphs = std::make_shared<Texture2D>(3, 2, TextureFormat::Alpha8);
  glyphs->SetFilter(FilterMode::Point);
  const Overlay overlay([&](DrawList& list) {
    list.AddQuad({.texture = glyphs.get()}, {0, 0, 60, 40}, {0, 0, 1, 1}, {}, Color32::From(Color::Cyan()));
  });
  // This frame uses the texture while it is still empty, so the next one has to pick up the later
  // writes.
  EXPECT_EQ(Seen(), Rows(4, "......"));
  const uint8_t opaque[] = {255};
  glyphs->Write({1, 0, 1, 1}, opaque);
  glyphs->Write({2, 1, 1, 1}, opaque);
  EXPECT_EQ(Seen(), (Rows{"....CC", "....CC", "..CC..", "..CC.."}));
  // The first write lies outside the width of 3; the second needs two bytes and gets one.
  EXPECT_THROW(glyphs->Write({3, 0, 1, 1}, opaque), ArgumentError);
  EXPECT_THROW(glyphs->Write({0, 0, 2, 1}, opaque), ArgumentError);
}

}  // namespace
}  // namespace Engine
