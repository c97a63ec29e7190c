/*
 * Checks how timeline nodes start, step, end and are skipped, alone, in containers and in a
 * system. Probe nodes write each stage into a shared text, so one string comparison covers both
 * the calls and their order. Most tests hand a node to the system and count the updates until it
 * is empty; others step a node directly or drive the system from Lua.
 */
#include "animation/timeline/timeline_types.h"
#include "animation/timeline/tl_container.h"
#include "animation/timeline/tl_leaves.h"
#include "animation/timeline/tl_system.h"
#include "platform/reflect/convert.h"
#include "tests/support/scene/scene_test.h"

namespace Timeline {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

// Writes its life into a text: "a+" for Init, "a" for a step, "a-" for Free and "a!" for Free after a skip.
class Probe final : public TlLifeNode {
 public:
  Probe(std::string& life, std::string name, int steps) : life_(life), name_(std::move(name)), steps_(steps) {}

 private:
  void Init() override { life_ += name_ + "+ "; }
  // Ends itself in the step that brings the count to zero, so 1 means a single step. Tests use 9
  // for a node that has to be ended from outside.
  void Vary(float) override {
    life_ += name_ + " ";
    if (--steps_ == 0) Stop();
  }
  void Free() override { life_ += name_ + (IsSkip() ? "! " : "- "); }

  std::string& life_;
  std::string name_;
  int steps_;
};

class TimelineTest : public Testing::SceneTest {
 protected:
  TimelineTest() : SceneTest({RegisterTimelineTypes}) {}

  // Each probe keeps a reference to life, which is therefore declared before the system and
  // outlives it.
  TlNodePtr Node(std::string name, int steps) { return std::make_shared<Probe>(life, std::move(name), steps); }
  template <class Container, class... Args>
  static TlNodePtr Of(std::vector<TlNodePtr> children, Args... arguments) {
    const auto container = std::make_shared<Container>(arguments...);
    for (const TlNodePtr& child : children) container->Add(child);
    return container;
  }
  // How many updates it takes the node to leave the system.
  int Run(TlNodePtr node, float delta = 0.25f) {
    int updates = 0;
    // Waits for the whole system to be empty, so it must be empty at the start. The limit of 100
    // keeps a node that never ends from hanging the test.
    for (system->Add(std::move(node)); !system->IsEmpty() && updates < 100; ++updates) system->Update(delta);
    return updates;
  }
  // A number tween that reports to this Lua function.
  TlNodePtr Calling(const std::string& function) {
    // The tween lasts a second, so the function is called in each update until then, not just
    // once.
    return std::make_shared<TlNumberTween>(FromValue<Action<float>>(RunLua("return " + function)), 0, 1, 1);
  }

