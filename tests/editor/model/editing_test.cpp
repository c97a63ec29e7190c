/*
 * Checks the level editor's model: painting, erasing, copying, undo, resizing, import and both
 * saved forms. Clicks and commands act on the level through the proxy, the brush is whatever was
 * picked last, and heard records the notifications in order. In "History a,b" the first number
 * counts the steps that can be undone and the second those that can be redone. Many cases read the
 * result back by cell and layer, with 0 for an empty cell.
 */
#include "editor/model/level/level_json.h"
#include "platform/base/random.h"
#include "tests/editor/model/model_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using Editing = ModelTest;

TEST_F(Editing, AClickPaintsAndASecondOneErases) {
  Click(2, 3);
  EXPECT_THAT(heard->Take(), ElementsAre("Del elements 2,3", "Add elements 2,3", "History 1,0"));
  EXPECT_EQ(IdAt(2, 3), 1);
  Click(2, 3);
  EXPECT_EQ(IdAt(2, 3), 0);

  Pick(1001);
  Click(2, 3);
  Click(2, 3);
  EXPECT_EQ(IdAt(2, 3, "deleteGrid"), 1001) << "removing a cell twice does not bring it back";
}

TEST_F(Editing, ALargeElementNeedsRoomAndGoesAsAWhole) {
  Pick(17);
  // The element covers two by two cells and the board has 9 columns and 11 rows, so (8, 0) would
  // need a tenth column and (0, 10) a twelfth row.
  for (Vector2Int outside : {Vector2Int{8, 0}, {0, 10}, {-1, 0}}) Click(outside.x, outside.y);
  Click(0, 0, 5);
  EXPECT_TRUE(Level().Page(0).layerDataRuntime.empty());

  Click(3, 4);
  // The element stands at (3, 4) and owns the cells up to (4, 5). Painting on any of them, as
  // below at (4, 5), removes it as a whole.
  EXPECT_EQ(Level().GetOwnerBox(4, 5, 0)->id, 17);
  EXPECT_EQ(Level().GetOwnerBox(5, 4, 0), nullptr);
  Pick(82);
  Click(4, 5);
  EXPECT_EQ(IdAt(3, 4), 0);
  EXPECT_EQ(IdAt(4, 5), 82);

  for (const Vector2Int cell : {Vector2Int{7, 0}, {8, 0}, {7, 1}}) Click(cell.x, cell.y);
  Pick(1001);
  Click(8, 1);
  Pick(17);
  Click(7, 0);
  // The large element clears its four cells first, including the mark of the removed cell at (8,
  // 1) in a different layer.
  EXPECT_THAT((std::array{IdAt(7, 0), IdAt(8, 0), IdAt(7, 1), IdAt(8, 1, "deleteGrid")}), ElementsAre(17, 0, 0, 0));

  // Adding this width to column 1 would overflow 32 bits, so the room check must refuse it without
  // relying on that sum.
  Pick(17)->width = std::numeric_limits<int32_t>::max();
  Click(1, 1);
  EXPECT_EQ(IdAt(1, 1), 0);
}

TEST_F(Editing, LockedLayersRefuseTheBrushButNotTheRemovalOfTheirCell) {
  for (int32_t id : {1, 18, 1004}) {
    Pick(id);
    Click(1, 1);
  }
  EditorBus::Notify<LockLayerCommand>(LayerSwitch("addition", true));
  Pick(18);
  heard->Take();
  Click(2, 2);
  // The refusal sends no History, so undo will not spend a step on it.
  EXPECT_THAT(heard->Take(), ElementsAre("Toast Layer[addition] has been locked!")) << "there is nothing to undo";

  Pick(1002);
  Click(1, 1);
  // Removing the cell clears elements and also the locked addition layer, but the exit in dropExit
  // stays.
  EXPECT_EQ(IdAt(1, 1), 0);
  EXPECT_EQ(IdAt(1, 1, "addition"), 0);
  EXPECT_EQ(IdAt(1, 1, "dropExit"), 1004);
  Pick(2);
  Click(1, 1);
  EXPECT_EQ(IdAt(1, 1, "pipeGrid"), 0);
}

