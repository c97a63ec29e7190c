#include "core/kit/settings/hot_update.h"

#include "core/kit/logging/lumo_log.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/config.h"
#include "platform/base/device.h"
#include "platform/base/errors.h"

namespace AssetUpdate {
namespace {

void RequireSupportedPlatform() {
  const Engine::RuntimePlatform platform = Engine::Device::Platform();
  if (platform != Engine::RuntimePlatform::WebGLPlayer) return;
  throw Engine::InvalidOperationError(Engine::Format("Not supported for platform of {0}", platform));
}

}  // namespace

std::string HotUpdate::Platform() {
  RequireSupportedPlatform();
  return Match3::Config::PlatformName();
}

std::string HotUpdate::StreamingDirectory() {
  RequireSupportedPlatform();
  return Match3::Config::StreamingDirectory();
}

std::string HotUpdate::PersistentDirectory() {
  RequireSupportedPlatform();
  return Match3::Config::PersistentDirectory();
}

bool HotUpdate::Enabled() { return Match3::Applet::HotUpdateEnable(); }

void HotUpdate::SetEnabled(bool enabled) { Match3::Applet::SetHotUpdateEnable(enabled); }

void HotUpdate::Log(std::string_view message) { LumoKit::LumoLog::DebugFormat("asset/update/> {0}", message); }

}  // namespace AssetUpdate
