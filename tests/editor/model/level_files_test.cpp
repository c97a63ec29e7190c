/*
 * Checks how a level passes between the open editor model, its binary file and its JSON form.
 * Tests paint through the fixture's commands or damage an unpacked sample, send the bytes through
 * a save or a load, and compare either the raw tables or the level that comes back. They share the
 * fixture's proxy, the open level and the recorded notes and errors, and taking those empties
 * them, so a test takes them before the part it wants to watch. The later tests start further
 * proxies on the same folder to see what really reached the disk, then check level validation, the
 * search tools and the comparer.
 */
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_json.h"
#include "editor/model/level/level_meta_comparer.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/time_stamps.h"
#include "formats/level/level.h"
#include "platform/base/text.h"
#include "tests/editor/model/model_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace gen::fbs;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using LevelFiles = ModelTest;

// Reads the generated tables without going through LevelMeta, so a test sees what is stored and
// not what loading makes of it.
std::shared_ptr<LevelMetaStructureT> Unpack(std::string_view bytes) {
  return Formats::Deserialize<LevelMetaStructureT>(bytes);
}

// A stored target has three numbers even where the level gave two: {1, 10} comes back as {1, 10,
// 0}.
IntArray Values(const std::shared_ptr<Vec3T>& v) { return {v->X, v->Y, v->Z}; }

TEST_F(LevelFiles, ARemovedCellIsStoredInEveryGridAndInItsList) {
  for (int32_t id : {1, 18}) {
    Pick(id);
    Click(0, 0);
  }
  Pick(1001);
  Click(2, 3);
  EditorBus::Notify<SaveLevelCommand>();

  const auto page = Unpack(FileOf(kLevel))->Pages->at(0);
  // Stored grids are indexed row first, so at(3)->at(2) is the cell with x 2 and y 3. The value -1
  // marks it as removed, and it has to stand in both grids.
  EXPECT_EQ(page->LayerData->Elements->at(3)->Array->at(2), -1);
  EXPECT_EQ(page->LayerData->Addition->at(3)->Array->at(2), -1);
  // The list counts cells from one, so x 2, y 3 is stored as 3, 4. The load below must take the
  // one off again, or the mark would land on a neighbouring cell.
  EXPECT_THAT(Values(page->OtherData->DeleteGrid->at(0)), ElementsAre(3, 4, 1));
  ASSERT_TRUE(proxy->LoadLevel(kLevel));
  EXPECT_EQ(IdAt(2, 3, "deleteGrid"), 1001);
  EXPECT_EQ(IdAt(2, 3), 0);
}

TEST_F(LevelFiles, TargetsWithoutACountAreComputedForTheFileOnly) {
  // The second number selects the case: 0 asks for a count over the level, a positive number is a
  // given count, and -1 asks for a count on each page.
  Level().config->targets = {{29, 0}, {1, 10}, {15, -1}, {16, 0}, {10008, 0}};
  Pick(29);
  Click(0, 0);
  Click(1, 0);
  Pick(28);
  Click(2, 0);
  Pick(17);
  Click(4, 4);
  Pick(1001);
  Click(8, 8);
  proxy->AddPage(0);
  Pick(15);
  Click(0, 0);
  proxy->SaveLevel();

  const auto file = Unpack(FileOf(kLevel));
  PairList stored;
  for (const auto& target : *file->Config->Targets) stored.push_back(Values(target));
  // The third number is 1 where the count was computed. 29 goes from 0 to 3 with mark 1, while 1
  // keeps its given 10 with mark 0. 15 is counted by page, so the config holds only 0 for it.
  EXPECT_EQ(stored, (PairList{{29, 3, 1}, {1, 10, 0}, {15, 0, 0}, {16, 98, 1}, {10008, 6, 1}}));
  // The per-page count ends up in the page's own targets: 15 was painted once, which gives {15, 1,
  // 1} on page 0 and leaves the list of page 1 empty.
  EXPECT_EQ(Level().Page(0).targets, (PairList{{15, 1, 1}}));
  EXPECT_THAT(*file->Pages->at(1)->Targets, IsEmpty());
  // The computed 3 must not find its way back into the open level. It would look like a given
  // count there, and later painting would no longer change it.
  EXPECT_EQ(Level().config->targets[0], (IntArray{29, 0}));
  proxy->LoadLevel(kLevel);
  // On loading, the mark tells that the count was computed, so it returns to 0 and the next save
  // can count afresh. The mark itself stays.
  EXPECT_EQ(Level().config->targets[0], (IntArray{29, 0, 1}));
}

