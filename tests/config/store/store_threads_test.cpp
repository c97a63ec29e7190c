/*
 * Puts the store under several threads at once, with lazy loads, updates, merges and Clear running
 * beside queries. OnAllThreadsAtOnce starts the threads together and returns when they have
 * finished, so what follows it sees the final state. The checks rest on counts and row contents
 * that a half-made change would break.
 */
#include <atomic>
#include <latch>
#include <thread>

#include "tests/config/store/store_fixture.h"

namespace gen::conf::conf_loader {
namespace {

constexpr int kThreads = 4;

template <class Work>
void OnAllThreadsAtOnce(Work work) {
  // Declared before the threads, so it outlives them: the vector is destroyed first and joins them
  // as it goes.
  std::latch start(kThreads);
  std::vector<std::jthread> threads;
  for (int i = 0; i < kThreads; ++i) {
    threads.emplace_back([&, i] {
      start.arrive_and_wait();
      work(i);
    });
  }
}

using Threads = StoreFixture;

TEST_F(Threads, ThatAskAtOnceShareOneLazyLoad) {
  std::string many_icons;
  // Each five-byte row is a length of 3 and the key k; 2000 of them make the load last longer, so
  // the other threads can arrive during it.
  for (int i = 0; i < 2000; ++i) many_icons += "\x0a\x03\x1a\x01k";
  Provide("TeamIconConf", many_icons);
  OnAllThreadsAtOnce([](int) { EXPECT_EQ(Data::GetCountTeamIconSlice(), 2000); });
  EXPECT_THAT(asked_, ElementsAre("TeamIconConf"));
}

TEST_F(Threads, NeverSeeHalfAnUpdate) {
  constexpr int kVersions = 200;
  std::atomic<bool> done = false;
  const auto publish = [](int version) {
    Update([&](UpdateContext& context) {
      const std::string name = std::to_string(version);
      LoadLayers(context, LayerFile(Layers({1, 2}, name)));
      TeamIconVisitor::Untyped().Load(context, EncodeTable("TeamIconConf", "TeamIconSlice { key: '" + name + "' }"));
    });
  };
  // Gives the readers rows to find, and a number to parse, before the first update of the race.
  publish(0);

  OnAllThreadsAtOnce([&](int thread) {
    if (thread == 0) {
      for (int version = 1; version <= kVersions; ++version) publish(version);
      done = true;
    }
    // Whichever table is read second is at least as new as the one read first.
    int newest = 0;
    // If the layers came from version 7, the icons may be from 7 or later but not from 6, and the
    // same holds for the next round.
    const auto saw = [&](const std::string& version) {
      EXPECT_LE(std::exchange(newest, std::stoi(version)), std::stoi(version));
    };
    while (!done) {
      // Both rows are taken from one held result, since two separate queries could fall on either
      // side of an update.
      const auto layers = Data::GetLayerMap();
      EXPECT_EQ(layers.At(0)->name(), layers.At(1)->name());
      saw(layers.At(0)->name());
      saw(Data::GetTeamIconByIndex(0)->key());
    }
    EXPECT_EQ(Data::GetLayer(1)->name(), std::to_string(kVersions));
  });
}

TEST_F(Threads, LoadLazilyBesideUpdatesThatDropTheTable) {
  Provide("TeamIconConf", TwoIcons());
  OnAllThreadsAtOnce([](int thread) {
    for (int i = 0; i < 200; ++i) {
      if (thread == 0) {
        Update([](UpdateContext& context) {
          // An emptied table counts as not loaded, unlike after Clear, so the next query asks the
          // provider again and must find 2 rows, not 0.
          ConfManager::UpdatingFromCtx(context)->ChangeTable(TableId::TeamIcon, [](Table& table) { table = {}; });
        });
      }
      EXPECT_EQ(Data::GetCountTeamIconSlice(), 2);
    }
  });
}

TEST_F(Threads, LoseNoMergeAndReadWholeTablesBesideClear) {
  const std::string icons = TwoIcons();
  OnAllThreadsAtOnce([&](int) {
    for (int i = 0; i < 50; ++i) Data::Loaders().at("TeamIconConf")(icons);
  });
  // Makes 4 * 50 * 2 = 400 rows; a merge that overwrote another's result would leave fewer.
  EXPECT_EQ(Data::GetCountTeamIconSlice(), kThreads * 50 * 2);

  OnAllThreadsAtOnce([&](int thread) {
    for (int i = 0; i < 50; ++i) {
      if (thread == 0) Data::Clear();
      if (thread == 1) Data::Loaders().at("TeamIconConf")(icons);
      // Whole files add an a and a b, so even positions hold a. Seeing half a merge or half a
      // Clear could break that pattern.
      Data::RangeTeamIconSlice([](int32_t index, const auto& row) { EXPECT_EQ(row.key(), index % 2 ? "b" : "a"); });
    }
  });
}

TEST_F(Threads, GiveUpOnAnUpdateThatHoldsTheLockAndGetItWhenThatFails) {
  const auto update = [] { Update([](UpdateContext& context) { LoadLayers(context, LayerFile(Layers({1}))); }); };
  EXPECT_THROW(Update([&](UpdateContext&) {
                 // The second update has to come from another thread, and is joined here so that
                 // it gives up while the first still holds the lock.
                 std::jthread([&] { EXPECT_THROW(update(), Engine::TimeoutError); }).join();
                 throw Engine::FormatError("failed");
               }),
               Engine::FormatError);
  // The failed update has published nothing, and there is no provider to load from.
  EXPECT_EQ(Data::GetCountLayerMap(), 0);

  // This succeeds just if the exception released the lock; an error thrown in this thread would
  // end the program.
  std::jthread(update).join();
  EXPECT_EQ(Data::GetCountLayerMap(), 1);
}

}  // namespace
}  // namespace gen::conf::conf_loader
