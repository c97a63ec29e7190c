/*
 * Keeps a table of objects and the nodes that move them. Hold and EndHoldsBelow both take the
 * matching entries out first and stop their nodes afterwards, because a stop may run scripts that
 * come back to the table. The table refers to nodes weakly, so an entry does not keep its node
 * alive.
 */
#include "farm/nodes/holds.h"

#include <vector>

#include "platform/scene/scene_object.h"
#include "platform/scene/transform.h"
#include "platform/scene/world.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;
using Timeline::TlNodePtr;

class Holds {
 public:
  void Add(Ref<SceneObject> object, std::weak_ptr<Timeline::TlNode> node) {
    entries_.push_back({object, std::move(node)});
  }

  // Forgets the holds of the objects that `chosen` picks, and gives their nodes.
  template <class Chosen>
  std::vector<TlNodePtr> Take(Chosen chosen) {
    std::vector<TlNodePtr> taken;
    std::erase_if(entries_, [&](const Entry& entry) {
      const TlNodePtr node = entry.node.lock();
      // Entries whose object or node is gone, or whose node is over, are dropped on the way and
      // not returned.
      if (!entry.object || !node || node->IsOver()) return true;
      if (!chosen(entry.object)) return false;
      taken.push_back(node);
      return true;
    });
    return taken;
  }

 private:
  struct Entry {
    Ref<SceneObject> object;
    std::weak_ptr<Timeline::TlNode> node;
  };

  std::vector<Entry> entries_;
};

}  // namespace

void Hold(Ref<SceneObject> object, std::weak_ptr<Timeline::TlNode> node) {
  Holds& holds = World::Get<Holds>();
  const auto before = holds.Take([&](Ref<SceneObject> held) { return held == object; });
  // Entered before the old holder stops: if that stop runs a script that holds the object again,
  // this node is found and ended.
  holds.Add(object, std::move(node));
  for (const TlNodePtr& holder : before) holder->Stop();
}

void EndHoldsBelow(Ref<SceneObject> root) {
  const auto is_below = [&](Ref<SceneObject> held) {
    // An empty root picks nothing, and the root's own holder goes on.
    return root && held != root && held->GetTransform().IsChildOf(root->GetTransform());
  };
  for (const TlNodePtr& holder : World::Get<Holds>().Take(is_below)) holder->Stop();
}

}  // namespace Match3::Mainland
