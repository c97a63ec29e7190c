/*
 * Tests the order in which a component's callbacks arrive and what scripts may do to the scene
 * from inside them, along with scene loading, time scaling, reparenting and allocation. Each
 * Tracer writes its callbacks as "name.callback" into a Trace kept by the world, and a test
 * compares that list after stepping the frame by hand. A test can also hang a reaction on one of
 * these entries to throw or destroy objects at exactly that moment.
 */
#include "platform/scene/application.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/time.h"
#include "tests/support/allocation_counter.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Trace {
  std::vector<std::string> calls;
  std::function<void(const std::string& call, Component& component)> react;
};

class Tracer : public Component {
  void Note(const char* callback) {
    Trace& trace = World::Get<Trace>();
    const std::string call = Name() + "." + callback;
    trace.calls.push_back(call);
    // The call is recorded before the reaction runs, because the reaction may throw or destroy
    // this component. Nothing here touches the component afterwards.
    if (trace.react) trace.react(call, *this);
  }
  void OnCreate() override { Note("create"); }
  void OnEnable() override { Note("enable"); }
  void Start() override { Note("start"); }
  void FixedUpdate() override { Note("fixed"); }
  void Update() override { Note("update"); }
  void LateUpdate() override { Note("late"); }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override { Note("destroy"); }
  void OnApplicationPause(bool) override { Note("pause"); }
};

class LifecycleTest : public Testing::SceneTest {
 protected:
  // Takes the list and leaves an empty one, so each check sees only what happened since the one
  // before.
  static std::vector<std::string> Calls() { return std::exchange(World::Get<Trace>().calls, {}); }
  static void On(std::string call, std::function<void(Component&)> action) {
    // Captures copies, since both parameters are gone when the reaction runs. A second On replaces
    // the first.
    World::Get<Trace>().react = [=](const std::string& made, Component& component) {
      if (made == call) action(component);
    };
  }
};

TEST_F(LifecycleTest, CallbacksComeInTheirOrder) {
  const auto a = Make<Tracer>("a");
  EXPECT_THAT(Calls(), ElementsAre("a.create", "a.enable"));
  Step(0.04f);
  // Start precedes the first fixed update, and 0.04 seconds make room for two of those.
  EXPECT_THAT(Calls(), ElementsAre("a.start", "a.fixed", "a.fixed", "a.update", "a.late"));
  Application::SetPaused(true);
  Destroy(a->GetObject());
  // Destroy only marks the object. It still gets its update in the next frame and goes at the end
  // of it.
  EXPECT_TRUE(a);
  Step(0);
  EXPECT_THAT(Calls(), ElementsAre("a.pause", "a.update", "a.late", "a.disable", "a.destroy"));
  EXPECT_THROW(a->Name(), NullReferenceError);
}

TEST_F(LifecycleTest, CreationWaitsForTheFirstActivationAndTogglingUpdatesOnce) {
  const auto root = SceneObject::Create("root");
  root->SetActive(false);
  const auto a = Make<Tracer>("a", root->GetTransform());
  const auto b = Make<Tracer>("b", root->GetTransform());
  // It was never active, so it gets neither a create nor a destroy.
  DestroyImmediate(Make<Tracer>("never", root->GetTransform()));
  b->SetEnabled(false);
  EXPECT_THAT(Calls(), IsEmpty());

  root->SetActive(true);
  a->SetEnabled(false);
  a->SetEnabled(true);
  Step(0);
  // b is created with its object but not enabled, as it is switched off itself. Switching a off
  // and on before its first frame gives it one start and one update.
  EXPECT_THAT(Calls(), ElementsAre("a.create", "a.enable", "b.create", "a.disable", "a.enable", "a.start", "a.update",
                                   "a.late"));
}

TEST_F(LifecycleTest, AnErrorInACallbackIsLoggedAndTheFrameGoesOn) {
  Make<Tracer>("a");
  Make<Tracer>("b");
  On("a.update", [](Component&) { throw ArgumentError("broken"); });
  Step(0);
  EXPECT_THAT(Calls(), testing::IsSupersetOf({"b.update", "a.late"}));
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("broken")));
}