TEST_F(LevelFiles, VariantsAndDetailTargetsAreStoredByReference) {
  // 37 with 3 hp comes back as 39, the element that has these hp by default. Its record therefore
  // needs an id and no hp of its own.
  Pick(37)->hp = 3;
  Click(0, 0);
  Click(1, 0);
  const ItemPtr gift = Pick(60);
  gift->detail_targets->push_back(Tables::GetItemDefaultProperty(12));
  Click(2, 0);
  Level().AddSpawnItem(gift->Clone());
  // The brush changes after cell 2, 0 was painted with it. That cell has to keep 12 and only cell
  // 3, 0 may get 13, so painted items cannot share the brush's list.
  gift->detail_targets->front() = Tables::GetItemDefaultProperty(13);
  Click(3, 0);
  EXPECT_THAT(Level().SerializeToJson(1),
              HasSubstr(R"("items":[{"id":39},{"id":60,"hp":3,"detail_targets_index":[3],)"));

  proxy->SaveLevel();
  proxy->LoadLevel(kLevel);
  EXPECT_EQ(Level().Get(1, 0, "elements", 0)->ToString(), "id=39hp=3");
  EXPECT_EQ(Level().Get(2, 0, "elements", 0)->detail_targets->at(0)->id, 12);
  EXPECT_EQ(Level().Get(3, 0, "elements", 0)->detail_targets->at(0)->id, 13);

  // Once its last detail target is gone, a record must not keep pointing into the list.
  Level().spawnItems[0]->detail_targets->clear();
  const LevelPtr again = LevelMeta::DeserializeFlatbuffers(Level().SerializeToBinary(kLevel), true);
  EXPECT_FALSE(again->spawnItems[0]->HasDetailTargets());
}

TEST_F(LevelFiles, EveryRuleSurvivesTheFileAndTheJsonForm) {
  const std::string rules =
      R"({"move":7,"targets":[[7,10],[8,3,1]],"maxOnBoard":[[1,2]],"initBoard":[[3,4]],"mainDrop":[[5,6]],)"
      R"("spawnConfigs":[{"weights":[[9,8]],"spawnLimits":[{"item":1,"maxOnBoard":2,"maxDropPerRound":3,"maxTotal":4,)"
      R"("reduceRate":5}],"stageWeights":[{"startMove":1,"endMove":2,"weights":[[3,4]]}],"roundSpawns":[{"item":1,)"
      R"("startMove":2,"minMove":3,"maxMove":4,"maxDropPerRound":5,"maxTotal":6}],"elimSpawns":[{"item":1,)"
      R"("maxOnBoard":2,"maxDropPerRound":3,"maxTotal":4}],"presetQueue":{"cycles":2,"queue":[5,6]}}],)"
      R"("skillColorCount":[[2,9]],"levelType":3,"danceTheme":4,"orderTime":5,)"
      R"("orderTargets":[{"pageTargets":[{"gold":6,"oneOrder":[[5,3,0]]}]}]})";
  // The rules are compared as text, so they are written in the member order and spacing that
  // ToJson produces. This path keeps the counts as they stand: [8,3,1] stays, whereas opening a
  // level in the proxy would set a computed count back to 0.
  const Bytes bytes = FlatBuffersHelp::Serialize(*FromJson<LevelMeta>(R"({"items":[],"config":)" + rules + "}"));
  EXPECT_EQ(Unpack(bytes)->Config->SpawnConfigs->at(0)->SpawnLimits->at(0)->ReduceRat, 5);
  EXPECT_EQ(ToJson(*FlatBuffersHelp::Deserialize(bytes)->config), rules);
  // These two readers get a single value straight from the bytes, here the move count 7 and the
  // level type 3.
  EXPECT_EQ(FlatBuffersHelp::DeserializeStep(bytes), 7);
  EXPECT_EQ(FlatBuffersHelp::DeserializeLevelType(bytes), 3);
}

