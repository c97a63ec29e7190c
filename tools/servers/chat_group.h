// A group of the chat service: its members and its history, kept in a file of JSON lines.
#pragma once

#include <set>

#include "platform/vendor/chat/chat_client.h"

namespace Servers {

class ChatGroup {
 public:
  explicit ChatGroup(std::string file);

  const std::set<int64_t>& Members() const { return members_; }
  void Join(int64_t uid);
  void Add(Engine::ChatMessage message);

  Engine::ChatHistory History(const Engine::ChatHistoryQuery& query) const;
  // Of the messages that the query would find, those that others sent.
  int32_t Unread(int64_t uid, const Engine::ChatHistoryQuery& query) const;

 private:
  std::string file_;
  std::set<int64_t> members_;
  std::vector<Engine::ChatMessage> messages_;  // Cursors count from 1.
};

}  // namespace Servers
