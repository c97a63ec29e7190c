// The bus of named events. Main thread only.
//
// A notification runs BeforeNotify, the name's handlers in the order of registration, then AfterNotify. A handler that
// is unregistered meanwhile is skipped; one that is registered meanwhile waits for the next notification. An error ends
// the notification, but for the handlers of Await, and reaches its sender.
#pragma once

#include "core/kit/events/event_args.h"
#include "platform/base/event.h"

namespace Match3::Core {

class EventDispatcher {
 public:
  using Hook = Engine::Event<const std::string& /*name*/, const std::shared_ptr<Supports::EventArgs>& /*args*/>;

  // A blank name is ignored. A handler that is registered twice is called twice, but unregistered at once.
  static void Register(const std::optional<std::string>& name, Supports::EventHandler handler);
  // For host code that waits for the event: no error of a script keeps this handler from hearing it.
  static void Await(const std::string& name, Supports::EventHandler handler);
  static void Unregister(const std::optional<std::string>& name, const Supports::EventHandler& handler);

  static void Notify(std::string name, std::shared_ptr<Supports::EventArgs> args);
  // Does nothing, hooks included, for a name that has never been registered.
  static void Notify(std::string name, int32_t code, std::optional<std::string> info, Engine::List<Engine::Value> args);

  static Hook& BeforeNotify();
  static Hook& AfterNotify();
};

}  // namespace Match3::Core

namespace Supports {

// Raises a named event with these arguments, as Support.Notify does for the scripts.
template <class... Args>
void NotifyEvent(std::string name, Args&&... args) {
  Match3::Core::EventDispatcher::Notify(
      std::move(name), EventArgs::For(Engine::MakeList(Engine::ToValues(std::forward<Args>(args)...))));
}

}  // namespace Supports
