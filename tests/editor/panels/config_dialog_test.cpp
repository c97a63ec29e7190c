/*
 * Opens the dialog for a level's rules, changes fields, pairs and nested parts through the
 * interface, and compares the level in memory before and after saving. The dialog edits apart from
 * the level: a nested dialog hands its changes to the outer one, and the outer Save brings them
 * into the level. Spawn items are the exception, as they are kept when the dialog is merely
 * closed. Tests that look at the file go through SaveAndReload, which writes the level and enters
 * it again.
 */
#include <gmock/gmock.h>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/config/le_config_main_panel.h"
#include "editor/shell/services.h"
#include "platform/scene/application.h"
#include "tests/editor/panels/picker_test.h"
#include "tests/support/display/pixels.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using testing::ElementsAre;

class ConfigDialog : public Testing::PickerTest {
 protected:
  void Open(int32_t level) {
    EditLevel(level);
    Press("Bar/Config", "Outer");
  }
  // Presses a button that opens a dialog, and names that.
  void Press(std::string_view button, std::string name) {
    // A new dialog comes up as LEConfigMainPanel, whether outer or nested. Renaming it at once
    // gives the test its own path to it, and frees the name for the next one to be found by.
    Click(button);
    Named("LEConfigMainPanel")->SetName(std::move(name));
    Settle();
  }
  void Answer(std::string_view button) {
    Click(button);
    Settle();
  }
  void ScrollDown(std::string_view dialog) { Wheel(Format("{0}/Form", dialog), -30); }
  // The names of the dialog's rows from top to bottom, without the titles between them, so a test
  // can check which fields a level type has and in what order.
  static std::vector<std::string> Fields() {
    std::vector<std::string> names;
    for (const auto& view : Named("Outer/Content")->Children()) {
      if (view->Name() != "FieldTitle") names.push_back(view->Name());
    }
    return names;
  }
  void SaveAndReload(int32_t level) {
    Click("SaveLevelButton");
    // Goes by way of level 1, so that the level is read from its file again and not merely kept
    // open. The level under test must therefore be another one.
    EditorBus::Notify<EnterLevelCommand>(1);
    EditorBus::Notify<EnterLevelCommand>(level);
  }
};

TEST_F(ConfigDialog, TheLevelTypeChoosesTheFieldsAndClosingWithChangesAsks) {
  Open(3);
  EXPECT_THAT(Fields(),
              ElementsAre("move", "targets", "maxOnBoard", "initBoard", "mainDrop", "spawnConfigs", "levelType"));
  Testing::Screenshot().Save("editor_config");
  ScrollDown("Outer");
  // Type 3 takes move and targets away and adds orderTime and orderTargets at the end.
  Enter("Outer/levelType/Input", "3");
  EXPECT_THAT(Fields(), ElementsAre("maxOnBoard", "initBoard", "mainDrop", "spawnConfigs", "levelType", "orderTime",
                                    "orderTargets"));
  EXPECT_TRUE(IsShown("Outer/Unsaved"));

  // With unsaved changes even closing the application asks first, and Cancel withdraws the wish to
  // quit.
  Application::CloseWindow();
  Settle();
  Answer("LEAlertView/Cancel");
  EXPECT_FALSE(Application::QuitRequested());
  Answer("Outer/Close");
  EXPECT_EQ(TextOf("LEAlertView/Message"), "Discard all changes?");
  Answer("LEAlertView/Cancel");
  Answer("Outer/Close");
  Answer("LEAlertView/OK");
  EXPECT_FALSE(IsShown("Outer"));
  EXPECT_FALSE(IsShown("LEConfigDetailPanel"));
  // The 3 typed above was discarded with the dialog and did not reach the level.
  EXPECT_EQ(Level().config->levelType, 1);

  Press("Bar/Config", "Outer");
  // Return must not press the Config button a second time. The open dialog is now called Outer, so
  // another one would show up under the original name.
  Hit(KeyCode::Return);
  EXPECT_FALSE(IsShown("LEConfigMainPanel"));
  Answer("Outer/Close");
  EXPECT_FALSE(IsShown("Outer"));
}

