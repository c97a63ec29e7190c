/*
 * Drives the level editor as a user would: the tests inject mouse and keyboard input, click
 * controls by name and step frames, then read the level, the views on the grid, the texts and the
 * toasts. The Painting fixture adds ways to read cells and views, and a Stroke that presses,
 * passes the drag threshold and moves from point to point. Input is handled in the frames that are
 * stepped, so where the Step calls stand is part of what is tested. Elements drawn from several
 * parts are compared as text, with one entry for each Image.
 */
#include <gmock/gmock.h>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/shell/level_editor.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "platform/base/files.h"
#include "platform/input/input.h"
#include "platform/render/screen.h"
#include "platform/scene/application.h"
#include "tests/support/display/injected_input.h"
#include "tests/support/display/pixels.h"
#include "tests/support/editor/editor_test.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using testing::ElementsAre;

class Painting : public Testing::EditorTest {
 protected:
  // Gives 0 for an empty cell, so an expected 0 means that the cell was erased.
  static int32_t IdAt(int32_t x, int32_t y, int32_t page = 0) {
    const ItemPtr item = Level().Get(x, y, "elements", page);
    return item ? item->id : 0;
  }
  static std::vector<Ref<Transform>> Views(std::string_view layer, int32_t page = 0) {
    // The layers are siblings of metaLayer and are found by name. The result holds references that
    // compare equal to null once their view is destroyed, which tests use to see what was
    // replaced.
    return Page(page).metaLayer->GetTransform().Parent()->Find(layer)->Children();
  }
  void Stroke(const std::vector<Vector2>& points, const Action<>& before_release = {}) {
    Testing::Mouse::Press(points.front());
    Step();
    // Past the drag threshold, and still in the first cell.
    Testing::Mouse::MoveTo(points.front() + Vector2{12, 0});
    Step();
    // Begins with the first point again, so a stroke of one point stays in its cell.
    for (Vector2 point : points) {
      Testing::Mouse::MoveTo(point);
      Step();
    }
    if (before_release) before_release();
    Testing::Mouse::Release(points.back());
    Step();
  }
  // The parts of the element that was painted last, each as its sprite, place, angle and scale.
  std::vector<std::string> PaintAndListParts(const ItemPtr& brush, Vector2Int cell,
                                             std::string_view layer = "elements") {
    EditorBus::Notify<LEDetailCommand>(brush);
    LevelDataProxy::Get()->SetPaintElement(brush);
    EditorBus::Notify<PaintOneCommand>(PaintArgs{cell.x, cell.y, 0});
    return Parts(*Views(layer).back());
  }
  static std::vector<std::string> Parts(Transform& view) {
    std::vector<std::string> parts;
    for (const Ref<Image> part : view.GetComponent<GridItem>()->bodyRoot->GetComponentsInChildren<Image>()) {
      const RectTransform& box = part->Box();
      // A part without a sprite is told by its size, such as 100x10.
      const std::string what =
          part->Sprite() ? part->Sprite()->Name() : Format("{0:0}x{1:0}", box.Size().x, box.Size().y);
      // Adding 0 turns a negative zero into a plain one, which would otherwise be printed as "-0".
      parts.push_back(Format("{0} {1},{2} {3:0} {4},{5}", what, box.AnchoredPosition().x + 0,
                             box.AnchoredPosition().y + 0, box.LocalEulerAngles().z, box.LocalScale().x,
                             box.LocalScale().y));
    }
    return parts;
  }
};

TEST_F(Painting, AStrokeIsOneUndoStepAndTouchesNoOtherView) {
  EditLevel(1);
  const auto before = Views("elements");
  PickElement("Coin");
  Stroke({CellPoint(1, 1), CellPoint(2, 1), CellPoint(1, 1)});
  EXPECT_EQ(IdAt(1, 1), 0) << "painted, and erased again as an equal element";
  EXPECT_EQ(IdAt(2, 1), 29);
  // Of the views from before the stroke, just those of the two painted cells are gone; the rest
  // were not built anew.
  EXPECT_EQ(std::ranges::count(before, nullptr), 2);
  EXPECT_TRUE(IsShown("Modified"));

  Click("UndoButton");
  EXPECT_THAT((std::array{IdAt(1, 1), IdAt(2, 1)}), ElementsAre(9, 9));
  // One click has undone both cells, and no step is left.
  EXPECT_FALSE(Get<Button>("UndoButton").Interactable());
  Click("RedoButton");
  // One view fewer than at the start: (1,1) is empty, while (2,1) has a new view for its old one.
  EXPECT_EQ(Views("elements").size(), before.size() - 1);

  Click("SaveLevelButton");
  EXPECT_FALSE(IsShown("Modified"));
  // Read back from the file, not from the level in memory.
  EXPECT_EQ(LevelDataProxy::DeserializeLevelMetaFbs(1)->Get(2, 1, "elements", 0)->id, 29);
}

