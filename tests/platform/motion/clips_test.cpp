/*
 * Plays animation clips through the animator, the simpler Animation player, buttons and skinned
 * meshes, and checks the resulting positions, states and events at chosen times. The fixture
 * writes a clip, a controller and a template as JSON content and instantiates the template, so
 * loading is exercised on the way. Clip events and state changes both end up in the Listener's one
 * list, which makes their relative order visible. The two clips run for one and two seconds, so
 * the expected values follow from the steps taken.
 */
#include "platform/motion/clips/animation.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/clips/skinned_mesh.h"
#include "platform/reflect/describe.h"
#include "platform/scene/content.h"
#include "tests/platform/motion/motion_test.h"

namespace Engine {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::IsAt;

// The clips' events call Hear by name on the animated object, with the event's text as argument.
struct Listener : Component {
  void Hear(std::string text) { heard.push_back(std::move(text)); }
  std::vector<std::string> heard;
};

struct Reporter : StateBehaviour {
  void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int32_t) override {
    animator.GetComponent<Listener>()->Hear("+" + state.Name);
  }
  void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int32_t) override {
    animator.GetComponent<Listener>()->Hear("-" + state.Name);
  }
};

class ClipsTest : public Testing::MotionTest {
 protected:
  ClipsTest() {
    // The types must be registered before the content below is loaded, because the controller and
    // the template refer to them by name.
    Types().Include([](TypeRegistry& types) {
      types.Class<Listener, Component>("Test.Listener").Method<&Listener::Hear>("Hear");
      types.Class<Reporter, StateBehaviour>("Test.Reporter").Constructor<>();
    });
    // Raises hook/obj by 4 in one second. The template has no such object; Hang() supplies it in
    // the tests that need one.
    AddContent("rise.clip.json", R"({
      "Curves": [ { "Path": "hook/obj", "Property": "LocalPosition.y", "Shape": "Linear", "Keys": [[0, 0], [1, 4]] } ],
      "Events": [ [0, "Hear", "begin"], [1, "Hear", "end"] ] })");
    // Play begins in rise, the first state. It moves to wide once fly is 2 and half of the clip
    // has passed, and the reset trigger leads back from any state.
    AddContent("figure.controller.json", R"({
      "Parameters": [ ["fly", "Int"], ["reset", "Trigger"] ],
      "AnyState": [ { "To": "rise", "When": [ ["reset"] ] } ],
      "States": [
        { "Name": "rise", "Clip": "rise", "Behaviours": ["Reporter"],
          "Transitions": [ { "To": "wide", "When": [ ["fly", "Equals", 2] ], "ExitTime": 0.5 } ] },
        { "Name": "wide", "Behaviours": ["Reporter"], "Clip": { "Loop": true, "Curves": [
          { "Property": "LocalScale.x", "Keys": [[0, 3], [2, 3]] },
          { "Path": "hook", "Type": "SceneObject", "Property": "ActiveSelf", "Shape": "Step", "Keys": [[0, 1], [1.5, 0]] }
        ] } } ] })");
    AddContent("figure.template.json", R"({ "name": "Figure", "Listener": {}, "Animator": { "Controller": "figure" },
                                            "children": [ { "name": "hook" } ] })");
    figure = Instantiate(Resources::Library().LoadTemplate("figure"));
    animator = figure->GetComponent<Animator>();
  }

  // The name and the parent together give the path hook/obj that the clip looks for. An animator
  // that has already run needs Rebind() to notice the object.
  Ref<Transform> Hang() {
    const Ref<Transform> object = NewTransform("obj");
    object->SetParent(figure->GetTransform().Find("hook"));
    return object;
  }
  const std::vector<std::string>& Heard() { return figure->GetComponent<Listener>()->heard; }

  Ref<SceneObject> figure;
  Ref<Animator> animator;
};

