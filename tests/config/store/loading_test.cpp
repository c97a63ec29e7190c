/*
 * Follows table files from the provider or a direct load into the store and out through the
 * queries. A first query asks the provider lazily, Data's loaders merge into what is there, and
 * ConfManager's loaders replace it. Loading also lays tagged rows, foundation and patches over
 * each other. The fixture records the provider's calls in asked_, so the tests can tell a fresh
 * load from rows already held.
 */
#include <random>

#include <google/protobuf/util/message_differencer.h>

#include "rawdata/MiscConf.pb.h"
#include "tests/config/store/store_fixture.h"

namespace gen::conf::conf_loader {
namespace {

using namespace std::string_literals;
using Loading = StoreFixture;

TEST_F(Loading, AsksTheProviderOnceAndKeepsTheOrderOfTheFile) {
  Provide("LayerConf", LayerFile(Layers({30, 5, 12})));
  EXPECT_EQ(Data::GetFileNameLayerMap(), "LayerConf");
  // Sorted keys do not trigger the lazy load, so asking for them first is an error and leaves the
  // provider unasked.
  EXPECT_THROW(Data::SortedKeysLayerMap(), Engine::MissingKeyError);
  EXPECT_THAT(asked_, IsEmpty());

  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(30, 5, 12));
  EXPECT_THAT(*Data::SortedKeysLayerMap(), ElementsAre(5, 12, 30));
  // An update that loads nothing leaves the table in place, so the next query does not ask again.
  Update([](UpdateContext&) {});
  EXPECT_EQ(Data::GetLayer(12)->id(), 12);
  EXPECT_THAT(asked_, ElementsAre("LayerConf"));
}

TEST_F(Loading, AFileThatIsNotToBeHadFailsEveryQueryUntilItIs) {
  // Without a provider a count is simply 0, whereas ReferenceLoadFrom reports a failed load and
  // names the table that wanted it.
  EXPECT_EQ(Data::GetCountLayerMap(), 0);
  EXPECT_THAT([] { LayerVisitor::Untyped().ReferenceLoadFrom("Item"); },
              ThrowsMessage<Engine::Error>(
                  "[WARNING] OnLazyLoadFailed, FileName: LayerConf, Message: lazy load triggered from: Item failed"));

  Provide("LayerConf", std::nullopt);
  // With a null handler the failure still ends in an exception with the standard warning.
  ConfManager::SetOnLazyLoadFailed(nullptr);
  EXPECT_THAT(
      [] { Data::GetLayer(1); },
      ThrowsMessage<Engine::Error>("[WARNING] OnLazyLoadFailed, FileName: LayerConf, Message: lazy load failed"));
  EXPECT_THAT([] { LayerVisitor::Untyped().ABList(); }, ThrowsMessage<Engine::Error>("lazy load error"));
  // A handler that returns does not swallow the failure: the store then throws an error of its own
  // that carries the original message.
  ConfManager::SetOnLazyLoadFailed([](const std::string&, const std::string&) {});
  EXPECT_THAT([] { Data::GetCountLayerMap(); },
              ThrowsMessage<Engine::InvalidOperationError>("[LazyLoadError] Delegate did not throw an exception. "
                                                           "Original Message: lazy load failed. FileName: LayerConf"));

  // Earlier failures are not remembered, so a provider that now delivers makes the same queries
  // work.
  Provide("LayerConf", LayerFile(Layers({1})));
  EXPECT_TRUE(LayerVisitor::Untyped().ReferenceLoadFrom("Item"));
  EXPECT_EQ(Data::GetCountLayerMap(), 1);
}

TEST_F(Loading, APatchLiesOverTheFoundationWhichLiesOverTheTagsOwnRows) {
  // Tag B begins with its own rows 2 and 3. The foundation then replaces 2 in place and appends 1,
  // and the patch replaces 1 and appends 4, which gives 2, 3, 1, 4.
  Merge("LayerConf", Layers({1, 2}) + Tagged("LayerMapAB", "B", Layers({2, 3}, "own")) +
                         Tagged("LayerMapAB", "A", Layers({9}, "own")) +
                         Tagged("LayerMapABPatch", "P", Layers({2}, "patch")) +
                         Tagged("LayerMapABPatch", "B", Layers({1, 4}, "patch")));

  EXPECT_THAT(Data::KeysLayerMap("B"), ElementsAre(2, 3, 1, 4));
  EXPECT_THAT(*Data::SortedKeysLayerMap("B"), ElementsAre(1, 2, 3, 4));
  // Row 2 comes from the foundation, not from the tag's own rows, and is shared rather than
  // copied.
  EXPECT_EQ(Data::GetLayer(2, "B"), Data::GetLayer(2));
  EXPECT_EQ(Data::GetLayer(1, "B")->name(), "patch");
  EXPECT_EQ(Data::GetLayer(1)->name(), "base");
  // Without a patch a tag has just its own rows; with nothing but a patch, as P has, it starts
  // from the foundation.
  EXPECT_THAT(Data::KeysLayerMap("A"), ElementsAre(9));
  EXPECT_THAT(Data::KeysLayerMap("P"), ElementsAre(1, 2));
  EXPECT_THAT(LayerVisitor::Untyped().ABList(), ElementsAre("B", "A", "P"));
}

TEST_F(Loading, ASlicePatchFollowsTheFoundationOnlyInAListOfManyRows) {
  // Slices have no keys to replace by, so the three parts are put one after another: own rows,
  // foundation, patch.
  Merge("TeamIconConf", "TeamIconSlice { key: 'base' }" +
                            Tagged("TeamIconSliceAB", "B", "TeamIconSlice { key: 'own' }") +
                            Tagged("TeamIconSliceABPatch", "B", "TeamIconSlice { key: 'patch' }"));
  Texts keys;
  Data::RangeTeamIconSlice([&](int32_t i, const auto& row) { keys.push_back(std::to_string(i) + row.key()); }, "B");
  EXPECT_THAT(keys, ElementsAre("0own", "1base", "2patch"));

  // Here the patch takes the place of the foundation, so the count is 1 and not 2. Both
  // foundations in this test have a single row, so the kind of table decides this, not the number
  // of rows.
  Merge("MiscConf", "MiscSlice { maxLevel: 10 }" + Tagged("MiscSliceABPatch", "B", "MiscSlice { maxLevel: 20 }"));
  EXPECT_EQ(MiscVisitor::Instance()->maxlevel(), 10);
  EXPECT_EQ(MiscVisitor::Instance("B")->maxlevel(), 20);
  EXPECT_EQ(Data::GetCountMiscSlice("B"), 1);
}

TEST_F(Loading, DatasLoadersMergeAndTheManagersReplace) {
  // Merging works by key in the foundation but by whole tag in the tagged sets: 3 is replaced in
  // place and 2 appended, while B goes from {7} to {8} and A, which the second file does not
  // mention, keeps its 7.
  Merge("LayerConf", Layers({3, 1}) + Tagged("LayerMapAB", "A", Layers({7})) + Tagged("LayerMapAB", "B", Layers({7})));
  Merge("LayerConf", Layers({2, 3}, "second") + Tagged("LayerMapAB", "B", Layers({8})));
  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(3, 1, 2));
  EXPECT_EQ(Data::GetLayer(3)->name(), "second");
  EXPECT_THAT(Data::KeysLayerMap("A"), ElementsAre(7));
  EXPECT_THAT(Data::KeysLayerMap("B"), ElementsAre(8));

