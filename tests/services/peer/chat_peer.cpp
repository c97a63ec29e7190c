// The other player of the chat test, in a process of its own. With the settings in LUMO_PEER_SETTINGS it logs in, says
// "hello" in group 7, and waits for the answer.

#include "services/chat/rtm_proxy.h"
#include "tests/support/services/services_test.h"

namespace {

using ChatPeer = Testing::HostTest;

TEST_F(ChatPeer, GreetsTheGroupAndHearsTheAnswer) {
  const char* settings = std::getenv("LUMO_PEER_SETTINGS");
  ASSERT_NE(settings, nullptr);
  UseSettings(settings);
  StartUp();
  ASSERT_EQ(Hub().RtmProxy()->SendGroupChat(7, "hello"), 0);
  ASSERT_TRUE(Await("M3_RtmPushGroupMessage"));
  const auto answer = Last("M3_RtmPushGroupMessage")->Get<Engine::ChatMessage>(0);
  std::cout << "heard " << answer.text << " " << answer.attributes << std::endl;
}

}  // namespace
