// The platform's name and directories, and the roots of the downloadable content. A host or bucket that the deployment
// lacks is an error when it is asked for.
#pragma once

#include <string>
#include <string_view>

namespace Match3 {

class Config {
 public:
  static constexpr std::string_view OssFolder = "ovk";
  static constexpr std::string_view ChannelProd = "ovkconfig";
  static constexpr std::string_view ChannelTest = "ovkconfig_dev";

  // "Android" or "iOS": a desktop plays the Android content. These raise OutOfRangeError on any other platform.
  static std::string PlatformName();
  // Both end in "/". The first is read-only, and a "file://" URL everywhere but on Android.
  static std::string StreamingDirectory();
  static std::string PersistentDirectory();

  static std::string OssDomain();
  static std::string CdnDomain();
  static std::string OssBucket();
  static std::string OssRoot();
  static std::string CdnRoot();
};

}  // namespace Match3