TEST(CurveTest, FollowsTangentsAndWeights) {
  // A quarter of the way, the ease 3t² - 2t³ is 0.15625, and 8 times that is 1.25.
  EXPECT_FLOAT_EQ(AnimationCurve::EaseInOut(1, 0, 3, 8).Evaluate(1.5f), 1.25f);
  EXPECT_FLOAT_EQ(AnimationCurve({{0, 0, 0, 0}, {2, 4, 4, 4}}).Evaluate(1.5f), 2.25f);  // y = x * x
  // With full weights x(0.25) = 0.4375, where y is 0.15625.
  const AnimationCurve weighted({{0, 0, 0, 0, 1, 1, WeightedMode::Both}, {1, 1, 0, 0, 1, 1, WeightedMode::Both}});
  EXPECT_NEAR(weighted.Evaluate(0.4375f), 0.15625f, 1e-5);
  // Outside its keys the curve holds its end values.
  EXPECT_EQ(weighted.Evaluate(-5), 0);
  EXPECT_EQ(weighted.Evaluate(5), 1);
}

TEST_F(ClipsTest, ATemplateMovesAnObjectHungIntoItAndEnds) {
  Step(0.25f);
  const Ref<Transform> object = Hang();
  animator->Rebind();
  Step(0.5f);
  // Rebinding starts the state afresh: half a second gives 2, where counting the first 0.25
  // seconds would give 3.
  EXPECT_THAT(object->LocalPosition(), IsAt(0, 2));
  Step(1);
  EXPECT_THAT(object->LocalPosition(), IsAt(0, 4));
  // The object holds its last position past the end of the clip, while the state's time runs on.
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo().NormalizedTime, 1.5f);
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo().IsName("Base Layer.rise"));

  animator->SetEnabled(false);
  animator->SetEnabled(true);
  Step(0.25f);
  // Enabling the animator again also starts from the beginning, so 0.25 seconds gives 1.
  EXPECT_THAT(object->LocalPosition(), IsAt(0, 1));

  // Taken out again, it is left alone even though the animator runs on.
  object->SetParent(nullptr);
  // At this speed a single frame would carry the object to the end of the clip at 4, if it were
  // still bound.
  animator->Speed = 1000;
  Step();
  EXPECT_THAT(object->LocalPosition(), IsAt(0, 1));
}

TEST_F(ClipsTest, ParametersAndExitTimesDriveTransitions) {
  RunLua(R"(animator = Engine.SceneObject.Find("Figure"):GetComponent(Engine.Animator) animator:SetInteger("fly", 2))");
  Step(0.25f);
  // The condition on fly is met already, but the exit time of 0.5 holds the transition back.
  EXPECT_THAT(Heard(), ElementsAre("+rise", "begin"));
  Step(0.25f);
  EXPECT_THAT(figure->GetTransform().LocalScale(), IsAt(3, 1, 1));
  Step(1.75f);
  // Wide switches the hook off at 1.5 seconds of its two-second loop.
  EXPECT_FALSE(Find("Figure/hook")->ActiveSelf());
  RunLua(R"(animator:SetInteger("fly", 0) animator:SetTrigger("reset"))");
  StepFrames(3, 0.5f);
  // The first rise is left halfway and so never reaches its end event. The second runs for longer
  // than its one second and does.
  EXPECT_THAT(Heard(), ElementsAre("+rise", "begin", "-rise", "+wide", "-wide", "+rise", "begin", "end"));
  // Rise does not animate the scale or the hook's activity, so both must return to their original
  // values instead of keeping what wide set.
  EXPECT_THAT(figure->GetTransform().LocalScale(), IsAt(1, 1, 1));
  EXPECT_TRUE(Find("Figure/hook")->ActiveSelf());
}

TEST_F(ClipsTest, AStateThatWaitsForItsExitIsOver) {
  AddContent("lap.controller.json", R"({ "States": [
    { "Name": "lap", "Transitions": [ { "To": "rest", "ExitTime": 1 } ],
      "Clip": { "Loop": true, "Events": [ [0.25, "Hear", "start"], [1, "Hear", "end"] ] } },
    { "Name": "rest" } ] })");
  animator->SetController(Resources::Load<AnimatorController>("lap"));
  Step(1);
  animator->Play("lap");
  Step(0.5f);
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo().IsName("lap")) << "it can be played again";
  Step(0.5f);
  // Would pass 0.25 of another lap and raise start again if the looping clip went on while its
  // exit was due.
  Step(0.5f);
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo().IsName("rest"));
  EXPECT_THAT(Heard(), ElementsAre("start", "end", "start", "end")) << "no further lap begins";
}

