/*
 * Works the element property form and the element picker through the editor's own views, then
 * checks the records they change. A test opens level 3, gets a record as the brush or from the
 * default table, and types or clicks by view path. It keeps a shared pointer to that record, so an
 * edit that landed in a copy would fail the check.
 */
#include <gmock/gmock.h>

#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/panels/properties/le_item_selector_panel.h"
#include "editor/shell/tools/le_left_side_bar.h"
#include "tests/editor/panels/picker_test.h"
#include "tests/support/display/pixels.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using testing::ElementsAre;

class Properties : public Testing::PickerTest {
 protected:
  void SetUp() override { EditLevel(3); }

  // Takes the element as the brush, and gives the brush.
  ItemPtr Brush(std::string_view name) {
    PickElement(name);
    Step();
    return Named("LEDetailPanel/Thumbnails")->GetComponentInChildren<GridItem>()->property;
  }
  void ClickEntry(std::string_view list, int32_t index) {
    const auto entry = Named(Format("LEDetailPanel/{0}/Entries", list))->GetTransform().GetChild(index + 1);
    // The entry gets a name of its own just for the click, because its siblings share the old one;
    // giving that back lets the next call find a single Wanted.
    entry->GetObject().SetName("Wanted");
    Click("Wanted/Face");
    entry->GetObject().SetName("Entry");
  }
};

TEST_F(Properties, HitPointsAreShownWithTheirOffsetAndTextThatIsNoNumberChangesNothing) {
  const ItemPtr safe = Tables::GetItemDefaultProperty(65);
  safe->hp = 3;
  EditorBus::Notify<SelectElementCommand>(safe);
  Step();
  // The form shows hp plus one: 3 reads as 4, and a typed 5 is stored as 4.
  EXPECT_EQ(Get<InputField>("HitPoints/Input").Text(), "4");
  Enter("HitPoints/Input", "5");
  EXPECT_EQ(safe->hp, 4);
  for (const char* no_number : {"-", "", "99999999999"}) {
    Enter("HitPoints/Input", no_number);
    EXPECT_EQ(safe->hp, 4);
    EXPECT_EQ(Get<InputField>("HitPoints/Input").Text(), "5");
  }
  // The offset alone would make this 0, but hp stops at 1.
  Enter("HitPoints/Input", "1");
  EXPECT_EQ(safe->hp, 1);
}

TEST_F(Properties, DirectionAndColourGoIntoTheBrushAndLeaveTheLastOneAlone) {
  const ItemPtr mower = Brush("Mower");
  EXPECT_FALSE(IsShown("LEDetailPanel/Width"));
  Click("Direction/Left");
  EXPECT_THAT(*mower->dirs, ElementsAre(0, 0, 0, 1));
  EXPECT_EQ(mower->width, 2);
  Testing::Screenshot().Save("editor_properties_direction");
  Click("Direction/Left");
  EXPECT_THAT(*mower->dirs, ElementsAre(0, 0, 0, 0));

  const ItemPtr crate = Brush("ColorCrate");
  Choose("LEDetailPanel/Color/Choice", "绿");
  // The colour chosen next must go to the new brush alone: the crate keeps 3 while the pot gets 7
  // for Random.
  const ItemPtr pot = Brush("PaintPot");
  Choose("LEDetailPanel/Color/Choice", "Random");
  EXPECT_EQ(crate->color, 3);
  EXPECT_EQ(pot->color, 7);

  Click("LEDetailPanel/OK");
  EXPECT_FALSE(IsShown("LEDetailPanel"));
  EXPECT_FALSE(Get<Toggle>("ToggleDetail").IsOn());
}

TEST_F(Properties, TargetsAreSetByPresetAddedReplacedAndDeleted) {
  const ItemPtr lantern = Brush("Lantern");
  Click("Presets/Entries/GridItem");
  EXPECT_THAT(*lantern->targets, ElementsAre(4, 1, 2, 3));
  Testing::Screenshot().Save("editor_properties");

  // From 4, 1, 2, 3: deleting entry 1 leaves 4, 2, 3, replacing entry 1 gives 4, 5, 3, closing the
  // picker on entry 0 changes nothing, and the add puts 6 at the end.
  ClickEntry("TargetList", 1);
  Pick("Delete");
  ClickEntry("TargetList", 1);
  Pick(5);
  ClickEntry("TargetList", 0);
  Pick("Close");
  Click("TargetList/Add");
  EXPECT_FALSE(IsShown("LEItemSelectorPanel/Delete"));
  Pick(6);
  EXPECT_THAT(*lantern->targets, ElementsAre(4, 5, 3, 6));
}

