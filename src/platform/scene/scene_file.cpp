/*
 * Builds scenes and templates from JSON. ReadScene and ReadTemplate parse a file and hand its
 * roots to a SceneReader, which works in two passes: AddRoot creates objects, components and
 * children and queues the fields of each component, then FillFields reads the queued fields and
 * resolves the texts that name objects, components or content. The queue points into the parsed
 * JSON, which must therefore outlive the second pass. Content named in a file is loaded through
 * the library, which may come back here for a nested template.
 */
#include "platform/scene/scene_file.h"

#include <map>

#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/authored_listener.h"
#include "platform/scene/authoring.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_manager.h"

namespace Engine {
namespace {

// Lowering changes only an ASCII capital, so "Camera" is a component's key, while "name" and "#x"
// are not.
bool IsComponentKey(const std::string& key) { return !key.empty() && Text::AsciiLower(key.front()) != key.front(); }

// A missing member reads as an empty array, so callers can loop without a check. The static value
// gives the returned reference something lasting to refer to.
const Json& ArrayMember(const Json& json, std::string_view name) {
  static const Json empty = Json::array();
  const Json* member = FindMember(json, name);
  if (member && !member->is_array()) throw FormatError(Format("'{0}' must be an array", name));
  return member ? *member : empty;
}

// Builds all objects and components first and fills in the fields afterwards, so that a field may refer to anything.
// The order of the keys gives an object's components their order, and means nothing else.
class SceneReader final : public ContentReader {
 public:
  SceneReader(ContentLibrary& content, Scene& scene) : ContentReader(content), scene_(scene) {}

  void AddRoot(const Json& json, std::string_view default_name) { Build(json, nullptr, default_name); }
  const std::vector<Ref<SceneObject>>& Roots() const { return roots_; }

  // Call this after the last AddRoot, since a reference finds only what has been built.
  void FillFields() {
    const Authoring authoring;
    for (const auto& [object, key, fields] : pending_) {
      current_ = object;
      // The key leads to the component that Apply made sure of, and the object's path and the key
      // are put into any error.
      ReadAt(Format("{0}: {1}", object->Path(), key), [&] { ReadInto(*fields, ToValue(ComponentFor(*object, key))); });
    }
  }

 private:
  struct Pending {
    Ref<SceneObject> object;
    std::string key;
    // Points into the caller's JSON and owns nothing.
    const Json* fields;
  };

  void Build(const Json& json, Ref<SceneObject> parent, std::string_view default_name = "SceneObject") {
    const auto name = OptionalMember<std::string>(json, "name");
    const Ref<SceneObject> object = ReadAt(name.value_or(std::string(default_name)), [&] {
      const auto base = OptionalMember<std::string>(json, "template");
      const Ref<SceneObject> holder = SceneObject::CreateIn(scene_, std::string(default_name));
      if (!base) return holder;
      // Instantiate needs a parent that is not loaded, or the copy would start to run.
      const ScopeExit discard([&] { DestroyImmediate(holder); });
      const Ref<SceneObject> copy = Instantiate(content_.LoadTemplate(*base), holder->GetTransform());
      // The copy must be out from under the holder before `discard` destroys it at the end of this
      // scope.
      copy->MoveTo(scene_);
      return copy;
    });
    // A copy whose entry has no name keeps the one it came with; the default name is not forced on
    // it.
    if (name) object->SetName(*name);
    if (parent) {
      object->GetTransform().SetParent(parent->GetTransform(), false);
    } else {
      // Listed before Apply runs, so that ReadTemplate can destroy the root even if Apply throws.
      roots_.push_back(object);
    }
    ReadAt(object->Name(), [&] { Apply(json, object); });
  }