TEST_F(Painting, AStrokeWithinOneFramePaintsEveryCellThatItCrosses) {
  EditLevel(1);
  PickElement("Coin");
  Testing::Mouse::Press(CellPoint(1, 1));
  // No frame passes between these moves, so the cells have to come from the moves themselves; the
  // last position alone would give one cell.
  for (const int32_t x : {1, 2, 3}) Testing::Mouse::MoveTo(CellPoint(x, 1) + Vector2{12, 0});
  Testing::Mouse::Release(CellPoint(3, 1));
  Step();
  EXPECT_THAT((std::array{IdAt(1, 1), IdAt(2, 1), IdAt(3, 1)}), ElementsAre(29, 29, 29));
}

TEST_F(Painting, AnotherButtonNeitherBreaksAStrokeNorPaintsInIt) {
  constexpr int32_t kRight = 1;
  EditLevel(1);
  PickElement("Coin");
  const auto drag_to = [&](int32_t x) {
    Testing::Mouse::MoveTo(CellPoint(x, 1));
    Step();
  };
  Testing::Mouse::Press(CellPoint(1, 1));
  Step();
  drag_to(2);
  Testing::Mouse::Press(CellPoint(2, 1), kRight);
  drag_to(3);
  Testing::Mouse::Release(CellPoint(3, 1), kRight);
  drag_to(4);
  Testing::Mouse::Press(CellPoint(4, 1), kRight);
  Step();
  // The left button goes up while the right one is still down. That ends the stroke, and the later
  // release of the right button adds nothing.
  Testing::Mouse::Release(CellPoint(4, 1));
  Step();
  Testing::Mouse::Release(CellPoint(4, 1), kRight);
  Step();
  EXPECT_THAT((std::array{IdAt(1, 1), IdAt(2, 1), IdAt(3, 1), IdAt(4, 1)}), ElementsAre(29, 29, 29, 29));
  Click("UndoButton");
  // A single undo empties the history, so the right button neither split the stroke nor made a
  // step.
  EXPECT_FALSE(Get<Button>("UndoButton").Interactable());
}

TEST_F(Painting, AStrokeBeginsInTheCellThatWasPressed) {
  EditLevel(1);
  PickElement("Coin");
  const float half = (CellPoint(2, 1).x - CellPoint(1, 1).x) / 2;
  // Two units short of the border with the next cell, so the drag is noticed only when the mouse
  // is already in (2,1). A stroke that began there would miss (1,1).
  Testing::Mouse::Press(CellPoint(1, 1) + Vector2{half - 2, 0});
  Step();
  Testing::Mouse::MoveTo(CellPoint(2, 1));
  Step();
  Testing::Mouse::Release(CellPoint(2, 1));
  Step();
  EXPECT_THAT((std::array{IdAt(1, 1), IdAt(2, 1)}), ElementsAre(29, 29));
}

TEST_F(Painting, ThePaletteShowsTheSpawnThatItPaints) {
  EditLevel(3);
  PickElement("spawnPoint");
  Type("LEDetailPanel/Spawn/Input", "1");
  Hit(KeyCode::Return);
  EXPECT_EQ(TextOf("Palette/spawnPoint/Spawn"), "1");
  EditorBus::Notify<EnterLevelCommand>(1);
  // Entering another level puts the spawn back to 0, and the palette has to follow.
  EXPECT_EQ(TextOf("Palette/spawnPoint/Spawn"), "0");
}