TEST_F(LevelFiles, OldFilesHaveARootPageAndCellsFromZero) {
  const auto file = Unpack(Testing::SampleLevel(1));
  const auto page = file->Pages->at(0);
  // Version 1 keeps a page in the root table. The sample's own page stays in the list, so the
  // level has two pages once the root page has been put in front. Both share one OtherData object,
  // which is why the spawn point set below reaches both.
  file->Ver = 1;
  file->Size = page->Size;
  file->LayerData = page->LayerData;
  file->OtherData = page->OtherData;
  *page->OtherData = {.SpawnPoint = MakeList({std::make_shared<Vec3T>(0, 0, 2)})};
  const LevelPtr level = LevelMeta::DeserializeFlatbuffers(file->SerializeToBinary(), true);
  ASSERT_EQ(level->PageCount(), 2);
  EXPECT_EQ(level->Page(1).index, 1);
  // In version 1 the point 0, 0 already means the first cell. Taking one off, as for newer files,
  // would put it outside the board. Written anew, the same cell becomes 1, 1.
  EXPECT_EQ(level->Get(0, 0, "spawnPoint", 0)->spawn, 2);
  EXPECT_THAT(level->SerializeToJson(1), HasSubstr(R"("spawnPoint":[[1,1,2]])"));
}

TEST_F(LevelFiles, APlaceholderItemShiftsNoElement) {
  const auto file = Unpack(Testing::SampleLevel(1));
  // The grids keep their numbers while the list grows by one at its front. A reader that counted
  // the record with id -1 would take the neighbour of each item.
  file->Items->insert(file->Items->begin(), std::make_shared<fbbItemT>(fbbItemT{.Id = -1}));
  // The last record, which only the right count reaches.
  file->Items->back()->Id = 29;
  const Bytes old = file->SerializeToBinary();
  const LevelPtr stored = FlatBuffersHelp::Deserialize(old);
  EXPECT_TRUE(stored->HasElement(29));

  // As it is, and as a pull or a tool writes it anew.
  for (const Bytes& bytes : {old, FlatBuffersHelp::Serialize(*stored)}) {
    // Each form is opened twice: first as the bytes given here, then as SerializeLevelMetaFbs
    // wrote them from the open level. The same three cells must hold 9, 1 and 29 both times.
    LevelRepository::SaveBinary(kLevel, bytes);
    for (const char* when : {"opened", "saved"}) {
      ASSERT_TRUE(proxy->LoadLevel(kLevel));
      EXPECT_THAT((std::array{IdAt(1, 0), IdAt(2, 2), IdAt(3, 6)}), ElementsAre(9, 1, 29)) << when;
      proxy->SerializeLevelMetaFbs(kLevel);
    }
  }
}

