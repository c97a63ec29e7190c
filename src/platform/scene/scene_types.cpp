/*
 * Puts the engine's scene classes into the TypeRegistry under the names that scripts use.
 * RegisterSceneTypes runs one Describe function after another, and each lists its classes as
 * chains of builder calls. In a chain, Defaults and Transient belong to the member just before
 * them, so a member has to be moved together with these lines. Objects and components share the
 * members added by ObjectMembers, where ObjectOf leads from either to the object that answers.
 * Arguments that name a component type pass through Convert<ComponentType> before a search begins.
 */
#include "platform/scene/scene_types.h"

#include "platform/base/checked.h"
#include "platform/reflect/describe.h"
#include "platform/scene/application.h"
#include "platform/scene/content.h"
#include "platform/scene/scene_file.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/script_task.h"
#include "platform/scene/time.h"

namespace Engine {
namespace {

// Scripts name a component's type by its class or by a string.
struct ComponentType {
  // Lets it be passed on where a const Type& is expected, so the searches need not know how the
  // script named the type.
  operator const Type&() const { return type; }
  const Type& type;
};

}  // namespace

// A specialization must stand in a namespace that encloses its template, so the unnamed namespace
// closes before it and opens again after. The kind is Any because both a string and a type are
// accepted.
template <>
struct Convert<ComponentType> : Detail::ConvertBasic<TypeKind::Any> {
  static ComponentType From(const Value& value) {
    return {value.Kind() == ValueKind::String ? FindComponentType(value.AsString()) : FromValue<const Type&>(value)};
  }
};

namespace {

using Reach = SceneObject::Reach;

SceneObject& ObjectOf(SceneObject& object) { return object; }
SceneObject& ObjectOf(Component& component) { return component.GetObject(); }

// kReach is a template argument and not a parameter, so that each reach has a function of its own
// to register, whose script arguments are just the type and include_inactive.
template <class Self, Reach kReach>
Ref<Component> FindOne(Self& self, ComponentType type, bool include_inactive) {
  return ObjectOf(self).FindComponent(type, kReach, include_inactive);
}

template <class Self, Reach kReach>
std::vector<Ref<Component>> FindAll(Self& self, ComponentType type, bool include_inactive) {
  return ObjectOf(self).FindComponents(type, kReach, include_inactive);
}

std::vector<Ref<Component>> FindEverywhere(ComponentType type, bool include_inactive) {
  std::vector<Ref<Component>> found;
  // include_inactive is used up here, in choosing objects; the inner search runs with its
  // defaults. Matches of one object stay together in the result.
  for (const Ref<SceneObject> object : SceneManager::AllObjects(include_inactive)) {
    for (const Ref<Component> component : object->FindComponents(type)) found.push_back(component);
  }
  return found;
}

// What an object and each of its components answer alike.
template <class Self>
ClassBuilder<Self> ObjectMembers(ClassBuilder<Self> builder) {
  // Writing a component's Name or Tag goes through ObjectOf and so changes its object's.
  // GetComponent and GetComponents pass false for include_inactive and do not offer it; the
  // searches through children and parents do, with false as default. The builder is returned so
  // that the caller can go on with members of its own class. Its type depends on Self, which is
  // why the calls need the word template.
  return builder
      .template Property<&Self::Name, [](Self& self, std::string name) { ObjectOf(self).SetName(std::move(name)); }>(
          "Name")
      .Transient()
      .template Property<[](Self& self) { return ObjectOf(self).Tag(); },
                         [](Self& self, std::string tag) { ObjectOf(self).SetTag(std::move(tag)); }>("Tag")
      .Transient()
      .template Property<&Self::GetTransform>("Transform")
      .template Property<[](Self& self) -> SceneObject& { return ObjectOf(self); }>("SceneObject")
      .template Method<[](Self& self, std::string_view tag) { return ObjectOf(self).Tag() == tag; }>("CompareTag")
      .template Method<[](Self& self, ComponentType type) { return FindOne<Self, Reach::Own>(self, type, false); }>(
          "GetComponent")
      .template Method<[](Self& self, ComponentType type) { return FindAll<Self, Reach::Own>(self, type, false); }>(
          "GetComponents")
      .template Method<&FindOne<Self, Reach::Children>>("GetComponentInChildren")
      .Defaults(false)
      .template Method<&FindAll<Self, Reach::Children>>("GetComponentsInChildren")
      .Defaults(false)
      .template Method<&FindOne<Self, Reach::Parents>>("GetComponentInParent")
      .Defaults(false)
      .template Method<&FindAll<Self, Reach::Parents>>("GetComponentsInParent")
      .Defaults(false)
      .template Method<[](Self& self, std::string_view method, const Value& argument) {
        return ObjectOf(self).SendMessage(method, argument);
      }>("SendMessage");
}

void DescribeObjects(TypeRegistry& types) {
  // Destroy without a delay passes 0 and still goes through DestroyLater, while DestroyImmediate
  // acts inside the call. Instantiate is entered twice: the first parameter, an object or a
  // component, tells the two apart.
  types.Extend<Object>()
      .Static<&Destroy>("Destroy")
      .Defaults(0.0f)
      .Static<&DestroyImmediate>("DestroyImmediate")
      .Static<[](SceneObject& original, Ref<Transform> parent, bool stays) {
        return Instantiate(original, parent, stays);
      }>("Instantiate")
      .Defaults(false)
      .Static<[](Component& original, Ref<Transform> parent, bool stays) {
        return InstantiateComponent(original, parent, stays);
      }>("Instantiate")
      .Defaults(false)
      .Static<&FindEverywhere>("FindObjectsOfType")
      .Defaults(false)
      .Static<[](ComponentType type, bool include_inactive) {
        // The whole search runs even though one match is wanted, so this costs as much as
        // FindObjectsOfType. No match gives null.
        const auto found = FindEverywhere(type, include_inactive);
        return found.empty() ? nullptr : found.front();
      }>("FindObjectOfType")
      .Defaults(false);

  // ActiveSelf can be set, but ActiveInHierarchy has no setter, since it follows from the parents
  // and the scene as well.
  ObjectMembers(types.Class<SceneObject, Object>("Engine.SceneObject"))
      .Factory<&SceneObject::Create>()
      .Defaults("SceneObject", nullptr)
      .Property<&SceneObject::Layer, &SceneObject::SetLayer>("Layer")
      .Property<&SceneObject::ActiveSelf, &SceneObject::SetActive>("ActiveSelf")
      .Property<&SceneObject::ActiveInHierarchy>("ActiveInHierarchy")
      .Property<&SceneObject::GetScene>("Scene")
      .Property<&SceneObject::Path>("Path")
      .Property<&SceneObject::IsPersistent>("IsPersistent")
      .Method<&SceneObject::SetActive>("SetActive")
      .Method<&SceneObject::MakePersistent>("MakePersistent")
      .Method<[](SceneObject& object, ComponentType type) { return object.AddComponent(type); }>("AddComponent")
      .Static<&SceneObject::Find>("Find")
      .Static<&SceneObject::FindWithTag>("FindWithTag")
      .Static<&SceneObject::FindAllWithTag>("FindAllWithTag");

  // StopCoroutine ignores the component it is called on: it stops the task it is given, whoever
  // started it.
  ObjectMembers(types.Class<Component, Object>("Engine.Component"))
      .Property<&Component::Enabled, &Component::SetEnabled>("Enabled")
      .Transient()
      .Property<&Component::IsActiveAndEnabled>("IsActiveAndEnabled")
      .Method<[](Component& component, std::shared_ptr<Callable> step /*function() -> wait: any*/) {
        // Tested out here because RunScriptSteps is a coroutine: an error raised inside it would
        // be stored in the task and not reach the caller.
        if (!step) ThrowNullReference("the function");
        // The argument is evaluated first, and a task starts at once, so the script's first step
        // has run before StartCoroutine is entered.
        return component.StartCoroutine(RunScriptSteps(std::move(step)));
      }>("StartCoroutine")
      .Method<[](Component&, const TaskHandle& task) { task.Stop(); }>("StopCoroutine")
      .Method<&Component::StopAllCoroutines>("StopAllCoroutines")
      .Method<&Component::Invoke>("Invoke")
      .Method<&Component::CancelInvoke>("CancelInvoke")
      .Defaults("")
      .Method<&Component::IsInvoking>("IsInvoking")
      .Defaults("");

  // RunScriptSteps looks for the name IsDone on what a script yields, so one coroutine can wait
  // for another by yielding its task.
  types.Class<TaskHandle>("Engine.Task").Property<&TaskHandle::IsDone>("IsDone").Method<&TaskHandle::Stop>("Stop");
  // WaitForSeconds(0.5) leaves real_time false and so waits by Seconds; a second argument of true
  // picks RealSeconds.
  types.Class<WaitForSeconds>("Engine.WaitForSeconds").Constructor<float, bool>().Defaults(false);
}

// Among the properties with a setter, just the local position, rotation and scale lack Transient;
// the angles and world values restate these three. Assigning Parent goes through a lambda, as a
// setter takes one value and SetParent two; the method form defaults the second to true.
void DescribeTransform(TypeRegistry& types) {
  types.Class<Transform, Component>("Engine.Transform")
      .Property<&Transform::LocalPosition, &Transform::SetLocalPosition>("LocalPosition")
      .Property<&Transform::LocalRotation, &Transform::SetLocalRotation>("LocalRotation")
      .Property<&Transform::LocalScale, &Transform::SetLocalScale>("LocalScale")
      .Property<&Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles>("LocalEulerAngles")
      .Transient()
      .Property<&Transform::Position, &Transform::SetPosition>("Position")
      .Transient()
      .Property<&Transform::Rotation, &Transform::SetRotation>("Rotation")
      .Transient()
      .Property<&Transform::EulerAngles, &Transform::SetEulerAngles>("EulerAngles")
      .Transient()
      .Property<&Transform::Parent, [](Transform& self, Ref<Transform> parent) { self.SetParent(parent); }>("Parent")
      .Transient()
      .Property<&Transform::LossyScale>("LossyScale")
      .Property<&Transform::Right>("Right")
      .Property<&Transform::Up>("Up")
      .Property<&Transform::Forward>("Forward")
      .Property<&Transform::LocalToWorld>("LocalToWorld")
      .Property<&Transform::WorldToLocal>("WorldToLocal")
      .Property<&Transform::Root>("Root")
      .Property<&Transform::ChildCount>("ChildCount")
      .Property<&Transform::Children>("Children")
      .Method<&Transform::SetParent>("SetParent")
      .Defaults(true)
      .Method<&Transform::IsChildOf>("IsChildOf")
      .Method<&Transform::GetChild>("GetChild")
      .Method<&Transform::Find>("Find")
      .Method<&Transform::GetSiblingIndex>("GetSiblingIndex")
      .Method<&Transform::SetSiblingIndex>("SetSiblingIndex")
      .Method<&Transform::SetAsFirstSibling>("SetAsFirstSibling")
      .Method<&Transform::SetAsLastSibling>("SetAsLastSibling")
      .Method<&Transform::TransformPoint>("TransformPoint")
      .Method<&Transform::InverseTransformPoint>("InverseTransformPoint")
      .Method<&Transform::TransformVector>("TransformVector")
      .Method<&Transform::InverseTransformVector>("InverseTransformVector")
      .Method<&Transform::TransformDirection>("TransformDirection")
      .Method<&Transform::InverseTransformDirection>("InverseTransformDirection")
      .Method<&Transform::Translate>("Translate")
      .Method<&Transform::Rotate>("Rotate")
      .Method<&Transform::LookAt>("LookAt");
}

void DescribeContent(TypeRegistry& types) {
  types.Class<Asset>("Engine.Asset")
      .Property<&Asset::Name, &Asset::SetName>("Name")
      .Method<[](const Asset& asset) { return asset.Name(); }>("ToString");
  types.Class<TextAsset, Asset>("Engine.TextAsset")
      .With(Importer{{".lua", ".bytes", ".txt", ".json", ".csv"},
                     [](ImportedFile& file) -> std::shared_ptr<Asset> {
                       // Takes the bytes out of the file instead of copying them, so file.bytes
                       // must not be relied on afterwards.
                       return std::make_shared<TextAsset>(std::move(file.bytes));
                     }})
      .Constructor<Bytes>()
      .Property<&TextAsset::GetBytes>("Bytes")
      .Property<&TextAsset::Text>("Text");
  types.StaticClass("Engine.Resources")
      .Static<[](std::string_view location, const Type* type) {
        // A null type stands for Asset, the base class.
        return Resources::Library().TryLoad(location, type ? *type : ClassType<Asset>());
      }>("Load")
      .Static<[] { Resources::Library().UnloadUnused(); }>("UnloadUnusedAssets");

  types.Enum<LoadSceneMode>("Engine.LoadSceneMode");
  types.Class<Scene, Object>("Engine.Scene")
      .Property<&Scene::Name>("Name")
      .Property<&Scene::IsLoaded>("IsLoaded")
      .Property<&Scene::RootObjects>("RootObjects");
  types.StaticClass("Engine.SceneManager")
      .Static<[](std::string_view name, LoadSceneMode mode) { return SceneManager::LoadScene(name, mode); }>(
          "LoadScene")
      .Defaults(LoadSceneMode::Single)
      .Static<&SceneManager::UnloadScene>("UnloadScene")
      .Static<&SceneManager::GetSceneByName>("GetSceneByName")
      .StaticProperty<&SceneManager::ActiveScene>("ActiveScene")
      .Static<&SceneManager::SetActiveScene>("SetActiveScene")
      .StaticProperty<&SceneManager::LoadedScenes>("LoadedScenes")
      .StaticProperty<&SceneManager::SceneLoaded>("SceneLoaded");
}

void DescribeApplication(TypeRegistry& types) {
  // Only the last three can be written; the others are readings.
  types.StaticClass("Engine.Time")
      .StaticProperty<&Time::DeltaTime>("DeltaTime")
      .StaticProperty<&Time::UnscaledDeltaTime>("UnscaledDeltaTime")
      .StaticProperty<&Time::Now>("Now")
      .StaticProperty<&Time::UnscaledTime>("UnscaledTime")
      .StaticProperty<&Time::RealtimeSinceStartup>("RealtimeSinceStartup")
      .StaticProperty<&Time::FrameCount>("FrameCount")
      .StaticProperty<&Time::TimeScale, &Time::SetTimeScale>("TimeScale")
      .StaticProperty<&Time::FixedDeltaTime, &Time::SetFixedDeltaTime>("FixedDeltaTime")
      .StaticProperty<&Time::MaximumDeltaTime, &Time::SetMaximumDeltaTime>("MaximumDeltaTime");

  // TargetFrameRate alone has a setter here, and Quit without an argument passes 0.
  types.Class<Application>("Engine.Application")
      .StaticProperty<&Application::Name>("Name")
      .StaticProperty<&Application::Identifier>("Identifier")
      .StaticProperty<&Application::Version>("Version")
      .StaticProperty<&Application::IsPlaying>("IsPlaying")
      .StaticProperty<&Application::IsPaused>("IsPaused")
      .StaticProperty<&Application::IsFocused>("IsFocused")
      .StaticProperty<&Application::TargetFrameRate, &Application::SetTargetFrameRate>("TargetFrameRate")
      .StaticProperty<&Application::Quitting>("Quitting")
      .Static<&Application::Quit>("Quit")
      .Defaults(0);
}

}  // namespace

// The order lets a base be registered before a class that names it: DescribeTransform derives
// Transform from Component, which DescribeObjects has added.
void RegisterSceneTypes(TypeRegistry& types) {
  DescribeObjects(types);
  DescribeTransform(types);
  DescribeContent(types);
  DescribeApplication(types);
  DescribeDevice(types);
}

}  // namespace Engine
