/*
 * Drives toggles, sliders, dropdowns and input fields through simulated pointer and key input and
 * checks what they report and draw. Each test builds its canvas from JSON, attaches listeners that
 * append to a local log, then compares that log and the laid-out rectangles with exact values.
 * Logs run through a whole test, so a missing, extra or reordered notification shows up at the
 * end. The input field tests share a fixture that loads one field and collects the text of each
 * finished edit.
 */
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/slider.h"
#include "platform/ui/controls/toggle.h"
#include "tests/platform/ui/ui_fixture.h"

namespace Engine {
namespace {

using namespace Testing;
using testing::ElementsAre;
using ControlsTest = ToolkitTest;

TEST_F(ControlsTest, AGroupKeepsOneToggleOn) {
  LoadCanvas(R"({ "name": "Row", "template": "ui/row", "ToggleGroup": {}, "children": [
    { "name": "A", "template": "ui/radio", "Toggle": { "Group": "..", "IsOn": true } },
    { "name": "B", "template": "ui/radio", "Toggle": { "Group": ".." } }] })");
  // Both toggles write to one string, so it also records the order between them: the one going off
  // reports before the one coming on.
  std::string seen;
  for (const char* name : {"A", "B"}) {
    Get<Toggle>(name).OnValueChanged.Add([&seen, name](bool on) { seen += std::string(name) + (on ? "+" : "-"); });
  }
  Click("B");
  // B is already on and the group does not allow switching off, so this second click adds nothing
  // to the log.
  Click("B");
  Get<Toggle>("A").SetIsOn(true);
  Get<Toggle>("A").SetIsOn(true);
  // From here the last lit toggle may go off, which gives the closing "A-" with no partner.
  Get<ToggleGroup>("Row").AllowSwitchOff = true;
  Click("A");
  EXPECT_EQ(seen, "A-B+B-A+A-");
  EXPECT_EQ(Get<Image>("A/Check").Renderer().Tint.a, 0);
}

TEST_F(ControlsTest, TheReturnKeyWorksTheSelectedControl) {
  LoadCanvas(R"({ "name": "Tick", "template": "ui/toggle", "RectTransform": { "AnchoredPosition": [0, 100] } },
                { "name": "Name", "template": "ui/input_field", "RectTransform": { "AnchoredPosition": [0, 50] } },
                { "name": "Mode", "template": "ui/dropdown", "Dropdown": { "Options": ["a", "b"] } })");
  Get<Toggle>("Tick").Select();
  Hit(KeyCode::Return);
  EXPECT_TRUE(Get<Toggle>("Tick").IsOn());
  Get<Dropdown>("Mode").Select();
  for (const bool open : {true, false}) {
    Hit(KeyCode::Return);
    EXPECT_EQ(Get<Dropdown>("Mode").IsExpanded(), open);
  }
  Get<InputField>("Name").Select();
  // Selecting the field already starts editing, so the first Return ends it and the second starts
  // it again.
  for (const bool editing : {false, true}) {
    Hit(KeyCode::Return);
    EXPECT_EQ(Get<InputField>("Name").IsFocused(), editing);
  }
}

TEST_F(ControlsTest, ASliderJumpsToAPressAndIsHeldByItsHandle) {
  LoadCanvas(R"({ "name": "Moves", "template": "ui/slider", "RectTransform": { "SizeDelta": [120, 20] },
                  "Slider": { "Value": 30, "MaxValue": 100, "WholeNumbers": true } })");
  auto& slider = Get<Slider>("Moves");
  // The 20 wide handle travels 100 units inside the 120 wide track, whose left edge is at 340, so
  // value 30 puts its left edge at 370.
  EXPECT_THAT(RectOf("Handle"), IsRect(370, 290, 20, 20));
  // The press is 6 right of the handle's centre at 380 and that offset is kept: the centre goes to
  // 385.2, giving 35.2, rounded to 35. Centring on the pointer would give 41.
  DragFrom({386, 300}, {5.2f, 0});
  EXPECT_EQ(slider.Value(), 35);
  // A press off the handle centres it there: 430 is 80 units past 350, the centre's position at
  // value 0.
  ClickAt({430, 300});
  EXPECT_EQ(slider.Value(), 80);
  float last = 0;
  slider.OnValueChanged.Add([&](float value) { last = value; });
  // Lowering the maximum clamps the value from 80 to 50 and reports the change.
  slider.SetMaxValue(50);
  EXPECT_EQ(last, 50);
  slider.SetDirection(TrackDirection::RightToLeft);
  EXPECT_THAT(RectOf("Handle"), IsRect(340, 290, 20, 20));
}