  void Apply(const Json& json, Ref<SceneObject> object) {
    if (!json.is_object()) throw FormatError("an object is written as { ... }");
    std::map<std::string, const Json*> components;
    for (const auto& [key, value] : json.items()) {
      if (IsComponentKey(key)) {
        components[key] = &value;
        // This pass adds components in the order of the keys and passes over those that cannot be
        // added yet. With "Type#2" written before "Type", the first gives nothing here and is
        // added in the pass below, once "Type" exists.
        ReadAt(key, [&] { TryComponentFor(*object, key); });
      } else {
        ApplyProperty(json, key, *object);
      }
    }
    for (const auto& [key, fields] : components) {
      ReadAt(key, [&] { ComponentFor(*object, key); });
      pending_.push_back({object, key, fields});
    }
    // Overrides are meant for what a template brought along. They come before the children of this
    // entry, which are not yet there to be found.
    if (const Json* overrides = FindMember(json, "overrides")) ApplyOverrides(*overrides, *object);
    for (const Json& child : ArrayMember(json, "children")) Build(child, object);
  }

  // Every path is looked up before any change, since a change may rename an object or add some.
  void ApplyOverrides(const Json& overrides, const SceneObject& object) {
    if (!overrides.is_object()) throw FormatError("'overrides' must map paths to objects");
    std::map<std::string, Ref<SceneObject>> targets;
    for (const auto& entry : overrides.items()) {
      targets[entry.key()] = ReadAt(entry.key(), [&] { return FindBelow(object, entry.key()); });
    }
    // An override is applied like an object's own entry, so it may set properties, add components
    // and children, and hold overrides of its own.
    for (const auto& [path, target] : targets) ReadAt(path, [&] { Apply(overrides.at(path), target); });
  }

  static void ApplyProperty(const Json& json, const std::string& key, SceneObject& object) {
    if (key == "name") return object.SetName(RequiredMember<std::string>(json, key));
    if (key == "active") return object.SetActive(RequiredMember<bool>(json, key));
    if (key == "tag") return object.SetTag(RequiredMember<std::string>(json, key));
    if (key == "layer") return object.SetLayer(RequiredMember<int32_t>(json, key));
    // These three are handled by Build and Apply. Anything else is an error, so that a misspelt
    // key does not go unnoticed.
    if (key != "template" && key != "overrides" && key != "children")
      throw FormatError(Format("unknown key '{0}'", key));
  }

  // "Type" is the object's first component of that type and "Type#2" its second; it is added if it is not there yet.
  // Empty while the one before it is missing too.
  static Ref<Component> TryComponentFor(SceneObject& object, std::string_view key) {
    const auto [name, number] = Text::SplitOnce(key, "#");
    const Type& type = FindComponentType(name);
    // An object has its transform from the start, so the key finds that one and adds no other.
    if (object.GetTransform().GetType().IsA(type)) return object.GetTransform();
    auto present = object.FindComponents(type);
    // Only the exact type counts here, or a component of a derived type would shift the numbers.
    std::erase_if(present, [&](Ref<Component> component) { return &component->GetType() != &type; });
    // "Type#2" gives index 1: with one present it is added, with none the result is empty. For
    // "Type#0" the unsigned subtraction wraps to a huge index, which is empty as well.
    const size_t index = number.empty() ? 0 : Parse<uint32_t>(number) - size_t{1};
    if (index > present.size()) return nullptr;
    return index == present.size() ? object.AddComponent(type) : present[index];
  }

  static Ref<Component> ComponentFor(SceneObject& object, std::string_view key) {
    if (const auto component = TryComponentFor(object, key)) return component;
    throw FormatError("the components of one type are numbered from 1, without gaps");
  }

  // A path of names, or "#name" for the first object of that name at any depth.
  static Ref<SceneObject> TryFindBelow(const SceneObject& origin, std::string_view path, bool or_itself = false) {
    if (!path.starts_with('#')) {
      const Ref<Transform> found = origin.GetTransform().Find(path);
      return found ? &found->GetObject() : nullptr;
    }
    // "#panel/title" splits into the name "panel" and the rest "title", which is then looked up
    // from the object found.
    const auto [name, rest] = Text::SplitOnce(path.substr(1), "/");
    Ref<SceneObject> found;
    // The walk goes on until the whole path fits, so an object that has the name but not the rest
    // does not end the search.
    origin.Walk(true, [&](SceneObject& object) {
      if (object.Name() == name && (or_itself || &object != &origin)) found = TryFindBelow(object, rest, or_itself);
      return !found;
    });
    return found;
  }

