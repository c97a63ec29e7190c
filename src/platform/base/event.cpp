/*
 * Keeps listeners in a shared list that is copied, changed and swapped in whole, so a call that
 * holds the old list is not disturbed. Changes go through Edit, and an empty result is stored as
 * null. Authored listeners stand before those added at run time.
 */
#include "platform/base/event.h"

#include <algorithm>

namespace Engine {

template <class Change>
void EventBase::Edit(Change change) {
  auto next = listeners_ ? std::make_shared<Listeners>(*listeners_) : std::make_shared<Listeners>();
  change(*next);
  // Dropping the old list may destroy whatever owns this event, so nothing follows the exchange.
  const auto previous = std::exchange(listeners_, next->empty() ? nullptr : std::move(next));
}

size_t EventBase::Count() const {
  if (!listeners_) return 0;
  // Expired listeners stay in the list until the next AddBody sweeps them out, so they are left
  // out here.
  return std::ranges::count_if(*listeners_, [](const Listener& listener) { return !listener.body->Expired(); });
}

void EventBase::AddBody(std::shared_ptr<DelegateBody> body, std::shared_ptr<const AuthoredListener> authored) {
  if (!body) return;
  Edit([&](Listeners& listeners) {
    std::erase_if(listeners, [](const Listener& listener) { return listener.body->Expired(); });
    // An authored listener goes before the first run-time one: with A authored and R not, adding B
    // as authored gives A, B, R.
    const auto place = authored ? std::ranges::find(listeners, nullptr, &Listener::authored) : listeners.end();
    listeners.insert(place, {std::move(body), std::move(authored)});
  });
}

void EventBase::RemoveBody(const DelegateBody* body) {
  if (!body || !listeners_) return;
  Edit([&](Listeners& listeners) {
    const auto last = std::find_if(listeners.rbegin(), listeners.rend(), [&](const Listener& listener) {
      return !listener.authored && listener.body->SameAs(*body);
    });
    // The base of a reverse iterator points one element further on, so the step by one makes erase
    // hit the listener that was found.
    if (last != listeners.rend()) listeners.erase(std::next(last).base());
  });
}

void EventBase::Clear() {
  if (!listeners_) return;
  Edit([](Listeners& listeners) {
    std::erase_if(listeners, [](const Listener& listener) { return !listener.authored; });
  });
}

void EventBase::ClearAuthored() {
  if (!listeners_) return;
  Edit([](Listeners& listeners) {
    std::erase_if(listeners, [](const Listener& listener) { return listener.authored != nullptr; });
  });
}

std::vector<std::shared_ptr<const AuthoredListener>> EventBase::Authored() const {
  std::vector<std::shared_ptr<const AuthoredListener>> authored;
  if (!listeners_) return authored;
  for (const Listener& listener : *listeners_) {
    if (listener.authored) authored.push_back(listener.authored);
  }
  return authored;
}

}  // namespace Engine
