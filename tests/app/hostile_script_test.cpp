// Every member that scripts can reach, used wrongly: with nothing, with values of the wrong kind, with destroyed
// objects, and with values of the right kind that make no sense. An error is the right answer. A crash, which the
// sanitizers make of any undefined behaviour, is not. LUMO_TRACE_CALLS=1 prints each use before it is made.

#include <cmath>
#include <iostream>

#include <unistd.h>

#include "platform/base/paths.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/reflect/convert.h"
#include "platform/scene/scene_manager.h"
#include "tests/support/app/app_test.h"

namespace Match3 {
namespace {

using namespace Engine;

// The types are dealt out over this many test instances, so that they can run apart.
constexpr size_t kShards = 4;
// Round 0 passes nothing, round 1 the wrong kind, round 2 destroyed objects, and the rounds from 3
// on values of the right kind.
constexpr int kRounds = 6;

// Abuse drives one type: Use and Call get their arguments from Argument, which falls back on Make
// for values of the right kind, and every use goes through Attempt.
class HostileScriptTest : public Testing::AppTest, public testing::WithParamInterface<size_t> {
 protected:
  // Texts become relative paths, and addresses to open.
  HostileScriptTest() { EXPECT_EQ(chdir(workplace_.Path().c_str()), 0); }
  // The body of a destructor runs before the members are destroyed, so the process has left the
  // folder by the time workplace_ goes.
  ~HostileScriptTest() override { EXPECT_EQ(chdir(former_directory_.c_str()), 0); }

  // Makes one instance and misuses it for kRounds rounds. The created objects hang under one
  // canvas, so that destroying it at the end removes them together.
  void Abuse(const Engine::Type& type) {
    canvas_ = SceneObject::Create("Victims");
    canvas_->AddComponent(*Types().Find("Engine.Canvas"));
    Value self = Make(type, 0);
    for (int round = 0; round < kRounds; ++round) {
      // An earlier call may have destroyed the instance, for example through a destroying method,
      // so it is replaced between rounds.
      if (self.IsDestroyed()) self = Make(type, 0);
      if (!type.Constructors().overloads.empty()) Call(type.Constructors(), self, round);
      for (const Field* field : type.Fields()) {
        // An inherited instance field is tried again on each derived type, but a static one just
        // on the type that declares it. Methods are likewise left to their declaring type.
        if (!field->host_only && (field->owner == &type || !field->is_static)) Use(*field, self, round);
      }
      for (const Method* method : type.Methods()) {
        if (!method->host_only && method->owner == &type) Call(*method, self, round);
      }
      // A frame lets work that the calls have put off run, and crash, within the same round.
      Step();
    }
    DestroyImmediate(canvas_);
    log.Clear();
  }

 private:
  // Accepts an Error, which is the proper answer to misuse, and reports any other standard
  // exception as a failure. The trace is written before the action, so after a crash the last line
  // names the culprit.
  template <class Action>
  static void Attempt(const Member& member, std::span<const Value> values, Action action) {
    if (std::getenv("LUMO_TRACE_CALLS")) std::cerr << member.FullName() << '(' << Text::Join(", ", values) << ")\n";
    try {
      action();
    } catch (const Error&) {
    } catch (const std::exception& error) {
      ADD_FAILURE() << member.FullName()
                    << " raised an error that says nothing to a script programmer: " << error.what();
    }
  }

  void Use(const Field& field, const Value& self, int round) {
    const Value value = Argument(field.GetType(), round);
    Attempt(field, {&value, 1}, [&] {
      field.Get(self);
      if (field.setter) field.Set(self, value);
    });
  }

  void Call(const Method& method, const Value& self, int round) {
    for (const Overload& overload : method.overloads) {
      std::vector<Value> arguments;
      for (const Parameter& parameter : overload.parameters) arguments.push_back(Argument(parameter.type(), round));
      // For an instance overload the first parameter is the object itself, so the made-up argument
      // there gives way to `self`.
      if (!overload.is_static) arguments[0] = self;
      AllResults results;
      Attempt(method, arguments, [&] { method.Invoke(ArgumentList(arguments), &results); });
    }
  }

