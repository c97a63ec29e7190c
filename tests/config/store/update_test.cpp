/*
 * Runs configuration updates and checks the order of their callbacks, table loads and external
 * loaders, and what readers see at each point. Loaders and callbacks report to one step log that
 * notes the current layer count, so the change from 0 to 1 marks the moment of publication. The
 * remaining tests compare snapshots and table contents to cover updates that fail, are nested,
 * race with lazy loading or reuse their context.
 */
#include "tests/config/store/store_fixture.h"

namespace gen::conf::conf_loader {
namespace {

// Records every step of an update with the number of layers that a reader sees at that moment.
class Updates : public StoreFixture {
 protected:
  struct Loader : IExternalLoader {
    Loader(Updates& test, std::string name) : test(test), name(std::move(name)) {}
    void Lock() override { test.Step("lock " + name); }
    void LoadLockLess() override { test.Step("load " + name); }
    void Unlock() override { test.Step("unlock " + name); }

    Updates& test;
    std::string name;
  };

  // The entry is written before the throw, so a failing step still appears in steps_. While
  // failing_step_ is empty nothing throws, as no step has an empty name.
  void Step(const std::string& name) {
    steps_ += name + ":" + std::to_string(Data::GetCountLayerMap()) + ", ";
    if (name == failing_step_) throw Engine::Error(name);
  }

  void RunObservedUpdate() {
    // The returned callback accepts any arguments, so one factory serves hooks of different
    // signatures.
    const auto step = [this](const char* name) { return [=, this](auto&&...) { Step(name); }; };
    ConfManager::InstallBeforeCurrentAtomicUpdated(step("before"));
    ConfManager::ReferenceUpdate().insert_or_assign("test", step("references"));
    ConfManager::RegisterSortValuesUpdater("test", step("sort"));
    ConfManager::InstallAfterCurrentAtomicUpdated(step("after"));
    const auto a = std::make_shared<Loader>(*this, "a");
    // Registered before "a" but expected to be locked after it, so the order of registration does
    // not decide.
    ConfManager::AddExternalLoader("b", std::make_shared<Loader>(*this, "b"));
    ConfManager::AddExternalLoader("a", a);
    // The same loader under a second name: although the update asks for both names, the expected
    // steps lock, load and unlock it once. The name "unknown" has no loader and is skipped.
    ConfManager::AddExternalLoader("also a", a);
    Update([](UpdateContext& context) { LoadLayers(context, LayerFile(Layers({1}))); },
           {"a", "unknown", "also a", "b"});
  }

