// Bases of objects that let go of what they hold at a moment of their owner's choosing, and once only.
//
// A destructor cannot reach a derived class's overrides. Make such an object as a Finalized<T>, and it releases its
// unmanaged part also when it ends without having been disposed.
#pragma once

#include <utility>

namespace LumoKit::Quasi {

class Disposable {
 public:
  virtual ~Disposable() = default;
  void Dispose() { Dispose(true); }

 protected:
  virtual void Dispose(bool disposing) {
    if (m_Disposed) return;
    if (disposing) DisposeManagedObjects();
    DisposeUnmanagedObjects();
    m_Disposed = true;
  }
  virtual void DisposeManagedObjects() = 0;
  virtual void DisposeUnmanagedObjects() {}
  void Finalize() { Dispose(false); }

  bool m_Disposed = false;
};

class UnmanagedObject {
 public:
  virtual ~UnmanagedObject() = default;
  void Dispose() { DisposeOnce(true); }

  // Disposes what the pointer holds, if anything, and empties the pointer.
  template <class Pointer>
  static void SafeDispose(Pointer& target) {
    if (target) target->Dispose();
    target = nullptr;
  }

 protected:
  virtual void Dispose(bool is_manual_dispose) = 0;
  void Finalize() { DisposeOnce(false); }

 private:
  void DisposeOnce(bool manual) {
    if (!std::exchange(m_disposed, true)) Dispose(manual);
  }

  bool m_disposed = false;
};

template <class T>
class Finalized final : public T {
 public:
  using T::T;
  ~Finalized() override { this->Finalize(); }
};

}  // namespace LumoKit::Quasi
