// Runs one request for each item of a list, in the list's order, with no more than so many in flight.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <stop_token>
#include <type_traits>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/scene/task.h"

namespace Match3Editor {

class ConcurrentRequestQueue {
 public:
  LUMO_ERROR(CancelledError, Engine::Error);

  // Ends after the last item; at once if no request waits. A request's error is logged and stops no other:
  // `on_item_complete` is then told false.
  //
  // A stop lets the requests in flight end and starts no more. If any were left, the task then ends with a
  // CancelledError, and `on_all_complete` is not called.
  template <class T>
  static Engine::Task<> ExecuteAsync(std::vector<T> items,
                                     std::type_identity_t<Engine::Delegate<Engine::Task<>(T)>> request,
                                     int32_t max_concurrency,
                                     std::type_identity_t<Engine::Action<T, bool>> on_item_complete = {},
                                     Engine::Action<> on_all_complete = {}, std::stop_token stop = {}) {
    if (max_concurrency < 1) throw Engine::ArgumentError("at least one request must be allowed at a time");
    const auto run = std::make_shared<Run<T>>(Run<T>{std::move(items), request, on_item_complete, stop});
    std::vector<Engine::Task<>> lanes;
    while (std::ssize(lanes) < max_concurrency && run->HasNext()) lanes.push_back(Lane(run));
    co_await Engine::WhenAll(std::move(lanes));
    if (run->next < run->items.size()) throw CancelledError("the requests were stopped");
    if (on_all_complete) on_all_complete();
  }

 private:
  template <class T>
  struct Run {
    bool HasNext() const { return next < items.size() && !stop.stop_requested(); }

    std::vector<T> items;
    Engine::Delegate<Engine::Task<>(T)> request;
    Engine::Action<T, bool> on_item_complete;
    std::stop_token stop;
    size_t next = 0;
  };

  // Takes the next waiting item whenever its own has ended.
  template <class T>
  static Engine::Task<> Lane(std::shared_ptr<Run<T>> run) {
    while (run->HasNext()) {
      const T& item = run->items[run->next++];
      bool success = false;
      try {
        co_await run->request(item);
        success = true;
      } catch (...) {
        Engine::Log::Warning(Engine::Format("ConcurrentRequestQueue item failed: {0}, {1}", item,
                                            Engine::ErrorMessage(std::current_exception())));
      }
      if (run->on_item_complete) Engine::CatchAndLog([&] { run->on_item_complete(item, success); });
    }
  }
};

}  // namespace Match3Editor
