/*
 * Keeps the handlers of each event name in a Bus that belongs to the World, and calls them when
 * the name is notified. Register and Await both append through Add and differ only in the flag
 * that Notify consults after an error. Unregister and Notify look a name up without creating it.
 */
#include "core/kit/events/event_dispatcher.h"

#include <unordered_map>

#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/scene/world.h"

using namespace Engine;
using Supports::EventArgs;
using Supports::EventHandler;

namespace Match3::Core {
namespace {

struct Entry {
  EventHandler handler;
  bool awaits = false;
};

// A notification walks a copy of the list. Unregistering empties the shared handler, and so reaches that copy too.
using Entries = std::vector<std::shared_ptr<Entry>>;

struct Bus {
  std::unordered_map<std::string, Entries> entries;  // A name stays when its list becomes empty.
  EventDispatcher::Hook before;
  EventDispatcher::Hook after;
};

Entries* FindEntries(const std::string& name) {
  Bus* bus = World::Find<Bus>();
  if (!bus) return nullptr;
  const auto found = bus->entries.find(name);
  return found != bus->entries.end() ? &found->second : nullptr;
}

void Add(const std::string& name, EventHandler handler, bool awaits) {
  Entries& entries = World::Get<Bus>().entries[name];
  // Handlers whose owner is gone are swept out only here, when something is added under the same
  // name. A null handler adds no entry, yet the name exists from then on.
  std::erase_if(entries, [](const auto& entry) { return entry->handler.GetBody()->Expired(); });
  if (handler) entries.push_back(std::make_shared<Entry>(std::move(handler), awaits));
}

}  // namespace

void EventDispatcher::Register(const std::optional<std::string>& name, EventHandler handler) {
  if (name && !Text::IsBlank(*name)) Add(*name, std::move(handler), false);
}

void EventDispatcher::Await(const std::string& name, EventHandler handler) { Add(name, std::move(handler), true); }

void EventDispatcher::Unregister(const std::optional<std::string>& name, const EventHandler& handler) {
  Entries* entries = name ? FindEntries(*name) : nullptr;
  if (!entries) return;
  // Freed last: what a handler captured may come back here when it dies.
  std::vector<EventHandler> removed;
  for (const auto& entry : *entries) {
    if (entry->handler == handler) removed.push_back(std::exchange(entry->handler, nullptr));
  }
  std::erase_if(*entries, [](const auto& entry) { return !entry->handler; });
}

void EventDispatcher::Notify(std::string name, std::shared_ptr<EventArgs> args) {
  std::exception_ptr error;
  // Keeps the first error for the sender and logs later ones. With handlers A, B (awaiting) and C,
  // where A throws: B still runs, C is skipped, and A's error is rethrown. Had B thrown too, its
  // error would only be logged.
  const auto call = [&](const auto& listener) {
    try {
      listener(name, args);
    } catch (...) {
      if (error) return Log::Exception(std::current_exception());
      error = std::current_exception();
    }
  };
  // The hook goes through `call` as well, so an error in it is held back until the awaiting
  // handlers have run.
  call([](const auto&... event) { BeforeNotify().Invoke(event...); });
  // Looked up after the hook, so a handler that the hook registers already hears this
  // notification.
  if (const Entries* entries = FindEntries(name)) {
    // The copy keeps the walk valid when a handler registers another under this name and the
    // vector grows. The handler is tested at its turn, not beforehand, because an earlier one may
    // have emptied it.
    for (const auto& entry : Entries(*entries)) {
      if (entry->handler && (!error || entry->awaits)) call(entry->handler);
    }
  }
  if (error) std::rethrow_exception(error);
  AfterNotify().Invoke(name, args);
}

void EventDispatcher::Notify(std::string name, int32_t code, std::optional<std::string> info, List<Value> args) {
  if (FindEntries(name)) Notify(std::move(name), std::make_shared<EventArgs>(code, std::move(info), std::move(args)));
}

EventDispatcher::Hook& EventDispatcher::BeforeNotify() { return World::Get<Bus>().before; }
EventDispatcher::Hook& EventDispatcher::AfterNotify() { return World::Get<Bus>().after; }

}  // namespace Match3::Core