TEST_F(Painting, AStrokeThatIsCutShortIsAnUndoStepOfItsOwn) {
  // Focus is lost and regained between two frames, so the state at the next frame alone would not
  // show it.
  const auto lose_focus = [] {
    Application::SetFocused(false);
    Application::SetFocused(true);
  };
  const auto visit_game = [] {
    LevelEditor::Instance()->GetObject().SetActive(false);
    LevelEditor::Instance()->GetObject().SetActive(true);
  };
  for (const Action<>& cut_short : {Action<>(lose_focus), Action<>(visit_game)}) {
    EditLevel(1);
    // No element is picked, so the brush is the default one, which paints 1 over 9. The mouse is
    // still down when it moves on to (2,1), yet that cell keeps its 9, as the stroke is over.
    Stroke({CellPoint(1, 1)}, [&] {
      cut_short();
      Testing::Mouse::MoveTo(CellPoint(2, 1));
      Step();
    });
    EXPECT_THAT((std::array{IdAt(1, 1), IdAt(2, 1)}), ElementsAre(1, 9));
    ClickAt(CellPoint(3, 1));
    // Takes back the click at (3,1) and leaves the stroke, which needs an undo of its own.
    Click("UndoButton");
    EXPECT_EQ(IdAt(1, 1), 1);
    Click("UndoButton");
    EXPECT_EQ(IdAt(1, 1), 9);
  }

  EditLevel(1);
  // A page is added while the button is down. The first undo takes back the page and the second
  // the stroke.
  Stroke({CellPoint(1, 1)}, [] { LevelDataProxy::Get()->AddPage(1); });
  Click("UndoButton");
  EXPECT_EQ(IdAt(1, 1), 1);
  Click("UndoButton");
  EXPECT_EQ(IdAt(1, 1), 9);
}

TEST_F(Painting, AStrokeThatTheGameInterruptsCostsNoClick) {
  EditLevel(1);
  PickElement("Coin");
  SceneObject& editor = LevelEditor::Instance()->GetObject();
  // The button is released while the editor is inactive. The next click must then paint, and not
  // be spent on ending the old stroke.
  Stroke({CellPoint(1, 1)}, [&] { editor.SetActive(false); });
  editor.SetActive(true);
  ClickAt(CellPoint(3, 1));
  EXPECT_EQ(IdAt(3, 1), 29);
}

TEST_F(Painting, ThePaletteOffersEveryPlaceableElementAndFramesTheBrush) {
  EditLevel(4);
  StepFrames(13, 0.1f);
  EXPECT_NEAR(RectOf("Selection").x, RectOf("Palette/Blue").x, 0.5f);
  EXPECT_TRUE(IsShown("Palette/Stone1"));
  EXPECT_FALSE(IsShown("Palette/Stone2"));
  EXPECT_FALSE(IsShown("Palette/Bottles"));
  EXPECT_TRUE(
      Named("Palette/spawnPoint")->GetTransform().IsChildOf(*Named("Palette/Content")->GetTransform().GetChild(2)));
  // Loads the picture of each element in the table, and names the one that has none.
  for (const ElementRow& row : Tables::ItemList()) EXPECT_NE(Services::LoadSprite(row->Path), nullptr) << row->Name;

  PickElement("Coin");
  EXPECT_EQ(TextOf("Palette/ElementName"), "Coin");
  Click("CopyButton");
  EXPECT_EQ(TextOf("Palette/ElementName"), "");
  // The first click takes the element of (1,3) as the brush, the second paints it at (0,0), and
  // the eraser then empties (1,3), hence 15 and 0.
  ClickAt(CellPoint(1, 3));
  EXPECT_TRUE(IsShown("Copied"));
  ClickAt(CellPoint(0, 0));
  Click("EraseButton");
  ClickAt(CellPoint(1, 3));
  Settle();
  EXPECT_THAT((std::array{IdAt(0, 0), IdAt(1, 3)}), ElementsAre(15, 0));
  EXPECT_NEAR(RectOf("Selection").x, RectOf("EraseButton").x, 0.5f);
  Click("CoordinateToggle");
  Click("UndoButton");
  EXPECT_TRUE(IsShown("GridView/Coordinates"));
  EXPECT_EQ(TextOf("GridView/Coordinates"), "(1,1)");
  Testing::Screenshot().Save("editor_palette");
}

