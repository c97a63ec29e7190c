// The step-progress tool's bus; cfg_const.h has the names. A message carries nothing or one argument, and reaches only
// the handlers of exactly that form, in the order of their registration. A change to the handlers counts from the next
// message. A handler's error is logged, and reaches neither the other handlers nor the sender. Main thread only.
//
//   CfgNotification::Register<std::string>(CfgConst::Toast, Bind<&Panel::OnToast>(this));
//   CfgNotification::Send<std::string>(CfgConst::Toast, "Not found");
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "platform/base/delegate.h"

namespace Match3Editor {

class CfgNotification {
 public:
  // The argument's type is never deduced, so that a literal cannot miss the handlers of std::string.
  template <class... T>
  struct Form {
    using Handler = Engine::Action<const T&...>;
  };
  template <class... T>
  using NotificationHandler = Form<T...>::Handler;

  // A handler that is there already is not added again.
  static void Register(std::string_view name, const NotificationHandler<>& handler) {
    Add(name, typeid(void), handler.GetBody());
  }
  template <class T>
  static void Register(std::string_view name, const NotificationHandler<T>& handler) {
    Add(name, typeid(T), handler.GetBody());
  }

  static void Unregister(std::string_view name, const NotificationHandler<>& handler) {
    Remove(name, typeid(void), handler.GetBody());
  }
  template <class T>
  static void Unregister(std::string_view name, const NotificationHandler<T>& handler) {
    Remove(name, typeid(T), handler.GetBody());
  }
  static void UnregisterAll(std::string_view name);
  static void Clear();

  static void Send(std::string_view name) {
    Deliver(name, typeid(void), [](Body& body) { static_cast<NotificationHandler<>::Body&>(body).Call(); });
  }
  template <class T>
  static void Send(std::string_view name, const std::type_identity_t<T>& data) {
    Deliver(name, typeid(T), [&](Body& body) { static_cast<NotificationHandler<T>::Body&>(body).Call(data); });
  }

  // Of every form.
  static int32_t GetListenerCount(std::string_view name);
  static bool HasListener(std::string_view name) { return GetListenerCount(name) > 0; }

 private:
  using Body = Engine::DelegateBody;

  static void Add(std::string_view name, const std::type_info& argument, const std::shared_ptr<Body>& body);
  static void Remove(std::string_view name, const std::type_info& argument, const std::shared_ptr<Body>& body);
  static void Deliver(std::string_view name, const std::type_info& argument, const std::function<void(Body&)>& call);
};

}  // namespace Match3Editor