  std::string life;
  std::shared_ptr<TlSystem> system = TlSystem::Create();
};

TEST_F(TimelineTest, NumberTweenReportsBeforeAddingItsDelta) {
  std::vector<float> values;
  const auto note = [&](float value) { values.push_back(value); };
  // One second in steps of 0.25 takes five updates, not four, since the value is reported first: 0
  // comes in the first update and 10 in the fifth.
  EXPECT_EQ(Run(std::make_shared<TlNumberTween>(note, 0, 10, 1)), 5);
  EXPECT_THAT(std::exchange(values, {}), ElementsAre(0, 2.5f, 5, 7.5f, 10));
  Run(std::make_shared<TlNumberTween>(note, 0, 1024, 0.25f, EasingMethods::InExpo));
  // The exponential easing starts at 2^-10 rather than 0, and 1024 / 1024 is 1.
  EXPECT_THAT(values, ElementsAre(1, 1024));
}

TEST_F(TimelineTest, InstantChildrenRunAndLeaveInOneUpdate) {
  // The null child is left out, and each node starts in the same update in which the one before it
  // ends.
  EXPECT_EQ(Run(Of<TlSequence>({Node("a", 1), nullptr, Node("b", 1), Node("c", 1)})), 1);
  EXPECT_EQ(life, "a+ a a- b+ b b- c+ c c- ");
}

TEST_F(TimelineTest, DelayEndsAtItsTimeAndTheWrapperStartsAfterIt) {
  EXPECT_EQ(Run(std::make_shared<TlDelay>(0.5f)), 2);
  // Two updates for the delay and a third for the node.
  EXPECT_EQ(Run(std::make_shared<TlDelayWrap>(0.5f, Node("a", 1))), 3);
}

TEST_F(TimelineTest, ParallelEndsByItsRule) {
  // Rule 0 waits for all children, -1 for the first to end, and 2 for two of them. Whatever still
  // runs then is ended as well.
  for (const auto& [rule, updates] : {std::pair{0, 3}, {-1, 1}, {2, 2}}) {
    const TlNodePtr longest = Node("c", 3);
    EXPECT_EQ(Run(Of<TlParallel>({Node("a", 1), Node("b", 2), longest}, rule)), updates) << rule;
    EXPECT_TRUE(longest->IsOver());
  }
  // Waiting for two children when there is only one is refused.
  EXPECT_THROW(Run(Of<TlParallel>({Node("a", 1)}, 2)), OutOfRangeError);
}

TEST_F(TimelineTest, SkippingStartsEveryChildAndEndsTheContainerInItsNextStep) {
  const Ref<SceneObject> lamp = SceneObject::Create();
  const TlNodePtr sequence = Of<TlSequence>(
      {Node("a", 9), std::make_shared<TlDelayWrap>(5, Node("b", 9)), std::make_shared<TlActive>(false, lamp)});
  sequence->Skip();
  // Skipping gives each child its start and one step before the marked Free, so that its effect
  // still happens. The delay of 5 is not waited for.
  EXPECT_EQ(life, "a+ a a! b+ b b! ");
  EXPECT_FALSE(lamp->ActiveSelf() || sequence->IsOver());
  EXPECT_EQ(Run(sequence), 1);
  EXPECT_THROW(TlActive(true, lamp->GetTransform()), InvalidCastError);
}

TEST_F(TimelineTest, AWrapperEndsOneStepAfterItsNode) {
  struct Wrapper : TlWrapNode {
    using TlWrapNode::_node;
    void Init() override { _node = std::make_shared<TlDelay>(0.5f); }
  };
  // The delay ends in the second update, and the wrapper notices it in the third.
  EXPECT_EQ(Run(std::make_shared<Wrapper>()), 3);
  Wrapper skipped;
  skipped.Step(0);
  // Step has already created the inner node, and the skip passes through to it. Unlike a
  // container, the wrapper is over at once.
  skipped.Skip();
  EXPECT_TRUE(skipped.IsOver() && skipped._node->IsSkip());
}

TEST_F(TimelineTest, ADecoratorOutlivesItsNodesAndStopsTheLast) {
  TlDecorator decorator;
  for (const TlNodePtr& node : {Node("a", 1), Node("b", 9)}) {
    decorator.Set(node);
    decorator.Step(1);
    // For a this step finds its node already over, which does no harm, while b simply goes on.
    decorator.Step(1);
  }
  EXPECT_FALSE(decorator.IsOver());
  decorator.Stop();
  EXPECT_EQ(life, "a+ a a- b+ b b b- ");
}

TEST_F(TimelineTest, AOnceNodeCallsOnceAndAtAnEarlyStopOnlyIfItMust) {
  struct Counter : TlOnceNode {
    Counter(bool manual_stop, bool must_call) : TlOnceNode(manual_stop, must_call) {}
    void Call() override { ++calls; }
    int calls = 0;
  };
  for (const bool flag : {false, true}) {
    // The first flag keeps a node alive after its call until it is stopped; the second makes a
    // stop before the first step still call.
    Counter stepped(flag, true), stopped(false, flag);
    stepped.Step(1);
    stepped.Step(1);
    EXPECT_EQ(stepped.IsOver(), !flag);
    stepped.Stop();
    stopped.Stop();
    EXPECT_EQ(stepped.calls, 1);
    EXPECT_EQ(stopped.calls, flag);
  }
}

TEST_F(TimelineTest, AListIsSwitchedHoweverItsNodeEnds) {
  const std::vector<Ref<SceneObject>> lamps{SceneObject::Create(), SceneObject::Create()};
  EXPECT_EQ(Run(std::make_shared<TlActiveList>(false, lamps)), 1);
  EXPECT_FALSE(lamps[0]->ActiveSelf() || lamps[1]->ActiveSelf());
  DestroyImmediate(lamps[0]);
  // Stopped without ever being stepped, the list is switched all the same, and the destroyed lamp
  // is passed over.
  TlActiveList(true, lamps).Stop();
  EXPECT_TRUE(lamps[1]->ActiveSelf());
}

TEST_F(TimelineTest, AFailingNodeIsOverAndTheRestGoOn) {
  const TlNodePtr broken = system->Add(Calling("function() error('broken node') end"));
  system->Add(Node("a", 1));
  // The error leaves Update, so the node behind the broken one is not reached in this update and
  // starts in the next.
  EXPECT_THAT(LuaErrorOf("Timeline.TlSystem.DefaultSystem:Update(0.1)"), HasSubstr("broken node"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken node"))) << "it fails again when it is stopped";
  EXPECT_TRUE(broken->IsOver());
  EXPECT_EQ(life, "");
  system->Update(0.1f);
  EXPECT_TRUE(system->IsEmpty());
  EXPECT_EQ(life, "a+ a a- ");
}

TEST_F(TimelineTest, AStepMayDeleteAddAndClear) {
  const TlNodePtr first = system->Add(Node("a", 9));
  system->Add(std::make_shared<TlNumberTween>([&](float) { system->Del(first); }, 0, 1, 0));
  system->Add(std::make_shared<TlNumberTween>([&](float) { system->Add(Node("c", 9)); }, 0, 1, 0));
  system->Add(Node("b", 9));
  system->Update(0.1f);
  // Del drops a node without calling its Free, so no "a-" appears. A node added during the update
  // still gets its first step in it.
  EXPECT_EQ(std::exchange(life, ""), "a+ a b+ b c+ c ");

  system->Add(Calling("function() Timeline.TlSystem.DefaultSystem:Clear() end"));
  system->Add(Node("d", 9));
  system->Update(0.1f);
  // Clear frees the nodes from last to first. It also reaches d, which has not been started and so
  // shows "d-" without "d+".
  EXPECT_EQ(life, "b c d- c- b- ");
  EXPECT_TRUE(system->IsEmpty());
}

TEST_F(TimelineTest, ScriptsRunNodesInScopesOnTheFirstSystem) {
  // The second system made here does not replace the default one: the scope's nodes still run on
  // the fixture's system.
  const auto run = FromValue<Action<TlNodePtr>>(RunLua(R"(
    Timeline.TlSystem()
    scope = Timeline.TlScope()
    return function(node) scope:RunTimeline(node) end)"));
  run(Node("a", 9));
  system->Update(0.1f);
  // Disposing the scope frees its running node, hence the "a-" below, and leaves the scope empty.
  EXPECT_EQ(RunLua("local busy = not scope:IsEmpty() scope:Dispose() return busy and scope:IsEmpty()"), Value(true));
  EXPECT_EQ(life, "a+ a a- ");
  EXPECT_THAT(LuaErrorOf("scope:RunTimeline(nil)"), HasSubstr("node"));
}

}  // namespace
}  // namespace Timeline
