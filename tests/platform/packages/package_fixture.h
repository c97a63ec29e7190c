// Version 100 of a small package is built in and active, in host mode, with a CDN and its mirror behind it.
#pragma once

#include "platform/base/files.h"
#include "platform/packages/asset_manager.h"
#include "platform/packages/packages_types.h"
#include "platform/scene/asset.h"
#include "tests/support/scene/scene_test.h"
#include "tools/pack/pack.h"
#include "tools/servers/cdn.h"

namespace Engine {

// The mirror has a file under the same path as the main host. This keeps a reference, so the CDN
// has to outlive it.
class CdnAddresses final : public IRemoteServices {
 public:
  explicit CdnAddresses(const Servers::Cdn& cdn) : cdn_(cdn) {}
  std::string GetMainUrl(const std::string& name) const override { return cdn_.Main().Origin() + "/ovk/" + name; }
  std::string GetFallbackUrl(const std::string& name) const override { return cdn_.Mirror().Origin() + "/ovk/" + name; }

 private:
  const Servers::Cdn& cdn_;
};

class PackageFixture : public Testing::SceneTest {
 protected:
  PackageFixture() : SceneTest({RegisterPackageTypes}) {
    // The album is on demand: it is not built in and has to be downloaded, while lua and text are
    // there from the start.
    source_.Write("package.json", R"({"tags": {"album": ["album"], "code": ["lua"]}, "onDemand": ["album"]})");
    source_.Write("BuildInfos.json", R"({"buildCode": "100"})");
    source_.Write("lua/main.lua", "-- old script");
    source_.Write("text/hello.txt", "hello");
    source_.Write("album/card.txt", "card");
    Ship();
  }

  // Builds the source in as version 100, publishes that alone, and starts on it.
  void Ship() {
    Pack::PackContent({source_.Path(), home.Path("built-in"), "100", "Game", /*ship=*/true});
    // Versions that were published earlier go, but bundles cached under home stay.
    Files::DeleteDirectory(cdn_.PathOf("ovk"));
    Publish("100");
    package_ = Launch("100");
  }
  // Adds a version beside those on the CDN; the running package does not change.
  Manifest Publish(const std::string& version) {
    return Pack::PackContent({source_.Path(), cdn_.PathOf("ovk"), version, "Game"}).manifest;
  }

  PackageOptions HostOptions() const {
    return {PlayMode::Host, home.Path("built-in"), std::make_shared<CdnAddresses>(cdn_)};
  }
  // The package as a new process would have it.
  std::shared_ptr<Package> Launch(const std::string& version) {
    // A new object remembers nothing of what package_ has checked or loaded, but finds the same
    // cache on disk.
    const auto package = std::make_shared<Package>("Game");
    EXPECT_EQ(package->Initialize(HostOptions())->ErrorText(), "");
    EXPECT_EQ(Await(package->UpdateManifest(version))->ErrorText(), "");
    return package;
  }

  template <class Operation>
  std::shared_ptr<Operation> Await(std::shared_ptr<Operation> operation) {
    // A downloader stands still until Begin; the other operations are underway when they are
    // returned.
    if constexpr (std::same_as<Operation, Downloader>) operation->Begin();
    EXPECT_TRUE(StepUntil([&] { return operation->IsDone(); }, 0.005f));
    return operation;
  }

  // A failure becomes text too, so that a test can compare one string for either outcome.
  static std::string TextOf(const AssetHandle& handle) {
    if (!handle.Succeeded()) return "failed: " + handle.ErrorText();
    return static_cast<TextAsset*>(handle.AssetObject().Address(ClassType<TextAsset>()))->GetBytes();
  }
  static std::string LoadText(Package& package, std::string location) {
    return TextOf(*package.LoadAssetSync(std::move(location), ClassType<TextAsset>()));
  }
  std::vector<std::string> CachedBundles() const { return Files::List(home.Path("packages/Bundles/Game")); }

  Testing::TempDir source_;
  Servers::LocalServers servers_{home.Path("servers")};
  // A reference into servers_, which has to come first. package_ comes last and so goes first,
  // while the servers still run.
  Servers::Cdn& cdn_ = servers_.Start<Servers::Cdn>();
  std::shared_ptr<Package> package_;
};

}  // namespace Engine
