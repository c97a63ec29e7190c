/*
 * Exercises scene and UI components by building them from code or JSON text, stepping frames or
 * handing them a mesh, and reading back what changed. Checks look at outward results such as
 * transforms, vertices, screen pixels, the render scale, opened links and reported errors. The
 * fixture supplies the world and its Lua environment; one test starts its component from a script,
 * while the others call it from C++ or through simulated input. Content files are added before the
 * scene or canvas that names them is loaded.
 */
#include "platform/base/browser.h"
#include "platform/render/camera.h"
#include "platform/render/frame_stats.h"
#include "platform/render/material.h"
#include "platform/render/screen.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/text/rich_text.h"
#include "script_api/scene/animal_controll.h"
#include "script_api/scene/dynamic_resolution.h"
#include "script_api/scene/earth.h"
#include "script_api/scene/screen_adaptor.h"
#include "script_api/scene/ui_outline_ex.h"
#include "tests/script_api/script_api_fixture.h"
#include "tests/support/display/pixels.h"

namespace {

using namespace Engine;
using namespace Testing;
using namespace Match3;
using testing::ElementsAre;

using Components = ScriptApiTest;

TEST_F(Components, CameraAndBackgroundFitTheScreen) {
  // The background's scale equals the camera's size on the two narrower screens. At 1536 by 2048
  // it is half as large again: 11.0083 times 1.5 is about 16.5125.
  const struct {
    int32_t width, height;
    float size, background;
  } cases[] = {{1080, 2400, 14.5156f, 14.5156f}, {1302, 2314, 12.6489f, 12.6489f}, {1536, 2048, 11.0083f, 16.5125f}};
  const auto camera = Make<Camera>();
  const auto picture = Make<SpriteRenderer>();
  picture->Sprite = SpriteOf({"R", "R"});
  for (const auto& [width, height, size, background] : cases) {
    Screen::SetResolution(width, height);
    // Put back for each shape, so that a pass does not start from the size the last one left.
    camera->OrthographicSize = 5;
    ScreenAdaptor::AdaptCameraOrthographicSize(camera);
    // Fitted after the camera, which is passed in with its new size already set.
    ScreenAdaptor::AdaptBackgroundSpriteRenderer(camera, picture);
    EXPECT_NEAR(camera->OrthographicSize, size, 2e-3) << width;
    EXPECT_NEAR(picture->GetTransform().LocalScale().z, background, 2e-3) << width;
  }
}

TEST_F(Components, ResolutionDropsAtOnceAndRisesSlowly) {
  FrameStats::SetGpuTimerFrequency(1000);
  // 50 frames a second allow 20 ms for a frame, so the 25 ms below is too slow and the 5 ms is
  // well within the limit.
  DynamicResolution::SetTargetFramerate(50);
  Make<DynamicResolution>();
  // Records a single GPU timing, runs the given number of frames on it and returns the width scale
  // they lead to.
  const auto scale_after = [&](int frames, double milliseconds) {
    FrameStats::Record(FrameTiming{.GpuFrameTime = milliseconds});
    StepFrames(frames);
    return RenderScale::WidthScaleFactor();
  };
  // One slow frame changes nothing yet; the second takes an eighth off the width, and nine more
  // bring it down to half.
  EXPECT_EQ(scale_after(1, 25), 1);
  EXPECT_FLOAT_EQ(scale_after(1, 25), 0.875f);
  EXPECT_FLOAT_EQ(scale_after(9, 25), 0.5f);
  // 10 for the frame that got faster and 3 for each after it, until 360.
  EXPECT_FLOAT_EQ(scale_after(117, 5), 0.5f);
  // The 117 fast frames so far make 10 + 116 * 3 = 358, just short of 360. This one makes 361, and
  // the scale rises by 0.0175.
  EXPECT_FLOAT_EQ(scale_after(1, 5), 0.5175f);
  DynamicResolution::Disable();
  // Disabling gives the full width back, and further slow frames no longer reduce it.
  EXPECT_EQ(scale_after(2, 25), 1);
}

TEST_F(Components, ResolutionStaysWhereFramesCannotBeTimed) {
  Make<DynamicResolution>();
  Step();
  // This test sets no GPU timer frequency, unlike the one before it, so even an explicit request
  // to enable leaves the component off.
  DynamicResolution::Enable();
  EXPECT_FALSE(DynamicResolution::IsEnabled());
}

TEST_F(Components, OutlineGrowsAQuadWithoutStretchingItsPicture) {
  const auto image = Make<Image>();
  const auto outline = image->GetObject().AddComponent<UIOutlineEx>();
  outline->OutlineWidth = 2;
  MeshBuilder mesh;
  // The picture covers half the texture's width over 20 units and half its height over 10, which
  // is 1/40 and 1/20 of the texture per unit.
  mesh.AddQuad({0, 0, 20, 10}, {0.25f, 0.5f, 0.75f, 1}, Color32::White());
  outline->ModifyMesh(mesh);
  EXPECT_EQ(mesh.VertexCount(), 4) << "grown before there is a material that draws an outline";
  image->SetMaterial(Material::Default());
  outline->ModifyMesh(mesh);
  // The grown quad comes back as two triangles that share no vertices, so four vertices become
  // six.
  ASSERT_EQ(mesh.VertexCount(), 6);
  for (const Vertex& vertex : mesh.Vertices()) {
    EXPECT_THAT(vertex.position.x, testing::AnyOf(-2, 22));
    EXPECT_THAT(vertex.position.y, testing::AnyOf(-2, 12));
    // Texture coordinates are extended at the old rate, not stretched to the new edges. At x = -2
    // this gives 0.25 - 0.05 = 0.2, and at x = 22 it gives 0.8.
    EXPECT_FLOAT_EQ(vertex.uv0.x, 0.25f + vertex.position.x / 40);
    EXPECT_FLOAT_EQ(vertex.uv0.y, 0.5f + vertex.position.y / 20);
    // uv1 and uv2 keep the lower and upper corners of the picture as it was before growing, the
    // same on all vertices of the quad.
    EXPECT_EQ(vertex.uv1, (Vector4{0.25f, 0.5f}));
    EXPECT_EQ(vertex.uv2, (Vector4{0.75f, 1}));
  }
}

TEST_F(Components, OutlineLeavesTheSeamsOfASlicedImageAlone) {
  const auto outline = Make<UIOutlineEx>();
  outline->OutlineWidth = 2;
  outline->GetObject().AddComponent<Image>()->SetMaterial(Material::Default()->Copy());
  MeshBuilder mesh;
  // Two neighbouring cells given by their corners: the first spans x from 0 to 10 and the second
  // from 10 to 90. They meet at x = 10, which has to stay in place while the outer edges move by
  // 2.
  mesh.AddQuad({0, 0, 10, 10}, {0, 0, 0.25f, 1}, Color32::White());
  mesh.AddQuad({10, 0, 90, 10}, {0.25f, 0, 0.75f, 1}, Color32::White());
  outline->ModifyMesh(mesh);
  const auto cells = std::as_const(mesh).Vertices();
  ASSERT_EQ(cells.size(), 12u);
  // The first cell grows to the left, up and down but keeps its right edge at 10. Its upper
  // picture bound still moves past the seam by the outline's width: 0.25 / 10 is 0.025 per unit,
  // so 0.25 + 2 * 0.025 = 0.3.
  for (const Vertex& vertex : cells.first(6)) {
    EXPECT_THAT(vertex.position.x, testing::AnyOf(-2, 10));
    EXPECT_THAT(vertex.position.y, testing::AnyOf(-2, 12));
    // The outline sees what lies beyond the seam.
    EXPECT_THAT(vertex.uv2, testing::AllOf(testing::Field(&Vector4::x, 0.3f), testing::Field(&Vector4::y, 1)));
  }
  for (const Vertex& vertex : cells.last(6)) EXPECT_THAT(vertex.position.x, testing::AnyOf(10, 92));
}

TEST_F(Components, OutlineOfATiledImageRunsRoundTheWhole) {
  const auto image = Make<Image>();
  image->SetMaterial(Material::Default()->Copy());
  image->SetSprite(SpriteOf({"RRR", "RGR", "RRR"}, {1, 1, 1, 1}));
  image->SetType(ImageType::Tiled);
  image->SetPixelsPerUnitMultiplier(0.3f);
  image->GetObject().AddComponent<UIOutlineEx>()->OutlineWidth = 2;
  // Builds the mesh at once, so the layer can be read without stepping a frame.
  image->Rebuild();
  // Parts that reach over one another would add up to more.
  const auto vertices = std::as_const(image->Renderer().GetLayer().mesh).Vertices();
  float area = 0;
  // Three vertices in a row form one triangle. Half the length of the cross product of two sides
  // is its area, and the absolute value makes the winding irrelevant.
  for (size_t i = 0; i < vertices.size(); i += 3) {
    const Vector3 a = vertices[i + 1].position - vertices[i].position,
                  b = vertices[i + 2].position - vertices[i].position;
    area += Mathf::Abs(a.x * b.y - a.y * b.x) / 2;
  }
  // A rect of 100 by 100 with 2 added on both sides of each axis measures 104 by 104.
  EXPECT_NEAR(area, 104 * 104, 0.1f);
}

TEST_F(Components, MeshGraphicDrawsItsMesh) {
  AddContent("wedge.mesh.json", R"({ "Vertices": [[0, 0], [0, 200], [200, 0]], "Triangles": [0, 1, 2] })");
  LoadCanvas(R"({ "name": "Wedge", "UIMeshRenderer": { "_mesh": "wedge" } })");
  const Screenshot shot;
  // The mesh is drawn in its own units from the centre of the rect. Its long side is the line x +
  // y = 200, so (150, 20) lies inside with a sum of 170, while (-10, -10) lies outside the corner
  // at the origin.
  EXPECT_THAT(shot.At(RectOf("Wedge").Center() + Vector2{150, 20}), IsColor(Color::White()));
  EXPECT_THAT(shot.At(RectOf("Wedge").Center() - Vector2{10, 10}), IsColor(Color::Black()));
}

TEST_F(Components, EarthReusesTilesAndShowsNewOnes) {
  LoadSceneText(
      R"({ "objects": [{ "name": "Ground", "Earth": { "root": ".", "sprites": ["ui/controls#circle"] } }] })");
  Step();
  Earth& earth = Get<Earth>("Ground");
  ASSERT_EQ(earth._spriteRenderers.size(), 400);
  EXPECT_TRUE(Vector3::Approximately(earth._spriteRenderers[0]->GetTransform().Position(), {-94.88f, -94.88f, 0}));
  EXPECT_EQ(earth._spriteRenderers[0]->SortingLayerName(), "mainland_ground_1");
  earth.GenerateEarth(200, 210);
  // The 400 tiles are kept and 20 are added. Building a fresh set beside the old one would give
  // 820.
  EXPECT_EQ(earth.GetComponentsInChildren<SpriteRenderer>().size(), 420);
  // Makes a tile the template and then the root as well, so new tiles would become children of the
  // very object they are copied from.
  std::swap(earth._template, earth._spriteRenderers[0]);
  earth.root = &earth._template->GetObject();
  EXPECT_THROW(earth.GenerateEarth(1, 1), InvalidOperationError) << "the tiles would be copied with their template";
  earth.sprites.clear();
  // The root is still the template here, yet the error is a different one: the missing sprite is
  // noticed first.
  EXPECT_THROW(earth.GenerateEarth(1, 1), OutOfRangeError);
}

TEST_F(Components, LinksAreReportedAndOpenedUnlessTheyCouldBeFiles) {
  StartServices();
  std::vector<std::string> opened;
  const Browser::Override browser([&](const std::string& url) { opened.push_back(url); });
  LoadCanvas(R"({ "name": "Terms", "RichText": { "Alignment": "MiddleCenter" }, "OpenHyperlinks": {} })");
  // The first two have schemes that may be opened. The third names a file, with a capital letter
  // in its scheme, and the last has its colon after a slash, so it does not begin with a scheme.
  for (const std::string id : {"https://example.org/a;b", "mailto:a@example.org", "File:///bin/sh", "bin/a:b"}) {
    Get<RichText>("Terms").SetText("<link=" + id + ">WWW</link>");
    Click("Terms");
  }
  // The text is centred, so a click near the corner hits no link. That is why five clicks leave
  // four reports, two of them for links that were not opened.
  ClickAt(PointOn("Terms", {0.1f, 0.1f}));
  EXPECT_THAT(opened, ElementsAre("https://example.org/a;b", "mailto:a@example.org"));
  ASSERT_EQ(traced.size(), 4);
  EXPECT_EQ(traced[0], R"({"link":"https://example.org/a;b"})");
}

TEST_F(Components, CreatureGrowsAndAnswersTheKeys) {
  AddContent("creature.controller.json", R"({ "Parameters": [["State", "Int"], ["Reset", "Trigger"]],
                                              "States": [{ "Name": "idle", "Clip": { "Curves": [] } }] })");
  LoadSceneText(R"({ "objects": [{ "name": "Eye", "SkinnedMeshRenderer": {} },
    { "name": "Creature", "active": false, "Animator": { "Controller": "creature" },
      "AnimalControll": { "Eye": "/Eye", "headBone": ".", "creatureState": 8 },
      "children": [{ "name": "Body", "SkinnedMeshRenderer": {} }, { "name": "EyeBabyPlace_L" }, { "name": "EyeBabyPlace_R" },
                   { "name": "EyePlace_L", "Transform": { "LocalPosition": [10, 0] } }, { "name": "EyePlace_R" }] }] })");
  const auto mesh = std::make_shared<SkinnedMesh>();
  mesh->BlendShapes.resize(3);
  const auto body = Find("Creature/Body")->GetComponent<SkinnedMeshRenderer>();
  // The creature is still inactive, so both renderers have their mesh and blend shapes before it
  // wakes.
  body->SharedMesh = Find("Eye")->GetComponent<SkinnedMeshRenderer>()->SharedMesh = mesh;
  const auto creature = Find("Creature")->GetComponent<AnimalControll>();
  EXPECT_TRUE(creature->FieldsFix());
  creature->GetObject().SetActive(true);
  Step();

