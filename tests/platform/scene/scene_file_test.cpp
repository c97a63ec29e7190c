/*
 * Tests how scene and template files turn into objects: included templates, overrides, references
 * by path or name, listeners written in the file, clones, and the messages for faulty input. The
 * room template, added by the fixture, holds a Switch whose lamp, note, channel and listener refer
 * to a Lamp two levels below it. Tests load scenes that include or change this room, then read the
 * fields or invoke the event to see which Lamp was reached.
 */
#include "platform/base/color.h"
#include "platform/base/ordered_map.h"
#include "platform/reflect/describe.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_manager.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

// The values are separate bits, so a file can combine them: "Calm|Loud" is 1 + 4 = 5.
enum class Mood { Calm = 1, Loud = 4 };
LUMO_ENUM_NAMES(Mood, Calm, Loud)

struct Note {
  std::string text = "blank";
  Ref<SceneObject> about;
};

struct Lamp : Component {
  void Brighten(int32_t by) { level += by; }
  int32_t level = 0;
};

struct Switch : Component {
  // Remembers the state at creation, which shows whether references were already set by then.
  void OnCreate() override { lamp_was_active = lamp && lamp->GetObject().ActiveInHierarchy(); }
  Ref<Lamp> lamp;
  Ref<SceneObject> spare;
  Color tint = Color::White();
  Mood mood = Mood::Calm;
  std::vector<std::shared_ptr<Note>> notes;
  OrderedMap<int32_t, Ref<Lamp>> channels;
  std::shared_ptr<TextAsset> label;
  Event<int32_t> pressed;
  bool lamp_was_active = false;
};

void RegisterTypes(TypeRegistry& types) {
  types.Class<Note>("House.Note").Constructor<>().Field<&Note::text>("text").Field<&Note::about>("about");
  types.Class<Lamp, Component>("House.Lamp").Field<&Lamp::level>("level").Method<&Lamp::Brighten>("Brighten");
  types.Class<Switch, Component>("House.Switch")
      .Field<&Switch::lamp>("lamp")
      .Field<&Switch::spare>("spare")
      .Field<&Switch::tint>("tint")
      .Field<&Switch::mood>("mood")
      .Field<&Switch::notes>("notes")
      .Field<&Switch::channels>("channels")
      .Field<&Switch::label>("label")
      .Field<&Switch::pressed>("pressed");
}

class SceneFileTest : public Testing::SceneTest {
 protected:
  SceneFileTest() : SceneTest({RegisterTypes}) {
    AddContent("label.txt", "on");
    // A lamp is named in two ways here: by its path from the room, "Ceiling/Lamp", and by "#Lamp",
    // which finds the part by name. The ending ":Lamp" picks the component, which Brighten needs.
    AddContent("room.template.json", R"({
      "Switch": {"lamp": "Ceiling/Lamp", "tint": "#ff0000", "label": "label", "notes": [{"about": "#Lamp"}],
                 "channels": {"4": "#Lamp"}, "pressed": [{"target": "#Lamp:Lamp", "call": "Brighten"}]},
      "children": [{"name": "Ceiling", "children": [{"name": "Lamp", "Lamp": {"level": 1}}]}]})");
  }
};

TEST_F(SceneFileTest, ATemplateIsIncludedWithOverridesAndReferencesReachAcrossTheFile) {
  LoadSceneText(R"({"objects": [
    {"name": "Hall", "template": "room", "Transform": {"LocalPosition": [1, 2]},
     "Switch": {"tint": {"a": 0.5}, "mood": "Calm|Loud", "spare": "@room"},
     "overrides": {"#Lamp": {"Lamp": {"level": 5}}}},
    {"name": "Remote", "template": "room",
     "Switch": {"lamp": "/Cellar", "pressed": [{"target": "/Cellar", "call": "SetActive", "with": false}]}},
    {"name": "Cellar", "Lamp": {}}]})");

  const auto hall = Find("Hall")->GetComponent<Switch>();
  EXPECT_EQ(hall->GetTransform().LocalPosition(), (Vector3{1, 2, 0}));
  // The override names only the alpha, so the red of the template remains.
  EXPECT_EQ(hall->tint, (Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(hall->mood, Mood{5});
  EXPECT_EQ(hall->label->Text(), "on");
  // "@room" refers to the template itself and not to a copy in the scene, so it is not active.
  EXPECT_FALSE(hall->spare->ActiveInHierarchy());
  hall->pressed.Invoke(2);
  // The override raised the level from 1 to 5 and the template's listener adds the 2 that was
  // passed.
  EXPECT_EQ(Find("Hall/Ceiling/Lamp")->GetComponent<Lamp>()->level, 7);

  const auto remote = Find("Remote")->GetComponent<Switch>();
  // Cellar stands later in the file, yet Remote could already reach it, active, in its OnCreate.
  EXPECT_TRUE(remote->lamp_was_active);
  // Clear drops listeners added at run time but spares those from the file, so the next Invoke
  // still switches Cellar off.
  remote->pressed.Clear();
  remote->pressed.Invoke(2);
  EXPECT_EQ(Find("Remote/Ceiling/Lamp")->GetComponent<Lamp>()->level, 1) << "the template's listener was replaced";
  EXPECT_FALSE(Find("Cellar")->ActiveSelf());
}

TEST_F(SceneFileTest, AnOverrideMeansTheObjectItselfOnlyWithoutAPartOfThatName) {
  LoadSceneText(R"({"objects": [
    {"name": "Lamp", "template": "room", "overrides": {"#Lamp": {"Lamp": {"level": 5}}}},
    {"name": "Room", "template": "room", "overrides": {"#Room": {"Lamp": {"level": 6}}, "#Room/Ceiling": {"tag": "x"}}}]})");
  // The room has a part named Lamp, so "#Lamp" means that part although the including object has
  // the same name. No part is called Room, so "#Room" means the object itself and gains a Lamp.
  EXPECT_FALSE(Find("Lamp")->GetComponent<Lamp>());
  EXPECT_EQ(Find("Lamp/Ceiling/Lamp")->GetComponent<Lamp>()->level, 5);
  EXPECT_EQ(Find("Room")->GetComponent<Lamp>()->level, 6);
  EXPECT_EQ(Find("Room/Ceiling")->Tag(), "x");
}