TEST_F(Editing, TheCopyBrushCopiesOnceAndThenPastesEveryEditableLayer) {
  Click(0, 0);
  Pick(18);
  Click(5, 5);
  Pick(30);
  Click(0, 0);
  EditorBus::Notify<ToggleLayerCommand>(LayerSwitch("obstacle", false));
  Pick(2);
  EditorBus::Notify<EditorCopyCommand>();
  heard->Take();

  Click(0, 0);
  EXPECT_THAT(heard->Take(), ElementsAre("CopyCell", "Toast Copy 3 layer!"));
  Click(5, 5);
  // The copied 1 arrives, not the 2 that was picked before copying. The paste also empties
  // addition, which held 18 here and had nothing at the source.
  EXPECT_EQ(IdAt(5, 5), 1);
  EXPECT_EQ(IdAt(5, 5, "addition"), 0);
  EXPECT_EQ(IdAt(5, 5, "obstacle"), 0);
}

TEST_F(Editing, APasteMakesRoomWhateverTheBrushBeforeItWas) {
  constexpr int32_t kRack = 17, kCrate = 2;
  // Choosing the eraser first means that the brush before the copy has no size of its own to
  // offer. The click takes the copy, and the next click pastes it.
  const auto copy = [](int32_t x, int32_t y) {
    EditorBus::Notify<EditorDeleteCommand>();
    EditorBus::Notify<EditorCopyCommand>();
    Click(x, y);
  };
  Pick(kRack);
  Click(0, 0);
  Pick(kCrate);
  for (const Vector2Int cell : {Vector2Int{4, 4}, {5, 4}, {4, 5}, {5, 5}}) Click(cell.x, cell.y);
  copy(0, 0);
  Click(4, 4);
  // The pasted element is two by two and must clear all four crates, although neither the eraser
  // nor the copy brush has that size.
  EXPECT_THAT((std::array{IdAt(4, 4), IdAt(5, 4), IdAt(4, 5), IdAt(5, 5)}), ElementsAre(kRack, 0, 0, 0));

  Pick(kCrate);
  Click(8, 8);
  copy(8, 8);
  Click(5, 5);
  // (5, 5) belongs to the large element at (4, 4), which goes when the crate is pasted there.
  EXPECT_THAT((std::array{IdAt(4, 4), IdAt(5, 5)}), ElementsAre(0, kCrate));

  // The first page has no removed cells, so the copy says nothing of them.
  proxy->AddPage(1);
  proxy->SetPaintElement(Tables::GetItemDefaultProperty(1001));
  Click(1, 1, 1);
  copy(8, 8);
  Click(1, 1, 1);
  // The removed cell on the second page must be gone after the paste, even though its layer does
  // not occur in the copy.
  EXPECT_EQ(Level().Get(1, 1, "deleteGrid", 1), nullptr);

  EditorBus::Notify<LockLayerCommand>(LayerSwitch("elements", true));
  Click(2, 2);
  EXPECT_EQ(IdAt(2, 2), 0) << "locked since it was copied";
}

