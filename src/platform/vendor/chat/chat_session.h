// One login to the chat service and the thread that carries it: connects, logs in, matches replies to requests, hands
// pushes on, and notices a dead connection. Callbacks run on that thread with no lock held.
#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <thread>

#include "platform/vendor/chat/chat_protocol.h"
#include "platform/vendor/chat/chat_socket.h"

namespace Engine {

class ChatSession {
 public:
  struct Account {
    std::string endpoint;
    int64_t project_id;
    int64_t uid;
    std::shared_ptr<ChatProcessor> processor;
    bool auto_relogin;
  };
  // On a failure of the client's own, `reply` is an empty object.
  using ReplyHandler = std::function<void(const Json& reply, int32_t error)>;

  ChatSession(const ChatConfig& config, Account account);
  // Closes it and joins its thread, so it must not run on that thread.
  ~ChatSession();

  ChatStatus Status() const { return closed_ ? ChatStatus::Closed : status_.load(); }
  void SetConnectTimeout(double seconds) { connect_timeout_ = seconds; }
  bool Login(std::string token, ChatClient::LoginDone done);
  // False unless it is connected.
  bool Request(Json request, ReplyHandler handler);
  void Close();
  // Only after Close.
  void Join();
  // Closed, and Join would not have to wait.
  bool IsOver() const { return closed_ && !running_; }

 private:
  // Not the host's Clock: sockets wait in real time even while a test holds that still.
  using Moment = std::chrono::steady_clock::time_point;
  struct Pending {
    ReplyHandler handler;
    Moment deadline;
  };

  void Run(const std::string& token, const ChatClient::LoginDone& done);
  // These give the error that ended them.
  ChatError Connect(const std::string& token);
  ChatError Serve();
  bool Relogin(const std::string& token, ChatError& error);
  void Disconnect(ChatError reason);

  std::optional<Json> NextFrame();
  void Dispatch(const Json& frame);
  void FailRequests(Moment due_by, ChatError error);

  const ChatConfig config_;
  const Account account_;
  std::atomic<double> connect_timeout_;
  std::atomic<ChatStatus> status_ = ChatStatus::Closed;
  std::atomic<bool> closed_ = false;
  std::atomic<bool> running_ = false;

  std::mutex mutex_;  // For the four below.
  std::thread thread_;
  std::string outgoing_;
  std::map<int64_t, Pending> pending_;
  int64_t last_id_ = 0;

  ChatSocket socket_;
  ChatProtocol::LineReader incoming_;
  std::string address_;
};

}  // namespace Engine
