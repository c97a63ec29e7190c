// The arguments and results of a call whose signature is known only at run time. Neither allocates.
#pragma once

#include <span>
#include <vector>

#include "platform/reflect/value.h"

namespace Engine {

// A view of values that live with the caller. As the last parameter of a described function it takes all the rest.
class Arguments {
 public:
  Arguments() = default;
  Arguments(std::span<const Value* const> values) : values_(values) {}

  size_t Count() const { return values_.size(); }
  // Nil past the end, as for a Lua function.
  const Value& operator[](size_t index) const { return index < values_.size() ? *values_[index] : kNil; }
  Arguments From(size_t first) const { return first < Count() ? Arguments(values_.subspan(first)) : Arguments(); }
  std::vector<Value> ToVector() const;

 private:
  static const Value kNil;

  std::span<const Value* const> values_;
};

// Arguments over values that stand side by side.
class ArgumentList {
 public:
  explicit ArgumentList(std::span<const Value> values);
  operator Arguments() const { return Arguments(pointers_); }

 private:
  std::vector<const Value*> pointers_;
};

// Receives results one by one. Where a null Results* is passed, nobody wants them.
class Results {
 public:
  virtual void Add(const Value& result) = 0;

  // How many are wanted, or -1 for all. A script's function gives nil for each that it lacks.
  const int32_t wanted = -1;

 protected:
  Results() = default;
  explicit Results(int32_t count) : wanted(count) {}
  ~Results() = default;
};

struct FirstResult final : Results {
  void Add(const Value& result) override;

  Value value;
  bool present = false;
};

struct AllResults final : Results {
  void Add(const Value& result) override { values.push_back(result); }

  std::vector<Value> values;
};

}  // namespace Engine
