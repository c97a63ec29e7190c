// Asks which asset revision this app version should use: first the status file, from the CDN or else its mirror, and
// then the entry-point server that the file names, following redirects.
//
// Any reply ends it, but it has no time-out. It fails with a request's code, with the service's own, or with -1 (no
// server to ask), -2 (a reply that cannot be read) or -3 (a reply that names no usable revision).
#pragma once

#include <optional>
#include <string>

#include "assets/update/pharon.h"
#include "core/kit/network/uri_resolver.h"
#include "core/kit/operations/operation_base.h"

namespace msg {
class EntryPointResponse;
}

namespace Assets::AssetUpdate {

// Only BuildNumber is acted on; the rest is for whoever reads the result.
struct ServerStatusInfo {
  std::string URL;  // That gave the answer.
  std::string PharonId;
  bool Maintenance = false;
  bool ForceUpdate = false;
  std::string BuildNumber;  // The revision.
  std::string DataVersion;
  std::string ManifestDigest;
  int32_t Reversion = 0;  // Not filled by the greet, which has its own.
};

class GreetServerOperation final : public Supports::OperationBase {
 public:
  GreetServerOperation(::AssetUpdate::UriResolver resolver, Version app_version, int32_t asset_reversion,
                       std::optional<std::string> qvid);

  // A second run asks for the status file by the id of the first one's.
  void Start() override;

  const std::optional<AssetUpdate::Pharon>& Pharon() const { return pharon_; }
  const std::optional<ServerStatusInfo>& ServerStatus() const { return server_status_; }
  int32_t Reversion() const { return reversion_; }

 private:
  void RequestPharon();
  void OnPharonResponse(int32_t code, const std::string& data);
  void RequestServerStatus(std::string url);
  void OnServerStatusResponse(int32_t code, const std::string& data);
  void ReadPacket(std::string_view bytes);
  void Accept(const msg::EntryPointResponse& response);
  std::string GenerateServerStatusMessage() const;

  ::AssetUpdate::UriResolver resolver_;
  Version app_version_;
  int32_t asset_reversion_;
  std::optional<std::string> qvid_;
  std::optional<AssetUpdate::Pharon> pharon_;
  std::string current_url_;
  int32_t redirects_ = 0;
  std::optional<ServerStatusInfo> server_status_;
  int32_t reversion_ = 0;
};

}  // namespace Assets::AssetUpdate
