// A scene object's place in the tree, its activity and its end. Each operation first brings the whole tree into its new
// state and only then runs callbacks, which may therefore change anything.

#include <algorithm>

#include "platform/base/format.h"
#include "platform/scene/lifecycle.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// Walks recurse, so a script must not be able to make the tree arbitrarily deep.
constexpr int kMaxDepth = 256;

// Counts the object itself, so null gives 0, a root 1 and its child 2.
int Depth(const SceneObject* object) { return object ? 1 + Depth(object->Parent()) : 0; }

int Height(const SceneObject& object) {
  int below = 0;
  for (const auto& child : object.Children()) below = std::max(below, Height(*child));
  return below + 1;
}

void GatherComponents(const SceneObject& object, std::vector<Ref<Component>>& into) {
  for (const auto& component : object.Components()) into.push_back(*component);
}

// A parent flattened to 0 on an axis has no local scale that undoes it; 0 is given there, where
// the division would give infinity or NaN.
float Ratio(float part, float whole) { return whole != 0 ? part / whole : 0; }

}  // namespace

// A child asks upwards, so scene_ matters for a root alone. With neither parent nor scene, as
// Unlink leaves an object, the answer is the Workshop.
Scene& SceneObject::GetScene() const {
  if (parent_) return parent_->GetScene();
  return scene_ ? *scene_ : SceneManager::Workshop();
}

bool SceneObject::IsPersistent() const { return &GetScene() == &SceneManager::PersistentScene(); }

void SceneObject::MakePersistent() { transform_->Root().GetObject().MoveTo(SceneManager::PersistentScene()); }

// The list that owns this object, chosen by parent_ and scene_. Ask for it before those change to
// find the old place, and after to find the new one.
SceneObject::List& SceneObject::Siblings() const { return parent_ ? parent_->children_ : GetScene().roots_; }

int32_t SceneObject::SiblingIndex() const {
  // From the back: it is mostly the newest object that moves.
  const List& siblings = Siblings();
  const auto found =
      std::find_if(siblings.rbegin(), siblings.rend(), [this](const auto& s) { return s.get() == this; });
  return static_cast<int32_t>(siblings.rend() - found) - 1;
}

void SceneObject::MoveToSiblingIndex(int32_t index) {
  if (destroying_) return;
  List& siblings = Siblings();
  const auto from = siblings.begin() + SiblingIndex();
  // An index out of range, negative ones included, means the last place. In A B C D, moving B to 3
  // rotates the range from B to the end and gives A C D B; moving D to 0 gives D A B C.
  const auto to = index >= 0 && std::cmp_less(index, siblings.size()) ? siblings.begin() + index : siblings.end() - 1;
  if (from == to) return;
  from < to ? std::rotate(from, from + 1, to + 1) : std::rotate(to, from, from + 1);
  if (parent_) parent_->AnnounceChildrenChanged();
}

std::unique_ptr<SceneObject> SceneObject::Unlink() {
  List& siblings = Siblings();
  const auto place = siblings.begin() + SiblingIndex();
  std::unique_ptr<SceneObject> self = std::move(*place);
  siblings.erase(place);
  parent_ = nullptr;
  scene_ = nullptr;
  return self;
}

void SceneObject::Relink(SceneObject* parent, Scene* scene) {
  std::unique_ptr<SceneObject> self = Unlink();
  parent_ = parent;
  scene_ = scene;
  // Siblings() reads the two fields just set, so this finds the new list, where the object goes
  // last.
  Siblings().push_back(std::move(self));
  transform_->MarkStale();
}

void SceneObject::MoveTo(Scene& scene) {
  if (destroying_ || scene_ == &scene) return;
  const Ref<SceneObject> former_parent = parent_;
  Relink(nullptr, &scene);
  if (!former_parent) return RefreshActivity();
  transform_->OnAttached();
  AnnounceMove(former_parent);
}

void SceneObject::MoveUnder(SceneObject* parent, bool world_position_stays) {
  // Clean-up code often hands an object back to a parent that is going too; that is no error.
  if (parent == parent_ || destroying_ || (parent && parent->destroying_)) return;
  // A loop of parents would send GetScene and Depth round without end.
  if (parent && parent->transform_->IsChildOf(*transform_)) {
    throw InvalidOperationError(
        Format("'{0}' cannot become a child of '{1}', which is part of it", name_, parent->name_));
  }
  // A parent at depth 200 takes a subtree 56 high, but not 57. Both checks come before any change,
  // so a refused move leaves the tree as it was.
  if (Depth(parent) + Height(*this) > kMaxDepth) {
    throw InvalidOperationError(Format("Objects cannot be nested more than {0} deep", kMaxDepth));
  }

  const Ref<SceneObject> former_parent = parent_;
  // World values are read while the old parent still counts; after Relink they would be measured
  // under the new one.
  const Vector3 position = transform_->Position();
  const Quaternion rotation = transform_->Rotation();
  const Vector3 scale = transform_->LossyScale();
  // GetScene() is evaluated before Relink clears the old link, so an object that becomes a root
  // stays in its scene.
  Relink(parent, parent ? nullptr : &GetScene());
  transform_->OnAttached();
  if (world_position_stays) {
    const Vector3 above = parent ? parent->transform_->LossyScale() : Vector3::One();
    // A world scale of 2 under a parent of 4 becomes a local 0.5.
    transform_->SetLocalScale({Ratio(scale.x, above.x), Ratio(scale.y, above.y), Ratio(scale.z, above.z)});
    transform_->SetRotation(rotation);
    transform_->SetPosition(position);
  }
  AnnounceMove(former_parent);
}