TEST_F(Painting, CellsAreSquareAndWallsFaceTheBoard) {
  EditLevel(2);
  std::vector<std::string> sides;
  for (const Ref<Transform> wall : Page().metaLayer->GetTransform().Parent()->Children().back()->Children()) {
    std::string& shown = sides.emplace_back();
    // Gathers the first letters of the sides' names: "RB" is a wall drawn at its right and bottom,
    // and an empty text is one without sides.
    for (const Ref<Image> side : wall->GetComponentsInChildren<Image>()) shown += side->Name()[0];
  }
  EXPECT_THAT(sides, ElementsAre("", "RB", "BL", "", "RB", "BL", "TRBL", "TR", "TL", "", "TR", "TL", ""));

  GridConverter& grid = *Page().gridConverter;
  grid.ResetSize(7, 9);
  // Cells are square: 855.56 / 7 columns is 122.22, and nine rows of that make 1100. CellH gives
  // it without the fraction, and negative because rows run downwards.
  EXPECT_NEAR(grid.Box().Size().x, 855.56f, 0.01f);
  EXPECT_EQ(grid.CellH(), -122);
  grid.ResetSize(4, 4);
  // A cell is 225 units here. Its centre lies at 112.5, and that of (1,2) at 1.5 x 225 = 337.5 and
  // 2.5 x 225 = 562.5; the fractions are cut off.
  EXPECT_EQ(grid.Grid2CenterPoint(0, 0), (Vector2{112, -112}));
  EXPECT_EQ(grid.Index2CenterPoint(grid.GridToIndex(1, 2)), (Vector2{337, -562}));
  // Far beyond the range of an int, where a plain conversion is undefined in C++, so it has to end
  // up as a column outside the grid.
  EXPECT_FALSE(grid.ValidGrid(grid.ScreenToGrid({1e30f, 0}).x, 0));
  grid.ResetSize(0, 0);
  // A grid without cells has no cell size to divide by, and answers with an invalid cell.
  EXPECT_EQ(grid.ScreenToGrid({600, 300}), (Vector2Int{-1, -1}));
}

TEST_F(Painting, LongElementsAreDrawnFromParts) {
  EditLevel(5);
  const auto element = [](int32_t id, int32_t hp, std::vector<int32_t> dirs) {
    const ItemPtr item = Tables::GetItemDefaultProperty(id);
    item->hp = hp;
    *item->dirs = std::move(dirs);
    return item;
  };
  // Element 31 grows with its hp: three parts 100 apart for 2, and for 1 just the two ends, 50 to
  // either side of the middle. Lying to the left, the end part is mirrored by a scale of -1 and
  // not turned.
  EXPECT_THAT(PaintAndListParts(element(31, 2, {1, 0, 0, 0}), {0, 0}),
              ElementsAre("beaver-wood_3 0,-100 90 1,1", "beaver-wood_2 0,0 90 1,1", "beaver-wood_1 0,100 90 1,1"));
  EXPECT_THAT(PaintAndListParts(element(31, 1, {0, 0, 0, 1}), {1, 0}),
              ElementsAre("beaver-wood_3 50,0 0 1,1", "beaver-wood_1 -50,0 0 -1,1"));
  EXPECT_THAT(PaintAndListParts(element(45, 3, {0, 0, 1, 0}), {4, 0}), ElementsAre("snake-target 0,-200 270 1,1"));
  const ItemPtr shutter = element(74, 1, {1, 0, 0, 0});
  shutter->width = shutter->height = 2;
  EXPECT_THAT(PaintAndListParts(shutter, {6, 0}, "top"),
              ElementsAre("paper-paper_dark_top 0,-50 270 1,2", "paper-paper_dark_top_side 0,50 270 1,2",
                          "paper-Shredder_4 0,-50 0 2,1"));

  // This element's defaults give no usable direction: no parts are made, the error is logged and
  // the plain image stays white.
  EXPECT_THAT(PaintAndListParts(Tables::GetItemDefaultProperty(52), {8, 4}), ElementsAre());
  EXPECT_TRUE(log.Contains("property direction parse error.."));
  EXPECT_EQ(Views("elements").back()->GetComponent<GridItem>()->image->Color(), Color::White());
}