TEST_F(ControlsTest, ADropdownOpensWhereThereIsRoomAndClosesOnAChoice) {
  LoadCanvas(
      R"({ "name": "Colour", "template": "ui/dropdown", "Dropdown": { "Value": 1, "Options": ["蓝", "黄", "绿"] },
           "overrides": { "Label": { "RichText": { "Text": "Option" } } } })");
  auto& dropdown = Get<Dropdown>("Colour");
  std::vector<int32_t> seen;
  dropdown.OnValueChanged.Add([&](int32_t index) { seen.push_back(index); });
  EXPECT_EQ(TextOf("Colour"), "黄");
  Choose("Colour", "绿");
  // Choosing the current option again closes the list but reports nothing, so 2 is logged once.
  Choose("Colour", "绿");
  EXPECT_FALSE(dropdown.IsExpanded());
  // An index below the range is clamped to 0, the first option, and is reported as 0.
  dropdown.SetValue(-4);
  EXPECT_EQ(TextOf("Colour"), "蓝");

  Click("Colour");
  EXPECT_THAT(RectOf("List"), IsRect(320, 195, 160, 88));
  ClickAt({5, 5});
  EXPECT_FALSE(IsShown("List"));

  for (int i = 0; i < 40; ++i) dropdown.AddOptions({std::to_string(i)});
  // Near the bottom edge the list opens upwards, from 67 to 323 around a box centred at 50, and
  // its height stays at 256 although there are now 43 options.
  dropdown.Box().SetAnchoredPosition({0, -250});
  Click("Colour");
  EXPECT_THAT(RectOf("List"), IsRect(320, 67, 160, 256));
  Hit(KeyCode::Escape);
  // Three original options come before the added ones, so "39" has index 42.
  Choose("Colour", "39");
  EXPECT_THAT(seen, ElementsAre(2, 0, 42));
}

class InputFieldTest : public ToolkitTest {
 protected:
  InputFieldTest() {
    LoadCanvas(R"({ "name": "Field", "template": "ui/input_field" })");
    field = Get<InputField>("Field");
    field->OnEndEdit.Add([this](std::string text) { ended.push_back(text); });
  }

  // Typed characters are only queued until a frame runs, so the step is what delivers them to the
  // field.
  void Write(std::string text) {
    Keyboard::Type(std::move(text));
    Step();
  }

  Ref<InputField> field;
  std::vector<std::string> ended;
};

TEST_F(InputFieldTest, KeysEditByLettersAndWords) {
  using enum KeyCode;
  Type("Field", "<b> two cafe\u0301");
  // The letter e and its combining accent go together, as one character to the user.
  Hit(Backspace);
  EXPECT_EQ(TextOf("Area/Text"), "<b> two caf");
  Hit(LeftArrow, {LeftControl});
  // The first jump puts the caret before "caf"; this one selects "two " back to the previous word
  // start, ready to be cut.
  Hit(LeftArrow, {LeftControl, LeftShift});
  Hit(X, {LeftControl});
  EXPECT_EQ(Clipboard::Text(), "two ");
  Hit(Home);
  // Removes the "<", so pasting at the start gives "two b> caf" before the last characters are
  // added.
  Hit(Delete);
  Hit(V, {LeftControl});
  Hit(End);
  Write("é中");
  Hit(Return);
  Write("ignored");
  EXPECT_THAT(ended, ElementsAre("two b> café中"));
}

