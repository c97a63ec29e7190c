/*
 * Tests coroutine tasks that run on the scene's frames: when they resume, who stops them, where
 * their errors go and when their locals are released. Tasks start running as soon as they are
 * called and go on during later steps, so a test starts them, steps a known number of frames and
 * compares counters or traces. Several tests watch a ScopeExit inside a coroutine, which fires
 * when the coroutine's locals are dropped.
 */
#include <thread>

#include "platform/scene/main_thread.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Worker : Component {
  // Counts the step made by the call itself too, so it stands at 1 before the first frame.
  Task<> Count(bool* cleaned_up = nullptr) {
    const ScopeExit clean_up([&] {
      if (cleaned_up) *cleaned_up = true;
    });
    for (;;) {
      ++steps;
      co_await NextFrame();
    }
  }
  Task<> DestroySelf() {
    co_await NextFrame();
    DestroyImmediate(GetObject());
    // The running step still goes on to its next wait after its owner was destroyed. Only there
    // does the task end.
    ++steps;
    co_await NextFrame();
    ADD_FAILURE() << "resumed without its owner";
  }
  int steps = 0;
};

Task<int> After(float seconds, int result) {
  co_await Seconds(seconds);
  if (result < 0) throw ArgumentError("negative");
  co_return result;
}

Task<> Tick(int* ticks) {
  // Counts frames that were waited for: 0 after the call and 1 after the first frame.
  for (;; ++*ticks) co_await NextFrame();
}

using TaskTest = Testing::SceneTest;

TEST_F(TaskTest, RunsAtOnceAndResumesWhenItsWaitsAreOver) {
  std::vector<int> frames;
  // Takes a pointer and captures nothing, because the lambda itself is gone when the coroutine
  // resumes.
  [](std::vector<int>* at) -> Task<> {
    at->push_back(Time::FrameCount());
    co_await EndOfFrame();
    at->push_back(Time::FrameCount());
    at->push_back(co_await After(0.3f, 0) + Time::FrameCount());
    Time::SetTimeScale(0);
    co_await RealSeconds(0.2f);
    at->push_back(Time::FrameCount());
    co_await Until([] { return Time::FrameCount() >= 9; });
    at->push_back(Time::FrameCount());
  }(&frames);
  StepFrames(10, 0.1f);
  // At 0.1 seconds a frame, 0.3 seconds lead from frame 1 to 4. The real 0.2 seconds lead on to 6
  // although the time scale is 0 by then.
  EXPECT_THAT(frames, ElementsAre(0, 1, 4, 6, 9));
}

TEST_F(TaskTest, ACoroutineStopsOnDeactivationButAPlainTaskOnlyOnDestruction) {
  const auto tied = Make<Worker>();
  const auto plain = Make<Worker>();
  bool cleaned_up = false;
  tied->StartCoroutine(tied->Count());
  plain->Count(&cleaned_up);

  // Disabling the component does not stop its coroutine, so both workers count on. Deactivating
  // the object does.
  tied->SetEnabled(false);
  Step();
  tied->GetObject().SetActive(false);
  plain->GetObject().SetActive(false);
  Step();
  EXPECT_EQ(tied->steps, 2);
  EXPECT_EQ(plain->steps, 3);

  Destroy(plain);
  tied->DestroySelf();
  Step();
  EXPECT_TRUE(cleaned_up);
  // A task that was still alive would now reach the failure in DestroySelf.
  Step();
}

TEST_F(TaskTest, StoppingReachesAChildAwaitedInPlaceButNotASharedOne) {
  int owned = 0, shared = 0;
  const Task<> first = [](int* ticks) -> Task<> { co_await Tick(ticks); }(&owned);
  // This Tick is handed in as a task others could hold too, so stopping the waiter leaves it
  // running. The one above exists only inside its waiter and stops with it.
  const Task<> second = [](Task<> other) -> Task<> { co_await other; }(Tick(&shared));
  first.Stop();
  second.Stop();
  StepFrames(2);
  EXPECT_EQ(owned, 0);
  EXPECT_EQ(shared, 2);
}

TEST_F(TaskTest, AnErrorGoesToTheWaiterOrElseToTheLog) {
  const auto all = WhenAll(std::vector{After(0.2f, 1), After(0.1f, -1)});
  const auto caught = [](Task<std::vector<int>> task) -> Task<bool> {
    try {
      co_await task;
    } catch (const ArgumentError&) {
      co_return true;
    }
    co_return false;
  }(all);
  StepFrames(3, 0.1f);
  EXPECT_TRUE(caught.Result());
  // The waiter caught the error, so it must not be logged as well.
  EXPECT_THAT(TakeErrors(), ElementsAre());

  const auto unheard = After(0, -1);
  Step();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("negative")));
}

TEST_F(TaskTest, TheFirstOutcomeOfASourceCountsAndAnAbandonedOneDropsItsWaiters) {
  const auto wait = [](Task<int> answer) -> Task<int> { co_return co_await answer; };
  std::optional<CompletionSource<int>> answered(std::in_place), abandoned(std::in_place);
  const auto first = wait(answered->GetTask());
  const auto second = wait(abandoned->GetTask());
  EXPECT_TRUE(answered->SetResult(1));
  EXPECT_FALSE(answered->SetResult(2));
  // Its task can get no result any more, so whoever waits for it is stopped.
  abandoned.reset();
  EXPECT_EQ(first.Result(), 1);
  EXPECT_EQ(second.State()->Status(), TaskStatus::Stopped);
}

TEST_F(TaskTest, ATaskThatIsStoppedFromInsideItsStepKeepsItsLocalsUntilTheStepWaits) {
  struct Work {
    static Task<> Inner(Work* work, const std::string* text) {
      co_await NextFrame();
      work->outer.Stop();
      // The text lives in Outer, which has just been stopped. It must stay readable until this
      // step reaches its next wait.
      work->trace += *text;
      co_await NextFrame();
      work->trace += " resumed";
    }
    static Task<> Middle(Work* work, const std::string* text) { co_await Inner(work, text); }
    static Task<> Outer(Work* work) {
      const std::string text = "read";
      const ScopeExit end([work] { work->trace += " dropped"; });
      co_await Middle(work, &text);
    }
    TaskHandle outer;
    std::string trace;
  } work;
  work.outer = Work::Outer(&work);
  StepFrames(3);
  EXPECT_EQ(work.trace, "read dropped");
}

TEST_F(TaskTest, AnOwnerThatATasksCleanUpDestroysLosesItsOwnTasksInThatFrame) {
  const auto guard = [](SceneObject& owner, Ref<SceneObject> next, std::string* names) -> Task<> {
    const ScopeExit end([&] {
      *names += owner.Name();
      DestroyImmediate(next);
    });
    co_await Seconds(100);
  };
  const auto first = SceneObject::Create("a"), second = SceneObject::Create("b");
  std::string names;
  guard(*first, second, &names);
  // Destroying a runs the first task's clean-up, which destroys b. The second task must then end
  // in the same frame, which gives "ab" after one step.
  guard(*second, nullptr, &names);
  Destroy(first);
  Step();
  EXPECT_EQ(names, "ab");
}

TEST_F(TaskTest, APostFromAnotherThreadRunsInTheNextFrame) {
  std::thread::id ran_on;
  // The handle is fetched on the test's thread, and the join makes sure that the post is queued
  // before the step.
  std::thread([main = MainThread(), &ran_on] { main.Post([&] { ran_on = std::this_thread::get_id(); }); }).join();
  Step();
  EXPECT_EQ(ran_on, std::this_thread::get_id());
}

}  // namespace
}  // namespace Engine
