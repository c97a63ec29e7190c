// The addresses of the status file, of remote resources and of local files. A remote address raises MissingKeyError
// when the deployment lacks its host.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace AssetUpdate {

class UriResolver {
 public:
  explicit UriResolver(bool production);

  const std::string& Channel() const { return channel_; }
  // The status file's name.
  std::string PharonPartPath() const { return channel_ + "-pharon.json"; }

  // The query changes once a minute, so that no cache holds the file for longer.
  std::string PharonInCdn(std::string_view pharon_id = {}) const;
  std::string PharonInOss(std::string_view pharon_id = {}) const;
  std::string ResourceInCdn(std::string_view relpath) const;
  std::string ResourceInOss(std::string_view relpath) const;

  std::string CatPersistentDataPath(const std::string& relpath) const { return persistent_directory_ + relpath; }
  std::string CatStreamingAssetsPath(const std::string& relpath) const { return streaming_directory_ + relpath; }
  std::string CatUpdatePatchPrefix(const std::string& relpath) const {
    return CatPersistentDataPath("assets/" + relpath);
  }
  std::string CatTempPatchPrefix(const std::string& relpath) const { return CatPersistentDataPath("temp/" + relpath); }

  // Without one final slash. ArgumentError for the empty text.
  static std::string UnifyUrl(std::string_view url);
  // Unix time in minutes.
  static int64_t MinuteStamp();

 private:
  std::string PharonIn(std::string_view root, std::string_view pharon_id) const;

  std::string channel_;
  std::string streaming_directory_;
  std::string persistent_directory_;
};

}  // namespace AssetUpdate
