// A state machine driven by named events. A transition is a callback that gives the next state, so it may go anywhere,
// stay (null), or leave and enter the same state again. Handlers run inside Event, and an event that one of them sends
// is dealt with at once.
//
// The machine's own events are "#start", "#enter", "#leave" and "#stop". A second state or transition under one name is
// an ArgumentError.
#pragma once

#include <memory>
#include <string>

#include "platform/base/delegate.h"
#include "platform/base/list.h"
#include "platform/base/ordered_map.h"
#include "platform/reflect/value.h"

namespace LumoKit::RedirectFSM {

class State;
using StatePtr = std::shared_ptr<State>;
using Args = Engine::List<Engine::Value>;

using Transition = Engine::Delegate<StatePtr(const StatePtr& state, std::string_view event, const Args& args)>;
using StateInOut = Engine::Action<const StatePtr&, std::string_view, const Args&>;
// From the old state, which may be null, to the new one.
using StateShift = Engine::Action<const StatePtr&, const StatePtr&, const Args&>;

// Always goes to `target`. It does not keep the target alive, since states lead to each other in circles.
Transition DirectTransition(const StatePtr& target);

class TransitionTable {
 public:
  void AddTransition(std::string_view event, Transition transition) { _trans.Add(event, std::move(transition)); }
  void AddTransition(std::string_view event, const StatePtr& target) { AddTransition(event, DirectTransition(target)); }

 protected:
  // Null when there is no transition for the event.
  StatePtr Choose(const StatePtr& from, std::string_view event, const Args& args) const;

 private:
  Engine::OrderedMap<std::string, Transition> _trans;
};

class State : public TransitionTable, public std::enable_shared_from_this<State> {
 public:
  explicit State(std::string name) : name_(std::move(name)) {}

  const std::string& Name() const { return name_; }
  // What this state's own transition chooses. Nothing switches.
  StatePtr Event(std::string_view event, const Args& args = {}) { return Choose(shared_from_this(), event, args); }

  StateInOut OnEnter;
  StateInOut OnLeave;

 private:
  std::string name_;
};

// Its own transitions win over those of the current state. It must outlast the handlers that it runs.
class Controller : public TransitionTable {
 public:
  explicit Controller(std::string name) : name_(std::move(name)) {}

  const std::string& Name() const { return name_; }
  // Null until the first switch.
  const StatePtr& State() const { return state_; }

  StatePtr NewState(std::string name);
  // Under `replace_name`, or under the state's own name when that is empty.
  StatePtr AddState(StatePtr state, std::string_view replace_name = {});

  // Gives the state that the transitions chose, and switches to it if some state is registered under its name.
  StatePtr Event(std::string_view event, const Args& args = {});
  void Start(const Args& args = {}) { Event("#start", args); }
  // Calls the current state's OnLeave; the state stays the current one.
  void Stop(const Args& args = {});

  StateShift OnBeforeEnterNewState;
  StateShift OnAfterEnterNewState;

 private:
  void Switch(const StatePtr& from, const StatePtr& to, const Args& args);

  std::string name_;
  StatePtr state_;
  Engine::OrderedMap<std::string, StatePtr> _states;
};

}  // namespace LumoKit::RedirectFSM
