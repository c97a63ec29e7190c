#include "platform/scene/background.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/scene/world.h"

namespace Engine {
namespace {

constexpr size_t kMostThreads = 4;

class Workers {
 public:
  // While the states that the work may share still exist.
  Workers() {
    World::OnEnd([this] { End(); });
  }
  ~Workers() { End(); }

  void Add(std::function<void()> step, bool first) {
    {
      const std::scoped_lock lock(mutex_);
      steps_.insert(first ? steps_.begin() : steps_.end(), std::move(step));
    }
    if (threads_.size() < kMostThreads) threads_.emplace_back([this](const std::stop_token& stop) { Work(stop); });
    added_.notify_one();
  }

 private:
  void Work(const std::stop_token& stop) {
    while (true) {
      std::unique_lock lock(mutex_);
      if (!added_.wait(lock, stop, [this] { return !steps_.empty(); })) return;
      const std::function<void()> step = std::move(steps_.front());
      steps_.pop_front();
      lock.unlock();
      step();
    }
  }

  void End() {
    {
      const std::scoped_lock lock(mutex_);
      steps_.clear();
    }
    threads_.clear();
  }

  std::mutex mutex_;
  std::condition_variable_any added_;
  std::deque<std::function<void()>> steps_;
  std::vector<std::jthread> threads_;
};

}  // namespace

void Background::Enqueue(std::function<void()> step, bool first) { World::Get<Workers>().Add(std::move(step), first); }

}  // namespace Engine