  // A part of that name comes first; without one, the origin itself is meant.
  static Ref<SceneObject> FindBelow(const SceneObject& origin, std::string_view path) {
    for (const bool or_itself : {false, true}) {
      if (const auto found = TryFindBelow(origin, path, or_itself)) return found;
    }
    throw FormatError(Format("there is no object '{0}'", path));
  }

  Ref<SceneObject> FindObject(std::string_view path) const {
    if (path.starts_with('/')) {
      // "/Menu/Title" starts at the root "Menu" and looks for "Title" below it. The first root of
      // that name decides, and FindBelow throws if the rest is not there.
      const auto [name, rest] = Text::SplitOnce(path.substr(1), "/");
      for (const Ref<SceneObject> root : roots_) {
        if (root->Name() == name) return FindBelow(*root, rest);
      }
    } else if (path.starts_with('#')) {
      // The nearest one: this object or below it, then each ancestor or below it, then anywhere in the file.
      for (const SceneObject* origin = current_.Get(); origin; origin = origin->Parent()) {
        if (const auto found = TryFindBelow(*origin, path, true)) return found;
      }
      for (const Ref<SceneObject> root : roots_) {
        if (const auto found = TryFindBelow(*root, path, true)) return found;
      }
    }
    // A plain path starts at the object whose fields are being read. A '#' path without a match
    // ends here too, and FindBelow raises the error.
    return FindBelow(*current_, path);
  }

  // "path" is the object or its first component of the wanted type; "path:Type" chooses the component.
  Value Resolve(std::string_view reference, const Type& wanted) const {
    const auto [path, component] = Text::SplitOnce(reference, ":");
    const Ref<SceneObject> object = FindObject(path);
    // Without a ':' part, a wanted type of SceneObject or a base of it, such as Object, means the
    // object itself.
    if (component.empty() && ClassType<SceneObject>().IsA(wanted)) return ToValue(object);
    const auto [name, number] = Text::SplitOnce(component, "#");
    // "door:Type#2" is the second component of that type on "door", and "door:#2" the second of
    // the wanted type. Unlike TryComponentFor, this adds no component and does not filter out
    // derived types.
    const Type& type = name.empty() ? wanted : FindComponentType(name);
    const auto found = object->FindComponents(type);
    if (found.empty()) throw FormatError(Format("'{0}' has no {1}", object->Path(), type));
    return ToValue(At(found, number.empty() ? 0 : Parse<int32_t>(number) - int64_t{1}));
  }

  std::optional<Value> ReadReference(const Json& json, const Type& type) override {
    // Content comes first: asset locations and '@' texts must not be taken for paths within the
    // scene.
    if (auto loaded = ContentReader::ReadReference(json, type)) return loaded;
    // An interface of components has no constructor and is no plain struct.
    const bool interface = type.Kind() == TypeKind::Class && !type.is_plain && type.Constructors().overloads.empty();
    if (!json.is_string() || !(type.is_handle || interface)) return std::nullopt;
    return Resolve(json.get<std::string>(), type);
  }

  void ReadEvent(const Json& json, const Value& event) override {
    if (!json.is_array()) throw FormatError("listeners are written as an array");
    if (event.IsNil()) throw FormatError("the event does not exist");
    // Authored listeners that are already there, as on a template's copy, are dropped, so the
    // array replaces them instead of adding to them.
    event.GetType()->event->Get(event).ClearAuthored();
    for (const Json& listener : json) ReadListener(listener).AddTo(event);
  }

  AuthoredListener ReadListener(const Json& json) {
    AuthoredListener listener{Resolve(RequiredMember<std::string>(json, "target"), ClassType<Object>())};
    const Type& type = *listener.target.GetType();
    const auto name = RequiredMember<std::string>(json, "call");
    // A method wins over a field or property of the same name.
    listener.method = type.FindMethod(name);
    if (!listener.method) listener.field = type.FindField(name);
    if (!listener.method && !listener.field)
      throw FormatError(Format("{0} has no method or property '{1}'", type, name));
    // Read last, since the type to read it as depends on the method or field just found.
    if (json.contains("with")) listener.argument = Read(json["with"], ArgumentType(listener));
    return listener;
  }

