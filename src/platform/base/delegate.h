// A callback that can be compared, so that it can be removed from an Event again.
//
// Two delegates are equal when they call the same function on the same target. A lambda equals only copies of its own
// delegate. A call keeps the callee alive, so a callback may overwrite the delegate through which it runs.
//
//   Action<int> a = [](int code) { ... };
//   Action<int> b = Bind<&Panel::OnCode>(this);              // silent once the panel is gone
//   Action<int> c = Guarded(this, [this](int code) { ... });  // likewise
#pragma once

#include <memory>
#include <type_traits>
#include <utility>

#include "platform/base/ref.h"

namespace Engine {

// What all delegates share, whatever their signature.
class DelegateBody {
 public:
  struct Identity {
    const void* function = nullptr;
    uint64_t target = 0;
    bool operator==(const Identity&) const = default;
  };

  virtual ~DelegateBody() = default;
  // True once the target is gone, so that a call would do nothing.
  virtual bool Expired() const { return false; }
  bool SameAs(const DelegateBody& other) const { return identity_ == other.identity_; }
  // Such a body touches nothing of its own once its callee runs, so a call need not pay two atomic steps to hold it.
  bool MayDieInCall() const { return may_die_in_call_; }

 protected:
  DelegateBody() : identity_{this} {}
  explicit DelegateBody(Identity identity, bool may_die_in_call = false)
      : identity_(identity), may_die_in_call_(may_die_in_call) {}

 private:
  Identity identity_;
  bool may_die_in_call_ = false;
};

namespace Detail {

[[noreturn]] void ThrowEmptyDelegate();

// How a delegate holds its target: scene objects by handle, `this` of a shared object weakly, a shared_ptr strongly.
template <class T>
auto HoldTarget(T* target) {
  if constexpr (std::derived_from<T, Object>) {
    return Ref<T>(target);
  } else {
    static_assert(requires { target->shared_from_this(); }, "The target must be an Object or be owned by shared_ptr");
    return std::weak_ptr<T>(std::shared_ptr<T>(target->shared_from_this(), target));
  }
}
template <class Holder>
Holder HoldTarget(Holder target) {
  return target;
}

template <class T>
T* LockTarget(const Ref<T>& target) {
  return target.Get();
}
template <class T>
std::shared_ptr<T> LockTarget(const std::weak_ptr<T>& target) {
  return target.lock();
}
template <class T>
T* LockTarget(const std::shared_ptr<T>& target) {
  return target.get();
}

template <class Holder>
uint64_t TargetBits(const Holder& target) {
  if constexpr (requires { target.GetHandle(); }) {
    return target.GetHandle().Bits();
  } else {
    return reinterpret_cast<uintptr_t>(std::to_address(LockTarget(target)));
  }
}

// What Bind and Guarded give: `function(target, arguments...)`, waiting to learn its signature.
template <class Holder, class F>
struct Binding {
  Holder target;
  F function;
  const void* function_identity;
};

template <auto Method>
inline char method_identity;

}  // namespace Detail

template <class Signature>
class Delegate;

template <class R, class... Args>
class Delegate<R(Args...)> {
 public:
  class Body : public DelegateBody {
   public:
    virtual R Call(Args... args) = 0;

   protected:
    Body() = default;
    explicit Body(Identity identity, bool may_die_in_call = false) : DelegateBody(identity, may_die_in_call) {}
  };

  Delegate() = default;
  Delegate(std::nullptr_t) {}
  explicit Delegate(std::shared_ptr<Body> body) : body_(std::move(body)) {}

  template <class F>
    requires(!std::same_as<F, Delegate> && std::is_invocable_r_v<R, F&, Args...>)
  Delegate(F function) {
    if constexpr (std::is_pointer_v<F>) {
      if (function) body_.reset(new Plain<F>({reinterpret_cast<const void*>(function)}, function));
    } else {
      // An empty callback of another type stays empty.
      if constexpr (requires { function.operator bool(); }) {
        if (!function) return;
      }
      body_.reset(new Plain<F>(std::move(function)));
    }
  }

  template <class Holder, class F>
  Delegate(Detail::Binding<Holder, F> binding) : body_(new Bound<Holder, F>(std::move(binding))) {}

  // Raises a NullReferenceError when empty.
  R operator()(Args... args) const {
    if (body_ && body_->MayDieInCall()) return body_->Call(std::forward<Args>(args)...);
    return HoldAndCall(std::forward<Args>(args)...);
  }

  explicit operator bool() const { return body_ != nullptr; }
  bool operator==(const Delegate& other) const {
    return body_ == other.body_ || (body_ && other.body_ && body_->SameAs(*other.body_));
  }
  const std::shared_ptr<Body>& GetBody() const { return body_; }

 private:
  template <class F>
  class Plain final : public Body {
   public:
    explicit Plain(F function) : function_(std::move(function)) {}
    Plain(DelegateBody::Identity identity, F function) : Body(identity), function_(function) {}
    R Call(Args... args) override { return static_cast<R>(function_(std::forward<Args>(args)...)); }

   private:
    F function_;
  };

  template <class Holder, class F>
  class Bound final : public Body {
   public:
    explicit Bound(Detail::Binding<Holder, F> binding)
        : Body({binding.function_identity ? binding.function_identity : this, Detail::TargetBits(binding.target)}),
          binding_(std::move(binding)) {}
    bool Expired() const override { return !Detail::LockTarget(binding_.target); }
    R Call(Args... args) override {
      const auto target = Detail::LockTarget(binding_.target);
      if (!target) return R();
      return static_cast<R>(binding_.function(*target, std::forward<Args>(args)...));
    }

   private:
    Detail::Binding<Holder, F> binding_;
  };

  [[gnu::noinline]] R HoldAndCall(Args&&... args) const {
    const std::shared_ptr<Body> body = body_;
    if (!body) Detail::ThrowEmptyDelegate();
    return body->Call(std::forward<Args>(args)...);
  }

  std::shared_ptr<Body> body_;
};

template <class... Args>
using Action = Delegate<void(Args...)>;

// A method of `target`: an Object's `this` or Ref, a shared object's `this` or weak_ptr, or a shared_ptr, which keeps
// it alive. Once the target is gone a call does nothing and gives the default result.
template <auto Method, class Target>
auto Bind(Target target) {
  auto call = [](auto& self, auto&&... args) { return (self.*Method)(std::forward<decltype(args)>(args)...); };
  return Detail::Binding{Detail::HoldTarget(std::move(target)), call, &Detail::method_identity<Method>};
}

// A lambda that runs only while `owner`, held as by Bind, exists. This is the one safe way to capture `this`.
template <class Target, class F>
auto Guarded(Target owner, F function) {
  auto call = [function = std::move(function)](auto&, auto&&... args) mutable {
    return function(std::forward<decltype(args)>(args)...);
  };
  return Detail::Binding{Detail::HoldTarget(std::move(owner)), std::move(call), nullptr};
}

}  // namespace Engine
