// The nodes of a timeline: pieces of timed work that a driver steps, with each frame's seconds, until they are over.
// A node is shared by its system, its scopes, its container and the scripts; whoever calls it holds it meanwhile.
#pragma once

#include <memory>

namespace Timeline {

class TlNode {
 public:
  TlNode() = default;
  TlNode(const TlNode&) = delete;
  TlNode& operator=(const TlNode&) = delete;
  virtual ~TlNode() = default;

  virtual void Step(float delta_time) = 0;
  // Ends it at once, in its end state.
  virtual void Skip();
  virtual void Stop() { over_ = true; }

  bool IsOver() const { return over_; }
  bool IsSkip() const { return skip_; }

 private:
  bool over_ = false;
  bool skip_ = false;
};

using TlNodePtr = std::shared_ptr<TlNode>;

// Init runs in the first step, Vary in every step, and Free once at the end: also when there never was a step.
class TlLifeNode : public TlNode {
 public:
  void Step(float delta_time) override;
  void Stop() override;

  bool IsInitialized() const { return _init; }

 protected:
  virtual void Init() {}
  virtual void Vary(float /*delta_time*/) {}
  virtual void Free() {}

 private:
  bool _init = false;
  bool _free = false;
};

// Makes one call, in its first step.
class TlOnceNode : public TlNode {
 public:
  void Step(float delta_time) override;
  void Stop() override;

 protected:
  // With `manual_stop` it runs on after the call; with `must_call` a stop before the first step makes the call too.
  explicit TlOnceNode(bool manual_stop = false, bool must_call = false)
      : _manualStop(manual_stop), _mustCalled(must_call) {}

  virtual void Call() = 0;

 private:
  bool _manualStop;
  bool _mustCalled;
  bool _triggered = false;
};

// Makes its inner node in its first step, and ends one step after it.
class TlWrapNode : public TlNode {
 public:
  void Step(float delta_time) override;
  void Skip() override;
  void Stop() override;

 protected:
  // Sets `_node`.
  virtual void Init() = 0;
  virtual void Free();

  TlNodePtr _node;

 private:
  TlNodePtr Running() const { return _node && !_node->IsOver() ? _node : nullptr; }

  bool _init = false;
  bool _free = false;
};

// Steps whichever node it is given, and never ends by itself.
class TlDecorator : public TlNode {
 public:
  // An earlier one is dropped without being stopped.
  void Set(TlNodePtr node) { _inner = std::move(node); }
  const TlNodePtr& Inner() const { return _inner; }

  void Step(float delta_time) override;
  void Stop() override;

 private:
  TlNodePtr _inner;
};

}  // namespace Timeline