  std::string steps_;
  std::string failing_step_;
};

TEST_F(Updates, PublishWhileTheExternalLoadersAreLocked) {
  RunObservedUpdate();
  // Both locks are taken while readers still see 0 layers. After publication each loader is loaded
  // and unlocked before the next one loads, and sorting waits until no lock is held.
  EXPECT_EQ(
      steps_,
      "before:0, references:0, lock a:0, lock b:0, load a:1, unlock a:1, load b:1, unlock b:1, sort:1, after:1, ");
}

TEST_F(Updates, StopAtAFailureAndLeaveNoLoaderLocked) {
  // A loader whose own Lock throws is not unlocked, but those locked before it are. When "load a"
  // or "unlock a" throws, "b" is unlocked without having been loaded.
  const std::pair<const char*, const char*> cases[] = {
      {"references", "before:0, references:0, "},
      {"lock b", "lock a:0, lock b:0, unlock a:0, "},
      {"load a", "lock b:0, load a:1, unlock a:1, unlock b:1, "},
      {"unlock a", "load a:1, unlock a:1, unlock b:1, "},
      {"sort", "unlock b:1, sort:1, "},
  };
  for (const auto& [step, last_steps] : cases) {
    failing_step_ = step;
    EXPECT_THAT([&] { RunObservedUpdate(); }, ThrowsMessage<Engine::Error>(step));
    // steps_ keeps growing from case to case, hence the comparison of its end.
    EXPECT_THAT(steps_, testing::EndsWith(last_steps));
  }
}

TEST_F(Updates, ThatFailLeaveTheSnapshotAndLazyLoadingIntact) {
  Provide("LayerConf", LayerFile(Layers({1})));
  const Snapshot before = ConfManager::GetCurrent();
  EXPECT_THROW(Update([](UpdateContext& context) {
                 // This load succeeds, so the update fails when its context already holds layer 2.
                 LoadLayers(context, LayerFile(Layers({2})));
                 LoadLayers(context, "\x0a\x7f");
               }),
               Engine::FormatError);
  UpdateContext context;
  EXPECT_THROW(ConfManager::LockUpdate(context, [](UpdateContext&) -> Engine::List<std::string> { return nullptr; }),
               Engine::NullReferenceError);
  // A value of a foreign type under this key makes the cast of the context's entry fail.
  context.insert_or_assign("config-updating", 7);
  EXPECT_THROW(ConfManager::LockUpdate(context, [](UpdateContext&) { return Names(); }), Engine::InvalidCastError);

  EXPECT_EQ(ConfManager::GetCurrent(), before);
  // LayerConf has not been read before this line. Key 1 therefore comes from the provider, and the
  // layer 2 of the failed update is gone.
  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(1));
}

TEST_F(Updates, DoNotLoseATableThatWasLoadedLazilyMeanwhile) {
  Provide("TeamIconConf", TwoIcons());
  // The read inside the running update loads the table lazily. The publication that follows must
  // carry those 2 icons over.
  Update([](UpdateContext&) { EXPECT_EQ(Data::GetCountTeamIconSlice(), 2); });
  EXPECT_EQ(Data::GetCountTeamIconSlice(), 2);
}

TEST_F(Updates, WinOverALazyLoadThatTheyOvertake) {
  // The lazy loader publishes "new" itself before it returns "old", so the reader has to drop the
  // text it was waiting for.
  Data::LazyLoaderSetter().at("LayerConf")([](const std::string&) {
    Update([](UpdateContext& context) { LoadLayers(context, LayerFile(Layers({1}, "new"))); });
    return std::optional(LayerFile(Layers({1}, "old")));
  });
  EXPECT_EQ(Data::GetLayer(1)->name(), "new");
}

TEST_F(Updates, LeaveTheOldSnapshotAsItWasUnlessTheirContextIsReused) {
  const auto load = [](std::vector<int> ids) {
    return [=](UpdateContext& context) {
      ConfManager::Adapter().Loaders().at("LayerConf")(context, "", LayerFile(Layers(ids)));
      return Names({"unknown"});
    };
  };
  const Snapshot first = ConfManager::GetCurrent();
  UpdateContext context;
  // The null result goes with a successful update here: the current snapshot is the one stored in
  // the context.
  EXPECT_EQ(ConfManager::Adapter().LockUpdate(context, load({1})), nullptr);
  const Snapshot second = ConfManager::GetCurrent();
  EXPECT_EQ(ConfManager::UpdatingFromCtx(context), second);
  EXPECT_EQ(first->GetTable(TableId::Layer)->rows.foundation->Count(), 0);

  // A second update with the same context changes the published snapshot in place. The pointer
  // stays equal to second while the keys go from 1 to 2, replaced and not merged.
  ConfManager::LockUpdate(context, load({2}));
  EXPECT_EQ(ConfManager::GetCurrent(), second);
  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(2));
}

TEST_F(Updates, OverwriteAnUpdateNestedInThem) {
  // The inner update is visible at once, but the outer one then publishes its own state without
  // layer 1, which brings the count back to 0.
  Update([](UpdateContext&) {
    Update([](UpdateContext& inner) { LoadLayers(inner, LayerFile(Layers({1}))); });
    EXPECT_EQ(Data::GetCountLayerMap(), 1);
  });
  EXPECT_EQ(Data::GetCountLayerMap(), 0);
}

}  // namespace
}  // namespace gen::conf::conf_loader
