#include "tools/servers/static_files.h"

#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"
#include "tools/servers/replies.h"
#include "tools/servers/sample_levels.h"

namespace Servers {

using namespace Engine;

namespace {

constexpr std::string_view kPrefix = "/static/";
constexpr size_t kLastOutsideLevel = 950;

}  // namespace

StaticFiles::StaticFiles(LocalServers& servers)
    : host_(servers.GetHost("static")), folder_(servers.DataPath("static")) {
  host_.Get(Format("{0}*", kPrefix), [this](const Request& request) { return Serve(request); });
}

std::string StaticFiles::PathOf(std::string_view relative) const { return Paths::Inside(folder_, relative); }

std::string StaticFiles::UrlOf(std::string_view relative) const {
  return Format("{0}{1}{2}", host_.Origin(), kPrefix, Text::PercentEncode(relative, "/"));
}

Reply StaticFiles::Serve(const Request& request) const {
  static const Regex outside_level(R"(m3/q[ln]-level/([1-9][0-9]{0,2})\.json)");
  const std::string relative = request.path.substr(kPrefix.size());
  Reply file = FileReply(request, folder_, relative);
  const auto level = file.status == 404 ? outside_level.MatchWhole(relative) : std::nullopt;
  const size_t number = level ? Parse<size_t>(level->Group(1)) : 0;
  if (!level || number > kLastOutsideLevel) return file;
  return {.body = Bytes(SampleLevels()[(number - 1) % SampleLevels().size()])};
}

}  // namespace Servers
