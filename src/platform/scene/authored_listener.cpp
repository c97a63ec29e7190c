#include "platform/scene/authored_listener.h"

#include <algorithm>

#include "platform/reflect/callable.h"
#include "platform/reflect/containers.h"
#include "platform/scene/authoring.h"

namespace Engine {
namespace {

struct AuthoredCall final : Callable {
  explicit AuthoredCall(AuthoredListener authored) : listener(std::move(authored)) {}

  const void* Identity() const override { return this; }
  void Invoke(Arguments arguments, Results*) override {
    if (listener.target.IsNil() || listener.target.IsDestroyed() || Authoring::IsUnderWay()) return;
    const Value* const fixed[] = {listener.argument ? &*listener.argument : nullptr};
    if (listener.argument) arguments = Arguments(fixed);
    if (listener.field) return listener.field->Set(listener.target, arguments[0]);
    CallWithWhatItTakes(*listener.method, listener.target, arguments);
  }

  const AuthoredListener listener;
};

}  // namespace

void AuthoredListener::AddTo(const Value& event) const {
  const auto call = std::make_shared<AuthoredCall>(*this);
  const EventAccess& access = *event.GetType()->event;
  access.Get(event).AddBody(access.MakeListener(std::shared_ptr<Callable>(call)), {call, &call->listener});
}

void CallWithWhatItTakes(const Method& method, const Value& self, Arguments arguments) {
  std::vector<const Value*> passed;
  if (!method.overloads.front().is_static) passed.push_back(&self);
  size_t most = 0;
  for (const Overload& overload : method.overloads) most = std::max(most, overload.parameters.size());
  for (size_t i = 0; i < arguments.Count() && passed.size() < most; ++i) passed.push_back(&arguments[i]);
  method.Invoke(Arguments(passed), nullptr);
}

}  // namespace Engine