  static const Type& ArgumentType(const AuthoredListener& listener) {
    if (listener.field) return listener.field->GetType();
    for (const Overload& overload : listener.method->overloads) {
      // The parameters of an instance method begin with the object itself, so its first argument
      // is at index 1, that of a static one at 0. The first overload that has such an argument
      // decides the type.
      const size_t first = overload.is_static ? 0 : 1;
      if (overload.parameters.size() > first) return overload.parameters[first].type();
    }
    throw FormatError(Format("'{0}' takes no argument", listener.method->FullName()));
  }

  Scene& scene_;
  std::vector<Ref<SceneObject>> roots_;
  std::vector<Pending> pending_;
  // Where relative paths start. Only FillFields sets it, so no path can be resolved while objects
  // are still being built.
  Ref<SceneObject> current_;
};

}  // namespace

std::optional<Value> ContentReader::ReadReference(const Json& json, const Type& type) {
  if (!json.is_string()) return std::nullopt;
  const auto& text = json.get_ref<const std::string&>();
  // For an asset type any text is a location. For a handle plain text could be a path in the
  // scene, so content is marked: "@ui/button" loads "ui/button". Load makes a missing file an
  // error.
  if (type.IsA(ClassType<Asset>())) return content_.Load(text, type);
  if (type.is_handle && text.starts_with('@')) return content_.Load(text.substr(1), type);
  return std::nullopt;
}

void ReadScene(ContentLibrary& content, const std::string& path, Scene& scene) {
  const Json json = ParseJson(content.Read(path), path);
  ReadAt(path, [&] {
    // "objects" has to be the only key, so a stray one beside it is reported.
    if (!FindMember(json, "objects") || json.size() != 1)
      throw FormatError("a scene is written as { \"objects\": [ ... ] }");
    SceneReader reader(content, scene);
    for (const Json& root : ArrayMember(json, "objects")) reader.AddRoot(root, "SceneObject");
    reader.FillFields();
  });
}

Ref<SceneObject> ReadTemplate(ContentLibrary& content, const std::string& path) {
  const Json json = ParseJson(content.Read(path), path);
  SceneReader reader(content, SceneManager::Workshop());
  // Destroys the unfinished tree if a step below throws. The reader is declared earlier and so is
  // still alive when this runs.
  ScopeExit discard([&] {
    for (const Ref<SceneObject> root : reader.Roots()) DestroyImmediate(root);
  });
  ReadAt(path, [&] {
    reader.AddRoot(json, Text::SplitOnce(Paths::FileName(path), ".").first);
    reader.FillFields();
  });
  discard.Dismiss();
  // There is exactly one root: AddRoot ran once, and only a Build without a parent adds to the
  // list.
  return reader.Roots().front();
}

const Type& FindComponentType(std::string_view name) {
  const auto is_component = [](const Type* type) { return type && type->IsA(ClassType<Component>()); };
  // A full name settles it at once; a last name is tried only when that finds no component.
  if (const Type* type = Types().Find(name); is_component(type)) return *type;
  std::vector<const Type*> matches = Types().FindByLastName(name);
  // Other types of that name go before the count, so they cannot make a component's name
  // ambiguous.
  std::erase_if(matches, std::not_fn(is_component));
  for (const Type* type : matches) {
    // Among several matches the first one under "Engine." wins, so a short name keeps meaning the
    // built-in component when another namespace has one too.
    if (matches.size() == 1 || type->Name().starts_with("Engine.")) return *type;
  }
  if (matches.empty()) throw FormatError(Format("there is no component '{0}'", name));
  throw FormatError(Format("'{0}' could be {1}", name, Text::Join(" or ", matches)));
}

}  // namespace Engine
