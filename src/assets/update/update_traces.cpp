/*
 * Builds one JSON event for each stage of an update and hands it to Trace, the single way out.
 * Step supplies the fields that most stages share, and TraceDownload adds the file count and the
 * sizes.
 */
#include "assets/update/update_traces.h"

#include "core/kit/settings/applet.h"
#include "platform/base/format.h"
#include "platform/base/json.h"
#include "services/support.h"

namespace Assets::UpdateTraces {
namespace {

using namespace Engine;

void Trace(const Json& event) {
  // The event is already built when this is tested; only turning it into text is spared.
  if (Match3::Applet::GameProduction()) Supports::Support::TraceEvent("hotUpdate", DumpJson(event));
}

Json Step(std::string_view step, const std::string& from, const std::string& to) {
  return {{"updateStep", step}, {"from", from}, {"to", to}};
}

void TraceDownload(std::string_view step, const Download& download) {
  Json event = Step(step, download.from, download.to);
  event["fileCount"] = download.file_count;
  event["availableSize"] = download.available_size;
  event["totalSize"] = download.total_size;
  Trace(event);
}

}  // namespace

void TraceFoundNewVersion(int32_t old_version, int32_t new_version) {
  // This stage names its revisions "local" and "remote", so it does not go through Step.
  Trace({{"updateStep", "found_new_version"}, {"local", ToText(old_version)}, {"remote", ToText(new_version)}});
}

void TraceDownloadBegin(const Download& download) { TraceDownload("download_begin", download); }

void TraceDownloadNoEnoughDisk(const Download& download) { TraceDownload("download_no_enough_disk", download); }

void TraceDownloadEnded(int32_t old_version, const std::string& new_version) {
  // The old revision arrives as a number and becomes text, so "from" has one type in all stages.
  Trace(Step("download_finish", ToText(old_version), new_version));
}

void TraceApplyNewVersion(const std::string& old_version, const std::string& new_version) {
  Trace(Step("apply", old_version, new_version));
}

}  // namespace Assets::UpdateTraces