TEST_F(Editing, UndoAndRedoTakeThePathsNumberWithThem) {
  constexpr int32_t kPlant = 89;
  const auto numbers = [&] {
    std::vector<int32_t> found;
    for (int32_t x = 0; x < 5; ++x) {
      if (const ItemPtr plant = Level().Get(x, 0, "elements", 0)) found.push_back(plant->index.value_or(0));
    }
    return found;
  };
  Pick(kPlant);
  for (const int32_t x : {0, 1, 2}) Click(x, 0);
  proxy->Undo();
  proxy->Undo();
  proxy->Redo();
  // After two undos and a redo the plants 0 and 1 stand, so the numbering goes on with 2. The two
  // batch steps become one history entry.
  for (const int32_t x : {2, 3}) proxy->OnBatchPaintStep({x, 0, 0});
  proxy->OnBatchPaintEnded();
  EXPECT_THAT(numbers(), ElementsAre(0, 1, 2, 3));
  proxy->Undo();
  Click(2, 0);
  // One undo has taken back both plants of the batch, at 2 and at 3, and the next one is numbered
  // 2 again.
  EXPECT_THAT(numbers(), ElementsAre(0, 1, 2));

  Pick(2);
  proxy->Undo();
  Click(2, 0);
  EXPECT_EQ(IdAt(2, 0), 2) << "another brush stays as it is";
}

TEST_F(Editing, APathBeginsAnewOnAnotherBoard) {
  constexpr int32_t kPlant = 89;
  const auto paint = [&](int32_t x) {
    Click(x, 0);
    return Level().Get(x, 0, "elements", 0)->index;
  };
  Pick(kPlant)->group = 2;
  paint(0);
  EXPECT_EQ(paint(1), 1);
  proxy->ImportLevel(Level().SerializeToJson(kLevel));
  // The imported board already holds plants 0 and 1, but an import starts the numbering from 0.
  EXPECT_EQ(paint(2), 0);
  proxy->Undo();
  proxy->Undo();
  // The two undos take back the plant and then the import, and the count resumes after 0 and 1.
  EXPECT_EQ(paint(2), 2) << "back on the first board";

  proxy->CreateLevel(kLevel + 1);
  EXPECT_EQ(paint(0), 0);
  EXPECT_EQ(Level().Get(0, 0, "elements", 0)->group, 2);
}

TEST_F(Editing, PathsAreNumberedAsTheyArePaintedAndErasedAsAGroup) {
  const ItemPtr carpet = Pick(77);
  carpet->group = 2;
  carpet->index = 3;
  for (int32_t x : {0, 1, 2}) Click(x, 0);
  EXPECT_THAT(heard->Take(), Contains("CloseDetail").Times(3));
  // The numbering starts from the brush's own index: 3, 4, 5.
  EXPECT_EQ(Level().Get(2, 0, "elements", 0)->index, 5);
  Pick(77)->group = 1;
  Click(3, 0);

  EditorBus::Notify<EditorDeleteCommand>();
  Click(1, 0);
  // Erasing one cell removes the rest of group 2 with it. The same element in group 1 stays.
  EXPECT_THAT((std::array{IdAt(0, 0), IdAt(1, 0), IdAt(2, 0), IdAt(3, 0)}), ElementsAre(0, 0, 0, 77));
}

TEST_F(Editing, TheSpawnBrushAndLineElementsAreFittedToTheLevel) {
  Level().config->spawnConfigs = {std::make_shared<SpawnConfig>(), std::make_shared<SpawnConfig>()};
  const ItemPtr spawn = MakeItem(1000);
  spawn->spawn = 5;
  EditorBus::Notify<SelectElementCommand>(spawn);
  // The level has two spawn rules, so 5 is brought down to 2. The click below fits the brush once
  // more, because one rule has been taken away by then.
  EXPECT_EQ(spawn->spawn, 2);
  Level().config->spawnConfigs.pop_back();
  Click(0, 0);
  EXPECT_EQ(Level().Get(0, 0, "spawnPoint", 0)->spawn, 1) << "the rules have lost a spawn since";

  const ItemPtr chain = Tables::GetItemDefaultProperty(31);
  chain->hp = 4;
  *chain->dirs = {0, 1, 0, 0};
  EditorBus::Notify<LEDetailCommand>(chain);
  // The second direction makes the line horizontal, with a width of hp + 1 = 5 and a height of 1.
  EXPECT_EQ(chain->ToString(), "id=31w=5h=1hp=4dirs:0,1,0,0");
  chain->hp = std::numeric_limits<int32_t>::max();
  *chain->dirs = {0, 0, 1, 0};
  EditorBus::Notify<LEDetailCommand>(chain);
  // The third direction makes it vertical. The largest hp leaves no room for the extra 1, so the
  // height stops at hp.
  EXPECT_EQ(chain->height, chain->hp);
  *chain->dirs = {0};
  EXPECT_THROW(EditorBus::Notify<LEDetailCommand>(chain), OutOfRangeError);
}

