// A TCP or TLS stream that never blocks except in Wait, which another thread can cut short. Failures raise IoError.
#pragma once

#include <string>
#include <string_view>

namespace Engine {

class ChatSocket {
 public:
  ChatSocket();
  ChatSocket(const ChatSocket&) = delete;
  ChatSocket& operator=(const ChatSocket&) = delete;
  ~ChatSocket();

  // Ends the former connection and begins one to "host:port"; at `address`, if given, without looking the host up.
  void Open(std::string_view endpoint, bool secure, std::string_view address);
  // Moves the connecting on. True once it is done.
  bool IsOpen();
  // The IP address that it reached.
  std::string Address() const;
  void Close();

  // Sends what it can, and takes that off the front of `bytes`.
  void Send(std::string& bytes);
  // Some of what has arrived; empty when nothing has. The other side's closing is a failure.
  std::string Receive();
  // Until there may be something to do.
  void Wait(bool wants_to_send, int milliseconds);
  // The one call that is safe on any thread.
  void Wake();

 private:
  void* multi_;
  void* easy_ = nullptr;
  void* addresses_ = nullptr;
  bool open_ = false;
};

}  // namespace Engine
