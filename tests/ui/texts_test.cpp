/*
 * Checks the text components: presets, line spacing by font, mirrored texts, perspective, fitting
 * to a box, emoji sprites and the pop animation. Most tests load a canvas, change a text from Lua
 * or C++, step some frames and read either properties or the vertices of the built mesh. The emoji
 * tests share a small sheet of plain colours, so sprites can be told apart both by texture
 * coordinates and by pixels on the screen.
 */
#include "platform/scene/content.h"
#include "platform/scene/time.h"
#include "tests/support/display/pixels.h"
#include "tests/support/scene/near.h"
#include "tests/ui/kit_test.h"
#include "ui/emoji/emoji_text.h"
#include "ui/text/adaptive_text_sizer.h"
#include "ui/text/text_ex.h"
#include "ui/text/text_scale_out.h"

namespace Testing {
namespace {

using namespace Engine;
using namespace LumoKit::UI;
using testing::ElementsAre;
using testing::HasSubstr;

using Texts = KitTest;

TEST_F(Texts, PresetsArePickedByTheNearestIndexButAReplacerRefuses) {
  LoadCanvas(
      R"({ "name": "T", "TextEx": { "Text": "x", "colors": ["#ff0000", "#00ff00"], "underlayColors": [[0.5, 0.5, 0.5, 1]] },
                  "GraphicReplacer": { "colors": ["#0000ff"] } })");
  // 7 picks the last of two colours and -5 the sole underlay colour. There are no materials, so
  // the last call must leave the text as it is.
  RunLua("text = get('T', UI.TextEx); text:SelectColor(7); text:SelectUnderlayColor(-5); text:SelectMaterial(0)");
  Step();
  // One letter gives two quads, the underlay first so that the letter covers it. The assertion
  // stops the test before front() and back() would read an empty span.
  ASSERT_EQ(VerticesOf("T").size(), 8u);
  EXPECT_EQ(VerticesOf("T").front().color, (Color32{128, 128, 128, 255}));
  EXPECT_EQ(VerticesOf("T").back().color, (Color32{0, 255, 0, 255}));

  // Unlike the presets above, index 1 is an error here and leaves the blue of index 0 in place.
  // SetImageColor has a valid index but no image to colour, and reports nothing, so two errors
  // remain.
  RunLua(
      "local r = get('T', UI.GraphicReplacer); r:SetTextColor(0); r:SetTextColor(1); r:SetImageColor(0); "
      "r:SetImageSprite(0)");
  EXPECT_EQ(Get<TextEx>("T").Color(), Color::Blue());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Invalid index for colors"), HasSubstr("Invalid index for sprites")));
  EXPECT_EQ(RunLua("text.Text = nil; return text.Text").AsString(), "");
}

TEST_F(Texts, TheLineSpacingFollowsTheFontsThatDrewInClonesToo) {
  LoadCanvas(
      R"({ "name": "T", "TextEx": { "Text": "关卡", "LineSpacing": 0.8, "m_adjustLineSpacingByRenderedFont": true,
    "m_lineSpacingAdjustedFontNames": ["WenQuanYi Micro Hei"], "m_adjustedRenderedFontLineSpacing": 1.5 } })");
  // The clone is made while the adjusted 1.5 is in force. It must also take over the authored 0.8,
  // or it would have nothing to return to below.
  const Ref<TextEx> text = Get<TextEx>("T"), clone = Instantiate(text);
  EXPECT_EQ(text->LineSpacing(), 1.5f);
  // The wide space draws nothing, so the font it would come from doesn't count.
  clone->SetText("Level\u3000one");
  EXPECT_EQ(clone->LineSpacing(), 0.8f);
  RunLua("text = get('Canvas/T', UI.TextEx); text.AdjustedRenderedFontLineSpacing = 2");
  // The adjusted spacing, 3, is given when a listed font took part. With no names or no text info
  // the ordinary spacing of 1 comes back.
  RunLua(R"(local resolve, names = UI.TextEx.ResolveLineSpacingForRenderedFonts, { "WenQuanYi Micro Hei" }
            hear(resolve(text.Info, names, 1, 3)) hear(resolve(text.Info, nil, 1, 3)) hear(resolve(nil, names, 1, 3)))");
  EXPECT_EQ(Heard(), "3.0 1.0 1.0");
  RunLua("text.AdjustLineSpacingByRenderedFont = false; text.Text = 'Level'");
  // Switching the rule off leaves the last adjusted value; the authored 0.8 does not return.
  EXPECT_EQ(text->LineSpacing(), 2);
}

