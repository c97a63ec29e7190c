/*
 * Exercises small building blocks: a state machine, listener groups, singletons, disposable
 * objects, collection walks and a dump of static members for scripts. Where the order of calls
 * matters, callbacks append short marks to one shared trace, and the test compares the whole
 * string, so a missing, repeated or misplaced call shows up.
 */
#include "core/kit/kit_types.h"
#include "core/kit/quasi/collections_ext.h"
#include "core/kit/quasi/disposable.h"
#include "core/kit/quasi/listener_group.h"
#include "core/kit/quasi/singleton.h"
#include "core/kit/utilities/redirect_fsm.h"
#include "tests/support/scene/scene_test.h"

namespace LumoKit::Quasi {
namespace {

using namespace Engine;
using namespace testing;

class BuildingBlocks : public Testing::SceneTest {
 protected:
  BuildingBlocks() : SceneTest({RegisterKitTypes}) {}
  std::string trace;
};

TEST_F(BuildingBlocks, AStateMachineRunsItsHandlersInOrder) {
  using namespace RedirectFSM;
  Controller machine("farmer");
  const StatePtr idle = machine.NewState("idle"), walk = machine.NewState("walk");
  // Made outside the machine and added under a name that differs from its own.
  const StatePtr stranger = machine.AddState(std::make_shared<State>("stranger"), "alias");
  for (const StatePtr& state : {idle, walk}) {
    // One handler serves entering and leaving; the event name, such as "#enter" or "#leave", tells
    // them apart in the trace.
    state->OnEnter = state->OnLeave = [this](const StatePtr& self, std::string_view event, const Args&) {
      trace += Format("{0}{1} ", self->Name(), event);
    };
  }
  machine.OnBeforeEnterNewState = [this](auto&&...) { trace += "( "; };
  machine.OnAfterEnterNewState = [this](auto&&...) { trace += ") "; };
  machine.AddTransition("#start", idle);
  // A transition of the machine itself comes before those of the state. From walk it yields walk,
  // so the second "go" re-enters walk and ignores walk's own way to idle. From idle it yields
  // null, and idle's own transition applies.
  machine.AddTransition("go", [&](const StatePtr& from, auto&&...) { return from == walk ? walk : nullptr; });
  idle->AddTransition("go", walk);
  walk->AddTransition("go", idle);
  walk->AddTransition("stray", stranger);

  // Before Start there is no current state, so the event leads nowhere and runs no handler.
  EXPECT_EQ(machine.Event("go"), nullptr);
  machine.Start();
  machine.Event("go");
  machine.Event("go");
  // Event returns the target, yet neither the trace nor the current state shows a move: walk is
  // the state that receives "#stop".
  EXPECT_EQ(machine.Event("stray"), stranger);
  machine.Stop();
  EXPECT_EQ(trace, "( idle#enter ) idle#leave ( walk#enter ) walk#leave ( walk#enter ) walk#stop ");
  EXPECT_EQ(machine.State(), walk);
  EXPECT_THROW(machine.NewState("idle"), ArgumentError);
  EXPECT_THROW(idle->AddTransition("go", idle), ArgumentError);
}

TEST_F(BuildingBlocks, ListenerGroupsShareIdsAndRemoveTheFirstMatch) {
  ListenerGroup<int> group, other;
  const Engine::Action<int> twice = [this](int) { trace += "a"; };
  EXPECT_EQ(group.AddListener(twice), 1);
  // Ids are counted across groups, so the first listener of other gets 2. A null listener is
  // accepted and does nothing when invoked.
  EXPECT_EQ(other.AddListener(nullptr), 2);
  group.AddListener([&](int id) {
    trace += "b";
    group.RemoveListener(id);
  });
  group.AddListener(twice);
  // Removes the listener with id 1. The equal one with id 4 stays.
  group.RemoveListener(twice);
  // The argument 3 is the id of the "b" listener, which removes itself with it. The first call
  // gives "ba", other adds nothing, and the last call adds "a".
  for (auto* invoked : {&group, &other, &group}) invoked->Invoke(3);
  EXPECT_EQ(trace, "baa");
}

TEST_F(BuildingBlocks, ASingletonNeedsAHiddenConstructor) {
  struct Open {};
  class Hidden {
    friend Singleton<Hidden>;
    Hidden() = default;
  };
  EXPECT_THAT(Singleton<Hidden>::Instance(), AllOf(NotNull(), Singleton<Hidden>::Instance()));
  // A public constructor would allow further instances, so the result is null and an error is
  // logged.
  EXPECT_EQ(Singleton<Open>::Instance(), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("单例创建失败")));
}

TEST_F(BuildingBlocks, DisposalHappensOnceAndFinalisationSkipsTheManagedPart) {
  struct Resource : Disposable {
    explicit Resource(std::string& trace) : trace(trace) {}
    void DisposeManagedObjects() override { trace += "m"; }
    void DisposeUnmanagedObjects() override { trace += "u"; }
    std::string& trace;
  };
  {
    // Dispose on the first object gives "mu" and its repetition nothing. At the end of the scope
    // the forgotten object adds "u", since finalisation leaves managed objects alone.
    Finalized<Resource> disposed(trace), forgotten(trace);
    disposed.Dispose();
    disposed.Dispose();
  }
  EXPECT_EQ(std::exchange(trace, ""), "muu");

  struct Native : UnmanagedObject {
    explicit Native(std::string& trace) : trace(trace) {}
    using UnmanagedObject::Dispose;
    void Dispose(bool manual) override { trace += manual ? "d" : "f"; }
    std::string& trace;
  };
  auto disposed = std::make_unique<Finalized<Native>>(trace), forgotten = std::make_unique<Finalized<Native>>(trace);
  UnmanagedObject::SafeDispose(disposed);
  forgotten = nullptr;
  EXPECT_EQ(trace, "df");
}

TEST_F(BuildingBlocks, WalksSurviveChangesAndRangesAreChecked) {
  using namespace CollectionsExt;
  std::list<int> linked{1, 2, 3};
  ForEachNode(linked, [&](auto node) {
    // Erasing invalidates the current iterator, so the walk must not need it after the callback.
    if (*node != 2) linked.erase(node);
  });
  EXPECT_THAT(linked, ElementsAre(2));
  EXPECT_EQ(CollectionsExt::Find(linked, [](int value) { return value == 2; }), linked.begin());

  std::vector<int> growing{1};
  // The values 1 and 2 each append their successor, and the walk reaches those too. As push_back
  // may reallocate, the walk cannot rest on iterators.
  ForEach(growing, [&](int value) {
    if (value < 3) growing.push_back(value + 1);
  });
  EXPECT_THAT(SubArray(growing, 1, 2), ElementsAre(2, 3));
  // In 32 bits 1 + 0xFFFFFFFF wraps to 0, so a check of the bare sum would let this range pass.
  EXPECT_THROW(SubArray(growing, 1, 0xFFFFFFFF), ArgumentError);
  EXPECT_THROW(SubArray(growing, -1, 1), ArgumentError);
}

TEST_F(BuildingBlocks, ADumpListsTheDescribedMembers) {
  EXPECT_EQ(RunLua("return LumoKit.Quasi.ReflectionExt.DumpStaticMembers(LumoKit.Quasi.PlatformInfo)").AsString(),
            "Dump PlatformInfo {\n\tIsEditor: False\n\tPlatform: 4\n\tPlatformName: Android\n}\n");
}

}  // namespace
}  // namespace LumoKit::Quasi
