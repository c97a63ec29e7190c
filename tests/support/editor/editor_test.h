// The level editor's real scene in the whole host, with the sample levels in its level folder.
#pragma once

#include "editor/model/level/level_meta.h"
#include "editor/shell/grid/grid_view.h"
#include "tests/support/app/app_test.h"

namespace Testing {

class EditorTest : public AppTest {
 protected:
  // As `lumo --scene Match3Editor` leaves it: nobody is signed in and no level is open.
  void StartEditor();
  // The same, and then that level, with the windows that would cover it hidden.
  void EditLevel(int32_t id);

  static Match3Editor::LevelMeta& Level();
  static Match3Editor::GridPage& Page(int32_t index = 0);
  // The middle of a cell, in screen pixels.
  static Engine::Vector2 CellPoint(int32_t x, int32_t y, int32_t page = 0);
  // Clicks the palette's entry of the element with this name.
  void PickElement(std::string_view name);
  // Long enough for a dialog to open or a frame to move.
  void Settle() { StepFrames(4, 0.1f); }
};

}  // namespace Testing
