// Instantiate. The copy is built in the workshop, where no callback runs, and moves to its place when it is complete.

#include <unordered_map>

#include "platform/base/checked.h"
#include "platform/reflect/convert.h"
#include "platform/scene/asset.h"
#include "platform/scene/authored_listener.h"
#include "platform/scene/authoring.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/scene_object.h"

namespace Engine {
namespace {

class Cloner {
 public:
  Ref<SceneObject> Clone(SceneObject& original) {
    const Ref<SceneObject> copy = SceneObject::CreateIn(SceneManager::Workshop(), original.Name());
    ScopeExit discard([&] { DestroyImmediate(copy); });
    CopyTree(original, *copy);
    const Authoring authoring;
    for (const auto& [from, to] : components_) CopyFields(ToValue(from), ToValue(to));
    discard.Dismiss();
    return copy;
  }

  Ref<Object> CopyOf(Handle original) const {
    const auto found = copies_.find(original.Bits());
    return found != copies_.end() ? found->second : nullptr;
  }

 private:
  void CopyTree(const SceneObject& original, SceneObject& copy) {
    copies_[original.GetHandle().Bits()] = copy;
    copy.SetTag(original.Tag());
    copy.SetLayer(original.Layer());
    copy.SetActive(original.ActiveSelf());
    for (size_t i = 0; i < original.Components().size(); ++i) {
      Component& from = *original.Components()[i];
      // It may be there already, because an earlier component requires it.
      const bool present = i < copy.Components().size() && &copy.Components()[i]->GetType() == &from.GetType();
      const Ref<Component> to = present ? copy.Components()[i].get() : copy.AddComponent(from.GetType());
      to->SetEnabled(from.Enabled());
      copies_[from.GetHandle().Bits()] = to;
      components_.emplace_back(from, to);
    }
    for (const auto& child : original.Children()) {
      CopyTree(*child, *SceneObject::Create(child->Name(), copy.GetTransform()));
    }
  }

  void CopyFields(const Value& from, const Value& to) {
    for (const Field* field : from.GetType()->Fields()) {
      const Type& type = field->GetType();
      // Callbacks and script tables belong to whoever set them on the original.
      if (!field->IsStored() || type.Kind() == TypeKind::Function || type.Kind() == TypeKind::Table) continue;
      const Value value = field->Get(from);
      if (type.event) {
        CopyAuthored(value, field->Get(to));
      } else if (field->in_place && type.Kind() == TypeKind::Class && !field->setter) {
        CopyFields(value, field->Get(to));
      } else if (field->setter) {
        field->Set(to, Copy(value));
      }
    }
  }

  void CopyAuthored(const Value& from, const Value& to) {
    if (from.IsNil() || to.IsNil()) return;
    for (const auto& authored : from.GetType()->event->Get(from).Authored()) {
      AuthoredListener copy = *authored;
      copy.target = Copy(copy.target);
      if (copy.argument) copy.argument = Copy(*copy.argument);
      copy.AddTo(to);
    }
  }

  Value Copy(const Value& value) {
    if (!value.IsObject()) return value;
    const Type& type = *value.GetType();
    if (type.is_handle) {
      const Ref<Object> copy = CopyOf(value.Guard());
      return copy ? ToValue(copy) : value;
    }
    if (type.list) return CopyList(value, *type.list);
    if (type.map) return CopyMap(value, *type.map);
    if (type.IsA(ClassType<Asset>()) || !type.HasDefaultConstructor()) return value;
    // A shared record is copied once, however often it is referred to; that also ends a cycle.
    const bool shared = value.Owner() && value.Owner().get() == value.RawAddress();
    if (const auto known = records_.find(value.RawAddress()); shared && known != records_.end()) {
      if (known->second.original.GetType() == &type) return known->second.copy;
    }
    const Value copy = value.Kind() == ValueKind::Struct ? value : type.Create();
    if (shared) records_.insert({value.RawAddress(), {value, copy}});
    if (!type.is_plain || HoldsHandles(type) || value.Kind() != ValueKind::Struct) CopyFields(value, copy);
    return copy;
  }

  static bool HoldsHandles(const Type& type) {
    for (const Field* field : type.Fields()) {
      if (field->IsStored() && field->GetType().is_handle) return true;
    }
    return false;
  }

  Value CopyList(const Value& list, const ListAccess& access) {
    const Value copy = access.Create();
    for (const Value& element : ElementsOf(list)) access.Append(copy, Copy(element));
    return copy;
  }

  Value CopyMap(const Value& map, const MapAccess& access) {
    const Value copy = access.Create();
    for (const Value& key : access.Keys(map)) access.Set(copy, Copy(key), Copy(*access.Find(map, key)));
    return copy;
  }

  struct Record {
    Value original;  // Held so that its address is not used again.
    Value copy;
  };

  std::unordered_map<uint64_t, Ref<Object>> copies_;
  std::unordered_map<const void*, Record> records_;
  std::vector<std::pair<Ref<Component>, Ref<Component>>> components_;
};

void Place(Ref<SceneObject> copy, const Transform& original, Ref<Transform> parent, bool world_position_stays) {
  Transform& transform = copy->GetTransform();
  if (world_position_stays) {
    transform.SetLocalPosition(original.Position());
    transform.SetLocalRotation(original.Rotation());
    transform.SetLocalScale(original.LossyScale());
  }
  if (!parent) return copy->MoveTo(SceneManager::ActiveScene());
  // The parent may refuse it, or be on its way out; the copy must not linger in the workshop then.
  const ScopeExit discard([&] {
    if (copy && !copy->Parent() && !copy->GetScene().IsLoaded()) DestroyImmediate(copy);
  });
  transform.SetParent(parent, world_position_stays);
}

}  // namespace

Ref<SceneObject> Instantiate(Ref<SceneObject> original, Ref<Transform> parent, bool world_position_stays) {
  const Ref<SceneObject> copy = Cloner().Clone(*original);
  Place(copy, original->GetTransform(), parent, world_position_stays);
  return copy;
}

Ref<Component> InstantiateComponent(Ref<Component> original, Ref<Transform> parent, bool world_position_stays) {
  Cloner cloner;
  const Ref<SceneObject> copy = cloner.Clone(original->GetObject());
  const Ref<Component> component = cloner.CopyOf(original.GetHandle()).As<Component>();
  Place(copy, original->GetTransform(), parent, world_position_stays);
  return component;
}

}  // namespace Engine
