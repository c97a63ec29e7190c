/*
 * Repeats a costly cycle of the whole game many times and fails if the heap keeps growing.
 * ExpectFlatMemory runs the round, checks that it logged no errors, and compares the final heap
 * with a mark taken early on. One test restarts the game with work still pending, the other opens
 * and unloads the editor scene.
 */
#include "app/soft_restart/soft_restart_manager.h"
#include "platform/base/format.h"
#include "platform/scene/scene_manager.h"
#include "tests/support/app/app_test.h"
#include "tests/support/heap.h"

namespace Match3 {
namespace {

using namespace Engine;

class LongRunTest : public Testing::AppTest {
 protected:
  // Runs `round` that often, and expects the heap in use to grow by 5% at most after the first tenth.
  void ExpectFlatMemory(int rounds, const std::function<void()>& round) {
    int64_t warm = 0;
    for (int done = 1; done <= rounds && !HasFailure(); ++done) {
      round();
      ASSERT_THAT(TakeErrors(), testing::IsEmpty()) << "in round " << done;
      // The test servers remember their requests, and that growth would be counted as a leak of
      // the game.
      for (const char* host : {"tool", "abTest", "cdn"}) servers.GetHost(host).ForgetRequests();
      // The mark falls at round 50 of 500 and round 5 of 50, when caches have had time to fill.
      // Fewer than 10 rounds would never set it, and the comparison with 0 would fail.
      if (done == rounds / 10) warm = Testing::HeapBytesInUse();
    }
    EXPECT_LE(Testing::HeapBytesInUse(), warm + warm / 20);
    RecordProperty("heap_bytes", Format("{0} to {1}", warm, Testing::HeapBytesInUse()));
  }
};

TEST_F(LongRunTest, FiveHundredSoftRestartsLeaveNothingBehind) {
  StartGame();
  ExpectFlatMemory(500, [&] {
    // The tween, the button, the attached update and the coroutine are all still alive when the
    // restart is asked for. Each callback holds the object and a string of 10,000 characters, so
    // one forgotten per round would add about 4.5 million bytes after the mark.
    RunInGame(R"(
      local object = Engine.SceneObject("Pool")
      local held = { object, string.rep("x", 10000) }
      local function callback() return held end
      Match3.Animation.UTween.LocalMove(object.Transform, 5, 0, 0, 100, callback)
      object:AddComponent(Engine.Button).OnClick:AddListener(callback)
      LumoKit.Bridge.AttachMono(object, { Update = callback })
      object.Transform:StartCoroutine(coroutine.wrap(function()
        coroutine.yield(Engine.WebRequest.Get(Match3.Applet.TestUrl):Send())
        coroutine.yield(Engine.WaitForSeconds(100))
      end))
      LumoKit.Bridge.RequestSoftRestart("BugFix"))");
    FinishRestart();
    EXPECT_EQ(SoftRestartManager::Phase(), SoftRestartPhase::Idle);
    EXPECT_FALSE(log.Contains("waiting callbacks"));
  });
}

TEST_F(LongRunTest, OpeningAndDestroyingTheEditorLeavesNothingBehind) {
  StartGame();
  ExpectFlatMemory(50, [&] {
    RunInGame("LumoKit.Bridge.OnReturnEditor()");
    ASSERT_TRUE(StepUntil([] { return IsShown("EditView"); }));
    StepFrames(3);
    SceneManager::UnloadScene(SceneManager::GetSceneByName("Match3Editor"));
    StepFrames(2);
  });
}

}  // namespace
}  // namespace Match3