TEST_F(Texts, AuthoredValuesAreAllInPlaceBeforeAnyRuleOrListenerRuns) {
  // The order of the settings is a trap: the rule is switched on before the line spacing is read,
  // so a rule that ran at once would remember a wrong spacing. Likewise the toggle's listener
  // would hide the shadow, and the parent's text would overwrite "own", if loading counted as a
  // change.
  AddContent("title.template.json", R"({
    "MultiTextEx": { "AdjustLineSpacingByRenderedFont": true, "SupportRichText": false, "Text": "a", "LineSpacing": 0.8 },
    "Toggle": { "OnValueChanged": [{ "target": "Shadow", "call": "SetActive", "with": false }] },
    "children": [{ "name": "Shadow", "TextEx": { "Text": "own" } }] })");
  LoadCanvas(R"({ "name": "Plain", "template": "title" },
    { "name": "Changed", "template": "title", "MultiTextEx": { "Text": "b", "LineSpacing": 1.2 }, "Toggle": { "IsOn": true } })");
  for (const auto& [name, spacing] : {std::pair<std::string, float>("Plain", 0.8f), {"Changed", 1.2f}}) {
    SCOPED_TRACE(name);
    EXPECT_EQ(Get<TextEx>(name).LineSpacing(), spacing);
    EXPECT_FALSE(Get<TextEx>(name).SupportRichText());
    // Both objects have a child of this name, so it takes the full path to tell them apart.
    const Ref<SceneObject> shadow = Find("Canvas/" + name + "/Shadow");
    EXPECT_EQ(shadow->GetComponent<TextEx>()->Text(), "own");
    EXPECT_TRUE(shadow->ActiveSelf());
  }
}

TEST_F(Texts, AMultiTextWritesToAllBelowItAndPopsThem) {
  LoadCanvas(R"({ "name": "T", "MultiTextEx": {}, "MultiTextEx#2": {}, "children": [
    { "name": "Gone", "TextEx": {} }, { "name": "Shadow", "TextEx": {}, "TextScaleOut": {} },
    { "name": "Inner", "MultiTextEx": {}, "active": false, "children": [{ "name": "Deep", "TextEx": {} }] }] })");
  // The writer must pass over a child that is gone.
  DestroyImmediate(Named("Gone"));
  RunLua("get('T', UI.MultiTextEx).Text = 'Go'");
  for (const char* path : {"Canvas/T", "Canvas/T/Shadow", "Canvas/T/Inner/Deep"}) {
    // "Deep" lies under an inactive object and a second MultiTextEx, and is still reached.
    EXPECT_EQ(Find(path)->GetComponent<TextEx>()->Text(), "Go");
  }
  // Lets any animation started by loading or by the new text run out, so that the width is
  // measured at rest.
  StepFrames(3, 1);
  // Vertices 0 and 2 are opposite corners of the first letter.
  const auto width = [] { return VerticesOf("Shadow")[2].position.x - VerticesOf("Shadow")[0].position.x; };
  const float at_rest = width();
  RunLua("get('T', UI.MultiTextEx):StartScaleOutAnimation()");
  // Half a second in, the first letter is well above its normal size. The animation was started on
  // the parent and has to reach the shadow.
  StepFrames(2, 0.25f);
  EXPECT_GT(width(), 1.2f * at_rest);
}

TEST_F(Texts, PerspectiveTurnsFreshGlyphsOnce) {
  LoadCanvas(
      R"({ "name": "T", "RectTransform": { "SizeDelta": [200, 50] }, "TextExPerspective": { "Text": "Far away" } })");
  const Vector3 flat = VerticesOf("T")[1].position;
  RunLua("text = get('T', UI.TextExPerspective); text.RotationAngle = 30");
  Step();
  // The second rebuild has to start from flat glyphs again. Turning the already turned ones would
  // apply the angle twice.
  RunLua("text:SetVerticesDirty()");
  Step();
  // Turning by 30 degrees moves a point back by x * sin(30) = x * 0.5, and the perspective shrinks
  // it by that depth over 200. Across the turn x also shrinks by cos(30) = 0.866.
  const float depth = 1 - flat.x * 0.5f / 200;
  EXPECT_THAT(VerticesOf("T")[1].position, IsAt(flat.x * 0.8660254f * depth, flat.y * depth));
  // The angle is held within its limit: -200 becomes -80.
  EXPECT_EQ(RunLua("text.RotationAngle = -200; return text.RotationAngle").AsNumber(), -80);
}

