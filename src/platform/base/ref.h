// Handles to objects that somebody else owns and may destroy at any time.
//
// A Ref<T> is false once its object is destroyed, and following it then raises a NullReferenceError. It never dangles
// and never comes to name another object. Main thread only.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <typeindex>

namespace Engine {

class Object;

// An untyped Ref. The default one names nothing.
struct Handle {
  uint32_t index = 0;
  uint32_t generation = 0;

  Object* Resolve() const;
  bool IsSet() const { return index != 0; }
  uint64_t Bits() const { return uint64_t{generation} << 32 | index; }
  auto operator<=>(const Handle&) const = default;
};

// The base of everything that is held by Ref.
class Object {
 public:
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object();

  Handle GetHandle() const { return handle_; }
  bool IsAlive() const { return handle_.Resolve() != nullptr; }
  // Differs for every object of this process.
  int32_t GetInstanceID() const { return instance_id_; }
  virtual std::string ToString() const;

 protected:
  Object();
  // Makes every Ref false now. An owner retires an object first and frees it once no callback can be running in it.
  void Retire();

 private:
  Handle handle_;
  int32_t instance_id_;
};

namespace Detail {

struct HandleSlot {
  Object* object;
  uint32_t generation;
  uint32_t next_free;
};
extern constinit HandleSlot* handle_slots;

[[noreturn]] void ThrowNullRef(const std::type_info& type, bool destroyed);

}  // namespace Detail

inline Object* Handle::Resolve() const {
  const Detail::HandleSlot& slot = Detail::handle_slots[index];
  return slot.generation == generation ? slot.object : nullptr;
}

// The name of a C++ type as it is written in the source, for messages.
std::string CppTypeName(const std::type_info& type);

// T derives from Object, or is an interface that an Object implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : handle_(object ? HandleOf(*object) : Handle{}) {}
  Ref(T& object) : handle_(HandleOf(object)) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& other) : handle_(other.GetHandle()) {}

  // The caller vouches that the handle was taken from a T.
  static Ref FromHandle(Handle handle) {
    Ref ref;
    ref.handle_ = handle;
    return ref;
  }

  // Null when there is no object any more. Do not keep the pointer beyond the frame.
  T* Get() const {
    if constexpr (std::derived_from<T, Object>) {
      return static_cast<T*>(handle_.Resolve());
    } else {
      return dynamic_cast<T*>(handle_.Resolve());
    }
  }
  T& operator*() const {
    T* object = Get();
    if (!object) Detail::ThrowNullRef(typeid(T), handle_.IsSet());
    return *object;
  }
  T* operator->() const { return &**this; }
  explicit operator bool() const { return handle_.Resolve() != nullptr; }

  // Empty when the object is no U.
  template <class U>
  Ref<U> As() const {
    return dynamic_cast<U*>(handle_.Resolve()) ? Ref<U>::FromHandle(handle_) : Ref<U>();
  }

  Handle GetHandle() const { return handle_; }
  std::string ToString() const { return *this ? handle_.Resolve()->ToString() : "null"; }

  // Refs compare by what they were taken from, also after its destruction, so they can be keys.
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return handle_ == other.GetHandle();
  }
  bool operator==(const T* object) const { return Get() == object; }
  bool operator==(std::nullptr_t) const { return !*this; }

 private:
  static Handle HandleOf(T& object) {
    if constexpr (std::derived_from<T, Object>) {
      return object.GetHandle();
    } else {
      return dynamic_cast<const Object&>(object).GetHandle();
    }
  }

  Handle handle_;
};

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
  size_t operator()(const Engine::Ref<T>& ref) const noexcept { return ref.GetHandle().index; }
};
