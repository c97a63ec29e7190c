// The commands that reach the AI job service. The first four answer with a notification whose body is the response
// record, and which has no body when the call failed.
#pragma once

#include <string>

#include "editor/model/bus/editor_bus.h"
#include "editor/remote/ai/ai_records.h"

namespace Match3Editor {

struct DownloadAiDetailRequest {
  AiJobResultDetailResponse detail;
  std::string downloadDirectory;  // When empty, the job's own folder among the results.
  bool showWaitingView = true;
  Engine::Action<bool> onComplete;  // Called once: whether each file arrived. Without it, a toast tells.
};

LUMO_EDITOR_COMMAND(AiRobotPlayLevelCommand);      // std::string: an AiRequestInfo as JSON.
LUMO_EDITOR_COMMAND(AiRobotGetProgressCommand);    // std::string, the job's id.
LUMO_EDITOR_COMMAND(AiRobotResultCommand);         // std::string, the job's id.
LUMO_EDITOR_COMMAND(AiRobotResultDetailCommand);   // std::string, the job's id.
LUMO_EDITOR_COMMAND(DownloadAiDetailFileCommand);  // DownloadAiDetailRequest, or just its detail.

}  // namespace Match3Editor
