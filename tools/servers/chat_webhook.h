// A chat bot's webhook, on the host "webhook". It takes text messages that were signed with its secret within the last
// hour, and adds them to the file "webhook/messages.jsonl" of the data folder.
#pragma once

#include <string>
#include <vector>

#include "tools/servers/local_servers.h"

namespace Servers {

class ChatWebhook {
 public:
  explicit ChatWebhook(LocalServers& servers);

  // The texts that it has accepted, oldest first.
  std::vector<std::string> Messages() const;

 private:
  Reply Receive(const Request& request) const;

  LocalServers& servers_;
  std::string secret_;
  std::string file_;
};

}  // namespace Servers
