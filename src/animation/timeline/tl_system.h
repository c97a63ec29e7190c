// A system steps root nodes; a scope remembers the ones that its owner started, so that it can stop them together.
// Removing a node does not stop it, and stopping it does not remove it. A null node is a NullReferenceError.
#pragma once

#include <vector>

#include "animation/timeline/tl_node.h"

namespace Timeline {

class TlSystem {
 public:
  // The first one made becomes the default, and stays so.
  static std::shared_ptr<TlSystem> Create();
  static std::shared_ptr<TlSystem> DefaultSystem();

  bool IsEmpty() const { return _list.empty(); }
  TlNodePtr Add(TlNodePtr node);
  void Del(const TlNodePtr& node);
  // Stops the unfinished nodes, last first.
  void Clear();

  // Steps the nodes in order, also those that are added meanwhile, and drops the finished. A step may add, delete and
  // clear, but not update. A node whose step fails is stopped and dropped, and its error ends the update.
  void Update(float delta);

 private:
  TlSystem() = default;

  void RemoveAt(size_t index);

  std::vector<TlNodePtr> _list;
  size_t next_ = 0;  // During an update, the index after the node that is being stepped.
  bool updating_ = false;
};

class TlScope {
 public:
  // Null means the default system of this moment.
  explicit TlScope(std::shared_ptr<TlSystem> system = nullptr);

  TlNodePtr Register(TlNodePtr node);
  void Unregister(const TlNodePtr& node);
  // Registers the node and adds it to the system. Without one that is an InvalidOperationError.
  void RunTimeline(TlNodePtr node);
  // Forgets the finished nodes first.
  bool IsEmpty();
  // Stops and forgets every node. The scope can be used again.
  void Dispose();

 private:
  std::vector<TlNodePtr> _list;
  std::shared_ptr<TlSystem> _system;
};

}  // namespace Timeline