TEST_F(ConfigDialog, PairsAreAddedEditedAndDeletedAndSurviveTheFile) {
  Open(3);
  // Deletes the first pair, and the rows move up. The 7 typed next thus goes to item 2, which is
  // first from then on.
  Click("Outer/initBoard/Pair/Item");
  Pick("Delete");
  Enter("Outer/initBoard/Pair/Input", "7");
  Click("Outer/initBoard/Add");
  Settle();
  Testing::Screenshot().Save("editor_picker");
  EXPECT_FALSE(Offers(44));
  Pick(90000);
  Type("Outer/move/Input", "31");
  Answer("Outer/Save");
  SaveAndReload(3);
  // The added pair for 90000 was given no number and has 100 by default.
  EXPECT_EQ(Level().config->initBoard, (PairList{{2, 7}, {3, 100}, {4, 100}, {90000, 100}}));
  EXPECT_EQ(Level().config->move, 31);
}

TEST_F(ConfigDialog, BrokenPairsAreReportedAndCanBeDeleted) {
  EditLevel(3);
  // An unknown id, an empty pair and a good one: the first two are reported, one error for each.
  Level().config->initBoard = {{90007, 5}, {}, {1, 100}};
  Press("Bar/Config", "Outer");
  EXPECT_EQ(TakeErrors().size(), 2u);
  for (int broken = 0; broken < 2; ++broken) {
    // The path finds the first pair. As the rows move up after a deletion, two rounds remove both
    // broken pairs and leave the good one.
    Click("Outer/initBoard/Pair/Item");
    Pick("Delete");
  }
  Answer("Outer/Save");
  EXPECT_EQ(Level().config->initBoard, (PairList{{1, 100}}));
}

TEST_F(ConfigDialog, ANestedDialogChangesTheLevelOnlyWithTheOuterSave) {
  Open(3);
  ScrollDown("Outer");
  Click("Outer/spawnConfigs/Add");
  Press("Outer/spawnConfigs/2", "Inner");
  EXPECT_EQ(TextOf("Inner/Bar/Title"), "Spawn 2");
  // A spawn can copy from the main drop and from the other spawns, but is not offered itself.
  EXPECT_THAT(Get<ButtonWithDropdown>("Inner/Extras/CopyFrom").dropdown->Options(),
              ElementsAre("Main Drop", "Spawn 1"));
  Choose("Inner/Extras/Choice", "Spawn 1");
  Click("Inner/Extras/Act");
  Click("Inner/stageWeights/Add");
  // Four weights are enough to make the row wrap. The Add button moves with it and must still be
  // within reach of the pointer.
  for (const int32_t colour : {1, 2, 3, 4}) {
    Click("Inner/stageWeightsRows/weights/Add");
    Pick(colour);
  }
  EXPECT_NO_THROW(PointOn("Inner/stageWeightsRows/weights/Add"));  // The list has wrapped.
  Testing::Screenshot().Save("editor_config_spawn");
  Click("Inner/spawnLimitsRows/item");
  Pick(29);
  EXPECT_EQ(Get<DetailEdit>("Inner/spawnLimitsRows/item").ItemImage->Sprite()->Name(), "coin");
  // This is the limit copied from Spawn 1. Removing it here must leave the one in Spawn 1 alone,
  // which the count of 1 further down confirms.
  Click("Inner/spawnLimitsRows/Remove");
  ScrollDown("Inner");
  Click("Inner/queue/Element");
  Pick("Delete");
  Answer("Inner/Save");
  EXPECT_TRUE(IsShown("LEConfigDetailPanel"));

  Press("Outer/spawnConfigs/1", "Inner");
  Answer("Inner/Extras/Delete");
  EXPECT_FALSE(IsShown("Outer/spawnConfigs/2"));
  // The level still holds its old Spawn 1, with its one limit, though the dialog has deleted that
  // and kept the copy. After the outer Save there is again one spawn, but it is the copy, without
  // limits.
  ASSERT_EQ(Level().config->spawnConfigs.size(), 1u);
  EXPECT_EQ(Level().config->spawnConfigs[0]->spawnLimits.size(), 1u);

  Answer("Outer/Save");
  ASSERT_EQ(Level().config->spawnConfigs.size(), 1u);
  const SpawnConfig& spawn = *Level().config->spawnConfigs[0];
  EXPECT_EQ(spawn.weights, (PairList{{1, 100}, {2, 100}, {90000, 10}}));
  EXPECT_TRUE(spawn.spawnLimits.empty());
  ASSERT_EQ(spawn.stageWeights.size(), 1u);
  EXPECT_EQ(*spawn.stageWeights[0]->weights, (PairList{{1, 100}, {2, 100}, {3, 100}, {4, 100}}));
  EXPECT_THAT(spawn.presetQueue->queue, ElementsAre(23));
}

