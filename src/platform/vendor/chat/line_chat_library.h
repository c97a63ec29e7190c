// The chat library that speaks the protocol of chat_protocol.h: a thread for each login, and one for tasks.
#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "platform/vendor/chat/chat_client.h"

namespace Engine {

class ChatSession;

class LineChatLibrary final : public ChatLibrary {
 public:
  ~LineChatLibrary() override;

  void Start(const ChatConfig& config) override { config_ = config; }
  void Stop() override;
  std::shared_ptr<ChatClient> CreateClient(std::string_view endpoint, int64_t project_id, int64_t uid,
                                           std::shared_ptr<ChatProcessor> processor, bool auto_relogin) override;
  void RunTask(std::function<void()> task) override;

 private:
  void RunTasks();

  std::optional<ChatConfig> config_;  // Absent while stopped.
  // Held until their threads have ended, so that a client may be dropped on any thread, its own included.
  std::vector<std::shared_ptr<ChatSession>> sessions_;
  std::thread worker_;

  std::mutex mutex_;
  std::condition_variable changed_;
  std::deque<std::function<void()>> tasks_;
  bool stopping_ = false;
};

}  // namespace Engine