TEST_F(Painting, APathJoinsUpAsItIsPainted) {
  EditLevel(1);  // Its cells are 128 units wide.
  PaintAndListParts(Tables::GetItemDefaultProperty(77), {0, 0});
  const ItemPtr carpet = Tables::GetItemDefaultProperty(77);
  carpet->group = carpet->index = 1;
  // The second piece has one neighbour and is still a straight bar.
  EXPECT_THAT(PaintAndListParts(carpet, {1, 0}), ElementsAre("100x10 0,0 0 1,1"));
  const Ref<Transform> corner = Views("elements").back();
  // Parts are laid out for a cell of 100 units and then scaled: 128 / 100 = 1.28.
  EXPECT_FLOAT_EQ(corner->LocalScale().x, 1.28f);
  ClickAt(CellPoint(1, 1));
  // The straight bar has become two arms, one down and one to the left. An arm of 55 units centred
  // at -22.5 runs from -50, the cell's edge, to 5, half the width of the other arm, so the corner
  // is filled.
  EXPECT_THAT(Parts(*corner), ElementsAre("10x55 0,-22.5 0 1,1", "55x10 -22.5,0 0 1,1"));
  // The brush was given index 1 for the piece before; the click that followed used the next number
  // without being told.
  EXPECT_EQ(Views("elements").back()->GetComponent<GridItem>()->textIndex->Text(), "(2)");
}

TEST_F(Painting, MowersCowsSheepAndPlantsHavePaintersOfTheirOwn) {
  EditLevel(5);
  const auto picture = [](Transform& view) {
    const Ref<Image> image = view.GetComponent<GridItem>()->image;
    return Format("{0} {1:0} {2}", image->Sprite()->Name(), image->Box().LocalEulerAngles().z, image->Color().a);
  };
  const ItemPtr mower = Tables::GetItemDefaultProperty(80);
  *mower->dirs = {0, 1, 0, 0};
  *mower->targets = {3};
  PaintAndListParts(mower, {0, 0});
  // The target chooses the sprite, 3 giving mower_color_3, and the direction gives the angle.
  EXPECT_EQ(picture(*Views("elements").back()), "weeder-mower_color_3 270 1");
  PaintAndListParts(Tables::GetItemDefaultProperty(990074), {3, 0});
  EXPECT_EQ(picture(*Views("elements").back()), "icon 0 1");
  const ItemPtr sheep = Tables::GetItemDefaultProperty(990067);
  *sheep->dirs = {0, 0, 0, 1};
  EXPECT_THAT(PaintAndListParts(sheep, {5, 0}), ElementsAre("grass 50,0 90 1,1", "sheep-sheep -50,0 90 1,1"));

  PaintAndListParts(Tables::GetItemDefaultProperty(89), {0, 2});
  // Kept so that the head can be looked at again after the cell beside it has been painted.
  const Ref<Transform> head = Views("elements").back();
  ClickAt(CellPoint(1, 2));
  EXPECT_EQ(picture(*head), "plant-tm_pen_11 270 1");
  EXPECT_THAT(Parts(*Views("elements").back()), ElementsAre("100x10 0,0 0 1,1"));
}

TEST_F(Painting, ASaveThatFailsSaysSoAndStartsNoTestPlay) {
  EditLevel(1);
  ClickAt(CellPoint(1, 1));
  // Returning true makes operations on level 1's file fail, so the save that comes before a test
  // play cannot succeed.
  const Files::FailureHook full([](FileOperation, std::string_view path) { return path.ends_with("/1.bytes"); });
  Click("TestLevelButton");
  EXPECT_THAT(TextOf("Toast"), testing::StartsWith("The level has not been saved: "));
  // The edit is kept and still counts as unsaved, so it can be saved later.
  EXPECT_TRUE(IsShown("Modified") && LevelDataProxy::Get()->HasChange());
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Painting, TheSidePanelsResizeAndChangePages) {
  EditLevel(4);
  Click("TogglePages");
  Type("LEPagePanel/Input", "2");
  Hit(KeyCode::Return);
  Step();
  ClickAt(CellPoint(8, 0, 2));
  EXPECT_EQ(IdAt(8, 0, 2), 1);
  EXPECT_FALSE(IsShown("LEPagePanel")) << "painting closes the panels";

  Click("ToggleSize");
  // The page has 11 rows and takes no more, whereas the column removed next on the left may be
  // added again on the right.
  EXPECT_FALSE(Get<Button>("AddTop").Interactable());
  Click("RemoveLeft");
  EXPECT_EQ(TextOf("LESizePanel/Size"), "8x11");
  EXPECT_TRUE(Get<Button>("AddRight").Interactable());
  Testing::Screenshot().Save("editor_size");

  // The panel still has page 2 in mind, which this level lacks.
  EditorBus::Notify<EnterLevelCommand>(1);
  Click("TogglePages");
  Click("LEPagePanel/Delete");
  EXPECT_EQ(TextOf("Toast"), "Can't delete last page");
  Click("LEPagePanel/Insert");
  EXPECT_EQ(TextOf("LEPagePanel/Count"), "PageCount: 2");
  EXPECT_EQ(IdAt(0, 5, 1), 15);
  Settle();
  Testing::Screenshot().Save("editor_pages");

  Click("Reset");
  Settle();
  Click("LEAlertView/OK");
  EXPECT_TRUE(IsShown("Modified"));
  Click("UndoButton");
  EXPECT_EQ(Level().PageCount(), 2);
  Click("RedoButton");
  Click("ToggleSize");
  // A reset level has no page, so there is no column to remove. Delete then changes nothing and
  // Append makes the first page, which is why the count ends at 1.
  EXPECT_FALSE(Get<Button>("RemoveLeft").Interactable());
  Click("TogglePages");
  Click("LEPagePanel/Delete");
  Click("LEPagePanel/Append");
  EXPECT_EQ(Level().PageCount(), 1);
}

