#include "platform/packages/asset_manager.h"

#include "platform/base/log.h"
#include "platform/base/ordered_map.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

struct Packages {
  OrderedMap<std::string, std::shared_ptr<Package>> by_name;
  std::shared_ptr<Package> default_package;
};

Packages& Initialized() {
  Packages* packages = World::Find<Packages>();
  if (!packages) throw InvalidOperationError("the asset manager is not initialised");
  return *packages;
}

}  // namespace

void AssetManager::Initialize() { World::Get<Packages>(); }
bool AssetManager::IsInitialized() { return World::Find<Packages>() != nullptr; }

std::shared_ptr<Package> AssetManager::CreatePackage(std::string name) {
  return Initialized().by_name.Add(name, std::make_shared<Package>(name));
}

std::shared_ptr<Package> AssetManager::GetPackage(std::string_view name) {
  const auto package = Initialized().by_name.GetOr(name);
  if (!package) Log::Error(Format("there is no package named \"{0}\"", name));
  return package;
}

std::shared_ptr<Package> AssetManager::TryGetPackage(std::string_view name) {
  return IsInitialized() ? Initialized().by_name.GetOr(name) : nullptr;
}

void AssetManager::SetDefaultPackage(std::shared_ptr<Package> package) {
  Initialized().default_package = std::move(package);
}

Package& AssetManager::DefaultPackage() {
  if (!Initialized().default_package) throw InvalidOperationError("there is no default package");
  return *Initialized().default_package;
}

}  // namespace Engine