TEST_F(SceneFileTest, ACloneRemapsWhatIsInsideItAndSharesWhatIsOutside) {
  const auto outside = SceneObject::Create("outside");
  const auto original = Instantiate(Resources::Library().LoadTemplate("room"))->GetComponent<Switch>();
  original->spare = outside;
  // Must stay behind with the original, or invoking the copy would fail the test.
  original->pressed.Add([](int32_t) { ADD_FAILURE() << "a run-time listener was cloned"; });

  const auto copy = Instantiate(original);
  copy->pressed.Invoke(10);
  // The copy's listener points at the copy's own lamp: 1 + 10 = 11, while the original stays at 1.
  EXPECT_EQ(copy->lamp->level, 11);
  EXPECT_EQ(original->lamp->level, 1);
  // Notes are plain objects and are copied with their owner. The label is an asset and stays
  // shared.
  EXPECT_NE(copy->notes[0], original->notes[0]);
  EXPECT_EQ(copy->notes[0]->about, &copy->lamp->GetObject());
  EXPECT_EQ(copy->channels.at(4), copy->lamp);
  EXPECT_EQ(copy->label, original->label);
  EXPECT_EQ(copy->spare, outside);
}

TEST_F(SceneFileTest, MessagesAndDelayedCallsFindMethodsByName) {
  const auto lamp = Make<Lamp>();
  EXPECT_TRUE(lamp->GetObject().SendMessage("Brighten", 3));
  // No component has a method of that name, which is reported by the result and not by an error.
  EXPECT_FALSE(lamp->GetObject().SendMessage("Dim"));
  EXPECT_EQ(lamp->level, 3);

  const auto second = SceneObject::Create("second");
  second->GetTransform().Invoke("SetAsFirstSibling", 1);
  second->GetTransform().Invoke("SetAsLastSibling", 1);
  // Without this, the second call would move the object back to index 1 after the first had
  // brought it to 0.
  second->GetTransform().CancelInvoke("SetAsLastSibling");
  EXPECT_TRUE(second->GetTransform().IsInvoking());
  Step(0.5f);
  EXPECT_EQ(second->GetTransform().GetSiblingIndex(), 1);
  Step(0.5f);
  EXPECT_EQ(second->GetTransform().GetSiblingIndex(), 0);
  // The name is looked up at once, not when the delay is over.
  EXPECT_THROW(lamp->Invoke("Dim", 1), MissingMethodError);
}

TEST_F(SceneFileTest, AFaultNamesTheFileThePathAndTheField) {
  // Includes itself, for the last of the cases.
  AddContent("loop.template.json", R"({"children": [{"template": "loop"}]})");
  // Each pair holds the fields to put into an object named A, and a part of the message they must
  // cause. The message leads from the file through object, component and field to the fault, as in
  // "notes: [0]: text:".
  const std::pair<std::string, std::string> cases[] = {
      {R"("Fan": {})", "A: Fan: there is no component 'Fan'"},
      {R"("Lamp#3": {}, "Lamp": {})", "A: Lamp#3: the components of one type are numbered from 1, without gaps"},
      {R"("Lamp": {"watts": 1})", "A: Lamp: House.Lamp has no field 'watts'"},
      {R"("Lamp": {"level": 1e12})", "level: cannot set 'House.Lamp.level'"},
      {R"("Switch": {"notes": [{"text": 3}]})", "notes: [0]: text:"},
      {R"("Switch": {"notes": 3})", "notes: expected an array, got 3"},
      {R"("Switch": {"lamp": "."})", "'A' has no House.Lamp"},
      {R"("Switch": {"label": "../../etc/passwd"})", "has no TextAsset"},
      {R"("Switch": {"mood": "Sad"})", "has no member 'Sad'"},
      {R"("Switch": {"pressed": [{"target": ".", "call": "Fly"}]})", "has no method or property 'Fly'"},
      {R"("chidren": [])", "unknown key 'chidren'"},
      {R"("template": "loop")", "'loop.template.json' refers to itself"},
  };
  for (const auto& [fields, message] : cases) {
    EXPECT_THAT([&] { LoadSceneText(R"({"objects": [{"name": "A", )" + fields + "}]}"); },
                testing::ThrowsMessage<FormatError>(AllOf(HasSubstr(".scene.json: "), HasSubstr(message))));
  }
  // Not one of the failed loads may leave objects behind, neither in the scenes nor in the
  // workshop.
  EXPECT_THAT(SceneManager::AllObjects(true), ElementsAre());
  EXPECT_THAT(SceneManager::Workshop().RootObjects(), ElementsAre());
}

}  // namespace
}  // namespace Engine
