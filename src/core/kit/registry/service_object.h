// The one persistent scene object that carries a service component of type T.
#pragma once

#include <string>

#include "core/kit/registry/services.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace LumoKit {

template <class T>
class ServiceObject {
 public:
  static Engine::Ref<T> Instance() { return Engine::World::Get<ServiceObject>().instance_; }

  // Makes the object and registers its component as each of the interfaces, unless that has been done. Then puts the
  // object under `root`, if there is one, and at its parent's origin.
  template <class... Interfaces>
  static Engine::Ref<T> Launch(std::string name, Engine::Ref<Engine::SceneObject> root) {
    Engine::Ref<T>& instance = Engine::World::Get<ServiceObject>().instance_;
    if (!instance) {
      const auto object = Engine::SceneObject::Create(std::move(name));
      object->MakePersistent();
      instance = object->template AddComponent<T>();
      (Services::Register<Interfaces>(instance), ...);
    }
    Engine::Transform& transform = instance->GetTransform();
    if (root) transform.SetParent(root->GetTransform());
    transform.SetLocalPosition({});
    transform.SetLocalRotation({});
    transform.SetLocalScale({1, 1, 1});
    return instance;
  }

 private:
  Engine::Ref<T> instance_;
};

}  // namespace LumoKit