  // Rows of a slice are appended even when they repeat, so two loads of two icons make four.
  for (int i = 0; i < 2; ++i) Data::Loaders().at("TeamIconConf")(TwoIcons());
  EXPECT_EQ(Data::GetCountTeamIconSlice(), 4);

  // A context that was never given to LockUpdate makes the load take effect at once. The new file
  // replaces the whole table, including the tags A and B.
  UpdateContext outside_an_update;
  LoadLayers(outside_an_update, LayerFile(Layers({5})));
  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(5));
  EXPECT_THAT(LayerVisitor::Untyped().ABList(), IsEmpty());
}

TEST_F(Loading, AMalformedFileLeavesNoRowBehind) {
  // The last three bytes announce a row of five bytes but hold just one of them, after two sound
  // rows.
  const std::string cut_off = TwoIcons() + "\x0a\x05\x1a";
  Provide("TeamIconConf", cut_off);
  EXPECT_THAT([] { Data::GetCountTeamIconSlice(); },
              ThrowsMessage<Engine::FormatError>(testing::StartsWith("TeamIconConf is malformed")));
  EXPECT_THROW(Data::Loaders().at("TeamIconConf")(cut_off), Engine::FormatError);

  // Had either failed load kept its two sound rows, or marked the table as loaded, the count would
  // not come from this file alone.
  Provide("TeamIconConf", TwoIcons());
  EXPECT_EQ(Data::GetCountTeamIconSlice(), 2);
}

TEST_F(Loading, ReadsWhatOtherWritersMayWrite) {
  Data::Loaders().at("LayerConf")(
      "\x0a\x07\x12\x03\x12\x01\x61\x08\x07"                  // The value before its key.
      "\x0a\x00"                                              // Neither of them.
      "\x0a\x0b\x08\x09\x12\x02\x08\x04\x12\x03\x12\x01\x62"  // A value in two parts, whose id is not its key.
      "\x0a\x0b\x08\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01"  // A negative key.
      "\x22\x01\x78\x4d\x01\x02\x03\x04\x08\x01"              // The checksum, an unknown field, a wrong wire type.
      "\x0a\x07\x08\x07\x12\x03\x12\x01\x63"s);               // The first key again.
  // An entry with neither key nor value counts as key 0 with an empty row, and the repeated 7
  // keeps its first place but takes the later row.
  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(7, 0, 9, -1));
  EXPECT_EQ(Data::GetLayer(7)->name(), "c");
  EXPECT_EQ(Data::GetLayer(9)->name(), "b");
  // MapKey reads the id column of the row, which here differs from the key 9 under which the row
  // is stored.
  EXPECT_EQ(LayerVisitor::MapKey(*Data::GetLayer(9)), 4);
}

