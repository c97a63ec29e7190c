/*
 * Checks which lines pass the log's filter, what a hook may do while it is being called, and that
 * lines from several threads all arrive. LogCapture collects the lines that the tests compare.
 */
#include <thread>

#include <gmock/gmock.h>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

using testing::ElementsAre;

TEST(Log, TheFilterLetsGraverLinesAndExceptionsThrough) {
  const Testing::LogCapture log;
  Log::SetFilter(LogType::Assert);
  Log::Info("info");
  Log::Warning("warning");
  Log::Assert("assert");
  Log::Error("error");
  EXPECT_FALSE(CatchAndLog([] { throw IoError("disk"); }));
  EXPECT_THAT(log.Lines(), ElementsAre("assert", "error", "IoError: disk"));
}

TEST(Log, AHookMayLogRaiseAndRemoveItself) {
  int calls = 0;
  Log::HookId id = 0;
  // The hook captures id by reference because its value is known only once AddHook has returned.
  // It runs once: its own line starts no second call and is not captured, and its exception does
  // not reach the caller of Info.
  id = Log::AddHook([&](LogType, std::string_view) {
    Log::RemoveHook(id);
    Log::Info("from the hook");
    ++calls;
    throw IoError("from the hook");
  });
  const Testing::LogCapture log;
  Log::Info("one");
  Log::Info("two");
  EXPECT_EQ(calls, 1);
  EXPECT_THAT(log.Lines(), ElementsAre("one", "two"));
}

TEST(Log, LosesNoLineWhileThreadsChangeHooks) {
  const Testing::LogCapture log;
  std::vector<std::jthread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([] {
      for (int line = 0; line < 200; ++line) {
        int calls = 0;
        const auto id = Log::AddHook([&](LogType, std::string_view) { ++calls; });
        Log::Info("line");
        Log::RemoveHook(id);
        // Lines from the other threads may reach this hook too, so the count can exceed 1.
        EXPECT_GT(calls, 0);
      }
    });
  }
  // Destroying a jthread joins it, so the 4 × 200 lines are complete before they are counted.
  threads.clear();
  EXPECT_EQ(log.Lines().size(), 800u);
}

}  // namespace
}  // namespace Engine