TEST_F(Editing, UndoAndRedoCountTheirStepsAndKeepTheRulesAndSpawnItems) {
  EditorBus::Notify<EnterLevelCommand>(kLevel);
  EXPECT_THAT(heard->Take(), ElementsAre("History 0,0", "LevelDataLoaded", "LevelChange"));
  EditorBus::Notify<UndoCommand>();
  EXPECT_THAT(heard->Take(), IsEmpty());

  Click(0, 0);
  EXPECT_EQ(heard->Take().back(), "History 1,0");
  Level().config->move = 33;
  Level().AddSpawnItem(MakeItem(47));
  EditorBus::Notify<UndoCommand>();
  EXPECT_THAT(heard->Take(), ElementsAre("EditingUnDo", "History 0,1"));
  EXPECT_EQ(IdAt(0, 0), 0);
  EditorBus::Notify<RedoCommand>();
  EXPECT_THAT(heard->Take(), ElementsAre("EditingReDo", "History 1,0"));
  EXPECT_EQ(IdAt(0, 0), 1);
  // Rules and spawn items are edited outside the history, so undoing and redoing a painted cell
  // leaves their newer values alone.
  EXPECT_EQ(Level().config->move, 33);
  EXPECT_EQ(Level().ResolveElementId(90000), 47);

  EditorBus::Notify<UndoCommand>();
  Click(1, 1);
  // A new edit after an undo drops what could be redone, hence 1,0 and not 1,1.
  EXPECT_EQ(heard->Take().back(), "History 1,0");
}

TEST_F(Editing, PagesAreResizedAddedAndDeletedByTheirTexts) {
  // The board already has its 11 rows and takes no more, so one must be taken off below before one
  // fits on top.
  EXPECT_THROW(EditorBus::Notify<ResizeCommand>(std::string("up,add,0")), FormatError);
  EditorBus::Notify<ResizeCommand>(std::string("down,sub,0"));
  Click(8, 0);
  Click(1, 1);
  heard->Take();
  EditorBus::Notify<ResizeCommand>(std::string("up,add,0"));
  // The four steps are the removed row, two clicks and the added row.
  EXPECT_THAT(heard->Take(), ElementsAre("LevelDataLoaded", "SizeChange", "History 4,0"));
  EditorBus::Notify<ResizeCommand>(std::string("left,sub,0"));
  EXPECT_THAT(Level().Page(0).size, ElementsAre(8, 11));
  // The cell painted at (1, 1) has moved down by the new row and left by the lost column, to (0,
  // 2). The item's own coordinates must follow, not just its place in the grid.
  EXPECT_EQ(Level().Get(0, 2, "elements", 0)->y, 2);
  EXPECT_EQ(IdAt(7, 1), 1);

  EditorBus::Notify<UpdatePageCommand>(std::string("add,0"));
  EditorBus::Notify<UpdatePageCommand>(std::string("add_last,7"));
  EditorBus::Notify<UpdatePageCommand>(std::string("sub,0"));
  EXPECT_EQ(Level().PageCount(), 2);
  EXPECT_EQ(Level().Page(1).index, 1);
  // "add,0" puts a page in front of the painted one and "add_last" one behind it, whatever its
  // number says. "sub,0" then takes the front one away, so the painted page is first again.
  EXPECT_EQ(IdAt(7, 1), 1);

  EXPECT_THROW(EditorBus::Notify<UpdatePageCommand>(std::string("add,3")), OutOfRangeError);
  EXPECT_THROW(EditorBus::Notify<ResizeCommand>(std::string("up,add")), OutOfRangeError);
  EXPECT_THROW(EditorBus::Notify<ResizeCommand>(7), InvalidCastError);
}

