/*
 * Exercises the tools that work on many levels at once: reconciling a server list, writing
 * reports, replacing elements, resaving, adding moves and importing levels from elsewhere. Most
 * tests write levels straight through the repository, refresh the proxy's list of ids, run one
 * tool, and read the result back from disk with Stored or Report. Besides the result itself they
 * look at the mark for local changes, which decides whether a level still has to be pushed.
 */
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/tables/tables.h"
#include "editor/remote/levels/foreign_levels.h"
#include "editor/remote/levels/level_maintenance.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/remote/levels/level_reports.h"
#include "editor/remote/levels/level_sync.h"
#include "tests/editor/remote/remote_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;
using enum LevelItemStatus;

class LevelTools : public RemoteTest {
 protected:
  static LevelPtr Stored(int32_t id) { return FlatBuffersHelp::Deserialize(FileOf(id)); }

  std::vector<std::string> Report(LevelReport report, const std::string& file, std::optional<int32_t> item = {}) {
    Await(WriteLevelReport(report, item));
    const std::string path = LEPathUtility::GetEditorRootPath() + "/" + file;
    EXPECT_THAT(screen->toasts.back(), EndsWith(" done. \n" + path));
    EXPECT_THAT(Files::Read(path), StartsWith("\xEF\xBB\xBF"));
    // ReadText leaves off the byte order mark that the raw read above has just shown, so the first
    // line can be compared as plain text.
    return Text::Lines(Files::ReadText(path));
  }
};

TEST_F(LevelTools, APulledListIsSortedIntoConflictsNewLevelsAndUpdatesAndMergedIntoRows) {
  for (const int32_t id : {10, 9, 3, 4, 5, 6, 8}) AddLevel(id, 1);
  for (const int32_t id : {3, 4, 9}) proxy->SetLocalSaveTime(id);
  proxy->DeleteLocalVersion(8);
  // Levels 3 and 4 are marked as changed and level 8 has a file but no entry, so all three are
  // conflicts. Level 5 is unmarked and behind, version 1 against 2, and level 7 has no file. Level
  // 6 has the same version on both sides and merely takes over the author.
  const ListDifference difference =
      ReconcileLevelList({{3, 1}, {4, 2}, {5, 2}, {.id = 6, .version = 1, .author = "bob"}, {7, 1}, {8, 1}});
  EXPECT_THAT(difference.conflicts, ElementsAre(3, 4, 8));
  EXPECT_THAT(difference.updates, ElementsAre(5));
  EXPECT_THAT(difference.new_levels, ElementsAre(7));
  EXPECT_EQ(proxy->GetLevelLocalVersion(6).author, "bob");

  LevelRepo::MergeRemoteLevelList();
  std::vector<std::pair<int32_t, LevelItemStatus>> rows;
  for (const auto& row : LevelRepo::LocalVersionList()) rows.emplace_back(row.Id, row.Status);
  // Level 9 is marked and not on the server's list, which makes it NEW, while the unmarked level
  // 10 counts as unchanged. Level 7 has no row because it is not stored here.
  EXPECT_THAT(rows, ElementsAre(Pair(3, LOCAL_NEWWER), Pair(4, REMOTE_NEWWER), Pair(5, REMOTE_NEWWER),
                                Pair(6, NO_CHANGE), Pair(8, LOCAL_NEWWER), Pair(9, NEW), Pair(10, NO_CHANGE)));
}

TEST_F(LevelTools, WhenAFetchedLevelCannotBeWrittenEachMarkStillMatchesItsFile) {
  for (const int32_t id : {1, 2}) {
    AddLevel(id, 1);
    proxy->SetLocalSaveTime(id);
  }
  const auto fetched = std::make_shared<const Bytes>(Testing::SampleLevel(3));
  // Only the file of level 2 fails. Level 1 must still get version 4, and level 2 must keep its
  // mark.
  const Files::FailureHook full([](FileOperation, std::string_view path) { return path.ends_with("/2.bytes"); });
  Await(StoreFetchedLevels({{{.id = 1, .version = 4}, fetched}, {{.id = 2, .version = 4}, fetched}}));
  EXPECT_THAT(screen->toasts, ElementsAre(StartsWith("Not all levels could be stored: ")));
  EXPECT_THAT(TakeErrors(), SizeIs(1));
  proxy->InitCurrentLevelId();
  EXPECT_EQ(proxy->GetLevelLocalVersion(1).version, 4);
  EXPECT_TRUE(proxy->CheckLocalChanged(2));
}