  Hit(KeyCode::R);
  Hit(KeyCode::G);
  Step(1);
  EXPECT_NEAR(body->GetBlendShapeWeight(0), 10, 1e-3);
  EXPECT_FLOAT_EQ(body->GetTransform().LocalScale().x, 0.95f);
  EXPECT_FLOAT_EQ(Find("Creature/Eye")->GetTransform().Position().x, 9);
  EXPECT_EQ(creature->GetComponent<Animator>()->GetInteger("State"), 9);
  EXPECT_NEAR(Find("Creature/Eye")->GetComponent<SkinnedMeshRenderer>()->GetBlendShapeWeight(1), 100, 0.1);

  // F brings the state back to the 8 that the scene gives as creatureState, from the 9 seen after
  // R and G.
  Hit(KeyCode::F);
  EXPECT_EQ(creature->GetComponent<Animator>()->GetInteger("State"), 8);
  // V moves forward through the three shapes and C moves back, both wrapping round. From shape 1,
  // whose weight was at 100 above, the path is 2, 0 and then back to 2.
  for (const auto& [key, shape] : {std::pair(KeyCode::V, 2), {KeyCode::V, 0}, {KeyCode::C, 2}}) {
    Hit(key);
    EXPECT_EQ(creature->eyeShape, shape);
  }

