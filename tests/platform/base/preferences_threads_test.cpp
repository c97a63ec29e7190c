/*
 * Checks that several stores on one path do not overwrite each other's work when they write at
 * once. The first test has threads save separate keys and then looks for each of them; the second
 * has threads raise one shared counter, where a single lost update shows in the total.
 */
#include <thread>

#include <gtest/gtest.h>

#include "platform/base/json.h"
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
  // Destroying a jthread joins it, so the saves are finished before the store below reads the
  // file.
  programs.clear();
  const Preferences all(folder.Path("p"));
  // Program 2 at save 3 wrote key 53, and 53 % 25 = 3. The fallback of -1 is never a saved value,
  // so it marks a lost key.
  for (int key = 0; key < kPrograms * kSaves; ++key) EXPECT_EQ(all.GetInt(ToText(key), -1), key % kSaves);
}

TEST(StoredJson, AChangeBuildsOnWhatAnotherProgramHasJustStored) {
  constexpr int kPrograms = 4, kChanges = 25;
  const Testing::TempDir folder;
  const auto count = [&](int changes) {
    StoredJson file(folder.Path("p"));
    Json document = Json::object();
    for (int change = 0; change < changes; ++change) {
      // The callback has to work on the stored document, not on this thread's older copy, or two
      // threads could both write the same count.
      file.Change(document, [](Json& stored) { stored["count"] = stored.value("count", 0) + 1; });
    }
    return document["count"];
  };
  std::vector<std::jthread> programs;
  for (int program = 0; program < kPrograms; ++program) programs.emplace_back(count, kChanges);
  programs.clear();
  EXPECT_EQ(count(1), kPrograms * kChanges + 1);
}

}  // namespace
}  // namespace Engine