TEST_F(Editing, AResetLevelHasNoPagesAndCanBeUndone) {
  Click(0, 0);
  Level().AddSpawnItem(MakeItem(47));
  heard->Take();
  proxy->ResetLevel();
  EXPECT_THAT(heard->Take(), ElementsAre("History 2,0", "LevelDataLoaded", "LevelReset", "History 2,0"));
  EXPECT_THAT(Level().CheckLevel(), ElementsAre("No pages!"));
  EXPECT_EQ(Level().ResolveElementId(90000), 47) << "the rules stay, and may refer to it";
  // Without pages there is nothing to paint on and no step is recorded, so the undo takes back the
  // reset itself.
  proxy->Paint({0, 0, 0});
  proxy->Undo();
  EXPECT_EQ(IdAt(0, 0), 1);
}

TEST_F(Editing, EverySampleElementKeepsItsLowestAndHighestHitPointsInAFile) {
  for (const ElementRow& row : Tables::ItemList()) {
    for (int32_t hp : row->HpLimit) {
      Pick(row->Id)->hp = hp;
      // The brush goes straight into the cell. The element's layer is looked up for reading, as
      // the sample elements do not share one.
      proxy->WriteToData(0, 0, 0);
      const LevelPtr read = LevelMeta::DeserializeFlatbuffers(Level().SerializeToBinary(kLevel), true);
      EXPECT_EQ(read->Get(0, 0, Tables::GetLayerByElement(row->Id)->name, 0)->hp, hp) << row->Name;
    }
  }
}

TEST_F(Editing, AnImportNeedsAnOpenLevelAndTakesItsId) {
  const std::string json = Level().SerializeToJson(999);
  proxy->ImportLevel(json);
  EXPECT_EQ(Level().level, kLevel);
  Click(0, 0);
  proxy->Undo();
  // The file says 999, but the open level's id holds both after the import and after an undo.
  EXPECT_EQ(Level().level, kLevel);

  const auto unused = std::make_shared<LevelDataProxy>();
  unused->OnEditorStart();
  EXPECT_THROW(unused->ImportLevel(json), InvalidOperationError);
  EXPECT_FALSE(unused->HasChange());
}

TEST_F(Editing, UndoingAnImportBringsBackTheRulesAndSpawnItemsThatItReplaced) {
  const auto rules = [&] { return Format("{0} moves, {1} items", Level().config->move, Level().spawnItems.size()); };
  Click(0, 0);
  Click(1, 0);
  proxy->Undo();
  Level().config->move = 31;
  Level().AddSpawnItem(Tables::GetItemDefaultProperty(15));
  proxy->ImportLevel(R"({"items":[],"config":{"move":7},"pages":[{"size":[4,4]}]})");
  proxy->Redo();
  EXPECT_EQ(Level().Page(0).Columns(), 4) << "what was undone before the import is not redone over it";

  Click(0, 0);
  Level().config->move = 8;
  proxy->Undo();
  // Undoing the click keeps the rules as they are now, 8 moves. Only the step that replaced them,
  // the import, brings the old ones back.
  EXPECT_EQ(rules(), "8 moves, 0 items");
  proxy->Undo();
  EXPECT_EQ(rules(), "31 moves, 1 items");
  proxy->Undo();
  EXPECT_EQ(rules(), "31 moves, 1 items");
  proxy->Redo();
  proxy->Redo();
  // The redone import returns with the 8 moves it had when it was undone, not with the 7 from the
  // file.
  EXPECT_EQ(rules(), "8 moves, 0 items");
}