TEST_F(ClipsTest, CrossFadeBlendsBothStates) {
  const Ref<Transform> object = Hang();
  Step(1);
  // The duration is a fraction of the new state's length: half of wide's two seconds is one
  // second, so after 0.25 seconds wide has a quarter of the weight.
  animator->CrossFade("wide", 0.5f);
  Step(0.25f);
  // Wide has no curve for the position, so its share is the original 0: 4 * 0.75 = 3. The scale is
  // 1 * 0.75 + 3 * 0.25 = 1.5.
  EXPECT_THAT(object->LocalPosition(), IsAt(0, 3));
  EXPECT_THAT(figure->GetTransform().LocalScale(), IsAt(1.5f, 1, 1));
  Step(0.75f);
  EXPECT_FALSE(animator->IsInTransition());
  EXPECT_THAT(object->LocalPosition(), IsAt(0, 0));
}

TEST_F(ClipsTest, ALaterLayerFadesOverAnEarlierOneAndGivesWayToIt) {
  // The base layer moves x by one unit a second, and the hold state of the upper layer wants x at
  // -10.
  AddContent("two.controller.json", R"({
    "States": [ { "Name": "run", "Clip": { "Curves": [ { "Property": "LocalPosition.x", "Shape": "Linear",
                                                         "Keys": [[0, 0], [10, 10]] } ] } } ],
    "Layers": [ { "Name": "Top", "States": [ { "Name": "none" }, { "Name": "hold", "Clip": { "Curves": [
      { "Property": "LocalPosition.x", "Keys": [[0, -10], [4, -10]] } ] } } ] } ] })");
  animator->SetController(Resources::Load<AnimatorController>("two"));
  const auto x_after = [&](float seconds) { return Step(seconds), figure->GetTransform().LocalPosition().x; };
  // No layer is given, and the state is found in the upper one. Hold lasts four seconds, so the
  // fade gains a quarter of its weight each second.
  animator->CrossFade("hold", 1);
  EXPECT_FLOAT_EQ(x_after(1), 0.75f * 1 - 0.25f * 10);
  EXPECT_FLOAT_EQ(x_after(1), 0.5f * 2 - 0.5f * 10);
  EXPECT_FLOAT_EQ(x_after(3), -10);
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo(1).IsName("Top.hold"));
  animator->Play("none", 1);
  // The empty state has no curve for x, so the base layer shows through. It has run on underneath
  // and stands at 6 seconds.
  EXPECT_FLOAT_EQ(x_after(1), 6);
}

TEST_F(ClipsTest, AButtonPlaysThoseOfItsStatesThatTheControllerHas) {
  AddContent("key.controller.json", R"({ "States": [ ["Normal"], ["Disabled"] ] })");
  LoadSceneText(R"({ "objects": [ { "name": "Key", "RectTransform": {}, "Animator": { "Controller": "key" },
                                    "Button": { "Transition": "Animation" } } ] })");
  RunLua(R"(
    local key = Engine.SceneObject.Find("Key")
    key:GetComponent(Engine.Button).Interactable = false
    assert(key:GetComponent(Engine.Animator):GetCurrentAnimatorStateInfo():IsName("Disabled"))
    key:GetComponent(Engine.Button).Interactable = true
    key:GetComponent(Engine.Button):Select()
    assert(key:GetComponent(Engine.Animator):GetCurrentAnimatorStateInfo():IsName("Normal")))");
  // Selecting the button asks for a state that this controller lacks. That must be skipped quietly
  // and leave Normal playing.
  EXPECT_FALSE(log.Contains("has no state"));
}

TEST_F(ClipsTest, AnEditedCopyPlaysWithoutChangingItsOriginal) {
  // Otherwise the animator would go on writing the same position as the player below.
  animator->SetEnabled(false);
  const Ref<Transform> object = Hang();
  const auto original = Resources::Load<AnimationClip>("rise");
  const auto copy = original->Copy();
  // Takes the place of the curve loaded from the file. The sinking to -8 and the rising to 4 below
  // show that only the copy has changed.
  copy->SetCurve("hook/obj", ClassType<Transform>(), "m_LocalPosition.y", AnimationCurve::Linear(0, 0, 1, -8));
  const Ref<Animation> player = figure->AddComponent<Animation>();
  player->SetClips({original});
  player->AddClip(copy, "sink");
  for (const auto& [name, end] : {std::pair{"sink", -8}, {"rise", 4}}) {
    ASSERT_TRUE(player->Play(name));
    // One and a half seconds run past the one-second clip, so the player has stopped and the
    // object stays at the last key.
    StepFrames(2, 0.75f);
    EXPECT_THAT(object->LocalPosition(), IsAt(0, end));
    EXPECT_FALSE(player->IsPlaying());
  }
  // The copy keeps the events of its original, so both clips are heard.
  EXPECT_THAT(Heard(), ElementsAre("begin", "end", "begin", "end"));
}