TEST_F(LevelFiles, ABadFileLeavesTheOpenLevelAndEveryFileAsTheyWere) {
  // Damages a good sample after unpacking and packs it again. The bytes remain a well-formed
  // buffer with one wrong value, so it is the check of the content that has to refuse them and not
  // the check of the format.
  const auto damaged = [](void (*damage)(LevelMetaStructureT&, page_itemT&)) {
    const auto file = Unpack(Testing::SampleLevel(1));
    damage(*file, *file->Pages->at(0));
    return file->SerializeToBinary();
  };
  // The first three cases are broken as bytes: empty, plain text and cut off. The others break one
  // rule each, such as an unknown element, a reference past the end of a list or a grid that does
  // not match its size. The smallest int32 as X matters because cells count from one, and taking
  // one off it would overflow.
  const Bytes bad_files[] = {
      "",
      "not a level at all",
      Testing::SampleLevel(1).substr(0, 300),
      damaged([](auto& file, auto&) { file.Config = nullptr; }),
      damaged([](auto& file, auto&) { file.Items->at(0)->Id = 4242; }),
      damaged([](auto& file, auto&) { file.Items->at(0)->DetailTargetsIndex = MakeList({99}); }),
      damaged([](auto&, auto& page) { page.OtherData = nullptr; }),
      damaged([](auto&, auto& page) { page.Size = MakeList({7}); }),
      damaged([](auto&, auto& page) { page.LayerData->Elements->pop_back(); }),
      damaged([](auto&, auto& page) { page.LayerData->Elements->at(0)->Array->at(1) = 99; }),
      damaged([](auto&, auto& page) { page.OtherData->SpawnPoint->at(0)->Y = 8; }),
      damaged([](auto&, auto& page) { page.OtherData->SpawnPoint->at(0)->X = std::numeric_limits<int32_t>::min(); }),
      damaged([](auto&, auto& page) {
        // Without a grid nothing contradicts the size. Its 4 * 10^18 cells do not fit in 32 bits,
        // so the size must be refused before anything is computed or reserved from it.
        page.LayerData->Elements = nullptr;
        page.Size = MakeList({2'000'000'000, 2'000'000'000});
      }),
  };
  // Leaves an unsaved change in the open level, so that the HasChange at the end shows that no
  // failed load dropped it.
  Click(0, 0);
  const LevelPtr open = proxy->LevelMeta();
  const Bytes saved = FileOf(kLevel);
  heard->Take();
  for (const Bytes& bytes : bad_files) {
    // The trace is the index of the case. It relies on bytes being a reference into the array,
    // since the address of a copy would give no index.
    SCOPED_TRACE(&bytes - bad_files);
    LevelRepository::SaveBinary(9, bytes);
    EXPECT_FALSE(proxy->LoadLevel(9));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Level 9")));
    // The target is the open level's own file, so the source has to be checked before anything is
    // written. The comparison with saved at the end would show a copy that came too late.
    EXPECT_THROW(proxy->CopyLevel(9, kLevel), Error);
    EXPECT_EQ(FileOf(9), bytes);
  }
  EXPECT_FALSE(proxy->LoadLevel(404));
  TakeErrors();
  EXPECT_THROW(proxy->CopyLevel(kLevel, kLevel), ArgumentError);
  // These range from text that is no JSON, through a missing items list and a null item, to values
  // that parse but do not fit: a target of one number, a version beyond 32 bits and a grid with
  // rows of unequal length.
  for (const char* json : {"{", "[]", "{}", R"({"items":[null]})", R"({"items":[],"level":"x"})",
                           R"({"items":[],"config":{"targets":[[1]]}})", R"({"items":[],"ver":99999999999})",
                           R"({"items":[],"pages":[{"layerData":{"top":[[0,0],[0]]}}]})"}) {
    EXPECT_THROW(proxy->ImportLevel(json), Error) << json;
  }

  // A failed load or import sends no note at all. Listeners would otherwise redraw for a level
  // that was never opened.
  EXPECT_THAT(heard->Take(), IsEmpty());
  EXPECT_EQ(proxy->LevelMeta(), open);
  EXPECT_EQ(proxy->CurrentLevelId(), kLevel);
  EXPECT_TRUE(proxy->HasChange());
  EXPECT_EQ(FileOf(kLevel), saved);
}

TEST_F(LevelFiles, ABoardThatNoLevelCanHaveIsRefusedWithItsSize) {
  const auto file = Unpack(Testing::SampleLevel(1));
  page_itemT& page = *file->Pages->at(0);
  // One row object stands in the grid 128 times. The grid agrees with the stated size, so only the
  // limit on the board can be the reason for refusing it.
  const auto row = std::make_shared<intArrayT>(MakeList(std::vector<int32_t>(128)));
  page.Size = MakeList({128, 128});
  *page.LayerData = {.Elements = MakeList(std::vector(128, row))};
  LevelRepository::SaveBinary(9, file->SerializeToBinary());
  EXPECT_FALSE(proxy->LoadLevel(9));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("128 x 128")));
}

TEST_F(LevelFiles, ASaveThatFailsCanBeTriedAgain) {
  const Bytes before = FileOf(kLevel);
  Click(0, 0);
  {
    // Only the Move fails, so any step before it succeeds and the old file must still be whole
    // afterwards. The hook ends with its block, and the saves below run normally.
    const Files::FailureHook full_disk([](FileOperation operation, auto) { return operation == FileOperation::Move; });
    EXPECT_THROW(proxy->SaveLevel(), IoError);
    EXPECT_THROW(proxy->CreateLevel(71), IoError);
  }
  EXPECT_EQ(FileOf(kLevel), before);
  // The failed save must leave the level marked as changed, or this one would be skipped like the
  // third, which has nothing left to write.
  proxy->SaveLevel();
  EXPECT_NE(FileOf(kLevel), before);
  proxy->SaveLevel();
  EXPECT_TRUE(log.Contains("No changes. Skip save."));
}