TEST_F(Painting, ThePagePanelsActOnThePageThatIsShown) {
  EditLevel(1);
  Click("Bar/Levels");
  Type("FindId", "4");
  Click("Go");
  // Scrolls the preview to another page, and the panels opened from there have to act on that one
  // and not on page 0.
  Wheel("GridPreview", -100);
  Step();
  Click("LevelButtons/Edit");
  Click("ToggleSize");
  EXPECT_EQ(TextOf("LESizePanel/Size"), "7x7");
  Click("TogglePages");
  Click("LEPagePanel/Delete");
  // Page 0 still has 8 columns, so it was the 7x7 page that was deleted.
  EXPECT_EQ(Level().Page(0).Columns(), 8);

  // With both pages in view nothing scrolls, and the number alone chooses.
  Screen::SetResolution(600, 800, false);
  StepFrames(2);
  Click("LEPagePanel/Increase");
  StepFrames(2);
  Click("LEPagePanel/Delete");
  EXPECT_EQ(Level().Page(0).Columns(), 8);
}

TEST_F(Painting, ModifiedShowsExactlyWhenLeavingWouldAsk) {
  EditLevel(4);
  const auto state = LevelDataProxy::Get();
  const std::pair<std::function<void()>, bool> steps[] = {
      {[&] { state->ReSize("up", "add", 0); }, true},
      {[&] { state->SaveLevel(); }, false},
      {[&] { state->Undo(); }, true},
      {[&] { state->SaveLevel(); }, false},
      {[&] { state->Redo(); }, true},
      {[&] { state->SaveLevel(); }, false},
      {[&] { state->AddPage(0); }, true},
      {[&] { state->CreateLevel(9); }, false},
      {[&] { state->ImportLevel(Level().SerializeToJson(9)); }, true},
      {[&] { state->LoadLevel(1); }, false}};
  // "Modified" compares with what was saved last: an undo right after a save is itself a change,
  // since the level then differs from its file. Creating or loading a level starts unmodified,
  // while importing one does not.
  for (const auto& [step, modified] : steps) {
    step();
    Step();
    EXPECT_EQ(IsShown("Modified"), modified);
    EXPECT_EQ(state->HasChange(), modified);
  }
}

TEST_F(Painting, TheLayerPanelScrollsToItsLastRow) {
  // A low window, in which the rows do not fit without scrolling.
  Screen::SetResolution(1280, 720, false);
  EditLevel(1);
  // Setting an empty cell is enough to give the level that layer, so the panel has a row for each
  // one.
  for (const std::string& layer : Tables::LayerNameList()) Level().Set(0, 0, layer, nullptr, 0);
  Click("ToggleLayers");
  Wheel("LELayerPanel/Rows", -20);
  const std::string lock = Format("LELayerPanel/{0}/Locked", Tables::LayerNameList().back());
  Click(lock);
  EXPECT_TRUE(Get<Toggle>(lock).IsOn());

  const Ref<SceneObject> panel = Named("LELayerPanel");
  EXPECT_THROW(ActiveCopy(panel, panel->GetTransform().Find("Rows")), InvalidOperationError)
      << "a second copy would hold the first, and so on";
}