TEST_F(Texts, TheSizerFitsTheBoxToTheTextAndThenTheTextToTheBox) {
  // "Alone" has a sizer without a text, which must load without failing.
  LoadCanvas(R"({ "name": "Alone", "AdaptiveTextSizer": {} },
    { "name": "T", "TextEx": { "Text": "Short", "FontSize": 20, "WordWrap": false }, "AdaptiveTextSizer": { "maxWidth": 150 } })");
  TextEx& text = Get<TextEx>("T");
  const float short_width = text.PreferredWidth();
  EXPECT_EQ(text.Box().Size(), (Vector2{short_width, 100}));

  RunLua("get('T', UI.AdaptiveTextSizer):SetTextAndUpdate('A text that is too long')");
  // No Step comes before this: SetTextAndUpdate has to fit the box at once. The width stops at the
  // maximum of 150, and then the font shrinks instead.
  EXPECT_EQ(text.Box().Size().x, 150);
  EXPECT_LT(text.Info().FontSize, 20);

  text.SetText("Short");
  // This text is set past the sizer, which has to notice it in a later frame and bring back both
  // the narrow box and the authored size of 20.
  StepFrames(10);
  EXPECT_EQ(text.Box().Size().x, short_width);
  EXPECT_EQ(text.Info().FontSize, 20);
}

TEST_F(Texts, TheSizerTakesATextBeforeItIsFirstShown) {
  LoadCanvas(R"({ "name": "Row", "active": false, "TextEx": { "FontSize": 20 }, "AdaptiveTextSizer": {} })");
  const Ref<SceneObject> row = Find("Canvas/Row");
  // The row has never been active, so the text arrives before its components have been enabled.
  // Showing the row must not lose it.
  row->GetComponent<AdaptiveTextSizer>()->SetTextAndUpdate("Filled first");
  row->SetActive(true);
  Step();
  const Ref<TextEx> text = row->GetComponent<TextEx>();
  EXPECT_EQ(text->Text(), "Filled first");
  EXPECT_EQ(text->Box().Size().x, text->PreferredWidth());
}

class Emojis : public KitTest {
 protected:
  // Three squares of 2 by 2: red, green and blue. The family has no code and can be found just by
  // its name; the man's name is no code, so he is found just by his code point. Point filtering
  // keeps the colours unmixed, which exact pixel counts need.
  Emojis() {
    AddContent("faces.png", PictureOf({"RRGGBB", "RRGGBB"})->EncodeToPNG());
    AddContent("faces.picture.json", R"({ "FilterMode": "Point" })");
    AddContent("faces.sheet.json", R"({ "Sprites": [
      { "Name": "1f600", "Unicode": "1f600", "Rect": [0, 0, 2, 2], "BearingY": 1.5 },
      { "Name": "1f468-1f469-1f467", "Rect": [2, 0, 2, 2] },
      { "Name": "man", "Unicode": "1f468", "Rect": [4, 0, 2, 2] }] })");
    LoadCanvas(R"({ "name": "T", "RectTransform": { "SizeDelta": [400, 100] },
                    "EmojiText": { "Text": "a 😀 <b>𝄞</b>👨‍👩‍👧👨‍🌾🎉", "FontSize": 30, "spriteAsset": "faces" } })");
  }

  // The sheet's column for each quad that has a sprite.
  static std::vector<float> Columns(const Ref<Graphic> text) {
    std::vector<float> columns;
    const auto vertices = text->Renderer().GetLayer().mesh.Vertices();
    for (size_t i = 0; i < vertices.size(); i += 4) {
      // A second coordinate of 1 in y marks a quad that takes its colour from the sheet. Its x is
      // the left edge there, so 1/3 * 3 gives column 1.
      if (vertices[i].uv1.y == 1) columns.push_back(Mathf::Round(vertices[i].uv1.x * 3));
    }
    return columns;
  }
};

TEST_F(Emojis, AreFoundByNameThenByTheirFirstCodePointAndDrawn) {
  const Ref<EmojiText> text = Get<EmojiText>("T");
  // Each sequence, however long, becomes one wide space, while tags and the music sign stay.
  EXPECT_EQ(text->Text(), "a \u3000 <b>𝄞</b>\u3000\u3000\u3000");
  // Four emoji but three sprites: the farmer falls back on his first code point, the man, and the
  // last one has no sprite under either key.
  EXPECT_THAT(Columns(text), ElementsAre(0, 1, 2));
  const Screenshot shot;
  for (const Color color : {Color::Red(), Color::Green(), Color::Blue()}) EXPECT_EQ(shot.Count(color), 29 * 29);

  const GeneratedText plain = text->Generate();
  const Vector3 origin = plain.Vertices[7].position;
  // A BearingY of 1.5 on a sprite 2 high leaves 0.5, a quarter, below the line, hence the / 4.
  EXPECT_THAT(VerticesOf("T")[7].position, IsAt(origin.x + 0.5f, origin.y - Mathf::Round(plain.FirstLineHeight) / 4));
}

