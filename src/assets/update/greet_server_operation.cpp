/*
 * Runs a chain of asynchronous requests, each started from the callback of the one before. Start
 * fetches the status file, OnPharonResponse picks a server from it by app version, and
 * RequestServerStatus posts a protobuf packet to that server. ReadPacket then fails, accepts the
 * answer or posts again to a redirect target, so the last two steps can loop. The steps share
 * pharon_, current_url_ and redirects_, and pharon_ must be set before a packet is built, since
 * that dereferences it. Engine errors raised on the way are caught and become failures.
 */
#include "assets/update/greet_server_operation.h"

#include "core/kit/logging/lumo_log.h"
#include "core/kit/network/io.h"
#include "msg/entry_point.pb.h"
#include "netutils/common.pb.h"
#include "netutils/packet.pb.h"
#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/net/url.h"

namespace Assets::AssetUpdate {
namespace {

using namespace Engine;
using ::AssetUpdate::IO;
using LumoKit::LumoLog;

// kNoServer also stands for Engine errors caught in Start and in the two callbacks, such as a
// malformed status file or a redirect to something that is no address.
constexpr int32_t kNoServer = -1, kUnreadable = -2, kInvalid = -3;
// Eight redirects are followed and the ninth fails. This also ends a loop between two servers,
// which comparing the target with current_url_ alone would not notice.
constexpr int32_t kMostRedirects = 8;

// The addresses come in replies, so they must not name local files, and no redirect leads from https to plain http.
std::string EntryPointUrl(const std::string& base, std::string_view redirected_from = {}) {
  const auto url = Url::TryParse(base);
  if (!url) throw FormatError(Format("'{0}' is no address of a server", base));
  // For the server from the status file redirected_from is empty, so this rule binds redirects
  // only.
  if (Text::StartsWithIgnoreCase(redirected_from, "https:") && url->scheme != "https")
    throw FormatError(Format("'{0}' must use https", base));
  // Bases "a/b" and "a/b/" both give "a/b/pharon". ReadPacket compares whole addresses as text, so
  // a server that names its own base with or without the slash is still recognised.
  return base + (base.ends_with('/') ? "" : "/") + "pharon";
}

// The revision for this platform. Raises FormatError with what is wrong.
const msg::VersionInfo& ValidateServerStatusResponse(const msg::EntryPointResponse& response, bool ignore_pharon) {
  // The caller ignores the id once a redirect was followed, so only the first server has to send
  // one.
  if (!ignore_pharon && response.pharonid().empty()) throw FormatError("EntryPointResponse.PharonId is null or empty!");
  if (!response.has_resourcedetail()) throw FormatError("EntryPointResponse.ResourceDetail is null!");
  const msg::VersionDetail& detail = response.resourcedetail();
  const RuntimePlatform platform = Device::Platform();
  const bool ios = platform == RuntimePlatform::IPhonePlayer;
  if (!(ios ? detail.has_iosversion() : detail.has_androidversion())) {
    throw FormatError(Format("EntryPointResponse.VersionInfo({0}) is null!", platform));
  }
  // Every platform but the iPhone takes the Android entry. The reference points into the response
  // and must not outlive it.
  const msg::VersionInfo& info = ios ? detail.iosversion() : detail.androidversion();
  if (info.version().empty() || info.md5().empty()) {
    throw FormatError(
        Format("EntryPointResponse.VersionInfo({0}) is empty ({1}+{2})", platform, info.version(), info.md5()));
  }
  // The text becomes part of the names of cached files.
  if (!TryParse<int32_t>(info.version()) || !std::ranges::all_of(Text::TrimStart(info.version(), "-"), Text::IsDigit)) {
    // Both tests are needed to pass: the number must fit 32 bits, and only digits may follow a
    // leading minus. So "-12" passes, while "12a" and "3000000000" do not.
    throw FormatError(Format("EntryPointResponse.VersionInfo({0}) is no revision ({1})", platform, info.version()));
  }
  return info;
}

}  // namespace

GreetServerOperation::GreetServerOperation(::AssetUpdate::UriResolver resolver, Version app_version,
                                           int32_t asset_reversion, std::optional<std::string> qvid)
    : resolver_(std::move(resolver)),
      app_version_(std::move(app_version)),
      asset_reversion_(asset_reversion),
      qvid_(std::move(qvid)) {}

void GreetServerOperation::Start() {
  OperationBase::Start();
  // A second run gets the full allowance of redirects. server_status_ and reversion_ are not
  // cleared, so they hold the last accepted answer until Accept replaces them.
  redirects_ = 0;
  try {
    RequestPharon();
  } catch (const Engine::Error& error) {
    SetFailure(kNoServer, error.Message());
  }
}

void GreetServerOperation::RequestPharon() {
  const std::string id = pharon_ ? pharon_->Id() : "";
  IO::HttpGetText(std::vector{resolver_.PharonInCdn(id), resolver_.PharonInOss(id)},
                  Bind<&GreetServerOperation::OnPharonResponse>(this));
}

void GreetServerOperation::OnPharonResponse(int32_t code, const std::string& data) {
  // A reply that comes after the operation has ended is dropped, so it neither changes the result
  // nor sends another request.
  if (IsDone()) return;
  if (code != 0) return SetFailure(code, data);
  try {
    pharon_ = AssetUpdate::Pharon::Parse(data);
    // The pointer leads into pharon_'s own list and is valid only until pharon_ is replaced.
    const auto* server = pharon_->QueryServer(app_version_);
    if (!server) return SetFailure(kNoServer, "PharonResponse, NO available server");
    RequestServerStatus(EntryPointUrl(server->url));
  } catch (const Engine::Error& error) {
    SetFailure(kNoServer, error.Message());
  }
}

void GreetServerOperation::RequestServerStatus(std::string url) {
  LumoLog::Debug("ovk/updater/> RequestServerStatus " + url);
  // Stored before the request goes out, because ReadPacket measures a redirect against the address
  // that answered.
  current_url_ = std::move(url);
  IO::HttpPost(current_url_, GenerateServerStatusMessage(),
               {{"Content-Type", "application/x-protobuf"}, {"charset", "utf-8"}},
               Bind<&GreetServerOperation::OnServerStatusResponse>(this));
}

std::string GreetServerOperation::GenerateServerStatusMessage() const {
  // The revision takes the place of the app version's third part: app 1.8.3 with revision 245
  // sends "1.8.245". A negative revision raises FormatError, which the calling callback turns into
  // kNoServer.
  const std::string asset_version = Version({app_version_.Major(), app_version_.Minor(), asset_reversion_}).ToString();
  msg::EntryPointRequest request;
  request.set_clientid(Text::Sanitise(qvid_.value_or("")));
  request.set_appversion(asset_version);
  request.set_pharonid(pharon_->Id());
  request.set_from(msg::CDN);

  netutils::RawPacket packet;
  packet.set_version(1);
  const std::pair<netutils::MetadataKey, std::string> metadata[] = {
      {netutils::AppVersion, asset_version}, {netutils::Channel, resolver_.Channel()}, {netutils::Language, "en"}};
  // The metadata is a flat list in which each key's name is followed by its value, so the two
  // additions must stay together and in this order. Three pairs make six entries.
  for (const auto& [key, value] : metadata) {
    packet.add_metadata(netutils::MetadataKey_Name(key));
    packet.add_metadata(value);
  }
  netutils::RawAny& element = *packet.add_rawany();
  // The type's full name tells the receiver how to parse the raw bytes. ReadPacket recognises an
  // error reply by the same field.
  element.set_uri(request.GetTypeName());
  element.set_raw(request.SerializeAsString());
  element.set_passthrough(Clock::Now().ToString("yyyyMMddHHmmssffff"));
  return packet.SerializeAsString();
}

void GreetServerOperation::OnServerStatusResponse(int32_t code, const std::string& data) {
  if (IsDone()) return;
  if (code != 0) {
    SetFailure(code, data);
    return LumoLog::DebugFormat("ovk/updater/> ServerStatusResponse {0} {1}", code, data);
  }
  try {
    // What Accept finds wrong with the revision is already handled there as kInvalid. Other
    // errors, such as a bad redirect address, arrive here.
    ReadPacket(data);
  } catch (const Engine::Error& error) {
    SetFailure(kNoServer, error.Message());
  }
}

void GreetServerOperation::ReadPacket(std::string_view bytes) {
  netutils::RawPacket packet;
  netutils::ErrorResponse refusal;
  msg::EntryPointResponse response;
  const bool has_element = packet.ParseFromString(std::string(bytes)) && !packet.rawany().empty();
  // has_element must be tested first, since rawany(0) may not be read from an empty packet. Only
  // the first element is looked at.
  const bool refused = has_element && packet.rawany(0).uri() == refusal.GetTypeName();
  // One parse call serves both types: the bytes fill the chosen message and the other stays empty.
  // Any type name but the error's is parsed as an answer.
  google::protobuf::Message& carried = refused ? static_cast<google::protobuf::Message&>(refusal) : response;
  if (!has_element || !carried.ParseFromString(packet.rawany(0).raw())) {
    SetFailure(kUnreadable, "ServerStatusResponse data parsed error");
    return LumoLog::Debug("ovk/updater/> ServerStatusResponse data parsed error");
  }
  if (refused) {
    SetFailure(refusal.code(), refusal.message());
    return LumoLog::DebugFormat("ovk/updater/> ServerStatusResponse error: {0} {1}", refusal.code(), refusal.message());
  }

  const std::string target =
      response.redirecturl().empty() ? current_url_ : EntryPointUrl(response.redirecturl(), current_url_);
  // Without a redirect the target is the current address, and a server that redirects to itself
  // also counts as having answered.
  if (target == current_url_) return Accept(response);
  if (++redirects_ > kMostRedirects) return SetFailure(kNoServer, "ServerStatusResponse too many redirects");
  LumoLog::Debug("ovk/updater/> ServerStatusResponse redirect to " + target);
  RequestServerStatus(target);
}

void GreetServerOperation::Accept(const msg::EntryPointResponse& response) {
  try {
    const msg::VersionInfo& revision = ValidateServerStatusResponse(response, redirects_ > 0);
    server_status_ = {.URL = current_url_,
                      .PharonId = response.pharonid(),
                      .Maintenance = response.maintenance(),
                      .ForceUpdate = response.forceupdate(),
                      .BuildNumber = revision.version(),
                      .DataVersion = response.resourcedetail().dataversion(),
                      .ManifestDigest = revision.md5()};
    // Cannot fail, because validation has parsed the same text. Both results are set before
    // SetSuccess, so they are in place once the operation counts as done.
    reversion_ = Parse<int32_t>(revision.version());
    SetSuccess({});
  } catch (const FormatError& error) {
    LumoLog::Debug("ovk/updater/> ServerStatusResponse validate error: " + error.Message());
    SetFailure(kInvalid, error.Message());
  }
}

}  // namespace Assets::AssetUpdate
