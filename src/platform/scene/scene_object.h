// A named node of a scene, with a transform, components and children. The scene owns it; hold it by Ref.
//
// A component query takes any base class or interface, and goes depth first in child order, starting with the object
// itself. It leaves out inactive objects below or above that one unless told otherwise.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/transform.h"

namespace Engine {

class Scene;

class SceneObject final : public Object {
 public:
  using List = std::vector<std::unique_ptr<SceneObject>>;
  static constexpr std::string_view kUntagged = "Untagged";

  // An active, empty object: a root of the active scene, or the last child of `parent`, at its origin.
  static Ref<SceneObject> Create(std::string name = "SceneObject", Ref<Transform> parent = nullptr);
  // The first active object with this name, or with this path of names; a leading "/" starts at the roots.
  static Ref<SceneObject> Find(std::string_view path);
  static std::vector<Ref<SceneObject>> FindAllWithTag(std::string_view tag);
  static Ref<SceneObject> FindWithTag(std::string_view tag);
  ~SceneObject() override;

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }
  int32_t Layer() const { return layer_; }
  // From 0 to 31.
  void SetLayer(int32_t layer);
  // The names from its root down to it.
  std::string Path() const;
  std::string ToString() const override;

  bool ActiveSelf() const { return active_self_; }
  // Never true of a template.
  bool ActiveInHierarchy() const { return active_; }
  void SetActive(bool active);
  Scene& GetScene() const;
  // Its whole tree then survives the loading of another scene.
  void MakePersistent();
  bool IsPersistent() const;

  Transform& GetTransform() const { return *transform_; }
  // Direct views, for walks that run no callbacks.
  SceneObject* Parent() const { return parent_; }
  const List& Children() const { return children_; }
  std::span<const std::unique_ptr<Component>> Components() const { return components_; }
  // Calls `visit` for this object and those below it until it answers false. It must not change the tree.
  template <class Visit>
  bool Walk(bool include_inactive, Visit&& visit) const {
    if (!visit(const_cast<SceneObject&>(*this))) return false;
    for (const auto& child : children_) {
      if ((include_inactive || child->active_self_) && !child->Walk(include_inactive, visit)) return false;
    }
    return true;
  }

  // Adds what the type requires first. A kind of Transform takes the place of the plain one, whose Refs go false.
  template <class T>
  Ref<T> AddComponent() {
    static_assert(std::derived_from<T, Component> && std::is_default_constructible_v<T>);
    return Ref<T>::FromHandle(AddComponent(ClassType<T>()).GetHandle());
  }
  Ref<Component> AddComponent(const Type& type);
  template <class T>
  Ref<T> GetOrAddComponent() {
    const Ref<T> found = GetComponent<T>();
    return found ? found : AddComponent<T>();
  }

  template <class T>
  Ref<T> GetComponent() const {
    return First<T>(Reach::Own, false);
  }
  template <class T>
  Ref<T> GetComponentInChildren(bool include_inactive = false) const {
    return First<T>(Reach::Children, include_inactive);
  }
  template <class T>
  Ref<T> GetComponentInParent(bool include_inactive = false) const {
    return First<T>(Reach::Parents, include_inactive);
  }
  template <class T>
  std::vector<Ref<T>> GetComponents() const {
    return All<T>(Reach::Own, false);
  }
  template <class T>
  std::vector<Ref<T>> GetComponentsInChildren(bool include_inactive = false) const {
    return All<T>(Reach::Children, include_inactive);
  }
  template <class T>
  std::vector<Ref<T>> GetComponentsInParent(bool include_inactive = false) const {
    return All<T>(Reach::Parents, include_inactive);
  }

  // The same queries by description.
  enum class Reach { Own, Children, Parents };
  Ref<Component> FindComponent(const Type& type, Reach reach = Reach::Own, bool include_inactive = false) const;
  std::vector<Ref<Component>> FindComponents(const Type& type, Reach reach = Reach::Own,
                                             bool include_inactive = false) const;

  // Calls the described method of that name on each component that has one, with the argument if it takes one. False
  // when none had. An inactive object gets no messages.
  bool SendMessage(std::string_view method, const Value& argument = {});

  // A root of `scene`, which need not be loaded yet: how scene files and clones build a tree before anything runs.
  static Ref<SceneObject> CreateIn(Scene& scene, std::string name);
  // Makes it a root of that scene, keeping its local values.
  void MoveTo(Scene& scene);

