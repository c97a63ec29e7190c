/*
 * Loads the templates and scenes under the content folder twice, once as written and once with the
 * keys of their JSON reversed, and expects both readings to build the same objects. Two libraries
 * share one packed bundle and differ just in the folder source mounted on each. StateOfFile loads
 * one path from a library and turns the objects it gets into Json, recursing through the StateOf
 * overloads and FieldsOf. A difference means that some reader depends on the order of keys.
 */
#include "platform/scene/content.h"

#include <algorithm>
#include <map>

#include "assets/asset_api.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/packages/bundle_source.h"
#include "platform/reflect/convert.h"
#include "platform/scene/authored_listener.h"
#include "platform/scene/scene_file.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/world.h"
#include "tests/support/app/app_test.h"
#include "tests/support/paths.h"

namespace {

using namespace Engine;
using ContentTest = Testing::AppTest;

// Recurses to the leaves, so nested objects are reversed too, while array elements stay in place
// because their order has a meaning. {"a": 1, "b": [2, 3]} becomes {"b": [2, 3], "a": 1}. This
// needs a Json that keeps its keys in insertion order.
Json Reversed(const Json& json) {
  if (!json.is_structured()) return json;
  Json copy = json.is_array() ? Json::array() : Json::object();
  if (json.is_array()) {
    for (const Json& element : json) copy.push_back(Reversed(element));
  } else {
    std::vector<std::string> keys;
    // Inserting at the front does the reversing: a, b, c are gathered as c, b, a.
    for (const auto& member : json.items()) keys.insert(keys.begin(), member.key());
    for (const std::string& key : keys) copy[key] = Reversed(json.at(key));
  }
  return copy;
}

class ReversedSource final : public ContentSource {
 public:
  explicit ReversedSource(std::string folder) : files_(std::move(folder)) {}

  bool Contains(std::string_view path) const override { return files_.Contains(path); }
  Bytes Read(std::string_view path) const override {
    return path.ends_with(".json") ? DumpJson(Reversed(ParseJson(files_.Read(path)))) : files_.Read(path);
  }

 private:
  FolderSource files_;
};

// Declared ahead because FieldsOf and StateOf call each other.
Json StateOf(const Value& value);

Json FieldsOf(const Value& object) {
  Json state = Json::object();
  for (const Field* field : object.GetType()->Fields()) {
    if (field->IsStored()) state[field->name] = StateOf(field->Get(object));
  }
  return state;
}

Json StateOf(const Value& value) {
  if (!value.IsObject()) return value.ToString();
  const Type& type = *value.GetType();
  // References are written as paths, not followed: the two loads make different objects, and
  // following links between objects could go round in circles.
  if (type.IsA(ClassType<SceneObject>())) return FromValue<Ref<SceneObject>>(value)->Path();
  if (type.IsA(ClassType<Component>())) return FromValue<Ref<Component>>(value)->GetObject().Path() + ":" + type.Name();
  if (type.IsA(ClassType<Asset>())) return FromValue<const Asset*>(value)->Name();
  Json parts = Json::array();
  if (type.list) {
    for (const Value& element : ElementsOf(value)) parts.push_back(StateOf(element));
  } else if (type.map) {
    // Sorted by the text of the key, so that a map filled in another order still compares equal.
    std::map<std::string, Json> sorted;
    for (const Value& key : type.map->Keys(value)) sorted[key.ToString()] = StateOf(*type.map->Find(value, key));
    for (const auto& [key, element] : sorted) parts.push_back(Json::array({key, element}));
  } else if (type.event) {
    for (const auto& listener : type.event->Get(value).Authored()) {
      parts.push_back(Json::array({StateOf(listener->target), StateOf(listener->argument.value_or(Value()))}));
    }
  } else {
    // A value that is no reference, list, map or event is compared by its stored fields.
    return FieldsOf(value);
  }
  return parts;
}

// The components go by their types: their order is the one thing that the order of keys does say.
Json StateOf(const SceneObject& object) {
  std::map<std::string, Json> components;
  for (const auto& component : object.Components()) {
    // The first push_back turns the null entry into an array, so two components of one type both
    // stay, in their order on the object.
    components[component->GetType().Name()].push_back(FieldsOf(ToValue(*component)));
    components[component->GetType().Name()].back()["Enabled"] = component->Enabled();
  }
  Json state = Json::object();
  state["object"] = Json::array({object.Name(), object.ActiveSelf(), object.Tag(), object.Layer()});
  for (const auto& [type, fields] : components) state[type] = fields;
  for (const auto& child : object.Children()) state["children"].push_back(StateOf(*child));
  return state;
}

Json StateOfFile(ContentLibrary& content, const std::string& path) {
  if (path.ends_with(kTemplateExtension)) return StateOf(*content.LoadTemplate(path));
  auto scene = std::make_unique<Scene>(path);
  ReadScene(content, path, *scene);
  Json roots = Json::array();
  for (const Ref<SceneObject> root : scene->RootObjects()) roots.push_back(StateOf(*root));
  // The state has to be taken before this, since the scene is given away here; the Json holds no
  // reference into it.
  World::Get<SceneList>().Discard(std::move(scene));
  return roots;
}

TEST_F(ContentTest, EverySceneAndTemplateMeansTheSameWithItsKeysReversed) {
  const std::string folder = Testing::SourcePath("content");
  // The package supplies what only packing makes, such as the configuration tables.
  const auto packed = BundleSource::BuiltIn(std::string(Assets::AssetApi::K_PACKAGE_NAME));
  ContentLibrary written(packed), reversed(packed);
  written.Mount(std::make_shared<FolderSource>(folder));
  reversed.Mount(std::make_shared<ReversedSource>(folder));
  std::vector<std::string> paths = Files::ListRecursive(folder);
  std::erase_if(paths, [](const std::string& path) {
    return !path.ends_with(kTemplateExtension) && !path.ends_with(kSceneExtension);
  });
  // Without a path the loop below would pass without comparing anything.
  ASSERT_FALSE(paths.empty());
  for (const std::string& path : paths) {
    const Json expected = StateOfFile(written, path), actual = StateOfFile(reversed, path);
    EXPECT_TRUE(actual == expected) << path << ": " << DumpJson(Json::diff(expected, actual));
  }
}

}  // namespace
