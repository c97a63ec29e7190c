/*
 * Checks text from its markup to the pixels on screen: parsing tags, breaking and placing lines,
 * shaping scripts, choosing fonts, building quads and keeping glyphs in a shared atlas. Most tests
 * set a string on one RichText and read its layout, which needs no frame, or its mesh after a
 * forced update. Tests of sharpness and atlas growth depend on frames instead, and constructing a
 * Screenshot draws one. The atlas is shared by all texts, so one text can force another's glyphs
 * to move.
 */
#include "platform/base/text.h"

#include "platform/input/display.h"
#include "platform/render/camera.h"
#include "platform/ui/text/font_text.h"
#include "platform/ui/text/rich_text.h"
#include "platform/ui/text/text_mesh.h"
#include "tests/platform/ui/ui_fixture.h"
#include "tests/support/display/pixels.h"

namespace Engine {
namespace {

using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;

class TextTest : public ToolkitTest {
 protected:
  TextTest() {
    LoadCanvas(
        R"({ "name": "Text", "RectTransform": { "SizeDelta": [200, 100] }, "RichText": { "FontSize": 20, "SpriteAsset": "icons" } })");
    text = Get<RichText>("Text");
  }

  // Updates the mesh at once, so no frame is needed. The result is the component's live record,
  // not a copy: a later call changes what an earlier reference shows.
  TextInfo& Set(const std::string& value) {
    text->SetText(value);
    text->ForceMeshUpdate();
    return text->Info();
  }

  // Reads the layout alone and leaves the mesh as it is. A line is a half-open range of code
  // points in the text without its tags, so trailing spaces and line breaks stay visible in the
  // result.
  std::vector<std::string> LinesOf(const std::string& value) {
    text->SetText(value);
    std::vector<std::string> lines;
    for (const TextLine& line : text->Layout().Lines()) {
      lines.push_back(Text::Encode(text->Layout().Text().codes.substr(line.first, line.end - line.first)));
    }
    return lines;
  }

  // In the atlas's pixels.
  float FirstGlyphHeight() {
    const std::span<const Vertex> quad = text->Info().Meshes[0].Vertices();
    // Scaling a vertical extent by the width relies on the atlas being square. Vertices 0 and 1
    // are the quad's lower and upper left corners.
    return (quad[1].uv0.y - quad[0].uv0.y) * GlyphAtlas::Shared().Texture()->Width();
  }

