/*
 * Keeps the bus as one set of registries in the World, which Setup creates and Repeal drops.
 * Commands and mediators both end up as observers in one event per notification name, and Notify
 * merely invokes that event. Methods take a shared hold on the registries first, so these outlive
 * a handler that repeals the bus.
 */
#include "editor/model/bus/editor_bus.h"

#include "platform/base/event.h"
#include "platform/base/log.h"
#include "platform/base/ordered_map.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;

namespace {

using Observer = Action<const Notification&>;

// The observer is kept beside the factory because RemoveCommand needs it to take the command out
// of its event.
struct CommandEntry {
  EditorBus::CommandFactory factory;
  Observer observer;
};

struct Registries {
  OrderedMap<std::string, std::shared_ptr<Proxy>> proxies;
  OrderedMap<std::string, std::shared_ptr<Mediator>> mediators;
  OrderedMap<std::string, CommandEntry> commands;
  OrderedMap<std::string, Event<const Notification&>> observers;
};

struct BusState {
  std::shared_ptr<Registries> registries;
};

// Shared, since a hook that runs meanwhile may repeal the bus.
std::shared_ptr<Registries> Current() {
  const BusState* state = World::Find<BusState>();
  return state ? state->registries : nullptr;
}

std::shared_ptr<Registries> Required() {
  auto registries = Current();
  if (!registries) throw InvalidOperationError("the editor's bus is not set up");
  return registries;
}

// Built anew for each call, so removal relies on two bindings of the same mediator comparing
// equal.
Observer ObserverOf(const std::shared_ptr<Mediator>& mediator) { return Bind<&Mediator::HandleNotification>(mediator); }

}  // namespace

std::string ClassName(const std::type_info& type) {
  const std::string name = CppTypeName(type);
  // "Match3Editor::EditorBus" gives "EditorBus". Without a colon, rfind returns npos, which plus 1
  // wraps to 0 and keeps the whole name.
  return name.substr(name.rfind(':') + 1);
}

void EditorBus::Setup() {
  Repeal();
  World::Get<BusState>().registries = std::make_shared<Registries>();
}

void EditorBus::Repeal() {
  const auto registries = Current();
  if (!registries) return;
  // Each hook is guarded by itself, so one that throws is logged and the rest still run.
  for (const auto& proxy : registries->proxies.Values()) CatchAndLog([&] { proxy->OnRemove(); });
  // Proxies go before the mediators' hooks run, so those hooks find no proxy, though they can
  // still send notifications.
  registries->proxies.clear();
  for (const auto& mediator : registries->mediators.Values()) CatchAndLog([&] { mediator->OnRemove(); });
  World::Get<BusState>().registries.reset();
}

void EditorBus::Notify(std::string_view name, std::any body, std::string_view type) {
  const auto registries = Current();
  if (!registries) return;
  if (const auto* observers = registries->observers.TryGet(name)) {
    observers->Invoke(Notification(name, std::move(body), type));
  }
}

void EditorBus::RegisterCommand(std::string_view name, CommandFactory factory) {
  const auto registries = Required();
  CommandEntry& entry = registries->commands[name];
  entry.factory = std::move(factory);
  // The observer is already in the event; adding it again would run the command twice per
  // notification.
  if (entry.observer) return;
  // Looks the command up by name when it runs, so a replaced factory takes effect at once, and a
  // command removed earlier during the same notification is skipped.
  entry.observer = [](const Notification& notification) {
    const auto current = Current();
    const CommandEntry* found = current ? current->commands.TryGet(notification.Name()) : nullptr;
    if (!found) return;
    const std::shared_ptr<SimpleCommand> command = found->factory();
    Deref(command, notification.Name()).Execute(notification);
  };
  registries->observers[name].Add(entry.observer);
}

void EditorBus::RemoveCommand(std::string_view name) {
  if (!HasCommand(name)) return;
  const auto registries = Current();
  // Must come before the erase, which destroys the stored observer.
  registries->observers[name].Remove(registries->commands.at(name).observer);
  registries->commands.erase(name);
}

bool EditorBus::HasCommand(std::string_view name) {
  const auto registries = Current();
  return registries && registries->commands.contains(name);
}

void EditorBus::RegisterProxy(std::shared_ptr<Proxy> proxy) {
  Required()->proxies.Add(Deref(proxy, "the proxy").Name(), proxy);
  // The hook runs after the proxy is added, so it can already be found on the bus.
  proxy->OnRegister();
}

void EditorBus::RemoveProxy(std::string_view name) {
  const auto proxy = FindProxy(name);
  if (!proxy) return;
  Current()->proxies.erase(name);
  // By now the name is free again; the local pointer keeps the proxy alive through its hook.
  proxy->OnRemove();
}

void EditorBus::RegisterMediator(std::shared_ptr<Mediator> mediator) {
  const auto registries = Required();
  registries->mediators.Add(Deref(mediator, "the mediator").Name(), mediator);
  // Reached only if the name was free, so a rejected mediator leaves no observers behind.
  for (std::string_view name : mediator->NotificationInterests()) registries->observers[name].Add(ObserverOf(mediator));
  mediator->OnRegister();
}

void EditorBus::RemoveMediator(std::string_view name) {
  const auto mediator = FindMediator(name);
  if (!mediator) return;
  const auto registries = Current();
  // Goes through every event, because the interests are not stored and asking again might give a
  // different list.
  for (auto& [interest, observers] : registries->observers) observers.Remove(ObserverOf(mediator));
  registries->mediators.erase(name);
  mediator->OnRemove();
}

std::shared_ptr<Proxy> EditorBus::FindProxy(std::string_view name) {
  const auto registries = Current();
  return registries ? registries->proxies.GetOr(name) : nullptr;
}

std::shared_ptr<Mediator> EditorBus::FindMediator(std::string_view name) {
  const auto registries = Current();
  return registries ? registries->mediators.GetOr(name) : nullptr;
}

void EditorBus::ThrowWrongClass(const Registrant& found, const std::type_info& wanted) {
  // typeid of the reference gives the object's actual class, not Registrant.
  throw InvalidCastError(
      Format("\"{0}\" is a {1}, not a {2}", found.Name(), ClassName(typeid(found)), ClassName(wanted)));
}

}  // namespace Match3Editor
