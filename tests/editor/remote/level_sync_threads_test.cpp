/*
 * Stores a pull of 50 levels in the background while the test thread steps frames, stops the pull,
 * or waits for it. Failure hooks with latches hold or observe the storing at a known file, which
 * makes the timing repeatable. Afterwards the proxy reads its entries from disk again, and
 * reconciling shows which levels would be fetched once more.
 */
#include <latch>

#include "editor/remote/levels/level_sync.h"
#include "tests/editor/remote/remote_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;

class LargePull : public RemoteTest {
 protected:
  LargePull() {
    const auto file = std::make_shared<const Bytes>(Testing::SampleLevel(1));
    for (int32_t id = 1; id <= 50; ++id) levels.push_back({{.id = id, .version = 7}, file});
  }

  ListDifference Reconcile() const { return ReconcileLevelList({levels.begin(), levels.end()}); }

  std::vector<FetchedLevel> levels;
};

TEST_F(LargePull, FramesGoOnAndShowProgressAndNoVersionIsRecordedBeforeTheDiskHasItsFile) {
  std::latch seen(1);
  const Files::FailureHook slow_disk([&](FileOperation operation, std::string_view path) {
    // Holds the storing at level 21, so the progress text stays at 20 until the test has seen it.
    if (path.ends_with("/21.bytes")) seen.wait();
    // Fails the write on the level folder itself, not on a file in it. No version may then be
    // recorded, so all 50 levels remain updates.
    return operation == FileOperation::Write && path == LEPathUtility::GetLevelRootPath();
  });
  const Task<> pull = StoreFetchedLevels(levels);
  EXPECT_TRUE(StepUntil([&] { return screen->waiting_text == "Storing levels: 20 of 50"; }));
  EXPECT_EQ(screen->holds, 1);
  // Has to come before the wait for the pull, which could not finish otherwise.
  seen.count_down();
  Await(pull);

  EXPECT_THAT(screen->toasts, ElementsAre(StartsWith("Not all levels could be stored: ")));
  EXPECT_THAT(TakeErrors(), SizeIs(1));
  proxy->OnEditorStart();
  EXPECT_THAT(Reconcile().updates, SizeIs(50));
}

TEST_F(LargePull, OneThatIsDroppedHalfWayIsFetchedAgainWithoutConflicts) {
  std::latch begun(1);
  const Files::FailureHook watch([&](FileOperation operation, std::string_view path) {
    if (operation == FileOperation::Move && path.ends_with("/2.bytes")) begun.count_down();
    return false;
  });
  const Task<> pull = StoreFetchedLevels(levels);
  ASSERT_TRUE(pull.IsRunning());
  // Guarantees that storing has reached level 2 before the pull is stopped.
  begun.wait();
  pull.Stop();
  EXPECT_EQ(screen->holds, 0);
  proxy->OnEditorStart();
  proxy->LoadLocalLevelIds();
  EXPECT_THAT(Reconcile().updates, Contains(1));
  EXPECT_THAT(Reconcile().conflicts, IsEmpty());
}

TEST_F(LargePull, ASetIsReadSideBySideAndKeepsItsOrder) {
  Run<PullSelectedLevelsCommand>(std::string("5,4,3,2,1"));
  const auto& fetched = screen->notes.at(0).Body<std::vector<FetchedLevel>>();
  ASSERT_THAT(fetched, SizeIs(5));
  // The ids were asked for in descending order, so level 5 is at index 0 and level 1 at index 4.
  for (int32_t id = 1; id <= 5; ++id) EXPECT_EQ(*fetched[5 - id].file, Testing::SampleLevel(id));
}

}  // namespace
}  // namespace Match3Editor