  // A creature that is its own eye would make another creature for every copy. The copy is
  // expected to report a single error instead.
  creature->Eye = &creature->GetObject();
  DestroyImmediate(Instantiate(creature->Eye));
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("The Eye of 'Creature'")));
}

TEST_F(Components, RemapperTrialFliesToItsTarget) {
  // The clip moves by 4 on both axes, but the target is at (80, 60). The remapped flight therefore
  // needs a different factor per axis, 20 for x and 15 for y.
  AddContent("fly.clip.json", R"({ "Curves": [
    { "Type": "RectTransform", "Property": "AnchoredPosition.x", "Keys": [[0, 0], [1, 4]] },
    { "Type": "RectTransform", "Property": "AnchoredPosition.y", "Keys": [[0, 0], [1, 4]] }] })");
  LoadCanvas(R"({ "name": "target", "RectTransform": { "AnchoredPosition": [80, 60] } },
                { "name": "Bird", "RectTransform": {}, "Animation": {}, "AnimRemapper": { "entries": [{ "baseClip": "fly" }] },
                  "TestAnimRemapper": { "flyAnimRemap": ".", "flyEnd": "../target" } })");
  Run("find('Bird', Match3.TestAnimRemapper):OnGroupClick(find('target'), nil)");
  // Five frames of 0.3 s make 1.5 s, which outlasts the clip of one second.
  StepFrames(5, 0.3f);
  EXPECT_LT(Vector2::Distance(Get<RectTransform>("Bird").AnchoredPosition(), {80, 60}), 0.01f);
}

}  // namespace
