// A function as a value: a script's function, or a host delegate on its way to a script.
#pragma once

#include <memory>
#include <typeinfo>

#include "platform/reflect/arguments.h"

namespace Engine {

class Callable : public std::enable_shared_from_this<Callable> {
 public:
  virtual ~Callable() = default;

  virtual void Invoke(Arguments arguments, Results* results) = 0;
  // Equal for all callables that stand for one function.
  virtual const void* Identity() const = 0;
  // What a host delegate of this signature keeps. A script environment counts these, and can take them away.
  virtual std::shared_ptr<Callable> AsCallback(const std::type_info& /*signature*/) { return shared_from_this(); }
  // True once it has been taken away, so that a call does nothing and has no results.
  virtual bool IsReleased() const { return false; }
  // True if Invoke may lose this object half-way and still finish.
  virtual bool MayDieInCall() const { return false; }

  // The typed call is CallFunction, in convert.h.
  std::vector<Value> Call(std::span<const Value> arguments) {
    AllResults results;
    Invoke(ArgumentList(arguments), &results);
    return std::move(results.values);
  }
};

}  // namespace Engine