TEST_F(Painting, TheLayerPanelListsHidesAndLocksTheLevelsLayers) {
  EditLevel(2);
  Click("ToggleLayers");
  EXPECT_FALSE(IsShown("LELayerPanel/top"));
  Click("LELayerPanel/obstacle/Visible");
  Click("LELayerPanel/elements/Locked");
  EXPECT_FALSE(IsShown("GridView/obstacle"));
  ClickAt(CellPoint(4, 0));
  EXPECT_EQ(TextOf("Toast"), "Layer[elements] has been locked!");
  Settle();
  Testing::Screenshot().Save("editor_layers");
  // While a layer is hidden the button shows them all; the second click, with nothing hidden,
  // hides them all.
  Click("ShowAll");
  EXPECT_TRUE(IsShown("GridView/obstacle"));
  Click("ShowAll");
  EXPECT_FALSE(IsShown("GridView/elements"));

  Click("ToggleLayers");
  EditorBus::Notify<EnterLevelCommand>(1);
  ClickAt(CellPoint(4, 0));
  EXPECT_EQ(IdAt(4, 0), 1);
  Click("ToggleLayers");
  EXPECT_FALSE(Get<Toggle>("LELayerPanel/elements/Locked").IsOn()) << "reset while the panel was closed";
}

TEST_F(Painting, UndoLeavesLayersAsLockedAndHiddenAsTheirPanelSays) {
  EditLevel(1);
  PickElement("dropExit");
  ClickAt(CellPoint(0, 0));
  Click("ToggleLayers");
  Click("LELayerPanel/dropExit/Locked");
  Click("LELayerPanel/elements/Visible");
  Click("UndoButton");
  EXPECT_FALSE(IsShown("GridView/elements"));
  EXPECT_FALSE(Get<Toggle>("LELayerPanel/elements/Visible").IsOn());
  // The undo has taken away the element, but the row of the locked layer is still there to be
  // clicked. Once unlocked, it goes.
  Click("LELayerPanel/dropExit/Locked");
  EXPECT_FALSE(IsShown("LELayerPanel/dropExit")) << "the level has no such layer any more";
  ClickAt(CellPoint(0, 0));
  // The lock went with the row, so painting in this layer works again.
  EXPECT_NE(Level().Get(0, 0, "dropExit", 0), nullptr);
}

TEST_F(Painting, TheRowLimitFollowsTheLevelType) {
  EditLevel(1);
  while (Level().Page(0).Rows() > 9) LevelDataProxy::Get()->ReSize("up", "sub", 0);
  while (Level().Page(0).Rows() < 9) LevelDataProxy::Get()->ReSize("up", "add", 0);
  Click("ToggleSize");
  for (const int32_t type : {LevelConfig::kOrderLevel, 0}) {
    Level().config->levelType = type;
    // The type is written straight into the configuration, and the panel hears of it through this
    // command.
    EditorBus::Notify<OnLevelConfigChangeCommand>();
    // With 9 rows an order level is at its limit, while type 0 may still grow.
    EXPECT_EQ(Get<Button>("AddTop").Interactable(), type == 0);
  }
}

TEST_F(Painting, ClosingTheWindowAsksBeforeItDropsEdits) {
  EditLevel(1);
  ClickAt(CellPoint(1, 1));
  Click("Bar/Levels");
  Application::CloseWindow();
  // Closing twice must bring up one question and not two: a single Cancel below leaves no alert.
  Application::CloseWindow();
  Settle();
  Testing::Screenshot().Save("editor_quit");
  Click("LEAlertView/Cancel");
  Settle();
  EXPECT_FALSE(Application::QuitRequested() || IsShown("LEAlertView"));

  // Now the window is closed from within the test play of another level, and the unsaved edit
  // still brings up the question.
  EditorBus::Notify<OnTestLevelCommand>(2);
  Step();
  Application::CloseWindow();
  Settle();
  Testing::Screenshot().Save("editor_quit_from_game");
  Click("LEAlertView/OK");
  Settle();
  EXPECT_TRUE(Application::QuitRequested());
}

}  // namespace

}  // namespace Match3Editor
