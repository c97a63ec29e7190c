#include "platform/base/device.h"

#include <future>

#include <gtest/gtest.h>
#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace Engine {
namespace {

// On a thread with a network of its own, which has only the loopback interface.
TEST(Device, TheLoopbackInterfaceIsNoNetwork) {
  const auto isolated =
      std::async(std::launch::async, []() -> std::optional<NetworkReachability> {
        if (unshare(CLONE_NEWNET) != 0) return std::nullopt;
        ifreq loopback{.ifr_ifrn = {.ifrn_name = "lo"}, .ifr_ifru = {.ifru_flags = IFF_UP | IFF_RUNNING}};
        const int any = socket(AF_INET, SOCK_DGRAM, 0);
        EXPECT_EQ(ioctl(any, SIOCSIFFLAGS, &loopback), 0);
        close(any);
        return Device::Reachability();
      }).get();
  if (!isolated) GTEST_SKIP() << "this user may not take a network away";
  EXPECT_EQ(*isolated, NetworkReachability::NotReachable);
}

}  // namespace
}  // namespace Engine
