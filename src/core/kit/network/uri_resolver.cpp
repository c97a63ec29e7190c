/*
 * Joins a root and a path into an address. The constructor fixes the channel and the two local
 * directories, while the CDN and OSS roots are asked of Config at each call. Both kinds of
 * status-file address come from PharonIn and differ only in the root.
 */
#include "core/kit/network/uri_resolver.h"

#include "core/kit/settings/config.h"
#include "core/kit/settings/hot_update.h"
#include "platform/base/clock.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"

namespace AssetUpdate {

using namespace Engine;
using Match3::Config;

UriResolver::UriResolver(bool production)
    : channel_(production ? Config::ChannelProd : Config::ChannelTest),
      streaming_directory_(HotUpdate::StreamingDirectory()),
      persistent_directory_(HotUpdate::PersistentDirectory()) {}

std::string UriResolver::PharonInCdn(std::string_view pharon_id) const {
  return PharonIn(Config::CdnRoot(), pharon_id);
}

std::string UriResolver::PharonInOss(std::string_view pharon_id) const {
  return PharonIn(Config::OssRoot(), pharon_id);
}

std::string UriResolver::PharonIn(std::string_view root, std::string_view pharon_id) const {
  // The suffix follows the file extension: the id "7" gives a name that ends in "-pharon.json_7".
  const std::string suffix = pharon_id.empty() ? "" : Format("_{0}", pharon_id);
  return Format("{0}/{1}{2}?v={3}&t={3}", root, PharonPartPath(), suffix, MinuteStamp());
}

std::string UriResolver::ResourceInCdn(std::string_view relpath) const {
  return Format("{0}/{1}", Config::CdnRoot(), relpath);
}

std::string UriResolver::ResourceInOss(std::string_view relpath) const {
  return Format("{0}/{1}", Config::OssRoot(), relpath);
}

std::string UriResolver::UnifyUrl(std::string_view url) {
  if (url.empty()) throw ArgumentError("The url is empty");
  // Takes off a single slash: "a/" becomes "a", and "a//" becomes "a/".
  if (url.ends_with('/')) url.remove_suffix(1);
  return std::string(url);
}

int64_t UriResolver::MinuteStamp() { return Clock::UnixSeconds() / 60; }

}  // namespace AssetUpdate