TEST_F(Loading, AgreesWithProtobufsOwnParserOnDamagedFiles) {
  const google::protobuf::LogSilencer quiet;
  const std::string sound = LayerFile(Layers({1, 300, -2}) + Tagged("LayerMapAB", "B", Layers({4, 5})));
  // Equal sizes together with a match for each key mean that neither side has a row the other
  // lacks.
  const auto expect_same = [](const RowSet& ours, const google::protobuf::Map<int32_t, rawdata::Layer>& theirs) {
    ASSERT_EQ(ours.Rows().size(), theirs.size());
    for (const auto& [key, row] : theirs) {
      ASSERT_NE(ours.Find(key), nullptr);
      EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(**ours.Find(key), row));
    }
  };

  // The fixed seed makes the same damage come up in each run, so a failure can be repeated.
  std::mt19937 random(1);
  for (int round = 0; round < 3000; ++round) {
    // One round in four cuts the file to between 1 byte and its full length. It is never cut to
    // nothing, as the next line takes a remainder by the size.
    std::string bytes = sound.substr(0, round % 4 == 0 ? 1 + random() % sound.size() : sound.size());
    bytes[random() % bytes.size()] = static_cast<char>(random());
    SCOPED_TRACE(testing::PrintToString(bytes));
    const TableInfo& table = LayerVisitor::Untyped().Info();
    rawdata::LayerConf theirs;
    if (!theirs.ParseFromString(bytes)) {
      // Both parsers have to agree on refusal too: what protobuf rejects must throw here.
      ASSERT_THROW(ParseTableFile(table, bytes), Engine::FormatError);
      continue;
    }
    const TableFile ours = ParseTableFile(table, bytes);
    expect_same(*ours.foundation, theirs.layermap());
    for (const auto& [tag, set] : theirs.layermapab()) expect_same(*ours.tags.at(tag), set.layermap());
  }
}

TEST_F(Loading, ClearKeepsTheSortedKeysAndDoesNotLoadAgain) {
  Provide("LayerConf", LayerFile(Layers({2, 1})));
  Provide("TeamIconConf", TwoIcons());
  Data::GetCountLayerMap();
  // The icons have not been asked for yet, so Clear does not stop their first load below, whereas
  // the layers count as loaded and stay empty.
  Data::Clear();

  EXPECT_EQ(Data::GetCountLayerMap(), 0);
  EXPECT_THAT(*Data::SortedKeysLayerMap(), ElementsAre(1, 2));
  EXPECT_EQ(Data::GetCountTeamIconSlice(), 2);
  EXPECT_THAT(asked_, ElementsAre("LayerConf", "TeamIconConf"));

  // The first merge after Clear starts the sorted keys afresh; the old 1 and 2 do not come back.
  Merge("LayerConf", Layers({9}));
  EXPECT_THAT(*Data::SortedKeysLayerMap(), ElementsAre(9));
}

TEST_F(Loading, ResultsAndWalksOutliveReloadsUpdatesAndClear) {
  // The long name lives in memory of its own on the heap, so a row freed too early would not go on
  // reading correctly by luck.
  Merge("LayerConf", Layers({2, 1}, "a name too long to lie inside its string"));
  const auto row = Data::GetLayer(1);
  const auto rows = Data::GetLayerMap();
  const auto sorted = Data::SortedKeysLayerMap();

  Texts walked;
  // The walk goes over the rows it began with, so the callback may merge, update and clear, and
  // both rows are still visited.
  Data::RangeLayerMap([&](int32_t, const rawdata::Layer& layer) {
    Merge("LayerConf", Layers({1, 2, 3}));
    Update([](UpdateContext& context) { LoadLayers(context, LayerFile(Layers({4}))); });
    Data::Clear();
    EXPECT_EQ(Data::GetCountLayerMap(), 0);
    walked.push_back(layer.name());
  });

  EXPECT_THAT(walked, ElementsAre(row->name(), "a name too long to lie inside its string"));
  EXPECT_EQ(rows.Find(1), row);
  // At takes a position and Find a key; the file order is 2, 1, so position 1 happens to hold key
  // 1.
  EXPECT_EQ(rows.At(1), row);
  EXPECT_THAT(*sorted, ElementsAre(1, 2));
}

}  // namespace
}  // namespace gen::conf::conf_loader