void SceneObject::AnnounceMove(Ref<SceneObject> former_parent) {
  // Noted before the callbacks in RefreshActivity, which may move the object again or destroy
  // either parent; hence the tests below.
  const Ref<SceneObject> new_parent = parent_;
  const bool was_active = active_;
  RefreshActivity();
  if (was_active && active_) {
    World::Get<Lifecycle>().ForEach(
        [this](auto& moved) {
          Walk(false, [&](SceneObject& object) { return GatherComponents(object, moved), true; });
        },
        [](Component& component) {
          if (component.created_) component.OnTransformParentChanged();
        });
  }
  if (former_parent) former_parent->AnnounceChildrenChanged();
  if (new_parent) new_parent->AnnounceChildrenChanged();
}

void SceneObject::AnnounceChildrenChanged() {
  if (destroying_) return;
  World::Get<Lifecycle>().ForEach([this](auto& own) { GatherComponents(*this, own); },
                                  [](Component& component) {
                                    if (component.created_) component.OnTransformChildrenChanged();
                                  });
}

void SceneObject::SetActive(bool active) {
  active_self_ = active;
  RefreshActivity();
}

void SceneObject::RefreshActivity() {
  // A root has its scene in place of a parent, so it is inactive while that is not loaded or there
  // is none.
  const bool above = parent_ ? parent_->active_ : scene_ && scene_->IsLoaded();
  if (active_ == (above && active_self_ && !destroying_)) return;
  World::Get<Lifecycle>().ForEach([&](auto& affected) { MarkActivity(above, affected); },
                                  [](Component& component) { component.Refresh(); });
}

void SceneObject::MarkActivity(bool above, std::vector<Ref<Component>>& affected) {
  const bool active = above && active_self_ && !destroying_;
  // Children derive from this state, so an unchanged object ends the walk: switching a parent on
  // skips a child with active_self_ false, and all beneath it.
  if (std::exchange(active_, active) == active) return;
  GatherComponents(*this, affected);
  for (const auto& child : children_) child->MarkActivity(active, affected);
}

void SceneObject::DestroyTree() {
  if (destroying_) return;
  Lifecycle& lifecycle = World::Get<Lifecycle>();
  // Marked ahead of the callbacks, so that a nested destroy returns at once, moves are refused and
  // RefreshActivity switches the whole tree off.
  Walk(true, [](SceneObject& object) { return object.destroying_ = true; });
  RefreshActivity();
  lifecycle.ForEach(
      [this](auto& all) { Walk(true, [&](SceneObject& object) { return GatherComponents(object, all), true; }); },
      [](Component& component) { component.RunOnDestroy(); });
  // A callback has destroyed an ancestor, and this tree with it.
  if (!IsAlive()) return;

  Walk(true, [](SceneObject& object) {
    for (const auto& component : object.components_) component->Retire();
    object.Retire();
    return true;
  });
  // Unlink clears parent_, so it is read first. A parent that is itself being destroyed ignores
  // the announcement.
  const Ref<SceneObject> former_parent = parent_;
  lifecycle.Bury(Unlink());
  if (former_parent) former_parent->AnnounceChildrenChanged();
}

void SceneObject::DestroyComponent(Component& component) {
  if (component.destroying_) return;
  component.RunOnDestroy();
  if (!component.IsAlive()) return;
  component.Retire();
  // Searched for after RunOnDestroy, which may have changed the list.
  const auto place = std::ranges::find(components_, &component, &std::unique_ptr<Component>::get);
  World::Get<Lifecycle>().Bury(std::move(*place));
  components_.erase(place);
}

static void CheckDestructible(Ref<Object> object) {
  // A Transform is a Component too, so it must be turned away before the broader test accepts it.
  if (object.As<Transform>()) throw InvalidOperationError("A transform goes only with its object: destroy that");
  if (!object.As<SceneObject>() && !object.As<Component>())
    throw ArgumentError(object.ToString() + " cannot be destroyed");
}

void Destroy(Ref<Object> object, float delay) {
  if (!object) return;
  CheckDestructible(object);
  World::Get<Lifecycle>().DestroyLater(*object, delay);
}

void DestroyImmediate(Ref<Object> object) {
  if (!object) return;
  CheckDestructible(object);
  if (const auto component = object.As<Component>()) return component->GetObject().DestroyComponent(*component);
  object.As<SceneObject>()->DestroyTree();
}

}  // namespace Engine
