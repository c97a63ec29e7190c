// Making, finding and furnishing scene objects. Their place in the tree and their end are in scene_object_tree.cpp.

#include "platform/scene/scene_object.h"

#include "platform/base/text.h"
#include "platform/reflect/describe.h"
#include "platform/scene/authored_listener.h"
#include "platform/scene/lifecycle.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// A query for Component itself matches each one, even if the described bases of its type do not
// lead there.
bool Is(const Component& component, const Type& type) {
  return component.GetType().IsA(type) || &type == &ClassType<Component>();
}

}  // namespace

SceneObject::SceneObject(std::string name) : name_(std::move(name)) {
  // Takes slot 0, where ReplaceTransform expects it; components_ owns it and transform_ only
  // points at it.
  transform_ = &static_cast<Transform&>(*components_.emplace_back(std::make_unique<Transform>()));
  transform_->object_ = this;
  transform_->type_ = &ClassType<Transform>();
}

SceneObject::~SceneObject() = default;

Ref<SceneObject> SceneObject::CreateIn(Scene& scene, std::string name) {
  SceneObject& object = *scene.roots_.emplace_back(new SceneObject(std::move(name)));
  object.scene_ = &scene;
  // A root has no parent and active_self_ starts true, so the scene alone decides.
  object.active_ = scene.IsLoaded();
  return object;
}

Ref<SceneObject> SceneObject::Create(std::string name, Ref<Transform> parent) {
  const Ref<SceneObject> object = CreateIn(SceneManager::ActiveScene(), std::move(name));
  if (parent) object->MoveUnder(&parent->GetObject(), false);
  return object;
}

Ref<SceneObject> SceneObject::Find(std::string_view path) {
  const bool from_roots = path.starts_with('/');
  // "/Ship/Deck/Gun" gives first "Ship" and rest "Deck/Gun": from_roots counts as 1 in substr and
  // so drops the slash. Without the slash, "Ship" may lie at any depth.
  const auto [first, rest] = Text::SplitOnce(path.substr(from_roots), "/");
  for (const Ref<SceneObject> object : SceneManager::AllObjects(false)) {
    if (object->name_ != first || (from_roots && object->parent_)) continue;
    const Ref<Transform> found = object->transform_->Find(rest);
    // AllObjects vouches only for the object the path starts at; one further down may be inactive,
    // and then the search goes on with the next start.
    if (found && found->GetObject().active_) return found->GetObject();
  }
  return nullptr;
}

std::vector<Ref<SceneObject>> SceneObject::FindAllWithTag(std::string_view tag) {
  auto objects = SceneManager::AllObjects(false);
  std::erase_if(objects, [&](Ref<SceneObject> object) { return object->tag_ != tag; });
  return objects;
}

Ref<SceneObject> SceneObject::FindWithTag(std::string_view tag) {
  const auto objects = FindAllWithTag(tag);
  return objects.empty() ? nullptr : objects.front();
}

void SceneObject::SetLayer(int32_t layer) { layer_ = static_cast<int32_t>(CheckIndex(layer, 32)); }

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + "/" + name_ : name_; }

std::string SceneObject::ToString() const { return name_ + " (Engine.SceneObject)"; }

Ref<Component> SceneObject::AddComponent(const Type& type) {
  if (destroying_) throw InvalidOperationError(Format("'{0}' is being destroyed, and takes no {1}", name_, type));
  // Goes through the bases first, so requirements are inherited: if Turret derives from Weapon and
  // Weapon requires Body, adding Turret adds Body. The lambda cannot name itself, hence `self`.
  const auto add_required = [this](const auto& self, const Type& needy) -> void {
    for (const Type::Base& base : needy.Bases()) self(self, *base.type);
    for (const RequiresComponent* required : needy.attributes.All<RequiresComponent>()) {
      if (!FindComponent(*required->type)) AddComponent(*required->type);
    }
  };
  add_required(add_required, type);
  // Adding the required ones can run callbacks, which may have started to destroy this object.
  if (destroying_) return nullptr;
  // A request that the present transform already meets gives that one, so asking for the plain
  // Transform does not undo a special kind.
  if (transform_->GetType().IsA(type)) return transform_;
  const Ref<Component> component = Attach(type);
  component->Refresh();
  return component;
}

Component& SceneObject::Attach(const Type& type) {
  std::unique_ptr<Object> made = type.make_object ? type.make_object() : nullptr;
  // Covers both a type without make_object and a made object that is no component, since
  // dynamic_cast of null gives null. `made` still owns the object if this throws.
  if (!dynamic_cast<Component*>(made.get()))
    throw ArgumentError(Format("{0} is not a component that can be added", type));
  std::unique_ptr<Component> component(static_cast<Component*>(made.release()));
  component->object_ = this;
  component->type_ = &type;
  if (!dynamic_cast<Transform*>(component.get())) return *components_.emplace_back(std::move(component));
  ReplaceTransform(std::move(component));
  return *transform_;
}

// Swaps the transform within slot 0 and carries the local position, rotation and scale over. The
// values must be copied before the exchange, which gives up ownership of the former one.
void SceneObject::ReplaceTransform(std::unique_ptr<Component> replacement) {
  Transform& former = *transform_;
  former.MarkStale();
  transform_ = static_cast<Transform*>(replacement.get());
  transform_->position_ = former.position_;
  transform_->rotation_ = former.rotation_;
  transform_->scale_ = former.scale_;
  former.Retire();
  World::Get<Lifecycle>().Bury(std::exchange(components_.front(), std::move(replacement)));
  transform_->OnAttached();
  // The children now hang from another transform, so they are told too. The index and the fresh
  // size keep the loop in bounds if OnAttached changes the list.
  for (size_t i = 0; i < children_.size(); ++i) children_[i]->transform_->OnAttached();
}

Ref<Component> SceneObject::FindComponent(const Type& type, Reach reach, bool include_inactive) const {
  Ref<Component> found;
  VisitComponents(reach, include_inactive, [&](Component& component) {
    if (Is(component, type)) found = component;
    // False ends the visit, so the first match in visiting order wins.
    return !found;
  });
  return found;
}

std::vector<Ref<Component>> SceneObject::FindComponents(const Type& type, Reach reach, bool include_inactive) const {
  std::vector<Ref<Component>> found;
  VisitComponents(reach, include_inactive, [&](Component& component) {
    if (Is(component, type)) found.push_back(component);
    return true;
  });
  return found;
}

bool SceneObject::SendMessage(std::string_view method, const Value& argument) {
  bool received = false;
  const Value* const arguments[] = {&argument};
  World::Get<Lifecycle>().ForEach(
      [&](auto& receivers) {
        // Leaves the list of receivers empty, so the result stays false.
        if (!active_) return;
        for (const auto& component : components_) receivers.push_back(*component);
      },
      [&](Component& component) {
        const Method* found = component.GetType().FindMethod(method);
        if (!found) return;
        // Counts having the method, whatever the call then gives.
        received = true;
        CallWithWhatItTakes(*found, ToValue(component), Arguments(arguments));
      });
  return received;
}

}  // namespace Engine