 private:
  friend class Scene;
  friend class Transform;
  friend void DestroyImmediate(Ref<Object> object);

  explicit SceneObject(std::string name);

  template <class Visit>
  void VisitComponents(Reach reach, bool include_inactive, Visit visit) const {
    const auto own = [&](const SceneObject& object) {
      for (const auto& component : object.components_) {
        if (!visit(*component)) return false;
      }
      return true;
    };
    if (reach == Reach::Children) return void(Walk(include_inactive, own));
    if (!own(*this) || reach == Reach::Own) return;
    for (const SceneObject* above = parent_; above; above = above->parent_) {
      if ((include_inactive || above->active_) && !own(*above)) return;
    }
  }

  template <class T>
  Ref<T> First(Reach reach, bool include_inactive) const {
    Handle found;
    VisitComponents(reach, include_inactive, [&](Component& component) {
      if (dynamic_cast<T*>(&component)) found = component.GetHandle();
      return !found.IsSet();
    });
    return Ref<T>::FromHandle(found);
  }

  template <class T>
  std::vector<Ref<T>> All(Reach reach, bool include_inactive) const {
    std::vector<Ref<T>> found;
    VisitComponents(reach, include_inactive, [&](Component& component) {
      if (dynamic_cast<T*>(&component)) found.push_back(Ref<T>::FromHandle(component.GetHandle()));
      return true;
    });
    return found;
  }

  Component& Attach(const Type& type);
  void ReplaceTransform(std::unique_ptr<Component> replacement);

  List& Siblings() const;
  int32_t SiblingIndex() const;
  void MoveToSiblingIndex(int32_t index);
  void MoveUnder(SceneObject* parent, bool world_position_stays);
  void Relink(SceneObject* parent, Scene* scene);
  std::unique_ptr<SceneObject> Unlink();
  void AnnounceMove(Ref<SceneObject> former_parent);
  void AnnounceChildrenChanged();

  void RefreshActivity();
  void MarkActivity(bool above, std::vector<Ref<Component>>& affected);
  void DestroyTree();
  void DestroyComponent(Component& component);

  std::string name_;
  std::string tag_{kUntagged};
  int32_t layer_ = 0;
  bool active_self_ = true;
  bool active_ = false;
  bool destroying_ = false;
  SceneObject* parent_ = nullptr;
  Scene* scene_ = nullptr;  // Of a root.
  Transform* transform_ = nullptr;
  std::vector<std::unique_ptr<Component>> components_;  // The transform first.
  List children_;
};

// Both take a scene object, with all below it, or a component, and ignore an empty Ref. Destroy waits for the end of
// the frame in which the delay, in scaled seconds, is over.
void Destroy(Ref<Object> object, float delay = 0);
void DestroyImmediate(Ref<Object> object);

// A deep copy of the stored fields, with references and authored listeners inside the tree pointing at their copies.
// It keeps the original's name, and its local values unless `world_position_stays`.
Ref<SceneObject> Instantiate(Ref<SceneObject> original, Ref<Transform> parent = nullptr,
                             bool world_position_stays = false);

// Copies the component's whole object, and gives the component's copy.
Ref<Component> InstantiateComponent(Ref<Component> original, Ref<Transform> parent, bool world_position_stays);
template <std::derived_from<Component> T>
Ref<T> Instantiate(Ref<T> original, Ref<Transform> parent = nullptr, bool world_position_stays = false) {
  return InstantiateComponent(original, parent, world_position_stays).template As<T>();
}

template <class T>
Ref<T> Component::GetComponent() const {
  return object_->GetComponent<T>();
}
template <class T>
Ref<T> Component::GetComponentInChildren(bool include_inactive) const {
  return object_->GetComponentInChildren<T>(include_inactive);
}
template <class T>
Ref<T> Component::GetComponentInParent(bool include_inactive) const {
  return object_->GetComponentInParent<T>(include_inactive);
}
template <class T>
std::vector<Ref<T>> Component::GetComponents() const {
  return object_->GetComponents<T>();
}
template <class T>
std::vector<Ref<T>> Component::GetComponentsInChildren(bool include_inactive) const {
  return object_->GetComponentsInChildren<T>(include_inactive);
}

}  // namespace Engine
