// The analytics events "hotUpdate". Only a production build sends them. Sizes are in MB.
#pragma once

#include <cstdint>
#include <string>

namespace Assets::UpdateTraces {

struct Download {
  std::string from;
  std::string to;
  int32_t file_count;
  int32_t total_size;
  int32_t available_size;
};

void TraceFoundNewVersion(int32_t old_version, int32_t new_version);
void TraceDownloadBegin(const Download& download);
void TraceDownloadNoEnoughDisk(const Download& download);
void TraceDownloadEnded(int32_t old_version, const std::string& new_version);
void TraceApplyNewVersion(const std::string& old_version, const std::string& new_version);

}  // namespace Assets::UpdateTraces
