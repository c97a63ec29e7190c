// Which components are due for which callback, and what is due for destruction. Internal to the scene.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/scene/component.h"

namespace Engine {

class Lifecycle {
 public:
  ~Lifecycle() { FreeDestroyed(); }

  // A component has been enabled. It leaves the lists by itself once it is disabled or shows that it has no use for
  // one.
  void Enlist(Component& component);
  void RunStarts();
  // In the order in which they were enabled.
  void Run(FrameCallback callback);

  void DestroyLater(Object& object, float delay);
  void DestroyDue();
  // Keeps a retired object's memory until the end of the frame, for the callbacks that may be running in it.
  void Bury(std::unique_ptr<Object> object) { destroyed_.push_back(std::move(object)); }
  bool HasDestroyed() const { return !destroyed_.empty(); }
  void FreeDestroyed();

  // Visits the components that `gather` puts into the vector, skipping those destroyed meanwhile. Visits may nest, and
  // allocate nothing once the shared vector has grown.
  template <class Gather, class Visit>
  void ForEach(Gather gather, Visit visit) {
    const size_t first = visiting_.size();
    const ScopeExit restore([&] { visiting_.resize(first); });
    gather(visiting_);
    for (size_t i = first, end = visiting_.size(); i < end; ++i) {
      if (Component* component = visiting_[i].Get()) CatchAndLog([&] { visit(*component); });
    }
  }

 private:
  struct Doomed {
    Ref<Object> object;
    double due;
  };

  void Prune(FrameCallback callback);

  std::vector<Ref<Component>> unstarted_;
  std::array<std::vector<Ref<Component>>, 3> listed_;
  std::vector<Ref<Component>> visiting_;
  std::vector<Doomed> doomed_;
  std::vector<std::unique_ptr<Object>> destroyed_;
};

}  // namespace Engine