  Value Argument(const Engine::Type& type, int round) {
    if (round == 0) return {};
    // The list is built in full before one is picked, so a stranger object is created each time,
    // whichever value is returned.
    if (round == 1) return Pick({true, 1.5, "x", Lua().NewTable(), ToValue(SceneObject::Create("Stranger", Parent()))});
    const Value value = Make(type, 1);
    // Destroys the object but still returns the value, so that the callee gets a dead reference.
    // Scenes are spared.
    if (round == 2 && type.is_handle && !value.IsNil() && !value.GetType()->IsA(ClassType<Scene>())) {
      // A component goes by destroying the whole object that it sits on.
      const auto component = FromValue<Ref<Object>>(value).As<Component>();
      DestroyImmediate(component ? Ref<Object>(component->GetObject()) : FromValue<Ref<Object>>(value));
    }
    return value;
  }

  // A value of the type, if a script could come by one without help.
  Value Make(const Engine::Type& type, int depth) {
    // A constructor may refuse its random arguments with an Error; nil then stands in for the
    // value.
    try {
      switch (type.Kind()) {
        case TypeKind::Bool: return Pick({true, false});
        case TypeKind::Enum:
        case TypeKind::Integer: return Pick({0, 1, 2, -1, 100, INT32_MIN, INT32_MAX});
        case TypeKind::Number: return Pick({0.0, 1.0, -1.0, 0.5, 1e30, NAN, INFINITY});
        // The third text is not valid UTF-8, and the last mixes format placeholders with markup.
        case TypeKind::String: return Pick({"", "x", "\xff\xfe", "{0} %s <b>"});
        case TypeKind::Function: return RunLua("return function() if math.random(2) == 1 then error('no') end end");
        // The table contains itself, so code that walks tables without a limit would never come
        // back.
        case TypeKind::Table: return RunLua("local t = { 1, x = true }; t.self = t; return t");
        case TypeKind::Any: return Pick({1, "x", nullptr});
        default: return MakeObject(type, depth);
      }
    } catch (const Error&) {
      return {};
    }
  }

  Value MakeObject(const Engine::Type& type, int depth) {
    if (&type == &ClassType<Engine::Type>()) return ToValue(ClassType<Transform>());
    if (type.is_handle) {
      const Ref<SceneObject> object = SceneObject::Create("Victim", Parent());
      // When SceneObject is the type or derives from it, the object itself will do. Otherwise the
      // type is added to it as a component.
      return ClassType<SceneObject>().IsA(type) ? ToValue(object) : ToValue(object->AddComponent(type));
    }
    if (type.list) {
      const Value list = type.Create();
      // The depth limit ends the recursion for lists of lists: a list made at depth 3 stays empty.
      for (int count = random_.Range(0, 3); count > 0 && depth < 3; --count)
        type.list->Append(list, Make(type.list->ElementType(), depth + 1));
      return list;
    }
    const auto& constructors = type.Constructors().overloads;
    // Types whose constructors take each other would recurse forever, so from depth 3 on the plain
    // Create is used.
    if (type.map || constructors.empty() || depth > 2) return type.Create();
    std::vector<Value> arguments;
    const Overload& constructor = constructors[random_.NextBits() % constructors.size()];
    for (const Parameter& parameter : constructor.parameters) arguments.push_back(Make(parameter.type(), depth + 1));
    FirstResult made;
    type.Constructors().Invoke(ArgumentList(arguments), &made);
    return made.value;
  }

  Value Pick(std::initializer_list<Value> values) { return values.begin()[random_.NextBits() % values.size()]; }
  Ref<Transform> Parent() const { return canvas_ ? &canvas_->GetTransform() : nullptr; }

  // Members are initialized before the constructor's body, so this still sees the directory from
  // before the change.
  const std::string former_directory_ = Paths::Absolute(".");
  Testing::TempDir workplace_;
  // Each pair of shard and seed gives another number: shard 1 with seed 10 gives 1 + 4 * 10 = 41.
  // The same pair repeats the same choices.
  Random random_{GetParam() + kShards * static_cast<size_t>(GTEST_FLAG_GET(random_seed))};
  Ref<SceneObject> canvas_;
};

TEST_P(HostileScriptTest, NoMisuseOfAnyMemberCrashesTheHost) {
  StartGame();
  const std::vector<const Engine::Type*> types = Types().All();
  // Steps through the types by kShards: instance 1 takes the types 1, 5, 9 and so on.
  for (size_t i = GetParam(); i < types.size(); i += kShards) Abuse(*types[i]);
  // Misuse is expected to leave errors in the log, so they must not fail the test when it ends.
  ignore_errors_at_end = true;
}

INSTANTIATE_TEST_SUITE_P(AllTypes, HostileScriptTest, testing::Range(size_t{0}, kShards));

}  // namespace
}  // namespace Match3
