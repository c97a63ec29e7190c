/*
 * Works the editor with the pointer of a virtual X server, so that window, input and drawing are
 * tested together. A helper sends one pointer command and then runs frames until the editor's own
 * Input reports the change. The single test paints three coins and follows them through undo,
 * redo, resizing, saving and test play.
 */
#include <gmock/gmock.h>

#include "editor/model/state/level_data_proxy.h"
#include "platform/input/display.h"
#include "platform/input/input.h"
#include "tests/support/display/pixels.h"
#include "tests/support/display/virtual_display.h"
#include "tests/support/editor/editor_test.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using testing::ElementsAre;

// The editor in a window of an X server, worked by that server's pointer.
class RealWindow : public Testing::EditorTest {
 protected:
  // Members outlive TearDown, so the window has to be closed here to be gone before the base class
  // cleans up.
  void TearDown() override {
    display.reset();
    EditorTest::TearDown();
  }

  // Gives up after 1000 frames, which is 100 seconds on the test clock. The ASSERT leaves only
  // this helper; the calling test goes on.
  void RunUntil(const std::function<bool()>& done) {
    for (int frame = 0; frame < 1000 && !done(); ++frame) {
      clock.Advance(0.1);
      display->RunFrame();
    }
    ASSERT_TRUE(done());
  }
  // The server counts y from the top and the editor from the bottom, so 200 is sent as 700.
  void MoveTo(Vector2 point) {
    desk.Do({"mousemove", Format("{0:0}", point.x), Format("{0:0}", kHeight - point.y)});
    RunUntil([&] { return (Input::MousePosition().XY() - point).Magnitude() < 2; });
  }
  // Waiting for the editor to see a press keeps the release from overtaking it.
  void SetButton(bool down) {
    desk.Do({down ? "mousedown" : "mouseup", "1"});
    RunUntil([&] { return Input::GetMouseButton(0) == down; });
  }
  void Press(std::string_view path) {
    MoveTo(PointOn(path));
    SetButton(true);
    SetButton(false);
  }
  static int64_t Coins() {
    return std::ranges::count_if(Level().Page(0).layerDataRuntime.at("elements"),
                                 [](auto& item) { return item && item->id == 29; });
  }

  static constexpr int32_t kWidth = 1600, kHeight = 900;
  // Starts the driver off screen, where it stays loaded. Unloaded with the window, it leaves leaks that have no name.
  const Testing::Screenshot first_picture;
  const Testing::VirtualDisplay desk{kWidth, kHeight};
  std::optional<Display> display{std::in_place,
                                 Display::Options{.title = "Editor", .width = kWidth, .height = kHeight}};
};

TEST_F(RealWindow, ADesignerPaintsUndoesResizesSavesAndTests) {
  EditLevel(1);
  Press("Palette/Coin");
  MoveTo(CellPoint(1, 1));
  SetButton(true);
  // This short move stays in the first cell and adds no coin: the count ends at 3.
  MoveTo(CellPoint(1, 1) + Vector2{15, 0});
  for (int32_t x : {2, 3}) MoveTo(CellPoint(x, 1));
  SetButton(false);
  EXPECT_EQ(Coins(), 3);
  Press("UndoButton");
  EXPECT_EQ(Coins(), 0);
  Press("RedoButton");
  EXPECT_EQ(Coins(), 3);

  for (const char* control : {"ToggleSize", "AddTop", "TogglePages", "LEPagePanel/Append", "SaveLevelButton"})
    Press(control);
  const LevelPtr saved = LevelDataProxy::DeserializeLevelMetaFbs(1);
  EXPECT_EQ(saved->PageCount(), 2);
  EXPECT_THAT(saved->Page(0).size, ElementsAre(7, 8));
  // The coins were painted in row 1; the row added on top moved them to row 2.
  EXPECT_EQ(saved->Get(3, 2, "elements", 0)->id, 29);
  Testing::Screenshot().Save("editor_window");

  Press("TestLevelButton");
  RunUntil([&] { return desk.PixelAt(5, kHeight / 2) == Color32::From({0.27f, 0.45f, 0.66f, 1}); });
  Press("BackToEditor");
  EXPECT_TRUE(IsShown("Palette"));
}

}  // namespace

}  // namespace Match3Editor
