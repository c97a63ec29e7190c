// The latest calls to a device that this machine does not have, oldest first, for tests and for people to read.
#pragma once

#include <deque>
#include <string>
#include <vector>

namespace Engine {

class CallRecord {
 public:
  void Add(std::string call) {
    if (calls_.size() == kKept) calls_.pop_front();
    calls_.push_back(std::move(call));
  }
  std::vector<std::string> Calls() const { return {calls_.begin(), calls_.end()}; }

 private:
  static constexpr size_t kKept = 256;

  std::deque<std::string> calls_;
};

}  // namespace Engine
