#include <memory>

#include <gmock/gmock.h>

#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/random.h"
#include "tests/support/temp_dir.h"

namespace {

// Each test starts with an empty home directory, no deployment settings and the same random sequence, and whatever it
// changes of these or of the device's settings is undone.
class Isolation : public testing::EmptyTestEventListener {
  struct Surroundings {
    Testing::TempDir home;
    Engine::Device::Override device;
    Engine::Deployment::Override deployment;
  };

  void OnTestStart(const testing::TestInfo&) override {
    surroundings_ = std::make_unique<Surroundings>();
    surroundings_->device->home_directory = surroundings_->home.Path();
    Engine::Random::Shared().Seed(1);
  }
  void OnTestEnd(const testing::TestInfo&) override { surroundings_.reset(); }

  std::unique_ptr<Surroundings> surroundings_;
};

}  // namespace

int main(int argc, char** argv) {
  testing::InitGoogleMock(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new Isolation);
  return RUN_ALL_TESTS();
}