TEST_F(LifecycleTest, AnyCallbackMayDestroyItsWholeTree) {
  for (const char* call : {"b.create", "b.enable", "b.start", "b.update", "b.disable", "b.destroy"}) {
    const auto a = Make<Tracer>("a");
    // Made inactive first, so that b's creation falls inside the activation below, when the
    // reaction is already in place.
    a->GetObject().SetActive(false);
    const auto b = Make<Tracer>("b", a->GetTransform());
    On(call, [](Component& component) { DestroyImmediate(component.GetTransform().Root().GetObject()); });
    a->GetObject().SetActive(true);
    Step(0);
    // Nothing has disabled b yet when the reaction waits for its disable or destroy. This starts
    // the destruction, and the reaction then destroys the root in the middle of it.
    if (b) DestroyImmediate(b->GetObject());
    Step(0);

    const auto calls = Calls();
    EXPECT_FALSE(a) << call;
    EXPECT_EQ(std::ranges::count(calls, "a.destroy"), 1) << call;
    EXPECT_EQ(std::ranges::count(calls, "b.destroy"), 1) << call;
    // An enable must be paired with a disable even if the tree goes in between. Destroyed in its
    // create, b has neither.
    EXPECT_EQ(std::ranges::count(calls, "b.enable"), std::ranges::count(calls, "b.disable")) << call;
  }
}

TEST_F(LifecycleTest, ASingleLoadSparesPersistentObjectsAndABadFileChangesNothing) {
  AddContent("scenes/next.scene.json", R"({"objects": [{"name": "new"}]})");
  AddContent("scenes/bad.scene.json", R"({"objects": [{"name": "half"}, {"Nonsense": {}}]})");
  const auto kept = SceneObject::Create("kept");
  const auto gone = SceneObject::Create("gone");
  kept->MakePersistent();

  EXPECT_THROW(SceneManager::LoadScene("bad"), FormatError);
  // The first object of the bad file is valid, yet it must not remain: only kept and gone are
  // there.
  EXPECT_EQ(SceneManager::AllObjects(true).size(), 2u);
  SceneManager::LoadScene("next");
  EXPECT_TRUE(kept && !gone);
  EXPECT_EQ(&SceneObject::Find("/new")->GetScene(), &SceneManager::ActiveScene());
}

TEST_F(LifecycleTest, ScaledTimeStopsWhileUnscaledTimeRuns) {
  Time::SetTimeScale(0);
  const auto object = SceneObject::Create();
  // The delay of 1 counts scaled time. Two seconds at scale 0 add nothing, then 0.5 seconds at
  // scale 2 add the full 1.
  Destroy(object, 1);
  Step(2);
  EXPECT_TRUE(object);
  EXPECT_EQ(Time::UnscaledDeltaTime(), 2);
  Time::SetTimeScale(2);
  Step(0.5f);
  EXPECT_FALSE(object);
}

TEST_F(LifecycleTest, ReparentingKeepsTheWorldPlaceAndRefusesACycle) {
  Transform& parent = SceneObject::Create("parent")->GetTransform();
  Transform& child = SceneObject::Create("child")->GetTransform();
  parent.SetLocalPosition({10, 0, 0});
  parent.SetLocalEulerAngles({0, 0, 90});
  parent.SetLocalScale({2, 2, 2});
  child.SetPosition({10, 4, 0});
  child.SetParent(parent);
  // The child is (0, 4, 0) away from its parent. Turning that back by 90 degrees gives (4, 0, 0),
  // and halving it for the parent's scale gives (2, 0, 0).
  EXPECT_TRUE(Vector3::Approximately(child.LocalPosition(), {2, 0, 0})) << child.LocalPosition().ToString();
  EXPECT_EQ(child.LocalScale(), (Vector3{0.5f, 0.5f, 0.5f}));

  parent.SetLocalPosition({});
  EXPECT_TRUE(Vector3::Approximately(child.Position(), {0, 4, 0}));
  EXPECT_THROW(parent.SetParent(child), InvalidOperationError);
}

TEST_F(LifecycleTest, SwitchingAndIdleFramesAllocateNothing) {
  const auto root = SceneObject::Create();
  for (int i = 0; i < 50; ++i) SceneObject::Create("child", root->GetTransform());
  const auto exercise = [&] {
    root->SetActive(false);
    root->SetActive(true);
    Step();
  };
  // The first round may allocate, for instance to let buffers grow. Only the second is counted.
  exercise();
  const Testing::AllocationCounter allocations;
  exercise();
  EXPECT_EQ(allocations.Count(), 0);
}

}  // namespace
}  // namespace Engine
