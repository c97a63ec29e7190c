#include "platform/reflect/arguments.h"

namespace Engine {

const Value Arguments::kNil;

std::vector<Value> Arguments::ToVector() const {
  std::vector<Value> copies;
  copies.reserve(Count());
  for (const Value* value : values_) copies.push_back(*value);
  return copies;
}

ArgumentList::ArgumentList(std::span<const Value> values) {
  pointers_.reserve(values.size());
  for (const Value& value : values) pointers_.push_back(&value);
}

void FirstResult::Add(const Value& result) {
  if (!present) value = result;
  present = true;
}

}  // namespace Engine
