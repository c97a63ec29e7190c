// The farm's older kind of node, which its owner steps by hand and no timeline takes. A new animation derives from
// Timeline::TlLifeNode instead.
#pragma once

#include <memory>
#include <vector>

namespace Match3::Mainland {

// Init runs in the first step, Very in every step, and Free once at the end: also when there never was a step.
class PelkAnimBase {
 public:
  virtual ~PelkAnimBase() = default;

  // From its first step until it is over.
  bool IsProc() const { return started_ && !over_; }
  bool IsOver() const { return over_; }
  bool IsSkip() const { return skip_; }

  void Step(float delta_time);
  virtual void Skip();
  void Stop();

 protected:
  virtual void Init() = 0;
  virtual void Very(float delta_time) = 0;
  virtual void Free() = 0;

 private:
  bool started_ = false;
  bool over_ = false;
  bool skip_ = false;
};

// Nodes in order. A subclass decides how they are stepped; skipping or stopping it does the same to each of them.
class PelkAnimCollection : public PelkAnimBase {
 public:
  using Node = std::shared_ptr<PelkAnimBase>;

  // Ignores null.
  void Add(Node node);
  void Skip() override;

 protected:
  void Free() override;

  std::vector<Node> nodes_;
};

}  // namespace Match3::Mainland
