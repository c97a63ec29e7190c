// A stand-in for the AI job service, on the host "aiJobs". Nothing is played: the results are random numbers, and every
// document that holds them says so with "made_up".
//
// Each question about a job's progress or results moves it on, from "PENDING" by "RUNNING" to "DONE". Its two result
// files are on the static file server, as "ai/<job id>/metadata.json" and "tasks.jsonl"; the former is the job's
// record.
#pragma once

#include <string>
#include <string_view>

#include "tools/servers/static_files.h"

namespace Servers {

class JobService {
 public:
  JobService(LocalServers& servers, const StaticFiles& files);

  Host& GetHost() const { return host_; }

 private:
  Reply Create(const Request& request) const;
  Reply Ask(const Request& request) const;
  void Advance(Engine::Json& job) const;
  void Store(Engine::Json& job) const;

  Host& host_;
  const StaticFiles& files_;
};

}  // namespace Servers