  Ref<RichText> text;
};

TEST_F(TextTest, TagsAreReadAndAnythingElseIsText) {
  // Tags may cross and ignore case. A tag that is unknown, has a bad value or closes nothing stays
  // in the text as written, and so does a sprite that cannot be found. A sprite that is found
  // takes up one character, U+FFFC. Absurd sizes are still valid tags.
  const std::pair<const char*, const char*> cases[] = {
      {"<b>a<I>b</b>c</i>", "abc"},
      {"1 < 2 <b>> 0", "1 < 2 > 0"},
      {"<blink>a</b>", "<blink>a</b>"},
      {"<color=nothing>a<size=x>", "<color=nothing>a<size=x>"},
      {"<alpha=#80>a<alpha=80><alpha=#zz>", "a<alpha=80><alpha=#zz>"},
      {"<noparse><b></noparse><br>", "<b>\n"},
      {"<sprite=0><sprite=1><sprite name=\"knob\">", "\uFFFC<sprite=1>\uFFFC"},
      {"<size=1e30>a<size=-90>b<", "ab<"},
  };
  for (const auto& [source, shown] : cases) {
    Set(source);
    EXPECT_EQ(Text::Encode(text->Layout().Text().codes), shown);
  }
  // Closing a tag ends only that tag's effect, even when others were opened after it. The indices
  // count shown characters: a is 0, b is 1 and c is 2.
  const StyledText crossed = StyledText::Parse("<b><color=#ff000080>a</b><size=50%>b</color>c");
  EXPECT_TRUE(crossed.StyleAt(0).bold);
  EXPECT_FALSE(crossed.StyleAt(1).bold);
  EXPECT_EQ(crossed.StyleAt(1).ColorFor(Color32::White()), (Color32{255, 0, 0, 128}));
  EXPECT_EQ(crossed.StyleAt(2).ColorFor(Color32::White()), Color32::White());
  // A percentage refers to the size passed in: half of 20.
  EXPECT_EQ(crossed.StyleAt(2).SizeFor(20), 10);
}

TEST_F(TextTest, LinesBreakWhereTheLanguageAllows) {
  text->Box().SetSizeDelta({85, 300});
  // Spaces at a break stay with the line before it, and a final line break opens an empty line.
  EXPECT_THAT(LinesOf("one two three\n"), ElementsAre("one two ", "three\n", ""));
  // Four ideographs of 20 fit into 85, but a full stop may not begin a line, so the fourth goes
  // down with it.
  EXPECT_THAT(LinesOf("一二三四。五"), ElementsAre("一二三", "四。五"));
  // A run with no place to break is cut where the box ends.
  EXPECT_THAT(LinesOf("0000000000"), ElementsAre("0000000", "000"));
  EXPECT_THAT(LinesOf("1001,1002,1003"), ElementsAre("1001,", "1002,", "1003"));
  text->Box().SetSizeDelta({85, 30});
  text->SetOverflow(TextOverflow::Ellipsis);
  // A box 30 high holds one line. The ellipsis replaces only the drawn glyph of the last character
  // that fits, so the text still reads as before, while the font is that of the ellipsis.
  EXPECT_THAT(LinesOf("一二三四五六"), ElementsAre("一二三四"));
  EXPECT_EQ(text->Layout().Characters()[3].source.font->Name(), "Noto Sans");
  // A squeezed box is narrower even than an empty line, which has no character to become the ellipsis.
  text->Box().SetSizeDelta({-5, 300});
  EXPECT_THAT(LinesOf(""), ElementsAre(""));
  EXPECT_THAT(LinesOf("a\n"), ElementsAre("a", ""));
}

TEST_F(TextTest, JustifiedLinesFillTheBoxAndAnyExtentCanBeAligned) {
  const auto right_end_of = [&](int32_t index) { return text->Layout().BoundsOf(index).XMax(); };
  text->SetJustification(TextJustification::Justified);
  EXPECT_THAT(LinesOf("one two three incomprehensible a b"), ElementsAre("one two three ", "incomprehensible a ", "b"));
  // Character 12 is the last letter of "three". The space after it hangs past the edge and must
  // not count towards the width. The box is 200 wide round its pivot, so its right edge is at 100.
  EXPECT_NEAR(right_end_of(12), 100, 0.01f);
  text->SetText("a b");
  // Justified leaves a paragraph's last line alone, and Flush stretches that one too.
  EXPECT_LT(right_end_of(2), 0);
  text->SetJustification(TextJustification::Flush);
  EXPECT_NEAR(right_end_of(2), 100, 0.01f);

  text->SetAlignment(TextAnchor::MiddleLeft);
  text->SetAlignedExtent(TextExtent::Baseline);
  EXPECT_NEAR(text->Layout().Lines()[0].baseline, 0, 0.01f);
  text->SetAlignedExtent(TextExtent::Capitals);
  const std::span<const Vertex> capital = Set("H\nH").Meshes[0].Vertices();
  // The capital's bottom and top lie equally far from the middle, and the second line does not
  // shift the first.
  EXPECT_NEAR(capital[0].position.y, -capital[1].position.y, 1.5f);
}

TEST_F(TextTest, StyleFlagsChangeCaseSizeAndLines) {
  text->SetFontStyle(FontStyle::SmallCaps);
  EXPECT_THAT(LinesOf("Aé"), ElementsAre("AÉ"));
  // A small letter becomes a capital at 0.8 of the size, 16 of 20, and a real capital keeps its
  // size.
  EXPECT_EQ(text->Layout().Characters()[1].size, 16);
  text->SetFontStyle(FontStyle::LowerCase);
  EXPECT_THAT(LinesOf("Aé"), ElementsAre("aé"));
  text->SetFontStyle(FontStyle::Underline);
  // Four vertices for the letter and four for the line.
  EXPECT_EQ(Set("x").Meshes[0].VertexCount(), 8);
  text->SetFontStyle(FontStyle::Superscript);
  EXPECT_GT(Set("x").Meshes[0].At(0).position.y, text->Layout().Lines()[0].baseline + 5);
}

TEST_F(TextTest, ArabicJoinsAndRunsRightToLeftRoundNumbers) {
  const TextInfo& info = Set("ببب 12 a中");
  const auto& placed = text->Layout().Characters();
  // A character missing from the main font is looked up in the fallbacks by itself, so one string
  // can mix fonts.
  EXPECT_EQ(info.Characters[0].Font->Name(), "Noto Sans Arabic");
  EXPECT_EQ(info.Characters[8].Font->Name(), "WenQuanYi Micro Hei");
  EXPECT_FALSE(info.Characters[3].IsVisible);
  // One letter in its initial, medial and final form.
  EXPECT_NE(placed[0].shape.picture, placed[1].shape.picture);
  EXPECT_NE(placed[1].shape.picture, placed[2].shape.picture);

  const auto from_the_left = [](TextGraphic& graphic) {
    // Characters are numbered in reading order: the Arabic letters are 0 to 2, the digits 4 and 5,
    // and the Latin letter 7. Sorting by pen position gives the order on screen.
    std::vector<int> order = {0, 2, 4, 5, 7};
    std::ranges::sort(order, {}, [&](int index) { return graphic.Layout().Characters()[index].pen.x; });
    return order;
  };
  // The number follows the Arabic, so it stands to its left, yet its digits still run left to
  // right. The Latin letter comes last, on the right.
  EXPECT_THAT(from_the_left(*text), ElementsAre(4, 5, 2, 0, 7));
  const Ref<RtlText> rtl = Make<RtlText>();
  rtl->SetText(text->Text());
  // With a right-to-left base direction the Latin letter moves to the far left, and the Arabic run
  // keeps its inner order.
  EXPECT_THAT(from_the_left(*rtl), ElementsAre(7, 4, 5, 2, 0));
}

TEST_F(TextTest, ALetterThatTheFontBuildsOfSeveralGlyphsHasOneQuadRoundThem) {
  const auto height_of = [&](const char* letter) {
    const std::span<const Vertex> quad = Set(letter).Meshes[0].Vertices();
    // Four vertices for a character must hold even when the font draws it from several glyphs, so
    // their pictures are merged into one.
    EXPECT_EQ(quad.size(), 4u);
    return quad[1].position.y - quad[0].position.y;
  };
  // The second is the first with a ring above and before it.
  const float plain = height_of("\u0E32");
  EXPECT_GT(height_of("\u0E33"), plain + 3);
}

TEST_F(TextTest, AutoSizeTakesTheLargestSizeThatFits) {
  text->SetAutoSize(true);
  // Without wrapping only the width limits these lines: eight ideographs in 200 allow exactly 25.
  // When nothing fits, the minimum is used.
  text->SetWordWrap(false);
  text->SetFontSizeMax(36);
  EXPECT_EQ(Set("一二").FontSize, 36);
  EXPECT_EQ(Set("一二三四五六七八").FontSize, 25);
  EXPECT_EQ(Set(std::string(100, 'm')).FontSize, text->FontSizeMin());
}

TEST_F(TextTest, AutoSizeEndsWhenItsStepsMissTheLargestSize) {
  text->SetAutoSize(true);
  text->SetFontSizeMin(7.2f);
  text->SetFontSizeMax(18);
  float last = 0;
  // A wider box must never yield smaller text, and the search must return for each width,
  // including those where the best size lies between its steps.
  for (float width = 50; width <= 150; ++width) {
    text->Box().SetSizeDelta({width, 30});
    const float size = Set("Collect 3 farms").FontSize;
    EXPECT_GE(size, last) << width;
    last = size;
  }
  EXPECT_EQ(last, 18);
}

TEST_F(TextTest, LinksAreFoundUnderThePointerAndSpritesHaveTheirOwnMesh) {
  const TextInfo& info = Set("一<link=\"https://example.org/?a=1\">二</link><sprite=0>");
  // Points are in screen pixels. The text starts at x = 300 and y = 350 with characters 20 wide,
  // so the link covers 320 to 340. The other two points miss it to the left and below.
  EXPECT_EQ(text->FindLink({330, 340}, nullptr).value().Id, "https://example.org/?a=1");
  EXPECT_FALSE(text->FindLink({310, 340}, nullptr));
  EXPECT_FALSE(text->FindLink({330, 300}, nullptr));
  // Sprites come from another texture than glyphs, so they go into a second mesh.
  EXPECT_EQ(info.Characters[2].MaterialIndex, 1);
  EXPECT_THAT(Screenshot().At({350, 335}), IsColor(Color::White()));
}

TEST_F(TextTest, VerticesMovedBeforeOrAfterTheUploadAreDrawn) {
  const auto shift = [](TextInfo& info) {
    for (Vertex& vertex : info.Meshes[0].Vertices()) vertex.position.x += 100;
  };
  // The listener moves the glyph from the box's left edge at 300 to 400, before the mesh is drawn.
  text->BeforeUpload.Add(shift);
  Set("■");
  const int32_t pixels = Screenshot().Count(Color::White(), {400, 0, 100, 600});
  EXPECT_GT(pixels, 50);
  shift(text->Info());
  // Uploads the vertices as they are. If this rebuilt the text or called the listener again, the
  // glyph would not end up exactly 100 further on, between 500 and 600.
  text->UploadMesh(0);
  EXPECT_EQ(Screenshot().Count(Color::White(), {500, 0, 100, 600}), pixels);
}

TEST_F(TextTest, FontTextHasAQuadForEveryUnitButASpace) {
  const Ref<FontText> plain = Make<FontText>();
  plain->SetFontSize(30);
  plain->SetText("fi \u3000<b>\U0001F600\nلا");
  const GeneratedText generated = plain->Generate();
  // Counts UTF-16 units, so the emoji is two and the tag, which is not parsed, is three. That
  // makes 12, and one more entry stands for the end.
  EXPECT_EQ(generated.CharacterCount(), 12 + 1);
  // Only the plain space lacks a quad. The wide space, the line break and both halves of the emoji
  // have one, and so have both letters of the Arabic ligature.
  EXPECT_EQ(generated.Vertices.size(), 11u * 4);
  EXPECT_FLOAT_EQ(generated.Advances[3], 30);
  // The corners start at the upper left and go clockwise here, unlike the rich text's, which start
  // at the lower left.
  EXPECT_GT(generated.Vertices[0].position.y, generated.Vertices[3].position.y);
  EXPECT_LT(generated.Vertices[0].position.x, generated.Vertices[1].position.x);
}

TEST_F(TextTest, AnEnlargedGlyphShowsNothingOfItsNeighboursInTheAtlas) {
  text->SetAlignment(TextAnchor::MiddleCenter);
  const MeshBuilder& mesh = Set("-").Meshes[0];
  text->Box().SetLocalScale({10, 10, 1});
  const Vector3 left_edge = (mesh.Vertices()[0].position + mesh.Vertices()[1].position) / 2;
  const Vector2 on_screen = text->Box().TransformPoint(left_edge).XY();
  // One pixel inside the quad's enlarged edge is still the glyph's blank margin. A quad or filter
  // reaching too far into the atlas would show a neighbour here.
  EXPECT_THAT(Screenshot().At(on_screen + Vector2{1, 0}), IsColor(Color::Black()));
}

TEST_F(TextTest, AnEnlargedTextGetsSharpGlyphsOnceItIsAtRest) {
  Set("H");
  const float small = FirstGlyphHeight();
  // While the scale differs from one frame to the next, the old glyphs are only stretched, so that
  // an animation does not fill the atlas with every size it passes.
  for (const float scale : {1.0f, 1.5f, 2.0f, 2.5f, 3.0f}) {
    text->Box().SetLocalScale({scale, scale, 1});
    const Screenshot shot;
    EXPECT_EQ(FirstGlyphHeight(), small);
  }
  const auto rest = [] {
    for (int frame = 0; frame < 7; ++frame) const Screenshot shot;
  };
  // Seven frames at an unchanged scale are enough to count as rest.
  rest();
  EXPECT_GT(FirstGlyphHeight(), 2.5f * small);

  // Not while it is shaken, nor over vertices that a script has moved.
  const float large = FirstGlyphHeight();
  for (const float scale : {6.0f, 3.0f, 6.0f, 3.0f, 6.0f}) {
    text->Box().SetLocalScale({scale, scale, 1});
    const Screenshot shot;
    EXPECT_EQ(FirstGlyphHeight(), large);
  }
  // A manual upload marks the vertices as the script's own. A rebuild for sharper glyphs would
  // discard them, so none may follow even at rest.
  text->UploadMesh(0);
  rest();
  EXPECT_EQ(FirstGlyphHeight(), large);
}

TEST_F(TextTest, AnEnlargedTextThatTurnsGetsSharpGlyphsToo) {
  Set("H");
  const float small = FirstGlyphHeight();
  const Screenshot before;
  text->Box().SetLocalScale({3, 3, 1});
  for (int frame = 0; frame < 8; ++frame) {
    // Only a change of scale may count as movement. If the whole transform were compared, a
    // turning text would never come to rest.
    text->Box().Rotate({0, 0, 7});
    const Screenshot shot;
  }
  EXPECT_GT(FirstGlyphHeight(), 2.5f * small);
}

TEST_F(TextTest, ATextThatIsEnlargedInSmallStepsGetsSharpGlyphsToo) {
  Set("H");
  float first = 0;
  // Each step is under one percent, but both together are almost two. The scale must be compared
  // with the one the glyphs were made for, as a comparison with the previous frame's would miss
  // the drift.
  for (const float scale : {9.0f, 9.08f, 9.16f}) {
    text->Box().SetLocalScale({scale, scale, 1});
    for (int frame = 0; frame < 7; ++frame) const Screenshot shot;
    if (first == 0) first = FirstGlyphHeight();
  }
  EXPECT_GT(FirstGlyphHeight(), first);
}

TEST_F(TextTest, AScreenshotShowsAnEnlargedTextSharplyThoughNoFrameWasDrawn) {
  Set("H");
  const float small = FirstGlyphHeight();
  text->Box().SetLocalScale({3, 3, 1});
  // A saved picture cannot wait for the text to rest, so saving has to refresh the glyphs itself.
  Display::SaveScreenshot(home.Path("shot.png"));
  EXPECT_GT(FirstGlyphHeight(), 2.5f * small);
}

TEST_F(TextTest, AGlyphWiderThanTheAtlasMakesItGrow) {
  text->SetFontSize(190);
  EXPECT_TRUE(Set("﷽").Characters[0].IsVisible);
}

TEST_F(TextTest, TextOnShowSurvivesTheAtlasFillingUp) {
  Set("Farm 农场");
  const int32_t pixels = Screenshot().Count(Color::White());
  const Ref<RichText> large = Make<RichText>("Large", Named("Canvas")->GetTransform());
  std::u32string many;
  // 128 ideographs at size 100 need about 1.28 million pixels, more than an atlas of 1024 by 1024
  // holds.
  for (char32_t code = 0x4E00; code < 0x4E80; ++code) many += code;
  large->SetText(Text::Encode(many));
  large->SetFontSize(100);
  // Invisible text still needs its glyphs, but adds no white pixels to the count.
  large->SetColor(Color::Clear());
  Step();
  EXPECT_GT(GlyphAtlas::Shared().Texture()->Width(), 1024);
  // Growing the atlas changes texture coordinates, so the older text's quads must be updated as
  // well to look the same.
  EXPECT_EQ(Screenshot().Count(Color::White()), pixels);
}

TEST_F(TextTest, TextThatOutgrowsTheLargestAtlasIsNotPlacedAgainInEveryFrame) {
  std::u32string many;
  // 512 ideographs at size 190 need over 18 million pixels.
  for (char32_t code = 0x4E00; code < 0x5000; ++code) many += code;
  text->SetText(Text::Encode(many));
  text->SetFontSize(190);
  Step();
  const uint32_t generation = GlyphAtlas::Shared().Generation();
  Step();
  // Text that cannot fit must be settled once. Trying again in each frame would change the
  // generation here.
  EXPECT_EQ(GlyphAtlas::Shared().Generation(), generation);

  // What comes after it is sharp again.
  for (int frame = 0; frame < 200; ++frame) Step();
  Set("H");
  EXPECT_GT(FirstGlyphHeight(), 100);
}

TEST_F(TextTest, TextInTheWorldThatOutgrowsTheAtlasIsWholeInItsFirstFrame) {
  const Ref<Camera> camera = Make<Camera>();
  camera->GetTransform().SetPosition({0, 0, -10});
  const Ref<TextMesh> sign = Make<TextMesh>();
  sign->SetText("Farm");
  const int32_t pixels = Screenshot().Count(Color::White());
  // Without visible pixels the comparison below would pass for an empty picture.
  ASSERT_GT(pixels, 100);

  // About one and a half times what the atlas holds at first.
  const Ref<TextMesh> large = Make<TextMesh>();
  std::u32string many;
  for (char32_t code = 0x56D7; code < 0x56FB; ++code) many += code;
  large->SetText(Text::Encode(many));
  large->SetFontSize(100);
  large->SetColor(Color::Clear());
  // The atlas outgrows its size while this very frame is prepared, so the sign's coordinates must
  // be corrected before it is drawn, not one frame later.
  EXPECT_EQ(Screenshot().Count(Color::White()), pixels);
  const uint32_t generation = GlyphAtlas::Shared().Generation();
  Step(2);
  EXPECT_EQ(GlyphAtlas::Shared().Generation(), generation);
}

TEST_F(TextTest, FontFilesNameTheirFallbacksAndBadOnesNameThemselves) {
  AddContent("latin.ttf", FolderSource("/usr/share/fonts/truetype/noto").Read("NotoSans-Regular.ttf"));
  AddContent("main.font.json", R"({ "File": "latin.ttf", "Fallbacks": ["DejaVu Sans"] })");
  text->SetFont(Resources::Load<Font>("main"));
  // The main font has no Arabic letter, so the second character has to come from the fallback that
  // the font file names.
  const TextInfo& info = Set("aب");
  EXPECT_EQ(info.Characters[0].Font->Name(), "main");
  EXPECT_EQ(info.Characters[1].Font->Name(), "DejaVu Sans");

  AddContent("bad.ttf", "not a font");
  EXPECT_THAT([] { Resources::Load<Font>("bad"); }, testing::ThrowsMessage<FormatError>(HasSubstr("bad.ttf")));
  // The rectangle starts at 9000, beyond the sheet's texture. The error names the sheet's file,
  // not just the name it was loaded by.
  AddContent("ui/controls.sheet.json", R"({ "Sprites": [{ "Name": "far", "Rect": [9000, 0, 8, 8] }] })");
  EXPECT_THAT([] { Resources::Load<SpriteSheet>("ui/controls"); },
              testing::ThrowsMessage<FormatError>(HasSubstr("controls.sheet.json")));
}

}  // namespace
}  // namespace Engine