TEST_F(LevelFiles, LocalVersionsAndIdsAreKeptOnDisk) {
  clock.SetUnixMilliseconds(1'700'000'000'600);
  clock.SetUtcOffsetSeconds(8 * 3600);
  EditorBus::Notify<CopyLevelCommand>(IntPair(kLevel, 5));
  EXPECT_THAT(heard->Take(), ElementsAre("History 0,0", "LevelDataLoaded", "LevelChange", "LevelLocalChanged"));
  proxy->SerializeLevelMetaJson(5);
  Files::Write(LEPathUtility::GetLevelRootPath() + "/notes.json", "");
  proxy->SetLocalVersion(kLevel, 4, 99);
  proxy->SetLocalComment(kLevel, "easy");
  proxy->SaveLocalVersion();
  // The 600 milliseconds round up, so the stamp ends in 1 and not in 0. Level 70 has localEditAt
  // 0, which stands for unchanged, because SetLocalVersion gave it a version, while the copied
  // level 5 is marked as edited.
  EXPECT_EQ(Files::Read(LEPathUtility::GetLocalLevelVersionPath()),
            R"({"70":{"id":70,"version":4,"author":null,"saveTime":99,"comment":"easy","localEditAt":0},)"
            R"("5":{"id":5,"version":0,"author":null,"saveTime":0,"comment":null,"localEditAt":1700000001}})");

  const auto restarted = std::make_shared<LevelDataProxy>();
  restarted->OnEditorStart();
  // The list has an entry for each level file, so 5 appears once for its binary and once for its
  // JSON form. The name notes is no level id and is left out.
  EXPECT_THAT(restarted->LocalLevelIds(), ElementsAre(5, 5, kLevel));
  EXPECT_EQ(restarted->CurrentLevelId(), kLevel);
  EXPECT_TRUE(restarted->CheckLocalChanged(5));
  EXPECT_EQ(restarted->GetLevelLocalVersion(kLevel).comment, "easy");
  // Version -1 tells a level without an entry from one like 5, whose entry has version 0.
  EXPECT_EQ(restarted->GetLevelLocalVersion(6).version, -1);

  clock.SetUtcOffsetSeconds(0);
  // A stamp is the local time read as if it were UTC+8. At an offset of 8 hours it equals Unix
  // time, and at offset 0 it lies 28800 seconds lower.
  EXPECT_EQ(TimeStamps::GetTimeStamp(), 1'700'000'001 - 8 * 3600);
  EXPECT_EQ(TimeStamps::ConvertStringToDateTime("86400").ToString(), "1970-01-02 00:00:00");
}

TEST_F(LevelFiles, TwoEditorsOnOneHomeKnowWhatTheOtherHasChanged) {
  for (const int32_t id : {1, 2, 3}) {
    Testing::InstallSampleLevel(id);
    proxy->SetLocalVersion(id, 1, 0);
  }
  proxy->SaveLocalVersion();
  LevelDataProxy other;
  other.OnEditorStart();
  // However wrong the clock is, a mark is one.
  for (const int64_t when : {int64_t{1} << 42, int64_t{0}}) {
    // 2^42 milliseconds are about 4.4 * 10^9 seconds, more than 32 bits hold. At the other end, a
    // clock at 0 must not produce the mark 0, since that would read as unchanged.
    clock.SetUnixMilliseconds(when);
    proxy->SaveChanges({{1, Testing::SampleLevel(5)}});
  }
  // Each proxy answers from its own memory, so the other's mark shows only after a refresh.
  EXPECT_FALSE(other.CheckLocalChanged(1));
  other.RefreshLocalVersion();
  EXPECT_TRUE(other.CheckLocalChanged(1));

  other.SetLocalVersion(2, 7, 0);
  other.SaveLocalVersion();
  {
    const Files::FailureHook full([](FileOperation, std::string_view path) { return path.ends_with("/3.bytes"); });
    // The proxy still remembers version 1 for level 2, while the other has stored 7. Whatever it
    // writes here must not bring back the old number, and level 3, whose file could not be
    // written, must not be marked.
    EXPECT_THROW(proxy->SaveChanges({{3, Testing::SampleLevel(5)}}), IoError);
  }
  const auto restarted = std::make_shared<LevelDataProxy>();
  restarted->OnEditorStart();
  EXPECT_TRUE(restarted->CheckLocalChanged(1));
  EXPECT_EQ(restarted->GetLevelLocalVersion(2).version, 7);
  EXPECT_FALSE(restarted->CheckLocalChanged(3));
}

TEST_F(LevelFiles, AnEntryWithoutItsEmptyMembersIsNoChangeOfTheEditorThatReadsIt) {
  Testing::InstallSampleLevel(1);
  Files::Write(LEPathUtility::GetLocalLevelVersionPath(), R"({"1":{"version":1,"localEditAt":0}})");
  LevelDataProxy other;
  for (LevelDataProxy* editor : {proxy.get(), &other}) editor->OnEditorStart();
  proxy->SaveChanges({{1, Testing::SampleLevel(5)}});
  // When the other saves, it may write back only entries it changed itself. If the members missing
  // from the text counted as its change, its old entry for level 1 would wipe out the mark just
  // made.
  other.SetLocalVersion(2, 7, 0);
  other.SaveLocalVersion();
  EXPECT_TRUE(other.CheckLocalChanged(1));
}

TEST_F(LevelFiles, TheListBeginsEmptyWhereItsFolderCannotBeMadeOrListed) {
  Files::DeleteDirectory(LEPathUtility::GetLevelRootPath());
  for (const bool listable : {true, false}) {
    // With listable true, every operation except List fails, so the folder cannot be made. With
    // false, only List fails. Either way the list is empty and one error is reported.
    const Files::FailureHook fails(
        [&](auto operation, auto) { return (operation != FileOperation::List) == listable; });
    EXPECT_THAT(LevelDataProxy().LocalLevelIds(), IsEmpty());
    EXPECT_EQ(TakeErrors().size(), 1u);
  }
}

// The level server hands them out as they stand, having no element table to count with.
TEST_F(LevelFiles, TheSampleLevelsAreWhatTheEditorSaves) {
  for (int32_t id = 1; id <= 5; ++id) {
    const Bytes sample = Testing::SampleLevel(id);
    const LevelPtr stored = FlatBuffersHelp::Deserialize(sample);
    const Bytes saved = LevelMeta::DeserializeFlatbuffers(sample, true)->SerializeToBinary(id);
    // Compared with == inside EXPECT_TRUE so that a failure prints both levels as JSON and not as
    // raw bytes.
    EXPECT_TRUE(sample == saved) << ToJson(*stored) << "\nis saved as\n"
                                 << ToJson(*FlatBuffersHelp::Deserialize(saved));
    for (const IntArray& target : stored->config->targets) EXPECT_GT(target.at(1), 0) << "level " << id;
  }
}

TEST_F(LevelFiles, ALevelWithoutAReadableVersionCountsAsChangedAndTheDamagedFileIsKept) {
  const std::string path = LEPathUtility::GetLocalLevelVersionPath();
  for (const int32_t id : {1, 2}) Testing::InstallSampleLevel(id);
  const auto with = [](std::string_view entry) {
    // Doubled braces are literal ones in a format string. The entry under test comes first,
    // followed by a good entry for level 2.
    return Format(R"({{{0},"2":{{"version":3,"localEditAt":0}}}})", entry);
  };
  // The flag tells whether level 2 keeps its version. One bad entry costs only itself, but text
  // that cannot be read as an object, including an empty file, loses both.
  const std::pair<std::string, bool> cases[] = {
      {with(R"("1":{"version":"3","localEditAt":0})"), true},
      {with(R"("1":{"version":3,"localEdixAt":9})"), true},
      {with(R"("1":7)"), true},
      {with(R"("x":{"version":3,"localEditAt":0})"), true},
      {R"({"1":{"version":3,"localEditAt":0},"2":{"version":3,"localEditAt":0})", false},
      {"[]", false},
      {"", false},
  };
  for (int32_t number = 0; const auto& [text, second_survives] : cases) {
    SCOPED_TRACE(text);
    Files::Write(path, text);
    // The second start reads what the first left behind. It must reach the same result without
    // setting another file aside, because the number in the name goes up by just one for each
    // case.
    for (int32_t start = 0; start < 2; ++start) {
      proxy->OnEditorStart();
      EXPECT_TRUE(proxy->CheckLocalChanged(1));
      EXPECT_EQ(proxy->CheckLocalChanged(2), !second_survives);
    }
    EXPECT_EQ(Files::Read(Format("{0}.damaged-{1}", path, ++number)), text);
  }

  Files::Write(path, "damaged");
  {
    const Files::FailureHook stuck([](auto, std::string_view file) { return Text::Contains(file, ".damaged-"); });
    proxy->OnEditorStart();
    // As the damaged file cannot be set aside, saving has to fail rather than overwrite the only
    // copy.
    EXPECT_THROW(proxy->SaveLocalVersion(), IoError);
    EXPECT_THAT(TakeErrors(), SizeIs(2));
  }
  EXPECT_EQ(Files::Read(path), "damaged");

  Files::Delete(path);
  proxy->OnEditorStart();
  EXPECT_TRUE(proxy->CheckLocalChanged(1));
  EXPECT_FALSE(proxy->CheckLocalChanged(3)) << "it has no file";
}

TEST_F(LevelFiles, TheCheckNamesWhatWouldGoWrongInPlay) {
  for (int32_t id = 1; id <= 5; ++id) {
    EXPECT_THAT(LevelMeta::DeserializeFlatbuffers(Testing::SampleLevel(id), true)->CheckLevel(), IsEmpty()) << id;
  }
  EXPECT_THAT(Level().CheckLevel(), ElementsAre("No spawn point!", "Missing target in config!", "No elements!"));

  const LevelPtr level = LevelMeta::DeserializeFlatbuffers(Testing::SampleLevel(1), true);
  // The gap at 1, 6 passes while 1, 5 above it is filled. Emptying that cell as well brings the
  // element error below.
  level->Set(1, 6, "elements", nullptr, 0);
  EXPECT_THAT(level->CheckLevel(), IsEmpty()) << "below a crate";
  level->Set(1, 5, "elements", nullptr, 0);
  level->Get(1, 0, "spawnPoint", 0)->spawn = 1;
  EXPECT_THAT(level->CheckLevel(), ElementsAre("Wrong spawn index!", "Error element!"));
}

TEST_F(LevelFiles, ToolsFindAndReplaceElementsInThePersistedForm) {
  const LevelPtr level = LevelMeta::DeserializeFlatbuffers(Testing::SampleLevel(3), false);
  EXPECT_THAT(level->GetElementIds(), ElementsAre(9, 15, 19, 23, 46));
  // An entry with weight 0 never drops, so 6 is missing from the ids below while 990067 is among
  // them.
  level->config->spawnConfigs[0]->weights.insert(level->config->spawnConfigs[0]->weights.end(), {{990067, 1}, {6, 0}});
  EXPECT_THAT(level->GetSpawnIds(), ElementsAre(1, 2, 3, 4, 19, 23, 47, 990067));
  EXPECT_TRUE(level->HasElement(46));
  EXPECT_FALSE(level->HasElement(6));
  level->ReplaceItem(19, 24);
  EXPECT_FALSE(level->HasElement(19));
  EXPECT_TRUE(level->HasElementSpawn(24));

  level->config->spawnConfigs.clear();
  // 90000 is no element but refers to the first spawn item, here 47. Once that item is removed the
  // reference leads nowhere: HasElementSpawn answers false, while GetSpawnIds throws.
  level->config->mainDrop = {{90000, 5}};
  EXPECT_THAT(level->GetSpawnIds(), ElementsAre(47));
  EXPECT_TRUE(level->HasElementSpawn(47));
  level->RemoveSpawnItem(0);
  EXPECT_FALSE(level->HasElementSpawn(47));
  EXPECT_THROW(level->GetSpawnIds(), OutOfRangeError);
}

TEST_F(LevelFiles, TheComparerReportsTheFirstDifference) {
  struct Case {
    void (*change)(LevelMeta&);
    const char* report;
  };
  // An empty report means that the levels must count as equal, as they do when only the move count
  // differs. Cells are named row first: At(1, 0) is reported as [0,1].
  const Case cases[] = {
      {[](auto& b) { b.config->move = 1; }, ""},
      {[](auto& b) { b.config->mainDrop.push_back({5, 1}); }, ""},
      {[](auto& b) { b.config->mainDrop.pop_back(); }, "config.mainDrop.size:\n a = 4\n b = 3"},
      {[](auto& b) { b.Page(0).layerData["elements"].At(1, 0) = 0; },
       "layerData.elements.[0,1] > 0:\n a = True\n b = False"},
      {[](auto& b) { b.Items()[0]->hp = 2; }, "layerData.elements.[0,0]:\n a = id=9\n b = id=9hp=2"},
      {[](auto& b) { b.Page(0).layerData["elements"] = Grid<int32_t>(5, 8); },
       "layerData.elements.size:\n a = 9\n b = 5"},
      {[](auto& b) { b.Page(0).otherData["dropExit"][1][0] = 1; },
       "otherData.dropExit.[1]:\n a = 8, 8, 1\n b = 1, 8, 1"},
      {[](auto& b) { b.config->targets[0][1] = 1; }, "config.targets.[0]:\n a = 19, 12\n b = 19, 1"},
      {[](auto& b) { b.config->spawnConfigs[0]->weights.clear(); },
       "config.spawnConfigs[0].weights;.size:\n a = 3\n b = 0"},
      {[](auto& b) { b.config->spawnConfigs[0]->presetQueue->cycles = 2; },
       "config.spawnConfigs[0].presetQueue:\n a = cycles=1, queue=19,23\n b = cycles=2, queue=19,23"},
      {[](auto& b) { b.config->spawnConfigs[0]->stageWeights[0]->weights->clear(); },
       "config.spawnConfigs[0].stageWeights[0]:\n a = startMove=1,endMove=2, weights=[3,4]\n"
       " b = startMove=1,endMove=2, weights="},
      {[](auto& b) { b.config->spawnConfigs[0]->roundSpawns[0]->maxTotal = 0; },
       "config.spawnConfigs[0].roundSpawns[0]:\n"
       " a = item=1, startMove=2, minMove=3, maxMove=4, maxDropPerRound=5, maxTotal=6\n"
       " b = item=1, startMove=2, minMove=3, maxMove=4, maxDropPerRound=5, maxTotal=0"},
      {[](auto& b) { b.config->spawnConfigs[0]->elimSpawns[0]->item = 9; },
       "config.spawnConfigs[0].elimSpawns[0]:\n a = item=1,maxOnBoard=2,maxDropPerRound=3,maxTotal=4\n"
       " b = item=9,maxOnBoard=2,maxDropPerRound=3,maxTotal=4"},
  };
  const LevelPtr a = FlatBuffersHelp::Deserialize(Testing::SampleLevel(3));
  SpawnConfig& spawn = *a->config->spawnConfigs[0];
  spawn.stageWeights = {std::make_shared<StageWeight>(1, 2, MakeList<IntArray>({{3, 4}}))};
  spawn.roundSpawns = {std::make_shared<RoundSpawn>(1, 2, 3, 4, 5, 6)};
  spawn.elimSpawns = {std::make_shared<ElimSpawn>(1, 2, 3, 4)};
  for (const auto& [change, report] : cases) {
    // A fresh deep copy for each case keeps the changes from adding up and from reaching a.
    const LevelPtr b = DeepCopy(*a);
    change(*b);
    const bool same = LevelMetaComparer::Equals(*a, *b);
    // The text belongs to the latest comparison, so it is read before Equals runs again, and only
    // if the levels differed.
    EXPECT_EQ(same ? "" : Text::Replace(LevelMetaComparer::FirstDifferenceOfEquals(), "difference by ", ""), report);
    EXPECT_EQ(LevelMetaComparer::Equals(*a, *b, {"ignore_targets"}), same || Text::Contains(report, "config.targets"));
  }
}

}  // namespace
}  // namespace Match3Editor
