/*
 * Tests two editors at work on the same level files: the fixture's proxy, which runs the commands,
 * and `other`, which saves behind its back. Meanwhile holds back the server's answer, so that the
 * other's work falls between request and reply. What the other saved must stay on disk and count
 * as changed, unless it is the very content that was pushed.
 */
#include "editor/remote/levels/level_sync.h"
#include "tests/editor/remote/remote_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using namespace testing;

// Level 2 is in step with the server.
class TwoEditors : public RemoteTest {
 protected:
  TwoEditors() {
    AddLevel(2, 2);
    proxy->SaveLocalVersion();
    other.InitCurrentLevelId();
  }

  // Has the other editor at work while the server is.
  template <class Command>
  void Meanwhile(std::any body, const std::function<void()>& others_work) {
    // Held before the command starts, as the reply could otherwise arrive before the other editor
    // has done its work.
    tool.Hold();
    EditorBus::Notify<Command>(std::move(body));
    ASSERT_TRUE(StepUntil([&] { return tool.HeldCount() == 1; }));
    others_work();
    tool.Release();
    ASSERT_TRUE(StepUntil([&] { return screen->holds == 0; }));
    TakeErrors();
  }

  LevelDataProxy other;
};

TEST_F(TwoEditors, WhatOneSavesWhileTheOtherWorksOnThatLevelStaysAndIsMarked) {
  const auto save = [&] { other.SaveChanges({{2, Testing::SampleLevel(5)}}); };
  const auto file = std::make_shared<const Bytes>(Testing::SampleLevel(4));
  const std::vector<FetchedLevel> fetched = {{{.id = 2, .version = 2}, file}, {{.id = 1, .version = 2}, file}};
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"comment", [&] { Meanwhile<PushCommentLevelCommand>(LevelComment(2, "new"), save); }},
      {"pull",
       [&] {
         Meanwhile<PullLevelCommand>(2, save);
         EXPECT_THAT(screen->toasts, ElementsAre(StartsWith("Pull of level 2 failed. ")));
       }},
      {"pull of all",
       [&] {
         save();
         Run<PushCommentLevelCommand>(LevelComment(3, "new"));
         Await(StoreFetchedLevels(fetched));
         EXPECT_TRUE(FileOf(1) == *file);
       }},
      {"pull of all that is storing another level",
       [&] {
         // Used here to watch and not to fail: it returns false, so the operations go on. The
         // first one on level 1's file triggers the save of level 2, once.
         const Files::FailureHook watch([&, saved = false](auto, std::string_view path) mutable {
           if (path.ends_with("/1.bytes") && !std::exchange(saved, true)) save();
           return false;
         });
         Await(StoreFetchedLevels(fetched));
       }},
      {"push",
       [&] {
         Meanwhile<PushLevelCommand>(UploadOf(2), save);
         EXPECT_EQ(proxy->GetLevelLocalVersion(2).NewestKnown(), 2) << "the pushed one is nobody else's";
       }},
  };
  for (const auto& [name, work] : cases) {
    SCOPED_TRACE(name);
    AddLevel(2, 2);
    proxy->SaveLocalVersion();
    work();
    EXPECT_TRUE(FileOf(2) == Testing::SampleLevel(5));
    // Starts the editor again, so the mark has to follow from what is on disk.
    proxy->OnEditorStart();
    EXPECT_TRUE(proxy->CheckLocalChanged(2));
  }
}

TEST_F(TwoEditors, APushOfWhatTheOtherHadSavedLeavesNothingToPush) {
  other.SaveChanges({{2, Testing::SampleLevel(5)}});
  Run<PushLevelCommand>(UploadOf(2));
  EXPECT_FALSE(proxy->CheckLocalChanged(2));
  TakeErrors();
}

TEST_F(TwoEditors, ALevelThatTheOtherHasPulledDuringAPushDoesNotPassForThePushedOne) {
  proxy->SetLocalSaveTime(2);
  proxy->SaveLocalVersion();
  Meanwhile<PushLevelCommand>(UploadOf(2), [&] {
    other.RefreshLocalVersion();
    other.SetLocalVersion(2, 1, 0);
    other.SaveLocalVersion();
  });
  // The push made version 2 on the server, while the other recorded version 1. If the push had
  // overwritten that record, {2, 2} would look up to date and the level would not be listed.
  EXPECT_THAT(ReconcileLevelList({{2, 2}}).updates, ElementsAre(2));
}

}  // namespace
}  // namespace Match3Editor
