/*
 * Carries calls from other threads to the main thread through one locked queue, which the world's
 * Owner and the MainThread handles share.
 */
#include "platform/scene/main_thread.h"

#include <mutex>
#include <utility>
#include <vector>

#include "platform/base/log.h"
#include "platform/scene/world.h"

namespace Engine {

struct MainThread::Queue {
  std::vector<std::function<void()>> Take(bool close) {
    const std::scoped_lock lock(mutex);
    closed = close;
    // The calls leave the queue as a batch and run after the lock is released, so a call may
    // itself post; that one waits for the next batch.
    return std::exchange(calls, {});
  }

  std::mutex mutex;
  std::vector<std::function<void()>> calls;
  bool closed = false;
};

struct MainThread::Owner {
  // Handles may outlive the world, so the queue is closed and later posts are dropped.
  ~Owner() { queue->Take(true); }

  const std::shared_ptr<Queue> queue = std::make_shared<Queue>();
};

MainThread::MainThread() : queue_(World::Get<Owner>().queue) {}

void MainThread::Post(std::function<void()> call) const {
  const std::scoped_lock lock(queue_->mutex);
  if (!queue_->closed) queue_->calls.push_back(std::move(call));
}

void MainThread::RunPosted() {
  const Owner* owner = World::Find<Owner>();
  if (!owner) return;
  for (const auto& call : owner->queue->Take(false)) CatchAndLog(call);
}

}  // namespace Engine