TEST_F(ClipsTest, MalformedFilesAreErrorsThatNameTheFile) {
  // Each case holds a path, the content and a part of the expected message. Each has one fault,
  // such as a property with several components where a single number is needed, or a bone listed
  // before its parent.
  const std::array<std::string, 3> cases[] = {
      {"a.clip.json", R"({ "Curves": [ { "Property": "Speed", "Keys": [[0, 0]] } ] })", "no property 'Speed'"},
      {"b.clip.json", R"({ "Curves": [ { "Property": "LocalScale", "Keys": [[0, 0]] } ] })", "is no number"},
      {"c.clip.json", R"({ "Curves": [ { "Property": "LocalScale.x" } ] })", "no keys"},
      {"d.controller.json", "{}", "no states"},
      {"e.controller.json", R"({ "States": [ { "Name": "a", "Transitions": [ { "To": "b" } ] } ] })", "no state 'b'"},
      {"f.controller.json", R"({ "States": [["a"]], "AnyState": [ { "To": "a", "When": [["x"]] } ] })",
       "parameter 'x'"},
      {"g.skin.json", R"({ "Vertices": [[0, 0]], "BoneWeights": [[[3]]] })", "no bind pose"},
      {"h.skeleton.json", R"({ "Bones": [["arm", "body"], ["body"]] })", "must follow its parent"},
  };
  for (const auto& [path, text, fault] : cases) {
    AddContent(path, text);
    EXPECT_THAT([&] { Resources::Load<Asset>(path); },
                testing::ThrowsMessage<FormatError>(AllOf(HasSubstr(path), HasSubstr(fault))));
  }
}

TEST_F(ClipsTest, SkinFollowsBonesAndBlendShapes) {
  // The first vertex has no bone, the second follows bone 0 fully and the third by half. The bind
  // pose puts the bone at (1, 0) at rest.
  AddContent("arm.skin.json", R"({ "Vertices": [[0, 0], [2, 0], [2, 0]], "Triangles": [0, 1, 2],
    "BindPoses": [ { "Position": [1, 0] } ], "BoneWeights": [ [], [[0]], [[0, 0.5]] ],
    "BlendShapes": [ { "Name": "fat", "Offsets": [[0, -2], [0, 0], [0, 0]] } ] })");
  LoadSceneText(R"({ "objects": [ { "name": "Arm", "Transform": { "LocalPosition": [5, 5] },
    "SkinnedMeshRenderer": { "SharedMesh": "arm", "Bones": ["Elbow"] },
    "children": [ { "name": "Elbow", "Transform": { "LocalPosition": [1, 0], "LocalEulerAngles": [0, 0, 90] } } ] } ] })");
  const Ref<SkinnedMeshRenderer> skin = Find("Arm")->GetComponent<SkinnedMeshRenderer>();
  skin->SetBlendShapeWeight(0, 50);
  const auto vertices = skin->DeformedVertices();
  // Half of the blend shape's offset of -2. The arm's own position of (5, 5) does not appear, as
  // the vertices are in the object's space.
  EXPECT_THAT(vertices[0].position, IsAt(0, -1));
  // At rest the vertex is 1 to the right of the bone. The elbow's quarter turn puts it 1 above
  // instead, at (1, 1).
  EXPECT_THAT(vertices[1].position, IsAt(1, 1));
  // Halfway between its unmoved place (2, 0) and the bone's (1, 1).
  EXPECT_THAT(vertices[2].position, IsAt(1.5f, 0.5f));
  EXPECT_THROW(skin->SetBlendShapeWeight(1, 50), OutOfRangeError);
}

}  // namespace
}  // namespace Engine
