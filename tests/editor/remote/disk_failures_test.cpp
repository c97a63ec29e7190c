/*
 * Makes the disk fail at each file operation of a save, copy, pull or push, one after another, and
 * then starts the editor again to see what was left behind. FailEachOperation does this for all
 * the tests: it resets the levels, prepares the case, runs the work under a failure hook,
 * restarts, and tests the rule in IsWhatItsEntrySays for each local level. Each test supplies the
 * preparation, the work and a check of its own. The rule at stake is that a version entry must not
 * claim the server's content for a file that holds something else.
 */
#include "editor/model/level/level_repository.h"
#include "editor/model/tables/tables.h"
#include "editor/remote/levels/level_sync.h"
#include "formats/level/server.h"
#include "tests/editor/remote/remote_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;

// Levels 1 to 3 are in step with the server, which has an older version of level 1 too. Levels 4 and 5 are not here.
class DiskFailures : public RemoteTest {
 protected:
  // This becomes the latest version of level 1, so version 1 is now the old one, and it holds
  // SampleLevel(1).
  DiskFailures() { level_server.Add({.Id = 1, .Data = Formats::ToByteList(Testing::SampleLevel(5))}); }

  // Fails each file operation of `work` in turn: first that one alone, and then all from it on, which leaves the disk
  // as a kill would. `work` answers whether the designer was told of success. `check` sees the editor started anew.
  void FailEachOperation(const std::function<void()>& prepare, const std::function<bool()>& work,
                         const std::function<void(bool succeeded)>& check) {
    for (const bool killed : {false, true}) {
      // The loop ends after the first pass in which nothing failed. Work with 5 operations fails
      // in passes 1 to 5, and pass 6 runs undisturbed and still goes through the checks.
      for (int32_t nth = 1, failures = 1; failures > 0; ++nth) {
        SCOPED_TRACE(Format("operation {0}, killed: {1}", nth, killed));
        Reset();
        prepare();
        bool succeeded = false;
        {
          // Operations outside the editor's folder are neither counted nor failed. With nth = 3
          // the third counted operation fails, and when killed is set the fourth and later ones
          // fail too.
          const Files::FailureHook hook([&, seen = 0](FileOperation, std::string_view path) mutable {
            return path.starts_with(LEPathUtility::GetEditorRootPath()) && (++seen == nth || (killed && seen > nth));
          });
          // If the work throws, succeeded keeps the value false.
          CatchAndLog([&] { succeeded = work(); });
          failures = hook.Failures();
        }
        // A pass without failures must report success, and nth > 1 proves that the hook saw at
        // least one operation.
        EXPECT_TRUE(failures > 0 || (succeeded && nth > 1));
        TakeErrors();
        // Drops everything held in memory, so what follows judges the files alone. The hook is
        // gone by now, and the disk works again.
        Restart();
        for (const int32_t id : proxy->LocalLevelIds()) EXPECT_TRUE(IsWhatItsEntrySays(id)) << id;
        check(succeeded);
      }
    }
  }

  // An entry is truthful in three cases: it is marked as changed, its version is behind the
  // server's so the level will be fetched, or the file equals the server's latest. A level unknown
  // to the server therefore needs the mark.
  bool IsWhatItsEntrySays(int32_t id) const {
    const int32_t version = proxy->GetLevelLocalVersion(id).version;
    const auto latest = level_server.Find(id);
    const bool will_be_fetched = latest && version < static_cast<int32_t>(latest->Version);
    return proxy->CheckLocalChanged(id) || will_be_fetched || (latest && FileOf(id) == Formats::ViewOf(latest->Data));
  }

  void Reset() {
    Files::DeleteDirectory(LEPathUtility::GetEditorRootPath() + "/text");
    proxy->LocalLevelVersion.clear();
    for (const int32_t id : {1, 2, 3}) {
      const auto latest = level_server.Find(id);
      Files::Write(LEPathUtility::GetBinaryLevelPath(id), Formats::ViewOf(latest->Data), {.durable = false});
      proxy->SetLocalVersion(id, static_cast<int32_t>(latest->Version), 0);
    }
    // Restart reads the entries from disk, so they have to be saved first.
    proxy->SaveLocalVersion();
    Restart();
    // Heard searches all notes, so one left from an earlier pass would pass for a success of this
    // one.
    screen->notes.clear();
  }

  void Restart() {
    EditorBus::RemoveProxy("LevelDataProxy");
    EditorBus::RegisterProxy(proxy = std::make_shared<LevelDataProxy>());
    proxy->OnEditorStart();
  }

  void PaintLevel2() {
    proxy->LoadLevel(2);
    proxy->SetPaintElement(Tables::GetItemDefaultProperty(15));
    proxy->OnPaintOne({3, 3, 0});
  }
  bool Heard(std::string_view name) const { return std::ranges::count(screen->notes, name, &Notification::Name) > 0; }
};

