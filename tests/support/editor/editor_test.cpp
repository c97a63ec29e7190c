/*
 * Starts the editor on the sample levels and gives tests the open level, its grid pages and screen
 * points to click. StartEditor or EditLevel has to run before the other helpers, which look into
 * the running editor.
 */
#include "tests/support/editor/editor_test.h"

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/shell/services.h"
#include "platform/ui/screen_projection.h"
#include "tests/support/editor/sample_levels.h"

namespace Testing {

using namespace Engine;

using namespace Match3Editor;

void EditorTest::StartEditor() {
  // The levels are saved before the game starts, so the scene finds them already there.
  for (int32_t id = 1; id <= 5; ++id) InstallSampleLevel(id);
  StartGame("Match3Editor");
  Step();
}

void EditorTest::EditLevel(int32_t id) {
  StartEditor();
  for (std::string_view name : {"AuthView", "LELevelListPanel"}) {
    if (const auto window = Services::FindView<UINode>(name)) window->Hide();
  }
  EditorBus::Notify<EnterLevelCommand>(id);
  Step();
}

LevelMeta& EditorTest::Level() { return *LevelDataProxy::Get()->RequireLevel(); }

GridPage& EditorTest::Page(int32_t index) { return Get<GridView>("EditView/GridView").Page(index); }

Vector2 EditorTest::CellPoint(int32_t x, int32_t y, int32_t page) {
  const GridConverter& grid = *Page(page).gridConverter;
  const Rect area = ScreenProjection::Of(grid.Box()).ToScreen(grid.Box(), grid.Box().Rect());
  // Cell rows count from the top but screen pixels from the bottom, hence the 1 minus. In a grid
  // 10 cells high, row 0 has its middle at 0.95 of the height.
  return {area.x + area.width * (x + 0.5f) / grid.Gw(), area.y + area.height * (1 - (y + 0.5f) / grid.Gh())};
}

void EditorTest::PickElement(std::string_view name) {
  const std::string entry = Format("Palette/{0}", name);
  const bool in_upper_half = RectOf(entry).y > RectOf("Palette/Content").Center().y;
  // Scrolls towards the end of the list that is nearer to the entry, to bring it into view before
  // the click.
  Wheel("Palette/Elements", in_upper_half ? 20 : -20);
  Click(entry);
}

}  // namespace Testing
