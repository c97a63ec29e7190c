/*
 * Looks up an event first in the controller's transitions and then in the current state's, and
 * switches to the state that comes out. Start is an ordinary event, while Stop only runs a
 * handler.
 */
#include "core/kit/utilities/redirect_fsm.h"

#include "platform/base/checked.h"

namespace LumoKit::RedirectFSM {

Transition DirectTransition(const StatePtr& target) {
  // A target that is gone by then gives null, which counts as no transition.
  return [target = std::weak_ptr(target)](const StatePtr&, std::string_view, const Args&) { return target.lock(); };
}

StatePtr TransitionTable::Choose(const StatePtr& from, std::string_view event, const Args& args) const {
  const Transition transition = _trans.GetOr(event);
  return transition ? transition(from, event, args) : nullptr;
}

StatePtr Controller::NewState(std::string name) {
  return AddState(std::make_shared<RedirectFSM::State>(std::move(name)));
}

StatePtr Controller::AddState(StatePtr state, std::string_view replace_name) {
  const std::string& own_name = Engine::Deref(state, "the state").Name();
  return _states.Add(replace_name.empty() ? own_name : replace_name, state);
}

StatePtr Controller::Event(std::string_view event, const Args& args) {
  const StatePtr old_state = state_;
  StatePtr next = Choose(old_state, event, args);
  // Also reached when the controller has a transition for the event but it returned null.
  if (!next && old_state) next = old_state->Event(event, args);
  if (next && _states.contains(next->Name())) Switch(old_state, next, args);
  return next;
}

void Controller::Switch(const StatePtr& from, const StatePtr& to, const Args& args) {
  if (from && from->OnLeave) from->OnLeave(from, "#leave", args);
  // Set after OnLeave and before the enter callbacks, so an event sent from OnEnter starts from
  // the new state.
  state_ = to;
  if (OnBeforeEnterNewState) OnBeforeEnterNewState(from, to, args);
  if (to->OnEnter) to->OnEnter(to, "#enter", args);
  if (OnAfterEnterNewState) OnAfterEnterNewState(from, to, args);
}

void Controller::Stop(const Args& args) {
  if (const StatePtr current = state_; current && current->OnLeave) current->OnLeave(current, "#stop", args);
}

}  // namespace LumoKit::RedirectFSM