TEST_F(InputFieldTest, ThePointerPlacesTheCaretAndSelects) {
  field->SetText("一二三 四五");
  // The text starts at x = 328, and each of these characters is 15 wide.
  DragFrom({344, 300}, {28, 0});
  Write("-");
  EXPECT_EQ(field->Text(), "一- 四五");
  StepFrames(30);
  ClickAt({365, 300});
  // The second click at the same point selects the whole word, which the next character replaces.
  ClickAt({365, 300});
  Write("+");
  ClickAt({5, 5});
  EXPECT_THAT(ended, ElementsAre("一- +"));
}

TEST_F(InputFieldTest, TypingIsFilteredAndLimited) {
  struct Case {
    InputContentType type;
    int32_t limit;
    const char* typed;
    const char* kept;
  };
  using enum InputContentType;
  // A limit of 0 means no limit. Password has to stay last, because the check after the loop reads
  // the bullets it leaves on screen.
  for (const Case& each : {Case{IntegerNumber, 0, "-1a2.-3", "-123"}, Case{DecimalNumber, 0, "1.2.3", "1.23"},
                           Case{Standard, 3, "一\n二三四", "一二三"}, Case{Password, 0, "ab", "ab"}}) {
    field->SetContentType(each.type);
    field->CharacterLimit = each.limit;
    Type("Field", each.typed);
    EXPECT_EQ(field->Text(), each.kept);
  }
  EXPECT_EQ(TextOf("Area/Text"), "••");
  // Returning 0 rejects a character, and 98 is "b". Others lose 32, which turns "a" (97) into "A"
  // (65). In Lua 0 counts as true, so the "and 0 or" form works.
  RunLua(R"(Engine.SceneObject.Find("Field"):GetComponent(Engine.InputField).OnValidateInput =
              function(text, position, code) return code == 98 and 0 or code - 32 end)");
  Type("Field", "abc");
  EXPECT_EQ(field->Text(), "AC");
  field->ReadOnly = true;
  Type("Field", "x");
  Hit(KeyCode::Backspace);
  EXPECT_EQ(field->Text(), "AC");
}

TEST_F(InputFieldTest, ACompositionShowsButCountsOnlyOnceCommittedAndEscapeTakesItBack) {
  std::vector<std::string> changes;
  field->OnValueChanged.Add([&](std::string text) { changes.push_back(text); });
  field->SetText("a");
  field->SetText("a");
  Click("Field");
  Keyboard::Compose("ni");
  // While a composition is open the key belongs to it, so the committed "a" survives and no change
  // is reported.
  Hit(KeyCode::Backspace);
  EXPECT_EQ(TextOf("Area/Text"), "ani");
  Write("你");
  Hit(KeyCode::Escape);
  EXPECT_THAT(changes, ElementsAre("a", "a你", "a"));
  EXPECT_THAT(ended, ElementsAre("a"));
}

TEST_F(InputFieldTest, LongTextScrollsToKeepTheCaretInSight) {
  Type("Field", "一二三四五六七八九十一二三四五六七八九十");
  // Twenty characters of 15 make 300, and with the extra 1 the text is 157 wider than the 144 in
  // view, so it moves left by that much.
  EXPECT_NEAR(RectOf("Area/Text").x, 328 - (300 + 1 - 144), 0.01f);
  Hit(KeyCode::Home);
  EXPECT_NEAR(RectOf("Area/Text").x, 328, 0.01f);

  field->SetMultiLine(true);
  Type("Field", "ab\ncd");
  Hit(KeyCode::UpArrow);
  // In a multi-line field Return inserts a line break at the caret, here after "ab", instead of
  // ending the edit.
  Hit(KeyCode::Return);
  EXPECT_EQ(field->Text(), "ab\n\ncd");
}

}  // namespace
}  // namespace Engine
