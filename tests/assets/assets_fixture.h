// An application whose built-in package is revision 100, with a CDN, its mirror and the entry-point service.
#pragma once

#include <optional>

#include "assets/asset_api.h"
#include "assets/asset_package_helper.h"
#include "assets/assets_types.h"
#include "core/kit/kit_types.h"
#include "core/kit/network/network_service.h"
#include "core/kit/network/network_state_service.h"
#include "core/kit/operations/operation_service.h"
#include "core/kit/settings/applet.h"
#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/packages/asset_manager.h"
#include "platform/scene/asset.h"
#include "tests/support/scene/scene_test.h"
#include "tools/pack/pack.h"
#include "tools/servers/entry_point.h"

namespace Assets {

class AssetsTest : public Testing::SceneTest {
 protected:
  AssetsTest() : SceneTest({LumoKit::RegisterKitTypes, RegisterAssetsTypes}) {
    servers.GetHost("tool");
    settings.emplace(servers.Settings());
    AddContent("BuildInfos.json", R"({"buildCode": "100"})");
    AddContent("application.json", R"({"version": "1.8.3"})");
    Engine::Device::Settings().content_directory = folder.Path("app");
    Write("lua/Bootstrap/main.lua", "return 100");
    Write("pictures/large.bytes", std::string(5000, 'x'));
    // Packs the two files above as the built-in revision 100. Later writes change only the source
    // folder, so a test that wants other built-in content has to pack again.
    Pack::PackContent({folder.Path("source"), folder.Path("app/packages/Default"), "100"});
    Match3::Applet::Initialize();
    LumoKit::NetworkStateService::Launch(nullptr);
    LumoKit::NetworkService::Launch(nullptr);
    LumoKit::OperationService::Launch(nullptr);
  }

  void Write(const std::string& path, std::string_view bytes) const { folder.Write("source/" + path, bytes); }
  // Packs the whole source folder as it stands at this moment, so a test writes its files first.
  void Publish(const std::string& version) const {
    Pack::PackContent({folder.Path("source"), cdn.PathOf("ovk/android_1.8"), version});
  }

  template <class T>
  T Await(Engine::Task<T> task) {
    EXPECT_TRUE(StepUntil([&] { return task.IsDone(); }, kFrame / 4));
    return task.Result();
  }

  // The callback holds a copy of the completion source that shares its state with the local one,
  // so the answer reaches the awaited task.
  bool Initialize() {
    const Engine::CompletionSource<bool> result;
    AssetApi::Initialize([result](bool ok) { result.SetResult(ok); });
    return Await(result.GetTask());
  }

  static std::string MarkerPath() {
    return PackageExtension::AssetPackageHelper::ManifestFolder() + "/Default.version";
  }
  static std::string Marker() { return Engine::Files::TryRead(MarkerPath()).value_or("none"); }
  // Shows which revision is active, as the script returns its number. The loaded asset is
  // dereferenced at once, so the start-up must have succeeded before.
  static std::string EntryScript() { return AssetApi::Load<Engine::TextAsset>("lua/Bootstrap/main")->GetBytes(); }

  // The order of these members matters: the servers live in this folder, the CDN and the entry
  // point are started by the servers, and the settings override is undone first at destruction.
  Testing::TempDir folder;
  Servers::LocalServers servers{folder.Path("servers")};
  Servers::Cdn& cdn = servers.Start<Servers::Cdn>();
  Servers::Host& entry_point = servers.Start<Servers::EntryPoint>(cdn).GetHost();
  std::optional<Engine::Deployment::Override> settings;
};

}  // namespace Assets
