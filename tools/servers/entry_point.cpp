#include "tools/servers/entry_point.h"

#include "msg/entry_point.pb.h"
#include "netutils/common.pb.h"
#include "netutils/packet.pb.h"
#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/packages/manifest.h"
#include "tools/servers/replies.h"

namespace Servers {
namespace {

using namespace Engine;

constexpr char kStatusId[] = "local";
constexpr char kPackage[] = "Default";

Reply PacketReply(const google::protobuf::Message& message) {
  netutils::RawPacket packet;
  packet.set_version(1);
  netutils::RawAny& element = *packet.add_rawany();
  element.set_uri(message.GetTypeName());
  element.set_raw(message.SerializeAsString());
  return {.body = packet.SerializeAsString()};
}

Reply Refusal(netutils::ErrorCode code, const std::string& text) {
  netutils::ErrorResponse error;
  error.set_code(code);
  error.set_message(text);
  return PacketReply(error);
}

}  // namespace

EntryPoint::EntryPoint(LocalServers& servers, const Cdn& cdn) : cdn_(cdn), host_(servers.GetHost("entryPoint")) {
  for (Host* mirror : {&cdn.Main(), &cdn.Mirror()}) {
    mirror->Get("/ovk/ovkconfig*", [this](const Request&) { return StatusFile(); });
  }
  host_.Post("/pharon", [this](const Request& request) { return Greet(request); });
}

Reply EntryPoint::StatusFile() const {
  const Json server = {{"url", host_.Origin()}, {"version_min", "0.0"}, {"version_max", "9999.0"}};
  return JsonReply({{"_meta_auto_gen_", {{"id", kStatusId}}}, {"servers", Json::array({server})}});
}

Reply EntryPoint::Greet(const Request& request) const {
  netutils::RawPacket packet;
  msg::EntryPointRequest asked;
  if (!packet.ParseFromString(request.body) || packet.rawany().empty() ||
      !asked.ParseFromString(packet.rawany(0).raw())) {
    return Refusal(netutils::PacketParsedError, "the body is no entry-point request");
  }
  const auto version = Text::Split(asked.appversion(), ".");
  if (version.size() != 3) return Refusal(netutils::SemverCheckError, "AppVersion must be major.minor.revision");

  const std::string folder = cdn_.PathOf(Format("ovk/android_{0}.{1}", version[0], version[1]));
  const auto read = [&](const std::string& name) { return Files::TryRead(Paths::Inside(folder, name)); };
  const std::string revision = read(PackageFiles::VersionFileName(kPackage)).value_or(version[2]);

  msg::EntryPointResponse response;
  response.set_pharonid(kStatusId);
  msg::VersionDetail& detail = *response.mutable_resourcedetail();
  detail.mutable_androidversion()->set_version(revision);
  detail.mutable_androidversion()->set_md5(
      Text::ToHex(Md5(read(PackageFiles::ManifestFileName(kPackage, revision)).value_or(""))));
  *detail.mutable_iosversion() = detail.androidversion();
  return PacketReply(response);
}

}  // namespace Servers
