// The one place through which the editor's windows, state and actions find and notify each other.
//
// A notification reaches the commands and mediators of its name in the order of their registration, and has been
// handled completely when Notify returns. Handlers may notify, register, remove or repeal; a notification still visits
// those that were there when it was sent. A handler's error reaches the sender.
//
// Outside Setup and Repeal the bus is empty: a late reply's notification is dropped and nothing is found, while
// registering is an error. Main thread only.
#pragma once

#include <any>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "editor/model/bus/notifications.h"
#include "editor/model/bus/roles.h"
#include "platform/base/checked.h"
#include "platform/base/delegate.h"

namespace Match3Editor {

// A class's name without its namespace: the name under which the bus knows it.
std::string ClassName(const std::type_info& type);

template <class T>
const std::string& ClassName() {
  static const std::string name = ClassName(typeid(T));
  return name;
}

class EditorBus {
 public:
  using CommandFactory = Engine::Delegate<std::shared_ptr<SimpleCommand>()>;

  // Starts with empty registries, repealing what there was.
  static void Setup();
  // Runs the remove hooks of the proxies, then those of the mediators.
  static void Repeal();

  static void Notify(std::string_view name, std::any body = {}, std::string_view type = {});
  // Runs the command T.
  template <std::derived_from<SimpleCommand> T>
  static void Notify(std::any body = {}, std::string_view type = {}) {
    Notify(ClassName<T>(), std::move(body), type);
  }

  // A second factory for a name replaces the first.
  static void RegisterCommand(std::string_view name, CommandFactory factory);
  template <std::derived_from<SimpleCommand>... Commands>
  static void RegisterCommand() {
    (RegisterCommand(ClassName<Commands>(), [] { return std::make_shared<Commands>(); }), ...);
  }
  static void RemoveCommand(std::string_view name);
  static bool HasCommand(std::string_view name);

  // A name that is taken is an ArgumentError, for mediators too.
  static void RegisterProxy(std::shared_ptr<Proxy> proxy);
  static void RemoveProxy(std::string_view name);
  static bool HasProxy(std::string_view name) { return FindProxy(name) != nullptr; }
  // Null when there is none; an InvalidCastError when it is of another class.
  template <std::derived_from<Proxy> T>
  static std::shared_ptr<T> RetrieveProxy(std::string_view name = ClassName<T>()) {
    return Cast<T>(FindProxy(name));
  }
  // The same, with a NullReferenceError when there is none.
  template <std::derived_from<Proxy> T>
  static std::shared_ptr<T> RequireProxy() {
    auto proxy = RetrieveProxy<T>();
    Engine::Deref(proxy, ClassName<T>());
    return proxy;
  }

  static void RegisterMediator(std::shared_ptr<Mediator> mediator);
  static void RemoveMediator(std::string_view name);
  static bool HasMediator(std::string_view name) { return FindMediator(name) != nullptr; }
  template <std::derived_from<Mediator> T>
  static std::shared_ptr<T> RetrieveMediator(std::string_view name = ClassName<T>()) {
    return Cast<T>(FindMediator(name));
  }

 private:
  static std::shared_ptr<Proxy> FindProxy(std::string_view name);
  static std::shared_ptr<Mediator> FindMediator(std::string_view name);
  [[noreturn]] static void ThrowWrongClass(const Registrant& found, const std::type_info& wanted);

  template <class T>
  static std::shared_ptr<T> Cast(const std::shared_ptr<Registrant>& found) {
    auto result = std::dynamic_pointer_cast<T>(found);
    if (found && !result) ThrowWrongClass(*found, typeid(T));
    return result;
  }
};

}  // namespace Match3Editor
