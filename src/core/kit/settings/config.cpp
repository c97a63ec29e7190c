/*
 * Derives the content's platform name and directories from the device, and the storage and CDN
 * roots from the deployment settings. Nothing is cached, so each call asks again. The name and the
 * streaming directory both go through SupportedPlatform, which throws on WebGL.
 */
#include "core/kit/settings/config.h"

#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"

using namespace Engine;

namespace Match3 {
namespace {

RuntimePlatform SupportedPlatform() {
  const RuntimePlatform platform = Device::Platform();
  if (platform == RuntimePlatform::WebGLPlayer) throw OutOfRangeError(Format("The game does not run on {0}", platform));
  return platform;
}

}  // namespace

std::string Config::PlatformName() { return SupportedPlatform() == RuntimePlatform::IPhonePlayer ? "iOS" : "Android"; }

std::string Config::StreamingDirectory() {
  return (SupportedPlatform() == RuntimePlatform::Android ? "" : "file://") + Device::ContentDirectory() + "/";
}

std::string Config::PersistentDirectory() { return Device::HomeDirectory() + "/"; }

std::string Config::OssDomain() { return Deployment::Host("storage"); }
std::string Config::CdnDomain() { return Deployment::Host("cdn"); }
std::string Config::OssBucket() { return Deployment::String("storage.bucket"); }
// The slash is added here, so a host "H" gives "H/ovk".
std::string Config::OssRoot() { return Format("{0}/{1}", OssDomain(), OssFolder); }
std::string Config::CdnRoot() { return Format("{0}/{1}", CdnDomain(), OssFolder); }

}  // namespace Match3