TEST_F(DiskFailures, ASaveStoresItsMarkAndItsLevelOrFailsAndKeepsTheEdits) {
  const auto save = [&] {
    CatchAndLog([&] { proxy->SaveLevel(); });
    // Either the mark is set and no edits are pending, or the save failed, the mark is absent and
    // the edits are still there to be saved again.
    EXPECT_EQ(proxy->CheckLocalChanged(2), !proxy->HasChange());
    return !proxy->HasChange();
  };
  FailEachOperation([&] { PaintLevel2(); }, save,
                    [&](bool succeeded) { EXPECT_EQ(FileOf(2) != Testing::SampleLevel(2), succeeded); });
}

TEST_F(DiskFailures, NewLevelsCopiesAndAToolsWorkNeverPassForTheServers) {
  const auto write = [&] {
    proxy->CreateLevel(4);
    proxy->CopyLevel(4, 1);
    // Levels 2 and 3 get the content of level 4 in one go, so a failure can fall between the two.
    proxy->SaveChanges({{2, FileOf(4)}, {3, FileOf(4)}});
    return true;
  };
  FailEachOperation([] {}, write,
                    [&](bool succeeded) {
                      EXPECT_TRUE(!succeeded || FileOf(3) == FileOf(4));
                      // Once a file for level 4 exists, the server's level of that number must not
                      // be offered as new, since taking it would overwrite local work.
                      EXPECT_THAT(ReconcileLevelList({{4, 1}}).new_levels,
                                  SizeIs(LEPathUtility::IsBinaryLevelFileExist(4) ? 0 : 1));
                    });
}

TEST_F(DiskFailures, APullOfAnOldVersionOrOverChangesLeavesNoFalseEntry) {
  const auto pull = [&] {
    Run<PullLevelCommand>(2);
    // The old version of level 1 is pulled only if the pull of level 2 was announced as done, so
    // success here means both.
    return Heard(Notifications::LevelSyncDone) && Await(ETServer::GetLevelSync(1, 1));
  };
  FailEachOperation([&] { PaintLevel2(), proxy->SaveLevel(); }, pull,
                    [&](bool succeeded) {
                      EXPECT_EQ(FileOf(1) == Testing::SampleLevel(1), succeeded);
                      // Level 2 had local changes before the pull. It ends up either with the
                      // server's content or still marked.
                      EXPECT_TRUE(FileOf(2) == Testing::SampleLevel(2) || proxy->CheckLocalChanged(2));
                    });
}

TEST_F(DiskFailures, APullOfManyIsTakenUpAgainWithoutConflicts) {
  std::vector<FetchedLevel> levels;
  for (const int32_t id : {3, 4, 5}) {
    levels.push_back({{.id = id, .version = 1}, std::make_shared<const Bytes>(Testing::SampleLevel(id))});
  }
  // Makes level 3 outdated, with other content and version 0, so the pull contains one update and
  // the new levels 4 and 5.
  const auto outdate = [&] {
    LevelRepository::SaveBinary(3, Testing::SampleLevel(1));
    proxy->SetLocalVersion(3, 0, 0);
    proxy->SaveLocalVersion();
  };
  const auto pull = [&] {
    screen->toasts.clear();
    Await(StoreFetchedLevels(levels));
    return screen->toasts == std::vector<std::string>{"Update level 3,4,5."};
  };
  FailEachOperation(outdate, pull, [&](bool succeeded) {
    const ListDifference left = ReconcileLevelList({levels.begin(), levels.end()});
    // What an interrupted pull leaves over may be an update or a new level, but not a conflict, so
    // repeating the pull finishes it.
    EXPECT_THAT(left.conflicts, IsEmpty());
    EXPECT_TRUE(!succeeded || (left.updates.empty() && left.new_levels.empty()));
  });
}

TEST_F(DiskFailures, APushKeepsTheMarkUnlessTheServerHasTheLevel) {
  const auto push = [&] {
    Run<PushLevelCommand>(UploadOf(2));
    // Exactly one of the two notices must be heard, whatever fails.
    EXPECT_NE(Heard(Notifications::LevelSyncDone), Heard(Notifications::LevelPushFailed));
    return Heard(Notifications::LevelSyncDone);
  };
  FailEachOperation(
      [&] { PaintLevel2(), proxy->SaveLevel(); }, push,
      [&](bool succeeded) {
        // After a failure the mark must remain, so that the level still counts as unpushed.
        EXPECT_TRUE(succeeded ? FileOf(2) == Formats::ViewOf(level_server.Find(2)->Data) : proxy->CheckLocalChanged(2));
      });
}

}  // namespace
}  // namespace Match3Editor