TEST_F(Properties, EachThumbnailBindsItsOwnRecord) {
  const ItemPtr spawner = Tables::GetItemDefaultProperty(1000), holder = Tables::GetItemDefaultProperty(44);
  holder->detail_targets = MakeList<ItemPtr>({MakeItem(1), MakeItem(2), MakeItem(3)});
  Get<LELeftSideBar>("LELeftSideBar").ShowDetail(std::vector{spawner, ItemPtr(), holder});
  Step();
  Enter("LEDetailPanel/Spawn/Input", "9");
  EXPECT_EQ(spawner->spawn, 1);  // The level has one spawn.

  Named("LEDetailPanel/Thumbnails")->Children().back()->SetName("Second");
  Click("Thumbnails/Second");
  Settle();
  EXPECT_FALSE(IsShown("LEDetailPanel/Spawn/Input"));
  Testing::Screenshot().Save("editor_properties_cell");
  Click("LEDetailPanel/Target/Pick");
  EXPECT_FALSE(Offers(44));  // It is not of the target category.
  Get<LEItemSelectorPanel>("LEItemSelectorPanel").onItemSelected("19");
  EXPECT_EQ(holder->target, 19);

  // Of 1, 2, 3 the first is deleted, then 3, now at index 1, becomes 23. The pick of 23 is
  // complete only after OK in the detail panel.
  ClickEntry("DetailTargetList", 0);
  Pick("Delete");
  ClickEntry("DetailTargetList", 1);
  Pick(23);
  Click("LESelectDetailPanel/OK");
  ASSERT_EQ(holder->detail_targets->size(), 2u);
  EXPECT_EQ(holder->detail_targets->front()->id, 2);
  EXPECT_EQ(holder->detail_targets->back()->id, 23);
}

TEST_F(Properties, APickInsideADetailPickReturnsToIt) {
  const ItemPtr gift = Brush("Gift");
  gift->detail_targets->clear();
  Click("DetailTargetList/Add");
  EXPECT_FALSE(Offers(44));  // It cannot drop.
  // 47 opens a detail form but does not end the pick, so picking 1 afterwards takes its place and
  // OK adds a single element.
  Pick(47);
  Choose("LESelectDetailPanel/Color/Choice", "红");
  Pick(1);
  Click("LESelectDetailPanel/OK");
  ASSERT_EQ(gift->detail_targets->size(), 1u);
  EXPECT_EQ(gift->detail_targets->back()->id, 1);

  const Task<ItemPtr> pick = LEItemSelectorPanel::Popup(true, [](int32_t id) { return id != 2; }, false);
  Pick(48);
  Click("LESelectDetailPanel/Presets/Entries/GridItem");
  Click("LESelectDetailPanel/TargetList/Add");
  EXPECT_TRUE(Offers(2));
  Pick(2);
  Click("LESelectDetailPanel/TargetList/Add");
  Pick("Close");
  // Closing the nested picker adds no target and brings back the outer one, with its filter
  // against 2 and its Delete button. The nested pick was not bound by that filter, so 2 could join
  // the preset's 1, 2, 3, 4 a second time.
  EXPECT_FALSE(Offers(2));
  EXPECT_TRUE(IsShown("LEItemSelectorPanel/Delete"));
  Testing::Screenshot().Save("editor_picker_detail");
  ASSERT_TRUE(pick.IsRunning());
  Click("LESelectDetailPanel/OK");
  EXPECT_THAT(*pick.Result()->targets, ElementsAre(1, 2, 3, 4, 2));
  EXPECT_FALSE(IsShown("LEItemSelectorPanel"));
}

TEST_F(Properties, OnlyTheRulesAreOfferedSpawnItems) {
  Level().AddSpawnItem(Tables::GetItemDefaultProperty(15));
  const Task<int32_t> for_rules = LEItemSelectorPanel::PopupWithItems(false, nullptr);
  EXPECT_TRUE(Offers(90000));
  Pick("Close");
  const Task<int32_t> other = LEItemSelectorPanel::Popup(false, nullptr);
  EXPECT_FALSE(Offers(90000));
  Pick("Close");
}

TEST_F(Properties, ClosingADetailPickAnswersNoElement) {
  const Task<ItemPtr> pick = LEItemSelectorPanel::Popup(false, nullptr, true);
  Pick(47);
  EXPECT_EQ(TextOf("LEItemSelectorPanel/ElementName"), "ColorCrate");
  Hover("LEItemSelectorPanel/Close");
  Hover("LEItemSelectorPanel/Elements/ColorCrate");
  Hit(KeyCode::Escape);
  // Escape finishes the task with an element of id 0, not a null pointer, so a caller has to test
  // the id.
  EXPECT_EQ(pick.Result()->id, 0);
  const Task<int32_t> next = LEItemSelectorPanel::Popup(false, nullptr);
  EXPECT_EQ(TextOf("LEItemSelectorPanel/ElementName"), "");
}

}  // namespace
}  // namespace Match3Editor
