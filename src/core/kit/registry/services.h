// The registry from an interface to the one object that provides it. Main thread only.
//
//   Services::Register<IOssService>(std::make_shared<AmazonS3>());
//   if (IHttpService* http = Services::Retrieve<IHttpService>()) http->HttpGet(url, on_reply);
#pragma once

#include <memory>

#include "platform/base/checked.h"
#include "platform/base/ref.h"
#include "platform/reflect/class_type.h"
#include "platform/reflect/value.h"

namespace LumoKit {

class IService {
 public:
  virtual ~IService() = default;
};

class Services {
 public:
  // Both replace an earlier entry. The registry keeps a shared service alive; a component counts while it exists.
  template <std::derived_from<IService> T>
  static void Register(std::shared_ptr<T> service) {
    Register(Engine::ClassType<T>(), {nullptr, service, service.get()});
  }
  template <std::derived_from<IService> T, std::derived_from<T> Component>
  static void Register(Engine::Ref<Component> service) {
    Register(Engine::ClassType<T>(), {service, nullptr});
  }

  // Null when nobody provides it. Ask again rather than keep the pointer.
  template <std::derived_from<IService> T>
  static T* Retrieve() {
    return dynamic_cast<T*>(Find(Engine::ClassType<T>()).Get());
  }
  // The same for a caller that cannot do without: NullReferenceError, naming the interface.
  template <std::derived_from<IService> T>
  static T& Require() {
    T* service = Retrieve<T>();
    if (!service) Engine::ThrowNullReference(Engine::CppTypeName(typeid(T)));
    return *service;
  }

  // For scripts.
  static void RegisterValue(const Engine::Type& type, const Engine::Value& service);
  static Engine::Value RetrieveValue(const Engine::Type& type);

 private:
  struct Entry {
    IService* Get() const { return shared ? shared.get() : component.Get(); }

    Engine::Ref<IService> component;
    std::shared_ptr<IService> shared;
    const void* address = nullptr;  // Of the interface within the shared service.
  };
  struct Registry;

  static void Register(const Engine::Type& type, Entry entry);
  static Entry Find(const Engine::Type& type);
};

}  // namespace LumoKit