TEST_F(Emojis, FollowNewTextsAndSheetsAndSurviveCloning) {
  const Ref<EmojiText> text = Get<EmojiText>("T");
  for (const auto& [written, column] : {std::pair{"😀", 0}, {"👨", 2}}) {
    text->SetText(written);
    Step();
    EXPECT_THAT(Columns(text), ElementsAre(column));
  }
  const Ref<EmojiText> clone = Instantiate(text, text->Box().Parent());
  EXPECT_EQ(clone->Material(), text->Material());
  // The clone uses the same material and sheet. Taking the sheet from the original must not take
  // it from the clone.
  text->SetSpriteAsset(nullptr);
  Step();
  EXPECT_THAT(Columns(clone), ElementsAre(2));
  EXPECT_THAT(Columns(text), ElementsAre());
  EXPECT_THROW(Emoji::EmojiSearch::GetSharedObject(clone->SpriteAsset())->QueryByName("1f389"), MissingKeyError);
}

TEST_F(Emojis, TheEllipsisIsDrawnWhereverTheLineIsCut) {
  EmojiText& text = Get<EmojiText>("T");
  text.SetWordWrap(false);
  text.SetOverflow(TextOverflow::Ellipsis);
  for (const char* written : {"ab cdef", "ab😀cdef"}) {
    text.SetText(written);
    // Measured before the box is narrowed: the width of the two characters that are to stay.
    const float before = text.Layout().Characters()[2].pen.x - text.Layout().Characters()[0].pen.x;
    // The room left after them holds the dots but not the rest of the text, so the cut falls on
    // the third character, a letter or an emoji.
    text.Box().SetSizeDelta({before + 30, 100});  // The dots take up 25.
    Step();
    EXPECT_THAT(Columns(&text), ElementsAre()) << written;
    const auto quads = VerticesOf("T");
    // The third quad is too wide for the letter c, and the check above rules out a sprite, so it
    // must be the dots.
    EXPECT_GT(quads[2 * 4 + 1].position.x - quads[2 * 4].position.x, 15) << written;
  }
}

TEST_F(Emojis, HeightsAreMeasuredAtTheWidthOfTheFirstMeasurement) {
  EmojiText& text = Get<EmojiText>("T");
  const int32_t line = text.MeasureHeight("one two");
  // At 60 wide the two words would wrap. The equal height shows that the first width is still the
  // one in use, while a line break in the text counts as before.
  text.Box().SetSizeDelta({60, 100});
  EXPECT_EQ(text.MeasureHeight("one two"), line);
  EXPECT_NEAR(text.MeasureHeight("one\ntwo"), 2 * line, 1);
}

TEST_F(Texts, CharactersPopInTurnInRealTimeUntilTheTextChanges) {
  LoadCanvas(R"({ "name": "Label", "RectTransform": { "LocalScale": [3, 3, 1] }, "RichText": { "Text": "H H" },
    "TextScaleOut": {} })");
  const Ref<RichText> text = Get<RichText>("Label");
  const auto draw_at_rest = [] {
    // Draws several frames without letting time pass. After enough of them at rest, the enlarged
    // label gets sharper glyphs.
    for (int frame = 0; frame < 7; ++frame) const Screenshot shot;
  };
  const auto height = [&](int character) {
    MeshBuilder& shown = text->Renderer().GetLayer().mesh;
    // Goes through the character's own vertex index, as a space may have no quad.
    const int32_t first = text->Info().Characters[character].VertexIndex;
    return shown.At(first + 2).position.y - shown.At(first).position.y;
  };
  Step();
  const float full = height(0);
  // The game's clock stands still from here on, so any progress is made in real time.
  Time::SetTimeScale(0);
  text->GetComponent<Match3::Animation::TextScaleOut>()->StartAnimation();
  // The letters vanish at the start itself, with no frame in between.
  EXPECT_EQ(height(0), 0);
  // These draws come in the middle of the animation and must not sharpen the glyphs, or the ratios
  // to `full` below would be off.
  draw_at_rest();
  Step(0.5f);
  EXPECT_NEAR(height(0) / full, 2, 1e-3);
  // The third character starts later than the first, so at the same moment it is at 1.2 and the
  // first at 2.
  EXPECT_NEAR(height(2) / full, 1.2, 1e-3);
  StepFrames(2, 1);
  draw_at_rest();
  const float sharp = height(0);
  EXPECT_LT(sharp, full) << "sharp glyphs have narrower margins";

  text->GetComponent<Match3::Animation::TextScaleOut>()->StartAnimation();
  // The new text comes while the animation has just begun. It must end it, so that the letters
  // stand at full size after 0.2 seconds.
  text->SetText("H H H");
  StepFrames(2, 0.1f);
  EXPECT_NEAR(height(2) / sharp, 1, 1e-3);
}

}  // namespace
}  // namespace Testing
