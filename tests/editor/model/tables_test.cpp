/*
 * Checks the element tables and the records and rules built on them. The tests load table assets,
 * parse feature strings, and compare the default properties and the copies of items through their
 * text form or Equals. The last one reads the level rules through reflection, the way a form would
 * show them.
 */
#include "config/schemas/table_schema.h"
#include "editor/model/level/level_meta_attribute.h"
#include "platform/reflect/convert.h"
#include "platform/scene/asset.h"
#include "tests/editor/model/model_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using testing::ElementsAre;
using ElementTables = ModelTest;

TEST_F(ElementTables, OnlyTheQorVariantHasTheHighIds) {
  const auto more = std::make_shared<TextAsset>(
      gen::conf::EncodeTable("ItemConf", R"(ItemMap { key: 990000 value { id: 990000 name: "Far" } })"));
  more->SetName("ItemConf");
  const auto unknown = std::make_shared<TextAsset>();
  unknown->SetName("Nothing");
  // An asset with a name that no loader knows is reported and skipped, and the table after it is
  // still read.
  Tables::Initialize({unknown, more});
  EXPECT_THAT(TakeErrors(), ElementsAre("!> NO config loader for name: Nothing"));
  EXPECT_EQ(Tables::GetElementNameById(990000), "??");
  EXPECT_EQ(Tables::GetElementNameById(990067), "Sheep");
  EXPECT_EQ(Tables::ItemList().back()->Path, "atlastp/edit|ban_mark_pony");
  EXPECT_EQ(Tables::GetLayerByElement(1006)->name, "portalEntry");

  // No asset is passed this time, so the name Far comes from the table given above. Its row was
  // kept all along, and the flag decides whether it can be seen.
  Tables::Initialize({}, true);
  EXPECT_EQ(Tables::GetElementNameById(990000), "Far");
}

TEST_F(ElementTables, FeaturesAreParsedAndCheckedForTheirForm) {
  // Outer spaces are trimmed and empty parts of a list skipped, so 1|2||3 gives 1, 2, 3. An
  // unknown name such as other is kept, while a name with a space before the equals sign or with
  // no letters is dropped.
  const ElementData::Features features({"showHp", " hp_init=5 ", "hp_scale=1|2||3", "drop =1", "=x", "other=1"});
  EXPECT_TRUE(features.showHp);
  EXPECT_EQ(features.hp_init, 5);
  EXPECT_THAT(*features.hp_scale, ElementsAre(1, 2, 3));
  EXPECT_EQ(features.features, "showHp;hp_init;hp_scale;other");
  // A known name in the wrong form throws: a flag with a value, a number that is missing or no
  // number, or a list without values.
  for (const char* bad : {"drop=1", "hp_init", "hp_fake=x", "hp_scale"}) {
    EXPECT_THROW(ElementData::Features({bad}), FormatError) << bad;
  }
  EXPECT_TRUE(Tables::IsItemHasFeature(15, "Hp"));
  EXPECT_FALSE(Tables::IsItemHasFeature(15, "show"));
}

TEST_F(ElementTables, NewElementsHaveTheirRowsProperties) {
  const std::pair<int32_t, const char*> cases[] = {
      {76, "id=76hp=3"}, {17, "id=17w=2h=2hp=7"},         {33, "id=33hp=2"},        {1000, "id=1000spawn=0"},
      {77, "id=77i=0"},  {57, "id=57group=1target=0"},    {1007, "id=1007group=1"}, {47, "id=47hp=1color=1"},
      {404, "id=404"},   {80, "id=80w=1h=2dirs:0,0,0,0"},
  };
  // The text names only members that are set, so 404 shows nothing but its id, while 1000 shows a
  // spawn of 0.
  for (const auto& [id, text] : cases) EXPECT_EQ(Tables::GetItemDefaultProperty(id)->ToString(), text);
}

TEST_F(ElementTables, RecordsTellAbsentFromEmptyAndZero) {
  const auto differs = [](void (*change)(ItemProperty&)) {
    const ItemPtr item = MakeItem(5);
    change(*item);
    return !item->Equals(*MakeItem(5));
  };
  // The position does not count in a comparison, and a group or index of 0 equals an absent one.
  // For hp and targets, 0 and an empty list differ from absent.
  EXPECT_FALSE(differs([](auto& item) { item.x = item.y = 3; }));
  EXPECT_FALSE(differs([](auto& item) { item.group = item.index = 0; }));
  EXPECT_TRUE(differs([](auto& item) { item.hp = 0; }));
  EXPECT_TRUE(differs([](auto& item) { item.targets = MakeList<int32_t>(); }));

  const ItemPtr inner = MakeItem(2), outer = MakeItem(1);
  inner->detail_targets = MakeList({MakeItem(3)});
  outer->detail_targets = MakeList({inner});
  outer->index = 4;
  // Detail targets may not have detail targets of their own. The copy comes out as a bare item 1,
  // and one error is reported.
  EXPECT_TRUE(outer->Clone()->Equals(*MakeItem(1)));
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(ElementTables, TheRulesDescribeTheirFormInOrder) {
  std::vector<std::string_view> shown_in_order_levels;
  for (const Field* field : TypeOf<LevelConfig>().Fields()) {
    // The result of Find is dereferenced at once, so each field of LevelConfig has to carry this
    // attribute.
    const LevelMetaAttribute& mark = *field->attributes.Find<LevelMetaAttribute>();
    if (!mark.filterDance && !mark.HideInOrder) shown_in_order_levels.push_back(mark.DisplayName);
  }
  EXPECT_THAT(shown_in_order_levels, ElementsAre("MaxOnBoard", "InitBoard", "MainDrop", "SpawnPoint", "LevelType",
                                                 "OrderTime", "OrderTargets"));
  const auto limit = FromValue<std::shared_ptr<SpawnLimit>>(TypeOf<SpawnLimit>().Create());
  // The value holds the shared pointer, so setting the field through it changes the very object
  // that limit points to.
  TypeOf<SpawnLimit>().FindField("maxTotal")->Set(ToValue(limit), 9);
  EXPECT_EQ(limit->ToString(), "item=1, maxOnBoard=0, maxDropPerRound=0, maxTotal=9, reduceRate=0");
}

}  // namespace
}  // namespace Match3Editor
