#include <gtest/gtest.h>

#include "fuzz/harness.h"
#include "tests/support/paths.h"

namespace Fuzz {
namespace {

// Keeps the targets working between runs of the fuzzer, and what it once found mended.
TEST(Replay, EveryTargetSurvivesItsSeedsAndItsCorpusWholeAndCutShort) {
  const Harness harness(Testing::SourcePath(""));
  for (const Target& target : Targets()) {
    SCOPED_TRACE(target.name);
    const auto inputs = harness.Inputs(target);
    EXPECT_FALSE(inputs.empty());
    for (const Engine::Bytes& input : inputs) {
      EXPECT_NO_THROW(harness.Run(target, input));
      EXPECT_NO_THROW(harness.Run(target, input.substr(0, input.size() / 2)));
    }
  }
}

}  // namespace
}  // namespace Fuzz
