// Runs the frame-stepped requests, over connections that they share.
#pragma once

#include <memory>
#include <vector>

namespace Engine {

class Transfer;

class WebClient {
 public:
  WebClient();
  WebClient(const WebClient&) = delete;
  WebClient& operator=(const WebClient&) = delete;
  // Aborts what is still under way.
  ~WebClient();

  // The one that the world steps at the start of each frame.
  static const std::shared_ptr<WebClient>& OfWorld();

  void Step();
  bool IsBusy() const { return !running_.empty(); }

  // Blocks until a request has something to do, for that long at most; not at all when none is under way.
  void WaitForTraffic(double seconds);
  void Start(std::shared_ptr<Transfer> transfer);
  void Abort(Transfer& transfer);

 private:
  struct Running {
    std::shared_ptr<Transfer> transfer;
    double deadline;
  };

  void BeginWaiting();
  void Exchange();
  void EndFinished();
  void EndOverdue();

  void* multi_;
  std::vector<Running> running_;
};

}  // namespace Engine