TEST_F(ConfigDialog, ASpawnThatWasAddedCanBeChosenAtOnce) {
  EditLevel(3);
  PickElement("spawnPoint");
  Press("Bar/Config", "Outer");
  ScrollDown("Outer");
  Click("Outer/spawnConfigs/Add");
  Answer("Outer/Save");
  Click("ToggleDetail");
  // The level had one spawn, so 2 is the number of the one just added. It must be accepted without
  // loading the level again.
  Enter("LEDetailPanel/Spawn/Input", "2");
  EXPECT_EQ(TextOf("Palette/spawnPoint/Spawn"), "2");
}

TEST_F(ConfigDialog, TheOrdersOfAPageListWhatThePageOffers) {
  EditLevel(5);
  ClickAt(CellPoint(1, 1));
  Click("UndoButton");
  Press("Bar/Config", "Outer");
  ScrollDown("Outer");
  Press("Outer/orderTargets/1", "Inner");
  EXPECT_EQ(TextOf("Inner/Bar/Title"), "OrderTargets 1");
  EXPECT_TRUE(IsShown("Inner/AllTargets/Pair/Mask"));
  Testing::Screenshot().Save("editor_config_orders");
  Answer("Inner/Extras/Delete");
  Answer("Outer/Save");
  EXPECT_TRUE(Level().config->orderTargets.empty());
}

TEST_F(ConfigDialog, SpawnItemsAreSavedThoughTheDialogIsOnlyClosed) {
  Open(3);
  Click("LEConfigDetailPanel/Fold");
  for (const int32_t id : {19, 23, 60}) {
    Click("LEConfigDetailPanel/Add");
    Pick(id);
  }
  // The level came with one spawn item, 90000. The three added ones take the next numbers, so the
  // last is 90003.
  EXPECT_EQ(TextOf("LEConfigDetailPanel/90003/SpawnId"), "90003");
  Click("Outer/mainDrop/Add");
  // A new spawn item can be picked for the main drop while the dialog is still open.
  EXPECT_TRUE(Offers(90003));
  Pick("Close");
  Answer("Outer/Close");
  SaveAndReload(3);
  ASSERT_EQ(Level().spawnItems.size(), 4u);
  EXPECT_EQ(Level().spawnItems[3]->id, 60);
  EXPECT_EQ(Level().spawnItems[3]->hpMin, 1);

  // A colour sends no notification of its own.
  Press("Bar/Config", "Outer");
  Click("LEConfigDetailPanel/Fold");
  // Switches what a click on a spawn item does: it now opens the details instead of the picker.
  Click("LEConfigDetailPanel/EditDetails");
  Click("LEConfigDetailPanel/90000");
  Choose("LEDetailPanel/Color/Choice", "紫");
  Enter("LEDetailPanel/HitPoints/Input", "3");
  EXPECT_EQ(Get<GridItem>("LEConfigDetailPanel/90000").image->Sprite()->Name(), "color-crate_5");
  EXPECT_EQ(TextOf("LEConfigDetailPanel/90000/Hp"), "x3");
  // The same element in the palette keeps its look, as the edit belongs to the spawn item alone.
  EXPECT_EQ(TextOf("Palette/ColorCrate/Hp"), "");
  Testing::Screenshot().Save("editor_spawn_items");
  Answer("Outer/Close");
  EXPECT_FALSE(IsShown("LEDetailPanel"));
  Click("ToggleDetail");
  EXPECT_EQ(Named("LEDetailPanel/Thumbnails")->GetComponentInChildren<GridItem>()->itemId, 1) << "the brush again";
  SaveAndReload(3);
  EXPECT_EQ(Level().spawnItems[0]->color, 5);

  Press("Bar/Config", "Outer");
  Click("LEConfigDetailPanel/Fold");
  Click("LEConfigDetailPanel/90000");
  // The switch was still on from before, so the click above opened the details. Turned off here,
  // the next click brings the picker.
  Click("LEConfigDetailPanel/EditDetails");
  Click("LEConfigDetailPanel/90000");
  // Empties the slot but keeps it: 90000 can be clicked again, and there are still four items in
  // the end.
  Pick("Delete");
  Click("LEConfigDetailPanel/90000");
  Pick(29);
  EXPECT_EQ(TextOf("LEConfigDetailPanel/90000/Hp"), "");
  EXPECT_FALSE(IsShown("LEDetailPanel")) << "it has edited the one that is replaced";
  Answer("Outer/Close");
  SaveAndReload(3);
  ASSERT_EQ(Level().spawnItems.size(), 4u);
  EXPECT_EQ(Level().spawnItems[0]->id, 29);
  Click("Bar/Levels");
  EXPECT_FALSE(IsShown("LEDetailPanel"));
}

}  // namespace
}  // namespace Match3Editor
