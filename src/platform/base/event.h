// An ordered list of listeners.
//
// A call visits the listeners that were there when it began and keeps them alive, so a listener may add or remove
// listeners, or destroy the event. It allocates nothing. A listener's error ends the call and reaches the caller.
//
// Listeners authored in a scene file run first and are kept apart: clones inherit them, and Remove and Clear leave
// them.
#pragma once

#include <memory>
#include <vector>

#include "platform/base/delegate.h"

namespace Engine {

struct AuthoredListener;

class EventBase {
 public:
  // Removes the listeners added at run time.
  void Clear();
  // Without those whose target is gone.
  size_t Count() const;
  bool IsEmpty() const { return Count() == 0; }

  // For the type descriptions, which know the signature only at run time: a body must be of the event's own.
  void AddBody(std::shared_ptr<DelegateBody> body, std::shared_ptr<const AuthoredListener> authored = nullptr);
  void RemoveBody(const DelegateBody* body);
  std::vector<std::shared_ptr<const AuthoredListener>> Authored() const;
  void ClearAuthored();

 protected:
  struct Listener {
    std::shared_ptr<DelegateBody> body;
    std::shared_ptr<const AuthoredListener> authored;
  };
  using Listeners = std::vector<Listener>;

  std::shared_ptr<const Listeners> Snapshot() const { return listeners_; }

 private:
  template <class Change>
  void Edit(Change change);

  std::shared_ptr<const Listeners> listeners_;  // Replaced on every change, never changed in place.
};

template <class... Args>
class Event : public EventBase {
 public:
  using Listener = Action<Args...>;

  // An empty delegate is ignored; one added twice is called twice.
  void Add(const Listener& listener) { AddBody(listener.GetBody()); }
  // Removes the last listener that equals this one.
  void Remove(const Listener& listener) { RemoveBody(listener.GetBody().get()); }

  void Invoke(Args... args) const {
    const auto listeners = Snapshot();
    if (!listeners) return;
    for (const auto& listener : *listeners) static_cast<typename Listener::Body&>(*listener.body).Call(args...);
  }
};

}  // namespace Engine