TEST_F(LevelTools, ReportsGoByIdAndPastACorruptLevel) {
  for (const int32_t id : {12, 3}) AddLevel(id, 1);
  LevelRepository::SaveBinary(7, "not a level");
  const LevelPtr odd = Stored(12);
  // Target 101 appears twice with another target between, so the report for 101 must list both, 25
  // and 2, and leave out target 1.
  odd->config->targets = {{101, 25, 3}, {1, 5}, {101, 2}};
  // No table entry belongs to this id, so the reports have to print the bare number instead of a
  // name.
  odd->Items().back()->id = 4242;
  LevelRepository::SaveBinary(12, odd);
  // Level 7 was written past the proxy, which learns of it only by reading the folder again.
  proxy->LoadLocalLevelIds();
  const auto name = [](int32_t id) { return Tables::GetItem(id) ? Tables::GetItem(id)->Comment : ""; };

  const std::string board = "Blue+Yellow+Green+Red+Random color+Crate";
  EXPECT_THAT(Report(LevelReport::LogElements, "elements.csv"),
              ElementsAre("3\t20\t" + board, StartsWith("7\t"), AllOf(StartsWith("12\t"), HasSubstr("element 4242"))));
  EXPECT_THAT(Report(LevelReport::LogAll, "log_all.csv"),
              ElementsAre("LevelName,步数,元素,目标元素,出生元素", StartsWith("3,20,\"[(1)" + name(1) + "]+"),
                          StartsWith("7,"), HasSubstr("+[(4242)]\",\"[(101)")));
  EXPECT_THAT(
      Report(LevelReport::LogLevelHasTarget101, "log_target_has_101.csv"),
      ElementsAre(StartsWith("7,"), "LevelName,目标元素", Format("12,\"[(101){0}*25]+[(101){0}*2]\"", name(101))));
  EXPECT_THAT(Report(LevelReport::LogLevelNo2, "log_level_no2.csv"), ElementsAre(StartsWith("7,")));
  EXPECT_THAT(Report(LevelReport::LogLevelHasItemid, "log_Level_has_15.csv", 15).at(0),
              EndsWith(Format("+(4)[{0}]", name(4))));
  EXPECT_EQ(screen->holds, 0);
}

TEST_F(LevelTools, TheColourIsReplacedOnlyInsideItsRange) {
  // Stores a level in which colour 2 has been replaced by 5, with a clean version entry. The list
  // is merged afterwards so that the tool finds a row for the level.
  const auto add_with_colour_5 = [&](int32_t id) {
    const LevelPtr level = FlatBuffersHelp::Deserialize(Testing::SampleLevel(1));
    level->ReplaceItem(2, 5);
    LevelRepository::SaveBinary(id, level);
    proxy->SetLocalVersion(id, 1, 0);
    proxy->LoadLocalLevelIds();
    LevelRepo::MergeRemoteLevelList();
  };
  for (const int32_t id : {1990, 2300, 2150}) {
    add_with_colour_5(id);
    LevelMaintenance::ZMgrToolModify();
    // Inside the range 5 is turned back into 2 and the level is marked as changed. Levels 1990 and
    // 2300 lie outside and keep both their colour and their clean entry.
    EXPECT_EQ(Stored(id)->HasElement(2), id == 2150) << id;
    EXPECT_EQ(proxy->CheckLocalChanged(id), id == 2150) << id;
  }
  LevelMaintenance::LogElementsNoContains(1, 99999, 2);
  EXPECT_TRUE(log.Contains("NO contain 2: 1990,2300"));
}

TEST_F(LevelTools, ResavingRepairsOnlyAWrongCountOfCrates) {
  for (const int32_t id : {1, 2}) {
    const LevelPtr level = FlatBuffersHelp::Deserialize(
        LevelMeta::DeserializeFlatbuffers(Testing::SampleLevel(1), true)->SerializeToBinary(id));
    // Both levels get the impossible count 99, but on different targets. The count for target 15
    // is computed anew from the board, while the one for target 29 is left as it is and the level
    // stays unmarked.
    level->config->targets = {{id == 1 ? 15 : 29, 99, 1}};
    LevelRepository::SaveBinary(id, level);
    proxy->SetLocalVersion(id, 1, 0);
  }
  proxy->LoadLocalLevelIds();
  LevelRepo::MergeRemoteLevelList();
  LevelMaintenance::ZMgrToolReSaveLevels();
  EXPECT_THAT(Stored(1)->config->targets, ElementsAre(ElementsAre(15, AllOf(Gt(0), Lt(99)), 1)));
  EXPECT_TRUE(proxy->CheckLocalChanged(1) && log.Contains("Lv[1] - difference by config.targets.[0]"));
  EXPECT_TRUE(!proxy->CheckLocalChanged(2) && log.Contains("2 False"));
}