// Says what stands where, without going through the code that persists it.
std::vector<std::string> Board(const LevelMeta& level) {
  std::vector<std::string> lines;
  for (const auto& page : level.pages) {
    // A page without items still gets a line, so a lost or resized empty page makes a difference.
    lines.push_back(Format("page {0}: {1}x{2}", page->index, page->Columns(), page->Rows()));
    for (const auto& [layer, grid] : page->layerDataRuntime) {
      grid.ForEachFilled([&](int32_t x, int32_t y, const ItemPtr& item) {
        // Both the cell and the item's own coordinates are written, so an item that disagrees with
        // its place is noticed.
        lines.push_back(Format("{0} {1} {2},{3} {4},{5} {6}", page->index, layer, x, y, item->x, item->y, item));
      });
    }
  }
  // The order in which layers are visited is no part of the level, so sorting keeps it out of the
  // comparison.
  std::ranges::sort(lines);
  return lines;
}

// Makes one random edit on an open level. Of 20 draws, 0 to 3 undo, redo or change pages and sizes
// and then return; 4 and 5 choose the eraser or the copy brush, 13 to 19 an element, and 6 to 12
// keep the brush, before one cell is painted.
void EditAtRandom(LevelDataProxy& proxy, Random& random) {
  const LevelPtr level = proxy.RequireLevel();
  const int32_t page = random.Range(0, level->PageCount());
  const int32_t choice = random.Range(0, 20);
  if (choice == 0) return proxy.Undo();
  if (choice == 1) return proxy.Redo();
  // A page is deleted only when there are at least three, so the run does not end up without
  // pages.
  if (choice == 2) return level->PageCount() < 3 ? proxy.AddPage(page) : proxy.DeletePage(page);
  if (choice == 3) {
    const int32_t side = random.Range(0, 4);
    // Up and down change the rows, size[1], and the other sides the columns, size[0]. Lengths
    // below 7 grow and others shrink, which keeps the board near the painted range of 0 to 6.
    const int32_t length = At(level->Page(page).size, side < 2 ? 1 : 0);
    return proxy.ReSize(At(std::array{"up", "down", "left", "right"}, side), length < 7 ? "add" : "sub", page);
  }
  if (choice == 4) proxy.SetEraser();
  if (choice == 5) proxy.SetCopy();
  if (choice > 12) {
    const ElementRow row = At(Tables::ItemList(), random.Range(0, static_cast<int32_t>(Tables::ItemList().size())));
    // Elements with a negative layer cannot be placed, so the brush before stays.
    if (row->Layer >= 0) proxy.SetPaintElement(Tables::GetItemDefaultProperty(row->Id));
  }
  proxy.OnPaintOne({random.Range(0, 7), random.Range(0, 7), page});
}

TEST_F(Editing, RandomRunsSurviveBothFormsAndUndoToTheStart) {
  for (int32_t seed = 1; seed <= 5; ++seed) {
    SCOPED_TRACE(seed);
    Testing::InstallSampleLevel(seed);
    ASSERT_TRUE(proxy->LoadLevel(seed));
    const auto first = Board(Level());
    // The seed fixes the run, and the trace above names it, so a failure can be repeated.
    Random random(static_cast<uint64_t>(seed));
    constexpr int kEdits = 70;
    for (int edit = 0; edit < kEdits; ++edit) EditAtRandom(*proxy, random);

    proxy->SaveLevel();
    // Guards against a run that changed nothing, for which the comparisons below would mean
    // little.
    EXPECT_NE(Board(Level()), first);
    EXPECT_EQ(Board(*LevelDataProxy::DeserializeLevelMetaFbs(seed)), Board(Level()));
    EXPECT_EQ(Board(*LevelMeta::Deserialize(Level().SerializeToJson(seed))), Board(Level()));
    // An edit adds at most one step, so as many undos as edits are enough. Those left over find an
    // empty history and do nothing.
    for (int edit = 0; edit < kEdits; ++edit) proxy->Undo();
    EXPECT_EQ(Board(Level()), first);
  }
}

}  // namespace
}  // namespace Match3Editor
