#include <thread>

#include <gtest/gtest.h>

#include "platform/base/numbers.h"
#include "platform/base/preferences.h"
#include "tests/support/temp_dir.h"

namespace Engine {
namespace {

// Each thread stands for a program: it has a store of its own.
TEST(Preferences, LoseNothingWhenProgramsSaveAtTheSameTime) {
  constexpr int kPrograms = 4, kSaves = 25;
  const Testing::TempDir folder;
  std::vector<std::jthread> programs;
  for (int program = 0; program < kPrograms; ++program) {
    programs.emplace_back([&, program] {
      Preferences store(folder.Path("p"));
      for (int save = 0; save < kSaves; ++save) {
        store.SetInt(ToText(program * kSaves + save), save);
        store.Save();
      }
    });
  }
  programs.clear();
  const Preferences all(folder.Path("p"));
  for (int key = 0; key < kPrograms * kSaves; ++key) EXPECT_EQ(all.GetInt(ToText(key), -1), key % kSaves);
}

}  // namespace
}  // namespace Engine