TEST_F(LevelTools, MovesAreAddedOnlyFromASoundFile) {
  AddLevel(1, 1);
  // The tool looks for the snapShot folder three levels above the content directory, which is the
  // home folder here.
  Device::Settings().content_directory = home.Path() + "/a/b/content";
  home.Write("snapShot/AddStep.json", "[[1, 1, 5], [1]]");
  EXPECT_THROW(LevelMaintenance::ZMgrToolAddStep(), FormatError);
  // The first row is valid and the second names a level that does not exist. The whole file must
  // be refused before anything is written, which the 20 moves of level 1 confirm further down.
  home.Write("snapShot/AddStep.json", "[[1, 1, 5], [404, 1, 5]]");
  EXPECT_THROW(LevelMaintenance::ZMgrToolAddStep(), FileNotFoundError);
  // The rows build on each other: level 1 with 20 moves gives level 8 with 25, and level 8 then
  // gives level 9 with 25 + 1 = 26.
  home.Write("snapShot/AddStep.json", "[[1, 8, 5], [8, 9, 1]]");
  int32_t version_saves = 0;
  // The hook fails nothing and only counts how often the version file is moved into place. Two
  // rows must lead to a single save.
  const Files::FailureHook count([&](FileOperation operation, std::string_view path) {
    version_saves += operation == FileOperation::Move && path.ends_with("local_version.json");
    return false;
  });
  LevelMaintenance::ZMgrToolAddStep();
  EXPECT_EQ(version_saves, 1);
  EXPECT_EQ(Stored(1)->config->move, 20);
  EXPECT_EQ(Stored(8)->config->move, 25);
  EXPECT_THAT(proxy->LocalLevelIds(), Contains(8));
  EXPECT_EQ(Files::Read(home.Path() + "/snapShot/result.json"), "[[1,8,20,25],[8,9,25,26]]");
}

TEST_F(LevelTools, AnImportSucceedsOnlyWhenALevelHasBeenImported) {
  proxy->CreateLevel(70);
  const LevelPtr before = proxy->LevelMeta();
  Files::Write(files.PathOf("m3/qn-level/8.json"), "<html>");
  for (const std::string id : {"8", "951", "../ql-level/2", "2"}) {
    // Runs before each import, so it shows that the failed ones before it have left the open level
    // untouched.
    EXPECT_EQ(proxy->LevelMeta(), before);
    const auto import = std::make_shared<ViewOperations::ImportForeignLevelOperation>();
    Await(import->Import(id));
    EXPECT_EQ(import->IsSuccess(), id == "2") << id;
    EXPECT_EQ(import->Error().empty(), id == "2") << id;
  }
  EXPECT_EQ(proxy->LevelMeta()->config->move, 25);
}

TEST_F(LevelTools, ConvertedLevelsKeepTheirComputedTargets) {
  const std::string json = LevelMeta::DeserializeFlatbuffers(Testing::SampleLevel(1), true)->SerializeToJson(1);
  home.Write("ql2m3/m3/1.json", json);
  Files::Write(files.PathOf("m3/ql-level/950.json"), json);
  // The end is exclusive: 950 and 951 are requested, 952 is not.
  Await(PullForeignStep(950, 952));
  EXPECT_THAT(screen->toasts, ElementsAre("Get QL Lv.950 success", "Get QL Lv.951 failure - 404"));
  ConvForeignToPrepare(1, 2);
  // This range includes level 2, which was not prepared. The call must throw before it writes
  // anything, so 2001 does not exist afterwards although its source was ready.
  EXPECT_THROW(ConvForeignToEditor(1, 3), FileNotFoundError);
  EXPECT_FALSE(LEPathUtility::IsBinaryLevelFileExist(2001));
  ConvForeignToEditor(1, 2);
  EXPECT_EQ(Files::Read(home.Path() + "/quillet_levels/ql_950.bytes"), FileOf(2001));
  // The count of target 15 is computed from the board, so it must still be above zero after the
  // conversion.
  EXPECT_THAT(Stored(2001)->config->targets.at(0), ElementsAre(15, Gt(0), 1));
}

}  // namespace
}  // namespace Match3Editor
